/*
 * Fits the shared dialogue box to short messages: it centres the parts when they are linked and
 * measures text and buttons anew at each appearance. Messages with a time of their own can be
 * tapped away, while other taps go on to the base class. The timed showMsg doesn't use the box at
 * all but hands its text to the flying messages.
 */
#include "client/hud/CShortMsgForm.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/CFlyMsgManager.h"
#include "client/base/ui/FormHelpers.h"
#include "engine/draw/Sprite.h"
#include "engine/input/Collider.h"
#include "engine/input/EventTrigger.h"
#include "engine/text/Label.h"

void CShortMsgForm::showMsg(const std::string& strMsg, float) { Manager<CFlyMsgManager>()->AddMsg(strMsg); }

const TSe_TalkMsgFormPlus::Geometry& CShortMsgForm::Default() const {
    static const Geometry geometry{{0, 80, 0}, {250, 120}, {264, 120}, 5};
    return geometry;
}

void CShortMsgForm::LinkAllObjs() {
    TSe_TalkMsgFormPlus::LinkAllObjs();
    StayAt(Layer::ShortQuestion);
    FShowObj()->SetName("AC_ShorMsgForm");
    // Pivot and position are both set to the centre, since the sizing below moves the parts up and
    // down from the middle.
    for (const Ref<Widget> part : {Ref<Widget>(FBackground), Ref<Widget>(FMainTxtLabel)}) {
        if (!part) continue;
        part->SetPivot(Pivot::Center);
        part->Object().SetPosition({});
    }
    if (FMainTxtLabel) FMainTxtLabel->SetMaxLines(5);
    if (const auto trigger = FShowObj()->Get<EventTrigger>())
        trigger->onClick.Set(Callback::To(this, &CShortMsgForm::OnClickMsgForm));
}

void CShortMsgForm::OnAppearDo() {
    TSe_TalkMsgFormPlus::OnAppearDo();
    // Has to follow the base class, as it measures the text and counts the buttons that are active
    // by then.
    DoUpdateFormSize();
}

// As large as its text, with its buttons below.
void CShortMsgForm::DoUpdateFormSize() {
    constexpr int kLine = 24, kButtons = 44, kMargin = 12;
    if (!FBackground || !FMainTxtLabel) return;
    const RBorder border = BorderOf(FBackground);
    float width = std::max(Default().size.x, FMainTxtLabel->PrintedSize().x +
                                                 static_cast<float>(border.borderWidth() + kMargin));
    std::vector<Ref<Button>> buttons;
    for (const char* name : {"btn_ok_1", "btn_cancel_1", "Btn_Close_1"}) {
        const auto button = Child<Button>(name);
        if (!button || !button->Object().IsSelfActive()) continue;
        buttons.push_back(button);
        const auto half = static_cast<float>(button->Target() ? button->Target()->Width() / 2 + kMargin : 0);
        // The box is centred, so the button reaching out furthest on either side counts twice: at
        // x = -80 and 100 wide it needs 2 * (80 + 50 + 12) = 284.
        width = std::max(width, 2 * (std::abs(button->Object().Position().x) + half));
    }
    const int lines = FMainTxtLabel->LineCount() * kLine, room = buttons.empty() ? 0 : kButtons;
    FMainTxtLabel->SetHeight(lines);
    SetY(FMainTxtLabel, static_cast<float>(room / 2));
    FBackground->SetSize(static_cast<int>(width), lines + border.borderHeight() + room);
    // Two lines with buttons give lines = 48 and room = 44: the text moves up to 22 and the
    // buttons down to (44 - 48 - 44) / 2 - 4 = -28. Without buttons the text stays in the middle.
    for (const auto& button : buttons) SetY(button, static_cast<float>((kButtons - lines - room) / 2 - 4));
    g_Func::SetGOActive(Child("Icon_Nextone"), false);
    if (FCollider) FCollider->SetSize({width, static_cast<float>(FBackground->Height())});
}

// A tap takes the oldest of the lines that go away by themselves.
void CShortMsgForm::OnClickMsgForm() {
    if (m_tAllMsgList.empty() || !m_tAllMsgList.front().IsTimerMsg()) return OnClickScreenToContinue();
    // With its time at zero, the update called at once takes the message away instead of waiting
    // for its turn.
    m_tAllMsgList.front().FAppearTime = 0;
    DoTimerMsgUpdate(0);
}
