// Putting on and taking off, for characters and their pets, and spending attribute points.
#include "sample/server/items/Equipment.h"

#include "sample/server/GameServer.h"
#include "sample/server/actions/Pets.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/growth/Growth.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/items/Things.h"

namespace {

// Places count from 1 to 6 in messages and in FitType, while the arrays start at 0, hence the
// place - 1 where they are read.
constexpr int kPlaces = 6, kWeapon = 3;

// Holds the wear and enhancements of each piece, while Character::equipment holds only the item
// numbers. WornAt brings the two into line.
struct Worn {
    std::array<CarriedThing, kPlaces> pieces;
};

const COneItemData& DataOf(Visitor& one, uint16_t item) { return Items(one).GetOneItem(item); }

using Pieces = std::array<CarriedThing, kPlaces>;

int Sum(Visitor& one, const Pieces& pieces, E_AttrKind kind) {
    int sum = 0;
    for (const CarriedThing& piece : pieces) sum += BonusOf(piece, kind, Items(one));
    return sum;
}

// These go into wornLimits before a Fighter is made of the wearer or a maximum is asked for, so
// that both count the pieces worn now.
WornLimits LimitsOf(Visitor& one, const Pieces& pieces) {
    return {Sum(one, pieces, E_AttrKind::EMHp), Sum(one, pieces, E_AttrKind::EMSp)};
}

// What the pieces add to each value, and the five values with it.
template <class Tell>
void TellValues(Visitor& one, const Pieces& pieces, const Fighter& wearer, Tell tell) {
    using enum E_AttrKind;
    for (const E_AttrKind kind : {EMHp, EMSp, EAtk, EDef, EMAtk, EMDef, ESpd})
        tell(kind, Sum(one, pieces, kind));
    for (const auto& [kind, value] : wearer.Strength()) tell(kind, value);
}

// The client compares the values when it hears of the change, so they go first.
void Changed(Visitor& one, Pet* pet, int place, uint16_t before) {
    // Runs after the piece itself has been replaced, so "now" is the new item, or 0 after taking
    // off. "before" is only needed to name what went.
    if (pet) {
        TellPetStrength(one, *pet);
        const uint16_t now = pet->equipment[place - 1].item;
        // A pet that isn't fighting has its new values told, but no record of its equipment is
        // made here and the others hear nothing.
        if (pet->place != one.character->State<Pets>().fighting) return;
        RecordWorn(one, /*isPet=*/true, place, now);
        if (place == kWeapon)
            one.SendToOthers(23, now ? 69 : 70,
                             PacketWriter().Write<int32_t>(one.Id()).Write<uint16_t>(now ? now : before));
        return;
    }
    // Must be copied before TellStrength. That calls WornAt, which trusts Character::equipment:
    // with 400 still there and 500 just put on, it would replace the new piece by a bare 400.
    const uint16_t now = one.character->equipment[place - 1] =
        one.character->State<Worn>().pieces[place - 1].item;
    TellStrength(one);
    RecordWorn(one, /*isPet=*/false, place, now);
    // Also to who can't see him now: his record names what he wears, and nothing that he has taken off.
    one.server.SendToAll(5, now ? 2 : 1,
                         PacketWriter().Write<int32_t>(one.Id()).Write<uint16_t>(now ? now : before));
}

// Gives a reference into the pet or the character, so assigning to it changes what is worn. A
// place outside 1 to 6 throws, which is why callers check the range first.
CarriedThing& PieceOf(Visitor& one, Pet* pet, int place) {
    return pet ? pet->equipment.at(place - 1) : WornAt(*one.character, place);
}

// Where the piece that was worn has gone; 0 when it can't be done.
uint8_t PutOn(Visitor& one, Pet* pet, uint8_t slot) {
    auto& bag = one.character->bag;
    // Asked before bag[slot], which would otherwise add an empty entry for a cell that holds
    // nothing.
    if (!bag.contains(slot)) return 0;
    const COneItemData& item = DataOf(one, bag[slot].item);
    if (item.FitType < 1 || item.FitType > kPlaces || item.NeedLV > (pet ? pet->level : one.character->level))
        return 0;
    CarriedThing& worn = PieceOf(one, pet, item.FitType);
    // A copy, since the reference is overwritten below, while the old piece must still go into the
    // bag and be named to Changed.
    const CarriedThing before = worn;
    // A pet's piece can only go where the new one lay.
    const uint8_t room = !before.item || FitsAt(one, before.item, slot, slot) ? slot
                         : pet                                                ? 0
                               : FindRoom(one, before.item, slot);
    if (!room) return SayNoRoom(one), 0;
    // Taking the new piece out frees its cell first, so the old one can go to that same cell when
    // room equals slot. Nothing has changed before this line, so each refusal above leaves bag and
    // equipment as they were.
    worn = bag.extract(slot).mapped();
    worn.used = worn.firing = worn.madeFrom = 0;
    if (before.item) bag[room] = before;
    Changed(one, pet, item.FitType, before.item);
    return room;
}

// Checks everything before it moves anything: false means that neither the bag nor the equipment
// has changed.
bool TakeOff(Visitor& one, Pet* pet, int place, uint8_t slot) {
    if (place < 1 || place > kPlaces) return false;
    CarriedThing& worn = PieceOf(one, pet, place);
    // Remembered because the exchange empties the piece, and Changed has to tell which item was
    // taken off.
    const uint16_t item = worn.item;
    if (!item || !FitsAt(one, item, slot)) return false;
    one.character->bag[slot] = std::exchange(worn, {});
    Changed(one, pet, place, item);
    return true;
}

// The turn is spent before the request is examined, so one that fails costs it, too. The answer
// names both the cell emptied and the cell where the old piece went; a failure gets none from
// here.
void Wear(Visitor& one, PacketReader& in) {
    SpendTurn(one);
    const auto slot = in.Read<uint8_t>();
    if (const uint8_t room = PutOn(one, nullptr, slot))
        one.Send(23, 17, PacketWriter().Write<uint8_t>(slot, room));
}

// Needs no second cell in its answer: for a pet, PutOn returns either 0 or the slot itself.
void WearPet(Visitor& one, PacketReader& in) {
    SpendTurn(one);
    Pet* pet = one.character->State<Pets>().At(in.Read<uint8_t>());
    const auto slot = in.Read<uint8_t>();
    if (pet && PutOn(one, pet, slot)) one.Send(23, 23, PacketWriter().Write<uint8_t>(pet->place, slot));
}

// Dropped on a cell that is taken, a piece goes where there is room.
uint8_t RoomFor(Visitor& one, Pet* pet, int place, uint8_t wanted) {
    // A place out of range counts as bare here. Whatever cell comes out of it, TakeOff then
    // refuses the place.
    const uint16_t item = place >= 1 && place <= kPlaces ? PieceOf(one, pet, place).item : 0;
    return FitsAt(one, item, wanted) ? wanted : FindRoom(one, item);
}

void Unwear(Visitor& one, PacketReader& in) {
    SpendTurn(one);
    // Declarators are initialised from left to right, so the place is read before the cell, as
    // they come in the message.
    const auto place = in.Read<uint8_t>(), slot = RoomFor(one, nullptr, place, in.Read<uint8_t>());
    if (TakeOff(one, nullptr, place, slot)) one.Send(23, 16, PacketWriter().Write<uint8_t>(place, slot));
}

void UnwearPet(Visitor& one, PacketReader& in) {
    SpendTurn(one);
    Pet* pet = one.character->State<Pets>().At(in.Read<uint8_t>());
    if (!pet) return;
    const auto place = in.Read<uint8_t>(), slot = RoomFor(one, pet, place, in.Read<uint8_t>());
    if (TakeOff(one, pet, place, slot))
        one.Send(23, 22, PacketWriter().Write<uint8_t>(pet->place, place, slot));
}

void SpendPoints(Visitor& one, PacketReader& in) {
    uint16_t& points = one.character->attributePoints;
    in.Skip(1);
    // The count comes from the client, so the loop also ends where the message does.
    for (int entries = in.Read<uint8_t>(); entries > 0 && !in.AtEnd(); --entries) {
        const auto which = std::ranges::find(kAttributeKinds, static_cast<E_AttrKind>(in.Read<uint8_t>()));
        const int amount = in.Read<int32_t>();
        // An entry that asks for too much is skipped, not cut down: with 5 points, entries of 3
        // and 4 spend 3 and leave 2. Amounts below 1 must not pass, as subtracting a negative one
        // would add points.
        if (which == std::end(kAttributeKinds) || amount < 1 || amount > points) continue;
        points -= amount;
        AddAttribute(one, static_cast<int>(which - kAttributeKinds), amount);
    }
    // Told even when no entry was accepted, so the client ends up with the server's count.
    TellAttr(one, E_AttrKind::AttrPot, points);
    TellStrength(one);
}

void Enter(Visitor& one) {
    SendEquipment(one);
    TellStrength(one);
    for (Pet& pet : one.character->State<Pets>().line) TellPetStrength(one, pet);
}

const Answers kAnswers{
    {23, 11, Wear}, {23, 12, Unwear}, {23, 17, WearPet}, {23, 18, UnwearPet}, {8, 1, SpendPoints}};
const On kEnter{Hooks::EnterGame, Enter, 5};  // after the pets
const On kLevel{Hooks::NewLevel, TellStrength};

}  // namespace

// Character::equipment decides. If it names another item than the stored piece, the piece is
// replaced by a fresh one of that item, without the old wear and enhancements.
CarriedThing& WornAt(Character& one, int place) {
    CarriedThing& piece = one.State<Worn>().pieces.at(place - 1);
    if (piece.item != one.equipment[place - 1]) piece = {one.equipment[place - 1]};
    return piece;
}

// Bare places leave no record, and with nothing worn the message is sent empty.
void SendEquipment(Visitor& visitor) {
    PacketWriter out;
    for (int place = 1; place <= kPlaces; ++place)
        if (const CarriedThing& piece = WornAt(*visitor.character, place); piece.item)
            out.WriteBytes(WornRecord(piece));
    visitor.Send(23, 11, out);
}

void TellStrength(Visitor& visitor) {
    Character& one = *visitor.character;
    // Called for its effect alone: each piece is matched to Character::equipment before the sums
    // below read them.
    for (int place = 1; place <= kPlaces; ++place) WornAt(one, place);
    const Pieces& pieces = one.State<Worn>().pieces;
    // Recover works with the new limits, but may change hp and sp, so both are kept and put back:
    // changing clothes heals nobody.
    const int32_t hp = one.hp, sp = one.sp;
    one.wornLimits = LimitsOf(visitor, pieces);
    one.Recover();
    one.hp = hp;
    one.sp = sp;
    TellValues(visitor, pieces, Fighter::Of(visitor),
               [&](E_AttrKind kind, int value) { TellAttr(visitor, kind, value); });
    // Only when a maximum has fallen below the present value: with 300 hp and a new maximum of
    // 280, SetLife is called with 300.
    if (hp > one.maxHp || sp > one.maxSp) SetLife(visitor, hp, sp);
}

// Needs no Recover, as MaxHp and MaxSp are asked for after the new limits are set.
void TellPetStrength(Visitor& master, Pet& pet) {
    pet.wornLimits = LimitsOf(master, pet.equipment);
    TellValues(master, pet.equipment, Fighter::Of(master, pet),
               [&](E_AttrKind kind, int value) { TellPetAttr(master, pet, kind, value); });
    if (pet.hp > pet.MaxHp() || pet.sp > pet.MaxSp()) SetPetLife(master, pet, pet.hp, pet.sp);
}
