/*
 * Draws the siege map and its panels from the state held in COrgOccupiedBattleMgr, and passes the
 * player's taps back to it as requests. OnCreateDo wires the buttons, OnAppearDo picks a state,
 * and OnFrame redraws when one of the watched values has changed. Most handlers act on
 * m_iClickStateIdx, the chosen state, so it has to be right before a panel opens. Joining goes
 * from SendJoinFight, with or without a question, to ConfirmJoinFight; the waiting panel then
 * lasts until the player's m_byWaittingFight is 0 or he leaves.
 */
#include "client/pvp/siege/CUI_OrgOccupiedBattleForm.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/data/COrgOccupiedBattleData.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/hud/CUI_PopInfo.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/pvp/siege/COrgOccupiedBattleMgr.h"
#include "client/pvp/siege/SiegeMaking.h"
#include "client/pvp/siege/SiegeScoreboard.h"
#include "client/social/PlayerRow.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/text/TextList.h"
#include "engine/widgets/Toggle.h"

using namespace g_Func;
using gString::STR;
using Self = CUI_OrgOccupiedBattleForm;
using Siege = COrgOccupiedBattleMgr;

namespace {

constexpr int kLordIs = 1400690, kNoOwner = 1400691, kContested = 1400692, kNoLord = 1400693;
constexpr int kCastleGroup = 210;
constexpr int kMostLossesThatScore = 10;

constexpr const char *kWaiting = "SW_waitform", *kJoinCheck = "SW_joincheck", *kWin = "SW_win",
                     *kLose = "SW_lose", *kChestInfo = "SW_rewardcheck", *kReadMe = "SW_Readme",
                     *kMaking = "SW_creatform", *kScoreboard = "SW_scoreboard";

// What differs between the states; the first three are alike.
struct Looks {
    // Names of child objects; stronghold is null where there is no such panel, so it has to be
    // tested before use.
    const char *castle, *rules, *stronghold;
};
constexpr Looks kLooks[] = {{"Icon_castle", "SW_ActivityInfo", "SW_StrongholdInfo"},
                            {"Icon_castle_NA", "SW_ActivityInfo_NA", nullptr},
                            {"Icon_tower", "SW_ActivityInfo_SA", "SW_StrongholdInfo_SA"}};
// States 1 to 3 take the first entry, 4 the second and 5 the third.
const Looks& LooksOf(int state) { return kLooks[state == 4 ? 1 : state == 5 ? 2 : 0]; }

// OnCreateDo wires the close buttons from this list and OnAppearDo hides what is on it, so a new
// panel has to be added here or it stays open from one visit to the next.
std::vector<const char*> Panels() {
    std::vector panels{kWaiting, kJoinCheck, kWin, kLose, kChestInfo, kReadMe, kMaking, kScoreboard};
    for (const Looks& looks : kLooks) {
        panels.push_back(looks.rules);
        if (looks.stronghold) panels.push_back(looks.stronghold);
    }
    return panels;
}

Siege& Model() { return *Manager<Siege>(); }
// The data may name more states than the map has places for, hence the upper limit of 5.
int OpenStates() { return std::min(DataMgrs::OrgOccupiedBattleData->GetOpenContinentsNum(), Siege::kStates); }
// The number of the state whose fight the player waits for; 0 if he waits for none or there is no
// player yet.
int WaitsFor() { return QZ::InGamePlayer() ? QZ::InGamePlayer()->m_byWaittingFight : 0; }
std::string Chest(int chest) { return Format("Info/Reward_New/Reward{0:D2}", chest); }
std::string Castle(int state) { return Format("Siege{0}/castle{0}", state); }
void ShowFlagColor(Ref<Sprite> flag, bool mine) {
    SetspriteNameAndNoSnap(flag, mine ? "Icon_flagblue" : "Icon_flagred");
}

}  // namespace

void Self::OnCreateDo() {
    for (const char* panel : Panels()) OnClick(std::string(panel) + "/Btn_Close", &Self::Show, panel, false);
    OnClick("Btn_Close", &Self::Disappear);
    OnClick("Btn_Readme", &Self::Open_SW_Readme);
    for (int state = 1; state <= Siege::kStates; ++state)
        if (const auto castle = Child<Toggle>(Castle(state))) {
            // The castles share one group because a single state is chosen at a time.
            castle->SetGroup(kCastleGroup);
            castle->onChange.Set(
                Action<Ref<Toggle>>::Do(this, [=, this](auto on) { DoClickCastle(state, on); }));
        }
    for (int chest = 1; chest <= Siege::kChests; ++chest) {
        OnClick(Chest(chest), &Self::OnChest, chest);
        OnClick(Chest(chest) + "_Gray", &Self::OpenRewardDescriptionForm, chest);
    }
    OnClick("Info/Btn_Check", &Self::OpenStateInfoForm);
    OnClick("Info/Btn_LookScore", &Self::OpenScoreboard);

    // Both buttons lead to the same method, which tells by WaitsFor whether to join or to show the
    // waiting panel.
    for (const char* button : {"SW_scoreboard/Btn_join", "SW_scoreboard/Btn_joined"})
        OnClick(button, &Self::SendJoinFight);
    for (const char* button : {"SW_joincheck/Confirm", "SW_win/Btn_again", "SW_lose/Btn_again"})
        OnClick(button, &Self::ConfirmJoinFight);
    OnClick("SW_joincheck/Cancel", &Self::Show, kJoinCheck, false);
    OnClick("SW_waitform/Btn_Leave", &Self::AskLeaveTeam);
    for (const char* header : SiegeScoreboard::kHeaders)
        OnClick(Format("SW_scoreboard/{0}/btn_event", header), &Self::OpenActivityInfoForm);
    OnClick("SW_creatform/Siege_inform/Btn_introduce", &Self::OpenStrongholdInfoForm);
    // Without their panels these two stay null, so each use tests them; without the scoreboard
    // OnFrame draws nothing at all.
    if (const auto panel = Child(kMaking)) m_making = panel->Add<SiegeMaking>();
    if (const auto panel = Child(kScoreboard)) m_scoreboard = panel->Add<SiegeScoreboard>();
}

void Self::OnAppearDo() {
    for (const char* panel : Panels()) Show(panel, false);
    // Taking the number also clears it, so the fought state is preselected once and the next
    // opening starts at 1 again.
    const int fought = std::exchange(Model().m_iClickStateIdx, 0);
    // The number may be 0 or lie beyond the open states: with three open, a fought 2 stays 2,
    // while 0 and 5 both become 1.
    m_iClickStateIdx = fought >= 1 && fought <= OpenStates() ? fought : 1;
    if (const auto castle = Child<Toggle>(Castle(m_iClickStateIdx))) castle->Set(true);
    // Forgets what was last drawn, so that the OnFrame below fills the map at once even if nothing
    // has changed since the form was closed.
    m_shown = {};
    OnFrame();
    // Has to come last: the loop above hides the result panels, and the scoreboard that opens with
    // them needs the chosen state.
    if (std::exchange(m_bOpenWinOrLostForm, false)) FreshFightResult();
}

void Self::Disappear() {
    // A result still waiting for the form is dropped, or it would pop up at some later, unrelated
    // opening.
    m_bOpenWinOrLostForm = false;
    if (Visible()) Form<CUI_PopInfo>()->PopInfoClose();
    CBaseForm::Disappear();
}

void Self::OnFrame() {
    const auto me = QZ::InGamePlayer();
    if (!Visible() || !m_scoreboard || !me) return;
    // Gold is watched because SiegeMaking colours the cost by it, and the guild because flags and
    // owner's terms depend on it. A new value drawn by this form has to be covered here or by the
    // manager's counter, or it goes stale.
    if (!m_shown.Changed(Model().Changes(), m_iClickStateIdx, me->m_byWaittingFight, me->OrgSerial,
                         me->Gold()))
        return;
    SetStateInfo();
    ShowChosenState();
    ShowWaitingSide();
    if (m_scoreboard->Active()) m_scoreboard->Draw();
    OnThingsChange();
}

void Self::OnThingsChange() {
    if (m_making && m_making->Active()) m_making->SetMakingInfo();
}

// The question about joining is out of date whether the siege begins or ends; the making panel has
// to go only at the beginning, as nothing can be made during a siege.
void Self::OnPhaseChange() {
    if (!Visible()) return;
    Show(kJoinCheck, false);
    if (Model().mbStartAction()) Show(kMaking, false);
}

void Self::Show(const char* part, bool shown) { SetGOActive(Child(part), shown); }

// --- The map

std::string Self::GetStateName(int state) {
    // The names are taken from the map's own labels, so a state without its label gets an empty
    // name.
    const auto name = Child<Label>(Format("Siege{0}/Label_Index{0}", state));
    return name ? name->Text() : "";
}

void Self::DoClickCastle(int state, Ref<Toggle> castle) {
    // A castle that is switched off reports here too and must not change the choice. Nothing is
    // drawn here: OnFrame notices the new number.
    if (castle->Value()) m_iClickStateIdx = state;
}

void Self::SetStateInfo() {
    for (int state = 1; state <= Siege::kStates; ++state) {
        const auto place = Child(Format("Siege{0}", state));
        SetGOActive(place, state <= OpenStates());
        // The state's number gives way to other marks where the player's guild is the owner.
        ShowRowPart(place, Format("Index{0}", state), !Model().IsMine(state));
        ShowFlagColor(GetChildComponent<Sprite>(place, Format("flag{0}", state)), Model().IsMine(state));
        SetRowText(place, "Label_guild", Model().GetStateInfo(state).OwnOrgName.Shown());
    }
}

void Self::ShowChosenState() {
    const int number = m_iClickStateIdx;
    const COneState& state = Model().GetStateInfo(number);
    // While the siege runs a former owner counts for nothing: the guild's place says that the
    // state is contested, and the button for the scores is hidden.
    const bool runs = Model().mbStartAction(), owned = !runs && state.OwnOrgSerialNo;
    const std::string guild = state.OwnOrgName.Shown();
    const auto info = Child("Info");
    SetspriteNameAndNoSnap(Child<Sprite>("Info/castle"), LooksOf(number).castle);
    ShowFlagColor(Child<Sprite>("Info/flag"), Model().IsMine(number));
    SetRowText(info, "Label_Name", GetStateName(number));
    SetRowText(info, "Label_Guild", owned ? guild : STR(runs ? kContested : kNoOwner));
    SetRowText(info, "Label_Post", owned ? STR(kLordIs, state.OwnOrgChiefName.Shown(), guild) : STR(kNoLord));
    ShowRowPart(info, "Btn_LookScore", owned);
    // Outside a siege this button opens the making of items, which state 4 doesn't allow; during
    // one it opens the scoreboard, which every state has.
    ShowRowPart(info, "Btn_Check", runs || number != Siege::kSoloState);
    ShowRowPart(info, "Btn_Check/Making", !runs);
    ShowRowPart(info, "Btn_Check/Fighting", runs);
    for (int chest = 1; chest <= Siege::kChests; ++chest) {
        const bool due = Model().IsChestDue(number, chest);
        // Of the bright chest and the gray one exactly one is visible. During a siege all three
        // are bright, since a tap then only describes them; afterwards only those that are due.
        SetGOActive(Child(Chest(chest)), runs || due);
        SetGOActive(Child(Chest(chest) + "_Gray"), !runs && !due);
        SetGOActive(Child(Chest(chest) + "_RedHint"), due);
        SetGOActive(Child(Chest(chest) + "_Taken"), !runs && Model().IsChestTaken(number, chest));
    }
}

void Self::OnChest(int chest) {
    if (Model().mbStartAction()) return OpenRewardDescriptionForm(chest);
    Model().AskForChest(m_iClickStateIdx, chest);
}

// The database 5 has rewards of its own; elsewhere the third chest has no description.
void Self::OpenRewardDescriptionForm(int chest) {
    // With chest 2, database 5 shows RewardInfo02_New alone and any other shows RewardInfo02
    // alone; the rest are hidden, as an earlier tap may have left one open.
    const bool isNew = Manager<ServerSettings>()->DatabaseID() == 5;
    const auto panel = Child(kChestInfo);
    SetGOActive(panel, true);
    for (int one = 1; one <= Siege::kChests; ++one) {
        ShowRowPart(panel, Format("RewardInfo{0:D2}", one), one == chest && !isNew);
        ShowRowPart(panel, Format("RewardInfo{0:D2}_New", one), one == chest && isNew);
    }
}

void Self::OpenStateInfoForm() {
    if (Model().mbStartAction()) return OpenScoreboard();
    if (m_making) m_making->Open(m_iClickStateIdx, GetStateName(m_iClickStateIdx));
}

void Self::OpenScoreboard() {
    // The panel opens without waiting for the answer; OnFrame draws it again once the manager's
    // counter moves.
    Model().C_SSendGetStateAllOrgScoreInfo(m_iClickStateIdx);
    if (m_scoreboard) m_scoreboard->Open(m_iClickStateIdx, GetStateName(m_iClickStateIdx));
}

void Self::OpenActivityInfoForm() { Show(LooksOf(m_iClickStateIdx).rules, true); }

void Self::OpenStrongholdInfoForm() {
    if (const char* panel = LooksOf(m_iClickStateIdx).stronghold) Show(panel, true);
}

void Self::Open_SW_Readme() {
    Show(kReadMe, true);
    const auto text = Child<TextList>("SW_Readme/Infodetail2");
    if (!text) return;
    text->Clear();
    text->Add(std::string(Trim(Model().ReadMe())));
    text->SetScrolled(0);
}

// --- Fights

void Self::SendJoinFight() {
    constexpr int kNotBegun = 1400673, kOnlyOnFirstLine = 1400679, kWaitsElsewhere = 1400686;
    const auto me = QZ::InGamePlayer();
    // The remainder picks the line: server 301 passes, 302 is refused. Waiting for the chosen
    // state itself is no reason to refuse, as the next step handles it.
    if (!me || Refuse({{!Model().mbStartAction(), kNotBegun},
                       {Manager<ServerSettings>()->ServerID() % 100 != 1, kOnlyOnFirstLine},
                       {WaitsFor() && WaitsFor() != m_iClickStateIdx, kWaitsElsewhere}}))
        return;
    // A second tap while waiting shows the panel again instead of sending another request.
    if (WaitsFor()) return OpenWaitFightForm();
    // The question is only for a player without a team in a state that takes teams; all others go
    // straight on.
    if (me->m_TeamStatus != E_TeamStatus::None || m_iClickStateIdx == Siege::kSoloState)
        return ConfirmJoinFight();
    Show(kJoinCheck, true);
}

// Also serves the buttons for another fight on the result panels, where the chosen state is the
// one just fought, unless the player has picked another since.
void Self::ConfirmJoinFight() {
    for (const char* panel : {kJoinCheck, kWin, kLose}) Show(panel, false);
    Model().AskToJoin(m_iClickStateIdx);
}

void Self::OpenWaitFightForm() {
    Show(kJoinCheck, false);  // who has tapped once more before the answer is asked no longer
    Show(kWaiting, true);
    ShowWaitingSide();
}

// Who the enemies will be is never told.
void Self::ShowWaitingSide() {
    const auto panel = Child(kWaiting);
    // Only hides the panel and doesn't open it, so a player who has closed it while waiting isn't
    // disturbed by the next redraw.
    if (!WaitsFor()) return SetGOActive(panel, false);
    SetRowText(panel, "Label_location", GetStateName(WaitsFor()));
    // Seat 0 is the leader's. In state 4, where one fights alone, seats 1 to 3 are dimmed.
    for (int place = 0; const int32_t id : Model().MySide()) {
        const auto seat = GetChildComponent<Sprite>(panel, Format("Sprite{0}", place));
        // The place is counted up here, before the test for a missing seat, so that a gap doesn't
        // shift the players after it.
        const bool barred = place++ > 0 && WaitsFor() == Siege::kSoloState;
        if (!seat) continue;
        seat->SetColor(barred ? Color{0.5f, 0.5f, 0.5f, 1} : Color{});
        // An empty place, or a player whom the client doesn't know at the moment, gets the empty
        // look, which also wipes whoever sat there before.
        const auto player = id ? FindPlayer(id) : nullptr;
        ShowPlayerRow(&seat->Object(), player ? PlayerLook::Of(*player) : PlayerLook{});
    }
}

void Self::AskLeaveTeam() {
    constexpr int kAllWillLeave = 1400683, kReallyLeave = 1400684;
    const auto me = QZ::InGamePlayer();
    if (!me) return;
    if (me->m_TeamStatus == E_TeamStatus::None) return LeaveTeam();
    // Keeps the state waited for at the time of asking, so that a late yes can't leave a different
    // wait or a fight that has begun.
    const Subject stillWaits = [state = WaitsFor()] { return WaitsFor() == state; };
    Form<TSe_TalkMsgFormPlus>()->Ask(
        STR(me->m_TeamStatus == E_TeamStatus::Leader ? kAllWillLeave : kReallyLeave), stillWaits,
        Callback::To(this, &Self::LeaveTeam));
}

void Self::LeaveTeam() {
    Siege::LeaveTeam();
    // Closes at once, without waiting for the server's answer.
    Show(kWaiting, false);
}

void Self::AppearWithResult() {
    // Must be set before Appear, since OnAppearDo is what reads it.
    m_bOpenWinOrLostForm = true;  // the template may have yet to come
    Appear();
}

void Self::FreshFightResult() {
    Show(kWin, Model().mbyFightResul() == Siege::Won);
    Show(kLose, Model().mbyFightResul() == Siege::Lost);
    // The note still shows at the tenth loss and is gone from the eleventh.
    Show("SW_lose/Label", Model().LastLoseCount() <= kMostLossesThatScore);
    OpenScoreboard();
}
