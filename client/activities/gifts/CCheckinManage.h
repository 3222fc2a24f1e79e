#pragma once
// The daily check-in: this month's rewards, how many of them the player has, and what making up for a missed
// day costs. Opens its form once a day, and sets the button of the main screen.
#include <array>
#include <optional>

#include "client/activities/gifts/Gifts.h"
#include "client/base/app/CBaseManage.h"

struct CheckinMonth {
    static constexpr int C_MaxDaysOneMonth = 31, C_ContinueDaysRewardNum = 5;
    struct CountReward {
        uint8_t Index = 0;  // so many check-ins earn it
        rRewardInfo reward;
    };

    std::array<rRewardInfo, C_MaxDaysOneMonth> DaysRewardInfoList;
    std::array<CountReward, C_ContinueDaysRewardNum> ContinuedaysRewardInfoList;
    uint8_t m_byAccLoginDays = 0;  // check-ins
    bool m_bIsCheckin = false;     // today's is among them
    uint8_t m_byDate = 0;          // today; 0 until the server has told
    uint8_t m_byReCheckinTime = 0;

    rRewardInfo GetTodayRewardInfo(int checkin) const;  // from 1; none beyond the month
    rRewardInfo Next() const { return GetTodayRewardInfo(m_byAccLoginDays + 1); }
    bool CanReCheckin() const;  // a day before today was missed
};

class CCheckinManage final : public CBaseManage {
public:
    const CheckinMonth& Month() const { return m_month; }
    std::optional<int> GetNeedCardCount() const;  // for the next missed day; nothing when none has a price

    void OnInGame();
    void OnArrivalIsland();
    void OpenFormIfDue();  // it couldn't open in a fight, or before the map was there

    void RevCheckinReward(PacketReader& in);
    void RevCheckinSave(PacketReader& in);
    void RevGetRewardMsg(PacketReader& in);
    void RevRecheckSave(PacketReader& in);
    void RevRecheckData(PacketReader& in);

private:
    void ResetOnLogout() override;
    void ShowButton() const;

    CheckinMonth m_month;
    std::array<int, CheckinMonth::C_MaxDaysOneMonth> NeedReCheckinCardData{};
    bool m_bNoCheckinOpenFormOnce = false;
};
