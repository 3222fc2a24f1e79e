/*
 * Fits a small message box to its text and its buttons. LinkAllObjs prepares the inherited parts,
 * the size is worked out again whenever the form is shown, and a tap can dismiss a timed line.
 * showMsg does not use this form but passes its text to CFlyMsgManager.
 */
#include "client/ui/CShortMsgForm.h"

#include <algorithm>

#include "client/app/Managers.h"
#include "client/ui/CFlyMsgManager.h"
#include "client/ui/FormHelpers.h"
#include "engine/draw/Sprite.h"
#include "engine/input/Collider.h"
#include "engine/input/EventTrigger.h"
#include "engine/text/Label.h"

void CShortMsgForm::showMsg(const std::string& strMsg, float) {
    // The number passed along is ignored, and without the manager the message is dropped.
    if (const auto messages = Manager<CFlyMsgManager>()) messages->AddMsg(strMsg);
}

const TSe_TalkMsgFormPlus::Geometry& CShortMsgForm::Default() const {
    static const Geometry geometry{{0, 80, 0}, {250, 120}, {264, 120}, 5};
    return geometry;
}

void CShortMsgForm::LinkAllObjs() {
    TSe_TalkMsgFormPlus::LinkAllObjs();
    StayAtDepth(21000);
    FShowObj()->SetName("AC_ShorMsgForm");
    for (const Ref<Widget> part : {Ref<Widget>(FBackground), Ref<Widget>(FMainTxtLabel)}) {
        if (!part) continue;
        // DoUpdateFormSize reckons from the middle of the box, so both parts need their pivot and
        // position there.
        part->SetPivot(Pivot::Center);
        part->Object().SetPosition({});
    }
    if (FMainTxtLabel) FMainTxtLabel->SetMaxLines(5);
    if (const auto trigger = FShowObj()->Get<EventTrigger>())
        trigger->onClick.Set(Callback::To(this, &CShortMsgForm::OnClickMsgForm));
}

void CShortMsgForm::OnShowStateChange() {
    TSe_TalkMsgFormPlus::OnShowStateChange();
    if (FShowObj() && Visible()) DoUpdateFormSize();
}

// As large as its text, with its buttons below.
void CShortMsgForm::DoUpdateFormSize() {
    constexpr int kLine = 24, kButtons = 44;
    if (!FBackground || !FMainTxtLabel) return;
    const char* const names[] = {"btn_ok_1", "btn_cancel_1", "Btn_Close_1"};
    const bool asks = std::ranges::any_of(names, [&](const char* name) {
        const auto button = Child(name);
        return button && button->IsSelfActive();
    });
    const RBorder border = BorderOf(FBackground);
    const int lines = FMainTxtLabel->LineCount() * kLine, room = asks ? kButtons : 0;
    FMainTxtLabel->SetHeight(lines);
    // Half of the button space moves the text up and leaves the whole of it free below. Three
    // lines with buttons take 72 for the text and 44 for the buttons, and the text moves up by 22.
    SetY(FMainTxtLabel, static_cast<float>(room / 2));
    FBackground->SetSize(std::max(asks ? 340 : int(Default().size.x),
                                  RoundEven(FMainTxtLabel->PrintedSize().x) + border.borderWidth() / 2),
                         lines + border.borderHeight() + room);
    // The lower edge lies half the height below the middle, so it can be found only after the
    // background has its new size.
    const auto lowest = static_cast<float>(border.Botton - FBackground->Height() / 2);
    for (const char* name : names) SetY(Child<Button>(name), lowest + 0.5f * kButtons - 4);
    if (FCollider) FCollider->SetSize(FBackground->LocalRect().Size());
}

// A tap takes the oldest of the lines that go away by themselves.
void CShortMsgForm::OnClickMsgForm() {
    // Only the front of the list is looked at: if that line waits for an answer, a tap does
    // nothing, even with timed lines behind it.
    if (!m_tAllMsgList.empty() && m_tAllMsgList.front().IsTimerMsg()) {
        m_tAllMsgList.front().FAppearTime = 0;
        // Run at once with no time added, so that the line does not wait for the next regular
        // update.
        DoTimerMsgUpdate(0);
    }
}
