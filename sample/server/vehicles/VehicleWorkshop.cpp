// The driver's workshop: he repairs vehicles for points, and paints them.
#include <algorithm>
#include <array>

#include "client/base/data/CTrafficSettingDataMgr.h"
#include "client/base/rules/TrafficRules.h"
#include "client/base/rules/VehicleSkins.h"
#include "sample/server/GameServer.h"
#include "sample/server/events/Events.h"
#include "sample/server/items/Things.h"
#include "sample/server/shop/ShopPoints.h"
#include "sample/server/vehicles/Vehicles.h"

using namespace VehicleSkins;

namespace {

constexpr int kPotsForColor = 2, kPotsForPattern = 3;

struct Unlocked {
    // Entry 0 belongs to no look and stays false, so EntryFor's 0 can be used as an index and
    // reads as "not unlocked".
    std::array<bool, 31> entries{};  // by EntryOf
};

// Nothing for the one that is driven.
CarriedThing* IdleThing(Visitor& one, uint8_t place) {
    // Also null when the place in the bag is empty. The callers have to check, as the place comes
    // from the client.
    const auto found = one.character->bag.find(place);
    return found == one.character->bag.end() || place == one.State<Driving>().place ? nullptr
                                                                                    : &found->second;
}

void Repair(Visitor& one, PacketReader& in) {
    enum { kAtWork = 1, kRepaired, kFailed, kNotPaid };
    const auto tell = [&](uint8_t step) { one.Send(23, 81, PacketWriter().Write<uint8_t>(step)); };
    CarriedThing* vehicle = IdleThing(one, in.Read<uint8_t>());
    const int cost = vehicle ? one.server.Table<CTrafficSettingDataMgr>().GetFixTafficCost(
                                   gGameRuleFunc::GetTrafficKind(vehicle->item))
                             : 0;
    // A missing vehicle has cost 0, so this test must come before the one that looks into it. One
    // without wear is refused too, before any points are taken.
    if (cost == 0 || vehicle->used == 0) return tell(kFailed);
    if (!TakePoints(one, cost)) return tell(kNotPaid);
    // The client gets two steps in a row: work has begun, then it is done, with the wear that is
    // left, 0.
    tell(kAtWork);
    vehicle->used = 0;
    one.Send(23, 81, PacketWriter().Write<uint8_t>(kRepaired).Write<int32_t>(vehicle->used));
}

// 0 for a look that doesn't exist.
int EntryFor(uint16_t item, int part, int number) {
    const auto vehicle = std::ranges::find(kVehicles, item, &Paintable::item);
    // A part that is neither colour nor pattern has 0 looks, so every number for it is refused.
    const int most = part == kColorPart ? kColors : part == kPatternPart ? kPatterns : 0;
    if (vehicle == kVehicles.end() || number < 1 || number > most) return 0;
    // EntryOf counts vehicles from 1, hence the + 1 on the position in the table.
    return EntryOf(static_cast<int>(vehicle - kVehicles.begin()) + 1, static_cast<Part>(part), number);
}

void Paint(Visitor& one, PacketReader& in) {
    CarriedThing* vehicle = IdleThing(one, in.Read<uint8_t>());
    const auto color = in.Read<uint8_t>(), pattern = in.Read<uint8_t>();
    // Number 0 leaves a part plain and needs no unlocking. The vehicle is used unchecked, so this
    // may be called only after the null test below.
    const auto has = [&](Part part, int number) {
        return number == 0 || one.character->State<Unlocked>().entries[EntryFor(vehicle->item, part, number)];
    };
    // Asking for colour 1 tells whether this kind of vehicle can be painted at all; without it,
    // plain paint would be accepted for any thing in the bag.
    if (!vehicle || !EntryFor(vehicle->item, kColorPart, 1) || !has(kColorPart, color) ||
        !has(kPatternPart, pattern)) {
        one.Send(15, 38);
        return SendBag(one);  // the client has painted it already
    }
    // The messages that show a vehicle to others take its look from these two fields.
    vehicle->element = color;
    vehicle->elementValue = pattern;
}

// Asking the price and buying share their checks, so a price is named only for a look that exists
// and isn't his yet. The pots are taken last, just before the entry is set.
void Unlock(Visitor& one, PacketReader& in, bool pays) {
    enum { kNoSuchLook = 1, kHasIt, kTooFewPots };
    const auto fail = [&](uint8_t reason) { one.Send(15, 36, PacketWriter().Write<uint8_t>(reason)); };
    const auto item = in.Read<uint16_t>();
    const auto part = in.Read<uint8_t>();
    const int entry = EntryFor(item, part, in.Read<uint8_t>());
    const int pots = part == kColorPart ? kPotsForColor : kPotsForPattern;
    bool& unlocked = one.character->State<Unlocked>().entries[entry];
    if (entry == 0) return fail(kNoSuchLook);
    if (unlocked) return fail(kHasIt);
    if (!pays) return one.Send(15, 40, PacketWriter().Write<uint16_t>(pots));
    if (!Take(one, kUnlockItem, pots)) return fail(kTooFewPots);
    unlocked = true;
    one.Send(15, 35, PacketWriter().Write<uint16_t>(entry));
}

void Skins(Visitor& one, PacketReader& in) {
    const auto request = in.Read<uint8_t>();
    if (request == kPaint) return Paint(one, in);
    if (request == kAskCost || request == kUnlock) return Unlock(one, in, request == kUnlock);
    // Any other request gets the whole list: one byte for each entry from 1 to 30, leaving out the
    // unused 0.
    PacketWriter out;
    const auto& entries = one.character->State<Unlocked>().entries;
    for (size_t entry = 1; entry < entries.size(); ++entry) out.Write<uint8_t>(entries[entry] ? 1 : 0);
    one.Send(15, 34, out);
}

Then OpenRepair(Visitor& one, CommandWords&) {
    // Step 0 opens the window; Repair later uses the same message with steps from 1 on.
    one.Send(23, 81, PacketWriter().Write<uint8_t>(0));
    return Then::End;
}

Then OpenPaintShop(Visitor& one, CommandWords&) {
    if (!one.State<Driving>().place) {
        one.Send(15, 37);
        return Then::WaitForClient;
    }
    // Sent after this action has returned, so that the event ends first and the shop opens
    // afterwards.
    one.After(0, [](Visitor& driver) { driver.Send(15, 39, PacketWriter().Write<uint8_t>(1)); });
    return Then::End;
}

const Answers kAnswers{{23, 95, Repair}, {15, 25, Skins}};
const EventActions kActions{{"repair-vehicle", OpenRepair}, {"paint-vehicle", OpenPaintShop}};

}  // namespace
