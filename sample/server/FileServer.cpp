#include "sample/server/FileServer.h"

#include <httplib.h>

#include <stdexcept>

FileServer::FileServer(const std::string& folder, const std::string& address, int port)
    : m_server(std::make_unique<httplib::Server>()) {
    if (!m_server->set_mount_point("/", folder)) throw std::runtime_error("no folder " + folder);
    m_port = port == 0                               ? m_server->bind_to_any_port(address)
             : m_server->bind_to_port(address, port) ? port
                                                     : -1;
    if (m_port < 0) throw std::runtime_error("can't serve files on " + address + ":" + std::to_string(port));
    m_thread = std::thread([this] { m_server->listen_after_bind(); });
    while (!m_server->is_running()) std::this_thread::yield();  // else stop could come too early
}

FileServer::~FileServer() {
    m_server->stop();
    m_thread.join();
}
