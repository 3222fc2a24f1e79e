/*
 * Lets a player use remedies and set hot keys, and lays out both bag and keys for the client.
 * Requests come in through the rows of kThings. Using a thing by its place and by a hot key both
 * end in Use, which changes character and bag and tells the client the new values. BagOf and
 * HotKeysOf only read the character and return the bytes of a message.
 */
#include "sample/server/Things.h"

#include <algorithm>

#include "client/base/types/E_AttrKind.h"
#include "sample/server/GameServer.h"

namespace {

// What does one good, and how much of it. A bottle gives what is missing until it is empty.
struct Remedy {
    uint16_t item;
    int life, spirit;
    bool isBottle = false;
};
constexpr Remedy kRemedies[] = {{33001, 60, 0},  {33002, 0, 40},         {33003, 120, 60},
                                {33006, 110, 0}, {33100, 3000, 0, true}, {33101, 0, 1500, true}};

void Tell(Visitor& visitor, E_AttrKind attribute, int32_t value) {
    constexpr uint8_t kPositive = 1;
    visitor.Send(8, 1, PacketWriter().Write<uint8_t>(attribute, kPositive).Write<int32_t>(value, 0));
}

// Pets take care of themselves here.
void Use(Visitor& visitor, uint8_t place, uint8_t pet) {
    Character& one = *visitor.character;
    const auto found = one.bag.find(place);
    if (found == one.bag.end() || pet != 0) return;
    CarriedThing& thing = found->second;
    const auto remedy = std::ranges::find(kRemedies, thing.item, &Remedy::item);
    if (remedy == std::end(kRemedies)) return;
    // For a bottle, `used` counts what has been drawn from it: with 2900 of 3000 gone and 250 life
    // missing it gives min(250, 100) = 100. Its other amount starts at 0 and sinks below zero, so
    // only positive amounts may be applied.
    const int life = std::min(one.maxHp - one.hp, remedy->life - thing.used);
    const int spirit = std::min(one.maxSp - one.sp, remedy->spirit - thing.used);
    if (life > 0) Tell(visitor, E_AttrKind::Hp, one.hp += life);
    if (spirit > 0) Tell(visitor, E_AttrKind::Sp, one.sp += spirit);
    if (remedy->isBottle) {
        thing.used += std::max({life, spirit, 0});
        visitor.Send(23, 5, BagOf(one));
    } else {
        // A single remedy is spent even when nothing was missing. `thing` refers into the entry,
        // so it must not be touched after the erase.
        visitor.Send(23, 9, PacketWriter().Write<uint8_t>(place, 1));
        if (--thing.quantity == 0) one.bag.erase(found);
    }
}

void UseThing(Visitor& visitor, PacketReader& in) {
    const auto place = in.Read<uint8_t>();
    in.Skip(1);  // how many: one at a time
    Use(visitor, place, in.Read<uint8_t>());
}

// What waited on a hot key until the player had chosen whom it is for.
void UseHotKey(Visitor& visitor, PacketReader& in) {
    const auto kind = in.Read<uint8_t>();
    const auto number = in.Read<uint16_t>();
    in.Skip(2);
    const auto pet = in.Read<uint8_t>();
    const auto& bag = visitor.character->bag;
    // A hot key holds the item's number and not its place, so the first match in the bag is used.
    const auto thing =
        std::ranges::find_if(bag, [&](const auto& entry) { return entry.second.item == number; });
    if (kind == 1 && thing != bag.end()) Use(visitor, thing->first, pet);
}

void SetHotKey(Visitor& visitor, PacketReader& in) {
    const auto kind = in.Read<uint8_t>();
    const auto number = in.Read<uint16_t>();
    const auto page = in.Read<uint8_t>(), place = in.Read<uint8_t>();
    if (page < 1 || page > 3 || place < 1 || place > 6) return;
    auto& keys = visitor.character->hotKeys;
    if (kind == 0)
        keys.erase({page, place});
    else
        keys[{page, place}] = {kind, number};
}

const Answers kThings{{23, 15, UseThing}, {23, 20, UseHotKey}, {40, 1, SetHotKey}};

}  // namespace

PacketText BagOf(const Character& one) {
    PacketWriter out;
    for (const auto& [place, thing] : one.bag) {
        out.Write<uint8_t>(place).Write<uint16_t>(thing.item).Write<uint8_t>(thing.quantity, 0, 0, 0);
        out.Write<int32_t>(thing.used).Write<uint16_t>(0, 0).Write<double>(0).Write<uint8_t>(0, 0);
        out.Write<uint16_t>(0, 0).Write<uint8_t>(0).Write<uint16_t>(0);
    }
    return out;
}

PacketText HotKeysOf(const Character& one) {
    PacketWriter out;
    // Kind, number, page, place: the order in which SetHotKey reads them.
    for (const auto& [at, key] : one.hotKeys)
        out.Write<uint8_t>(key.kind).Write<uint16_t>(key.number).Write<uint8_t>(at.first, at.second);
    return out;
}
