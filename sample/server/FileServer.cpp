#include "sample/server/FileServer.h"

#include <stdexcept>

#include "sample/server/WebServer.h"

constexpr size_t kThreads = 100;  // each client keeps some 20 connections for a while, and each takes one

FileServer::FileServer(const std::string& folder, const std::string& address, int port)
    : m_server(std::make_unique<WebServer>(kThreads)) {
    if (!m_server->set_mount_point("/", folder)) throw std::runtime_error("no folder " + folder);
    if (!m_server->Begin(address, port))
        throw std::runtime_error("can't serve files on " + address + ":" + std::to_string(port));
}

FileServer::~FileServer() = default;

int FileServer::Port() const { return m_server->Port(); }
