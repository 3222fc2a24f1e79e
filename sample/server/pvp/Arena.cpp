// The arena: two players who wait meet each other, and one alone meets the double of a resident.
#include "sample/server/pvp/Arena.h"

#include "sample/server/Fields.h"
#include "sample/server/GameServer.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/growth/Growth.h"
#include "sample/server/items/Things.h"
#include "sample/server/shop/ShopPoints.h"
#include "sample/server/social/Guilds.h"
#include "sample/server/social/SocialChat.h"
#include "sample/server/social/SocialTeams.h"

namespace {

// Pairs waiting players for fights and keeps what they earn. Join starts a repeating timer whose
// handle alone marks a player as queued; Match runs on it until a fight begins, and AfterFight
// then books energy, wins and a chest in his ArenaRecord. A second timer, started by Enter, calls
// PassMinute, which refills energy, clears opened chests and lets EndDay turn the day's wins into
// places and rewards. SetEnergy and SetChest change the record and tell the client in one step.
constexpr uint8_t kArena = 183, kChests = 11, kEnergy = 12, kToday = 13;
constexpr int kMostEnergy = 10, kPriceOfEnergy = 20, kPriceOfClearing = 5, kEnergyOfDrink = 3;
constexpr uint16_t kDrink = 34456, kMedal = 55164;
constexpr int kBeaten = 1709009;
constexpr double kSearching = 4;  // seconds
// Indexed by kind - 1, so kinds run from 1 to 3, the range that AfterFight rolls.
constexpr struct {
    uint16_t item;
    uint8_t count;
} kContents[] = {{33001, 3}, {33003, 3}, {kDrink, 2}};  // by the kind of chest

using Chest = ArenaRecord::Chest;
struct Queued {
    ServerClock::Timer search = 0;
};

ArenaRecord& RecordOf(Visitor& one) { return one.character->State<ArenaRecord>(); }
PacketWriter IdOf(Visitor& one) { return PacketWriter().Write<int32_t>(one.Id()); }
PacketWriter TotalOf(Visitor& one) { return IdOf(one).Write<int32_t>(RecordOf(one).wins); }
bool IsQueued(Visitor& one) { return one.State<Queued>().search != 0; }

// The result points into the record, so a caller can change the chest in place; it is null when no
// chest is in that state.
Chest* FirstChest(Visitor& one, Chest::State state) {
    auto& chests = RecordOf(one).chests;
    const auto found = std::ranges::find(chests, state, &Chest::state);
    return found != chests.end() ? &*found : nullptr;
}

void SendWins(Visitor& one) {
    one.Send(kArena, 5,
             TotalOf(one).Write<uint16_t>(RecordOf(one).winsToday).Write<int32_t>(ArenaPlaceOf(one)));
}

// Callers needn't check the range: AfterFight may pass 0 - 1, which is stored and sent as 0, and
// anything above 10 becomes 10.
void SetEnergy(Visitor& one, int energy) {
    one.Send(kArena, kEnergy, ByteFields(1, RecordOf(one).energy = std::clamp(energy, 0, kMostEnergy)));
}

void SendTimes(Visitor& one) {
    const ArenaRecord& record = RecordOf(one);
    one.Send(kArena, kEnergy, ByteFields(3, record.minutesToEnergy));
    one.Send(kArena, kChests,
             FirstChest(one, Chest::Opened) ? ByteFields(9, 1).Write<uint16_t>(record.minutesToClearing)
                                            : ByteFields(9, 2));
}

// The chest must be an element of this visitor's own array, since its slot is the distance from
// the first one plus 1: the third gives 3.
void SetChest(Visitor& one, Chest& place, Chest chest) {
    place = chest;
    const auto slot = &place - RecordOf(one).chests.data() + 1;
    one.Send(kArena, kChests, ByteFields(4, slot).Write<uint16_t>(chest.kind).Write<uint8_t>(chest.state));
    SendTimes(one);
}

// --- The queue and the fight

void Quit(Visitor& one) {
    // The handle becomes 0 as the timer is cancelled, so IsQueued is false from here on and a
    // later Join can start a new search.
    one.server.clock.Cancel(std::exchange(one.State<Queued>().search, 0));
    one.server.SendToAll(kArena, 2, IdOf(one));
}

void AfterFight(Visitor& one, const FightOutcome& outcome) {
    ArenaRecord& record = RecordOf(one);
    // Read before the fight is paid for: with 1 left a win still earns a chest, with 0 it counts
    // as a win but brings none.
    const bool hadEnergy = record.energy > 0;
    SetEnergy(one, record.energy - 1);
    if (outcome.result == FightOutcome::Lost) ShowText(one, kBeaten);
    if (outcome.result != FightOutcome::Won) return;
    ++record.wins;
    ++record.winsToday;
    AddGuildWin(one);
    one.server.SendToAll(kArena, 18, TotalOf(one));
    SendWins(one);
    SendTodaysGroup(one);
    if (!hadEnergy) return;
    if (Chest* place = FirstChest(one, Chest::None))
        SetChest(one, *place, {Chest::Ready, static_cast<uint16_t>(one.server.Chance("arena").Roll(1, 3))});
    else
        one.Send(kArena, kChests, ByteFields(8));
}

void Match(Visitor& one) {
    if (!CanFight(one) || Hooks::IsLeftInPeace(one)) return;
    const auto distance = [&](const Visitor* other) {
        return std::abs(other->character->level - one.character->level);
    };
    Visitor *rival = nullptr, *resident = nullptr;
    // A waiting player goes before any resident, whatever his level, and the last one found is
    // taken. Among residents the nearest level wins, and the first of equals: at level 30, one of
    // 33 is preferred to one of 25.
    for (Visitor* other : one.server.Players()) {
        if (other != &one && IsQueued(*other) && CanFight(*other) && !Hooks::IsLeftInPeace(*other))
            rival = other;
        if (other->IsResident() && (!resident || distance(other) < distance(resident))) resident = other;
    }
    FightPlan plan{.ground = FightGround::Arena,
                   .mayJoin = false,
                   .rewards = false,
                   .harms = false,
                   .mostRounds = 30,
                   .done = AfterFight};
    plan.style = rival ? E_WarType::War_SerWorldPK : E_WarType::War_SerPKFakePlayer;
    plan.field = rival ? E_FWSType::FWS_SerWorldPK : E_FWSType::FWS_SerPKFakePlayer;
    if (rival)
        plan.opponents = {rival->Id()};
    else if (resident)
        plan.enemies = {Fighter::Of(*resident)};
    // If the fight doesn't start, both stay in the queue and the search goes on. Quit also stops
    // the rival's own timer, which would otherwise go on looking for a fight.
    if (!StartFight(one, std::move(plan))) return;
    Quit(one);
    if (rival) Quit(*rival);
}

void Join(Visitor& one, PacketReader&) {
    // A second timer would overwrite the handle of the first, and Quit could no longer cancel that
    // one.
    if (!IsQueued(one)) one.State<Queued>().search = one.Every(kSearching, Match);
    one.SendToScene(kArena, 1, IdOf(one));
}

// --- Chests, energy and the reward of the day

void TapChest(Visitor& one, PacketReader& in) {
    const auto slot = in.Read<uint8_t>();
    one.Send(kArena, kChests, ByteFields(3).Write<int32_t>(one.Id()));
    if (slot < 1 || slot > RecordOf(one).chests.size()) return;
    Chest& chest = RecordOf(one).chests[slot - 1];
    if (chest.state == Chest::Opened)
        return TakePoints(one, kPriceOfClearing) ? SetChest(one, chest, {})
                                                 : one.Send(kArena, kChests, ByteFields(7));
    if (chest.state != Chest::Ready) return;
    const auto [item, count] = kContents[chest.kind - 1];
    // Give comes before the change of state, so with a full bag the chest stays Ready and can be
    // tapped again.
    if (!Give(one, item, count)) return one.Send(kArena, kToday, ByteFields(4, 0));  // "the bag is full"
    one.Send(kArena, kChests, ByteFields(2, slot, chest.state = Chest::Opened));
    one.Send(kArena, kChests, ByteFields(6, slot, 1).Write<uint16_t>(item).Write<uint8_t>(count));
    SendTimes(one);
}

void BuyEnergy(Visitor& one, PacketReader&) {
    constexpr int kTooFewPoints = 1100002;
    // The price is the same however much is missing. At full energy TakePoints isn't reached, but
    // the packet below goes out in any case.
    if (RecordOf(one).energy < kMostEnergy)
        TakePoints(one, kPriceOfEnergy) ? SetEnergy(one, kMostEnergy) : ShowText(one, kTooFewPoints);
    one.Send(kArena, kEnergy, ByteFields(4));
}

bool Drink(Visitor& one, uint8_t place, uint8_t) {
    if (one.character->ItemAt(place) != kDrink) return false;
    constexpr int kNotNeeded = 80601;
    // With 8 of 10 the gain is min(3, 2) = 2, and the whole drink is used up. At 10 it is 0: the
    // drink stays in the bag, yet the result is true, as the item was a drink.
    const int gain = std::min(kEnergyOfDrink, kMostEnergy - RecordOf(one).energy);
    if (gain == 0) return ShowText(one, kNotNeeded), true;
    TakeAt(one, place);
    SetEnergy(one, RecordOf(one).energy + gain);
    one.Send(kArena, kEnergy, ByteFields(2, gain));
    return true;
}

void OfferReward(Visitor& one) {
    one.Send(kArena, kToday,
             ByteFields(3).Write<int32_t>(one.Id()).Write<uint8_t>(RecordOf(one).rewardedPlace));
}

// For all at once, since the wins of each count for the places of the others.
void EndDay(GameServer& server) {
    // The minute timer of each player calls this, so those already moved to today are dropped
    // first, and further calls on the same day do nothing for them.
    const int today = static_cast<int>(server.clock.Date());
    auto players = server.Players();
    std::erase_if(players, [&](Visitor* one) { return one->IsResident() || RecordOf(*one).day == today; });
    // All places are read from the old wins before any count goes to 0; in a single pass, later
    // players would be ranked against counts already cleared.
    for (Visitor* one : players) {
        if (RecordOf(*one).winsToday > 0)
            RecordOf(*one).rewardedPlace = static_cast<uint8_t>(PlaceInGroupOf(*one));
    }
    for (Visitor* one : players) {
        RecordOf(*one).winsToday = 0;
        RecordOf(*one).day = today;
    }
    for (Visitor* one : players) {
        SendWins(*one);
        // While a reward waits, the group isn't sent from here; TakeReward does it once the medals
        // are taken.
        if (RecordOf(*one).rewardedPlace == 0) SendTodaysGroup(*one);
        OfferReward(*one);
    }
}

void TakeReward(Visitor& one, PacketReader&) {
    uint8_t& place = RecordOf(one).rewardedPlace;
    // Place 1 brings 10 medals and place 10 brings 1. A failed Give leaves the place as it was, so
    // he can ask again.
    if (place != 0 && Give(one, kMedal, 11 - place)) place = 0;
    one.Send(kArena, kToday, ByteFields(4, place == 0 ? 1 : 0));
    if (place == 0) SendTodaysGroup(one);
}

// Only minutes in the game count.
void PassMinute(Visitor& one) {
    ArenaRecord& record = RecordOf(one);
    EndDay(one.server);
    // At full energy the countdown isn't touched, so it goes on later from the minutes it had
    // left. A fresh ArenaRecord supplies the starting value, which keeps that number in one place.
    if (record.energy < kMostEnergy && --record.minutesToEnergy == 0) {
        record.minutesToEnergy = ArenaRecord().minutesToEnergy;
        SetEnergy(one, record.energy + 1);
    }
    // Just the first opened chest counts down, and the next has to wait for it: three opened
    // together take 3 * 360 = 1080 minutes.
    Chest* opened = FirstChest(one, Chest::Opened);
    if (opened && --record.minutesToClearing == 0) {
        record.minutesToClearing = ArenaRecord().minutesToClearing;
        SetChest(one, *opened, {});
    }
    if (opened || record.energy < kMostEnergy) SendTimes(one);
}

void SendStanding(Visitor& one) {
    const ArenaRecord& record = RecordOf(one);
    PacketWriter out =
        ByteFields(record.offlineFights).Write<int32_t>(record.wins).Write<uint16_t>(record.winsToday);
    // State comes before kind here, the other way round than in SetChest. The ids of those in the
    // queue follow without a count.
    for (const Chest& chest : record.chests) out.Write<uint8_t>(chest.state).Write<uint16_t>(chest.kind);
    for (Visitor* other : one.server.Players())
        if (IsQueued(*other)) out.Write<int32_t>(other->Id());
    one.Send(kArena, 3, out);
}

void Enter(Visitor& one) {
    if (one.IsResident()) return;
    ArenaRecord& record = RecordOf(one);
    // 0 marks a record that has no day yet; left so, the next EndDay would take it for one from an
    // earlier day.
    if (record.day == 0) record.day = static_cast<int>(one.server.clock.Date());
    SendStanding(one);
    SetEnergy(one, record.energy);
    SendTimes(one);
    SendTodaysGroup(one);
    OfferReward(one);
    for (Visitor* other : one.server.Players())
        if (RecordOf(*other).wins > 0) one.Send(kArena, 18, TotalOf(*other));
    if (record.wins > 0) one.server.SendToAll(kArena, 18, TotalOf(one));
    one.Every(60, PassMinute);
}

const Answers kAnswers{{183, 1, Join},
                       {183, 2, [](Visitor& one, PacketReader&) { Quit(one); }},
                       {183, 9, [](Visitor& one, PacketReader&) { SendWins(one); }},
                       {183, 11, TapChest},
                       {183, 12, BuyEnergy},
                       {183, 13, TakeReward},
                       {183, 17, [](Visitor& one, PacketReader& in) {
                            RecordOf(one).offlineFights = in.Read<bool>() ? 1 : 2;
                            one.Send(kArena, 17, ByteFields(RecordOf(one).offlineFights));
                        }}};
const On kEnter{Hooks::EnterGame, Enter, /*order=*/10};
const On kLeave{Hooks::LeaveGame, [](Visitor& one) {
                    if (IsQueued(one)) Quit(one);
                }};
// Each fights alone there, and a team goes into any fight together.
const On kTeam{Hooks::TeamChanged, [](Visitor& one) {
                   if (IsQueued(one) && IsInTeam(one)) Quit(one);
               }};
const On kDrinks{Hooks::UseItem, Drink};
const On kLevel{Hooks::NewLevel, [](Visitor& one) {
                    if (!one.IsResident()) SendTodaysGroup(one);  // which shows it
                }};
// Replaces the whole record, so what isn't named goes back to its default: the third chest is
// empty, and day is 0 until Enter finds it so.
const On kRich{Hooks::PrepareRich, [](Visitor& one) {
                   RecordOf(one) = {.chests = {{{Chest::Opened, 1}, {Chest::Ready, 3}}},
                                    .wins = 87,
                                    .winsToday = 5,
                                    .energy = 6,
                                    .offlineFights = 1};
               }};
const Commands kCommands{
    {"arena-energy", [](Visitor& one, CommandWords& words) { SetEnergy(one, words.Number()); }}};

}  // namespace
