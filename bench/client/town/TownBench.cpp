// A town in which all 100 slots for structures and all 100 for roads are filled.
#include <benchmark/benchmark.h>

#include <chrono>

#include "client/town/CTownMapManager.h"
#include "engine/app/Target.h"
#include "engine/input/Input.h"
#include "sample/server/town/OwnTown.h"
#include "tests/Folders.h"
#include "tour/program/Playthrough.h"

namespace {

using Clock = std::chrono::steady_clock;
double Since(Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); }

// The constructor leaves the player standing in the full town, so the first Travel of a benchmark
// has to lead out of it.
class Mayor : public Playthrough {
public:
    Mayor() : Playthrough(BuildPath("world")) {
        if (!Play(ProjectPath("tour/ways/rich.txt"))) throw std::runtime_error("the game can't be entered");
        OwnTown town(Me());
        town.Found(OwnTown::Plan::Full);
        // A town with free slots would give times that are too good, so it is checked before
        // anything is measured.
        if (town.kept.slots.size() != OwnTown::kLastRoad) throw std::runtime_error("the town isn't full");
        Travel(true);
    }

    // From the request until the last building is there; no frame counts for less than a screen gives it.
    double Travel(bool toTown) {
        // The same request leads in and out. The argument only tells which state to wait for, so
        // it has to be the opposite of the present one; otherwise the loop ends at once and 0 is
        // returned.
        Manager<CTownManager>()->Send_EnterTown();
        double seconds = 0;
        // Without a town there is no instance, which counts as not being there.
        const auto isThere = [] {
            return CTownMapManager::Instance() && CTownMapManager::Instance()->Object().Child("Building_200");
        };
        for (int frames = 0; isThere() != toTown; ++frames) {
            // Ends a journey that would otherwise be awaited forever.
            if (frames == 600) throw std::runtime_error("the scene doesn't come");
            const auto start = Clock::now();
            Step();
            // A frame that is done early counts as a whole World::kFrame, a slower one with the
            // time it really took.
            seconds += std::max(Since(start), World::kFrame);
        }
        // These steps let the scene settle before the next request; they aren't in the returned
        // time.
        for (int i = 0; i < 30; ++i) Step();
        return seconds;
    }
};

void TownAppears(benchmark::State& state) {
    Mayor mayor;
    for (auto _ : state) {
        // The way out is needed to come in again, but its time is dropped: only what
        // SetIterationTime is given counts.
        mayor.Travel(false);
        state.SetIterationTime(mayor.Travel(true));
    }
}
BENCHMARK(TownAppears)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(20);

// The client's logic of a frame; with 1 a building is dragged to another cell in each.
void TownFrame(benchmark::State& state) {
    Mayor mayor;
    const auto view = CTownMapManager::Instance();
    Vec2 handle;
    if (state.range(0)) {
        view->OnClickBuildingPic(50);
        for (int i = 0; i < 30; ++i) mayor.Step();
        // The place of the press is kept in handle, since the moves below are reckoned from it.
        Input::FeedPointer(0, Input::Phase::Began, handle = Target::PlaceToPress("Ring/Sprite_Move"));
    }
    int frame = 0, moves = 0;
    for (auto _ : state) {
        // Read before the pointer moves, so that the comparison after the client's step shows
        // whether the building followed in this very frame.
        const TPoint before = view->LiftedCell();
        if (state.range(0))
            Input::FeedPointer(0, Input::Phase::Moved, handle + Vec2{++frame % 2 ? -60.0f : 60.0f, 0});
        // The server steps before the clock starts, so its work isn't counted as the client's.
        mayor.server.Step(World::kFrame);
        const auto start = Clock::now();
        mayor.client.Step();
        state.SetIterationTime(Since(start));
        moves += view->LiftedCell() != before;
    }
    // Guards against timing a building that stands still. The frame count only grows while
    // dragging: after 1,200 passes at least 600 must have changed the cell.
    if (state.range(0) && moves < frame / 2) state.SkipWithError("the building doesn't follow the finger");
}
BENCHMARK(TownFrame)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1200)->Arg(0)->Arg(1);

}  // namespace
