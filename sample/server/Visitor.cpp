/*
 * Carries a visitor through the game and delivers what is sent to him. Play starts a visit, marked
 * by m_visit; EnterScene and LeaveScene run the hooks for a place within it, and LeaveGame ends it
 * with its timers and states. Messages to a player go out on his line, while a resident can only
 * react to them.
 */
#include "sample/server/Visitor.h"

#include "client/base/net/IncomingMessages.h"
#include "sample/server/Caprice.h"
#include "sample/server/Entry.h"
#include "sample/server/GameServer.h"

namespace {

PacketText Message(uint8_t type, int kind, const PacketText& fields) {
    PacketWriter out;
    out.Write<uint8_t>(type);
    if (kind != kNoKind) out.Write<uint8_t>(kind);
    return out.WriteBytes(fields);
}

// A client passes over what it has no row for, without a word.
bool IsHeard(const PacketText& message) {
    const PacketReader in(message);
    return std::ranges::any_of(IncomingMessages::All(), [&](const MessageTable::Row& row) {
        return row.type == in.Type() && (row.kind.kind >= kAnyKind || row.kind.kind == in.Kind());
    });
}

}  // namespace

bool Visitor::SharesSceneWith(const Visitor& other) const {
    return character && other.character && character->scene == other.character->scene &&
           sceneCopy == other.sceneCopy;
}

void Visitor::Send(uint8_t type, int kind, const PacketText& fields) {
    const PacketText message = Message(type, kind, fields);
    // A resident reacts in a later step of the clock and not inside the sender's call. The message
    // is copied, as it must outlive this function.
    if (m_isResident) {
        if (m_visit && Reactions::Exist(message))
            After(0, [message](Visitor& resident) { Reactions::Show(resident, message); });
        return;
    }
    // The set remembers each pair, so a message the client has no row for is logged once and still
    // sent.
    if (!IsHeard(message) && server.unheard.emplace(type, kind).second)
        Log::Info("GameServer", "the client has no row for ({}, {})", type, kind);
    if (server.onSend) server.onSend(message);
    server.caprice ? server.caprice->Send(*this, message) : line.SendPacket(message);
}

void Visitor::SendToScene(uint8_t type, int kind, const PacketText& fields) {
    Send(type, kind, fields);
    SendToOthers(type, kind, fields);
}

void Visitor::SendToOthers(uint8_t type, int kind, const PacketText& fields) {
    if (!m_isInScene) return;
    for (Visitor* other : server.Around(*this)) other->Send(type, kind, fields);
}

void Visitor::SendAway(Notice notice) {
    Send(0, static_cast<uint8_t>(notice));
    line.Disconnect();
    LogOut();
}

void Visitor::Ask(uint8_t type, int kind, const PacketText& fields) {
    server.Answer(*this, Message(type, kind, fields));
}

std::function<void()> Visitor::WhileInGame(std::function<void(Visitor&)> call) {
    // The weak pointer expires when the visit ends or the visitor is destroyed, and `this` is
    // touched only after that check. A new visit has a new token, so calls left from the old one
    // stay dead.
    return [this, visit = std::weak_ptr(m_visit), call = std::move(call)] {
        if (!visit.expired()) call(*this);
    };
}

ServerClock::Timer Visitor::After(double seconds, std::function<void(Visitor&)> call) {
    return server.clock.After(seconds, WhileInGame(std::move(call)));
}

ServerClock::Timer Visitor::Every(double seconds, std::function<void(Visitor&)> call) {
    // Remembered so that LeaveGame can cancel it; a single call from After just runs out.
    return m_repeating.emplace_back(server.clock.Every(seconds, WhileInGame(std::move(call))));
}

void Visitor::Play(Character& chosen) {
    LeaveGame();
    character = &chosen;
    stage = VisitStage::Playing;
    m_visit = std::make_shared<bool>();
    SendEntry(*this);
    EnterScene();
}

void Visitor::MoveTo(uint16_t scene, uint16_t x, uint16_t y, int32_t copy) {
    LeaveScene();
    // Changed between leaving and entering, so that the hooks see the old scene first and then the
    // new one.
    character->scene = scene;
    character->x = x;
    character->y = y;
    sceneCopy = copy;
    if (!m_visit) return;  // it is only being prepared
    Hooks::Travel(*this);
    EnterScene();
}

void Visitor::EnterScene() {
    // The flag is set before the hooks run, so they can already reach the others in the scene.
    if (m_visit && !std::exchange(m_isInScene, true)) Hooks::EnterScene(*this);
}

void Visitor::LeaveScene() {
    if (!m_isInScene) return;
    Log::Guard("leaving a scene", [&] { Hooks::LeaveScene(*this); });
    // Cleared last: SendToOthers does nothing without it, and the hooks may have farewells to
    // send.
    m_isInScene = false;
}

void Visitor::LeaveGame() {
    if (!m_visit) return;
    LeaveScene();
    Log::Guard("leaving the game", [&] { Hooks::LeaveGame(*this); });
    // From here on pending calls do nothing. The hooks above still had the visit and its states.
    m_visit = nullptr;
    for (const auto timer : std::exchange(m_repeating, {})) server.clock.Cancel(timer);
    ForgetStates();
    sceneCopy = 0;
}

void Visitor::LogOut() {
    // Comes first, since the hooks need the character.
    LeaveGame();
    if (account && !account->HasPassword()) server.accounts.Remove(*account);  // nobody could come back to it
    account = nullptr;
    character = nullptr;
    newPlace = 0;
    stage = VisitStage::Connected;
}
