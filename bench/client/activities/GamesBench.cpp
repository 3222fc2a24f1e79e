// A frame of the whole client and its server, up to the quads that are drawn, while a game's toy moves.
#include <benchmark/benchmark.h>

#include "client/activities/games/CUI_CatchDollsForm.h"
#include "client/base/net/IncomingMessages.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/ui/CUI_WarningMsgForm.h"
#include "client/base/ui/UIHandle.h"
#include "engine/draw/Panel.h"
#include "sample/server/shop/ShopPoints.h"
#include "tests/Folders.h"
#include "tour/program/Playthrough.h"

using namespace gGameSysConst;

namespace {

template <class... Bytes>
void Receive(Bytes... bytes) {
    RevMessage(PacketWriter().Write<uint8_t>(bytes...));
}

void Grab() {
    const auto press = [](const char* name) {
        Form<CUI_CatchDollsForm>()->FShowObj()->Find(name)->Get<Button>()->onClick();
    };
    press("Btn_Play");
    Form<CUI_WarningMsgForm>()->DoClickConfirm();
    press("Btn_Down");
}

// `play` starts a play, which lasts for at least `frames`; only those are timed.
void GameMoves(benchmark::State& state, uint8_t kind, int frames, void (*play)()) {
    Playthrough game(BuildPath("world"));
    Log::SetLevel(Log::Level::Error);
    if (!game.Play(ProjectPath("tour/ways/demo.txt"))) throw std::runtime_error("no way into the game");
    const auto run = [&](int count) {
        for (; count > 0; --count) {
            game.Step();
            for (Panel* panel : Panel::InOrder()) panel->Build();
        }
    };
    GivePoints(game.Me(), 1000);
    game.Me().Ask(75, 4, PacketWriter().Write<uint8_t>(kind));
    for (int frame = 0; auto _ : state) {
        if (frame++ % frames == 0) {
            state.PauseTiming();
            run(300);  // the template comes, or the last play ends
            play();
            state.ResumeTiming();
        }
        run(1);
    }
}

#define GAME(name, ...) \
    BENCHMARK_CAPTURE(GameMoves, name, __VA_ARGS__)->Iterations(1200)->Unit(benchmark::kMillisecond)
GAME(reels, Sport_Slotmach, 240, [] { Receive(71, Sport_Slotmach, 1, 1, 16, 16, 16, 1); });
GAME(rolls, Sport_PrizeRollThird, 300, [] { Receive(71, Sport_PrizeRollThird, 3, 1, 1, 1, 1, 1); });
GAME(claw, Sport_CatchDoll, 240, Grab);
GAME(lamp, Sport_TurnGame, 200, [] { Receive(71, Sport_TurnGame, 3, 7, 1); });

}  // namespace
