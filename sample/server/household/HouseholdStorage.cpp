// What is kept in a house: cupboards, the garage, boxes, blueprints, the car case with its apron, the gas
// tanks; and the experience box, which is carried.
#include <bitset>

#include "client/base/data/CItemDataManager.h"
#include "client/base/types/FixedRecord.h"
#include "client/base/types/ItemRecords.h"
#include "client/base/types/gSpecialItem.h"
#include "sample/server/GameServer.h"
#include "sample/server/chars/Boosts.h"
#include "sample/server/house/House.h"
#include "sample/server/household/Household.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/items/Things.h"
#include "sample/server/social/SocialChat.h"

using namespace gFurConst;
using namespace gSpecialIDConst;

// Keeps what is stored at home and moves it between there and the bag. The contents lie in one
// Kept for each house; cupboards and car cases also note in their ContentIdxAry which places are
// filled. Put and Fetch do the plain transfers, while the garage goes its own way, because a thing
// there can cover several places and join a stack. Handlers change this state first and then tell
// the client. Boxes are sent on entering the game; garage, tanks, cupboards and car case when the
// owner is shown his house.
PacketText ThingRecord(const CarriedThing& thing, uint32_t serial) {
    return g_Func::StructToByteAry(rThingBuf{.ID = thing.item,
                                             .Quant = thing.quantity,
                                             .Damage = thing.damage,
                                             .SerialNo = serial,
                                             .Element = thing.element,
                                             .ElementValue = thing.elementValue,
                                             .Durable = thing.used,
                                             .GetItemID = thing.madeFrom,
                                             .Firing = thing.firing,
                                             .MagicSparId = thing.spar,
                                             .AvailTime = thing.until,
                                             .BeatLv = thing.beatLevel,
                                             .Differ = thing.differ,
                                             .Modeling = thing.modeling,
                                             .SaddleBeatLv = thing.saddleLevel,
                                             .EnhanceLv = thing.enhancement});
}

namespace {

constexpr uint16_t kGarage = 39030, kBookCase = 39054, kBookDesk = 39020;
// In cans, like the levels in Tanks.
constexpr int kBigTank = 6000, kSmallTank = 250;
constexpr int kIsFull = 90290, kOnlyVehicles = 1709008;

using Places = std::map<int, CarriedThing>;

// Burn fills it by position, so big has to stay first.
struct Tanks {
    int big = 0, small = 0;  // cans of gas
};
// Of a house. All furniture of a kind opens the same storage; only cupboards have contents of their own.
struct Kept {
    // The keys differ. In the garage it is the first of the places that a thing covers, in the car
    // case the place, and for cupboards a row that some cupboard's ContentIdxAry points to.
    Places garage, carCase, cupboardRows;
    // Besides the four of kBoxes, the two shelves for blueprints and the experience box have their
    // entries here.
    std::map<uint16_t, Places> boxes;  // by the item that opens them
    Tanks tanks;
    // Its vehicle may have been taken out since, so ask VehicleOnShow, which then gives 0.
    int exhibit = 0;  // a place of the car case
};

// The sender's own house, wherever he is. Handlers that need him at home check that themselves,
// through OwnItem or OwnHouseAround; the experience box works anywhere.
Kept& KeptOf(Visitor& one) { return HouseOf(one.server, one.Id()).State<Kept>(); }
// 0 when he isn't in his own house or has no such piece, so that comparing the result with an item
// checks all of it at once.
uint16_t OwnItem(Visitor& one, uint16_t number) {
    return OwnHouseAround(one) && OwnPiece(one, number) ? OwnPiece(one, number)->ID : 0;
}

// A stack of the bag, or so many of it, into a free place of so many.
bool Put(Visitor& one, int slot, Places& places, int place, int count, int quantity = 0) {
    // An empty slot, a tent, a place outside 1 to count and a taken place all give false, with
    // nothing moved. A quantity of 0 stands for the whole stack.
    const uint16_t item = one.character->ItemAt(slot);
    if (!item || Items(one).IsCampItem(item) || place < 1 || place > count || places.contains(place))
        return false;
    const auto from = static_cast<uint8_t>(slot);
    // Only what TakeAt really hands over is stored, so nothing is doubled if it hands over
    // nothing.
    const auto thing = TakeAt(one, from, quantity ? quantity : one.character->bag[from].quantity);
    if (thing) places[place] = *thing;
    return thing.has_value();
}

// Gives first and erases afterwards: if the bag has no room, the thing stays where it is and the
// owner is told. An empty place gives false without a word.
bool Fetch(Visitor& one, Places& places, int place) {
    if (!places.contains(place)) return false;
    if (!Give(one, places[place], Giving::Silent)) return SayNoRoom(one), false;
    return places.erase(place) != 0;
}

PacketWriter Address(int furniture, int place, int row) {
    return PacketWriter().Write<uint16_t>(furniture).Write<uint8_t>(place, row);
}

// --- Cupboards

void PutInCupboard(Visitor& one, PacketReader& in) {
    const uint16_t number = in.Read<uint16_t>();
    const int slot = in.Read<uint8_t>(), place = in.Read<uint8_t>();
    // Furniture that is no cupboard, or a missing piece, has to come out as 0 places here: the
    // next line uses the pointer from OwnPiece only after the place has passed this range.
    const int places = Items(one).IscupboardFur(OwnItem(one, number)) * MaxSmallCupboardNum;
    if (place < 1 || place > places || OwnPiece(one, number)->ContentIdxAry[place]) return;
    Places& rows = KeptOf(one).cupboardRows;
    // All cupboards share these rows. The lowest free one is taken: with 1, 2 and 4 in use it is
    // 3.
    uint16_t row = 1;
    while (rows.contains(row)) ++row;
    if (row > MaxFurSavItemNum) return ShowText(one, kIsFull);
    if (!Put(one, slot, rows, row, MaxFurSavItemNum)) return;
    // Linked only after Put has succeeded, so a place never leads to a row that wasn't filled.
    OwnPiece(one, number)->ContentIdxAry[place] = row;
    one.Send(62, 41, Address(number, place, row).WriteBytes(ThingRecord(rows[row])));
}

// Also called for each place when furniture is packed up, so other kinds of furniture and empty
// places have to pass without effect.
void TakeFromCupboard(Visitor& one, uint16_t number, int place) {
    if (!Items(one).IscupboardFur(OwnItem(one, number)) || place > MaxBigCupboardNum) return;
    // A reference, so that the place is cleared in the piece itself, and only if Fetch succeeded.
    // Rows begin at 1, hence 0 finds nothing.
    uint16_t& row = OwnPiece(one, number)->ContentIdxAry[place];
    if (Fetch(one, KeptOf(one).cupboardRows, row))
        one.Send(62, 42, Address(number, place, std::exchange(row, 0)));
}

// --- The garage

// The places that an item covers from `head` on, in rows of five; none where it would stick out.
std::bitset<MaxGarageSpace + 1> Covered(Visitor& one, uint16_t item, int head) {
    constexpr int kRow = 5;
    const COneItemData& data = Items(one).GetOneItem(item);
    // An item without a size still takes one place.
    const int along = std::max<int>(data.ItemW, 1), rows = std::max<int>(data.ItemH, 1);
    // Bit 0 stays unused, as places count from 1.
    std::bitset<MaxGarageSpace + 1> places;
    // A thing may not run over the end of a row: two wide, it fits at 4, where 3 + 2 is 5, but not
    // at 5, where 4 + 2 is 6. The last part keeps its lowest row within the garage.
    if (head < 1 || (head - 1) % kRow + along > kRow || head + (rows - 1) * kRow > MaxGarageSpace)
        return places;
    // For a thing two wide and two high at 7 this sets 7 and 8, then 12 and 13 in the row below.
    for (int i = 0; i < along * rows; ++i) places.set(head + i % along + i / along * kRow);
    return places;
}

// The fields lie in another order than in SendGarage, and the enhancement has one byte here but
// two there, so the two can't share their code.
void SendArrival(Visitor& one, int place, const CarriedThing& thing) {
    PacketWriter out;
    out.Write<uint16_t>(thing.item)
        .Write<uint8_t>(thing.quantity, thing.damage, thing.element, thing.elementValue);
    out.Write<int32_t>(thing.used)
        .Write<uint16_t>(thing.firing)
        .Write<uint8_t>(place)
        .Write<uint16_t>(thing.spar);
    out.Write<double>(thing.until)
        .Write<uint8_t>(thing.beatLevel, thing.differ)
        .Write<uint16_t>(thing.modeling);
    out.Write<uint8_t>(thing.saddleLevel).Write<uint16_t>(thing.madeFrom);
    one.Send(62, 11, out.Write<uint8_t>(0, Limit<uint8_t>(thing.enhancement)));
}

// On free places or on a stack of its kind. What lies at `leaving` doesn't count.
bool FitsGarage(Visitor& one, const CarriedThing& thing, int place, int leaving = 0) {
    // Empty if the thing would stick out, and then nothing fits. Otherwise each kept thing must be
    // the one that is leaving, a stack to join, or clear of all needed places.
    const auto needed = Covered(one, thing.item, place);
    return needed.any() && std::ranges::all_of(KeptOf(one).garage, [&](const auto& kept) {
               const auto& [head, other] = kept;
               // Stacks join only head on head; merely overlapping one of the same kind isn't
               // enough.
               const bool stacks = head == place && other.item == thing.item &&
                                   Items(one).GetCanOverlap(thing.item) &&
                                   other.quantity + thing.quantity <= kMostInStack;
               // Lets a thing move onto part of its own ground: two wide at 1, it can go to 2,
               // although it covers 2 itself. The default of 0 matches nothing.
               return head == leaving || stacks || (Covered(one, other.item, head) & needed).none();
           });
}

// Expects that FitsGarage has agreed. On a taken place only the quantity grows; the stack that lay
// there keeps its other values.
void AddToGarage(Visitor& one, const CarriedThing& thing, int place) {
    if (const auto [there, isNew] = KeptOf(one).garage.try_emplace(place, thing); !isNew)
        there->second.quantity += thing.quantity;
    // The client hears of the quantity that was added, not of the new total.
    SendArrival(one, place, thing);
}

// The place must be filled, since an empty node has no mapped value to read.
void RemoveFromGarage(Visitor& one, int place) {
    one.Send(62, 13,
             PacketWriter().Write<uint8_t>(place, KeptOf(one).garage.extract(place).mapped().quantity));
}

// Whole stacks. Place 0 is any. False without room.
bool PutInGarage(Visitor& one, uint8_t slot, int place) {
    // Counts as done, so that an empty slot or a tent isn't reported as a lack of room.
    if (!one.character->ItemAt(slot) || Items(one).IsCampItem(one.character->ItemAt(slot))) return true;
    // A copy, because the stack is gone from the bag after TakeAt.
    const CarriedThing thing = one.character->bag[slot];
    // Takes the first place that fits. If there is none, place stays 0, which Covered rejects, and
    // the next check returns false.
    for (int next = 1; !place && next <= MaxGarageSpace; ++next)
        if (FitsGarage(one, thing, next)) place = next;
    if (!FitsGarage(one, thing, place)) return false;
    if (TakeAt(one, slot, thing.quantity)) AddToGarage(one, thing, place);
    return true;
}

void DragInGarage(Visitor& one, PacketReader& in) {
    enum { kPutIn = 7, kWithin, kTakeOut };
    const uint8_t from = in.Read<uint8_t>(), to = in.Read<uint8_t>();
    in.Skip(1);  // how many: all
    // This read has to come after the skip, as the number of the furniture closes the packet.
    if (OwnItem(one, in.Read<uint16_t>()) != kGarage) return;
    if (in.Kind() == kPutIn) {
        if (!PutInGarage(one, from, to)) ShowText(one, kIsFull);
        return;
    }
    if (!KeptOf(one).garage.contains(from)) return;
    // A copy, since the entry is removed before the thing is added again.
    const CarriedThing thing = KeptOf(one).garage[from];
    // Taking out hands the thing over right here; if the bag doesn't accept it, the garage stays
    // as it is.
    if (in.Kind() == kWithin ? !FitsGarage(one, thing, to, from) : !GiveAt(one, thing, to)) return;
    // Removing comes before adding. A thing dropped on its own place would otherwise join itself,
    // double, and then be removed altogether.
    RemoveFromGarage(one, from);
    if (in.Kind() == kWithin) AddToGarage(one, thing, to);
}

// Kind 18 puts the ticked slots into the garage, the other kind takes the ticked places out. The
// rest of the packet is one byte for each.
void MoveTicked(Visitor& one, PacketReader& in) {
    if (OwnItem(one, in.Read<uint16_t>()) != kGarage) return;
    const bool putsIn = in.Kind() == 18;
    // Remembers a failure without stopping, because a smaller thing further on may still fit. The
    // owner gets one message at the end instead of one for each.
    bool allFit = true;
    while (!in.AtEnd()) {
        const uint8_t from = in.Read<uint8_t>();
        if (putsIn)
            allFit &= PutInGarage(one, from, 0);
        else if (Places& garage = KeptOf(one).garage; !garage.contains(from))
            continue;
        else if (Give(one, garage[from], Giving::Silent))
            RemoveFromGarage(one, from);
        else
            allFit = false;
    }
    if (!allFit) putsIn ? ShowText(one, kIsFull) : SayNoRoom(one);
}

void ThrowAway(Visitor& one, PacketReader& in) {
    // The quantity has to be that of the whole stack. If it differs, the client's view is out of
    // date and nothing is thrown away.
    const int place = in.Read<uint8_t>(), quantity = in.Read<uint8_t>();
    const Places& garage = KeptOf(one).garage;
    // Noted as a number, because the entry is gone by the time GiveForRecycled needs it.
    const uint16_t item = garage.contains(place) ? garage.at(place).item : 0;
    // Two pieces are named, the first any of his own, the second the garage. As || works from left
    // to right, the reads keep the order of the packet.
    if (!OwnItem(one, in.Read<uint16_t>()) || OwnItem(one, in.Read<uint16_t>()) != kGarage || !item ||
        garage.at(place).quantity != quantity || Items(one).IsBeRecycle(item))
        return;
    RemoveFromGarage(one, place);
    GiveForRecycled(one, item);
}

// The entries follow each other without a count, and the number of the garage closes the packet.
void SendGarage(Visitor& one, uint16_t number) {
    PacketWriter out;
    for (const auto& [place, thing] : KeptOf(one).garage) {
        out.Write<uint8_t>(place).Write<uint16_t>(thing.item);
        out.Write<uint8_t>(thing.quantity, thing.damage, thing.element, thing.elementValue)
            .Write<int32_t>(thing.used);
        out.Write<uint16_t>(thing.firing, thing.spar).Write<double>(thing.until);
        out.Write<uint8_t>(thing.beatLevel, thing.differ).Write<uint16_t>(thing.modeling, thing.madeFrom);
        out.Write<uint8_t>(thing.saddleLevel).Write<uint16_t>(thing.enhancement);
    }
    one.Send(62, 7, out.Write<uint16_t>(number));
}

// --- Boxes, and the shelves for blueprints

constexpr struct Box {
    uint16_t item;
    // The codes lie two apart so that none has two meanings: the first box uses 3 and 4, the
    // second 5 and 6.
    int putCode, places;  // the next code takes out
} kBoxes[] = {{StoreBoxID, 3, MaxStoreBoxSpace},
              {PotionBoxID, 5, MaxPotionBoxSpace},
              {PledgeBoxID, 7, MaxPledgeSpace},
              {MedicalBoxID, 9, MaxMedicalBoxSpace}};

// The place must be filled, as the lookup would add an empty entry. The code is that for putting
// in, also when SendBoxes lists what is there.
void SendBoxed(Visitor& one, const Box& box, int place) {
    const CarriedThing& thing = KeptOf(one).boxes[box.item][place];
    one.Send(62, 57,
             PacketWriter()
                 .Write<uint8_t>(box.putCode, place)
                 .Write<uint16_t>(thing.item)
                 .Write<uint8_t>(thing.quantity));
}

void UseBox(Visitor& one, PacketReader& in) {
    // The piece is turned into its item at once. Outside his own house that is 0, which belongs to
    // no box.
    const int code = in.Read<uint8_t>(), item = OwnItem(one, in.Read<uint8_t>()), place = in.Read<uint8_t>();
    const Box* box = std::ranges::find(kBoxes, item, &Box::item);
    if (box == std::end(kBoxes)) return;
    Places& places = KeptOf(one).boxes[box->item];
    // The slot is in the packet only when something is put in; && stops before that read for any
    // other code.
    if (code == box->putCode && Put(one, in.Read<uint8_t>(), places, place, box->places))
        SendBoxed(one, *box, place);
    if (code == box->putCode + 1 && Fetch(one, places, place))
        one.Send(62, 57, PacketWriter().Write<uint8_t>(code, place));
}

// Serves for putting in and for taking out: item 0 empties the place.
void SendBlueprint(Visitor& one, uint16_t furniture, int place, uint16_t item) {
    one.Send(5, furniture == kBookCase ? 13 : 24, PacketWriter().Write<uint8_t>(place).Write<uint16_t>(item));
}

template <uint16_t kFurniture>
void PutBlueprint(Visitor& one, PacketReader& in) {
    const int slot = in.Read<uint8_t>(), place = in.Read<uint8_t>();
    // Noted before Put, because the slot may be empty afterwards and the client still has to be
    // told what went in.
    const uint16_t item = one.character->ItemAt(slot);
    if (OwnHouseAround(one) && Items(one).IsBluePrint(item) &&
        Put(one, slot, KeptOf(one).boxes[kFurniture], place, C_BookCaseSaveSpace, 1))
        SendBlueprint(one, kFurniture, place, item);
}

template <uint16_t kFurniture>
void TakeBlueprint(Visitor& one, PacketReader& in) {
    const int place = in.Read<uint8_t>();
    if (OwnHouseAround(one) && Fetch(one, KeptOf(one).boxes[kFurniture], place))
        SendBlueprint(one, kFurniture, place, 0);
}

// After putting in, the quantity is what was added; when SendBoxes lists the places, it is all
// that lies there, and announced is false.
void SendMorePotions(Visitor& one, int place, const CarriedThing& more, bool announced) {
    one.Send(23, 218,
             PacketWriter()
                 .Write<uint8_t>(1, place)
                 .Write<uint16_t>(more.item)
                 .Write<uint8_t>(more.quantity)
                 .Write<bool>(announced));
}

// Into a free place, or as many as fit onto a stack of their kind.
void PutPotions(Visitor& one, uint8_t slot, int place) {
    const uint16_t item = one.character->ItemAt(slot);
    if (!Items(one).IsExpPotionItem(item) || place < 1 || place > MaxExpBoxSpace) return;
    Places& places = KeptOf(one).boxes[ExpBoxID];
    // A free place is treated as a stack of none of the same kind, so that one calculation serves
    // both cases.
    const CarriedThing there = places.contains(place) ? places[place] : CarriedThing{item, 0};
    const int part = std::min<int>(one.character->bag[slot].quantity, kMostInStack - there.quantity);
    // Another kind of potion at that place leaves the bag untouched.
    const auto more = there.item == item ? TakeAt(one, slot, part) : std::nullopt;
    if (!more) return;
    places[place] = {item, static_cast<uint8_t>(there.quantity + part)};
    SendMorePotions(one, place, *more, true);
}

void UseExpBox(Visitor& one, PacketReader& in) {
    enum { kPut = 1, kTake, kUse };
    const int what = in.Read<uint8_t>();
    // The slot stands before the place, and only when potions are put in, so it has to be read
    // first.
    const uint8_t slot = what == kPut ? in.Read<uint8_t>() : 0, place = in.Read<uint8_t>();
    in.Skip(1);
    // The box is carried, so it is the bag that must hold it, at the slot named last in the
    // packet.
    if (one.character->ItemAt(in.Read<uint8_t>()) != ExpBoxID) return;
    if (what == kPut) return PutPotions(one, slot, place);
    Places& places = KeptOf(one).boxes[ExpBoxID];
    // A potion is counted off only once its boost has begun. The last one frees the place; an
    // entry of quantity 0 would keep other kinds out.
    if (what == kUse && places.contains(place) && BeginBoost(one, places[place].item)) {
        if (--places[place].quantity == 0) places.erase(place);
    } else if (what != kTake || !Fetch(one, places, place)) {
        return;
    }
    // Reached only after a potion was used or a stack was taken out; a failure leaves the client
    // without this answer.
    one.Send(23, 218, PacketWriter().Write<uint8_t>(what, place));
}

// --- The car case and the apron

constexpr uint8_t kFourPlaces = 2;

// Looks before it reads, as carCase[] would add an empty vehicle.
uint16_t VehicleOnShow(Kept& kept) {
    return kept.carCase.contains(kept.exhibit) ? kept.carCase[kept.exhibit].item : 0;
}

void PutVehicle(Visitor& one, PacketReader& in) {
    const uint16_t number = in.Read<uint16_t>();
    const int slot = in.Read<uint8_t>(), place = in.Read<uint8_t>();
    Places& places = KeptOf(one).carCase;
    if (!CItemDataManager::IsCarCase(OwnItem(one, number))) return;
    // Tested before Put, which would accept any other thing as well.
    if (!Items(one).IsTrafficTool(one.character->ItemAt(slot))) return ShowText(one, kOnlyVehicles);
    if (!Put(one, slot, places, place, MaxCarCaseKindNum)) return;
    // The car cases share their places, so this is no link to a row as in a cupboard: the place
    // holds its own number to show that it is filled.
    OwnPiece(one, number)->ContentIdxAry[place] = static_cast<uint16_t>(place);
    one.Send(62, 47, Address(number, place, place).WriteBytes(ThingRecord(places[place])));
}

// Tried on every kind of furniture when it is packed up, so the test for a car case has to come
// before Fetch; otherwise clearing a cupboard would empty the car case.
void TakeVehicle(Visitor& one, uint16_t number, int place) {
    if (!CItemDataManager::IsCarCase(OwnItem(one, number)) || !Fetch(one, KeptOf(one).carCase, place)) return;
    OwnPiece(one, number)->ContentIdxAry[place] = 0;
    one.Send(62, 48, Address(number, place, place));
}

void Exhibit(Visitor& one, PacketReader& in) {
    House* house = OwnHouseAround(one);
    if (!house) return;
    Kept& kept = KeptOf(one);
    in.Skip(2);
    // Stored first and judged afterwards, because VehicleOnShow reads it from there. A place
    // without a vehicle becomes 0, which shows none.
    kept.exhibit = in.Read<int32_t>();
    if (!VehicleOnShow(kept)) kept.exhibit = 0;
    // Names the apron as well as the vehicle, for everyone in the house and not just the owner.
    SendToHouse(one.server, *house, 62, 55,
                PacketWriter()
                    .Write<int32_t>(one.Id(), kept.exhibit)
                    .Write<uint16_t>(house->Find(SpecFur_Apron), VehicleOnShow(kept)));
}

// --- Gas

void SendTank(Visitor& owner, bool big, bool announced = false) {
    const Tanks& tanks = KeptOf(owner).tanks;
    owner.Send(64, 12,
               PacketWriter()
                   .Write<uint16_t>(big ? tanks.big : tanks.small)
                   .Write<bool>(announced)
                   .Write<uint8_t>(big ? 1 : 2));
}

// Kind 62 fills the big tank, the other kind the small one. The rest of the packet is the slots to
// pour from; those without gas are passed over.
void Pour(Visitor& one, PacketReader& in) {
    House* house = OwnHouseAround(one);
    if (!house) return one.Send(64, 13);
    const bool big = in.Kind() == 62;
    // A reference, so that the loop raises the level of the house itself.
    int& level = big ? KeptOf(one).tanks.big : KeptOf(one).tanks.small;
    const int before = level;
    while (!in.AtEnd()) {
        const uint8_t slot = in.Read<uint8_t>();
        if (one.character->ItemAt(slot) != C_GasID) continue;
        // Takes no more than there is room for: with 240 in the small tank, a stack of 20 gives 10
        // and keeps 10.
        const int cans =
            std::min<int>(one.character->bag[slot].quantity, (big ? kBigTank : kSmallTank) - level);
        if (cans > 0 && TakeAt(one, slot, cans)) level += cans;
    }
    // Sent even if nothing went in, but announced only if the level has changed.
    SendTank(one, big, level != before);
}

// All or nothing: with 250 cans in the small tank and 100 in the big one, asking for 50 and 200
// returns false and leaves both as they are.
bool Burn(Visitor& owner, int ofSmall, int ofBig) {
    Tanks& tanks = KeptOf(owner).tanks;
    if (tanks.small < ofSmall || tanks.big < ofBig) return false;
    // Big comes first here, although the parameters begin with the small tank.
    tanks = {tanks.big - ofBig, tanks.small - ofSmall};
    for (const bool big : {true, false}) SendTank(owner, big);
    return true;
}

// --- What a client is told by itself

void SendBoxes(Visitor& one) {
    if (one.IsResident()) return;
    // Uses the packets that follow single changes, one for each filled place, so the client needs
    // no separate list.
    auto& boxes = KeptOf(one).boxes;
    for (const Box& box : kBoxes)
        for (const auto& [place, thing] : boxes[box.item]) SendBoxed(one, box, place);
    for (const uint16_t furniture : {kBookCase, kBookDesk})
        for (const auto& [place, thing] : boxes[furniture]) SendBlueprint(one, furniture, place, thing.item);
    for (const auto& [place, thing] : boxes[ExpBoxID]) SendMorePotions(one, place, thing, false);
}

void ShowHouse(Visitor& guest, House& house) {
    Kept& kept = house.State<Kept>();
    guest.Send(
        23, 144,
        PacketWriter().Write<int32_t>(kept.exhibit).Write<uint8_t>(1).Write<uint16_t>(VehicleOnShow(kept)));
    // Guests learn only what is on show; the stored things are for the owner.
    if (house.owner != guest.Id()) return;
    SendGarage(guest, house.Find(kGarage));
    for (const bool big : {true, false}) SendTank(guest, big);
    // Furniture and place are 0 here, as this gives just the contents of the rows. Which cupboard
    // holds a row is noted in its ContentIdxAry.
    for (const auto& [row, thing] : kept.cupboardRows)
        guest.Send(62, 41, Address(0, 0, row).WriteBytes(ThingRecord(thing)));
    for (const auto& [place, thing] : kept.carCase)
        guest.Send(62, 47, Address(0, place, place).WriteBytes(ThingRecord(thing)));
}

void FurnishRich(GameServer& server, House& house) {
    const Placing row[] = {
        {39019, 29, 27},           {39018, 31, 27},         {kBookCase, 32, 27},    {kBookDesk, 34, 27},
        {StoreBoxID, 36, 27},      {PotionBoxID, 37, 27},   {MedicalBoxID, 38, 27}, {PledgeBoxID, 39, 27},
        {IceBoxID, 40, 27},        {kGarage, 43, 27},       {39122, 41, 27},        {39123, 42, 27},
        {SpecFur_CarCase, 41, 29}, {SpecFur_Apron, 38, 30}, {39073, 39, 36},        {39121, 31, 34}};
    for (const Placing& placing : row) Furnish(server, house, placing);
    Kept& kept = house.State<Kept>();
    // Written straight into the state, past FitsGarage, so whoever changes it has to see to it
    // that nothing overlaps. Place 6 is the first of the second row.
    kept.garage = {{1, {33001, 20}}, {2, {33002, 20}}, {6, {10011}}};
    kept.boxes[kBookCase] = {{1, {34054}}};
}

// Reads the packet for TakeFromCupboard and TakeVehicle, which take plain numbers because packing
// up calls them without a packet.
template <void Take(Visitor&, uint16_t number, int place)>
void TakeOut(Visitor& one, PacketReader& in) {
    // Read in a statement of its own, since the order in which arguments are evaluated isn't
    // fixed.
    const auto number = in.Read<uint16_t>();
    Take(one, number, in.Read<uint8_t>());
}

// Where several codes lead to one handler, it tells them apart by in.Kind(), so a code can't be
// changed here alone.
const Answers kAnswers{
    {5, 9, PutBlueprint<kBookCase>},
    {5, 10, TakeBlueprint<kBookCase>},
    {5, 11, PutBlueprint<kBookDesk>},
    {5, 12, TakeBlueprint<kBookDesk>},
    {23, 132, UseExpBox},
    {62, 7, DragInGarage},
    {62, 8, DragInGarage},
    {62, 9, DragInGarage},
    {62, 12, ThrowAway},
    {62, 18, MoveTicked},
    {62, 19, MoveTicked},
    {62, 41, PutInCupboard},
    {62, 42, TakeOut<TakeFromCupboard>},
    {62, 47, PutVehicle},
    {62, 48, TakeOut<TakeVehicle>},
    {62, 49, Exhibit},
    {62, 51,
     [](Visitor& one, PacketReader&) { one.Send(62, 51, PacketWriter().Write<uint8_t>(kFourPlaces)); }},
    {62, 52, UseBox},
    {62, 62, Pour},
    {62, 63, Pour},
    {62, 55,
     [](Visitor& one, PacketReader&) { one.Send(62, 54, PacketWriter().Write<uint8_t>(kFourPlaces)); }},
};

const On kBurn{Hooks::TakeGas, Burn};
const On kEnter{Hooks::EnterGame, SendBoxes};
const On kShow{Hooks::ShowHouse, ShowHouse};
// Empties a piece before it is cleared away. It may be a cupboard or a car case, so both are tried
// at each place, and the one that doesn't apply does nothing.
const On kPackedUp{Hooks::ClearFurniture, [](Visitor& one, uint16_t number) {
                       // A reference, so the test in the loop sees what the two calls have
                       // cleared.
                       const auto& contents = OwnPiece(one, number)->ContentIdxAry;
                       for (int place = 1; place <= MaxBigCupboardNum; ++place) {
                           TakeFromCupboard(one, number, place);
                           TakeVehicle(one, number, place);
                           // Stops at the first thing that stays behind, so the owner hears of the
                           // lack of room once and not for each place.
                           if (contents[place]) return;  // there was no room
                       }
                   }};
const On kRich{Hooks::FurnishRich, FurnishRich};

}  // namespace
