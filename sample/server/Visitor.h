#pragma once
// Someone who is connected, and what the server knows of them.
#include "client/base/net/CBaseConnect.h"
#include "client/base/net/GameSocket.h"
#include "sample/server/Accounts.h"
#include "sample/server/Answers.h"

class GameServer;

// Why a visitor has to go. The client shows a text for each.
enum class Notice : uint8_t { OldClient = 17, LoggedInElsewhere = 19, Unexpected = 255 };

class Visitor {
public:
    Visitor(GameServer& server, int socket, uint8_t key)
        : server(server), line(socket, [key] { return key; }) {}
    ~Visitor() { LogOut(); }

    void Send(uint8_t type, uint8_t kind, const PacketText& fields = {});
    void SendWithoutKind(uint8_t type, const PacketText& fields);
    void SendAway(Notice notice);

    void Play(Character& chosen);  // enters the game
    void LogOut();

    GameServer& server;
    GameSocket line;
    Stage stage = Stage::Connected;
    int wrongPasswords = 0;
    Account* account = nullptr;      // from LoggedIn on
    Character* character = nullptr;  // while Playing

    // A character that is being made: its place, 1 or 2, and its name.
    int newPlace = 0;
    PacketText newName;
};
