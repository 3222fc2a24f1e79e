// Large screens, and many copies of small ones.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "engine/core/World.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Frame.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Stage.h"
#include "engine/draw/TextureWidget.h"
#include "engine/input/Collider.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"

namespace {

// A thousand cells with a picture and a text each make the 2,000 widgets.
struct Screen2000 {
    Screen2000() {
        SceneObject::Create("Camera")->Add<Camera>();
        const auto stage = SceneObject::Create("Stage");
        stage->Add<Stage>();
        const auto panel = SceneObject::Create("Panel", stage);
        panel->Add<Panel>();
        for (int i = 0; i < 1000; ++i) {
            const auto cell = SceneObject::Create("Cell", panel);
            // Forty columns and 25 rows around the middle: cell 41 is in column 1 and row 1, at
            // -370, -183.
            cell->SetPosition({float(i % 40) * 20 - 390, float(i / 40) * 17 - 200});
            cell->Add<TextureWidget>()->SetSize(18, 15);
            SceneObject::Create("Text", cell)->Add<Label>()->SetText(std::to_string(i));
        }
    }
    void Step() {
        world.Step();
        frame.Build();
    }
    // Declared first, so the world exists before the frame and before the constructor creates its
    // objects, and it goes after the frame.
    World world;
    Frame frame;
};

// Building and destroying the screen are both left out of the time. The old screen goes before the
// next pass makes another, so two worlds don't exist side by side.
void FirstFrameOf2000Widgets(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        auto screen = std::make_unique<Screen2000>();
        state.ResumeTiming();
        screen->Step();
        state.PauseTiming();
        screen.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(FirstFrameOf2000Widgets)->Unit(benchmark::kMicrosecond);

void FurtherFrameOf2000Widgets(benchmark::State& state) {
    Screen2000 screen;
    // The costly first step is taken here, so the loop sees only frames in which nothing has
    // changed.
    screen.Step();
    for (auto _ : state) screen.Step();
}
BENCHMARK(FurtherFrameOf2000Widgets)->Unit(benchmark::kMicrosecond);

// A list row of 25 components, 300 times.
void Copy300Trees(benchmark::State& state) {
    World world;
    const auto row = SceneObject::CreateTemplate("Row");
    row->Add<Sprite>();
    row->Add<Collider>();
    row->Add<Button>();
    // Eleven parts with a sprite and a label each are 22 components, and with the three of the row
    // itself 25.
    for (int i = 0; i < 11; ++i) {
        const auto part = SceneObject::Create("Part", row);
        part->Add<Sprite>()->SetPicture("Sign_Star");
        SceneObject::Create("Text", part)->Add<Label>()->SetText("冒險者");
    }
    for (auto _ : state) {
        const auto list = SceneObject::Create("List");
        for (int i = 0; i < 300; ++i) row->Copy(list);
        state.PauseTiming();
        // The copies are cleared away in every pass, or later passes would run in an ever fuller
        // world. The time is stopped for that, so only the making of the list and its 300 copies
        // counts.
        Destroy(list);
        world.Step();
        state.ResumeTiming();
    }
}
BENCHMARK(Copy300Trees)->Unit(benchmark::kMillisecond);

// Copies of an atlas with colours of their own; the counter tells the memory that 100 of them take.
void Recolour100Atlases(benchmark::State& state) {
    World world;
    const auto sheet = std::make_shared<Atlas::Sheet>();
    sheet->texture = Texture::Create(1024, 1024);
    for (int i = 0; i < 500; ++i) sheet->pictures.push_back({.name = std::to_string(i)});
    // Built once the sheet has its 500 pictures, and before the atlas gets the sheet.
    sheet->BuildIndex();
    const auto atlas = SceneObject::Create("Atlas")->Add<Atlas>();
    atlas->SetSheet(sheet);
    size_t bytes = 0;
    for (auto _ : state) {
        // Heap bytes in use before the first copy; the difference is taken while the copies are
        // still alive.
        const size_t before = mallinfo2().uordblks;
        std::vector<Ref<Atlas>> copies;
        for (int i = 0; i < 100; ++i) {
            copies.push_back(atlas->CopyWithOwnMaterial());
            // The material belongs to this copy alone, so the shader and colours set here leave
            // the atlas it came from as it was.
            Material& material = *copies.back()->GetMaterial();
            material.SetShader("Custom/Figure");
            // Four regions with three channels make 12 values for each copy, under names such as
            // _SkinColorR.
            for (const char* region : {"_SkinColor", "_HairColor", "_ClothesColor", "_EyeColor"})
                for (const char channel : {'R', 'G', 'B'})
                    material.SetFloat(std::string(region) + channel, 0.2f);
        }
        state.PauseTiming();
        // Must come before the copies are destroyed. Each pass overwrites it, so the counter shows
        // the last one, with the vector's own storage included.
        bytes = mallinfo2().uordblks - before;
        for (const auto& copy : copies) Destroy(&copy->Object());
        world.Step();
        state.ResumeTiming();
    }
    state.counters["KB"] = double(bytes) / 1024;
}
BENCHMARK(Recolour100Atlases)->Unit(benchmark::kMicrosecond);

}  // namespace
