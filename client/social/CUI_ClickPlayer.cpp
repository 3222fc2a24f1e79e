#include "client/social/CUI_ClickPlayer.h"

#include "client/base/app/CSystemFlagManager.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/CUI_WarningMsgForm.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/FormHelpers.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/items/trade/CTradeItemManager.h"
#include "client/social/CUI_PlayerList.h"
#include "client/social/PlayerRow.h"
#include "client/social/chat/CUI_ChatMsgForm.h"
#include "client/social/friends/CFriendManager.h"
#include "client/social/guild/COrganManager.h"
#include "client/social/team/CTeamManager.h"
#include "client/social/team/CUI_GroupForm.h"
#include "client/vehicles/CH_TrafficTool.h"
#include "client/vehicles/CTrafficOrgManager.h"
#include "engine/draw/Sprite.h"
#include "engine/widgets/Grid.h"

using namespace gGameSysConst;
using enum E_TeamStatus;
using gGameRuleFunc::IsQGameScene;

namespace {

constexpr int C_BaseBGHeight = 190, C_OneBtnHeight = 40;
constexpr int kFoot = 35;  // of the last two buttons, above the lower edge

constexpr int kTeamsAreOff = 35002, kNoInvitingHere = 72144, kNeedsGuild = 1900018, kMayNotInvite = 40166;
constexpr int kNoChallengeHere = 40402, kBathes = 90276, kHeKeepsStall = 40115, kHeBathes = 90275,
              kHeWatches = 50086, kHeIsInCrew = 2000033, kChallengesAreOff = 20275, kNotInTraining = 73048,
              kHeIsInYourTeam = 40035;
constexpr int kHeIsInTeam = 2000014, kIsInTeam = 2000015, kRides = 2000017, kHasVehicle = 2000018;

bool IsOff(SystemFlag flag) {
    return Manager<CSystemFlagManager>()->GetSwitchFlagStatus(flag) == C_SystemFlag_Off;
}

bool AreGuildMates(const CBasePlayer& a, const CBasePlayer& b) {
    return a.OrgSerial != 0 && a.OrgSerial == b.OrgSerial;
}

bool SendAbout(uint8_t type, uint8_t kind, const CBasePlayer& target) {
    Manager<CConnect>()->SedMessage(type, kind, PacketWriter().Write<int32_t>(target.ID()));
    return true;
}

// --- The entries. Each answers whether it has gone through.

bool AddTeam(Cplayer&, CBasePlayer& target) {
    if (Refuse({{IsOff(C_SystemFlag_Team), kTeamsAreOff}})) return false;
    Manager<CTeamManager>()->RequestAddTeam(&target);
    return true;
}

bool InviteTeam(Cplayer&, CBasePlayer& target) {
    if (Refuse({{IsOff(C_SystemFlag_Team), kTeamsAreOff}})) return false;
    Manager<CTeamManager>()->InviteAddTeam(&target);
    return true;
}

bool AddFriend(Cplayer&, CBasePlayer& target) {
    CFriendManager::AskToBeFriends(target.ID());
    return true;
}

bool OpenTradeItemForm(Cplayer&, CBasePlayer& target) {
    CTradeItemManager::ClickTradePlayers(&target);
    return true;
}

bool SendMsg(Cplayer&, CBasePlayer& target) {
    CUI_ChatMsgForm::OnAddPrivateBtn(target.Name, target.ID());
    return true;
}

bool PKPlayer(Cplayer& me, CBasePlayer& target) {
    constexpr uint8_t kChallenge = 2, kPeaceful = 1;
    const auto scenes = DataMgrs::SceneData;
    const bool follows = target.m_TeamStatus == Member;
    if (Refuse({
            {scenes && (scenes->FindLimitType(me.SceneNum()) & kPeaceful), kNoChallengeHere},
            {me.isDoFishing, Texts::kFishes},
            {me.isDoBathinHome, kBathes},
            {me.m_bisAutoGather, Texts::kGathers},
            {me.m_byTraOrgIdx != 0, Texts::kInCrew},
            {me.KeepsStall(), Texts::kKeepsStall},
            {target.KeepsStall(), kHeKeepsStall},
            {target.isDoBathinHome, kHeBathes},
            {target.War_Style() == E_WarType::War_Guest, kHeWatches},
            {target.m_byTraOrgIdx != 0, kHeIsInCrew},
            {IsOff(C_SystemFlag_PK), kChallengesAreOff},
            {CHumManage::IsInTrainScene(me.SceneNum()), kNotInTraining},
            {follows && me.IsMe(target.Team.LeaderID), kHeIsInYourTeam},
        }))
        return false;
    const int challenged = follows ? target.Team.LeaderID : target.ID();
    Manager<CConnect>()->SedMessage(
        11, 2, PacketWriter().Write<uint8_t>(kChallenge).Write<int32_t>(challenged).Write<uint16_t>(0));
    return true;
}

bool InviteLegion(Cplayer& me, CBasePlayer& target) {
    const bool mayInvite =
        me.IsMe(me.GeneralID) || Manager<COrganManager>()->GetMemberAuthority(me.ID()).InviteJoin;
    return !Refuse({{IsQGameScene(target.SceneNum()), kNoInvitingHere},
                    {me.OrgSerial == 0, kNeedsGuild},
                    {!mayInvite, kMayNotInvite}}) &&
           SendAbout(39, 2, target);
}

bool MayBoard(const CBasePlayer& candidate, const CBasePlayer& owner, const CBasePlayer& target) {
    constexpr int kCrewIsFull = 2000013;
    const int aboard = Manager<CTrafficOrgManager>()->CrewOf(owner).byCrewCount;
    return !Refuse({
        {IsQGameScene(target.SceneNum()), kNoInvitingHere},
        {!AreGuildMates(candidate, owner), kNeedsGuild},
        {candidate.m_TeamStatus != None, &candidate == &target ? kHeIsInTeam : kIsInTeam},
        {candidate.isRiding(), kRides},
        {candidate.isTrafficTool() != E_TrafficUse::None, kHasVehicle},
        {aboard == 0, Refusal::kSilently},
        {owner.m_cTraffic && aboard >= owner.m_cTraffic->m_byCapacity, kCrewIsFull},
    });
}

bool InviteBoardOrg(Cplayer& me, CBasePlayer& target) {
    return MayBoard(target, me, target) && SendAbout(15, 19, target);
}

bool AskBoardOrg(Cplayer& me, CBasePlayer& target) {
    return MayBoard(me, target, target) && SendAbout(15, 20, target);
}

bool OpenGroupForm(Cplayer&, CBasePlayer&) {
    Form<CUI_GroupForm>()->AppearWithTeam();
    return true;
}

using Who = const CBasePlayer&;
bool Always(Who, Who) { return true; }

constexpr struct {
    const char* button;
    bool (*run)(Cplayer& me, CBasePlayer& target);
    bool (*isShown)(Who me, Who target);
} kEntries[] = {
    {"Btn_Join", AddTeam,
     [](Who me, Who he) { return me.m_TeamStatus == None && he.m_TeamStatus != Member; }},
    {"Btn_Invite", InviteTeam,
     [](Who me, Who he) { return me.m_TeamStatus == Leader && he.m_TeamStatus == None; }},
    {"Btn_Friend", AddFriend, [](Who, Who he) { return !Manager<CFriendManager>()->IsFriend(he.ID()); }},
    {"Btn_Trade", OpenTradeItemForm, Always},
    {"Btn_Whisper", SendMsg, Always},
    {"Btn_PK", PKPlayer, Always},
    {"Btn_Guild", InviteLegion, [](Who me, Who he) { return me.OrgSerial != 0 && he.OrgSerial == 0; }},
    {"Btn_InviteAboard", InviteBoardOrg,
     [](Who me, Who he) { return AreGuildMates(me, he) && me.m_bUseTraOrg && !he.m_bUseTraOrg; }},
    {"Btn_AskAboard", AskBoardOrg,
     [](Who me, Who he) { return AreGuildMates(me, he) && !me.m_bUseTraOrg && he.m_bUseTraOrg; }},
    {"Btn_Team", OpenGroupForm,
     [](Who me, Who he) { return he.Team.LeaderID >= 1 && he.Team.LeaderID == me.Team.LeaderID; }},
};

}  // namespace

void CUI_ClickPlayer::ShowPlayer(Ref<CBasePlayer> clickPlayer, bool NeedShowBackToList) {
    const auto me = QZ::InGamePlayer();
    if (!me || !clickPlayer || me->IsMe(clickPlayer->ID())) return;
    m_ClickPlayer = clickPlayer;
    m_cameFromList = NeedShowBackToList;
    Appear();
}

void CUI_ClickPlayer::Disappear() {
    if (!Visible()) return;
    m_ClickPlayer = nullptr;
    CBaseForm::Disappear();
}

void CUI_ClickPlayer::OnCreate() {
    UIHandle::FormAppeared().Add(Callback::To(this, &CUI_ClickPlayer::MakeWay));
    UIHandle::FormCameInFront().Add(Callback::To(this, &CUI_ClickPlayer::Disappear));  // or it would cover it
}

// The menu is drawn above the box with questions, and would hide them.
void CUI_ClickPlayer::MakeWay() {
    if (Form<CUI_WarningMsgForm>()->Visible()) Disappear();
}

void CUI_ClickPlayer::OnCreateDo() {
    StayAt(Layer::PlayerMenu);
    for (size_t entry = 0; entry < std::size(kEntries); ++entry)
        OnClick(kEntries[entry].button, &CUI_ClickPlayer::Choose, entry);
    OnClick("Btn_Back", &CUI_ClickPlayer::BackToList);
    OnClick("Btn_Close", &CUI_ClickPlayer::Disappear);
}

void CUI_ClickPlayer::OnAppearDo() {
    const auto me = QZ::InGamePlayer();
    if (!me || !m_ClickPlayer) return;
    ShowPlayerRow(Child("Player"), PlayerLook::Of(*m_ClickPlayer));
    int lines = 0;
    for (const auto& entry : kEntries) {
        const bool shown = entry.isShown(*me, *m_ClickPlayer);
        g_Func::SetGOActive(Child(entry.button), shown);
        lines += shown;
    }
    if (const auto column = Child<Grid>("Lines")) column->Layout();

    // All hangs on the upper edge of the background, which stays in the middle of the screen.
    const auto background = Child<Sprite>("Background");
    const auto back = Child<Button>("Btn_Back"), close = Child<Button>("Btn_Close");
    if (!background || !back || !close) return;
    const int height = C_BaseBGHeight + C_OneBtnHeight * (lines - 1);
    background->SetHeight(height);
    SetY(background, static_cast<float>(height / 2));
    for (const auto& button : {back, close}) SetY(button, static_cast<float>(kFoot - height));
    g_Func::SetGOActive(back, m_cameFromList);
    SetX(close, m_cameFromList ? -back->Object().Position().x : 0);
}

void CUI_ClickPlayer::Choose(size_t entry) {
    const auto me = QZ::InGamePlayer();
    if (!me || !m_ClickPlayer || kEntries[entry].run(*me, *m_ClickPlayer)) Disappear();
}

void CUI_ClickPlayer::BackToList() {
    Disappear();
    Form<CUI_PlayerList>()->Appear();
}
