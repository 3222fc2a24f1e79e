// The server freezes under the player's hands; then it wakes, or stops and comes back later. Whoever logs in
// again finds the game as after a fresh start of the program.
#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/ui/CLoadingAnimManager.h"
#include "client/chars/Cplayer.h"
#include "client/events/CEventManage.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/items/CThing.h"
#include "engine/core/World.h"
#include "tour/wild/Round.h"

namespace {

constexpr double kLongestWayBack = 900;  // seconds

bool IsPlaying() {
    return QZ::IsInGame() && Manager<CConnect>()->IsConnecting() && !Manager<GameRoot>()->InLoginScene();
}

bool IsArmed() { return Manager<CAutoPlayManager>()->m_bIsRelogin; }

void PlayAutomatically(Round& round) {
    round.Do("server give 35700");
    const auto play = Manager<CAutoPlayManager>();
    play->Load();
    play->settings.Flag(E_AutoFlags::Relogin) = true;
    play->DoStartWork();
    round.Steps(4);
}

// As a player does who wants to go on; automatic play gets no hand.
void ComeBack(Round& round) {
    constexpr const char* kWays[] = {"Form_WarningMsg/Btn_Confirm", "Form_maintain/Btn_Sliced",
                                     "Btn_PLAYimmediately", "Select_L/Btn_Login"};
    const double end = World::Time() + kLongestWayBack;
    while (!IsPlaying()) {
        if (World::Time() > end) throw std::runtime_error("there is no way back");
        round.Steps(30);
        if (!IsArmed()) round.TapFirst(kWays);
    }
    round.Steps(90);
}

void ExpectFreeThings() {
    const Cplayer& me = *QZ::InGamePlayer();
    for (int slot = 1; slot < std::ssize(me.Thing); ++slot)
        if (me.Thing[slot]->ID() && me.Thing[slot]->SelectedKind() && !CAutoPlayManager::Works())
            throw std::runtime_error(fmt::format("something still holds the item in slot {}", slot));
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
        const bool isAutomatic = dice.Percent(25) && !QZ::IsFighting();
        if (isAutomatic) PlayAutomatically(round);
        const bool isTold = dice.Percent(30);
        if (isTold) round.Do(dice.Pick(kNotices));
        round.Steps(dice.Roll(0, 20));

        round.ForgetErrors();
        round.serversRun = false;
        for (int i = 0; i < options.count && IsPlaying(); ++i) round.MoveAnyhow();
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
        ComeBack(round);

        auto shown = Round::ShownForms();
        if (Manager<CEventManage>()->DoingEvent()) shown.erase("se_TalkMsgFormPlus");  // as the server told
        ExpectFreeThings();
        if (Manager<CLoadingAnimManager>()->IsShowing())
            throw std::runtime_error("the loading picture stays");
        round.ExpectOrder();
        round.client.Restart();
        round.Steps(60);
        ComeBack(round);
        const auto usual = Round::ShownForms();
        for (const std::string& form : shown)
            if (!usual.contains(form)) throw std::runtime_error(form + " still shows");
    });
}
