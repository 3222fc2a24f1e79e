/*
 * Runs the guild window: the members, the search for other guilds, the applicants, the bulletin
 * and the panel for a member's rights. Clicks set the selected or the managed member or send a
 * request; the roster itself isn't changed here. OnFrame notices changes of the guild, the
 * selection or the player's own wins and then redraws everything from COrganManager. The bulletin
 * is handled apart, since a text that is being typed must not be overwritten by such a redraw.
 */
#include "client/social/guild/CUI_GuildForm.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/ScrollRows.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/social/chat/CUI_ChatMsgForm.h"
#include "client/social/guild/COrganManager.h"
#include "client/social/guild/CUI_GuildChest.h"
#include "client/social/guild/CUI_RecommendGuildForm.h"
#include "client/social/guild/GuildSearch.h"
#include "engine/input/Collider.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/TextInput.h"
#include "engine/widgets/Toggle.h"

using namespace g_Func;
using namespace gTeamConst;
using gString::STR;

namespace {

constexpr int kNeedsGuild = 1900018, kDefaultBulletin = 40159, kOnlyTheChief = 40186, kChooseMember = 1500063,
              kNotToOneself = 30139, kIsOffline = 1900012, kIsNotShown = 1900019;
constexpr int kChiefsTitle = 90008;  // those of deputies and members follow
constexpr int kApplicantCount = 2000006, kApplicantsWait = 2000007, kApplicantsLevel = 2000004;

// Indexed by Page, so the rows have to stand in the order of that enumeration.
constexpr struct {
    const char *tab, *page;
} kPages[] = {
    {"Tog_Members", "Page_Members"}, {"Tog_Search", "Search"}, {"Tog_Applicants", "Page_Applicants"}};

COrganManager& Guild() { return *Manager<COrganManager>(); }
// Without a player in the game there is nothing to refer to, so callers have to make sure of him
// first, as OpenGuild and OnFrame do.
Cplayer& Me() { return *QZ::InGamePlayer(); }
bool IAmChief() { return Me().IsMe(Me().GeneralID); }
std::string Bulletin() { return Guild().Declaration.empty() ? STR(kDefaultBulletin) : Guild().Declaration; }

}  // namespace

void CUI_GuildForm::OpenGuild() {
    if (!QZ::InGamePlayer()) return;
    // The player's own record decides which window opens, not the roster.
    if (Me().OrgSerial != 0) return Form<CUI_GuildForm>()->TriggerAppear();
    Form<CUI_RecommendGuildForm>()->TriggerAppear();
    Tell(kNeedsGuild);
}

void CUI_GuildForm::OnCreateDo() {
    using Self = CUI_GuildForm;
    OnClick("Btn_Close", &Self::Disappear);
    OnClick("Btn_Bulletin", &Self::SetBulletin);
    OnClick("Btn_Message", &Self::OnClickSendMessage);
    OnClick("Btn_MyRights", &Self::ShowMyAuthority, true);
    OnClick("MyRights/Btn_Fold", &Self::ShowMyAuthority, false);
    OnClick("Btn_Manage", &Self::OnClickOpenMemeberAuthority);
    OnClick("Rights/Btn_Fold", &Self::OnCloseMemberAuthortiy);
    OnClick("Btn_Transfer", &Self::OnClickSetChief);
    OnClick("Btn_Expel", &Self::OnClickExpel);
    const auto shown = FShowObj();
    OnRowClick(shown, "Btn_Leave", Callback::To(&Guild(), &COrganManager::LeaveBand));
    OnRowClick(shown, "Btn_Disband", Callback::To(&Guild(), &COrganManager::DoDismissArmy));
    OnRowClick(shown, "Btn_Chest", Callback::To(Form<CUI_GuildChest>(), &CUI_GuildChest::TriggerAppear));
    for (const bool agree : {true, false})
        OnRowClick(shown, agree ? "Btn_AgreeAll" : "Btn_RefuseAll",
                   Callback::Do(this, [agree] { COrganManager::SendAgreeAllApplyJoinOrg(agree); }));

    const auto onToggle = [this](const char* name, auto changed) {
        if (const auto toggle = Child<Toggle>(name))
            toggle->onChange.Set(Action<Ref<Toggle>>::Do(this, changed));
    };
    for (const Page page : {Members, Search, Applicants})
        onToggle(kPages[page].tab, [this, page](Ref<Toggle> tab) {
            // A change of page also concerns the tab that goes off, and that one must not open its
            // page again.
            if (tab->Value()) ShowPage(page);
        });
    onToggle("Tog_Invite", [this](Ref<Toggle> box) { OnChangeAuthority(Org_InviteJoin, box->Value()); });
    onToggle("Tog_Emblem", [this](Ref<Toggle> box) { OnChangeAuthority(Org_EditEmblem, box->Value()); });
    onToggle("Tog_Deputy", [this](Ref<Toggle> box) { OnChangeSubChifeAuthority(box); });

    m_search = GuildSearch::Link(Child("Search"), E_HaveOrg::Have);
    m_bulletin = Child<TextInput>("Input_Bulletin");
    m_writesBulletin = false;
    if (m_bulletin) m_bulletin->onSubmit.Set(Action<Ref<TextInput>>::To(this, &Self::OnFinishSetBulletin));
    // Tells of applicants who came before this window was created.
    if (!Guild().Applicants.empty()) TellOfApplicants();
}

void CUI_GuildForm::OnAppearDo() {
    m_iSelectMemberId = m_managed = 0;
    // Both watches are cleared so that the OnFrame at the end redraws everything, whether or not
    // the guild has changed since the last time.
    m_shown = {};
    m_bulletinNews = {};
    // An interrupted text is taken up again before OnFrame runs, because RefreshDeclaration would
    // otherwise replace it with the guild's bulletin. SetBulletin sets the flag anew, but only if
    // the player is still the chief.
    if (std::exchange(m_writesBulletin, false)) SetBulletin();
    ShowMyAuthority(false);
    if (m_search) m_search->CancelSearchInfo();
    if (const auto bulletin = Child<ScrollView>("Bulletin")) bulletin->ToStart();
    ShowPage(Members);
    OnFrame();
}

// What he is writing when a fight closes the window waits for him; what was refused goes with it.
void CUI_GuildForm::OnShowStateChange() {
    if (!Visible() && m_bulletin && m_bulletin->Active()) m_writesBulletin = m_bulletin->HasFocus();
    CBaseForm::OnShowStateChange();
}

void CUI_GuildForm::ShowPage(Page page) {
    m_page = page;
    if (const auto tab = Child<Toggle>(kPages[page].tab)) tab->Set(true);
    // The addresses of the entries are compared, so exactly one page is shown.
    for (const auto& other : kPages) SetGOActive(Child(other.page), &other == &kPages[page]);
    if (const auto list = Child<ScrollRows>(kPages[page].page)) list->ToStart();
    // Whoever opens this page has seen the applicants, so the count of unseen ones returns to 0.
    if (page == Applicants) Guild().SetApplyJoinOrgNum(0);
    if (page == Search && m_search) m_search->ShowFound();
}

void CUI_GuildForm::ShowSearchOrgAns(const TNJ_SuggestOrg& guild) {
    if (m_search) m_search->ShowSearchOrgAns(guild);
}

void CUI_GuildForm::TellOfApplicants() const {
    if (m_bulletin) Tell(kApplicantsWait);
}

// --- What is shown

void CUI_GuildForm::OnFrame() {
    if (!Visible() || !FShowObj() || !QZ::InGamePlayer()) return;
    // This runs on each frame, ahead of the comparison, since the end of typing is no change of
    // the guild and would go unnoticed below it.
    RefreshDeclaration();
    if (!m_shown.Changed(Guild().Changes(), m_iSelectMemberId, m_managed, Me().m_uPKWinNum_Total)) return;
    // The selected member may have left the guild in the meantime; the buttons refreshed below
    // depend on the selection.
    if (!Guild().FindMember(m_iSelectMemberId)) m_iSelectMemberId = 0;
    RefreshHeader();
    RefreshPlayerAuthority();
    RefreshMemberAuthority();
    SyncAllMember();
    RefreshApplicants();
}

void CUI_GuildForm::RefreshHeader() {
    const auto header = Child("Header");
    const COrganManager& guild = Guild();
    SetRowText(header, "Lab_Name", Me().ArmyGroupName.Shown());
    // Without a chief the index is 0, for which GetMemberName gives an empty name.
    SetRowText(header, "Lab_Chief", guild.GetMemberName(guild.FindMemberIdx(guild.ChiefID())).Shown());
    SetRowText(header, "Lab_Members", std::to_string(guild.GetMemberCount()));
    SetRowText(header, "Lab_Wins", std::to_string(guild.OrgTotalWin()));
    SetRowText(header, "Lab_Warning", guild.DissmissWarning());
    SetGOActive(Child("Btn_Chest/Hint"), guild.Box.WaitsFor(Me().ID()));
}

// Outside the chief's typing it takes no taps. What he has sent stands until there is news of the guild.
void CUI_GuildForm::RefreshDeclaration() {
    if (!m_bulletin || m_writesBulletin) return;
    if (m_bulletinNews.Changed(Guild().Changes())) m_bulletin->SetValue(Bulletin());
    // Noted while nobody is typing, so that OnFinishSetBulletin can tell a new text from an
    // untouched one.
    m_bulletinBefore = m_bulletin->Value();
    if (const auto taps = m_bulletin->Get<Collider>()) taps->SetEnabled(false);
}

void CUI_GuildForm::RefreshPlayerAuthority() {
    const TTH_authority myAuthority = Guild().GetMemberAuthority(Me().ID());
    const bool chief = IAmChief(), general = Guild().IsGeneral(Me().ID());
    // Rights can be managed only for a selected member who is neither the chief nor the player
    // himself.
    const bool manageable =
        m_iSelectMemberId != 0 && m_iSelectMemberId != Me().GeneralID && !Me().IsMe(m_iSelectMemberId);
    for (const auto& [part, shown] : {std::pair{"Btn_Disband", chief},
                                      {"Btn_Bulletin", chief},
                                      {"Btn_Transfer", chief},
                                      {"Btn_Leave", !chief},
                                      {"Btn_Expel", general},
                                      {"Btn_Manage", manageable && (chief || myAuthority.organize)},
                                      {"Tog_Applicants", myAuthority.InviteJoin},
                                      {"MayInvite/Mark", myAuthority.InviteJoin},
                                      {"MayEditEmblem/Mark", myAuthority.EditEmblem},
                                      {"IsDeputy/Mark", general && !chief}})
        SetGOActive(Child(part), shown);
    // If the right to invite is withdrawn while the applicants are open, their tab disappears, and
    // the page must not stay behind without it.
    if (m_page == Applicants && !myAuthority.InviteJoin) ShowPage(Members);
}

void CUI_GuildForm::SyncAllMember() {
    const auto list = Child<ScrollRows>("Page_Members");
    if (!list) return;
    auto members = Guild().Se_ArmyMemberList();
    std::ranges::stable_sort(members, {}, [](const TSe_ArmyMember& member) {
        // Ranks ascend while wins descend, which is what the minus sign is for: deputies with 12
        // and 5 wins give -12 and -5, so the one with 12 comes first. The wins are widened before
        // the sign changes, so that the lowest int can't overflow.
        return std::pair{member.rank, -int64_t{COrganManager::TotalWinsOf(member.ID)}};
    });
    // Taken before the call, because there the list is moved into the lambda, and the order in
    // which arguments are evaluated isn't fixed.
    const int count = static_cast<int>(members.size());
    list->Fill(count, [this, members = std::move(members)](Ref<SceneObject> row, int index) {
        SetOneMember(row, members[index]);
    });
}

void CUI_GuildForm::SetOneMember(Ref<SceneObject> row, const TSe_ArmyMember& member) {
    const auto me = QZ::InGamePlayer();
    ShowPlayerRow(row, member.look);
    // The titles are numbered in the order of the ranks: the chief gets 90008, and a rank one
    // higher gets 90009.
    SetRowText(row, "Lab_Duty", STR(kChiefsTitle + member.rank - Org_Chief));
    const bool online = member.OnState_Kind == TSe_ArmyMember::OnlineStatus;
    ShowRowPart(row, "Online", online);
    ShowRowPart(row, "Offline", !online);
    SetRowText(row, "Lab_State", STR(kIsNotShown));  // nobody can change that so far
    SetRowText(row, "Lab_Medal", std::to_string(COrganManager::TotalWinsOf(member.ID)));
    ShowRowPart(row, "Own", me && me->IsMe(member.ID));
    ShowRowPart(row, "Selected", member.ID == m_iSelectMemberId);
    // The click carries the member's ID and not his row, since rows change places as wins and
    // ranks change.
    OnRowClick(row, "", Callback::To(this, &CUI_GuildForm::OncliclMemberInfo, member.ID));
}

void CUI_GuildForm::RefreshApplicants() {
    const auto page = Child("Page_Applicants");
    const auto list = Child<ScrollRows>("Page_Applicants");
    if (!list) return;
    const auto& applicants = Guild().Applicants;
    if (m_page == Applicants) Guild().SetApplyJoinOrgNum(0);  // whoever comes meanwhile is seen, too
    const int count = static_cast<int>(applicants.size());
    SetRowText(page, "Lab_Total", STR(kApplicantCount, count));
    ShowRowPart(page, "Lab_Empty", count == 0);
    // With nobody waiting there is nothing to answer, so both buttons are blocked.
    for (const char* name : {"Btn_RefuseAll", "Btn_AgreeAll"})
        if (const auto button = g_Func::GetChildComponent<Button>(page, name)) button->SetUsable(count > 0);
    // The lambda holds its own copy of the applicants, and the buttons carry the ID, so an answer
    // goes to the one shown in the row even if the list has changed by then.
    list->Fill(count, [this, applicants](Ref<SceneObject> row, int index) {
        const int id = applicants[index].ID;
        ShowPlayerRow(row, applicants[index].look);
        SetRowText(row, "Level", STR(kApplicantsLevel, applicants[index].look.level));
        for (const bool agree : {true, false})
            OnRowClick(row, agree ? "Btn_Agree" : "Btn_Refuse",
                       Callback::Do(this, [=] { COrganManager::SendAgreeApplyJoinOrg(id, agree); }));
    });
}

// --- What every member can do, and the chief's bulletin

void CUI_GuildForm::ShowMyAuthority(bool shown) {
    if (shown) ShowPlayerRow(Child("MyRights"), PlayerLook::Of(Me()));
    SetGOActive(Child("MyRights"), shown);
}

void CUI_GuildForm::OnClickSendMessage() {
    const auto* member = Guild().FindMember(m_iSelectMemberId);
    // All conditions are worked out before Refuse is called, even if there is no member. They
    // therefore use the ID and don't reach through the pointer, which is followed only after this
    // check.
    if (Refuse({{!member, kChooseMember},
                {Me().IsMe(m_iSelectMemberId), kNotToOneself},
                {!Guild().IsOnline(m_iSelectMemberId), kIsOffline}}))
        return;
    const auto player = Manager<CHumManage>()->FindOther(member->ID);
    Disappear();
    // The name from the player object is preferred; the roster's serves for a member who isn't
    // found there.
    CUI_ChatMsgForm::OnAddPrivateBtn(player ? player->Name : member->look.name, member->ID);
}

void CUI_GuildForm::SetBulletin() {
    if (!m_bulletin || !IAmChief()) return;
    // From here on RefreshDeclaration leaves the field alone; otherwise it would switch the taps
    // off again on the next frame and could replace the text.
    m_writesBulletin = true;
    if (const auto taps = m_bulletin->Get<Collider>()) taps->SetEnabled(true);
    m_bulletin->Focus();
}

// Wherever he taps next, what he has written is sent. What is refused stays, to be made shorter.
void CUI_GuildForm::OnFinishSetBulletin() {
    const std::string& text = m_bulletin->Value();
    const bool isNew = text != m_bulletinBefore;
    // Marking the current count as seen keeps RefreshDeclaration from putting the old bulletin
    // back on the next frame. The new text then stands until the guild changes again.
    if (isNew) m_bulletinNews.Changed(Guild().Changes());  // what has come so far is older
    // An unchanged text ends the typing without a message. One that was sent ends it too, while a
    // refused one keeps the flag set, so the text isn't overwritten.
    m_writesBulletin = isNew && !COrganManager::SendDeclaration(text);
}

// --- The rights of a member

void CUI_GuildForm::OnClickOpenMemeberAuthority() { m_managed = m_iSelectMemberId; }

void CUI_GuildForm::RefreshMemberAuthority() {
    // The panel closes by itself when its member has left or has become the chief, whose rights
    // aren't managed here.
    if (m_managed == Me().GeneralID || !Guild().FindMember(m_managed)) m_managed = 0;
    const auto* member = Guild().FindMember(m_managed);
    SetGOActive(Child("Rights"), member != nullptr);
    if (!member) return;
    ShowPlayerRow(Child("Rights"), member->look);
    // The boxes are set silently, because a change that is reported would send the member's rights
    // to the server as if the player had tapped them.
    for (const auto& [name, value] : {std::pair{"Tog_Invite", member->authority.InviteJoin},
                                      {"Tog_Emblem", member->authority.EditEmblem},
                                      {"Tog_Deputy", member->rank != Org_Staff}})
        if (const auto box = Child<Toggle>(name)) box->SetSilently(value);
}

void CUI_GuildForm::OnChangeAuthority(GuildRight right, bool value) const {
    if (m_managed) Guild().SendAuthority(m_managed, right, value);
}

void CUI_GuildForm::OnChangeSubChifeAuthority(Ref<Toggle> box) {
    if (!m_managed) return;
    // The box has already changed when this is called, so its value is what the player wants and
    // not yet what is true.
    if (!Refuse({{!IAmChief(), kOnlyTheChief}}))
        box->Value() ? COrganManager::SetSubChief(m_managed) : COrganManager::UnSetSubChief(m_managed);
    m_shown = {};  // the box tells what holds, and the member has yet to agree
}

void CUI_GuildForm::OnClickSetChief() {
    if (m_managed && IAmChief()) Guild().SendAskDoChief(m_managed);
}

void CUI_GuildForm::OnClickExpel() {
    // The managed member is cleared before ExpelMember runs, so the panel closes on the next
    // redraw whatever becomes of the request.
    if (m_managed) COrganManager::ExpelMember(std::exchange(m_managed, 0));
}
