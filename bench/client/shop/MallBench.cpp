// The mall with 1,000 rows of the sample world's items,
// in the whole client: frames up to the quads that are drawn.
#include <benchmark/benchmark.h>

#include <ctime>

#include "client/base/app/Managers.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/ui/UIHandle.h"
#include "client/shop/CShoppingManager.h"
#include "client/shop/mall/CUI_Shop.h"
#include "engine/draw/Panel.h"
#include "engine/widgets/ScrollView.h"
#include "tests/Folders.h"
#include "tour/program/Playthrough.h"

namespace {

// Both the catalogue and the form are ready once this is constructed, so a benchmark times only
// what it does itself. The base is private, and the benchmarks reach just Open, Frame and
// TimedFrame.
class LargeMall : Playthrough {
public:
    LargeMall() : Playthrough(BuildPath("world")) {
        Log::SetLevel(Log::Level::Error);
        if (!Play(ProjectPath("tour/ways/demo.txt"))) throw std::runtime_error("no way into the game");
        constexpr int kRows = 1000;
        PacketWriter menu = PacketWriter().Write<uint16_t>(kRows);
        // The row number moves on only when the item exists, so gaps among the item numbers don't
        // shorten the menu and it holds exactly the count written ahead of it.
        for (uint16_t item = 1, row = 1; row <= kRows; ++item) {
            if (!DataMgrs::ItemData->Exists(item)) continue;
            menu.Write<uint16_t>(item).Write<uint8_t>(1).Write<uint16_t>(row);
            // The remainders vary the rows: row 6 gets 80, 6 and 2, row 7 gets 100, 0 and 3.
            menu.Write<uint8_t>(row % 3 ? 100 : 80, row % 7, row % 5 + 1).Write<uint16_t>(row);
            ++row;
        }
        PacketReader in(menu);
        // The packet goes straight to the catalogue instead of through the sample server, and it
        // must be there before the form opens.
        Manager<CShoppingManager>()->Catalogue.RevPointMenus(in);
        Open();
        for (int i = 0; i < 300; ++i) Frame();  // the template comes
    }
    static void Open() {
        // Set before Appear, so that each opening begins on the same page, whichever one was shown
        // last.
        Form<CUI_Shop>()->ExchangeToShop = CUI_Shop::Things;
        Form<CUI_Shop>()->Appear();
    }
    void Frame() {
        Step();
        for (Panel* panel : Panel::InOrder()) panel->Build();
    }
    // Notes the longest, in the time of this thread.
    template <class Cause>
    void TimedFrame(benchmark::State& state, Cause cause) {
        // This thread's processor time leaves out waiting and the work of other threads. The cause
        // and the frame that follows it are measured as one, so work that the cause only puts off
        // until the frame still counts.
        const double before = Milliseconds();
        cause();
        Frame();
        // A counter begins at 0 when it is first asked for, so the first frame sets it and later
        // ones can only raise it.
        double& longest = state.counters["longest_ms"].value;
        longest = std::max(longest, Milliseconds() - before);
    }

private:
    static double Milliseconds() {
        timespec now;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
        return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) / 1e6;
    }
};

void MallOpens(benchmark::State& state) {
    LargeMall game;
    for (auto _ : state) {
        state.PauseTiming();
        // Closing gets an untimed frame of its own. The form's object isn't destroyed here, as it
        // is in ContestFormOpens, so this times showing the mall again.
        Form<CUI_Shop>()->Disappear();
        game.Frame();
        state.ResumeTiming();
        game.TimedFrame(state, LargeMall::Open);
    }
}
BENCHMARK(MallOpens)->Iterations(50)->Unit(benchmark::kMillisecond);

void MallChangesPages(benchmark::State& state) {
    LargeMall game;
    int turn = 0;
    // The remainder plus one runs from 1 to ItemExchange and then starts again, so each pass asks
    // for another page than the one before.
    for (auto _ : state)
        game.TimedFrame(state, [&] { Form<CUI_Shop>()->SetShowMenu(turn++ % CUI_Shop::ItemExchange + 1); });
}
BENCHMARK(MallChangesPages)->Iterations(180)->Unit(benchmark::kMillisecond);

// 600 units a second.
void MallScrolls(benchmark::State& state) {
    LargeMall game;
    const auto list = Form<CUI_Shop>()->FShowObj()->Find("List")->Get<ScrollView>();
    // Ten units in each frame are 600 a second at 60 frames a second; the 1,200 passes ask for
    // 12,000 units in total.
    for (auto _ : state) game.TimedFrame(state, [&] { list->Scroll({0, 10}); });
}
BENCHMARK(MallScrolls)->Iterations(1200)->Unit(benchmark::kMillisecond);

}  // namespace
