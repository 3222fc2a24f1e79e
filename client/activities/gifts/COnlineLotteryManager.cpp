/*
 * Keeps the number of stored draws and the seconds to the next one. RevInfo sets both from the
 * server's message, OnFrame takes off a second at a time in between, and the result goes to the
 * gift button. A drawn prize goes straight to the form, or waits in UnseenPrize while the form is
 * hidden.
 */
#include "client/activities/gifts/COnlineLotteryManager.h"

#include <cmath>

#include "client/activities/gifts/CUI_LotteryForm.h"
#include "client/base/app/Managers.h"
#include "client/base/net/PacketReader.h"
#include "client/base/types/OleDate.h"
#include "client/base/types/gString.h"
#include "client/base/ui/UIHandle.h"
#include "client/hud/MarkedButtons.h"

using gString::STR;

constexpr COnlineLotteryManager::TimeTexts kUnderButton{1400282, 1400299, 1400283};
constexpr uint8_t kGiftShakes = 2;

std::string COnlineLotteryManager::RemainTimeText(const TimeTexts& texts) const {
    // Rounded down: 7265 seconds read as 2 hours and 1 minute, 3599 as 59 minutes, and the text in
    // seconds appears only below 60.
    const int minutes = m_secondsLeft / 60;
    if (minutes >= 60) return STR(texts.hoursAndMinutes, minutes / 60, minutes % 60);
    return minutes ? STR(texts.minutes, minutes) : STR(texts.seconds, m_secondsLeft);
}

void COnlineLotteryManager::ResetOnLogout() {
    UnseenPrize = {};
    m_byRemainNum = 0;
    m_secondsLeft = C_MinsPerUnit * 60;
}

void COnlineLotteryManager::OnFrame() {
    const auto second = static_cast<int>(std::fmod(OleDate::Now() * 86400, 60));
    // Frames within the same clock second end here, so the rest runs at most once a second.
    if (second == std::exchange(m_clockSecond, second)) return;
    if (m_byRemainNum < C_MaxRemainNum && m_secondsLeft > 0) --m_secondsLeft;
    if (!MarkedButtons::Instance()) return;
    // Tried again each second until the mark is active, because the call returns early while
    // IsArrivalIsland() is false.
    if (!Manager<HintMarks>()->All()[HintMarks::LotteryBtn].active) CheckAndSetLotteryBtnActive();
    ShowTimeOnButton();
}

void COnlineLotteryManager::ShowTimeOnButton() const {
    MarkedButtons::Instance()->SetLotteryRemainInfo(m_byRemainNum ? "" : RemainTimeText(kUnderButton));
}

void COnlineLotteryManager::CheckAndSetLotteryBtnActive() {
    const auto buttons = MarkedButtons::Instance();
    if (!buttons || !IsArrivalIsland()) return;
    const auto marks = Manager<HintMarks>();
    marks->SetRedHint(HintMarks::LotteryBtn, true);
    marks->SetRedHint(HintMarks::Lottery, m_byRemainNum > 0, m_byRemainNum);
    buttons->SetLotteryBtnPic(m_byRemainNum > 0);
    buttons->SetLotteryBtnAnimPlayTimes(m_byRemainNum ? kGiftShakes : 0);
    ShowTimeOnButton();
}

void COnlineLotteryManager::RevInfo(PacketReader& in) {
    if (in.Left() >= 5) {
        const int before = std::exchange(m_byRemainNum, in.Read<uint8_t>());
        const int perDraw = in.Read<uint16_t>(), gathered = in.Read<uint16_t>();
        // With 180 minutes per draw and 20 gathered this is 160 * 60 - 1 = 9599. After a draw, a
        // countdown at 9570 lies within 9539 to 9599 and is kept, while one at 9000 is replaced.
        const int most = std::max(((perDraw ? perDraw : C_MinsPerUnit) - gathered) * 60 - 1, 0);
        // The server tells whole minutes. After a draw the countdown goes on by the second.
        const bool goesOn = m_byRemainNum < before && m_secondsLeft <= most && m_secondsLeft >= most - 60;
        if (!goesOn) m_secondsLeft = most;
    }
    CheckAndSetLotteryBtnActive();
}

void COnlineLotteryManager::RevUseResult(PacketReader& in) {
    const auto form = Form<CUI_LotteryForm>();
    const rRewardInfo prize = rRewardInfo::Read(in);
    if (form->Visible())
        form->ImmediateRewardEffect(prize);
    else
        UnseenPrize = prize;
}
