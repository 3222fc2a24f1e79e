// Automatic play, left alone:
//
//   hands-off FIGHTS [CUTS DEATHS]   waits for so many fights; on the way the line is cut, and giants come
//   performs SKILL                   a condition: the player's fighter is in the middle of it
#include <fmt/format.h>

#include <cmath>

#include "client/base/app/Managers.h"
#include "client/fight/CFightManager.h"
#include "client/fight/CFightUnit.h"
#include "client/fight/COneFighterInfo.h"
#include "engine/app/App.h"
#include "engine/app/Driver.h"
#include "engine/core/World.h"
#include "sample/server/Commands.h"
#include "sample/server/fight/Fights.h"
#include "tour/program/Heap.h"
#include "tour/program/Playthrough.h"

namespace {

// In seconds. The first is less than a round's count-down, so that a turn in which nobody chooses shows.
constexpr double kLongestCountDown = 2, kLongestFight = 240, kLongestPeace = 20, kLongestWayBack = 100;
constexpr int kLap = 100;  // fights
constexpr double kMostGrowth = 1.05;

int g_ended = 0, g_lost = 0;
const On kCount{Hooks::AfterFight, [](Visitor& one, const FightOutcome& outcome) {
                    if (one.IsResident() || outcome.result == FightOutcome::Fled) return;
                    ++g_ended;
                    g_lost += outcome.result == FightOutcome::Lost;
                }};

void Command(std::string word) {
    CommandWords words({&word, 1});
    Commands::Run(Playthrough::Current().Me(), words);
}

template <class Test>
void Await(Driver& driver, double seconds, const char* what, Test holds) {
    for (const double end = World::Time() + seconds; !holds(); driver.Frame()) {
        const float left = Manager<CFightManager>()->CountDownTime();
        const bool hesitates = left > 0 && left < CFightManager::C_CountDownConst - kLongestCountDown;
        if (World::Time() > end || hesitates)
            throw std::runtime_error(
                fmt::format("a standstill after {} fights: {}", g_ended, hesitates ? "no command" : what));
    }
}

void HandsOff(Driver& driver, const Driver::Words& words) {
    const auto number = [&](size_t i) { return i < words.size() ? std::stoi(words[i]) : 0; };
    const int fights = number(0), cuts = number(1), deaths = number(2);
    const auto fighting = [] { return Manager<CFightManager>()->IsOpen(); };
    const double start = World::Time();
    // Pictures come, and go with the scene; a leak is what raises the lowest point of a lap.
    double low = HUGE_VAL;
    std::vector<double> lows;
    int cutsDone = 0, deathsDone = 0;
    for (g_ended = g_lost = 0; g_ended < fights;) {
        const int before = g_ended;
        if (deathsDone < deaths && before >= fights * deathsDone / deaths)
            Command("giants-next"), ++deathsDone;
        // By turns on the map and in the middle of a fight.
        const bool cutsNow = cutsDone < cuts && before >= fights * (cutsDone + 1) / (cuts + 1);
        if (!cutsNow || cutsDone % 2) Await(driver, kLongestPeace, "no fight", fighting);
        if (cutsNow) {
            Command("cut"), ++cutsDone;
            Await(driver, kLongestPeace, "the fight stays", [&] { return !fighting(); });
            Await(driver, kLongestWayBack, "no way back", fighting);
        }
        Await(driver, kLongestFight, "no end", [&] { return g_ended > before && !fighting(); });
        low = std::min(low, HeapMB());
        if (g_ended % kLap) continue;
        lows.push_back(std::exchange(low, HUGE_VAL));
        fmt::print(
            "{} fights, {} lost, {} cuts, {:.0f} minutes of play, heap at least {:.1f} MB, process {} MB\n",
            g_ended, g_lost, cutsDone, (World::Time() - start) / 60, lows.back(), App::UsedMemoryMB());
        std::fflush(stdout);
    }
    if (!lows.empty() && lows.back() > lows.front() * kMostGrowth)
        throw std::runtime_error("the heap has grown");
}

void Performs(const Driver::Words& words) {
    const auto me = Manager<CFightManager>()->PlayerFighter();
    const auto unit = me ? CFightUnit::At(me->Cell()) : nullptr;
    if (!unit || unit->CurrentSkillID() != std::stoi(words[0]))
        throw std::runtime_error("the player doesn't");
}

const Driver::Conditions kConditions{{"performs", 1, Performs}};
const Driver::Steps kSteps{{"hands-off", 1, 3, HandsOff}};

}  // namespace
