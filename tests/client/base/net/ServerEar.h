#pragma once
// A server that hears what the client sends.
#include <chrono>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include "client/base/net/CConnect.h"
#include "client/base/net/GamePort.h"

class ServerEar {
public:
    explicit ServerEar(Ref<CConnect> connect) : m_connect(connect) {
        m_connect->DoConnect("127.0.0.1", m_port.Number(), {});
        Wait([&] { return m_connect->IsConnecting(); });
        m_line = std::make_unique<GameSocket>(m_port.Accept(), nullptr);
    }

    // The messages since the last time; waits until as many have come as are due.
    std::vector<std::string> Heard(size_t due) {
        std::vector<std::string> heard;
        Wait([&] {
            m_line->Receive();
            for (PacketText message; m_line->PopMessage(message);) heard.push_back(message.bytes);
            return heard.size() >= due;
        });
        return heard;
    }

private:
    template <class Condition>
    void Wait(Condition condition) {
        for (int i = 0; i < 2000; ++i) {
            m_connect->DoUpdate();
            if (condition()) return;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    Ref<CConnect> m_connect;
    GamePort m_port;
    std::unique_ptr<GameSocket> m_line;
};
