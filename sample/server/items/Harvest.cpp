// Fishing, and gathering by the whistle: something comes every few seconds until the player walks on, but not
// while he fights.
#include "sample/server/Fields.h"
#include "sample/server/GameServer.h"
#include "sample/server/chars/Figures.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/items/Things.h"

namespace {

constexpr double kSecondsApart = 6;
constexpr uint16_t kFish = 33231, kWhistle = 34451;
constexpr uint16_t kFinds[] = {33232, 30001, 30002};
constexpr int kFindsOfWhistle = 10;

// A timer of 0 means that nothing runs. Kept with the visitor, unlike the finds left in a whistle,
// which stay with the character.
struct Harvest {
    ServerClock::Timer fishing = 0, gathering = 0;
    uint8_t rodLevel = 0;
};

// A whistle is good for so many finds, however often it has to be blown for them.
struct Whistle {
    int findsLeft = kFindsOfWhistle;
};

// False when it didn't run.
bool Stop(Visitor& one, ServerClock::Timer& timer) {
    // Clearing the timer along with the cancelling keeps the test for 0 true to what runs.
    one.server.clock.Cancel(timer);
    return std::exchange(timer, 0) != 0;
}

void EndFishing(Visitor& one) {
    // The message goes out whether or not a timer ran, as BeginFishing also answers a wrong tool
    // with it.
    Stop(one, one.State<Harvest>().fishing);
    one.SendToScene(23, 122, About(one));
}

void BeginFishing(Visitor& one, PacketReader& in) {
    const auto found = one.character->bag.find(in.Read<uint8_t>());
    const uint16_t rod = found == one.character->bag.end() ? 0 : found->second.item;
    Harvest& harvest = one.State<Harvest>();
    harvest.rodLevel = Items(one).IsFishingTool(rod);
    if (!harvest.rodLevel) return EndFishing(one);
    // Starting again replaces the old timer, so two never bring fish at once.
    Stop(one, harvest.fishing);
    // Remembers the item, not its cell, so the rod may be moved within the bag. Fishing ends when
    // the rod is gone or a fish finds no room; only the latter is explained to the player.
    harvest.fishing = one.Every(kSecondsApart, [rod](Visitor& fisher) {
        if (IsFighting(fisher)) return;
        if (CountOf(fisher, rod) && Give(fisher, kFish)) return;
        if (CountOf(fisher, rod)) SayNoRoom(fisher);
        EndFishing(fisher);
    });
    one.SendToScene(23, 123, About(one).Write<uint8_t>(harvest.rodLevel));
}

// Silent when nothing ran, so callers needn't ask first.
void EndGathering(Visitor& one) {
    if (Stop(one, one.State<Harvest>().gathering)) one.SendToScene(185, 2, About(one));
}

void Find(Visitor& one) {
    constexpr uint8_t kBagFull = 1;
    if (IsFighting(one)) return;
    if (!CountOf(one, kWhistle)) return EndGathering(one);
    const bool kept = Give(one, kFinds[one.server.Chance("gathering").Roll(0, std::ssize(kFinds) - 1)]);
    if (!kept) one.Send(185, 4, PacketWriter().Write<uint8_t>(kBagFull));
    auto& whistle = one.character->State<Whistle>();
    // Only a find that was kept counts. From 10, nine finds leave 1 and go on; the tenth reaches
    // 0, uses up one whistle and sets the count back to 10 for the next. A full bag ends the
    // gathering but leaves the count alone.
    if (kept && --whistle.findsLeft > 0) return;
    if (kept) {
        Take(one, kWhistle);
        whistle = {};
    }
    EndGathering(one);
}

void BeginGathering(Visitor& one, PacketReader& in) {
    const auto found = one.character->bag.find(in.Read<uint8_t>());
    Harvest& harvest = one.State<Harvest>();
    // Blowing again while gathering is ignored and doesn't restart the six seconds.
    if (harvest.gathering || found == one.character->bag.end() || found->second.item != kWhistle) return;
    harvest.gathering = one.Every(kSecondsApart, Find);
    one.SendToScene(185, 1, About(one));
}

void EndBoth(Visitor& one) {
    // Asked here because EndFishing would tell the scene at every step, even of those who don't
    // fish.
    if (one.State<Harvest>().fishing) EndFishing(one);
    EndGathering(one);
}

// Sends the start messages again, to this viewer alone, for a harvest that was already running.
void Introduce(Visitor& viewer, Visitor& one) {
    const Harvest& harvest = one.State<Harvest>();
    if (harvest.fishing) viewer.Send(23, 123, About(one).Write<uint8_t>(harvest.rodLevel));
    if (harvest.gathering) viewer.Send(185, 1, About(one));
}

const Answers kAnswers{{23, 53, BeginFishing},
                       {23, 54, [](Visitor& one, PacketReader&) { EndFishing(one); }},
                       {185, 1, BeginGathering}};
const On kWalk{Hooks::Walk, EndBoth};
const On kLeave{Hooks::LeaveScene, EndBoth, -10};
const On kIntroduce{Hooks::Introduce, Introduce, 10};

}  // namespace
