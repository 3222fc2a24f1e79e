/*
 * Lists the entries of the chosen tab and passes taps on them to CMissionGuideManager. The rows
 * are filled anew when the form appears, when the tab changes and after each update of the
 * manager. The form closes itself once neither tab has an entry. The two buttons of the main
 * screen follow its visibility and the readiness of the guide.
 */
#include "client/events/guide/CUI_MissionGuideForm.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "client/chars/Cplayer.h"
#include "client/events/guide/CMissionGuideManager.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/map/CMap.h"
#include "engine/input/EventTrigger.h"
#include "engine/text/Label.h"

using namespace g_Func;

namespace {
constexpr int kFollowTheLeader = 1802004, kNotAtAStall = 90243, kWalksByItself = 90228;
}

void CUI_MissionGuideForm::OnCreateDo() {
    m_rows = Rows(Child("Mission_List/MissionGrids/Container_"));
    OnClick("Title/Btn_Hide", &CUI_MissionGuideForm::Disappear);
    OnClick("Title/Btn_Recommendation", &CUI_MissionGuideForm::ChangeTab, GuideKind::Recommended);
    OnClick("Title/Btn_Beginner", &CUI_MissionGuideForm::ChangeTab, GuideKind::Beginner);
    // Puts back the place noted when the form was last hidden; before that there is none, and the
    // form stays where it was made.
    if (m_v3LastUIPos) FShowObj()->SetPosition(*m_v3LastUIPos);
}

void CUI_MissionGuideForm::SetMainFormBtn(Ref<Button> opens, Ref<Button> closes) {
    m_cMissionGuideBtn = opens;
    m_closes = closes;
    OpenWith(opens);
    if (closes) closes->onClick.Set(Callback::To(this, &CUI_MissionGuideForm::Disappear));
    DoRefreshMainFormBtn();
}

void CUI_MissionGuideForm::AfterShowStateChange() {
    // Noted on hiding, when any dragging is over, and only if there is an object to ask.
    if (!Visible() && FShowObj()) m_v3LastUIPos = FShowObj()->Position();
    DoRefreshMainFormBtn();
}

void CUI_MissionGuideForm::DoRefreshMainFormBtn() {
    const auto me = QZ::InGamePlayer();
    const auto guide = Manager<CMissionGuideManager>();
    // Without a player the house test is skipped. The two conditions below differ only in
    // Visible(), so one button shows while the guide is offered and none otherwise.
    const bool isOffered =
        guide && guide->IsReady() && !(me && gGameRuleFunc::IsFurSysSceneNum(me->SceneNum()));
    SetGOActive(m_cMissionGuideBtn, isOffered && !Visible());
    SetGOActive(m_closes, isOffered && Visible());
}

void CUI_MissionGuideForm::DoRefreshShowGrids() {
    // The manager calls this whether the form is open or not; a hidden one loses nothing, as
    // OnAppearDo fills it.
    if (!Visible()) return;
    const auto guide = Manager<CMissionGuideManager>();
    // Only when both tabs are empty does the form close; one empty tab shows Label_Nothing
    // instead. The closing is delayed because this may be running from within OnAppearDo.
    if (guide->CurrGuideList(GuideKind::Recommended).empty() &&
        guide->CurrGuideList(GuideKind::Beginner).empty())
        return Delay(0, Callback::To(this, &CUI_MissionGuideForm::Disappear));
    const auto entries = guide->CurrGuideList(guideKind);
    SetGOActive(Child("Title/Btn_Recommendation/Mark"), guideKind == GuideKind::Recommended);
    SetGOActive(Child("Title/Btn_Beginner/Mark"), guideKind == GuideKind::Beginner);
    SetGOActive(Child("Label_Nothing"), entries.empty());
    m_rows.Fill(static_cast<int>(entries.size()), [&](Ref<SceneObject> row, int index) {
        const COneMissionGuideCtrl& entry = *entries[index];
        row->SetName(Format("Container_{0:D}", entry.FlowID()));
        SetLabelShow(GetChildComponent<Label>(row, "Label_MissionTitle"), entry.Title());
        SetLabelShow(GetChildComponent<Label>(row, "Label_Missionexplain"), entry.Curr_Desc());
        // The tap keeps the number and not the entry, whose pointer is good only for this frame.
        // DoUIClickFun looks the number up again, so a row whose entry has meanwhile left the list
        // does nothing.
        row->GetOrAdd<EventTrigger>()->onClick.Set(
            Callback::To(this, &CUI_MissionGuideForm::OnClickGuide, int{entry.FlowID()}));
    });
}

void CUI_MissionGuideForm::ChangeTab(GuideKind kind) {
    // Set first, because the refresh reads it to choose the list and the tab marks.
    guideKind = kind;
    DoRefreshShowGrids();
}

void CUI_MissionGuideForm::OnClickGuide(int flowID) {
    const auto me = QZ::InGamePlayer();
    const auto guide = Manager<CMissionGuideManager>();
    if (!me || Refuse({{me->m_TeamStatus == E_TeamStatus::Member, kFollowTheLeader},
                       {CMap::IsLedByOthers(*me), Texts::kIsLed},
                       {me->KeepsStall(), kNotAtAStall},
                       {CAutoPlayManager::Works(E_AutoFlags::Walk), kWalksByItself}}))
        return;
    // Without this test a second tap on the entry being followed would stop the walk and plan it
    // afresh. Once he no longer walks and no further scene is due, the same entry can be tapped
    // again.
    if (!guide->IsLeadingTo(guideKind, flowID)) guide->DoUIClickFun(guideKind, flowID);
}
