/*
 * Builds the offered track numbers afresh on each call and checks a name by formatting each number
 * in turn, so BGM0007 is offered while BGM0006, one of the gaps, is not.
 */
#pragma once
// The tracks that a house's music centre offers.
#include <fmt/format.h>

#include <algorithm>
#include <string>
#include <vector>

namespace HouseMusic {

inline std::vector<int> Tracks() {
    std::vector<int> tracks;
    for (int track = 1; track <= 41; ++track)
        if (track != 6 && track != 16 && track != 20 && track != 21 && track != 34) tracks.push_back(track);
    return tracks;
}
inline std::string NameOf(int track) { return fmt::format("BGM{:04}", track); }
inline bool IsOffered(const std::string& name) { return std::ranges::count(Tracks(), name, NameOf) != 0; }

}  // namespace HouseMusic
