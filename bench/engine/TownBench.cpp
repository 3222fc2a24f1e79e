// A crowded town: 150 walking figures of 10 layers, each on a panel of its own and in its own colours, 600
// pictures of ground and scenery, and an interface of 150 pictures and 150 texts.
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <chrono>

#include "engine/app/Window.h"
#include "engine/core/World.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Frame.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Stage.h"
#include "engine/text/Label.h"
#include "engine/widgets/SpriteAnimation.h"

namespace {

constexpr int kFigures = 150, kLayers = 10, kPoses = 8, kWidth = 48, kHeight = 64;

// Walks to and fro; who stands further down is in front.
class Walker final : public Component {
public:
    // The step keeps its sign between the edges and turns only beyond 380: from 381 a figure goes
    // to 379.5 and on to the left until it has passed -380. Walking leaves y alone, so the depth
    // set here is the same in each frame; a figure at y -100 has depth 100 and covers one at y 50
    // with depth -50.
    void OnFrame() override {
        Vec3 place = Object().Position();
        if (std::abs(place.x) > 380) m_step = place.x > 0 ? -1.5f : 1.5f;
        place.x += m_step;
        Object().SetPosition(place);
        Get<Panel>()->SetDepth(RoundEven(-place.y));
    }

private:
    float m_step = 1.5f;
};

// Makes an atlas of equal cells, filled row by row. The texture is 1024 high, which gives room for
// 16 rows of 64; both atlases of the town use 10.
Ref<Atlas> MakeAtlas(const char* name, const char* shader, int columns, int count) {
    const auto sheet = std::make_shared<Atlas::Sheet>();
    sheet->texture = Texture::Create(columns * kWidth, 1024);
    // A quarter of a cell's area, 24 by 32 = 768 pixels, which is the size of the block written
    // into the middle of each cell.
    const std::vector<Texture::Pixel> body(kWidth * kHeight / 4, {200, 160, 120, 255});
    for (int i = 0; i < count; ++i) {
        // With 8 columns picture 11 lies in row 1, column 3. Its cell starts at 144, 64, its block
        // at 156, 80, and its name is 1-3.
        sheet->texture->Write(i % columns * kWidth + kWidth / 4, i / columns * kHeight + kHeight / 4,
                              kWidth / 2, kHeight / 2, body);
        sheet->pictures.push_back({.name = std::to_string(i / columns) + "-" + std::to_string(i % columns),
                                   .x = i % columns * kWidth,
                                   .y = i / columns * kHeight,
                                   .width = kWidth,
                                   .height = kHeight});
    }
    sheet->BuildIndex();
    const auto atlas = SceneObject::Create(name)->Add<Atlas>();
    atlas->SetSheet(sheet);
    atlas->SetMaterial(std::make_shared<Material>(shader));
    return atlas;
}

// Two stages share one world: the map with ground and figures, and the forms over it. The
// constructor fills both, and Step then changes a little of everything, so that a frame can't rest
// on the one before.
class Town {
public:
    Town() {
        SceneObject::Create("Camera")->Add<Camera>();
        // Far below the depths that the figures take from their place, which stay between -200 and
        // 200.
        const auto ground = MakePanel(m_map, -10000);
        for (int i = 0; i < 600; ++i)
            AddPicture(ground, m_scenery, i % 50, {float(i % 30) * 30 - 435, float(i / 30) * 24 - 230});
        for (int i = 0; i < kFigures; ++i) AddFigure(i);
        for (int i = 0; i < 10; ++i) AddBox(i);
    }

    // What happens in a frame before it is drawn.
    void Step() {
        // Only one text changes in each frame. This needs the boxes to be there, since AddBox sets
        // m_clock.
        m_clock->SetText(std::to_string(++m_count));
        // Shifts the ground and the figures together by one unit a frame and springs back to 0
        // after 99. The forms hang on another stage and stay where they are.
        m_map->SetPosition({float(m_count % 100), 0});
        m_world.Step();
    }

private:
    static Ref<SceneObject> MakeStage(const char* name, int order) {
        const auto object = SceneObject::Create(name);
        object->Add<Stage>()->SetOrder(order);
        return object;
    }
    static Ref<SceneObject> MakePanel(Ref<SceneObject> parent, int depth) {
        const auto object = SceneObject::Create("Panel", parent);
        object->Add<Panel>()->SetDepth(depth);
        return object;
    }
    // The number is a place in the atlas's list of pictures, which must reach that far; the sprite
    // itself is given the name found there.
    static Ref<SceneObject> AddPicture(Ref<SceneObject> parent, Ref<Atlas> atlas, int number, Vec2 place) {
        const auto object = SceneObject::Create("Picture", parent);
        object->SetPosition(place);
        const auto sprite = object->Add<Sprite>();
        sprite->SetAtlas(atlas);
        sprite->SetPicture(atlas->Pictures()[size_t(number)].name);
        sprite->MakeNatural();
        return object;
    }

    void AddFigure(int number) {
        // Each figure gets a material of its own, so its colour doesn't touch the others: figure
        // 75 has a red value of 0.5 for the hair.
        const auto own = m_people->CopyWithOwnMaterial();
        own->GetMaterial()->SetFloat("_HairColorR", float(number) / kFigures);
        const auto figure = MakePanel(m_map, 0);
        // The remainders scatter the figures in a way that is the same in each run, and within the
        // edges at which Walker turns: figure 21 starts at -363, 113.
        figure->SetPosition({float(number * 37 % 760 - 380), float(number * 53 % 400 - 200)});
        figure->Add<Walker>();
        for (int layer = 0; layer < kLayers; ++layer) {
            // The People atlas has one row for each layer and one column for each pose, so layer 3
            // starts with picture 24, named 3-0.
            const auto animation =
                AddPicture(figure, own, layer * kPoses, {0, float(layer)})->Add<SpriteAnimation>();
            animation->SetFramesPerSecond(8);
            // Picks the poses of this layer by name. The dash ends the number, so that layer 1
            // wouldn't take in the pictures of a layer 10.
            animation->SetPrefix(std::to_string(layer) + "-");
        }
    }

    void AddBox(int number) {
        const auto box = MakePanel(m_forms, number);
        for (int i = 0; i < 15; ++i) {
            // Three columns and five rows in each box, with boxes 0 to 4 below and 5 to 9 above:
            // entry 4 of box 7 lies at 0, 150.
            const Vec2 place{float(i % 3) * 60 + float(number % 5) * 160 - 380,
                             float(i / 3) * 20 + (number < 5 ? -210 : 130)};
            AddPicture(box, m_scenery, i, place);
            const auto text = SceneObject::Create("Text", box);
            text->SetPosition(place);
            // Overwritten by each label in turn, so in the end it is the last text of the last
            // box, and that is the one Step counts in.
            m_clock = text->Add<Label>();
            m_clock->SetOverflow(Overflow::Resize);
            m_clock->SetEffect(TextEffect::Outline);
            m_clock->SetText("冒險者 " + std::to_string(i));
        }
    }

    // Has to stay the first member: the atlases and stages below are created by their initialisers
    // and need a world.
    World m_world;
    Ref<Atlas> m_people = MakeAtlas("People", "Custom/Figure", kPoses, kLayers* kPoses);
    Ref<Atlas> m_scenery = MakeAtlas("Scenery", "Unlit/Transparent Colored", 10, 100);
    Ref<SceneObject> m_map = SceneObject::Create("Map", MakeStage("World", 0)),
                     m_forms = MakeStage("Forms", 1);
    Ref<Label> m_clock;
    int m_count = 0;
};

// Logic, layout and the list of what is to be drawn; without drawing it.
void CrowdedTown(benchmark::State& state) {
    // The window is made before the renderer and the town and, as locals go in reverse order,
    // outlives them both.
    Window window("Town", 1280, 720, false);
    Renderer renderer;
    Town town;
    town.Step();
    renderer.Draw();  // the pictures are uploaded once
    Frame frame;
    for (auto _ : state) {
        town.Step();
        frame.Build();
    }
    // Four corners make a quad. Both counters describe the last frame built.
    state.counters["quads"] = double(frame.corners.size()) / 4;
    state.counters["calls"] = double(frame.calls.size());
}
BENCHMARK(CrowdedTown)->Unit(benchmark::kMillisecond);

// The whole frame, and for comparison the same quads drawn once more from the buffer in which they lie.
void CrowdedTownDrawn(benchmark::State& state) {
    using Clock = std::chrono::steady_clock;
    Window window("Town", 1280, 720, false);
    Renderer renderer;
    Town town;
    // In seconds, and larger than any real time, so the first pass replaces them. The least value
    // also leaves out the first pass, in which the pictures are uploaded.
    double whole = 1e9, buffer = 1e9;  // the best of all: others are at work on the machine
    for (auto _ : state) {
        const auto start = Clock::now();
        town.Step();
        renderer.Draw();
        // Waits until the drawing is really done; without it the clock would stop when the
        // commands have merely been handed over.
        glFinish();
        const auto drawn = Clock::now();
        renderer.Repeat();
        glFinish();
        const auto seconds = [](Clock::duration time) { return std::chrono::duration<double>(time).count(); };
        // Only the whole frame is reported as the time of the pass; the repeated drawing goes into
        // the counters alone.
        state.SetIterationTime(seconds(drawn - start));
        whole = std::min(whole, seconds(drawn - start));
        buffer = std::min(buffer, seconds(Clock::now() - drawn));
    }
    state.counters["whole_ms"] = whole * 1000;
    // With 6 ms for the whole frame and 2 ms for the buffer this is 3: what logic, layout and
    // lists add to bare drawing.
    state.counters["times_the_buffer"] = whole / buffer;
}
BENCHMARK(CrowdedTownDrawn)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(30);

}  // namespace
