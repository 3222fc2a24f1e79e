// The way of a message from the socket's buffer to its handler,
// and what a connection costs on which nothing happens.
#include <benchmark/benchmark.h>

#include "client/base/net/CBaseConnect.h"
#include "client/base/net/GamePort.h"
#include "client/base/net/GameSocket.h"
#include "client/base/net/MessageTable.h"
#include "engine/core/World.h"

namespace {

// Sends small messages over a real loopback connection and times the receiving end, from the
// socket through PopMessage and PacketReader to this empty handler, which leaves just the cost of
// the way there. A second benchmark polls a connection on which neither end sends. Both use Line,
// which holds the two ends in one thread.
struct Handler : Component {
    void RevNothing(PacketReader&) {}
};

// Both ends of a connection.
struct Line {
    Line() {
        client.Connect("127.0.0.1", port.Number());
        while (client.Opening()) {
        }
        server = std::make_unique<GameSocket>(port.Accept(), nullptr);
    }
    GamePort port;
    GameSocket client;
    std::unique_ptr<GameSocket> server;
};

void SmallMessages(benchmark::State& state) {
    constexpr int kBatch = 5000;
    const World world;
    SceneObject::Create("Game")->Add<Handler>();
    const MessageTable table{MessageRows{{20, 1, To(&Handler::RevNothing)}}};
    // The first two bytes, 20 and 1, match the only row of the table; the number after them is
    // left unread by the handler.
    const PacketText message = PacketWriter().Write<uint8_t>(20).Write<uint8_t>(1).Write<int32_t>(7);
    Line line;
    int64_t handled = 0;
    for (auto _ : state) {
        state.PauseTiming();
        for (int i = 0; i < kBatch; ++i) line.server->SendPacket(message);
        line.server->Send();
        state.ResumeTiming();
        // Counts messages and not calls of Receive, since one call may bring many of them, none,
        // or a part of one.
        for (int i = 0; i < kBatch;) {
            line.client.Receive();
            for (PacketText body; line.client.PopMessage(body); ++i) {
                PacketReader in(std::move(body));
                table.Deliver(in);
            }
        }
        handled += kBatch;
    }
    state.SetItemsProcessed(handled);
}
BENCHMARK(SmallMessages);

void IdleConnection(benchmark::State& state) {
    Line line;
    for (auto _ : state) {
        line.client.Receive();
        line.client.Send();
        benchmark::DoNotOptimize(line.client.Enable());
    }
}
BENCHMARK(IdleConnection);

}  // namespace
