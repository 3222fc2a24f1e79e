/*
 * Plays a breakdown of the servers. The constructor cuts the lines of both and points the client
 * to a port where nobody listens. Once the time is over, Step leads it to ports of its own, where
 * each login uses up one refusal, and to the true port when none is left. The destructor sets the
 * true port in any case.
 */
#include "tour/program/Outage.h"

#include "client/base/net/CBaseConnect.h"
#include "engine/core/World.h"
#include "engine/resource/Config.h"
#include "tour/program/Playthrough.h"

namespace {

constexpr int kNobodysPort = 1;
constexpr std::string_view kLogin = "\x3F\x01";

// Answers that begin with a zero byte need their length, or they would end before it.
const std::map<std::string, std::string> kRefusals{
    {"full", std::string("\0\x05", 2)},
    {"busy", std::string("\0\xFF", 2)},
    {"in-game", "\x01\x05"},
    {"later", "\x01\x16"},
    {"silent", ""},
};

void SendTo(int port) { Config::Override("wire.port", std::to_string(port)); }

}  // namespace

uint16_t PortFreeOnBoth() {
    for (int tries = 0;; ++tries) {
        const GamePort first{"127.0.0.1"};
        try {
            // The first port is held meanwhile, so its number stays taken. The eleventh failure is
            // passed on.
            return GamePort("127.0.0.2", first.Number()).Number();
        } catch (const std::exception&) {
            if (tries == 10) throw;
        }
    }
}

Outage::Outage(Playthrough& game, double seconds, std::deque<std::string> refusals)
    : m_port(game.server.Port()), m_until(World::Time() + seconds), m_refusals(std::move(refusals)) {
    for (const std::string& refusal : m_refusals)
        if (!kRefusals.contains(refusal)) throw std::runtime_error("nobody is refused with " + refusal);
    SendTo(kNobodysPort);
    game.serversRun = true;
    for (GameServer* server : {&game.server, &game.secondServer})
        for (Visitor& visitor : server->visitors) visitor.line.Disconnect();
}

Outage::~Outage() { SendTo(m_port); }

void Outage::Step() {
    if (World::Time() < m_until) return;
    SendTo(m_refusals.empty() ? m_port : m_first.Number());
    for (GamePort* port : {&m_first, &m_second})
        for (int socket; (socket = port->Accept()) >= 0;)
            m_lines.emplace_back(socket, GameSocket::KeySource());
    for (GameSocket& line : m_lines) {
        line.Receive();
        for (PacketText request; line.PopMessage(request);)
            if (request.bytes.starts_with(kLogin) && !m_refusals.empty()) Refuse(line);
        line.Send();
    }
}

void Outage::Refuse(GameSocket& line) {
    const std::string answer = kRefusals.at(m_refusals.front());
    m_refusals.pop_front();
    if (!answer.empty()) line.SendPacket({answer});
    // "in-game" and "later" begin with 1 and keep their line.
    if (answer.empty() || answer[0] == 0) line.Disconnect();
}
