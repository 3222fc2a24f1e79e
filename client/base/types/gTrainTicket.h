#pragma once
// Training: a ticket buys time in one of its scenes.
#include <cstdint>

namespace gTrainTicket {

inline constexpr int MaxTrainTime = 2880;  // minutes
inline constexpr uint16_t CenterLandSceneNum = 13050;

constexpr bool IsTrainScene(uint16_t scene) { return scene >= 13051 && scene <= 13057; }

}  // namespace gTrainTicket
