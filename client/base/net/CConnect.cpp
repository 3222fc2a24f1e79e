/*
 * Drives the connection from DoUpdate, once a frame: it finishes an attempt to connect, checks
 * that the line is alive, receives, hands out messages and sends. Messages that come while the
 * next map is being fetched are kept in m_early and handed out later in their order. A notice or a
 * refused login leaves its text in m_StringShowMsg, which OnLost takes when the line ends.
 * DoDisconnect ends the session and resets the waiting messages with it.
 */
#include "client/base/net/CConnect.h"

#include <algorithm>
#include <utility>

#include "client/base/app/Managers.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CBaseConnect.h"
#include "client/base/net/ConnectHost.h"
#include "client/base/net/IncomingMessages.h"
#include "client/base/net/PendingRequest.h"
#include "client/base/net/Session.h"
#include "client/base/types/gString.h"
#include "engine/core/World.h"
#include "engine/resource/Config.h"

namespace {

// After 285 seconds of silence a ping goes out, which leaves 15 seconds for something to arrive
// before the line counts as lost.
constexpr double C_SendChkTime = 285, C_ChkDisConnectTime = 300;  // seconds
constexpr int kMostPerFrame = 1000;
constexpr size_t kMostEarly = 1000;  // then the line has to wait

constexpr int kLostText = 10060, kUpgradeText = 10017;

// The text of a notice of the server.
int NoticeText(uint8_t kind) {
    constexpr int kFirstOwn = 65;
    constexpr int kOwn[] = {72116,   10066, 10067, 10068, 72120, 72282,   1200178, 72205,
                            1200674, 73083, 73121, 10069, 10070, 1500097, 1500098};
    // Kinds 65 to 79 pick from the list, so 66 gives 10066. Below that, 17 gives 10017, which is
    // kUpgradeText; 80 has no text of its own and gives 10300.
    if (kind >= kFirstOwn && kind < kFirstOwn + std::size(kOwn)) return kOwn[kind - kFirstOwn];
    if (kind == 52) return 10051;
    if (kind == 0 || kind == 39 || kind >= kFirstOwn) return 10300;
    return 10000 + kind;
}

Callback ToLogin(Ref<ConnectHost> host) { return Callback::To(host, &ConnectHost::DisconnectToLogin); }

// What each byte on the line is scrambled with. Servers may keep it in their item table.
uint8_t Key() {
    // An item number other than 0 goes before wire.key. Without an item table the key is then 0.
    if (const int item = Config::Number("wire.keyItem", 0, 0, 0xFFFF))
        return DataMgrs::ItemData ? DataMgrs::ItemData->GetOneItem(item).SpareByte5 : 0;
    return static_cast<uint8_t>(Config::Number("wire.key", 0, 0, 255));
}

// Notices of the server and pings.
bool ConcernsLine(const PacketText& message) {
    // The zero is compared as a character, because as a string literal it would be empty and fit
    // every message.
    return message.bytes.starts_with('\0') || message.bytes.starts_with("\1\x17");
}

}  // namespace

CConnect::CConnect() : m_tGameSocket(Key) {}

// Replacing m_tConnectDone drops the callback of an earlier attempt uncalled. The outcome of this
// one is picked up by DoUpdate.
void CConnect::DoConnect(const std::string& address, int port, Action<bool> done) {
    DoDisconnect();
    m_StringShowMsg.clear();
    bStartTo0_Game = false;  // the player went to the login instead
    m_tConnectDone = std::move(done);
    m_bOpening = true;
    m_tGameSocket.Connect(address, static_cast<uint16_t>(port));
}

void CConnect::DoDisconnect() {
    m_tGameSocket.Disconnect();
    m_early.clear();
    // Counts messages at the front of m_early, so it has to be reset together with them.
    m_overdue = 0;
    m_bOpening = false;
    meConnState = E_ConnectStatus::NotStart;
    Session::End();
}

void CConnect::SedMessage(uint8_t type) { SedMessage(type, PacketText()); }

void CConnect::SedMessage(uint8_t type, const PacketText& fields) {
    m_tGameSocket.SendPacket(CBaseConnect::ByteToChar(type) + fields);
}

void CConnect::SedMessage(uint8_t type, uint8_t kind, const PacketText& fields) {
    SedMessage(type, CBaseConnect::ByteToChar(kind) + fields);
}

void CConnect::DoUpdate() {
    if (m_bOpening && !m_tGameSocket.Opening()) FinishConnect();
    if (UpdateConnectState()) {
        m_tGameSocket.Receive();
        HandleRevMessage();
        // Comes last, so that answers given by the handlers can leave in the same frame.
        m_tGameSocket.Send();
    }
    // Answers that wait for a map aren't late.
    const auto host = Manager<ConnectHost>();
    if (!host || !(host->IsLoading() || host->AwaitsMap())) PendingRequest::EndOverdue();
}

void CConnect::FinishConnect() {
    m_bOpening = false;
    const bool connected = m_tGameSocket.Enable();
    if (connected) meConnState = E_ConnectStatus::GSAccept;
    m_LastRevTime = m_LastKeepAlive = World::Time();
    if (const auto host = Manager<ConnectHost>(); host && connected) host->OnConnected();
    // Emptied before the call, so that a callback that starts another attempt can store its own.
    // The state is set by then, so it can also send.
    std::exchange(m_tConnectDone, {})(connected);
}

// Whether there is a connection to be served in this frame.
bool CConnect::UpdateConnectState() {
    if (bStartTo0_Game || !IsConnecting()) return false;
    const auto host = Manager<ConnectHost>();
    const double now = World::Time();
    const bool silent = now >= m_LastRevTime + C_ChkDisConnectTime && !(host && host->InLoginScene());
    // A closed socket doesn't count as a loss while messages still wait in m_early; they are
    // handed out first. Silence does count even then, except in the login scene.
    if (silent || !(m_tGameSocket.Enable() || !m_early.empty())) {
        OnLost();
        return false;
    }
    // Counting from the last ping as well keeps it from being repeated in every frame of a long
    // silence.
    if (now >= std::max(m_LastRevTime, m_LastKeepAlive) + C_SendChkTime) {
        SedMessage(0);
        m_LastKeepAlive = now;
    }
    return true;
}

void CConnect::OnLost() {
    Log::Warning("CConnect", "the connection is lost");
    const auto host = Manager<ConnectHost>();
    const bool isTold = host && host->HasShownMaintenance();  // in this session, which ends now
    DoDisconnect();
    // Has to follow DoDisconnect, which sets NotStart.
    meConnState = E_ConnectStatus::Broken;
    const std::string notice = std::exchange(m_StringShowMsg, {});
    if (!host) return;
    host->EndWaiting();
    if (isTold || (host->IsRelogin() && !host->InLoginScene())) return host->DisconnectToLogin();
    if (notice != gString::STR(kUpgradeText))  // its box is still there, and leads on
        host->ShowWarning(notice.empty() ? gString::STR(kLostText) : notice, ToLogin(host), {});
    host->CoverScreen();
}

void CConnect::HandleRevMessage() {
    PacketText message;
    // NextMessage decides anew each time, because a handled message may start the loading of a
    // scene or a restart. What is left waits for the next frame.
    for (int i = 0; i < kMostPerFrame && NextMessage(message); ++i) RevMessage(std::move(message));
}

// Gives the oldest message that may be handled now. While a map is awaited, it moves messages from
// the socket to m_early and returns only those that concern the line, until one shows that the
// player moves on.
bool CConnect::NextMessage(PacketText& message) {
    const auto host = Manager<ConnectHost>();
    if (bStartTo0_Game || (host && host->IsLoading())) return false;
    // Once the socket is closed, nothing is held back for the map any more.
    const bool awaitsMap = host && host->AwaitsMap() && m_tGameSocket.Enable();
    while (m_early.empty() || (awaitsMap && !m_overdue)) {
        if (m_early.size() >= kMostEarly || !m_tGameSocket.PopMessage(message)) return false;
        m_LastRevTime = World::Time();
        meConnState = E_ConnectStatus::Connected;
        if (!awaitsMap || ConcernsLine(message)) return true;
        // Frees all that wait and this message too: with two waiting, m_overdue becomes 3. The
        // loop then ends, and this and the next two calls hand them out in order before collecting
        // goes on.
        if (host->MovesOn(message)) m_overdue = m_early.size() + 1;
        m_early.push_back(std::move(message));
    }
    message = std::move(m_early.front());
    m_early.pop_front();
    if (m_overdue) --m_overdue;
    return true;
}

void CConnect::RevNotice(PacketReader& in) {
    const uint8_t kind = in.Kind();
    const auto host = Manager<ConnectHost>();
    m_StringShowMsg = gString::STR(NoticeText(kind));
    if (kind == 79) host->OpenMemberPage();
    if (!host->InLoginScene()) host->CoverScreen();
    switch (kind) {
        case 17:
            host->ShowWarning(m_StringShowMsg, Callback::To(host, &ConnectHost::CallUpgradeAPK), {});
            break;
        // Shows no box; the text stays in m_StringShowMsg for OnLost.
        case 19:
            host->ClearReloginSetting();
            break;
        case 65:
            host->ShowWarning(m_StringShowMsg, Callback::To(host, &ConnectHost::DisconnectTo0_Game),
                              Callback::To(host, &ConnectHost::OnQuit));
            // NextMessage stops at once, but UpdateConnectState only from the next frame on, so
            // the answer below can still be sent in this one. OnLost isn't reached after that, and
            // the question stays open.
            bStartTo0_Game = true;
            break;
        default:
            host->ShowWarning(m_StringShowMsg, ToLogin(host), {});
    }
    host->EndWaiting();
    SedMessage(0);
}

void CConnect::RefuseLogin(const std::string& reason) {
    const auto host = Manager<ConnectHost>();
    // Kept so that OnLost repeats this reason and not the general text when the line ends.
    m_StringShowMsg = reason;
    if (!host->InLoginScene()) host->CoverScreen();
    host->ShowWarning(reason, ToLogin(host), {});
    host->EndWaiting();
}
