// The arena's window and the lists of the best in the whole client: frames up to the quads that are drawn.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "client/base/ui/UIHandle.h"
#include "client/pvp/arena/CUI_PkForm.h"
#include "client/pvp/rankings/CUI_Top100Rank.h"
#include "engine/draw/Panel.h"
#include "tests/Folders.h"
#include "tour/program/Playthrough.h"

namespace {

class Shown : public Playthrough {
public:
    explicit Shown(Ref<CBaseForm> (*find)()) : Playthrough(BuildPath("world")) {
        Log::SetLevel(Log::Level::Error);
        if (!Play(ProjectPath("tour/ways/rich.txt"))) throw std::runtime_error("no way into the game");
        form = find();
        form->Appear();
        Frames(300);  // the template and its pictures come
    }
    void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            Step();
            for (Panel* panel : Panel::InOrder()) panel->Build();
        }
    }
    void Click(std::string_view button) { form->FShowObj()->Find(button)->Get<Button>()->onClick(); }

    Ref<CBaseForm> form;
};

template <class T>
Ref<CBaseForm> FormOf() {
    return Form<T>();
}

// Copied from its template, as the first time in each scene.
template <class T>
void ArenaFormOpens(benchmark::State& state) {
    Shown game(FormOf<T>);
    for (auto _ : state) {
        state.PauseTiming();
        game.form->Disappear();
        Destroy(game.form->FShowObj());
        game.Frames(1);
        state.ResumeTiming();
        game.form->Appear();
        game.Frames(1);
    }
}
BENCHMARK(ArenaFormOpens<CUI_PkForm>)->Iterations(100)->Unit(benchmark::kMillisecond);
BENCHMARK(ArenaFormOpens<CUI_Top100Rank>)->Iterations(100)->Unit(benchmark::kMillisecond);

// Round and round through sixty heads, each in colours of its own.
void ArenaPageTurns(benchmark::State& state) {
    constexpr int kPages = 15, kWarmingUp = 20 * kPages;
    Shown game(FormOf<CUI_PkForm>);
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
