// A large house with all 130 pieces of furniture: going in, and dragging one of them.
#include <benchmark/benchmark.h>

#include <chrono>

#include "client/base/app/QZ.h"
#include "client/house/CHouseManager.h"
#include "client/house/TGdUtensil.h"
#include "engine/app/Target.h"
#include "engine/draw/Sprite.h"
#include "engine/input/Input.h"
#include "sample/server/GameServer.h"
#include "sample/server/house/House.h"
#include "tests/Folders.h"
#include "tour/program/Playthrough.h"

namespace {

using Clock = std::chrono::steady_clock;
double Since(Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); }

class Dweller final : public Playthrough {
public:
    Dweller() : Playthrough(BuildPath("world"), "") {
        if (!Play(ProjectPath("tour/ways/demo.txt"))) throw std::runtime_error("the town can't be entered");
        House& house = HouseOf(server, Me().Id());
        house.size = 3;
        constexpr uint16_t kItems[] = {39406, 39046, 39156, 39403, 39405, 39116, 39408};
        // Twenty rows of eight columns offer 160 places, more than the house holds, so this relies
        // on Furnish turning down what is too much. The kind goes by the number of pieces placed
        // so far: the seven items take turns, and the eighth piece is of the first kind again.
        for (int row = 46; row >= 27; --row)
            for (int column = 29; column <= 44; column += 2)
                Furnish(server, house, {kItems[house.pieces.size() % std::size(kItems)], column, row});
        // Not only a poorer house but also an overfull one stops here, as AllShown asks for
        // exactly the pieces 1 to the maximum.
        if (house.pieces.size() != gFurConst::MaxFurPerMng) throw std::runtime_error("the house isn't full");
    }

    // From the server's word until each piece has its picture;
    // no frame counts for less than a screen gives it.
    double Enter() {
        EnterHouse(Me(), Me().Id());
        double seconds = 0;
        // The check comes before the first step, so a house that is still in sight would give 0
        // seconds. Callers therefore leave it and let frames pass before they enter again.
        for (int frames = 0; !AllShown(); ++frames) {
            // Ends the wait if a single picture never comes.
            if (frames == 600) throw std::runtime_error("the house doesn't come");
            const auto start = Clock::now();
            Step();
            seconds += std::max(Since(start), World::kFrame);
        }
        return seconds;
    }
    void Rest() {
        for (int i = 0; i < 60; ++i) Step();
    }

private:
    // Pieces are numbered from 1. Each condition guards the next: no house, no piece with that
    // number or no picture yet all mean that it isn't finished.
    static bool AllShown() {
        const auto house = CHouseManager::Instance();
        for (int i = 1; i <= gFurConst::MaxFurPerMng; ++i)
            if (!house || !house->Utensil(i) || !house->Utensil(i)->uiSprite()->PictureData()) return false;
        return QZ::IsInGame();
    }
};

void HouseAppears(benchmark::State& state) {
    Dweller owner;
    // The first entry isn't timed, so all measured ones are returns to a house seen before.
    owner.Enter();
    for (auto _ : state) {
        LeaveHouse(owner.Me());
        owner.Rest();
        state.SetIterationTime(owner.Enter());
    }
}
BENCHMARK(HouseAppears)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(20);

void HouseDrag(benchmark::State& state) {
    Dweller owner;
    owner.Enter();
    owner.Rest();
    const Vec2 from = Target::Place("120,40");
    // The piece is looked up the same way as a finger finds it, so the drag below really takes
    // hold of it.
    const auto under = Input::ObjectAtPixels(from);
    const auto piece = under ? under->Get<TGdUtensil>() : nullptr;
    if (!piece) return state.SkipWithError("no furniture stands there");
    Input::FeedPointer(0, Input::Phase::Began, from);
    // Here and in the loop only the client steps, not the whole playthrough.
    owner.client.Step();
    int frames = 0, moves = 0;
    for (auto _ : state) {
        const Vec2 before = piece->Place();
        // The finger jumps between 120 pixels right and 120 left of where it began: right in frame
        // 1, left in frame 2. It is never twice in one place, so each frame has a move to work on.
        Input::FeedPointer(0, Input::Phase::Moved, from + Vec2(++frames % 2 ? 120.0f : -120.0f, 0));
        owner.client.Step();
        moves += piece->Place() != before;
    }
    // Two frames without a move are allowed: of 600, at least 598 must have shifted the piece.
    if (moves < frames - 2) state.SkipWithError("the piece doesn't follow the finger");
}
BENCHMARK(HouseDrag)->Unit(benchmark::kMillisecond)->Iterations(600);

}  // namespace
