// A frame of the whole client in the town, up to the quads that are drawn, while so many fireworks are in the
// air. Each is shot again as soon as it has ended.
#include <benchmark/benchmark.h>

#include "client/activities/sky/CFireWorksManager.h"
#include "client/activities/sky/COneFireWorks.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/chars/Cplayer.h"
#include "engine/core/Log.h"
#include "engine/draw/Panel.h"
#include "tests/Folders.h"
#include "tour/program/Playthrough.h"

namespace {

void FireworksFrame(benchmark::State& state) {
    Playthrough game(BuildPath("world"));
    Log::SetLevel(Log::Level::Error);
    if (!game.Play(ProjectPath("tour/ways/demo.txt"))) throw std::runtime_error("no way into the game");
    const auto shoot = [] {
        Manager<CFireWorksManager>()->SetFireWorks(QZ::InGamePlayer(), COneFireWorks::kBigBanger, 0);
    };
    for (int i = 0; i < state.range(0); ++i) shoot();
    for (int i = 0; i < 300; ++i) game.Step();  // the template comes
    const auto fireworks = QZ::GameRootObj()->GetAllBelow<COneFireWorks>();
    if (std::ssize(fireworks) != state.range(0)) throw std::runtime_error("they haven't gone up");
    for (auto _ : state) {
        for (const auto& firework : fireworks)
            if (firework->IsFinished) shoot();
        game.Step();
        for (Panel* panel : Panel::InOrder()) panel->Build();
    }
}
BENCHMARK(FireworksFrame)->Arg(0)->Arg(10)->Iterations(1400)->Unit(benchmark::kMillisecond);

}  // namespace
