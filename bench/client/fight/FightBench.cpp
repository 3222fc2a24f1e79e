// The whole client in fights on a full field, with the sample's figures, motions and lights. Times are those
// of the client's thread.
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <chrono>
#include <ctime>

#include "client/base/app/Managers.h"
#include "client/fight/CFightManager.h"
#include "client/fight/CFightUnit.h"
#include "client/fight/show/CFightRoleAction.h"
#include "engine/core/Errand.h"
#include "engine/core/World.h"
#include "engine/draw/Frame.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"
#include "tests/Folders.h"
#include "tour/program/Playthrough.h"
#include "tour/program/StagedFight.h"

namespace {

// Stages fights between sixteen figures in the whole client and measures how long a field takes to
// appear, what frames cost while skills play, and how memory stands after many fights. Arena
// enters the town, opens and closes the fights and steps the frames; the benchmarks choose the
// skills. A fight has to be closed before the next one opens, and each benchmark that measures
// time first plays one whole fight untimed.
constexpr uint16_t kMeteors = 13009, kBlizzard = 13008, kPoison = 13014, kShield = 13012, kRain = 13011,
                   kCrystals = 16007;

// Processor time of the calling thread: neither waiting nor the work of other threads counts.
double ThreadSeconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) / 1e9;
}

class Arena : public Playthrough {
public:
    // Pass true where a Renderer is going to draw, as FightOpens does.
    explicit Arena(bool draws) : Playthrough(BuildPath("world"), draws ? "unused" : "") {
        if (!Play(ProjectPath("tour/ways/rich.txt"))) throw std::runtime_error("the town can't be entered");
    }

    // Four columns of four rows: the plain actor in column 4, a pet in column 3, and numbered
    // figures in columns 2 and 1, which for row 1 are 12001 and 12002. The ground goes round 50,
    // 51 and 52.
    StagedFight Open(int ground = 0) {
        constexpr int kPets[] = {14156, 14081, 14162, 14301};
        std::vector<StagedFight::Actor> actors;
        for (uint8_t row = 1; row <= 4; ++row)
            actors.insert(
                actors.end(),
                {{{4, row}}, {{3, row}, kPets[row - 1]}, {{2, row}, 12000 + row}, {{1, row}, 12001 + row}});
        return StagedFight(Me(), static_cast<uint8_t>(50 + ground % 3), actors);
    }

    // All sixteen with their bodies, on their ground.
    static bool FieldStands() {
        for (uint8_t col = 1; col <= 4; ++col)
            for (uint8_t row = 1; row <= 4; ++row)
                if (const auto unit = CFightUnit::At({col, row});
                    !unit || !unit->FightRoleAct()->RoleSprite()->PictureData())
                    return false;
        // The figures alone aren't enough; the ground's object must be there as well.
        return static_cast<bool>(World::Find("Layer1"));
    }

    // Seconds for all of a frame up to drawing.
    double TimeFrame() {
        // The server's turn and the wait for errands come before the clock is read, so neither is
        // part of the result.
        server.Step(World::kFrame);
        Errand::AwaitAll();
        const double start = ThreadSeconds();
        client.Step();
        m_frame.Build();
        return ThreadSeconds() - start;
    }
    void Frames(int count) {
        while (count-- > 0) TimeFrame();
    }

    // Gives the client 60 frames to leave the fight, and throws if it is still open, so that a
    // later fight can't start on top of it.
    void Close(StagedFight& fight) {
        fight.End();
        Frames(60);
        if (Manager<CFightManager>()->IsOpen()) throw std::runtime_error("the fight doesn't end");
    }

    // Takes 270 frames: 10 to open, 100 for each of the two skills and 60 to close.
    void WholeFight(int ground) {
        StagedFight fight = Open(ground);
        Frames(10);
        fight.NewRound();
        for (const uint16_t skill : {kMeteors, kBlizzard}) {
            fight.Perform(skill, {4, 2}, {2, 2}, -100);
            Frames(100);
        }
        Close(fight);
    }

private:
    struct Frame m_frame;
};

// From the list of fighters to a drawn field,
// by the clock on the wall: pictures are decoded on other threads.
void FightOpens(benchmark::State& state) {
    Arena arena(true);
    // Same ground as the timed fights, so that what is loaded only once is mostly out of the way.
    arena.WholeFight(0);
    Renderer renderer;
    for (auto _ : state) {
        StagedFight fight = arena.Open();
        const auto start = std::chrono::steady_clock::now();
        int frames = 0;
        // Gives up after 600 frames, and the counter then reads 600.
        for (; !Arena::FieldStands() && frames < 600; ++frames) arena.Step();
        renderer.Draw();
        // Waits until the drawing commands are carried out; without it, the time would end when
        // they are merely handed over.
        glFinish();
        state.SetIterationTime(
            std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        state.counters["frames"] = frames;
        arena.Close(fight);
    }
}
BENCHMARK(FightOpens)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(10);

// Both sides are under states, and one skill on a whole side follows the other.
void FightOnAFullField(benchmark::State& state) {
    Arena arena(false);
    arena.WholeFight(0);
    StagedFight fight = arena.Open();
    arena.Frames(10);
    // In each row, columns 3 and 4 shield themselves, and then column 3 poisons column 1 and
    // column 4 poisons column 2.
    for (uint8_t row = 1; row <= 4; ++row) {
        for (uint8_t col = 3; col <= 4; ++col) fight.Perform(kShield, {col, row}, {col, row}, 0);
        for (uint8_t col = 1; col <= 2; ++col)
            fight.Perform(kPoison, {uint8_t(col + 2), row}, {col, row}, -1);
    }
    arena.Frames(120);
    std::vector<double> times;
    for (auto _ : state) {
        // The number of frames timed so far serves as the clock: a skill starts every 100 frames
        // and the four repeat after 400, so 2000 frames hold five rounds of them.
        switch (times.size() % 400) {
            case 0:
                fight.Perform(kMeteors, {4, 2}, {2, 2}, -20);
                break;
            case 100:
                fight.Perform(kCrystals, {1, 4}, {3, 2}, -20);
                break;
            case 200:
                fight.Perform(kBlizzard, {4, 1}, {2, 2}, -20);
                break;
            case 300:
                fight.Perform(kRain, {4, 3}, {3, 2}, 20);
                break;
        }
        // Storing the time also moves the switch above on by one frame.
        state.SetIterationTime(times.emplace_back(arena.TimeFrame()));
    }
    std::ranges::sort(times);
    // With 2000 times in order this is entry 1980, which leaves 19 after it.
    state.counters["99_percent_ms"] = times[times.size() * 99 / 100] * 1000;
    state.counters["longest_ms"] = times.back() * 1000;
    // Guards the result: frames with figures missing would be cheaper and say little about a full
    // field.
    if (!Arena::FieldStands()) state.SkipWithError("not all of them are to be seen");
}
BENCHMARK(FightOnAFullField)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(2000);

// With the servers in the process; run it alone.
void FightsLeaveNothing(benchmark::State& state) {
    for (auto _ : state) {
        Arena arena(false);
        for (int fights = 1; fights <= 200; ++fights) {
            arena.WholeFight(fights);
            // The first reading waits for ten fights, so that all three grounds have been used.
            // The second comes 190 fights later, and the difference between them is the growth.
            if (fights == 10 || fights == 200)
                state.counters[fmt::format("mb_after_{}", fights)] = App::UsedMemoryMB();
        }
    }
}
BENCHMARK(FightsLeaveNothing)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
