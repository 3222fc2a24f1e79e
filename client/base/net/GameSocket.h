#pragma once
// One TCP connection between client and game server, from either end. Nothing here waits, and every
// connection starts clean.
#include <functional>
#include <memory>

#include "client/base/net/Frames.h"

class GameSocket {
public:
    // The source of the key byte, which is asked whenever
    // bytes come or go; without one they travel as they are.
    using KeySource = std::function<uint8_t()>;

    explicit GameSocket(KeySource key = {}) : m_key(std::move(key)) {}
    GameSocket(int accepted, KeySource key);  // a server's end: takes over what accept has returned
    ~GameSocket() { Disconnect(); }
    GameSocket(const GameSocket&) = delete;
    GameSocket& operator=(const GameSocket&) = delete;

    // Starts to connect. Opening holds until that has worked or failed, which Enable then tells.
    // "host&&ipv6" asks for IPv6; any other address is used with IPv4.
    void Connect(const std::string& address, uint16_t port);
    bool Opening();
    // The connection can be used, or has left messages behind that nobody has taken yet.
    bool Enable() { return m_socket >= 0 || m_received.Ready(); }
    void Disconnect();
    int Handle() const { return m_socket; }  // for poll; -1 without a connection

    void Receive();  // what has come until now
    bool PopMessage(PacketText& body) { return m_received.Next(body); }
    void SendPacket(const PacketText& body);  // with the next Send; without a connection it is gone
    void Send();                              // as much as the line takes

private:
    struct Dial;

    void Close(std::string_view reason);
    uint8_t Key() const { return m_key ? m_key() : 0; }

    KeySource m_key;
    std::shared_ptr<Dial> m_dial;
    int m_socket = -1;
    FrameReader m_received;
    std::string m_toSend;
};
