// What 50 vehicles add to the logic of a frame: the same 50 players stroll over the town's square, first on
// foot, then on scooters, in balloons and in saucers.
#include <benchmark/benchmark.h>

#include <ctime>

#include "client/base/app/Managers.h"
#include "client/vehicles/CTrafficAction.h"
#include "client/vehicles/CTrafficManage.h"
#include "engine/core/Errand.h"
#include "sample/server/Residents.h"
#include "sample/server/vehicles/Vehicles.h"
#include "tests/Folders.h"
#include "tour/program/Playthrough.h"

namespace {

constexpr int kRiders = 50, kFrames = 600;
// Dealt out in turn: of 50 riders 17 get the first, 17 the second and 16 the third.
constexpr uint16_t kVehicles[] = {48007, 48001, 48013};

// Hands itself on as what comes after the walk, so a rider who has started keeps strolling until
// the game ends. The goals lie within one rectangle, which keeps the crowd together.
void Stroll(Visitor& one) {
    Dice& dice = one.server.Chance("riders");
    const int x = dice.Roll(640, 1380), y = dice.Roll(860, 1220);
    one.After(WalkResident(one, x, y), Stroll);
}

// Processor time of this thread alone; time spent waiting or in other threads isn't in it.
double ThreadMilliseconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) / 1e6;
}

// Milliseconds for the client's step, on average.
double TimeFrames(Playthrough& game) {
    double spent = 0;
    for (int i = 0; i < kFrames; ++i) {
        game.server.Step(World::kFrame);
        // Errands still under way are finished before the clock starts, so they can't disturb the
        // client's step that is timed.
        Errand::AwaitAll();
        const double start = ThreadMilliseconds();
        game.client.Step();
        spent += ThreadMilliseconds() - start;
    }
    return spent / kFrames;
}

void FiftyVehicles(benchmark::State& state) {
    for (auto _ : state) {
        // Each run has a game of its own, so no vehicles are left over from the run before when
        // the walk on foot is timed.
        Playthrough game(BuildPath("world"), "");
        if (!game.Play(ProjectPath("tour/ways/demo.txt")))
            return state.SkipWithError("the town can't be entered");
        std::vector<Visitor*> riders;
        for (int i = 0; i < kRiders; ++i) {
            // The addresses are kept because the same visitors have to mount later; only then is
            // the difference due to the vehicles.
            riders.push_back(
                &game.server.AddResident(Character::Named(fmt::format("旅人{}", i), 101, 1000, 1000)));
            riders.back()->After(0.5, Stroll);
        }
        // This result is thrown away, as is that of the first round after mounting: loading would
        // otherwise count as the cost of a usual frame.
        TimeFrames(game);  // all that they wear is fetched
        const double onFoot = TimeFrames(game);
        for (int i = 0; i < kRiders; ++i) Drive(*riders[i], kVehicles[i % std::size(kVehicles)]);
        TimeFrames(game);
        const double riding = TimeFrames(game);
        const auto shown = std::ranges::count_if(Manager<CTrafficManage>()->Traffics(), [](const auto& one) {
            return static_cast<bool>(one->FTrafficShow());
        });
        // A vehicle that isn't shown costs less, so the numbers would flatter the client. The run
        // fails instead of reporting them.
        if (shown != kRiders) return state.SkipWithError("not all of them are to be seen");
        state.counters["on_foot_ms"] = onFoot;
        state.counters["riding_ms"] = riding;
        // The counters hold the result; the benchmark's own time also covers entering the game and
        // the rounds that are thrown away.
        state.counters["added_ms"] = riding - onFoot;
    }
}
// One pass is already an average over 600 frames for each way of moving; the five repetitions show
// how far such averages scatter.
BENCHMARK(FiftyVehicles)->Unit(benchmark::kMillisecond)->Iterations(1)->Repetitions(5);

}  // namespace
