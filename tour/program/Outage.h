#pragma once
// The servers stop and come back: all lines break, nobody gets through for a while, and the first who log in
// afterwards are turned away.
#include <deque>
#include <list>
#include <string>

#include "client/base/net/GamePort.h"
#include "client/base/net/GameSocket.h"

class Playthrough;

uint16_t PortFreeOnBoth();  // on 127.0.0.1 and 127.0.0.2, where other programs may listen, too

class Outage {
public:
    // "full" or "busy": a notice, and the line breaks. "in-game": the character hasn't left the game yet.
    // "later": the client is to come back in a moment. "silent": the line breaks without a word.
    Outage(Playthrough& game, double seconds, std::deque<std::string> refusals);
    ~Outage();
    void Step();

private:
    void Refuse(GameSocket& line);

    const int m_port;  // of the servers
    double m_until;
    std::deque<std::string> m_refusals;
    GamePort m_first{"127.0.0.1", PortFreeOnBoth()}, m_second{"127.0.0.2", m_first.Number()};
    std::list<GameSocket> m_lines;
};
