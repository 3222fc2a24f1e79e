// The market's forms open in the whole client, up to the quads that are drawn. Their templates are there.
#include <benchmark/benchmark.h>

#include "client/base/ui/UIHandle.h"
#include "client/craftforms/services/CUI_ExchangeCardForm.h"
#include "client/craftforms/services/CUI_LostPropertyForm.h"
#include "client/craftforms/services/CUI_RepairForm.h"
#include "client/items/trade/CUI_TradeItemForm.h"
#include "client/items/trade/CUI_TransportForm.h"
#include "client/items/trade/CUI_VenderForm.h"
#include "engine/draw/Panel.h"
#include "tests/Folders.h"
#include "tour/program/Playthrough.h"

namespace {

// The base is private, so the benchmarks can reach nothing but Frame.
class Market : Playthrough {
public:
    Market() : Playthrough(BuildPath("world")) {
        Log::SetLevel(Log::Level::Error);
        if (!Play(ProjectPath("tour/ways/rich.txt"))) throw std::runtime_error("no way into the game");
    }
    void Frame() {
        Step();
        // The quads are made here, after the logic of the step has changed the forms.
        for (Panel* panel : Panel::InOrder()) panel->Build();
    }
};

// Serves each form without an overload of its own. For the trade form, the one below is an exact
// match and is preferred to the conversion to the base.
void Open(CBaseForm& form) { form.Appear(); }
void Open(CUI_TradeItemForm& form) { form.DoInTrade(1); }

template <class T>
void MarketFormOpens(benchmark::State& state) {
    Market game;
    // Opened once outside the loop, so that the waiting for the template is over before anything
    // is measured.
    Open(*Form<T>());
    for (int i = 0; i < 300; ++i) game.Frame();  // the template comes
    for (auto _ : state) {
        state.PauseTiming();
        // Kept before Disappear, so that there is still something to hand to Destroy.
        const auto shown = Form<T>()->FShowObj();
        Form<T>()->Disappear();
        Destroy(shown);  // so that each showing is a first one
        // The removal gets its own frame while the clock stands still.
        game.Frame();
        state.ResumeTiming();
        // From here on it counts: the opening and one whole frame.
        Open(*Form<T>());
        game.Frame();
    }
}
// Fifty passes for each form, which keeps the runs comparable and short, as the 300 frames before
// the loop come on top.
BENCHMARK(MarketFormOpens<CUI_TradeItemForm>)->Iterations(50)->Unit(benchmark::kMillisecond);
BENCHMARK(MarketFormOpens<CUI_VenderForm>)->Iterations(50)->Unit(benchmark::kMillisecond);
BENCHMARK(MarketFormOpens<CUI_TransportForm>)->Iterations(50)->Unit(benchmark::kMillisecond);
BENCHMARK(MarketFormOpens<CUI_RepairForm>)->Iterations(50)->Unit(benchmark::kMillisecond);
BENCHMARK(MarketFormOpens<CUI_LostPropertyForm>)->Iterations(50)->Unit(benchmark::kMillisecond);
BENCHMARK(MarketFormOpens<CUI_ExchangeCardForm>)->Iterations(50)->Unit(benchmark::kMillisecond);

}  // namespace
