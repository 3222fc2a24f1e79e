/*
 * Works out how the player's next event fight is paid for and whether he may form or join a team.
 * StandingOf turns the number of used fights into a stage, from which WarningBefore makes the
 * question to ask and RefuseCost the reason to say no. RefuseTeam adds the player's own situation
 * and is the last check before a request is sent.
 */
#include "client/pvp/cooperate/CooperateRules.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/events/CEventManage.h"
#include "client/items/CThingManage.h"
#include "client/pvp/common/ContestRules.h"
#include "client/shop/CShoppingManager.h"

using namespace gCooperateFight;
using gString::STR;

namespace {

enum Text {
    kNoRewardLeft = 1400380,
    kNotInFight = 1400382,
    kNotInEvent = 1400383,
    kNotInTeam = 1400384,
    kOpenChestFirst = 1400388,
    kNotInHouse = 1400393,
    kUsedUp = 1400396,
    kLacksItemToCreate = 1400397,
    kLacksItemToJoin = 1400398,
    kPayPoints = 1400402,
    kLacksPoints = 1400403,
    kNotInTraining = 1400405,
    kPayPointsForItem = 1400408
};

rOneCooperateEventFightData EventOf(CooperateAction action) {
    return Manager<CCooperateFightManager>()->FindCooperateEventFightData(action.byMapNpcIdx);
}

// A finished mission lifts the shortage of points in RefuseCost for both ways, but the warning
// just for the one who creates the team.
bool IsWaived(const rOneCooperateEventFightData& event) {
    return Manager<CHumManage>()->CheckPlayerMissionFinished(event.wFinishMarkID);
}

bool HasItem() { return CThingManage::GetAllQuant(C_EventFightNeedItemID, false) > 0; }
std::string ItemName() { return DataMgrs::ItemData->GetName(C_EventFightNeedItemID); }

}  // namespace

int CooperateRules::UsedCount(const rOneCooperateEventFightData& event) {
    const auto me = QZ::InGamePlayer();
    // The step of the event's mission serves as the counter; without a player or a mark it counts
    // as 0.
    return me && event.wStepMarkID ? me->GetMissionStep(event.wStepMarkID) : 0;
}

CooperateRules::Standing CooperateRules::StandingOf(const rOneCooperateEventFightData& event) {
    const int used = UsedCount(event);
    // The total is tested first and so outranks the stages. With 2 free, 3 for an item and a total
    // of 10, 0 to 1 used is Free, 2 to 4 Item, 5 to 9 Points, and 10 UsedUp.
    if (used >= event.GetTotalWorkCount()) return Standing::UsedUp;
    if (used < event.FreeCount) return Standing::Free;
    return used < event.FreeCount + event.UseItemCount ? Standing::Item : Standing::Points;
}

std::string CooperateRules::WarningBefore(CooperateAction action, Way way) {
    if (!action.IsEvent())
        return Manager<CCooperateFightManager>()->mbyWinStage() >= C_RewardCount ? STR(kNoRewardLeft) : "";
    const auto event = EventOf(action);
    if (way == Way::Create && IsWaived(event)) return "";
    const Standing standing = StandingOf(event);
    // In the item stage points can stand in for a missing item, so the player is asked about the
    // points instead.
    if (standing == Standing::Item && !HasItem()) return STR(kPayPointsForItem, ItemName(), C_ActivityCost);
    return standing == Standing::Points ? STR(kPayPoints, C_ActivityCost) : "";
}

bool CooperateRules::RefuseCost(CooperateAction action, Way way) {
    if (!action.IsEvent() || action.byMapNpcIdx == 0) return false;
    const auto event = EventOf(action);
    const Standing standing = StandingOf(event);
    const bool isShort = !IsWaived(event) && Manager<CShoppingManager>()->SavePoint() < C_ActivityCost;
    // Refused just when both the item and the points are missing. It is told apart from the others
    // because its text needs the item's name.
    if (standing == Standing::Item && isShort && !HasItem()) {
        Tell(way == Way::Create ? kLacksItemToCreate : kLacksItemToJoin, ItemName());
        return true;
    }
    return Refuse(
        {{standing == Standing::UsedUp, kUsedUp}, {standing == Standing::Points && isShort, kLacksPoints}});
}

bool CooperateRules::RefuseTeam(CooperateAction action, Way way) {
    const Cplayer& me = *QZ::InGamePlayer();
    // The order decides which reason is told when several hold, and || stops at the first refusal,
    // so the cost is looked at last and one text appears.
    return Refuse({{way == Way::Create && me.KeepsStall(), Texts::kKeepsStall},
                   {gGameRuleFunc::IsFurSysSceneNum(me.SceneNum()), kNotInHouse},
                   {CHumManage::IsInTrainScene(me.SceneNum()), kNotInTraining},
                   {me.War_Style() != E_WarType::War_None, kNotInFight},
                   {Manager<CEventManage>()->DoingEvent(), kNotInEvent},
                   {me.m_TeamStatus != E_TeamStatus::None, kNotInTeam},
                   {me.m_byTraOrgIdx != 0, Texts::kInCrew},
                   {Manager<CCooperateFightManager>()->ChestWaits(), kOpenChestFirst}}) ||
           ContestRules::RefuseBusy() || RefuseCost(action, way);
}
