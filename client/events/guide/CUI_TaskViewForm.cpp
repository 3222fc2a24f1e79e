/*
 * Shows the missions of the player page by page, with the steps of the chosen one beside them.
 * TaskCheck gathers the list, RefreshShowObj clamps the page and fills its rows, and SelTaskTitle
 * fills the details. While the form is visible, OnFrame rebuilds the list when the player's change
 * flags are set, and only renews the details when the step alone has moved. Using a mission book
 * opens the form.
 */
#include "client/events/guide/CUI_TaskViewForm.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CMarkDataManager.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gDataConst.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/items/ItemUse.h"
#include "engine/draw/Sprite.h"
#include "engine/input/EventTrigger.h"
#include "engine/text/Label.h"
#include "engine/widgets/Toggle.h"

using namespace g_Func;

namespace {

constexpr int C_TaskPerPage = 10;

const ItemUses kBook{{UseStep::General, &CItemDataManager::IsMissionBook, [](const ItemUse&) {
                          // In a fight there is only the message, and the bag stays open.
                          if (QZ::IsFighting()) return Tell(Texts::kInFight);
                          Form<CUI_TaskViewForm>()->Appear();
                          ItemUse::CloseBag();
                      }}};

}  // namespace

void CUI_TaskViewForm::OnCreateDo() {
    FShowObj()->SetPosition({-184, 0, 0});
    m_rows = Rows(Child("Go_SetActive/Grid") ? Child("Go_SetActive/Grid")->ChildAt(0) : nullptr);
    for (const char* close : {"Btn_Close1", "Btn_Close2"}) OnClick(close, &CUI_TaskViewForm::Disappear);
    OnClick("Btn_PageL", &CUI_TaskViewForm::TurnPage, -1);
    OnClick("Btn_PageR", &CUI_TaskViewForm::TurnPage, 1);
}

void CUI_TaskViewForm::OnAppearDo() {
    // No mark in the list has the number 0, so nothing is chosen and the hint shows. The page is
    // kept from the last time.
    m_chosen = 0;
    RefreshShowObj();
}

void CUI_TaskViewForm::OnFrame() {
    const auto me = Visible() ? QZ::InGamePlayer() : nullptr;
    if (!me) return;
    if (me->BolChgMsn || me->BolChgBitMsn) RefreshShowObj();
    // The step watched is that of m_mission, the last one whose details were shown.
    if (m_step.Changed(me->GetMissionStep(m_mission))) SelTaskTitle(m_chosen);  // which sets neither
}

void CUI_TaskViewForm::TaskCheck() {
    constexpr int kFarthestEnd = 10;
    TaskList.clear();
    const auto me = QZ::InGamePlayer();
    if (!me) return;
    // Cleared here, where the list is rebuilt, or OnFrame would rebuild it on every frame.
    me->BolChgMsn = me->BolChgBitMsn = false;
    const CMarkDataManager& marks = *DataMgrs::MarkData;
    // Mind the sense of Visible: a mark that has it set is left out.
    const auto shows = [](const COneMarkData& mark) { return mark.ID && !mark.Visible; };
    // Neither the marks nor the player's bits may be overrun: with a highest bit of 100 and 9
    // elements in BitMission, the loop ends at 64.
    const int lastBit = std::min<int>(marks.wMaxBitNum(), 8 * static_cast<int>(me->BitMission.size() - 1));
    for (int bit = 1; bit <= lastBit; ++bit) {
        const COneMarkData& end = marks.FindOne2(bit);
        if (!shows(end) || !Manager<CHumManage>()->DetectBitMission(bit)) continue;
        // The steps are those of the mark before it, unless that is a mission of its own.
        const COneMarkData& before = marks.FindOne(end.ID - 1);
        // If the end is mark 205 and mark 204 exists without a bit, the steps are those of 204. If
        // 204 has a bit of its own, or does not exist, they are those of 205.
        TaskList.push_back({end.ID, before.ID && !before.BitID ? before.ID : end.ID, true});
    }
    // Slot 0 is passed over, so the array must have at least that one; an ID of 0 marks an empty
    // slot.
    for (const TMission& mission : std::span(me->Mission).subspan(1)) {
        if (!mission.ID) continue;
        uint16_t end = mission.ID;
        // Goes forward to the mark that has the bit, at most ten on: mission 300, with no bit at
        // 300 and 301 but one at 302, is listed under the name of 302 and keeps the steps of 300.
        for (int i = 0; i < kFarthestEnd && !marks.GetBitID(end); ++i) ++end;
        if (shows(marks.FindOne(end))) TaskList.push_back({end, mission.ID, false});
    }
}

void CUI_TaskViewForm::RefreshShowObj() {
    TaskCheck();
    // Taking 1 off first makes 10 tasks one page and 11 two. An empty list still has one page,
    // which the clamp needs, as its upper bound must not fall below 1.
    const int count = static_cast<int>(TaskList.size()), pages = std::max(count - 1, 0) / C_TaskPerPage + 1;
    byNowPage = std::clamp(byNowPage, 1, pages);
    SetLabelShow(Child<Label>("Label_Page"), fmt::format("{}/{}", byNowPage, pages));
    for (const auto& [arrow, leads] :
         {std::pair{"Btn_PageL", byNowPage > 1}, {"Btn_PageR", byNowPage < pages}})
        if (const auto button = Child<Button>(arrow)) button->SetUsable(leads);
    const int first = (byNowPage - 1) * C_TaskPerPage;
    m_rows.Fill(std::min(count - first, C_TaskPerPage), [&](Ref<SceneObject> row, int index) {
        const rOneTaskInfo& task = TaskList[first + index];
        row->SetName(std::to_string(task.ID));
        // Both labels get the name, but only the one that fits the state is active, since rows are
        // used again for other tasks.
        for (const bool done : {false, true}) {
            const auto name = GetChildComponent<Label>(row, done ? "TaskNameL_Done" : "TaskNameL");
            SetGOActive(name, done == task.Finished);
            SetLabelShow(name, DataMgrs::MarkData->GetMarkName(task.ID));
        }
        SetspriteName(GetChildComponent<Sprite>(row, "TaskState"),
                      task.Finished ? "icon_pass_1" : "icon_nopass_1");
        if (const auto toggle = row->Get<Toggle>()) toggle->SetSilently(task.ID == m_chosen);
        row->GetOrAdd<EventTrigger>()->onClick.Set(
            Callback::To(this, &CUI_TaskViewForm::SelTaskTitle, task.ID));
    });
    // The chosen task is sought in the whole list, so its details stay while other pages are
    // turned, and vanish if it is gone.
    SelTaskTitle(m_chosen);
}

void CUI_TaskViewForm::TurnPage(int by) {
    // This may step past either end; the clamp in RefreshShowObj brings it back.
    byNowPage += by;
    RefreshShowObj();
}

void CUI_TaskViewForm::SelTaskTitle(uint16_t uID) {
    m_chosen = uID;
    const auto task = std::ranges::find(TaskList, uID, &rOneTaskInfo::ID);
    const auto me = QZ::InGamePlayer();
    const bool any = me && task != TaskList.end();
    SetGOActive(Child("TaskDetail"), any);
    // The hint asks for a choice, so it needs something to choose from; an empty list has its own
    // label.
    SetGOActive(Child("Label_Hint"), !any && !TaskList.empty());
    SetGOActive(Child("Lab_Empty"), TaskList.empty());
    if (!any) return;
    m_mission = task->MissionID;
    // A mission he no longer has gives no step of its own, so the text for the end is shown.
    const uint8_t step =
        me->FindMission(m_mission) ? me->GetMissionStep(m_mission) : gDataConst::C_EndStepDescNum;
    SetLabelShow(Child<Label>("TaskNameR"), DataMgrs::MarkData->GetMarkName(uID));
    SetLabelShow(Child<Label>("TaskSteps"), DataMgrs::MarkData->GetMarkStepDesc(m_mission, step));
}
