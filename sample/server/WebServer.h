#pragma once
// A web server on threads of its own until it is destroyed. The library alone turns visitors away while five
// others wait, and a game client asks for 20 files at once.
#include <httplib.h>
#include <sys/socket.h>

#include <string>
#include <thread>

class WebServer : public httplib::Server {
public:
    explicit WebServer(size_t threads = 24) {
        new_task_queue = [threads] { return new httplib::ThreadPool(threads); };
        set_tcp_nodelay(true);
        set_keep_alive_timeout(1);  // seconds, for which the end may have to wait
        set_socket_options([this](int socket) {
            httplib::default_socket_options(socket);
            m_socket = socket;
        });
    }
    ~WebServer() override { End(); }

    // Port 0 is any that is free. False when the port can't be had.
    bool Begin(const std::string& address = "127.0.0.1", int port = 0) {
        m_port = port == 0 ? bind_to_any_port(address) : bind_to_port(address, port) ? port : -1;
        if (m_port < 0 || ::listen(m_socket, SOMAXCONN) != 0) return false;
        m_thread = std::thread([this] { listen_after_bind(); });
        while (!is_running()) std::this_thread::yield();  // else the end could come too early
        return true;
    }
    void End() {
        if (!m_thread.joinable()) return;
        stop();
        m_thread.join();
    }
    int Port() const { return m_port; }

private:
    int m_socket = -1, m_port = -1;
    std::thread m_thread;
};
