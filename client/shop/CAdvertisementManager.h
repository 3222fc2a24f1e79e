#pragma once
// The advert for a function that is bought once: whether it is paid for, or unwanted for today.
#include "client/base/app/CBaseManage.h"

class CAdvertisementManager final : public CBaseManage {
public:
    static bool IsPayedMoney();
    // Stored for each character, and true only on the day on which it was set.
    static bool TodayNoShow();
    static void SetTodayNoShow(bool unwanted);

    void RevPayMoneySuccess();

private:
    void ResetOnLogout() override {}  // all that it knows is stored
};
