/*
 * Listens on a non-blocking TCP socket from construction to destruction and hands out the clients'
 * sockets.
 */
#include "client/base/net/GamePort.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <system_error>

GamePort::GamePort(const std::string& address, uint16_t port)
    : m_socket(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0)) {
    const int reuse = 1;
    setsockopt(m_socket, SOL_SOCKET, SO_REUSEADDR, &reuse, sizeof reuse);
    sockaddr_in place{.sin_family = AF_INET, .sin_port = htons(port)};
    // inet_pton returns 0 for a malformed address and leaves errno alone, so the exception needs a
    // code beforehand.
    errno = EINVAL;
    if (inet_pton(AF_INET, address.c_str(), &place.sin_addr) == 1 &&
        bind(m_socket, reinterpret_cast<sockaddr*>(&place), sizeof place) == 0 &&
        listen(m_socket, SOMAXCONN) == 0)
        return;
    // Built before close, which may change errno. The destructor doesn't run when the constructor
    // throws, hence the close here.
    const std::system_error error(errno, std::generic_category(), address + ":" + std::to_string(port));
    close(m_socket);
    throw error;
}

GamePort::~GamePort() { close(m_socket); }

uint16_t GamePort::Number() const {
    sockaddr_in place{};
    socklen_t size = sizeof place;
    getsockname(m_socket, reinterpret_cast<sockaddr*>(&place), &size);
    return ntohs(place.sin_port);
}

int GamePort::Accept() { return accept4(m_socket, nullptr, nullptr, SOCK_CLOEXEC); }
