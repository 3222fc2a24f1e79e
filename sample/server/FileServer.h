#pragma once
// Serves the files of a folder over HTTP, on threads of its own until it is destroyed.
#include <cstdint>
#include <memory>
#include <string>
#include <thread>

namespace httplib {
class Server;
}

class FileServer {
public:
    // Port 0 is any that is free. Throws std::runtime_error when the folder or the port can't be had.
    explicit FileServer(const std::string& folder, const std::string& address = "127.0.0.1", int port = 0);
    ~FileServer();

    int Port() const { return m_port; }

private:
    std::unique_ptr<httplib::Server> m_server;
    int m_port;
    std::thread m_thread;
};
