#pragma once
// A second real client. A program holds one client only, so this one is a process of its own, which takes a
// step when it is told to.
#include <sys/types.h>

#include <functional>

#include "tour/program/PlayedClient.h"

class OtherClient {
public:
    OtherClient(const PlayedClient::Options& options, const std::string& script, const std::string& pictures);
    ~OtherClient();
    OtherClient(const OtherClient&) = delete;

    void Step();
    // Calls `step` for each frame that the line takes. Throws when it fails.
    void Do(const std::string& line, const std::function<void()>& step);

    // The other end, as `tour --other`. Answers the exit status.
    static int Serve();

private:
    int m_socket = -1;
    pid_t m_process = 0;
};
