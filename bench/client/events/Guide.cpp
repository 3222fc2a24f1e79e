// The mission guide: a route through 1,000 scenes, and what the sample's entries cost in the whole client.
#include <benchmark/benchmark.h>

#include "client/base/app/Managers.h"
#include "client/base/data/events/CEveDoorLinkData.h"
#include "client/events/guide/CMissionGuideManager.h"
#include "engine/core/World.h"
#include "tests/Folders.h"
#include "tour/program/Playthrough.h"

namespace {

// The scenes lie in a cube, each with doors to its six neighbours, and the route leads from a corner to the
// middle, so that the search has to see all of them.
void GuideRoute(benchmark::State& state) {
    std::string links;
    for (int scene = 0; scene < 1000; ++scene) {
        links += fmt::format("[事件ID]={}\n", scene + 1);
        for (const int axis : {1, 10, 100})
            for (const int way : {-1, 1})
                if (const int along = scene / axis % 10 + way; along >= 0 && along < 10)
                    links += fmt::format("原場景位置[X:1,Y:1] 目標場景:[{}],位置[X:2,Y:2]\n",
                                         scene + way * axis + 1);
    }
    const World world;
    const auto doors = SceneObject::Create("Tables")->Add<CEveDoorLinkData>();
    doors->LoadDataFromTextResource(links);
    for (auto _ : state)
        state.counters["scenes"] =
            static_cast<double>(gGuideMethods::FindGuidePath(*doors, 1, {556}, false).size());
}
BENCHMARK(GuideRoute)->Unit(benchmark::kMillisecond);

// A whole frame in the town: without the guide, with it, and with something changed each time.
void GuideFrame(benchmark::State& state) {
    Playthrough game(BuildPath("world"));
    if (!game.Play(ProjectPath("tour/ways/demo.txt"))) throw std::runtime_error("the town can't be entered");
    const auto guide = Manager<CMissionGuideManager>();
    guide->SetEnabled(state.range(0) >= 1);
    for (auto _ : state) {
        if (state.range(0) == 2) guide->OnPlayerInfoChangeCheck();
        game.Step();
    }
}
BENCHMARK(GuideFrame)->DenseRange(0, 2)->Iterations(5000)->Unit(benchmark::kMicrosecond);

}  // namespace
