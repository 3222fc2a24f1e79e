#include "client/fightui/CAutoPlayManager.h"

void CAutoPlayManager::ClearReloginSetting() {
    m_bIsRelogin = false;
    m_byReloginCount = 0;
}
