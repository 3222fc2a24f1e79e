/*
 * Tells whether a scene counts as a spring or bars travel, from its number, a fixed list and the
 * scene table.
 */
#include "client/base/rules/SceneRules.h"

#include <algorithm>

#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/gDataConst.h"

bool gGameRuleFunc::CheckIsSpringGround(uint16_t scene) {
    const auto& springs = gDataConst::C_ArySpringIdList;
    return std::find(springs.begin(), springs.end(), scene) != springs.end();
}

bool gGameRuleFunc::IsSpecTransRestrainScene(uint16_t scene) {
    // The table may be null; then just the fixed numbers from the header decide.
    const auto& table = DataMgrs::SceneData;
    return IsGPSRestrainScene(scene) || IsFurSysSceneNum(scene) || (table && table->IsNoTravel(scene)) ||
           IsTreasureScene(scene) || IsTreasureScene2(scene) || IsTowerSceneNum(scene) ||
           IsQGameScene(scene) || IsInOrgAllScene(scene);
}
