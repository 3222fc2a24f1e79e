// The trade between two players: each confirms an offer once, both agree, and all changes hands or nothing.
#include "sample/server/items/Trade.h"

#include "client/base/data/CItemDataManager.h"
#include "sample/server/GameServer.h"
#include "sample/server/Switches.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/items/Things.h"

namespace {

constexpr int kTrade = 25;
// The most places that one side may offer.
constexpr size_t kPlaces = 3;

// As one side hears it; where there are two, the other side hears the one before.
enum Outcome : uint8_t {
    kNotNear = 0,
    kBusy = 1,
    kTrading = 2,
    kCancelled = 3,
    kDone = 4,
    kOtherHasNoRoom = 5,
    kNoRoom = 6,
    kOtherLacksGold = 7,
    kLacksGold = 8,
    kOtherHasTooMuchGold = 9,
    kHasTooMuchGold = 10,
    kNotForTrade = 11,
};

// One side of a trade, kept in the visitor's state. A partner of 0 means no trade, and while one
// runs both sides name each other. The things are copies from the moment of the offer, against
// which the bag is compared later.
struct Deal {
    int32_t partner = 0, gold = 0;
    std::map<uint8_t, CarriedThing> things;  // by their places in the bag
    bool confirmed = false, agreed = false;
};

// The partner sees these bytes, and CheckSide compares them again before the swap, so a field
// written here also counts as part of what was shown.
PacketText Record(const CarriedThing& thing) {
    PacketWriter out;
    out.Write<uint16_t>(thing.item).Write<uint8_t>(thing.quantity, thing.damage).Write<int32_t>(thing.used);
    out.Write<uint16_t>(thing.firing)
        .Write<uint8_t>(thing.element, thing.elementValue)
        .Write<uint16_t>(thing.spar);
    out.Write<double>(thing.until).Write<uint8_t>(thing.beatLevel, thing.differ);
    return out.Write<uint16_t>(thing.modeling, thing.madeFrom);
}

void Tell(Visitor& one, Outcome outcome) { one.Send(kTrade, 2, PacketWriter().Write<uint8_t>(outcome)); }

// Null without a trade and also when the partner can no longer be found, so callers need only this
// one test.
Visitor* PartnerOf(Visitor& one) {
    const int32_t id = one.State<Deal>().partner;
    return id ? one.server.Find(id) : nullptr;
}

void End(Visitor& one, std::optional<Outcome> own, Outcome partners) {
    // Found before the own deal is cleared, since the id is in it. Without a partner no message
    // goes out, so ending a trade that doesn't exist is harmless.
    Visitor* partner = PartnerOf(one);
    one.State<Deal>() = {};
    if (!partner) return;
    partner->State<Deal>() = {};
    // The side that cancels by its own choice gets no answer; only the partner hears of it.
    if (own) Tell(one, *own);
    Tell(*partner, partners);
}

void Start(Visitor& one, PacketReader& in) {
    Visitor* other = FindNear(one, in.Read<int32_t>());
    // A second request during a trade is dropped without an answer and leaves the running one as
    // it is.
    if (PartnerOf(one)) return;
    if (!other) return Tell(one, kNotNear);
    if (!other->character->State<Switches>().trade) return Tell(one, kCancelled);
    if (PartnerOf(*other)) return Tell(one, kTrading);
    if (IsFighting(one) || IsFighting(*other) || KeepsStall(one) || KeepsStall(*other) ||
        Hooks::IsLeftInPeace(*other))
        return Tell(one, kBusy);
    // Both deals are set up anew, each with the other's id, so nothing of an earlier offer
    // remains.
    for (const auto& [side, partner] : {std::pair{&one, other}, {other, &one}}) {
        side->State<Deal>() = {.partner = partner->Id()};
        side->Send(kTrade, 1, PacketWriter().Write<int32_t>(partner->Id()));
    }
}

void Offer(Visitor& one, PacketReader& in) {
    Deal& deal = one.State<Deal>();
    Visitor* partner = PartnerOf(one);
    // An offer counts once: after it is confirmed, further ones are ignored, so the partner can't
    // be shown one thing and given another.
    if (!partner || deal.confirmed) return;
    deal.gold = in.Read<int32_t>();
    if (deal.gold < 0 || deal.gold > one.character->gold) return End(one, kLacksGold, kOtherLacksGold);
    const size_t count = in.Read<uint8_t>();
    PacketWriter out = PacketWriter().Write<int32_t>(count, deal.gold);
    // Each round adds one thing or ends the trade, so the loop can't run on. A count above 3 ends
    // it at the first thing, as does an empty place, a thing that may not change hands or a place
    // named twice.
    while (deal.things.size() < count) {
        const auto found = one.character->bag.find(in.Read<uint8_t>());
        if (count > kPlaces || found == one.character->bag.end() || !MayChangeHands(one, found->second) ||
            !deal.things.insert(*found).second)
            return End(one, kNotForTrade, kNotForTrade);
        out.WriteBytes(Record(found->second));
    }
    deal.confirmed = true;
    partner->Send(kTrade, 3, out);
}

// Tried on a copy of the bag.
bool HasRoomAfter(Visitor& one, const Deal& given, const Deal& received) {
    const auto bag = one.character->bag;
    // What is given goes first, so a full bag can still swap one thing for another of its size.
    for (const auto& [place, thing] : given.things) one.character->bag.erase(place);
    std::vector<std::pair<uint16_t, int>> things;
    for (const auto& [place, thing] : received.things) things.emplace_back(thing.item, thing.quantity);
    const bool fits = HasRoomFor(one, things);
    one.character->bag = bag;
    return fits;
}

// Ends the trade where this side can't keep its part.
bool CheckSide(Visitor& one, const Deal& given, const Deal& received) {
    const Character& own = *one.character;
    // Between offer and swap a thing may have been used, split or moved, so the place must still
    // hold just what the partner saw.
    const auto isAsShown = [&](const auto& entry) {
        const auto found = own.bag.find(entry.first);
        return found != own.bag.end() && Record(found->second) == Record(entry.second);
    };
    if (!std::ranges::all_of(given.things, isAsShown))
        End(one, kNotForTrade, kNotForTrade);
    else if (own.gold < given.gold)
        End(one, kLacksGold, kOtherLacksGold);
    else if (int64_t{own.gold} - given.gold + received.gold > kMostGold)
        End(one, kHasTooMuchGold, kOtherHasTooMuchGold);
    else if (!HasRoomAfter(one, given, received))
        End(one, kNoRoom, kOtherHasNoRoom);
    // End clears the deal, so a partner that is still there means that this side passed.
    return PartnerOf(one);
}

// Handles one side only. The things received are made from the copies in the deal, and the
// originals leave the partner's bag in his own call, so both calls are needed. Taking comes first,
// because the checks counted on the room and the purse that it frees.
void Swap(Visitor& one, const Deal& given, const Deal& received) {
    for (const auto& [place, thing] : given.things) TakeAt(one, place, thing.quantity);
    TakeGold(one, given.gold);
    for (const auto& [place, thing] : received.things) Give(one, thing);
    GiveGold(one, received.gold);
}

void Decide(Visitor& one, PacketReader& in) {
    constexpr int kCarryOut = 1;
    Visitor* partner = PartnerOf(one);
    if (!partner) return;
    if (in.Read<uint8_t>() != kCarryOut) return End(one, std::nullopt, kCancelled);
    // Copies, because the deals in the state are emptied below and cleared by End, while the
    // checks and the swap still need them.
    const Deal own = one.State<Deal>(), others = partner->State<Deal>();
    if (!own.confirmed || !others.confirmed) return;
    one.State<Deal>().agreed = true;
    // The first to agree stops here and the second carries out the trade for both.
    if (!others.agreed) return;
    // While they are in a deal, HoldsPlace answers true for their places, and Spread would not add
    // to a stack received at one of them.
    for (Visitor* side : {&one, partner}) side->State<Deal>().things.clear();  // they leave their places
    // Both sides are checked before either is changed. If the first fails, the trade is over and
    // the second isn't asked.
    if (!CheckSide(one, own, others) || !CheckSide(*partner, others, own)) return;
    Swap(one, own, others);
    Swap(*partner, others, own);
    End(one, kDone, kDone);
}

// This server keeps nothing back from what a player may earn.
void TellKeptBack(Visitor& one, PacketReader& in) {
    one.Send(62, 64, PacketWriter().Write<uint32_t>(0).Write<uint8_t>(in.Read<uint8_t>()));
}

const Answers kAnswers{{25, 1, Start}, {25, 2, Offer}, {25, 3, Decide}, {23, 216, TellKeptBack}};
const On kPeace{Hooks::IsLeftInPeace, [](Visitor& one) { return PartnerOf(one) || KeepsStall(one); }};
const On kHolds{Hooks::HoldsPlace,
                [](Visitor& one, uint8_t place) { return one.State<Deal>().things.contains(place); }};
const On kLeave{Hooks::LeaveScene, [](Visitor& one) { End(one, kNotNear, kNotNear); }};
// Everybody has played long enough to trade.
const On kEnter{Hooks::EnterGame,
                [](Visitor& one) { one.Send(kTrade, 44, PacketWriter().Write<uint8_t>(2)); }};

}  // namespace

bool MayChangeHands(Visitor& owner, const CarriedThing& thing) {
    constexpr int kNoTrade = 2;
    // The restrictions are bits, so 2 and 3 both forbid the trade while 1 doesn't.
    return !(owner.server.Table<CItemDataManager>().GetRestrict(thing.item) & kNoTrade) && !thing.beatLevel &&
           !thing.modeling && !thing.spar && !thing.saddleLevel && !thing.enhancement;
}

Visitor* FindNear(Visitor& one, int32_t id) {
    Visitor* other = one.server.Find(id);
    // A player's own id gives null as well, so nobody can trade with himself or send himself a
    // parcel.
    return other && other != &one && one.SharesSceneWith(*other) ? other : nullptr;
}
