#include "sample/server/GameServer.h"

#include <poll.h>
#include <unistd.h>

#include <vector>

#include "engine/core/Log.h"

namespace {

constexpr size_t kMostVisitors = 200;

}  // namespace

void GameServer::Update(int milliseconds) {
    std::vector<pollfd> sources{{m_port.Handle(), POLLIN, 0}};
    for (const Visitor& visitor : visitors) sources.push_back({visitor.line.Handle(), POLLIN, 0});
    poll(sources.data(), sources.size(), milliseconds);

    for (int socket; (socket = m_port.Accept()) >= 0;) {
        if (visitors.size() < kMostVisitors)
            visitors.emplace_back(*this, socket, m_key);
        else
            close(socket);
    }
    for (Visitor& visitor : visitors) Answer(visitor);
    visitors.remove_if([](Visitor& visitor) { return !visitor.line.Enable(); });
}

void GameServer::Answer(Visitor& visitor) {
    visitor.line.Receive();
    for (PacketText message; visitor.line.PopMessage(message);) {
        PacketReader in(std::move(message));
        const auto* row = Answers::Find(in.Type(), in.Kind());
        if (!row || visitor.stage < row->from) {
            Log::Debug("GameServer", "no answer to ({}, {})", in.Type(), in.Kind());
            continue;
        }
        in.Seek(2);
        Log::Guard(fmt::format("message ({}, {})", in.Type(), in.Kind()), [&] { row->answer(visitor, in); });
    }
    visitor.line.Send();
}
