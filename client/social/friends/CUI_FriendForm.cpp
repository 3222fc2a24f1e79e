/*
 * Draws the friend list and the recommended players from CFriendManager, and passes the player's
 * clicks on to it or to other forms. Nothing is pushed to the form: OnFrame compares a few
 * counters and values with those it last drew, and refills both tabs when one differs. Click
 * handlers therefore only set the selection or send a request, and the picture follows once the
 * manager's data has changed. Rows carry a player's number, not a place in the list, so a click
 * still means the same player after the list has moved.
 */
#include "client/social/friends/CUI_FriendForm.h"

#include <algorithm>

#include "client/actions/CUI_EmotionActionForm.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/MainButton.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/ScrollRows.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/pvp/arena/CPkManager.h"
#include "client/social/PlayerRow.h"
#include "client/social/chat/CUI_ChatMsgForm.h"
#include "client/social/friends/CFriendManager.h"
#include "client/social/guild/CUI_GuildForm.h"
#include "client/social/wedding/CUI_MarryCardForm.h"
#include "engine/text/Label.h"
#include "engine/widgets/Toggle.h"

using namespace g_Func;
using gString::STR;

namespace {

const MainButton<CUI_FriendForm> kButton("Btn_18");

constexpr int kRecommended = 4;
constexpr int kFriendsOfMost = 1900009, kReallyDelete = 1900011, kIsOffline = 1900012, kNeedsGuild = 1900018,
              kAllFriendsName = 1500045;

CFriendManager& Friends() { return *Manager<CFriendManager>(); }

int Spouse() {
    const auto me = QZ::InGamePlayer();
    return me ? me->MarryId : 0;
}

// The spouse's card can't be deleted, but the ordinary entry below it can.
bool MayDelete(int id) {
    // For the spouse the count starts at the second entry: the card alone gives 0, card and
    // ordinary entry give 1. The test for an empty list must come first, since a step past its
    // beginning would be out of range.
    const auto& list = Friends().FriendList();
    return !list.empty() &&
           std::ranges::count(list.begin() + (id == Spouse()), list.end(), id, &TOneFriend::ID);
}

}  // namespace

void CUI_FriendForm::OnCreateDo() {
    Friends().RefreshRecommandID();
    m_list = Child<ScrollRows>("List");
    OnClick("Btn_Close", &CUI_FriendForm::Disappear);
    OnClick("Btn_ToAll", &CUI_FriendForm::SendToAllFriend);
    OnClick("Btn_Emotion", &CUI_FriendForm::OpenEmotionForm);
    OnClick("Btn_Guild", &CUI_FriendForm::OpenGuild);
    OnClick("Btn_AddAll", &CUI_FriendForm::SendAllRecommandAddFriend);
    // This click goes straight to the manager. The new draw raises its Changes count, and OnFrame
    // then redraws the rows.
    OnRowClick(FShowObj(), "Btn_Refresh", Callback::To(&Friends(), &CFriendManager::RefreshRecommandID));
    for (int idx = 1; idx <= kRecommended; ++idx)
        OnClick(Format("Stranger{0}/Btn_Add", idx), &CUI_FriendForm::SendAddRecommandFriend, idx);
    for (const auto& [name, type] :
         {std::pair{"Tog_Friends", E_FormType::FriendList}, {"Tog_Recommended", E_FormType::RecommandList}})
        if (const auto tab = Child<Toggle>(name))
            tab->onChange.Set(Action<Ref<Toggle>>::Do(this, [this, type = type](Ref<Toggle> changed) {
                // A switch between tabs changes two toggles, one off and one on; only the one that
                // goes on chooses the panel.
                if (changed->Value()) RefreshFormType(type);
            }));
}

void CUI_FriendForm::OnAppearDo() {
    const bool any = Friends().CurrentFriendNum() > 0;
    if (const auto tab = Child<Toggle>(any ? "Tog_Friends" : "Tog_Recommended")) tab->Set(true);
    // Set directly as well, so the right panel shows even if the toggle already stood on and has
    // no change to report.
    RefreshFormType(any ? E_FormType::FriendList : E_FormType::RecommandList);
    m_selected = 0;
    // Forgetting what was drawn makes the OnFrame call below fill the rows now, before ToStart
    // scrolls the list.
    m_shown = {};
    OnFrame();
    if (m_list) m_list->ToStart();
}

void CUI_FriendForm::RefreshFormType(E_FormType type) {
    SetGOActive(Child("Panel_Friends"), type == E_FormType::FriendList);
    SetGOActive(Child("Panel_Recommended"), type == E_FormType::RecommandList);
}

void CUI_FriendForm::OnFrame() {
    // The order counts: Changed is asked only while the form is visible and has its list. A change
    // that comes while it is hidden isn't used up, and is drawn on the first visible frame.
    if (!Visible() || !m_list ||
        !m_shown.Changed(Friends().Changes(), Spouse(), m_selected, Manager<CPkManager>()->WinChanges()))
        return;
    SyncAllFriendInfo();
    for (int idx = 1; idx <= kRecommended; ++idx) RefreshOneRecommand(idx);
    const bool any = std::ranges::any_of(Friends().RecommandID, [](int id) { return id > 0; });
    SetGOActive(Child("Lab_Nobody"), !any);
    if (const auto button = Child<Button>("Btn_AddAll")) button->SetUsable(any);
}

// --- Friends

void CUI_FriendForm::SyncAllFriendInfo() {
    // A spouse who stands in the list twice has one row, at the top; it shows the fuller entry.
    std::vector<TOneFriend> shown;
    for (const TOneFriend& entry : Friends().FriendList()) {
        // Only the first row is compared, as the spouse alone can stand in the list twice. Entries
        // 7, 4, 7 give the rows 7, 4, with the data of the later 7 on top, and the label counts 2.
        if (!shown.empty() && shown.front().ID == entry.ID)
            shown.front() = entry;
        else
            shown.push_back(entry);
    }
    SetLabelShow(Child<Label>("Lab_Count"), STR(kFriendsOfMost, shown.size(), CFriendManager::kMostEntries));
    SetGOActive(Child("Panel_Friends/Lab_Empty"), shown.empty());
    // The callback holds its own copy of the rows, so it doesn't depend on this function's local
    // list when a row is filled later.
    m_list->Fill(static_cast<int>(shown.size()),
                 [this, shown](Ref<SceneObject> row, int index) { SyncOneFriendInfo(row, shown[index]); });
}

void CUI_FriendForm::SyncOneFriendInfo(Ref<SceneObject> row, const TOneFriend& entry) {
    ShowPlayerRow(row, {entry.Name, entry.LV, entry.Sex, entry.HeadStyle, entry.Element, entry.Job,
                        entry.VIPLevel, entry.PlayerPallet});
    const int id = entry.ID;
    const bool isSpouse = id == Spouse(), selected = id == m_selected;
    SetRowText(row, "Lab_Guild", entry.OrgName.Shown());
    SetRowText(row, "Lab_Medal", std::to_string(Manager<CPkManager>()->GetTotalWinNum(id)));
    ShowRowPart(row, "Guild", !entry.OrgName.empty());
    // Asks the manager, not the entry: for a spouse with two entries the row shows the ordinary
    // one, while IsOnline goes by the card.
    ShowRowPart(row, "Offline", !Friends().IsOnline(id));
    ShowRowPart(row, "Selected", selected && !isSpouse);
    ShowRowPart(row, "Selected_Love", selected && isSpouse);
    ShowRowPart(row, "Btn_Love", isSpouse);
    ShowRowPart(row, "Btn_Delete", selected && MayDelete(id));
    for (const auto& [button, method] : {std::pair{"", &CUI_FriendForm::OnClickFriendInfo},
                                         {"Btn_Love", &CUI_FriendForm::CallLoveHum},
                                         {"Btn_Delete", &CUI_FriendForm::DeleteFriend},
                                         {"Btn_Message", &CUI_FriendForm::SendMessage}})
        OnRowClick(row, button, Callback::To(this, method, id));
}

// No redraw is needed here, because the selection is one of the values that OnFrame watches.
void CUI_FriendForm::OnClickFriendInfo(int iPID) { m_selected = iPID; }

void CUI_FriendForm::DeleteFriend(int iPID) {
    Ask(
        STR(kReallyDelete), [iPID] { return Friends().IsFriend(iPID); },
        Callback::Do(this, [iPID] { CFriendManager::AskToDelete(iPID); }));
}

void CUI_FriendForm::SendMessage(int iPID) {
    if (!Friends().IsFriend(iPID) || Refuse({{!Friends().IsOnline(iPID), kIsOffline}})) return;
    const auto player = Manager<CHumManage>()->FindOther(iPID);
    Disappear();
    // The name of the player on the map is preferred; the one in the list serves for a friend who
    // isn't there.
    CUI_ChatMsgForm::OnAddPrivateBtn(player ? player->Name : Friends().GetFriendName(iPID), iPID);
}

void CUI_FriendForm::SendToAllFriend() {
    Disappear();
    CUI_ChatMsgForm::OnAddPrivateBtn(GivenName(STR(kAllFriendsName)), kAllFriends);
}

void CUI_FriendForm::CallLoveHum(int iID) {
    // The row may have been drawn before the marriage ended, so the number is compared with the
    // present spouse again.
    if (iID != Spouse()) return;
    Form<CUI_MarryCardForm>()->SetMarryHum();
    Disappear();
}

void CUI_FriendForm::OpenEmotionForm() {
    Disappear();
    Form<CUI_EmotionActionForm>()->Appear();
}

void CUI_FriendForm::OpenGuild() {
    const auto me = QZ::InGamePlayer();
    if (!me || Refuse({{me->OrgSerial == 0, kNeedsGuild}})) return;
    Disappear();
    Form<CUI_GuildForm>()->Appear();
}

// --- Recommended players

void CUI_FriendForm::RefreshOneRecommand(int idx) {
    const auto row = Child("Stranger" + std::to_string(idx));
    // A recommended player whom FindOther no longer finds has his row hidden, though his number
    // may still stand in RecommandID. Places run from 1 to 4; element 0 isn't used here.
    const auto player = Manager<CHumManage>()->FindOther(Friends().RecommandID.at(idx));
    SetGOActive(row, static_cast<bool>(player));
    if (player) ShowPlayerRow(row, PlayerLook::Of(*player));
}

void CUI_FriendForm::SendAddRecommandFriend(int idx) {
    // An empty place holds 0 and sends nothing, which lets SendAllRecommandAddFriend run over all
    // four without looking.
    if (const int id = Friends().RecommandID.at(idx); id > 0) CFriendManager::AskToBeFriends(id);
}

void CUI_FriendForm::SendAllRecommandAddFriend() {
    for (int idx = 1; idx <= kRecommended; ++idx) SendAddRecommandFriend(idx);
}
