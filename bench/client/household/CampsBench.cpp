// What 300 camps on the meadow add to a frame. Their owners are elsewhere.
#include <benchmark/benchmark.h>

#include "client/base/app/Managers.h"
#include "client/base/net/PacketWriter.h"
#include "client/household/CCampManager.h"
#include "engine/draw/Frame.h"
#include "engine/draw/Renderer.h"
#include "tests/Folders.h"
#include "tour/program/Playthrough.h"

namespace {

void CampsFrame(benchmark::State& state) {
    const int camps = static_cast<int>(state.range(0));
    const bool draws = state.range(1);
    Playthrough game(BuildPath("world"), "unused");
    if (!game.Play(ProjectPath("tour/ways/demo.txt")))
        return state.SkipWithError("the town can't be entered");
    PacketWriter list;
    // As many residents are added whatever the argument is, and only the first of them get a camp.
    // So the runs with 0 and 300 differ by the camps alone, not by the number of players.
    for (int i = 0; i < gFurConst::MaxCampPerScene; ++i) {
        const Visitor& owner =
            game.server.AddResident(Character::Named("營" + std::to_string(i), 106, 100, 100));
        if (i >= camps) continue;
        // Twenty camps to a row, 95 apart, with 80 between the rows: camp 0 is at 80, 150 and camp
        // 299 at 1885, 1270.
        list.Write<int32_t>(owner.Id())
            .Write<uint16_t>(34108)
            .Write<int32_t>(80 + i % 20 * 95, 150 + i / 20 * 80);
        list.Write<uint8_t>(1 + i % 11, 0);
    }
    game.Me().MoveTo(108, 760, 600);
    // The player goes to the scene before the list is sent.
    game.Me().Send(65, 3, list);
    Renderer renderer;
    for (int i = 0; i < 240; ++i) game.Step();
    renderer.Draw();  // which uploads the pictures
    struct Frame frame;
    if (Manager<CCampManager>()->CampNum() != camps) return state.SkipWithError("the camps aren't there");
    for (auto _ : state) {
        // Only the client steps, so the server's work for all those residents isn't measured.
        game.client.Step();
        if (!draws) continue;
        // Nothing changes from frame to frame, so the frame is declared out of date for Build to
        // have its full work.
        frame.Invalidate();
        frame.Build();
    }
}
// Four runs: the difference between 0 and 300 camps gives their cost, once for the logic alone and
// once with the drawing.
BENCHMARK(CampsFrame)
    ->ArgsProduct({{0, 300}, {0, 1}})
    ->ArgNames({"camps", "draws"})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(300);

}  // namespace
