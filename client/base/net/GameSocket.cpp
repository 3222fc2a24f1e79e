#include "client/base/net/GameSocket.h"

#include <fcntl.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <cerrno>
#include <cstring>
#include <string_view>
#include <thread>
#include <utility>

#include "engine/core/Errand.h"
#include "engine/core/Log.h"

// Looking a host up and connecting may take the system seconds, so a thread does it. If nobody waits for the
// result any more, the last one out closes the socket.
struct GameSocket::Dial {
    std::string host;
    uint16_t port = 0;
    int family = AF_INET;

    std::atomic<bool> done = false;  // then the thread is through with the rest
    int socket = -1;
    std::string error;
    bool isNew = true;

    ~Dial() {
        if (socket >= 0) close(socket);
    }
    void Run();
    bool Try(const addrinfo& address);
};

namespace {

constexpr size_t kChunk = 64 * 1024;
constexpr size_t kMaxWaiting = 4 * 1024 * 1024;  // beyond it the server has to wait until we have caught up
constexpr timeval kConnectLimit{15, 0};          // for each address of a host
constexpr int kUnheardLimit = 60'000;            // milliseconds

template <class T>
void SetOption(int socket, int level, int name, T value) {
    setsockopt(socket, level, name, &value, sizeof value);
}

void Prepare(int socket) {
    fcntl(socket, F_SETFL, O_NONBLOCK);
    SetOption(socket, IPPROTO_TCP, TCP_NODELAY, 1);
}

bool WouldBlock() { return errno == EAGAIN || errno == EWOULDBLOCK || errno == EINTR; }

}  // namespace

bool GameSocket::Dial::Try(const addrinfo& address) {
    socket = ::socket(address.ai_family, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (socket >= 0) {
        SetOption(socket, SOL_SOCKET, SO_SNDTIMEO, kConnectLimit);  // connect keeps to it
        if (connect(socket, address.ai_addr, address.ai_addrlen) == 0) return true;
    }
    error = std::strerror(errno);
    if (socket >= 0) close(std::exchange(socket, -1));
    return false;
}

void GameSocket::Dial::Run() {
    addrinfo hints{.ai_family = family, .ai_socktype = SOCK_STREAM};
    addrinfo* found = nullptr;
    if (const int code = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found))
        error = gai_strerror(code);
    for (const addrinfo* address = found; address && !Try(*address);) address = address->ai_next;
    if (found) freeaddrinfo(found);
    done = true;
}

GameSocket::GameSocket(int accepted, KeySource key) : m_key(std::move(key)), m_socket(accepted) {
    Prepare(m_socket);
}

void GameSocket::Connect(const std::string& address, uint16_t port) {
    constexpr std::string_view kIPv6 = "&&ipv6";
    Disconnect();
    m_dial = std::make_shared<Dial>();
    m_dial->host = address;
    m_dial->port = port;
    if (address.ends_with(kIPv6)) {
        m_dial->host.resize(address.size() - kIPv6.size());
        m_dial->family = AF_INET6;
    }
    std::thread([dial = m_dial, errand = std::make_unique<Errand>()] { dial->Run(); }).detach();
}

bool GameSocket::Opening() {
    if (!m_dial) return false;
    // Not in the frame that has asked for it, however fast the line is.
    if (std::exchange(m_dial->isNew, false) || !m_dial->done) return true;
    const auto dial = std::exchange(m_dial, nullptr);
    m_socket = std::exchange(dial->socket, -1);
    if (m_socket >= 0) {
        Prepare(m_socket);
        // Else the system goes on sending for a quarter of an hour to a server that is out of reach. One that
        // is only slow still confirms what comes, and time in which this machine sleeps doesn't count.
        SetOption(m_socket, IPPROTO_TCP, TCP_USER_TIMEOUT, kUnheardLimit);
    } else {
        Log::Warning("GameSocket", "連線 IP:{}:{} 失敗, 原因:{}", dial->host, dial->port, dial->error);
    }
    return false;
}

void GameSocket::Disconnect() {
    Send();  // what was said last still goes out
    if (m_socket >= 0) Close("disconnected");
    m_dial = nullptr;
    m_received = {};
    m_toSend.clear();
}

void GameSocket::Close(std::string_view reason) {
    Log::Debug("GameSocket", "斷線追蹤:{}", reason);
    shutdown(m_socket, SHUT_RDWR);
    close(std::exchange(m_socket, -1));
}

void GameSocket::SendPacket(const PacketText& body) {
    if (!m_dial && m_socket < 0) return Log::Debug("GameSocket", "not connected: a message is dropped");
    Log::Guard("GameSocket", [&] { m_toSend += Frame(body); });
}

void GameSocket::Receive() {
    if (m_socket < 0 || m_received.Waiting() > kMaxWaiting) return;
    std::array<char, kChunk> bytes;
    const ssize_t count = recv(m_socket, bytes.data(), bytes.size(), 0);
    if (count > 0)
        m_received.Add(bytes.data(), static_cast<size_t>(count), Key());
    else if (count == 0)
        Close("the other end has closed the connection");
    else if (!WouldBlock())
        Close(std::strerror(errno));
}

void GameSocket::Send() {
    if (m_socket < 0) return;
    size_t sent = 0;
    while (sent < m_toSend.size()) {
        std::string bytes = m_toSend.substr(sent, kChunk);
        Scramble(bytes.data(), bytes.size(), Key());
        const ssize_t count = send(m_socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (count < 0 && !WouldBlock()) return Close(std::strerror(errno));
        if (count < 0) break;
        sent += static_cast<size_t>(count);
    }
    m_toSend.erase(0, sent);
    if (m_toSend.size() > kMaxWaiting) Close("the other end takes nothing any more");
}
