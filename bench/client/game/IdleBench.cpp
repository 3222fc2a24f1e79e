// How many pictures a second the client draws while nobody does anything, with the sample's world around it.
// That is what empties a battery.
#include <benchmark/benchmark.h>

#include "client/login/CUI_Login.h"
#include "engine/draw/Renderer.h"
#include "sample/server/house/House.h"
#include "tests/Folders.h"
#include "tour/program/Playthrough.h"
#include "tour/program/StagedFight.h"

namespace {

class Idler : public Playthrough {
public:
    // With a null way nothing is played, and the client stays where it starts, which LoginRests
    // needs. A way that fails throws, as a constructor can't return an error.
    explicit Idler(const char* way) : Playthrough(BuildPath("world"), "unused") {
        if (way && !Play(ProjectPath(way))) throw std::runtime_error("the town can't be entered");
    }
    void Frames(int count) {
        while (count-- > 0) Step();
    }
};

// The part that the four benchmarks share: each brings its client into some state, and this counts
// how often that state is drawn.
void Rest(benchmark::State& state, Idler& idler) {
    constexpr int kSeconds = 20, kRate = 60;
    // These 300 frames let things settle, and their pictures aren't counted.
    idler.Frames(5 * kRate);
    Renderer renderer;
    int pictures = 0;
    for (auto _ : state)
        for (int i = 0; i < kSeconds * kRate; ++i) {
            // One pass is 1200 steps with one call of Draw after each. If each call returned 1,
            // the result would be 1200 / 20 = 60.
            idler.Step();
            pictures += renderer.Draw();
        }
    // Divided by the 20 seconds that the frames stand for, not by the time they took. This is
    // right for a single pass only, hence Iterations(1) below; two passes would double the figure.
    state.counters["pictures_a_second"] = static_cast<double>(pictures) / kSeconds;
}

void LoginRests(benchmark::State& state) {
    Idler idler(nullptr);
    // The form may not exist in the first frames, so Instance is looked at before its state.
    while (!CUI_Login::Instance() || CUI_Login::Instance()->CurrUIState() != E_LoginUIState::StartUI)
        idler.Step();
    Rest(state, idler);
}
BENCHMARK(LoginRests)->Iterations(1);

void TownRests(benchmark::State& state) {
    Idler idler("tour/ways/demo.txt");
    Rest(state, idler);
}
BENCHMARK(TownRests)->Iterations(1);

void HouseRests(benchmark::State& state) {
    Idler idler("tour/ways/demo.txt");
    House& house = HouseOf(idler.server, idler.Me().Id());
    // The place follows from the number of pieces already there: in an empty house they stand at
    // 30, 33 and 36.
    for (const uint16_t item : {39406, 39046, 39156})
        Furnish(idler.server, house, {item, 30 + 3 * static_cast<int>(house.pieces.size()), 40});
    EnterHouse(idler.Me(), idler.Me().Id());
    Rest(state, idler);
}
BENCHMARK(HouseRests)->Iterations(1);

void FightRests(benchmark::State& state) {
    Idler idler("tour/ways/rich.txt");
    StagedFight fight(idler.Me(), 50, {{{4, 2}}, {{3, 2}, 14156}, {{2, 2}, 12000}, {{1, 2}, 12001}});
    // The fight gets 60 frames to come up before its round begins.
    idler.Frames(60);
    fight.NewRound();
    Rest(state, idler);
}
BENCHMARK(FightRests)->Iterations(1);

}  // namespace
