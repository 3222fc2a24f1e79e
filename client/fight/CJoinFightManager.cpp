/*
 * Turns taps on the map into requests to watch, join or start a fight. Toggle sets one mode at a
 * time, and TapPlayer or TapNpc then checks the reasons against it and sends the request; without
 * a mode, a tap on a fighter opens a menu that leads to the same checks. Both tap methods tell the
 * caller by their result whether the tap is used up. A challenge ends its mode once it is sent,
 * while watching and joining by mode leave theirs set.
 */
#include "client/fight/CJoinFightManager.h"

#include <algorithm>
#include <initializer_list>

#include "client/base/app/CSystemFlagManager.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/RoleRules.h"
#include "client/base/types/gString.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/hud/CMainForm.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "engine/input/Input.h"

using enum E_WarType;
using gString::STR;

namespace {

constexpr float kJoinReach = 170;  // between figures; of a player without one the server judges
constexpr int kMenuTitle = 1700014, kMenuWatch = 1700012, kMenuJoin = 1700013;
constexpr int kNotHere = 40402, kBathing = 90276, kOtherBathes = 90275, kHeWatches = 50086, kIsOver = 60040;

struct ModeTexts {
    E_WarType mode;
    int onlyLeaders, begins, ends;
};
// One row for each mode that Toggle can set: the refusal for team members, and what is said when
// the mode begins and ends.
constexpr ModeTexts kModes[] = {
    {War_Guest, 40044, 1700004, 1700007},
    {War_Join, 40045, 1700005, 1700008},
    {War_PkMapNPC, 40046, 1700006, 1700009},
};
// Doesn't test for a missing row, so it may be asked only for the three modes above. CancelSelect
// therefore returns on War_None before it comes here.
const ModeTexts& TextsOf(E_WarType mode) { return *std::ranges::find(kModes, mode, &ModeTexts::mode); }

// The lowest bit of the scene's limits forbids challenges; other bits don't matter here.
bool ForbidsChallenges(const Cplayer& me) { return DataMgrs::SceneData->FindLimitType(me.SceneNum()) & 1; }
// Somebody who watches has a war style too, but no fight of his own that could be watched or
// joined.
bool Fights(const CBasePlayer& player) {
    return player.War_Style() != War_None && player.War_Style() != War_Guest;
}
// Why there is no fight of his to go to. Who taps himself knows.
int WhyNoFight(const Cplayer& me, const CBasePlayer& other) {
    if (me.IsMe(other.ID())) return Refusal::kSilently;
    return other.War_Style() == War_Guest ? kHeWatches : kIsOver;
}

void ShowChallenging(bool pressed) {
    if (const auto screen = CMainForm::Instance())
        screen->SetPKBtnStatus(pressed ? CMainForm::PKBtn::Pressed : CMainForm::PKBtn::Normal);
}

// The layout is fixed: one byte for the type, four for the target and two for the index. The
// target is a player's ID, or an NPC's number, and only an NPC needs the index.
void Send(E_WarType type, int target, uint16_t index = 0) {
    Manager<CConnect>()->SedMessage(
        11, 2, PacketWriter().Write<uint8_t>(type).Write<int32_t>(target).Write<uint16_t>(index));
}

// A team's fight is its leader's.
void AskForFightOf(E_WarType type, const CBasePlayer& other) {
    // An ID of 0, as when the leader isn't known, sends nothing.
    if (const int id = other.m_TeamStatus != E_TeamStatus::None ? other.Team.LeaderID : other.ID())
        Send(type, id);
}

void Watch(const Cplayer& me, const CBasePlayer& other) {
    // The conditions and texts are all worked out before Refuse is called, so none of them may
    // rely on an earlier one having stopped the list.
    if (!Refuse({{!Fights(other), WhyNoFight(me, other)},
                 {other.isDoBathinHome, kOtherBathes},
                 {me.isDoBathinHome, kBathing},
                 {me.isDoFishing, Texts::kFishes},
                 {me.m_bisAutoGather, Texts::kGathers}}))
        AskForFightOf(War_Guest, other);
}

// Stricter than Watch: it also refuses in training scenes and beyond the reach. A distance of
// exactly 170 still passes, and the distance is measured only when the other has a figure, hence
// the test of Role() in the same condition.
void Join(const Cplayer& me, const CBasePlayer& other) {
    constexpr int kNotInTraining = 73047, kTooFar = 40007;
    if (!Refuse({{me.isDoFishing, Texts::kFishes},
                 {me.m_bisAutoGather, Texts::kGathers},
                 {other.isDoBathinHome, kOtherBathes},
                 {me.isDoBathinHome, kBathing},
                 {CHumManage::IsInTrainScene(me.SceneNum()), kNotInTraining},
                 {!Fights(other), WhyNoFight(me, other)},
                 {other.Role() && (me.LocalPos() - other.LocalPos()).Length() > kJoinReach, kTooFar}}))
        AskForFightOf(War_Join, other);
}

void Challenge(const Cplayer& me, const CBasePlayer& other) {
    constexpr int kChallengesAreOff = 20275, kHeIsInYourTeam = 40035;
    using namespace gGameSysConst;
    // True only for a member who isn't the leader. The challenge then goes to his leader, and is
    // refused when that leader is the player himself.
    const bool follows = other.m_TeamStatus == E_TeamStatus::Member;
    if (Refuse({{ForbidsChallenges(me), kNotHere},
                {me.isDoFishing, Texts::kFishes},
                {me.isDoBathinHome, kBathing},
                {me.m_bisAutoGather, Texts::kGathers},
                {other.isDoBathinHome, kOtherBathes},
                {other.War_Style() == War_Guest, kHeWatches},
                {Manager<CSystemFlagManager>()->GetSwitchFlagStatus(C_SystemFlag_PK) == C_SystemFlag_Off,
                 kChallengesAreOff},
                {follows && me.IsMe(other.Team.LeaderID), kHeIsInYourTeam}}))
        return;
    Send(War_PkPlayers, follows ? other.Team.LeaderID : other.ID());
    // The mode ends with the sending and doesn't wait for an answer, so after a refusal the player
    // has to pick it again.
    Manager<CJoinFightManager>()->ClearSelect();  // the server may refuse
}

}  // namespace

void CJoinFightManager::Toggle(E_WarType mode) {
    const auto me = QZ::InGamePlayer();
    // Read before CancelSelect, which resets the mode. Picking the mode that is set just ends it;
    // picking another ends the old one first: from joining to watching the player is told 1700008
    // and then 1700004.
    const bool wasSet = m_JoinType == mode;
    CancelSelect();
    // The test of me must stand before Refuse, whose conditions use it. A member of a team can't
    // set any mode, as the leader acts for the team.
    if (wasSet || !me ||
        Refuse({{mode == War_PkMapNPC && ForbidsChallenges(*me), kNotHere},
                {me->m_TeamStatus == E_TeamStatus::Member, TextsOf(mode).onlyLeaders}}))
        return;
    Tell(TextsOf(mode).begins);
    m_JoinType = mode;
    if (mode == War_PkMapNPC) ShowChallenging(true);
}

bool CJoinFightManager::CancelSelect() {
    if (m_JoinType == War_None) return false;
    // The text depends on the mode, so it is told before the mode is cleared.
    Tell(TextsOf(m_JoinType).ends);
    ClearSelect();
    return true;
}

// Ends the mode without a word, for logging out and after a request. The button is released first,
// while the mode still tells whether it was pressed.
void CJoinFightManager::ClearSelect() {
    if (m_JoinType == War_PkMapNPC) ShowChallenging(false);
    m_JoinType = War_None;
}

// A double tap chooses once, and its second tap is no ordinary one though the mode may have ended.
bool CJoinFightManager::IsSecondChoice() {
    // The exchange stands on the left so that it runs on every call. With a challenge mode set,
    // the first tap stores true and returns false; the challenge clears the mode; the second tap
    // takes out that true, stores false and is swallowed. So it must be called once for each tap.
    return std::exchange(m_lastTapChose, m_JoinType != War_None) && Input::IsSecondTap();
}

bool CJoinFightManager::TapPlayer(Ref<CBasePlayer> tapped) {
    constexpr int kNotInTraining = 73048;
    const auto me = QZ::InGamePlayer();
    if (!me || !tapped) return false;
    if (IsSecondChoice()) return true;
    if (m_JoinType == War_Guest) {
        Watch(*me, *tapped);
    } else if (m_JoinType == War_Join) {
        Join(*me, *tapped);
    } else if (m_JoinType == War_PkMapNPC) {
        // Returning true uses up the tap although nothing was sent, and the mode stays for another
        // try.
        if (Refuse({{CHumManage::IsInTrainScene(me->SceneNum()), kNotInTraining}})) return true;
        // Tapping oneself is a way to leave the challenge mode. The cast to void gives both
        // branches the same type.
        me->IsMe(tapped->ID()) ? void(CancelSelect()) : Challenge(*me, *tapped);
    } else {
        // Only somebody in a fight gets the menu; for others, and for War_SerPKFakePlayer, the tap
        // stays an ordinary one.
        if (!Fights(*tapped) || tapped->War_Style() == War_SerPKFakePlayer) return false;
        Form<TSe_TalkMsgFormPlus>()->showMsg(Action<int>::To(this, &CJoinFightManager::ClickPlayerDo, tapped),
                                             Callback::Do(this, [] {}), STR(kMenuTitle),
                                             {STR(kMenuWatch), STR(kMenuJoin)});
    }
    return true;
}

// The other may have left, or ended the fight, while the menu was open.
void CJoinFightManager::ClickPlayerDo(Ref<CBasePlayer> tapped, int choice) {
    // A mode may have been set while the menu was open, and this choice replaces it. Watch and
    // Join go through their full lists of reasons again, as these may have changed too.
    ClearSelect();
    if (const auto me = QZ::InGamePlayer(); me && tapped) (choice == 0 ? Watch : Join)(*me, *tapped);
}

bool CJoinFightManager::TapNpc(uint16_t npc, uint16_t index) {
    constexpr int kTakesNoChallenge = 60054;
    const auto me = QZ::InGamePlayer();
    // Asked before the tests below, so that the memory of the last tap stays right even when this
    // one turns out to be ordinary.
    if (IsSecondChoice()) return true;
    if (m_JoinType != War_PkMapNPC || !me || ForbidsChallenges(*me)) return false;
    // A refusal uses up the tap but leaves the mode set, so another NPC can be tapped at once.
    if (Refuse(
            {{!gGameRuleFunc::TakesChallenge(npc, DataMgrs::NpcData->FindOne(npc).CanPk), kTakesNoChallenge},
             {me->isDoFishing, Texts::kFishes},
             {me->isDoBathinHome, kBathing},
             {me->m_bisAutoGather, Texts::kGathers}}))
        return true;
    Send(War_PkMapNPC, npc, index);
    ClearSelect();
    return true;
}
