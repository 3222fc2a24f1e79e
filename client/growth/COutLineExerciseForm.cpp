/*
 * Shows the training summary and lets the player go on, confirm it or stop training. The form
 * keeps no figures: SetShowInfo reads them afresh from CHangingNetManager, which calls it after
 * each gain. Closing leads back to the manager, which then tells the gains if a result was
 * waiting.
 */
#include "client/growth/COutLineExerciseForm.h"

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/chars/Cplayer.h"
#include "client/growth/CHangingNetManager.h"
#include "engine/text/Label.h"

static const TypeName<COutLineExerciseForm> kName;

using gString::STR;

namespace {

constexpr int C_MaxMins = 480;
constexpr int kTrainedAway = 1400142, kGained = 1400143, kTrained = 1400149, kDollsUsed = 1400289,
              kNoDoll = 1400290, kDollLasts = 1400296, kNothingGained = 1400322, kExtraTime = 1400357,
              kEnough = 1400359;

// What doesn't apply leaves its line empty.
std::string TextOf(const CHangingNetManager::Summary& all, const Cplayer& me) {
    const std::string doll = DataMgrs::ItemData->GetName(CHangingNetManager::kDoll);
    if (all.isResult && all.dollsUsed < 0)
        return "\n" + STR(kNoDoll, doll) + "\n\n" + STR(kNothingGained) + "\n\n";
    // Splits minutes into hours and minutes: 125 gives 2 and 5.
    const auto span = [](int text, int minutes) { return STR(text, minutes / 60, minutes % 60); };
    std::string text = span(all.isResult ? kTrainedAway : kTrained, all.minutes);
    const auto line = [&](bool applies, const std::string& words) { text += "\n" + (applies ? words : ""); };
    line(all.minutes >= C_MaxMins, STR(kEnough));
    line(all.isResult,
         all.dollsUsed ? STR(kDollsUsed, all.dollsUsed, doll) : STR(kDollLasts, doll, all.dollMinutesLeft));
    line(all.isResult && all.extraMinutes, span(kExtraTime, all.extraMinutes));
    line(all.showsExp, STR(kGained, me.Name.Shown(), all.exp));
    const auto pet = me.m_cGoFightNpc;
    // The words are built even when the line doesn't apply, so a missing pet must be caught here
    // and not in line.
    line(all.showsPetExp, pet ? STR(kGained, pet->Name.Shown(), all.petExp) : "");
    return text;
}

}  // namespace

void COutLineExerciseForm::OnCreateDo() {
    for (const char* button : {"Btn_Confirm", "Btn_Continue", "Btn_close"})
        OnClick(button, &COutLineExerciseForm::Disappear);
    OnClick("Btn_Release", &COutLineExerciseForm::DoRelease);
    if (const auto release = Child("Btn_Release")) m_v3ReleaseBtnPos = release->Position();
}

void COutLineExerciseForm::SetShowInfo() {
    const auto me = QZ::InGamePlayer();
    if (!me || !Visible()) return;
    const auto& summary = Manager<CHangingNetManager>()->GetSummary();
    const bool isFull = summary.minutes >= C_MaxMins;
    g_Func::SetLabelShow(Child<Label>("Label_Desc"), TextOf(summary, *me));
    g_Func::SetGOActive(Child("Btn_Confirm"), summary.isResult);
    g_Func::SetGOActive(Child("Btn_Continue"), !summary.isResult && !isFull);
    if (const auto release = Child("Btn_Release")) {
        release->SetActive(!summary.isResult);
        // When training is full, at 480 minutes or 8 hours, Btn_Continue is hidden and this button
        // moves to x 0; otherwise it returns to the place remembered in OnCreateDo.
        release->SetPosition({isFull ? 0 : m_v3ReleaseBtnPos.x, m_v3ReleaseBtnPos.y, m_v3ReleaseBtnPos.z});
    }
}

void COutLineExerciseForm::AfterShowStateChange() {
    const auto training = Manager<CHangingNetManager>();
    // The exchange stands first so that the new state is noted on each call. Only the step from
    // visible to hidden confirms: true then false does, false then false doesn't. Every way of
    // closing the form is thus covered, not just the buttons.
    if (std::exchange(m_wasVisible, Visible()) && !Visible() && training) training->ConfirmResult();
}

void COutLineExerciseForm::DoRelease() {
    CHangingNetManager::C_GSSendReleaseHangingNet();
    Disappear();
}
