#pragma once
// Automatic play: what it needs to come back by itself after the line was lost.
#include "client/base/app/CBaseManage.h"
#include "client/login/RAutoLoginInfo.h"

class CAutoPlayManager final : public CBaseManage {
public:
    bool m_bIsRelogin = false;  // the login screen is to log in again
    int m_byReloginCount = 0;   // how often it has tried
    RAutoLoginInfo m_rLogin;    // as whom

    void ClearReloginSetting();

    bool m_bIsSendEat = false;  // it has asked to eat, and waits
    static void EatAnswered();  // life or spirit has changed

private:
    void ResetOnLogout() override {}  // the way back leads over the login screen
};
