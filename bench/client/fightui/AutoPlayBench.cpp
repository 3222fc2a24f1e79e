// Automatic play in the whole client, with the sample's content.
#include <benchmark/benchmark.h>

#include <chrono>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/chars/Cplayer.h"
#include "client/fight/CFightUnit.h"
#include "client/fightui/CFightUI.h"
#include "client/fightui/autoplay/AutoFight.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "tests/Folders.h"
#include "tour/program/Playthrough.h"
#include "tour/program/StagedFight.h"

namespace {

// The worst case: every rule looks over the field and comes to nothing, before the attack is sent.
void AutoPlayDecides(benchmark::State& state) {
    // The whole client is brought into the game once, before the loop. A way that can't be played
    // ends the run here, since there would be no figure to fight with.
    Playthrough world(BuildPath("world"));
    if (!world.Play(ProjectPath("tour/ways/rich.txt")))
        return state.SkipWithError("the town can't be entered");
    std::vector<StagedFight::Actor> actors;
    // Each pass adds one row of four, so sixteen actors stand on the field. The ids move up with
    // the row: row 1 gets 12001 and 12002 in its last two places, row 4 gets 12004 and 12005.
    for (uint8_t row = 1; row <= 4; ++row)
        actors.insert(actors.end(),
                      {{{4, row}}, {{3, row}, 14156}, {{2, row}, 12000 + row}, {{1, row}, 12001 + row}});
    StagedFight fight(world.Me(), 50, actors);
    // Every rule below that names a skill or an item gets one of these two.
    const rAutoPlaySkillInfo unknown{E_IDKind::SKill, 16007}, missing{E_IDKind::Item, 33402, E_ToWho::Player};
    Manager<CAutoPlayManager>()->SetAdvSettingInfo(E_AdvSettingKind::Player, {true,
                                                                              {unknown, unknown},
                                                                              true,
                                                                              {missing, missing, missing},
                                                                              true,
                                                                              E_SideType::My,
                                                                              65535,
                                                                              missing,
                                                                              E_SideType::My,
                                                                              65535,
                                                                              missing,
                                                                              true,
                                                                              E_CompareKind::MoreThan,
                                                                              0,
                                                                              unknown,
                                                                              true,
                                                                              missing});
    // The loop may take as long as it likes around the decision, because only what is handed to
    // SetIterationTime counts.
    for (auto _ : state) {
        // Each pass has its own round and five frames for it to reach the screen. The check below
        // then makes sure that the player may really choose an attack.
        fight.NewRound();
        for (int frame = 0; frame < 5; ++frame) world.Step();
        // Done in each pass, so that the last decision starts from the same count as the first.
        QZ::InGamePlayer()->ClearAutoProcCount();
        const auto screen = CFightUI::Instance();
        // SkipWithError only marks the run as failed. The return is what leaves the loop.
        if (!screen || !screen->IsSettingPlayerAtk())
            return state.SkipWithError("it isn't the player's turn");
        const auto start = std::chrono::steady_clock::now();
        // Nothing but the decision stands between the two clock readings; the frames and the new
        // round stay outside.
        const bool acted = AutoSetToFight(*screen);
        state.SetIterationTime(
            std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        // A decision that ends without a command would be a shorter way than the one to be
        // measured, so it fails the run.
        if (!acted) return state.SkipWithError("no command was sent");
    }
}
// Without manual time, the five frames of each pass, 2500 in 500 passes, would be counted too.
BENCHMARK(AutoPlayDecides)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(500);

}  // namespace
