#pragma once
// Scenes in which other rules hold, by their numbers.
#include <cstdint>

namespace gGameRuleFunc {

constexpr bool IsFurSysSceneNum(uint16_t scene) { return scene >= 63501 && scene <= 65500; }  // houses
constexpr bool IsTownSceneNum(uint16_t scene) { return scene == 25000; }  // the player's own town
constexpr bool IsGPSRestrainScene(uint16_t scene) {
    return scene == 10004 || scene == 10009 || scene == 12064;
}
constexpr bool IsTreasureScene(uint16_t scene) { return scene >= 10073 && scene <= 10078; }
constexpr bool IsTreasureScene2(uint16_t scene) { return scene == 13030; }
constexpr bool IsTowerSceneNum(uint16_t scene) {
    return (scene >= 10041 && scene <= 10056 && scene != 10053) || (scene >= 10104 && scene <= 10108);
}
constexpr bool IsQGameScene(uint16_t scene) { return scene == 10079 || scene == 10095; }
constexpr bool IsDrifterScene(uint16_t scene) { return scene >= 10096 && scene <= 10103 && scene != 10098; }
constexpr bool IsCantTransMoveScene(uint16_t scene) { return scene == 13030 || scene == 13224; }
constexpr bool IsCastleWarScene(uint16_t scene) { return scene == 10065 || scene == 10066 || scene == 10068; }
constexpr bool IsInOrgAllScene(uint16_t scene) {  // all that belong to guilds
    return IsCastleWarScene(scene) || (scene >= 11128 && scene <= 11130);
}
bool CheckIsSpringGround(uint16_t scene);

// Floors of a house: the first two are plain, the others are scenes of their own (0 for those that aren't).
constexpr bool IsFurNormalFloor(int floor) { return floor == 0 || floor == 1; }
constexpr uint16_t IsFurSpecFloor(int floor) {
    return floor == 2 ? 10081 : floor == 3 ? 10083 : floor == 4 ? 10084 : 0;
}

// Whether vehicles, items and guides may not take the player away.
bool IsSpecTransRestrainScene(uint16_t scene);

}  // namespace gGameRuleFunc
