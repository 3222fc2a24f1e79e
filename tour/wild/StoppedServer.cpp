// The server freezes under the player's hands; then it wakes, or stops and comes back later. Whoever logs in
// again finds the game as after a fresh start of the program.
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "sample/server/items/Things.h"
#include "tour/wild/Round.h"

namespace {

constexpr int kPermit = 35700;  // for automatic play

void PlayAutomatically(Round& round) {
    round.Do(fmt::format("server give {}", kPermit));
    const auto play = Manager<CAutoPlayManager>();
    play->Load();
    play->settings.Flag(E_AutoFlags::Relogin) = true;
    play->DoStartWork();
    round.Steps(4);
}

}  // namespace

bool Wild::Outage(const Options& options) {
    constexpr const char* kRefusals[] = {"full", "busy", "in-game", "later", "silent"};
    constexpr const char* kNotices[] = {"server send 5 25 10 t:維護", "server send 0 255"};
    constexpr int kOutages[] = {3, 120};
    Log::SetLevel(Log::Level::Error);  // the lost lines are no news

    return Round::Each("outage", options, [&](Round& round) {
        Dice& dice = round.dice;
        round.PlayPart();
        const bool isAutomatic = dice.Percent(25) && !QZ::IsFighting() && HasRoomFor(round.Me(), kPermit);
        if (isAutomatic) PlayAutomatically(round);
        const bool isTold = dice.Percent(30);
        if (isTold) round.Do(dice.Pick(kNotices));
        round.Steps(dice.Roll(0, 20));

        round.ForgetErrors();
        round.serversRun = false;
        for (int i = 0; i < options.count && Round::IsPlaying(); ++i) round.MoveAnyhow();
        if (dice.Percent(20)) {
            round.Steps(dice.Roll(1, 1000));
            round.serversRun = true;
            return round.ExpectOrder();
        }
        std::deque<std::string> refusals(dice.Roll(0, 3));
        for (std::string& refusal : refusals) refusal = dice.Pick(kRefusals);
        const int seconds = dice.Pick(kOutages);
        fmt::print("    {} s{}{}; then: {}\n", seconds, isTold ? ", as told" : "",
                   isAutomatic ? ", during automatic play" : "", fmt::join(refusals, ", "));
        round.outage.emplace(round, seconds, refusals);
        round.Steps(30);
        round.ComeBack();
        round.ExpectFreshGame();
    });
}
