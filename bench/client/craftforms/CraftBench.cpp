// The crafting forms open for the first time in the whole client, up to the quads that are drawn: their
// templates are there, but are yet to be copied, and the cells to be made.
#include <benchmark/benchmark.h>

#include "client/base/ui/UIHandle.h"
#include "client/craftforms/CUI_ComPoundForm.h"
#include "client/craftforms/CUI_ConfuseStoneForm.h"
#include "client/craftforms/CUI_DismantleForm.h"
#include "client/craftforms/CUI_EquipStrong.h"
#include "client/craftforms/CUI_EquipmentInheritFurnaceForm.h"
#include "client/craftforms/CUI_SewingKitForm.h"
#include "client/craftforms/CUI_SmithingForm.h"
#include "client/craftforms/LookBoxes.h"
#include "engine/draw/Panel.h"
#include "tests/Folders.h"
#include "tour/program/Playthrough.h"

namespace {

template <class T>
void CraftFormOpens(benchmark::State& state) {
    Playthrough game(BuildPath("world"));
    Log::SetLevel(Log::Level::Error);
    if (!game.Play(ProjectPath("tour/ways/rich.txt"))) throw std::runtime_error("no way into the game");
    const auto form = Form<T>();
    form->Appear();
    for (int i = 0; i < 300; ++i) game.Step();  // the template comes
    for (auto _ : state) {
        state.PauseTiming();
        const auto shown = form->FShowObj();
        form->Disappear();
        Destroy(shown);
        game.Step();
        state.ResumeTiming();
        form->Appear();
        game.Step();
        for (Panel* panel : Panel::InOrder()) panel->Build();
    }
}

void Briefly(benchmark::internal::Benchmark* run) { run->Iterations(30)->Unit(benchmark::kMillisecond); }
BENCHMARK(CraftFormOpens<CUI_ComPoundForm>)->Apply(Briefly);
BENCHMARK(CraftFormOpens<CUI_ConfuseStoneForm>)->Apply(Briefly);
BENCHMARK(CraftFormOpens<CUI_DismantleForm>)->Apply(Briefly);
BENCHMARK(CraftFormOpens<CUI_EquipStrong>)->Apply(Briefly);
BENCHMARK(CraftFormOpens<CUI_EquipmentInheritFurnaceForm>)->Apply(Briefly);
BENCHMARK(CraftFormOpens<CUI_SewingKitForm>)->Apply(Briefly);
BENCHMARK(CraftFormOpens<CUI_SmithingForm>)->Apply(Briefly);
BENCHMARK(CraftFormOpens<CUI_MagicBox>)->Apply(Briefly);
BENCHMARK(CraftFormOpens<CUI_SeparateBox>)->Apply(Briefly);

}  // namespace
