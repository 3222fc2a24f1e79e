// The arena's window and the lists of the best in the whole client: frames up to the quads that are drawn.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "bench/client/pvp/ShownForm.h"
#include "client/pvp/arena/CUI_PkForm.h"
#include "client/pvp/rankings/CUI_Top100Rank.h"

namespace {

BENCHMARK(ContestFormOpens<CUI_PkForm>)->Iterations(100)->Unit(benchmark::kMillisecond);
BENCHMARK(ContestFormOpens<CUI_Top100Rank>)->Iterations(100)->Unit(benchmark::kMillisecond);

// Round and round through sixty heads, each in colours of its own.
void ArenaPageTurns(benchmark::State& state) {
    constexpr int kPages = 15, kWarmingUp = 20 * kPages;
    ShownForm game(FormOf<CUI_PkForm>);
    game.Click("Btn_ranking");
    game.Frames(60);
    int turns = 0;
    const auto turn = [&] {
        game.Click(++turns % kPages ? "Window/Ranking/PKRanking/BtnList/Btn_arrow_Right"
                                    : "Window/Ranking/PKRanking/BtnList/Btn_arrow_First");
        game.Frames(1);
    };
    while (turns < kWarmingUp) turn();
    const auto heap = [] { return static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd); };
    const double before = heap();
    for (auto _ : state) turn();
    state.counters["KB grown"] = (heap() - before) / 1024;
}
BENCHMARK(ArenaPageTurns)->Iterations(3000)->Unit(benchmark::kMillisecond);

}  // namespace
