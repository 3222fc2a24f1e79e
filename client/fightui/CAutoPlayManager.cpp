/*
 * Takes back the flag and count of logging in again, and ends the wait for eating.
 */
#include "client/fightui/CAutoPlayManager.h"

#include "client/base/app/Managers.h"

void CAutoPlayManager::ClearReloginSetting() {
    m_bIsRelogin = false;
    m_byReloginCount = 0;
}

void CAutoPlayManager::EatAnswered() {
    if (const auto manager = Manager<CAutoPlayManager>()) manager->m_bIsSendEat = false;
}
