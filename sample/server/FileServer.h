#pragma once
// Serves the files of a folder over HTTP until it is destroyed.
#include <atomic>
#include <chrono>
#include <memory>
#include <string>

class WebServer;

class FileServer {
public:
    // Port 0 is any that is free. Throws std::runtime_error when the folder or the port can't be had.
    explicit FileServer(const std::string& folder, const std::string& address = "127.0.0.1", int port = 0);
    ~FileServer();

    int Port() const;
    // How long each answer is on its way, as from a server far away.
    void BeAway(std::chrono::milliseconds time) { m_way = time; }

private:
    std::unique_ptr<WebServer> m_server;
    std::atomic<std::chrono::milliseconds> m_way{};
};
