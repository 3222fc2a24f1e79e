/*
 * Shows today's activities and lets the player choose one, read about it and travel to it. The
 * chosen and the explained activity are kept as copies and compared with IsSame, not by row, so
 * they stay right when a new list has another order. ShowList is the one place that renews the
 * list and its marks. It runs when the page appears, when the manager's change count moves and
 * after each choice.
 */
#include "client/activities/CUI_ActivityListForm.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/ScrollRows.h"
#include "client/base/ui/Tell.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

using g_Func::GetChildComponent;
using g_Func::SetGOActive;
using g_Func::SetLabelShow;
using gString::STR;

static const TypeName<CUI_ActivityListForm> kName;

namespace {

constexpr int kChooseOne = 1400066, kBegins = 80327, kEnds = 1200244, kPlace = 1400258, kLevel = 1200664,
              kAbout = 1400259;
constexpr int kExplanationMargin = 28;

// Headings and values alternate, each on a line of its own, so the arguments must keep the order
// of the ten placeholders. The colon after the first two headings is added here, while the other
// three are shown just as their texts have them.
std::string Explanation(const rActionInfo& one) {
    return Format("{0}:\n{1}\n{2}:\n{3}\n{4}\n{5}\n{6}\n{7}\n{8}\n{9}", STR(kBegins), one.StartText(),
                  STR(kEnds), one.EndText(), STR(kPlace), one.PlaceText(), STR(kLevel), one.byLimitLv,
                  STR(kAbout), one.Msg);
}

}  // namespace

void CUI_ActivityListForm::OnCreate() {
    OnClick("Btn_TransTo", &CUI_ActivityListForm::TransTo);
    OnClick("Pn_Explain/Btn_CloseExplain", &CUI_ActivityListForm::CloseExplain);
}

void CUI_ActivityListForm::OnAppearDo() {
    // The old choice is dropped before ShowList, so that no row is marked on a new visit.
    m_selected.reset();
    CloseExplain();
    ShowList();
    if (const auto list = Child<ScrollRows>("List")) list->ToStart();
}

void CUI_ActivityListForm::OnFrame() {
    if (m_shown.Changed(Manager<CActivityListManage>()->Changes())) ShowList();
}

void CUI_ActivityListForm::ShowList() {
    const auto manager = Manager<CActivityListManage>();
    m_ActListShow = manager->Today();
    // The choice is given up only when its activity has left the list; a mere change of status
    // keeps it. The explained activity is not looked at here, so an open explanation outlasts the
    // refill.
    if (m_selected && std::ranges::none_of(m_ActListShow, [&](auto& one) { return one.IsSame(*m_selected); }))
        m_selected.reset();
    SetLabelShow(Child<Label>("Label_Day"), manager->FindDay());
    SetGOActive(Child("Title"), !m_ActListShow.empty());
    SetGOActive(Child("Label_noactivity"), m_ActListShow.empty());
    if (const auto list = Child<ScrollRows>("List"))
        list->Fill(static_cast<int>(m_ActListShow.size()),
                   std::bind_front(&CUI_ActivityListForm::ShowRow, this));
}

void CUI_ActivityListForm::ShowRow(Ref<SceneObject> row, int index) {
    const rActionInfo& one = m_ActListShow.at(index);
    SetLabelShow(GetChildComponent<Label>(row, "Label_activityName"), one.Name);
    SetLabelShow(GetChildComponent<Label>(row, "Label_StartTime"), one.StartText());
    SetLabelShow(GetChildComponent<Label>(row, "Label_EndTime"), one.EndText());
    SetLabelShow(GetChildComponent<Label>(row, "Label_status"), one.StatusText());
    SetGOActive(row->Child("Open"), one.byStatus == rActionInfo::kOpen);
    SetGOActive(row->Child("Selected"), m_selected && m_selected->IsSame(one));
    if (const auto button = row->Get<Button>())
        button->onClick.Set(Callback::To(this, &CUI_ActivityListForm::SelectAct, index));
    if (const auto button = GetChildComponent<Button>(row, "Btn_introduction"))
        button->onClick.Set(Callback::To(this, &CUI_ActivityListForm::OpenExplain, index));
}

void CUI_ActivityListForm::SelectAct(int index) {
    // The index belongs to the list the rows were filled from, so the activity is copied before
    // ShowList replaces that list. The refill also moves the mark from the old row to the new one.
    m_selected = m_ActListShow.at(index);
    ShowList();
}

void CUI_ActivityListForm::TransTo() {
    if (!m_selected) return Tell(kChooseOne);
    // The question names no place, so it goes with the page, and when the player chooses another one there.
    const Subject isChosen = [self = Ref(this), asked = *m_selected] {
        // No choice at all also counts as a match: the question survives when ShowList drops the
        // choice, but not when another activity is chosen. The activity is held by value, because
        // m_selected may have changed by the time this is asked.
        return self && self->Active() && (!self->m_selected || self->m_selected->IsSame(asked));
    };
    Manager<CActivityListManage>()->CheckCanTransTo(*m_selected, isChosen);
}

void CUI_ActivityListForm::OpenExplain(int index) {
    const rActionInfo& one = m_ActListShow.at(index);
    // A second tap on the same activity closes its explanation.
    if (m_explained && m_explained->IsSame(one)) return CloseExplain();
    const auto label = Child<Label>("Label_Explain");
    const auto box = Child<Sprite>("Pn_Explain/Background");
    // Leaves before m_explained is set, so that it names an activity only when its text can be
    // shown.
    if (!label || !box) return;
    m_explained = one;
    SetGOActive(Child("Pn_Explain"), true);
    label->SetText(Explanation(one));
    // The label's height depends on its text, so it is read after SetText. A label 200 high gives
    // a box of 228.
    box->SetSize(box->Width(), label->Height() + kExplanationMargin);
}

void CUI_ActivityListForm::CloseExplain() {
    m_explained.reset();
    SetGOActive(Child("Pn_Explain"), false);
}
