#pragma once
// Where a server takes clients in. The game itself never listens; the sample world and the tests do.
#include <cstdint>
#include <string>

class GamePort {
public:
    // Port 0 is any that is free. Throws std::system_error when it can't listen there.
    explicit GamePort(const std::string& address = "127.0.0.1", uint16_t port = 0);
    ~GamePort();
    GamePort(const GamePort&) = delete;
    GamePort& operator=(const GamePort&) = delete;

    uint16_t Number() const;
    int Handle() const { return m_socket; }  // for poll
    int Accept();                            // a client's socket, or -1 while nobody waits

private:
    int m_socket;
};
