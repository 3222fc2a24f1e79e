#pragma once
// The online lottery: time spent in the game earns draws. Counts down to the next one between the server's
// messages, and sets the gift button of the main screen.
#include "client/activities/gifts/Gifts.h"
#include "client/base/app/CBaseManage.h"

class COnlineLotteryManager final : public CBaseManage {
public:
    static constexpr int C_MaxRemainNum = 3;  // with so many draws stored, time earns nothing
    struct TimeTexts {
        int hoursAndMinutes, minutes, seconds;
    };

    int RemainNum() const { return m_byRemainNum; }
    int SecondsLeft() const { return m_secondsLeft; }
    std::string RemainTimeText(const TimeTexts& texts) const;
    rRewardInfo UnseenPrize;  // it came after the form had been closed, and shows at the next opening

    void CheckAndSetLotteryBtnActive();

    void RevInfo(PacketReader& in);
    void RevUseResult(PacketReader& in);

private:
    static constexpr int C_MinsPerUnit = 180;

    void ResetOnLogout() override;
    void OnFrame() override;
    void ShowTimeOnButton() const;

    int m_byRemainNum = 0;
    int m_secondsLeft = C_MinsPerUnit * 60;
    int m_clockSecond = 0;  // the last one that was counted
};
