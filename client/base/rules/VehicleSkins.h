#pragma once
// The vehicles that can be painted, and how client and server speak of their colours and patterns.
#include <array>
#include <cstdint>

namespace VehicleSkins {

struct Paintable {
    uint16_t item, picture;
};
inline constexpr std::array<Paintable, 6> kVehicles{
    {{48004, 6013}, {48013, 6019}, {48014, 6021}, {48009, 6003}, {48011, 6017}, {48017, 6027}}};
inline constexpr int kColors = 4, kPatterns = 1;  // besides the plain look, 0, which is never locked
inline constexpr uint16_t kUnlockItem = 34734;

enum Request : uint8_t { kAskList = 1, kPaint, kAskCost, kUnlock };  // the first field of (15, 25)
enum Part : uint8_t { kColorPart = 1, kPatternPart };

// Its place in the list of what is unlocked. All three count from 1.
constexpr int EntryOf(int vehicle, Part part, int number) {
    return part == kColorPart ? (vehicle - 1) * kColors + number
                              : static_cast<int>(kVehicles.size()) * kColors + vehicle;
}

}  // namespace VehicleSkins
