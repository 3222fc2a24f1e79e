// The hub's list of dungeons that wait for players. Over it open the one that the player thinks of joining,
// and the choice of a new one.
#include "client/base/app/Managers.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/base/ui/Watch.h"
#include "client/pvp/common/WaitingTeams.h"
#include "client/pvp/dungeon/CDuplicationManager.h"
#include "client/pvp/dungeon/DungeonFacts.h"
#include "client/pvp/dungeon/DungeonRequests.h"
#include "client/pvp/hub/HubPage.h"
#include "engine/widgets/TextInput.h"
#include "engine/widgets/Toggle.h"

using g_Func::SetGOActive;

// Shows the manager's list and offer, and holds nothing of its own but the chosen template. Clicks
// go to DungeonRequests or the manager; what the server answers changes the manager, and OnFrame
// notices the difference and redraws. The offer panel follows the manager's offer, while the form
// for a new dungeon is opened and closed by the page itself.
class DungeonListPage final : public HubPage {
public:
    E_Page Page() const override { return E_Page::Choose; }
    bool Offered() const override { return CDuplicationManager::UseDuplicationForm(); }
    // Draws at once, so that the page doesn't appear with the state of its last visit.
    void OnAppearDo() override { OnFrame(); }
    void OnLeave() override;
    void OnFrame() override;

private:
    void OnCreate() override;
    void SetCurrentCreateDunList(const CDuplicationManager::rDuplicationInfo& list);
    void SetDunjoininfo(const std::optional<CDuplicationManager::Offer>& offer);
    void DoOpenCreatedunForm();
    void DoClickDuplicationObj(uint16_t dmId);
    void DoCreatedun();
    void DoCloseCreatedunPage();

    Ref<WaitingTeams> m_teams;
    Rows m_names, m_templates;
    uint16_t m_chosen = 0;  // the template of the new one
    // Copies of what was last drawn, compared by value; a new field in these structs takes part
    // through their defaulted operator==.
    Watch<CDuplicationManager::rDuplicationInfo> m_list;
    Watch<std::optional<CDuplicationManager::Offer>> m_offer;
};

static const TypeName<DungeonListPage> kName;
static constexpr int kNotBegun = 1200687;

void DungeonListPage::OnCreate() {
    m_teams = Child<WaitingTeams>("DunList");
    if (m_teams) {
        m_teams->onPage = Action<int>::Do(this, CDuplicationManager::AskForPage);
        // The id that comes back is the scene number which SetCurrentCreateDunList put into the
        // team.
        m_teams->onChoose = Action<int>::Do(this, DungeonRequests::DoOpenDunjoininfoForm);
    }
    m_names = Rows(Child("OnePlayerObj"));
    m_templates = Rows(Child("OneDuplicationObj"));
    OnClick("Btn_Createdun", &DungeonListPage::DoOpenCreatedunForm);
    OnClick("Btn_create", &DungeonListPage::DoCreatedun);
    OnClick("Createdunpage/Btn_X_Close", &DungeonListPage::DoCloseCreatedunPage);
    OnRowClick(&Object(), "Btn_AddDun", Callback::Do(this, DungeonRequests::DoAddDun));
    // Closes the offer in the manager, not the panel: the next OnFrame finds the offer gone and
    // hides it. Hiding the panel alone would leave the offer set, and DoAddDun would still have
    // something to join.
    OnRowClick(&Object(), "Dunjoininfo/Btn_X_Close",
               Callback::Do(this, [] { Manager<CDuplicationManager>()->CloseOffer(); }));
}

// Closing the offer also drops an answer that is still on its way, which would otherwise open the
// panel on the next visit.
void DungeonListPage::OnLeave() {
    DoCloseCreatedunPage();
    Manager<CDuplicationManager>()->CloseOffer();
}

void DungeonListPage::OnFrame() {
    const auto dungeons = Manager<CDuplicationManager>();
    if (m_list.Changed(dungeons->DuplicationInfo())) SetCurrentCreateDunList(dungeons->DuplicationInfo());
    if (m_offer.Changed(dungeons->DupDetailFromInfo())) SetDunjoininfo(dungeons->DupDetailFromInfo());
}

// Turns the manager's entries into the rows of the shared team list. The leader's place is taken
// by the dungeon: its name and level limit stand where a team would show its leader.
void DungeonListPage::SetCurrentCreateDunList(const CDuplicationManager::rDuplicationInfo& list) {
    std::vector<WaitingTeam> teams;
    for (const auto& dungeon : list.DuplicationInfoList) {
        const auto& scene = DataMgrs::SceneData->FindOne(dungeon.wSceneNo);
        // A scene that the table doesn't know is left out, so a page can show fewer rows than the
        // server sent.
        if (scene.ID == 0) continue;
        // A guild's dungeon goes by the guild's name from the server, others by the scene's name
        // from the table.
        const GivenName name = scene.IsOrg ? dungeon.strOrg : GivenName::OfTable(scene.Name.Str());
        teams.push_back(
            {.id = dungeon.wSceneNo,
             .leader = {.name = name, .level = scene.DupLimitLv, .element = WaitingTeams::kNoElement},
             .title = dungeon.MsgDesc.Shown(),
             .members = dungeon.byJoinCount,
             .size = scene.IsDupMis});
    }
    if (m_teams) m_teams->Show(teams, list.byNowPage, list.byTotalPage);
}

// The panel is visible exactly as long as there is an offer. Passing the member count makes
// ShowDungeonFacts choose its manner for opened dungeons.
void DungeonListPage::SetDunjoininfo(const std::optional<CDuplicationManager::Offer>& offer) {
    const auto panel = Child("Dunjoininfo");
    SetGOActive(panel, offer.has_value());
    if (!offer) return;
    ShowDungeonFacts(panel, offer->SceneNum, offer->joinCnt);
    SetRowText(panel, "Label_condition", gString::STR(kNotBegun));
    m_names.Fill(static_cast<int>(offer->MemberList.size()), [&](Ref<SceneObject> row, int i) {
        SetRowText(row, "Label_Playername", offer->MemberList[i].second.Shown());
    });
}

// --- A new one

void DungeonListPage::DoOpenCreatedunForm() {
    if (!DungeonRequests::MayBeginToCreate() || DataMgrs::SceneData->DungeonTemplates().empty()) return;
    const auto templates = Manager<CDuplicationManager>()->SortDmSceneList();
    SetGOActive(Child("Createdunpage"), true);
    m_templates.Fill(static_cast<int>(templates.size()), [&](Ref<SceneObject> row, int i) {
        SetRowText(row, "Label_dunname", DataMgrs::SceneData->GetName(templates[i]));
        const auto toggle = row->Get<Toggle>();
        if (!toggle) return;
        // A row may still be ticked from an earlier opening. It is reset without a call to the
        // handler, which would choose the old template.
        toggle->SetSilently(false);
        // The number is copied into the handler, because the list of templates is gone by the time
        // of the click.
        toggle->onChange.Set(Action<Ref<Toggle>>::Do(this, [this, dmId = templates[i]](Ref<Toggle> changed) {
            // A toggle that is switched off reports a change too; it must not replace the choice
            // just made on another row.
            if (changed->Value()) DoClickDuplicationObj(dmId);
        }));
    });
    // Choosing 0 empties the facts and leaves nothing chosen, so DoCreatedun refuses until a row
    // is ticked.
    DoClickDuplicationObj(0);
    if (const auto message = Child<TextInput>("InputMsg")) message->SetValue("");
}

void DungeonListPage::DoClickDuplicationObj(uint16_t dmId) {
    m_chosen = dmId;
    ShowDungeonFacts(Child("Createdunpage"), dmId);
}

void DungeonListPage::DoCreatedun() {
    const auto message = Child<TextInput>("InputMsg");
    // After a refusal the form stays open, with the message and the choice kept for another try.
    // Otherwise it closes as soon as the request is sent, without waiting for the server.
    if (DungeonRequests::DoCreatedun(m_chosen, message ? message->Value() : "")) DoCloseCreatedunPage();
}

void DungeonListPage::DoCloseCreatedunPage() { SetGOActive(Child("Createdunpage"), false); }
