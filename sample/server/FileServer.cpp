#include "sample/server/FileServer.h"

#include <stdexcept>

#include "sample/server/WebServer.h"

FileServer::FileServer(const std::string& folder, const std::string& address, int port)
    : m_server(std::make_unique<WebServer>()) {
    m_server->set_keep_alive_max_count(1);  // a connection that is kept takes a thread, and holds up the end
    if (!m_server->set_mount_point("/", folder)) throw std::runtime_error("no folder " + folder);
    if (!m_server->Begin(address, port))
        throw std::runtime_error("can't serve files on " + address + ":" + std::to_string(port));
}

FileServer::~FileServer() = default;

int FileServer::Port() const { return m_server->Port(); }
