// The page of cooperative fights: the team that the player forms or belongs to, and the chest that it wins.
#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/items/CThingManage.h"
#include "client/items/forms/CUI_ItemForm.h"
#include "client/pvp/common/RewardChest.h"
#include "client/pvp/cooperate/CUI_CooperateFightForm.h"
#include "client/pvp/hub/CUI_DuplicationForm.h"
#include "client/social/PlayerRow.h"

using namespace CooperateRules;
using namespace gCooperateFight;

namespace {

enum Request : uint8_t { kCreate = 1, kLeave = 5, kGetMemberInfo = 8, kGetReward = 10 };
constexpr int kBagIsFull = 1400371;
constexpr double C_CloseChestEffectAfterSecs = 2;
constexpr const char* kChestButton = "Btn_GetTreasure";

Ref<CCooperateFightManager> Fights() { return Manager<CCooperateFightManager>(); }
int32_t OwnTeam() { return QZ::InGamePlayer()->m_iCooperateFightIdx; }
void OpenItemForm() { Form<CUI_ItemForm>()->Open(); }

void Send(Request request, const PacketText& fields = {}) {
    Manager<CConnect>()->SedMessage(kMessages, request, fields);
}

// The server answers with the members, which reach the cards through FollowOwnTeam once they
// differ from those drawn.
void AskForOwnTeam() {
    Send(kGetMemberInfo, PacketWriter().Write<uint16_t>(static_cast<uint16_t>(OwnTeam())));
}

// From then on the server looks for their enemies.
bool AllAreReady() {
    const auto& seats = Fights()->CooperateFightersInfo();
    // all_of is true for an empty list, so the player's own seat must be found first; otherwise a
    // team whose members have not arrived would count as ready.
    return std::ranges::count(seats, QZ::InGamePlayer()->ID(), &rCooperateFighterInfo::iPID) &&
           std::ranges::all_of(seats, [](const rCooperateFighterInfo& seat) {
               // A member whom the client cannot find counts as not ready, whatever his status
               // says.
               return seat.byStatus != C_Status_Idle && FindPlayer(seat.iPID);
           });
}

}  // namespace

void CUI_CooperateFightForm::LinkTeamAndChest() {
    m_cards = Child<TeamSeats>("NewTeam");
    if (m_cards)
        m_cards->onSeat = [this](Ref<SceneObject> card, int, const rCooperateFighterInfo& member) {
            ShowSeat(card, member);
        };
    OnClick("Btn_Member", &CUI_CooperateFightForm::DoSendGetMemberInfo);
    OnClick("NewTeam/Btn_X_Close", &CUI_CooperateFightForm::SetSeats, Seats::Hidden);
    OnClick("Btn_CreateTeam", &CUI_CooperateFightForm::DoSendCreateTeam);
    OnClick("Btn_Quit", &CUI_CooperateFightForm::DoLeaveTeam);

    m_chest = Child<RewardChest>("ChestEffect");
    OnClick(kChestButton, &CUI_CooperateFightForm::DoSendGetReward);
    // The icons are named with two digits, from "Icon_Chest_01" on, and ask for the reward just as
    // the button does.
    for (int icon = 1; icon <= C_RewardCount; ++icon)
        OnClick(Format("Icon_Chest_{0:D2}", icon), &CUI_CooperateFightForm::DoSendGetReward);
}

// --- The team

void CUI_CooperateFightForm::SetSeats(Seats seats) {
    m_seats = seats;
    // Forgets the drawn members, so that FollowOwnTeam fills the cards again even when the same
    // team is opened twice.
    m_members = {};
    ShowPanel("NewTeam", seats != Seats::Hidden);
    ShowPanel("Btn_CreateTeam", seats == Seats::NewTeam);
    ShowPanel("Btn_Quit", seats == Seats::OwnTeam);
    // Hidden until FollowOwnTeam has drawn the team and found all of it ready.
    ShowPanel("NowLoading", false);
    if (seats != Seats::Hidden) ShowPanel("ChooseActivity", false);
}

void CUI_CooperateFightForm::OpenCreateTeamForm(CooperateAction action) {
    // Just the cost is checked while the form opens; the player's situation can still change and
    // is checked by DoSendCreateTeam.
    if (RefuseCost(action, Way::Create)) return;
    m_action = action;
    SetSeats(Seats::NewTeam);
    if (m_cards) m_cards->ShowNewTeam();
}

void CUI_CooperateFightForm::DoSendCreateTeam() {
    // m_action was set by OpenCreateTeamForm, so that form has to come first. Three single bytes
    // go out, in this order: size, kind, fight.
    if (m_cards && !RefuseTeam(m_action, Way::Create))
        m_entry.Send(
            kMessages, kCreate,
            PacketWriter().Write<uint8_t>(m_cards->Size(), m_action.byActionKind, m_action.byMapNpcIdx));
}

void CUI_CooperateFightForm::DoSendGetMemberInfo() {
    if (OwnTeam() == 0) return;
    AskForOwnTeam();
    // Shows the members already known without waiting for the answer.
    ShowMember();
}

void CUI_CooperateFightForm::AskFreshMemberInfo(int32_t team) {
    // A hidden view needs no news, as DoSendGetMemberInfo asks again when it is opened.
    if (team > 0 && team == OwnTeam() && m_seats != Seats::Hidden) AskForOwnTeam();
}

// Without a team FollowOwnTeam hides the view again at once.
void CUI_CooperateFightForm::ShowMember() {
    SetSeats(Seats::OwnTeam);
    FollowOwnTeam();
}

// Moves the view along with the player's team number. A number that appears while the form for a
// new team is open turns it into the view of that team, and a number that falls back to 0 closes
// it. The first test stands before the others so that the same call can go on to draw the members.
void CUI_CooperateFightForm::FollowOwnTeam() {
    if (m_seats == Seats::NewTeam && OwnTeam() != 0) SetSeats(Seats::OwnTeam);
    if (m_seats != Seats::OwnTeam) return;
    if (OwnTeam() == 0) return SetSeats(Seats::Hidden);
    const auto& seats = Fights()->CooperateFightersInfo();
    // Runs from OnFrame, so the cards are filled again just when the members differ.
    if (!m_cards || !m_members.Changed(seats)) return;
    m_cards->ShowTeam(seats, static_cast<int>(seats.size()));
    ShowPanel("NowLoading", AllAreReady());
}

void CUI_CooperateFightForm::ShowSeat(Ref<SceneObject> card, const rCooperateFighterInfo& member) {
    // The cards of a team not yet formed come here too; formed is then false and hides all five
    // parts.
    const bool formed = m_seats == Seats::OwnTeam, mine = QZ::InGamePlayer()->IsMe(member.iPID);
    const bool idle = formed && member.byStatus == C_Status_Idle;
    const bool ready = formed && member.byStatus == C_Status_Standby;
    ShowRowPart(card, "Btn_confirm", mine && idle);
    ShowRowPart(card, "Btn_Item", mine && idle);
    // Once everybody is ready the player can no longer take it back, as the search for enemies has
    // begun.
    ShowRowPart(card, "Btn_cancel", mine && ready && !AllAreReady());
    ShowRowPart(card, "Label_preparing", !mine && idle);
    ShowRowPart(card, "Label_ready", ready);
    OnRowClick(card, "Btn_confirm",
               Callback::To(Fights(), &CCooperateFightManager::DoSendStandBy, C_Status_Standby));
    OnRowClick(card, "Btn_cancel",
               Callback::To(Fights(), &CCooperateFightManager::DoSendStandBy, C_Status_Idle));
    OnRowClick(card, "Btn_Item", Callback::Do(this, OpenItemForm));
}

void CUI_CooperateFightForm::DoLeaveTeam() {
    Send(kLeave);
    // Closes the view without waiting for the server. As the seats are then hidden, FollowOwnTeam
    // does not open them again while the old team number remains.
    SetSeats(Seats::Hidden);
    // Asks for the page on show again, because the player's leaving changes the list.
    Fights()->SendGetPageInfo(Fights()->TeamList().page);
}

// --- The chest

void CUI_CooperateFightForm::FreshoChestStatus() {
    // Also stops a running timer, which would otherwise hide the new chest.
    DoCloseChestEffect();  // of the one before
    if (!m_chest || !Fights()->ChestWaits()) return;
    ShowPanel("ChestEffect", true);
    ShowPanel("Label_TapIt", true);
    m_chest->Show(RewardChest::State::Ready);
    // DoSendGetReward switched the button off for the last chest.
    if (const auto button = Child<Button>(kChestButton)) button->SetUsable(true);
}

void CUI_CooperateFightForm::DoSendGetReward() {
    // Comes before the request, so that a chest is not asked for while the bag has no room. The
    // hub makes way for the items, where the player can clear some.
    if (CThingManage::GetEmptyGridCount() == 0) {
        Tell(kBagIsFull);
        Form<CUI_DuplicationForm>()->Disappear();
        return OpenItemForm();
    }
    if (!Fights()->ChestWaits()) return;
    // Keeps a second press from sending the request again; FreshoChestStatus switches the button
    // back on.
    if (const auto button = Child<Button>(kChestButton)) button->SetUsable(false);
    Send(kGetReward);
}

void CUI_CooperateFightForm::OpenChest() {
    if (!m_chest) return;
    m_chest->Show(RewardChest::State::Opened);
    m_chest->PopOpen();
    ShowPanel("Label_TapIt", false);
    DoCloseChestEffectAfterSecs();  // also if no items follow
}

void CUI_CooperateFightForm::ShowGetRewardEffect(std::span<const std::pair<uint16_t, int>> items) {
    // The chest may have been closed before the items arrive; they are then not shown.
    if (!m_chest || !m_chest->Active()) return;
    m_chest->ClearItems();
    for (const auto& [item, count] : items) m_chest->PopItem(item, count, RewardChest::Flight::StaysUp);
    DoCloseChestEffectAfterSecs();
}

void CUI_CooperateFightForm::DoCloseChestEffectAfterSecs() {
    // Starts the time anew, so that one timer runs at most. A chest opened at second 0 whose items
    // come at second 1 closes at second 3, not at 2.
    CancelDelayed(&CUI_CooperateFightForm::DoCloseChestEffect);
    Delay(C_CloseChestEffectAfterSecs, &CUI_CooperateFightForm::DoCloseChestEffect);
}

void CUI_CooperateFightForm::DoCloseChestEffect() {
    // Needed because OnLeave and FreshoChestStatus call this directly, with the timer perhaps
    // still running.
    CancelDelayed(&CUI_CooperateFightForm::DoCloseChestEffect);
    ShowPanel("ChestEffect", false);
}
