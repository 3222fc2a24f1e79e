#pragma once
// Somebody in the world: a player who is connected, or a resident, who has no line and is treated alike.
// State<T>() lasts until the character leaves the game. Keep a visitor's Id() rather than its address: it may
// be gone by the next step.
#include <memory>
#include <vector>

#include "client/base/net/CBaseConnect.h"
#include "client/base/net/GameSocket.h"
#include "sample/server/Answers.h"
#include "sample/server/Clock.h"
#include "sample/server/login/Accounts.h"

class GameServer;

// Why a visitor has to go. The client shows a text for each.
enum class Notice : uint8_t { OldClient = 17, LoggedInElsewhere = 19, AccountDeleted = 25, Unexpected = 255 };

class Visitor : public States {
public:
    Visitor(GameServer& server, int socket, uint8_t key)
        : server(server), line(socket, [key] { return key; }) {}
    explicit Visitor(GameServer& server) : server(server), m_isResident(true) {}

    int32_t Id() const { return character ? character->id : 0; }
    bool IsResident() const { return m_isResident; }
    bool IsInScene() const { return m_isInScene; }
    bool SharesSceneWith(const Visitor& other) const;

    // `kind` may be kNoKind.
    void Send(uint8_t type, int kind, const PacketText& fields = {});
    void SendToScene(uint8_t type, int kind, const PacketText& fields = {});   // this one too
    void SendToOthers(uint8_t type, int kind, const PacketText& fields = {});  // in the scene
    void SendAway(Notice notice);
    // A request as if its client had sent it; it is answered at once.
    void Ask(uint8_t type, int kind, const PacketText& fields = {});

    // Timers of the server's clock that end when the character leaves the game.
    ServerClock::Timer After(double seconds, std::function<void(Visitor&)> call);
    ServerClock::Timer Every(double seconds, std::function<void(Visitor&)> call);

    void Play(Character& chosen);  // enters the game
    // To another scene, or another place of the same one. Only those in the same copy of a scene meet: a
    // house has its owner's.
    void MoveTo(uint16_t scene, uint16_t x, uint16_t y, int32_t copy = 0);
    void EnterScene();  // the two halves of that; each does nothing the second time
    void LeaveScene();
    void LogOut();  // a resident is gone after it

    GameServer& server;
    GameSocket line;
    VisitStage stage = VisitStage::Connected;
    int wrongPasswords = 0;
    Account* account = nullptr;      // from LoggedIn on
    Character* character = nullptr;  // while Playing
    int32_t sceneCopy = 0;
    uint8_t storey = 0, houseSize = 0;  // count only in houses

    // A character that is being made: its place, 1 or 2, and its name.
    int newPlace = 0;
    PacketText newName;

private:
    void LeaveGame();
    std::function<void()> WhileInGame(std::function<void(Visitor&)> call);

    bool m_isResident = false, m_isInScene = false;
    std::shared_ptr<void> m_visit;  // lives while the character is in the game
    std::vector<ServerClock::Timer> m_repeating;
};
