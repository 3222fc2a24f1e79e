#pragma once
// The game server of the sample world. What it answers to which message stands in lists, as in Login.cpp.
#include <list>

#include "client/base/net/GamePort.h"
#include "sample/server/Visitor.h"

class GameServer {
public:
    // Port 0 is any that is free; the key is that of the wire, as the client has it. Number 201 is the first
    // line of database 2, to which new players go.
    explicit GameServer(const std::string& address = "127.0.0.1", uint16_t port = 0, uint8_t key = 0,
                        uint16_t number = 201)
        : number(number), m_port(address, port), m_key(key) {}

    uint16_t Port() const { return m_port.Number(); }
    const uint16_t number;

    // Answers what has come. Without any of it this waits, at most that long.
    void Update(int milliseconds = 0);

    Accounts accounts;
    std::list<Visitor> visitors;

private:
    void Answer(Visitor& visitor);

    GamePort m_port;
    uint8_t m_key;
};
