#pragma once
// Which pictures show a building of the town; docs/town.md lists their names.
#include <string>

#include "client/town/rOneBuilding.h"

// A picture is cut into seven upright strips, so that it can stand behind one neighbour and before another.
struct TownPicture {
    std::string base;    // empty for none
    std::string ending;  // of the damage, or of the first frame
    std::string Strip(int number) const { return base + "-" + std::to_string(number); }
    bool IsAnimated() const { return base.starts_with('M'); }
    bool operator==(const TownPicture&) const = default;
};

namespace TownPictures {

TownPicture GetBuildPicName(const rOneBuilding& building, int slot, const TownGrid& grid);
std::string IconOf(const COneBuildingData& data, int level = 0);

}  // namespace TownPictures
