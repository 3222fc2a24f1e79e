// The whole client on the town's square with 150 other players in all looks, each with a name and a pet, who
// walk about within sight. Times are those of the client's thread; the server's turns don't count.
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <chrono>
#include <ctime>

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "engine/core/Errand.h"
#include "engine/draw/Frame.h"
#include "engine/draw/Renderer.h"
#include "sample/server/Residents.h"
#include "tests/Folders.h"
#include "tour/program/Playthrough.h"

namespace {

constexpr int kPlayers = 150, kSettlingFrames = 180;
constexpr int kPets[] = {14156, 14081, 14162, 14301};

double ThreadMilliseconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) / 1e6;
}

void Stroll(Visitor& one) {
    Dice& dice = one.server.Chance("crowd");
    const int x = dice.Roll(640, 1380), y = dice.Roll(860, 1220);
    one.After(WalkResident(one, x, y), Stroll);
}

class Square : public Playthrough {
public:
    explicit Square(bool draws) : Playthrough(BuildPath("world"), draws ? "unused" : "") {
        if (!Play(ProjectPath("tour/ways/demo.txt"))) throw std::runtime_error("the town can't be entered");
        for (Visitor* one : server.Players())
            if (one->IsResident()) one->LogOut();
        // As in play, no frame waits for a picture that is being decoded, or opens all that has arrived.
        m_frame.patience = {};
        CDownloadManager::patience = std::chrono::milliseconds(5);
        TimeFrame();
    }

    void LetAllArrive() {
        std::vector<Character> looks;
        for (uint8_t figure = 1; figure <= 4; ++figure)
            for (uint8_t hair = 0; hair < 10; ++hair)
                if (auto look = Character::Begin(figure, hair)) looks.push_back(std::move(*look));
        for (int i = 0; i < kPlayers; ++i) {
            const Character& look = looks[i % looks.size()];
            Character one =
                Character::Named(fmt::format("旅人{}", i), 101, static_cast<uint16_t>(640 + i * 37 % 740),
                                 static_cast<uint16_t>(860 + i * 53 % 360), look.figure, look.hair);
            one.colours1 = 444'333'444 + i % 4 * 100'000 + i % 3 * 1'000;
            Visitor& resident = server.AddResident(std::move(one));
            PacketWriter pet;
            pet.Write<int32_t>(resident.Id(), kPets[i % std::size(kPets)]).Write<uint8_t>(0, 0, 0);
            Me().Send(15, 4, pet.Write<uint16_t>(0, 0));
            resident.After(0.5, Stroll);
        }
    }

    void ServersTurn() {
        server.Step(World::kFrame);
        Errand::AwaitAll();
    }

    // Milliseconds for all of a frame up to drawing.
    double TimeFrame() {
        ServersTurn();
        const double start = ThreadMilliseconds();
        client.Step();
        m_frame.Build();
        return ThreadMilliseconds() - start;
    }

    void Count(benchmark::State& state) const {
        int figures = 0, pets = 0;
        for (const auto& player : Manager<CHumManage>()->PlayersInScene()) {
            figures += player->Role() ? 1 : 0;
            pets += player->m_cGoFightNpc && player->m_cGoFightNpc->CurrentShowObj() ? 1 : 0;
        }
        if (figures != kPlayers || pets != kPlayers) state.SkipWithError("not all of them are to be seen");
    }

private:
    struct Frame m_frame;
};

void CrowdArrives(benchmark::State& state) {
    for (auto _ : state) {
        Square square(false);
        square.LetAllArrive();
        double longest = 0;
        for (int i = 0; i < kSettlingFrames; ++i) longest = std::max(longest, square.TimeFrame());
        state.SetIterationTime(longest / 1000);
        square.Count(state);
    }
}
BENCHMARK(CrowdArrives)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(3);

void CrowdWalks(benchmark::State& state) {
    Square square(false);
    square.LetAllArrive();
    for (int i = 0; i < kSettlingFrames; ++i) square.TimeFrame();
    for (auto _ : state) state.SetIterationTime(square.TimeFrame() / 1000);
    square.Count(state);
}
BENCHMARK(CrowdWalks)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(600);

// The whole frame, and for comparison the same quads drawn once more from the buffer in which they lie.
void CrowdDrawn(benchmark::State& state) {
    using Clock = std::chrono::steady_clock;
    const auto since = [](Clock::time_point start) {
        glFinish();
        return std::chrono::duration<double>(Clock::now() - start).count();
    };
    Square square(true);
    Renderer renderer;
    square.LetAllArrive();
    for (int i = 0; i < kSettlingFrames; ++i) {
        square.Step();
        renderer.Draw();
        glFinish();
    }
    std::vector<double> ratios;
    for (auto _ : state) {
        square.ServersTurn();
        const auto start = Clock::now();
        square.client.Step();
        renderer.Draw();
        const double whole = since(start);
        const auto drawn = Clock::now();
        renderer.Repeat();
        ratios.push_back(whole / since(drawn));
        state.SetIterationTime(whole);
    }
    std::ranges::sort(ratios);
    state.counters["times_the_buffer"] = ratios[ratios.size() / 2];
    state.counters["graphics_mb"] = renderer.Megabytes();  // part of the process where no graphics card draws
    state.counters["process_mb"] = App::UsedMemoryMB();    // with the server; run it alone for this one
    square.Count(state);
}
BENCHMARK(CrowdDrawn)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(120);

}  // namespace
