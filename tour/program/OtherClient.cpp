/*
 * Starts a second client as a child process and leads it over a pair of sockets, one JSON text to
 * a packet. The constructor sends the settings; Step and Do then send an order and listen until it
 * is answered. Serve is the loop of the child, which has its end of the pair as standard input.
 * Since both sides block while they listen, each message must be answered before the next order.
 */
#include "tour/program/OtherClient.h"

#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <nlohmann/json.hpp>

#include "engine/app/Driver.h"
#include "engine/core/Errand.h"

// The two take turns. The first says its settings, then {"do": line} or {"step": true}. The other answers {}
// or {"failed": why}; while it does a line, it asks for each frame with {"step": true} and waits for {}.
namespace {

using Json = nlohmann::json;
const Json kStep{{"step", true}}, kDone = Json::object();

void Say(int socket, const Json& what) {
    const std::string text = what.dump(-1, ' ', false, Json::error_handler_t::replace);
    send(socket, text.data(), text.size(), MSG_NOSIGNAL);  // one who has gone is noticed when we listen
}

// Null when the other end has gone.
Json Hear(int socket) {
    char text[16384];
    // Packets keep their bounds, so one call gets one whole text, which has to fit into the
    // buffer.
    const ssize_t length = TEMP_FAILURE_RETRY(recv(socket, text, sizeof text, 0));
    return length > 0 ? Json::parse(text, text + length) : Json();
}

void Check(const Json& answer) {
    if (answer.is_null()) throw std::runtime_error("the other client has ended");
    if (answer.contains("failed")) throw std::runtime_error(answer["failed"].get<std::string>());
}

}  // namespace

OtherClient::OtherClient(const PlayedClient::Options& options, const std::string& script,
                         const std::string& pictures) {
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, ends) != 0)
        throw std::system_error(errno, std::generic_category());
    std::string program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("tour"),
                option = "--other";
    char* arguments[] = {program.data(), option.data(), nullptr};
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    // The copy made by dup2 loses the close-on-exec flag and stays open in the child.
    posix_spawn_file_actions_adddup2(&files, ends[1], STDIN_FILENO);
    posix_spawn_file_actions_addclosefrom_np(&files, 3);
    const int error = posix_spawn(&m_process, program.c_str(), &files, nullptr, arguments, environ);
    posix_spawn_file_actions_destroy(&files);
    // If this end stayed open here, the end of the child would never be heard.
    close(ends[1]);
    if (error) {
        close(ends[0]);
        throw std::system_error(error, std::generic_category(), program);
    }
    m_socket = ends[0];
    Say(m_socket,
        {options.world, options.filesPort, options.gamePort, options.draws, options.date, script, pictures});
}

OtherClient::~OtherClient() {
    // Closing comes first, as it ends the loop in Serve; waitpid would otherwise wait for a child
    // that is itself waiting.
    close(m_socket);
    waitpid(m_process, nullptr, 0);
}

void OtherClient::Step() {
    Say(m_socket, kStep);
    Check(Hear(m_socket));
}

void OtherClient::Do(const std::string& line, const std::function<void()>& step) {
    Say(m_socket, {{"do", line}});
    Json answer;
    // Only a request for a frame goes round again. Success, failure and a lost line all leave the
    // loop for Check.
    while ((answer = Hear(m_socket)) == kStep) {
        step();
        Say(m_socket, kDone);
    }
    Check(answer);
}

int OtherClient::Serve() {
    const Json given = Hear(STDIN_FILENO);
    // The places follow the list in the constructor: 0 to 4 are the options, 5 the script, 6 the
    // pictures.
    PlayedClient client({given.at(0), given.at(1), given.at(2), given.at(3), given.at(4)});
    const auto step = [&] {
        client.Step();
        Errand::AwaitAll();
    };
    const auto askAndStep = [&] {
        Say(STDIN_FILENO, kStep);
        Check(Hear(STDIN_FILENO));
        step();
    };
    Driver driver(client.Application(), given.at(5), {askAndStep, given.at(6), given.at(3)});
    for (Json order; !(order = Hear(STDIN_FILENO)).is_null();) {
        try {
            order == kStep ? step() : driver.Do(order.at("do"));
            Say(STDIN_FILENO, kDone);
        } catch (const std::exception& error) {
            // A failed order is reported and the loop goes on to the next.
            Say(STDIN_FILENO, {{"failed", error.what()}});
        }
    }
    return 0;
}
