// Getting about: a change of map, a tap, and the way across a large winding map.
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <chrono>

#include "client/base/app/QZ.h"
#include "client/chars/Cplayer.h"
#include "client/map/CAStarPathSearch.h"
#include "client/map/CMap.h"
#include "engine/app/Target.h"
#include "engine/draw/Renderer.h"
#include "engine/input/Input.h"
#include "tests/Folders.h"
#include "tour/program/Playthrough.h"

namespace {

using Clock = std::chrono::steady_clock;
double Since(Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); }

struct Place {
    uint16_t scene, x, y;
};
// Each place is on another map than the one before it, also from the last back to the first, so
// each journey is a real change.
constexpr Place kRound[] = {{102, 520, 800}, {103, 700, 640}, {104, 400, 700},  {105, 510, 800},
                            {107, 910, 450}, {108, 760, 600}, {101, 1010, 1020}};

class Traveller : public Playthrough {
public:
    explicit Traveller(bool draws) : Playthrough(BuildPath("world"), draws ? "unused" : "") {
        if (!Play(ProjectPath("tour/ways/demo.txt"))) throw std::runtime_error("the town can't be entered");
    }

    // From the server's word until the new ground takes taps;
    // no frame counts for less than a screen gives it.
    double Go(const Place& place) {
        // Not assigned again in the loop: it turns empty by itself when the old map goes. Without
        // it, the loop could end at once, as the old ground takes taps too.
        const auto before = CMap::Current();
        Me().MoveTo(place.scene, place.x, place.y);
        double seconds = 0;
        // Three things in turn: the old map is gone, the client is in the game again, and
        // something lies under a point of the screen that a tap could reach.
        for (int frames = 0; before || !QZ::IsInGame() || !Input::ObjectAtPixels(Target::Place("0,-60"));
             ++frames) {
            if (frames == 600) throw std::runtime_error("the map doesn't come");
            const auto start = Clock::now();
            Step();
            seconds += std::max(Since(start), World::kFrame);
        }
        return seconds;
    }
    void LookAround(Renderer& renderer) {
        for (int i = 0; i < 90; ++i) Step();
        renderer.Draw();
        // Waits until the graphics card is done, so that its work doesn't run on into the next
        // measured change.
        glFinish();
    }
};

void MapChanges(benchmark::State& state) {
    Traveller traveller(true);
    Renderer renderer;
    // One round that isn't timed. It visits every map, so the memory read after it already
    // includes each of them once.
    for (const Place& place : kRound) traveller.Go(place), traveller.LookAround(renderer);
    const int first = App::UsedMemoryMB();
    double longest = 0;
    size_t count = 0;
    for (auto _ : state) {
        const double seconds = traveller.Go(kRound[count++ % std::size(kRound)]);
        state.SetIterationTime(seconds);
        // Kept apart, since a single slow change would vanish in the average.
        longest = std::max(longest, seconds);
        traveller.LookAround(renderer);
    }
    state.counters["longest_ms"] = longest * 1000;
    state.counters["first_round_mb"] = first;
    state.counters["last_round_mb"] = App::UsedMemoryMB();
}
// Fifteen rounds of seven make 105 changes. As the runs end with a whole round, the last memory
// figure is taken on the same map as the first.
BENCHMARK(MapChanges)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(15 * std::size(kRound));

// The frame with a tap behind the well, for which a way has to be found.
void TapWalks(benchmark::State& state) {
    Traveller traveller(false);
    // The residents leave, so that their figures take no time in the measured frame.
    for (Visitor* one : traveller.server.Players())
        if (one->IsResident()) one->LogOut();
    for (auto _ : state) {
        // Back to the same spot before each tap, so that each pass has the same way to find. Two
        // frames let the jump take effect before the place is noted.
        QZ::InGamePlayer()->SetMapXY({1000, 970});
        for (int i = 0; i < 2; ++i) traveller.Step();
        const Vec2 before = QZ::InGamePlayer()->LocalPos(), pixel = Target::Place("0,130");
        Input::FeedPointer(0, Input::Phase::Began, pixel);
        const auto start = Clock::now();
        // Only the client's frame is timed, and the figure must have moved within it: the check
        // below fails if the way comes a frame later.
        traveller.client.Step();
        state.SetIterationTime(Since(start));
        if (QZ::InGamePlayer()->LocalPos() == before)
            return state.SkipWithError("the figure hasn't moved in that frame");
        // The finger is lifted after the measurement, so that the next pass can begin a new tap.
        Input::FeedPointer(0, Input::Phase::Ended, pixel);
    }
}
BENCHMARK(TapWalks)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(200);

// Walls leave lanes of nine blocks, which lead up and down over all of the map.
void AStarWinds(benchmark::State& state) {
    constexpr int kSide = 400;
    const auto grid = std::make_shared<BlockGrid>(kSide, kSide);
    // The 39 walls leave their gap of five blocks at alternate ends: at x = 10 the wall covers 1
    // to 395 and is open at 396 to 400, at x = 20 it covers 6 to 400 and is open at 1 to 5.
    for (int x = 10; x < kSide; x += 10)
        for (int y = 1; y <= kSide - 5; ++y) grid->Set({x, x % 20 ? y : y + 5}, E_Block::Land);
    World world;
    const auto search = SceneObject::Create("Game")->Add<CAStarPathSearch>();
    std::vector<double> longest;
    int found = 0, frames = 0;
    for (auto _ : state) {
        auto start = Clock::now();
        // The call is timed as the first frame, because part of the search may already happen in
        // it.
        search->GetPath(grid, {1, 1}, {kSide, 1}, E_TrafficWay::None,
                        CAStarPathSearch::Found::Do(search.Get(), [&found] { ++found; }));
        longest.push_back(Since(start));
        // Starts at 1 for the call above. Each step carries the search on, and the slowest one is
        // kept for this pass.
        for (frames = 1; search->IsSearching(); ++frames) {
            start = Clock::now();
            world.Step();
            longest.back() = std::max(longest.back(), Since(start));
        }
    }
    // Each pass must have reported a way once; a search that merely ends would otherwise look
    // fast.
    if (found != state.iterations()) return state.SkipWithError("no way was found");
    std::ranges::sort(longest);
    // The median of the slowest frames of all passes, so that one disturbed pass doesn't decide
    // it: with five passes, it is the third in order.
    state.counters["longest_frame_ms"] = longest[longest.size() / 2] * 1000;
    state.counters["frames"] = frames;
}
BENCHMARK(AStarWinds)->Unit(benchmark::kMillisecond);

}  // namespace
