/*
 * Checks both places, keeps the address and leaves for the login screen, in that order: the stored
 * address is what tells that screen of a change.
 */
#include "client/login/CChangeServerManager.h"

#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/resources/CServerIPData.h"

void CChangeServerManager::ChangeGS(int DBidx, int GSidx) {
    const auto servers = Manager<CServerIPData>();
    if (!servers) return;
    const auto& list = servers->CurrentDBInfoList();
    if (DBidx < 0 || DBidx >= std::ssize(list)) return;
    const auto& server = list[DBidx].GSIpList;
    if (GSidx < 0 || GSidx >= std::ssize(server)) return;
    m_sNewConnectIP = server[GSidx].IPAddr;
    Manager<GameRoot>()->DisconnectToLogin();
}
