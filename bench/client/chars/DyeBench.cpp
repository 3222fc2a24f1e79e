// The whole client with the dye form open, while a colour changes in every frame. Counts all up to drawing.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "client/base/app/QZ.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/looks/CUI_PlayerChangeColor.h"
#include "engine/core/World.h"
#include "engine/draw/Frame.h"
#include "engine/widgets/Bars.h"
#include "sample/server/items/Things.h"
#include "tests/Folders.h"
#include "tour/program/Playthrough.h"

namespace {

// Opens the dye form as a player would, by using the item, and then times frames in which its
// slider is moved. The steps depend on one another: the item must have arrived before UseItem, and
// the form must be shown before its slider can be fetched.
constexpr uint16_t kHairDye = 34031;

void DyeDragged(benchmark::State& state) {
    Playthrough world(BuildPath("world"));
    const auto settle = [&] {
        for (int frame = 0; frame < 600; ++frame) world.Step();
    };
    if (!world.Play(ProjectPath("tour/ways/demo.txt")))
        return state.SkipWithError("the town can't be entered");
    Give(world.Me(), kHairDye, 1, Giving::Silent);
    settle();
    const auto form = Form<CUI_PlayerChangeColor>();
    form->UseItem(QZ::InGamePlayer()->FindItem(kHairDye, 0));
    settle();
    if (!form->FShowObj()) return state.SkipWithError("the form doesn't show");

    const auto bar = form->FShowObj()->GetBelow<Slider>();
    struct Frame frame;
    int step = 0;
    const auto drag = [&] {
        // Goes through 1/6, 2/6 and so on up to 1, then 0, so the value differs from that of the
        // frame before.
        bar->SetValue(static_cast<float>(++step % 7) / 6);
        world.client.Step();
        frame.Build();
    };
    // What is allocated once, in the first drags, should lie before the measurement of memory.
    for (int i = 0; i < 60; ++i) drag();
    // Turned into a double before subtracting, as the heap may also have shrunk and the fields are
    // unsigned.
    const auto before = static_cast<double>(mallinfo2().uordblks);
    for (auto _ : state) drag();
    state.counters["kb_that_stay"] = (static_cast<double>(mallinfo2().uordblks) - before) / 1024;
}
BENCHMARK(DyeDragged)->Unit(benchmark::kMillisecond)->Iterations(600);

}  // namespace
