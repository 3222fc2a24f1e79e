#pragma once
// The client's line to the game server, a component of the root object "Game": keeps it alive, notices its
// loss, sends every message, and hands what comes to those who handle it.
#include <deque>

#include "client/base/net/GameSocket.h"
#include "engine/core/Component.h"

class PacketReader;

enum class E_ConnectStatus { NotStart, GSAccept, Connected, Broken };  // GSAccept: nothing has come yet

class CConnect final : public Component {
public:
    CConnect();

    // Leaves any connection and opens a new one. `done` hears whether that worked, within seconds; of an
    // attempt that is given up for another one or by DoDisconnect it hears nothing.
    void DoConnect(const std::string& address, int port, Action<bool> done);
    void DoDisconnect();

    // Without a connection a message is dropped.
    void SedMessage(uint8_t type);
    void SedMessage(uint8_t type, const PacketText& fields);
    void SedMessage(uint8_t type, uint8_t kind, const PacketText& fields = {});

    E_ConnectStatus FConnState() const { return meConnState; }
    bool IsConnecting() const {
        return meConnState == E_ConnectStatus::GSAccept || meConnState == E_ConnectStatus::Connected;
    }

    double LastHeard() const { return m_LastRevTime; }  // when a message came, or the connection stood

    void DoUpdate();  // once a frame

    void RevNotice(PacketReader& in);
    void RefuseLogin(const std::string& reason);

private:
    void OnDestroy() override { DoDisconnect(); }
    void FinishConnect();
    bool UpdateConnectState();
    void HandleRevMessage();
    bool NextMessage(PacketText& message);
    void OnLost();

    E_ConnectStatus meConnState = E_ConnectStatus::NotStart;
    GameSocket m_tGameSocket;
    std::deque<PacketText> m_early;  // wait for the next map
    size_t m_overdue = 0;            // so many of them don't any longer
    bool m_bOpening = false;
    Action<bool> m_tConnectDone;
    double m_LastRevTime = 0;
    double m_LastKeepAlive = 0;
    std::string m_StringShowMsg;  // why the server is about to hang up, told again when it does
    bool bStartTo0_Game = false;  // the client is to start anew; nothing is sent or received any more
};
