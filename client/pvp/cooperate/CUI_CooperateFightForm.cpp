/*
 * Draws the lists of the cooperative fight page and leads the player from a click to a request.
 * OnFrame compares the manager's data with what was drawn last and redraws the lists that are out
 * of date. A click on a waiting team or on a fight goes through AfterWarning, which may first ask
 * the player to agree to a cost, and then on to DoSendJoin or OpenCreateTeamForm. The data can
 * change while that question is open, so a team is passed on by its index and looked up again at
 * each step.
 */
#include "client/pvp/cooperate/CUI_CooperateFightForm.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/data/CMarkDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/pvp/common/WaitingTeams.h"

using namespace CooperateRules;
using namespace gCooperateFight;
using g_Func::SetGOActive;
using gString::STR;

static const TypeName<CUI_CooperateFightForm> kName;

namespace {

constexpr int kNormalTeam = 1400377, kWaiting = 1400386, kHasTeam = 1400390, kUsedUp = 1400396,
              kEventTeam = 1400399;
// Formats to "Event_-1", which is meant to match no panel, so OpenDetailForm hides them.
constexpr int kNoDetail = -1;

Ref<CCooperateFightManager> Fights() { return Manager<CCooperateFightManager>(); }
// 0 stands for no team. The player must exist here; OnFrame returns early without one before it
// draws.
int32_t OwnTeam() { return QZ::InGamePlayer()->m_iCooperateFightIdx; }

// A team for an event whose mark has no name falls back to the plain title, which holds just the
// two counts.
std::string TitleOf(const CCooperateFightManager::rTeamInfo& team) {
    const auto event = Fights()->FindCooperateEventFightData(team.action.byMapNpcIdx);
    const std::string name = DataMgrs::MarkData->GetMarkName(event.wStepMarkID);
    return team.action.IsEvent() && !name.empty()
               ? STR(kEventTeam, name, team.byCurMemberCount, team.byMaxCooperatePeopleCount)
               : STR(kNormalTeam, team.byCurMemberCount, team.byMaxCooperatePeopleCount);
}

const char* ButtonOf(const CCooperateFightManager::rTeamInfo& team) {
    // A member of a team sees a view button on his own team's row and a gray one on the others,
    // whatever those fights cost.
    if (OwnTeam() != 0) return team.iAryIdx == OwnTeam() ? "Btn_View" : "Btn_jointeam_Gray";
    if (!team.action.IsEvent()) return "Btn_Join";
    const auto event = Fights()->FindCooperateEventFightData(team.action.byMapNpcIdx);
    // Without a step mark the number of used fights is unknown, so no cost can be shown and the
    // row gets no button.
    if (event.wStepMarkID == 0) return "";
    const Standing standing = StandingOf(event);
    // A used-up event ends in the last case too; the click on it is then answered by AfterWarning
    // with kUsedUp.
    return standing == Standing::Free   ? "Btn_Join"
           : standing == Standing::Item ? "Btn_challenge"
                                        : "Btn_Usediamond";
}

// Goes through the five buttons and not just the shown one, because an entry may still show
// another from the last time. The gray buttons get the callback as well, so a click on them still
// leads to AfterWarning and its text.
void ShowEntry(Ref<SceneObject> entry, std::string_view shown, int count, int of, bool isOver,
               Callback choose) {
    for (const char* button :
         {"Btn_Join", "Btn_FreeJoin", "Btn_challenge", "Btn_challenge_Gray", "Btn_TeamFight_Gray"}) {
        // shown is a string_view, so this compares the letters and not the addresses.
        ShowRowPart(entry, button, button == shown);
        OnRowClick(entry, button, choose);
    }
    SetRowText(entry, "Label_count", Format("{0}/{1}", count, of));
    ShowRowPart(entry, "BG_Mask", isOver);
}

}  // namespace

bool CUI_CooperateFightForm::Offered() const { return Manager<ServerSettings>()->UseCooperatePage(); }

void CUI_CooperateFightForm::OnCreate() {
    m_teams = Child<WaitingTeams>("TeamList");
    if (m_teams) {
        m_teams->onPage = Action<int>::To(Fights(), &CCooperateFightManager::SendGetPageInfo);
        m_teams->onChoose = Action<int>::To(this, &CUI_CooperateFightForm::AskDoSendJoin);
        m_teams->onRow = Action<int>::Do(this, [this](int index) {
            // The list may have changed since the row was drawn, so the team can be gone by the
            // time of the click.
            if (const auto* team = Fights()->FindTeam(index)) OpenDetailForm(team->action.byMapNpcIdx);
        });
    }
    m_activities = Rows(Child("EventFight"));
    // The plus turns the literal into a plain const char*, the type that ShowPanel takes, before
    // it is stored as an argument.
    OnClick("Btn_NewTeam", &CUI_CooperateFightForm::ShowPanel, +"ChooseActivity", true);
    OnClick("ChooseActivity/Btn_X_Close", &CUI_CooperateFightForm::ShowPanel, +"ChooseActivity", false);
    OnClick("Btn_info", &CUI_CooperateFightForm::ShowPanel, +"Explain", true);
    OnClick("Explain/Btn_X_Close", &CUI_CooperateFightForm::ShowPanel, +"Explain", false);
    LinkTeamAndChest();
}

void CUI_CooperateFightForm::OnAppearDo() {
    Manager<CConnect>()->SedMessage(kMessages, 14);
    Fights()->AskForFirstPage();
    FreshoChestStatus();
    m_list = {};  // its players may have come or gone
    // Draws at once from what the manager already holds; the answers to the requests above show in
    // later frames.
    OnFrame();
}

void CUI_CooperateFightForm::OnLeave() {
    for (const char* panel : {"ChooseActivity", "Explain"}) ShowPanel(panel, false);
    OpenDetailForm(kNoDetail);
    // This hides the view and sends nothing, so the player stays in his team when he leaves the
    // page.
    SetSeats(Seats::Hidden);
    DoCloseChestEffect();
}

void CUI_CooperateFightForm::OnFrame() {
    if (!QZ::InGamePlayer()) return;
    const auto fights = Fights();
    // The wins, the rewards and the used counts change without a change in the event list, so they
    // are watched beside it. With 2 wins, 5 rewards and two events used once and not at all, this
    // becomes 2, 5, 1, 0.
    std::vector counts{fights->mbyWinStage(), fights->mbyMaxRewardCount()};
    for (const auto& event : fights->EventFights()) counts.push_back(UsedCount(event));
    const bool fightsChanged = m_fights.Changed(fights->EventFights(), counts);
    if (fightsChanged) CreateDayActivityObj();
    // The list is compared first so that its watch is brought up to date in any case; the other
    // way round, a change of fights would skip it and cause a second drawing in the next frame. A
    // change of fights counts here because the buttons of the teams depend on what the player has
    // used.
    if (m_list.Changed(fights->TeamList(), OwnTeam()) || fightsChanged) ShowTeamList();
    FollowOwnTeam();
}

void CUI_CooperateFightForm::ShowPanel(const char* name, bool shown) { SetGOActive(Child(name), shown); }

void CUI_CooperateFightForm::OpenDetailForm(int npc) {
    const auto panels = Child("ActivityExplan");
    if (!panels) return;
    for (SceneObject* panel : panels->Children()) {
        // Opens one panel by closing the others: 3 shows "Event_3", and 0 shows the one of the
        // normal fight.
        panel->SetActive(panel->Name() == Format("Event_{0}", npc));
        OnRowClick(panel, "Btn_X_Close",
                   Callback::To(this, &CUI_CooperateFightForm::OpenDetailForm, kNoDetail));
    }
}

void CUI_CooperateFightForm::AfterWarning(CooperateAction action, Way way, Subject stillThere,
                                          Callback then) {
    if (action.IsEvent() &&
        StandingOf(Fights()->FindCooperateEventFightData(action.byMapNpcIdx)) == Standing::UsedUp)
        return Tell(kUsedUp);
    std::string warning = WarningBefore(action, way);
    if (warning.empty()) return then();
    // The question can outlast the page, so it holds a reference that it tests before use.
    const Subject inView = [page = Ref<Component>(this)] { return page && page->Active(); };
    Ask(std::move(warning), Both(inView, std::move(stillThere)), std::move(then));
}

// --- The teams that wait

void CUI_CooperateFightForm::ShowTeamList() {
    const auto& list = Fights()->TeamList();
    std::vector<WaitingTeam> rows;
    for (const auto& team : list.teams)
        rows.push_back({.id = team.iAryIdx,
                        .leader = WaitingTeams::LookOf(team.iPID),
                        .title = TitleOf(team),
                        .members = team.byCurMemberCount,
                        .size = team.byMaxCooperatePeopleCount,
                        .button = ButtonOf(team)});
    if (m_teams) m_teams->Show(rows, list.page, list.pages);
    SetRowText(&Object(), "Label_WaittingCount", STR(kWaiting, list.waiting));
    ShowPanel("Btn_Member", OwnTeam() > 0);
    ShowPanel("Btn_NewTeam", OwnTeam() <= 0);
}

void CUI_CooperateFightForm::AskDoSendJoin(int index) {
    const auto* team = Fights()->FindTeam(index);
    if (!team) return;
    if (index == OwnTeam()) return DoSendGetMemberInfo();
    if (OwnTeam() != 0) return Tell(kHasTeam);
    // Keeps a copy of the action, not the pointer, since the list may be replaced meanwhile.
    // Comparing the action catches an index that now belongs to a team for another fight.
    const auto stillThere = [index, action = team->action] {
        const auto* now = Fights()->FindTeam(index);
        return now && now->action == action;
    };
    AfterWarning(team->action, Way::Join, stillThere,
                 Callback::To(this, &CUI_CooperateFightForm::DoSendJoin, index));
}

void CUI_CooperateFightForm::DoSendJoin(int index) {
    // The player may have taken his time over the question, so both the team and his own state are
    // checked anew.
    const auto* team = Fights()->FindTeam(index);
    if (team && !RefuseTeam(team->action, Way::Join))
        m_entry.Send(kMessages, 4, PacketWriter().Write<uint16_t>(static_cast<uint16_t>(index)));
}

// --- The fights for which a team can be formed

void CUI_CooperateFightForm::CreateDayActivityObj() {
    const int wins = Fights()->mbyWinStage(), rewards = Fights()->mbyMaxRewardCount();
    const auto normal = Child("NormalFight");
    ShowEntry(normal, wins < rewards ? "Btn_Join" : "Btn_TeamFight_Gray", wins, rewards, wins >= rewards,
              Callback::To(this, &CUI_CooperateFightForm::AskOpenCreateTeamForm, CooperateAction()));
    OnRowClick(normal, "", Callback::To(this, &CUI_CooperateFightForm::OpenDetailForm, 0));
    const auto& events = Fights()->EventFights();
    m_activities.Fill(static_cast<int>(events.size()),
                      [&](Ref<SceneObject> entry, int i) { ShowEventFight(entry, events[i]); });
}

// It counts the free fights, and after them those for an item.
void CUI_CooperateFightForm::ShowEventFight(Ref<SceneObject> entry,
                                            const rOneCooperateEventFightData& event) {
    const Standing standing = StandingOf(event);
    // Past the free fights the count starts again for the item fights. With 2 free and 3 for an
    // item, 1 used shows 1/2, 3 used show 1/3, and 6 used are held at 3/3. An event without item
    // fights stays at its free count, 2/2.
    const bool countsItems = standing != Standing::Free && event.UseItemCount != 0;
    const int of = countsItems ? event.UseItemCount : event.FreeCount;
    const int count = std::min(UsedCount(event) - (countsItems ? event.FreeCount : 0), of);
    // Fights for points get a gray button, yet they can still be chosen: the mask and the refusal
    // wait for UsedUp.
    const char* button = standing == Standing::Free   ? "Btn_FreeJoin"
                         : standing == Standing::Item ? "Btn_challenge"
                         : countsItems                ? "Btn_challenge_Gray"
                                                      : "Btn_TeamFight_Gray";
    ShowEntry(entry, button, count, of, standing == Standing::UsedUp,
              Callback::To(this, &CUI_CooperateFightForm::AskOpenCreateTeamForm,
                           CooperateAction{C_ActionKind_EventFight, event.byNpcIdx}));
    OnRowClick(entry, "", Callback::To(this, &CUI_CooperateFightForm::OpenDetailForm, int{event.byNpcIdx}));
    SetRowText(entry, "Label_title", DataMgrs::MarkData->GetMarkName(event.wStepMarkID));
    SetRowText(entry, "Label_explain", DataMgrs::MarkData->GetMarkStepDesc(event.wStepMarkID, 1));
}

void CUI_CooperateFightForm::AskOpenCreateTeamForm(CooperateAction action) {
    // No condition goes along, since a new team depends on no entry of the list.
    AfterWarning(action, Way::Create, {},
                 Callback::To(this, &CUI_CooperateFightForm::OpenCreateTeamForm, action));
}
