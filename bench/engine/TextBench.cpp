/*
 * Times text from the string to the built panel, without a window: short labels that change, long
 * ones that stay, a wrapped paragraph and a chat list that is already full. Each run has a Page
 * with a world, a stage and one panel, on which Make puts outlined labels. The loops then set
 * texts, ask for a size or build the panel.
 */
#include <benchmark/benchmark.h>

#include "engine/core/World.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Stage.h"
#include "engine/text/Label.h"
#include "engine/text/TextList.h"

namespace {

const std::string kLine =
    "[FFFF00]小明[-]：今天的[u][url=市集]市集[/url][/u]有新鮮的蘋果，一個只要 25 金幣！";

struct Page {
    Page() {
        stage->Add<Stage>();
        panel = SceneObject::Create("Panel", stage)->Add<Panel>();
    }
    Ref<Label> Make(std::string text) {
        const auto label = SceneObject::Create("Label", &panel->Object())->Add<Label>();
        label->SetOverflow(Overflow::Resize);
        label->SetEffect(TextEffect::Outline);
        label->SetText(std::move(text));
        return label;
    }
    // The order matters: members are made from top to bottom, and the stage is created in a world
    // that must already exist. The panel follows in the constructor.
    World world;
    Ref<SceneObject> stage = SceneObject::Create("Stage");
    Ref<Panel> panel;
};

// 150 names and numbers over a crowd, all of them new in each frame.
void ChangingTexts(benchmark::State& state) {
    Page page;
    std::vector<Ref<Label>> labels;
    for (int i = 0; i < 150; ++i) labels.push_back(page.Make(""));
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        for (const auto& label : labels) {
            // The number differs from that of the frame before, even where 999 is followed by 0,
            // so no label is given the text it already has. Within one frame they share the same
            // text.
            label->SetText("冒險者 " + std::to_string(frame % 1000));
            // Asking for the width makes the layout of the new text part of the time.
            benchmark::DoNotOptimize(label->Width());
        }
        page.panel->Build();
    }
}
BENCHMARK(ChangingTexts)->Unit(benchmark::kMicrosecond);

void UnchangedTexts(benchmark::State& state) {
    Page page;
    // The texts are set once, so the loop shows what a panel costs when none of its labels change.
    for (int i = 0; i < 150; ++i) page.Make(kLine);
    for (auto _ : state) page.panel->Build();
}
BENCHMARK(UnchangedTexts)->Unit(benchmark::kMicrosecond);

void WrappedParagraph(benchmark::State& state) {
    Page page;
    const auto label = page.Make("");
    label->SetMaxWidth(400);
    std::string text;
    // The 20 lines are joined without a line break, so the breaks come from the width of 400
    // alone.
    for (int i = 0; i < 20; ++i) text += kLine;
    bool odd = false;
    for (auto _ : state) {
        odd = !odd;
        // Two texts take turns, because setting the same one again might leave nothing to lay out.
        label->SetText(odd ? text : text + "。");
        benchmark::DoNotOptimize(label->Height());
    }
}
BENCHMARK(WrappedParagraph)->Unit(benchmark::kMicrosecond);

// A line arrives in a chat that already has so many.
void TextListLine(benchmark::State& state) {
    Page page;
    const auto label = page.Make("");
    // Replaces the Resize that Make has set: a chat window keeps its 300 by 200 however many lines
    // arrive.
    label->SetOverflow(Overflow::Clamp);
    label->SetSize(300, 200);
    const auto list = label->Object().Add<TextList>();
    // The limit equals the number of lines filled in below, so the list is full before the first
    // timed line.
    list->SetKeep(static_cast<int>(state.range(0)));
    for (int i = 0; i < state.range(0); ++i) list->Add(kLine);
    int number = 0;
    for (auto _ : state) {
        // The running number makes each line differ from those before it.
        list->Add(std::to_string(++number) + kLine);
        page.panel->Build();
    }
}
BENCHMARK(TextListLine)->Arg(100)->Arg(10000)->Unit(benchmark::kMicrosecond);

}  // namespace
