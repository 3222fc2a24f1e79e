/*
 * Decides whether a guide's conditions hold for the player, finds the text for a guide result, and
 * works out a walk from scene to scene. Conditions are put to the player object or to the managers
 * and tables that hold the fact in question. Texts come from the mission's step descriptions or
 * from the result itself, with one stock string behind them. The path search knows nothing of the
 * player beyond its arguments, and no state is kept here between calls.
 */
#include "client/events/guide/gGuideMethods.h"

#include "client/actions/CINNManager.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CMarkDataManager.h"
#include "client/base/data/CTransferPointData.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/data/events/CEveDoorLinkData.h"
#include "client/base/types/GBig5Fun.h"
#include "client/base/types/gDataConst.h"
#include "client/base/types/gString.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/house/CUtensilManage.h"
#include "client/shop/CShoppingManager.h"

namespace {

constexpr int kNoDescription = 1802001;

// Marks come in pairs: the even one has the steps, the odd one is set at the end.
bool CheckPlayerMission(const Cplayer& me, uint16_t mark, const RGuideCondition& condition) {
    // A mark that the table doesn't know fails at once, even where the condition asks for an
    // unfinished mission.
    if (!DataMgrs::MarkData->FindOne(mark).ID) return false;
    // For 100 as for 101, the steps are looked up under 100 and the end under 101. Slot 0 means
    // that the player doesn't have the mission.
    const int slot = me.FindMission(mark & ~1);
    return condition.Test.DoValueCheck(slot ? me.Mission[slot].Quantity
                                            : gDataConst::C_NoneExistsMarkStepVal) &&
           Manager<CHumManage>()->CheckPlayerMissionFinished(mark | 1) == condition.MissionFinished;
}

bool CheckPlayerBeenScene(uint16_t scene) {
    const uint16_t mark = DataMgrs::TransferPointData->SceneIDToMarkID(scene);
    return mark && Manager<CHumManage>()->CheckPlayerMissionFinished(mark);
}

bool CheckCampPetExists(int npc) { return Manager<CUtensilManage>()->CheckCampPetExist(npc); }

bool IsInTheSky(uint16_t scene) { return scene == 58001 || scene == 58002; }

}  // namespace

bool gGuideMethods::HandleCheckCondition(const RGuideCondition& condition) {
    using enum E_GuideConditionType;
    const auto me = QZ::InGamePlayer();
    if (!me) return true;
    const E_GuideConditionType type = condition.CondType;
    const auto id = static_cast<uint16_t>(condition.TargetID);
    switch (type) {
        case Mark:
            return CheckPlayerMission(*me, id, condition);
        case Item:
            return condition.Test.DoValueCheck(me->GetItemQuant(id));
        case Lv:
            return condition.Test.DoValueCheck(me->TrueLv());
        case Gold:
            return condition.Test.DoValueCheck(me->Gold());
        case Money:
            return condition.Test.DoValueCheck(Manager<CShoppingManager>()->SavePoint());
        case Traffic:
            return me->TrafficID() == id;
        case BeenScene:
            return CheckPlayerBeenScene(id);
        case NowScene:
        case NotNowScene:
            // Opposite kinds share one test: for NotNowScene the right side is false, so the
            // result is true exactly when the player is elsewhere.
            return (me->SceneNum() == id) == (type == NowScene);
        case Pet:
        case NonePet:
            return me->IsFNpcExists(condition.TargetID) == (type == Pet);
        case InnPet:
        case NoInnPet:
            return Manager<CINNManager>()->CheckPetExist(condition.TargetID) == (type == InnPet);
        case CampPet:
        case NoCampPet:
            return CheckCampPetExists(condition.TargetID) == (type == CampPet);
        default:
            // Other kinds without a case count as met, so they can't hold back a group.
            return type != Fur;  // furniture is never looked for
    }
}

bool gGuideMethods::HandleCheckConditionGroup(const COneGuideData::Group& group) {
    // A group without conditions holds.
    return std::ranges::all_of(group.conditions, HandleCheckCondition);
}

std::string gGuideMethods::GetPlayerMissionDesc(uint16_t mark) {
    constexpr int kFinished = gDataConst::C_EndStepDescNum;
    const auto me = QZ::InGamePlayer();
    if (!me || !me->FindMission(mark)) return {};
    const int reached = me->GetMissionStep(mark);
    // Tries at most kFinished steps, from the present one down, and none below 1.
    for (int step = reached; step >= 1 && step > reached - kFinished; --step)
        if (auto text = DataMgrs::MarkData->GetMarkStepDesc(mark, static_cast<uint8_t>(step)); !text.empty())
            return text;
    // The last resort when none of those steps has a text; it may be empty too, and then
    // GetGuideDescription puts in the stock string.
    return DataMgrs::MarkData->GetMarkStepDesc(mark, kFinished);
}

std::string gGuideMethods::GetGuideDescription(const RGuideResult* result) {
    const std::string text = !result ? ""
                             : result->ResuType == E_GuideResultType::MarkDesc
                                 ? GetPlayerMissionDesc(static_cast<uint16_t>(result->TargetID))
                                 : GBig5Fun::ToStringSimplified(result->Text);
    return text.empty() ? gString::STR(kNoDescription) : text;
}

// The table says which scenes lead into one, so the search spreads from the target, a door at a time.
std::vector<GuidePlace> gGuideMethods::FindGuidePath(const CEveDoorLinkData& doors, uint16_t from,
                                                     GuidePlace target, bool flies) {
    constexpr int kMostDoors = 20;
    const bool reachesSky = flies || IsInTheSky(from);
    // Maps each scene to the next one towards the target. The target's 0 ends the walk below, so a
    // source of 0 must not be entered.
    std::unordered_map<uint16_t, uint16_t> nextOf{{target.scene, 0}};
    std::vector<uint16_t> ring{target.scene};
    // Each pass goes one door further out. The exchange empties ring first, so new scenes can be
    // pushed while the old ones are walked, and emplace keeps a scene's first entry, the one with
    // the fewest doors. With doors from 10 to 20 and 20 to 30 and the target 30, the passes enter
    // 20 (next 30), then 10 (next 20).
    for (int passed = 0; passed < kMostDoors && !nextOf.contains(from); ++passed)
        for (const uint16_t scene : std::exchange(ring, {}))
            for (const uint16_t source : doors.GetLinkSceneID(scene))
                if (source && (reachesSky || !IsInTheSky(source)) && nextOf.emplace(source, scene).second)
                    ring.push_back(source);
    if (!target.scene || !nextOf.contains(from)) return {};

    std::vector<GuidePlace> route;
    // Here `from` is in the map and isn't 0, so the route has at least one scene, even if he is
    // already there.
    for (uint16_t scene = from; scene; scene = nextOf.at(scene)) route.push_back({scene});
    TPoint reference = route.back().at = target.at;
    // Each earlier scene gets the spot of its link to the next one, or the zero point if no
    // position is found.
    for (size_t i = route.size() - 1; i >= 1; --i)
        route[i - 1].at = doors.FindLinkPos(route[i].scene, route[i - 1].scene, reference).value_or(TPoint());
    return route;
}
