#pragma once
// What the packer and the server of the sample world agree on about events, beyond the client's codes.
//
// An event is a list of cases, each with conditions that hold together and with results. It happens when its
// first case holds. A result may jump to another case; from there on the first one that holds is taken.
#include <cstdint>

namespace EventScript {

enum Comparison : uint8_t { kEqual = 1, kUnequal, kLess, kAtMost, kMore, kAtLeast };

// The lines behind `do` and `is`, which the archive names by their number: each has the place in the sources
// and then its words, parted by tabs.
inline constexpr const char* kActionsFile = "EventActions.txt";

// What a result does to a mission: its ResultMeanNo.
enum MissionChange : uint8_t { kSetStep, kFinish };

}  // namespace EventScript
