/*
 * Walks the player to a place, scene by scene, and puts the question about a pet. Within one scene
 * OnClickDo walks straight there; otherwise it plans a list of nodes and heads for the first.
 * DoUpdateNextScene then compares the player's scene with the current node and the one after it,
 * and walks on, takes the next node or plans anew. DoPlayerNowSceneWalkTo ends each of these ways
 * by looking for a free spot.
 */
#include "client/events/guide/CGuideClickDo.h"

#include "client/actions/CFNpcManager.h"
#include "client/actions/CFollowNpc.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/data/events/CEveDoorLinkData.h"
#include "client/base/rules/MapRules.h"
#include "client/base/types/GBig5Fun.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/events/CEventManage.h"
#include "client/map/CMap.h"
#include "client/social/team/CUI_GroupForm.h"
#include "engine/core/World.h"

namespace {
constexpr const char* kWho = "guide";
constexpr int kNoWay = 1400329;
constexpr double kFirstCheck = 2, C_UpdateGuideMoveInterval = 3;
constexpr float C_ArriveCheckRange = 10;
}  // namespace

bool CGuideClickDo::CommGuideDoCheck() {
    const auto root = Manager<GameRoot>();
    const auto me = QZ::InGamePlayer();
    return root && root->CurrGameStatus().SceneStatus == E_GameScene::GameScene && me && me->Role() &&
           !QZ::FightShows() && !Manager<CEventManage>()->DoingEvent();
}

void CGuideClickToMap::OnClickDo() {
    const auto me = QZ::InGamePlayer();
    if (!me || !me->Role()) return;
    // Cleared before anything can fail: an empty list keeps DoUpdateNextScene idle, both for a
    // walk within one scene and when no way is found.
    m_tGuideNodes.clear();
    m_iCurrGuideNodeIdx = 0;
    if (me->SceneNum() == m_target.scene) return DoPlayerNowSceneWalkTo(m_target.at);
    if (!DataMgrs::EveDoorLinkData->Count() || !m_target.scene)
        return Log::Error(kWho, "搜尋導航場景錯誤! 原因: {}",
                          m_target.scene ? "場景連結資料尚未初始化!" : "鏈結樹 起始場景ID錯誤!");
    m_tGuideNodes = gGuideMethods::FindGuidePath(*DataMgrs::EveDoorLinkData, me->SceneNum(), m_target,
                                                 me->TrafficWayKind() == E_TrafficWay::Sky);
    if (m_tGuideNodes.empty()) return Tell(kNoWay);
    for (const auto& [scene, at] : m_tGuideNodes)
        Log::Debug(kWho, "導航路徑: 場景{} X:{} Y:{}", scene, at.x, at.y);
    m_tNextCheckTime = World::Time() + kFirstCheck;
    DoPlayerNowSceneWalkTo(m_tGuideNodes[0].at);
}

// Adding 1 to the index keeps an empty list from wrapping round: 0 + 1 < 0 is false. Before the
// last node this holds even while he stands still, as between two scenes.
bool CGuideClickToMap::IsLeading() const {
    return m_iCurrGuideNodeIdx + 1 < m_tGuideNodes.size() ||
           (CMap::Current() && CMap::Current()->IsWalking());
}

void CGuideClickToMap::DoUpdateNextScene() {
    // Neither this return nor the next one moves the time of the next check, so after a fight or
    // an event the walk goes on at the first frame let through. CommGuideDoCheck also vouches for
    // the player and his role, which are used unchecked below.
    if (m_tGuideNodes.empty() || World::Time() < m_tNextCheckTime || !CGuideClickDo::CommGuideDoCheck())
        return;
    if (!QZ::IsInGame() || Manager<GameRoot>()->IsChangingPlayerScene() || !CMap::Current()) return;
    m_tNextCheckTime = World::Time() + C_UpdateGuideMoveInterval;
    const auto me = QZ::InGamePlayer();
    const auto [scene, at] = m_tGuideNodes[m_iCurrGuideNodeIdx];
    if (m_iCurrGuideNodeIdx + 1 == m_tGuideNodes.size()) {
        const Vec2 off = me->Role()->Object().Position().XY() - Vec2{at.ToV2().x, -at.ToV2().y};
        m_bArriveCurrent =
            off.x >= 0 && off.x < C_ArriveCheckRange && off.y >= 0 && off.y < C_ArriveCheckRange;
    } else if (me->SceneNum() == scene) {
        if (!CMap::Current()->IsWalking()) DoPlayerNowSceneWalkTo(at);
    } else if (me->SceneNum() == m_tGuideNodes[m_iCurrGuideNodeIdx + 1].scene) {
        // With nodes for scenes 5, 7 and 9 and index 0, arriving in 7 makes the index 1 before its
        // place is read.
        DoPlayerNowSceneWalkTo(m_tGuideNodes[++m_iCurrGuideNodeIdx].at);
    } else {
        // He is in neither scene, so the route is planned again from where he is now.
        OnClickDo();
    }
}

// There, or to the nearest free spot around it.
void CGuideClickToMap::DoPlayerNowSceneWalkTo(TPoint place) {
    static constexpr Vec2 kAround[] = {{0, -1}, {-1, -1}, {-1, 0}, {-1, 1}, {0, 1}, {1, 1}, {1, 0}, {1, -1}};
    constexpr float kRing = 10, kWidestRing = 50;
    const auto map = CMap::Current();
    if (!map) return;
    const Vec2 goal{place.ToV2().x, -std::abs(place.ToV2().y)};
    for (float reach = 0; reach <= kWidestRing; reach += kRing)
        for (const Vec2 way : kAround) {
            // At reach 0 all eight ways give the goal itself, so it is tried first. Then come
            // squares around it: from 100, -200 a reach of 20 with way -1, 1 gives 80, -180. The
            // block serves only the test; the walk gets the spot.
            const Vec2 spot = goal + way * reach, block = gGameRuleFunc::MapToBlockPos(spot).ToV2();
            if (!CMap::CheckBlocked(block.x, block.y, CMap::PlayerWay()))
                return map->UseAStarSearchPath(spot);
        }
    Log::Debug(kWho, "位置:{} 剛好在障礙點上且無法找到鄰近的可行走位置!", place.ToString());
}

void CGuideDoConfirmChangePet::OnClickDo(int npc, const std::string& question) {
    if (!CGuideClickDo::CommGuideDoCheck()) return;
    // The answer comes later, so the pet is looked up only then; if it is not found, nothing
    // happens.
    Ask(GBig5Fun::ToStringSimplified(question), {}, Callback::Do(QZ::InGamePlayer().Get(), [npc] {
            if (const auto pet = CFNpcManager::GetPlayerFNpc(npc)) CUI_GroupForm::DoSetNpcGoFight(pet);
        }));
}
