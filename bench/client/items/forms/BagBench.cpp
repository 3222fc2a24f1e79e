// The bag form with 50 different items of the sample world,
// in the whole client: frames up to the quads that are drawn.
#include <benchmark/benchmark.h>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/ui/UIHandle.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/forms/CUI_ItemForm.h"
#include "engine/draw/Panel.h"
#include "tests/Folders.h"
#include "tour/program/Playthrough.h"

namespace {

class FullBag : Playthrough {
public:
    FullBag() : Playthrough(BuildPath("world")) {
        Log::SetLevel(Log::Level::Error);
        if (!Play(ProjectPath("tour/ways/demo.txt"))) throw std::runtime_error("no way into the game");
        const CItemDataManager& items = *DataMgrs::ItemData;
        std::set<int> icons;
        CThingManage::ThingAt(1)->Refill(33001, 1, {});
        for (int id = 1, slot = 2; slot <= 50 && id <= 65535; ++id)
            if (items.Exists(id) && CTRE_ItemGrid::GetItemSize(id) == TPoint::One &&
                icons.insert(items.GetItemSmallPic(id)).second)
                CThingManage::ThingAt(slot++)->Refill(id, 1, {});
        Form<CUI_ItemForm>()->Appear();
        for (int i = 0; i < 300; ++i) Frame();  // the template and the icons come
    }
    void Frame() {
        Step();
        for (Panel* panel : Panel::InOrder()) panel->Build();
    }
};

// With 1, it is copied from its template, as the first time in each scene.
void BagOpens(benchmark::State& state) {
    FullBag game;
    const auto form = Form<CUI_ItemForm>();
    for (auto _ : state) {
        state.PauseTiming();
        form->Disappear();
        if (state.range(0)) Destroy(form->FShowObj());
        game.Frame();
        state.ResumeTiming();
        form->TriggerAppear();
        game.Frame();
    }
}
BENCHMARK(BagOpens)->Arg(0)->Arg(1)->Iterations(100)->Unit(benchmark::kMillisecond);

// With 1, the quantity of an item changes in each frame.
void BagFrame(benchmark::State& state) {
    FullBag game;
    const auto thing = CThingManage::ThingAt(1);
    for (auto _ : state) {
        if (state.range(0)) thing->SetQuant(thing->Quant() % 50 + 1);
        game.Frame();
    }
}
BENCHMARK(BagFrame)->Arg(0)->Arg(1)->Iterations(3000)->Unit(benchmark::kMicrosecond);

}  // namespace
