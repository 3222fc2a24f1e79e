// The activity hub in the whole client: frames up to the quads that are drawn.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "bench/client/pvp/ShownForm.h"
#include "client/pvp/hub/CUI_DuplicationForm.h"

namespace {

class Hub : public ShownForm {
public:
    explicit Hub(E_Page page) : ShownForm(FormOf<CUI_DuplicationForm>) {
        Form<CUI_DuplicationForm>()->OpenOn(page);
        Frames(300);  // the pictures of that page come
    }
};

// Copied from its template, as the first time in each scene.
void HubOpens(benchmark::State& state, E_Page page) {
    Hub game(page);
    const auto hub = Form<CUI_DuplicationForm>();
    for (auto _ : state) {
        state.PauseTiming();
        hub->Disappear();
        Destroy(hub->FShowObj());
        game.Frames(1);
        state.ResumeTiming();
        hub->OpenOn(page);
        game.Frames(1);
    }
}
BENCHMARK_CAPTURE(HubOpens, dungeons, E_Page::Choose)->Iterations(100)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(HubOpens, teams, E_Page::CooperateFight)->Iterations(100)->Unit(benchmark::kMillisecond);

// Pages of four waiting teams, each with other heads than the one before.
void WaitingTeamsTurn(benchmark::State& state) {
    Hub game(E_Page::CooperateFight);
    const auto players = game.server.Players();
    const auto heap = [] { return static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd); };
    size_t shown = 0;
    double warm = 0;
    for (auto _ : state) {
        if (shown == 4 * 200) warm = heap();
        PacketWriter page = PacketWriter().Write<uint16_t>(1, 9, 36).Write<uint8_t>(4);
        for (int row = 1; row <= 4; ++row)
            page.Write<uint8_t>(1, 0).Write<int32_t>(row).Write<uint8_t>(4, 1).Write<int32_t>(
                players[shown++ % players.size()]->Id());
        game.Me().Send(186, 9, page);
        game.Frames(1);
    }
    state.counters["KB grown after 200 pages"] = (heap() - warm) / 1024;
}
BENCHMARK(WaitingTeamsTurn)->Iterations(2200)->Unit(benchmark::kMillisecond);

}  // namespace
