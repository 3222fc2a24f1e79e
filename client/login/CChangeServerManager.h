#pragma once
// Takes the player from one game server to another: back to the login screen, which connects to the new one.
#include <string>

#include "engine/core/Component.h"

class CChangeServerManager final : public Component {
public:
    // Places in the list of databases and in the one of its servers.
    // Nothing happens when there is no such server.
    void ChangeGS(int DBidx, int GSidx);

    bool isChange() const { return !m_sNewConnectIP.empty(); }  // until the login screen has connected
    const std::string& NewConnectIP() const { return m_sNewConnectIP; }
    void Done() { m_sNewConnectIP.clear(); }

private:
    std::string m_sNewConnectIP;
};
