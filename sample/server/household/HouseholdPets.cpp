// Those who live in a house: the pets on its beds, whom the owner's client walks about, and the maid.
#include "client/base/types/FNpcRdBuf.h"
#include "client/base/types/FixedRecord.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/gSpecialItem.h"
#include "sample/server/GameServer.h"
#include "sample/server/actions/Pets.h"
#include "sample/server/house/House.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/items/Things.h"
#include "sample/server/social/SocialChat.h"

using namespace gSpecialIDConst;

namespace {

// Lodges pets in the beds of a house, keeps the clients informed about them, and lets a maid
// change her costume. A pet leaves its owner's company for the Lodgers of the house, where it has
// a slot, and the bed's ContentIdxAry holds that slot at the pet's place; the two have to change
// together. The owner's client walks the pets and reports it, HearOfPet keeps the latest position
// and tells the others, and ShowLodgers gives it to those who come later. AskMaid touches none of
// this, only the piece of furniture and the bag.
constexpr int kBedIsFull = 1709002, kAllBedsAreFull = 1709003;

// The first byte of each 65, 15 packet, which says how the rest is to be read.
enum News : uint8_t {
    kRest = 1,
    kStroll,
    kMoves,
    kPlaces,
    kLivesHere,
    kIsGone,
    kIsOut = 8,
    kIsIn,
    kHalts,
    kSits
};

// Filled by position in PutToBed, HearOfPet and MoveIn, so the order of the fields matters. Fields
// left out there fall back to a pet that is in and has no position yet.
struct Lodger {
    Pet pet;
    uint16_t bed = 0;
    uint8_t place = 0;
    bool isOut = false;
    // Its length is also the measure for reports: HearOfPet drops those of any other size.
    PacketText standing{std::string(5, '\0')};  // direction, x and y, as the client has told them
};
struct Lodgers : std::map<int, Lodger> {};  // of a house, by slot

PacketWriter Tells(News news) { return PacketWriter().Write<uint8_t>(news); }

// Its bed, place and slot, and its record. Without `nameBytes` the name's length goes before that.
PacketText LodgerRecord(int slot, const Lodger& lodger, size_t nameBytes = 0) {
    const Pet& pet = lodger.pet;
    const auto& [strength, constitution, intelligence, wisdom, agility] = pet.attributes;
    FNpcRdBuf record{.HP = Limit<uint16_t>(pet.hp),
                     .SP = Limit<uint16_t>(pet.sp),
                     .Stg = strength,
                     .Con = constitution,
                     .Int = intelligence,
                     .Wis = wisdom,
                     .Agi = agility,
                     .Lv = pet.level,
                     .Exp = pet.experience,
                     .Faith = pet.faith,
                     .CanGrow = 1,
                     .Degree = pet.degree,
                     .m_wModelingID = pet.look};
    // The record counts skills from 1 and the pet from 0, hence the shift; entry 0 isn't written.
    // Equipment is shifted likewise.
    for (size_t i = 0; i < pet.skillLevels.size(); ++i)
        record.Skill[i + 1] = {.Lv = pet.skillLevels[i], .Exp = pet.skillExperience[i]};
    for (size_t i = 0; i < pet.equipment.size(); ++i) {
        const CarriedThing& worn = pet.equipment[i];
        record.Equip[i + 1] = {.ID = worn.item,
                               .Damage = worn.damage,
                               .Element = worn.element,
                               .ElementValue = worn.elementValue,
                               .MagicSparId = worn.spar,
                               .AvailTime = worn.until,
                               .BeatLv = worn.beatLevel,
                               .Differ = worn.differ,
                               .Modeling = worn.modeling,
                               .SaddleBeatLv = worn.saddleLevel,
                               .EnhanceLv = worn.enhancement};
    }
    PacketWriter out;
    out.Write<uint16_t>(lodger.bed).Write<uint8_t>(lodger.place, slot);
    // A copy, as it may be cut or filled up below.
    PacketText name = pet.name;
    // With 11 bytes asked for, a name of 6 gets five zero bytes and one of 14 loses its last
    // three. With 0 the name stays whole, after a byte for its length.
    nameBytes ? name.bytes.resize(nameBytes) : void(out.Write<uint8_t>(name.bytes.size()));
    return out.Write<uint16_t>(pet.npc).WriteBytes(name).WriteBytes(g_Func::StructToByteAry(record));
}

// Cuts as many bytes off the end as YuBe has, so it works only while YuBe is the last field of
// FNpcRdBuf.
PacketText LivesHere(int slot, const Lodger& lodger, bool isNew) {
    PacketText record = LodgerRecord(slot, lodger);
    record.bytes.resize(record.bytes.size() - FNpcRdBuf().YuBe.size());
    return Tells(kLivesHere).Write<bool>(isNew).WriteBytes(record);
}

// Looks for a free place and a free slot before it takes the pet, because after TakePet the pet
// exists nowhere but here. A missing bed or pet ends it silently.
void PutToBed(Visitor& one, PacketReader& in) {
    House* house = OwnHouseAround(one);
    const uint16_t number = in.Read<uint16_t>();
    rdRE_Furniture* bed = house ? OwnPiece(one, number) : nullptr;
    if (!bed) return;
    Lodgers& lodgers = house->State<Lodgers>();
    // With 0 places the first one is already too many, and the piece is reported as a full bed.
    const int places = std::min<int>(Items(one).isBedFur(bed->ID), gFurConst::MaxUtensilContent);
    // Both count from 1, since 0 in ContentIdxAry means an empty place. With slots 1 and 3 taken
    // the newcomer gets 2.
    uint8_t place = 1, slot = 1;
    while (place <= places && bed->ContentIdxAry[place]) ++place;
    while (lodgers.contains(slot)) ++slot;
    if (place > places) return ShowText(one, kBedIsFull);
    if (slot > gFurConst::MaxFurSavFNpcNum) return ShowText(one, kAllBedsAreFull);
    const auto pet = TakePet(one, in.Read<uint8_t>());
    if (!pet) return;
    // Bed and lodger name each other from here on; TakeFromBed undoes both.
    bed->ContentIdxAry[place] = slot;
    one.Send(62, 43, LodgerRecord(slot, lodgers[slot] = {*pet, number, place}));
    SendToHouse(one.server, *house, 65, 15, LivesHere(slot, lodgers[slot], true));
}

// The client names bed and place, not the slot, so the lodger is searched for. Without a match
// nothing happens.
void TakeFromBed(Visitor& one, PacketReader& in) {
    House* house = OwnHouseAround(one);
    const int bed = in.Read<uint16_t>(), place = in.Read<uint8_t>();
    if (!house) return;
    for (const auto& [slot, lodger] : house->State<Lodgers>()) {
        if (lodger.bed != bed || lodger.place != place) continue;
        // Given back before anything is removed: if GivePet returns null, the lodger simply stays.
        const Pet* pet = GivePet(one, lodger.pet);
        if (!pet) return;
        const PacketText which = PacketWriter().Write<uint16_t>(bed).Write<uint8_t>(place, slot);
        house->pieces.at(lodger.bed).ContentIdxAry[place] = 0;
        one.Send(62, 44, PacketWriter().WriteBytes(which).Write<uint8_t>(pet->place));
        SendToHouse(one.server, *house, 65, 15, Tells(kIsGone).Write<int32_t>(one.Id()).WriteBytes(which));
        // The key is copied because slot refers into the entry that goes. The loop can't continue
        // after that either, so it is left at once.
        return void(house->State<Lodgers>().erase(int{slot}));
    }
}

// Called for five kinds of report with different layouts. It changes only lodgers of the sender's
// own house, and only while he is in it.
void HearOfPet(Visitor& one, PacketReader& in) {
    enum { kStep = 3, kWereOut, kCallBack, kLetOut, kHalt, kSitDown };
    House& house = HouseOf(one.server, one.Id());
    Lodgers& lodgers = house.State<Lodgers>();
    const int what = in.Read<uint8_t>();
    if (what == kWereOut) return;                        // this server knows that better
    // Brings the slot to the front for each kind: six bytes stand before it in a step, two in a
    // halt or when sitting down, none when a pet is called back or let out.
    in.Skip(what == kStep ? 6 : what >= kHalt ? 2 : 0);  // the owner and the kind of pet
    const auto found = lodgers.find(in.Read<uint8_t>());
    if (found == lodgers.end() || !OwnHouseAround(one)) return;
    auto& [slot, lodger] = *found;
    if (what == kCallBack || what == kLetOut) {
        // Builds the lodger anew, so that standing goes back to zeros: a position from the last
        // walk means nothing for the next.
        lodger = {lodger.pet, lodger.bed, lodger.place, what == kLetOut};
        return SendToHouse(
            one.server, house, 65, 15,
            Tells(lodger.isOut ? kIsOut : kIsIn).Write<uint8_t>(slot).Write<int32_t>(one.Id()));
    }
    // Exactly five bytes, because ShowLodgers strings the positions together without lengths; a
    // longer or shorter one would shift those after it.
    if (in.Left() != lodger.standing.bytes.size()) return;
    lodger.standing = in.ReadRest();
    // The owner's client has already done what it reports, so only the others hear of it. They get
    // the position with a step, but just the slot for a halt or sitting down.
    one.SendToOthers(65, 15,
                     what == kStep ? Tells(kMoves)
                                         .Write<uint8_t>(house.pieces.at(lodger.bed).FloorIdx, slot)
                                         .WriteBytes(lodger.standing)
                                   : Tells(what == kHalt ? kHalts : kSits).Write<uint8_t>(slot));
}

// The owner gets records with names of a fixed 11 bytes, guests the shorter form, not marked as
// new. Positions follow after all the lodgers, as they refer to them by slot.
void ShowLodgers(Visitor& guest, House& house) {
    const bool own = house.owner == guest.Id();
    PacketWriter places;
    int count = 0;
    for (const auto& [slot, lodger] : house.State<Lodgers>()) {
        own ? guest.Send(62, 63, LodgerRecord(slot, lodger, 11))
            : guest.Send(65, 15, LivesHere(slot, lodger, false));
        // Collected apart, because the count goes before the positions and is known only after the
        // loop.
        if (lodger.isOut) places.Write<uint8_t>(slot).WriteBytes(lodger.standing), ++count;
    }
    guest.Send(65, 15, Tells(kPlaces).Write<uint8_t>(count).WriteBytes(places));
    guest.Send(65, 15, Tells(own ? kStroll : kRest));
}

// --- The maid

void AskMaid(Visitor& one, PacketReader& in) {
    // The client's code is the index: the maid she becomes and the item that is used up for it.
    // Codes 0 and 1 cost the same item.
    constexpr std::pair<uint16_t, uint16_t> kCostumes[] = {
        {MaidPlusID, Clothe_Maid}, {MaidSummerID, Clothe_Maid}, {MaidRabbitID, 34176}, {MaidCatID, 34177}};
    const uint8_t number = in.Read<uint8_t>(), code = in.Read<uint8_t>(), slot = in.Read<uint8_t>();
    rdRE_Furniture* maid = OwnHouseAround(one) ? OwnPiece(one, number) : nullptr;
    if (!maid || !Items(one).IsMaidFur(maid->ID)) return one.Send(76, gFurConst::Maid_Canncel);
    // The other requests change nothing here and are answered with their own kind.
    if (in.Kind() != gFurConst::Maid_AlterCostume) return one.Send(76, in.Kind());
    const auto& bag = one.character->bag;
    if (code >= std::size(kCostumes) || !bag.contains(slot) || bag.at(slot).item != kCostumes[code].second)
        return one.Send(76, gFurConst::Maid_Canncel);
    TakeAt(one, slot);
    // Only the ID changes; the piece keeps its number, so it remains the same maid to the client.
    maid->ID = kCostumes[code].first;
    one.Send(76, in.Kind(), PacketWriter().Write<uint8_t>(number).Write<uint16_t>(maid->ID));
}

// Animals make nothing, so an apprentice lives here.
void MoveIn(GameServer& server, House& house) {
    constexpr uint16_t kDoubleBed = 39012, kApprentice = 11290;
    Furnish(server, house, {MaidPlusID, 33, 34});
    const uint16_t bed = Furnish(server, house, {kDoubleBed, 34, 29});
    // Without a bed the lodger would point at a piece that isn't there.
    if (!bed) return;
    Pet apprentice{.npc = kApprentice,
                   .name = GTransWordsFunc::ToLocalStr("小學徒"),
                   .faith = 90,
                   .attributes = {3, 3, 3, 3, 3}};
    // The maxima are asked of the pet itself, so they come after its other values are set.
    apprentice.hp = apprentice.MaxHp();
    apprentice.sp = apprentice.MaxSp();
    // Does by hand what PutToBed does: slot 1 names place 1 of the bed, and that place names slot
    // 1. It would replace a lodger already in slot 1.
    house.State<Lodgers>()[1] = {apprentice, bed, 1};
    house.pieces[bed].ContentIdxAry[1] = 1;
}

const Answers kAnswers{{62, 43, PutToBed}, {62, 44, TakeFromBed}, {65, 13, HearOfPet},
                       {76, 1, AskMaid},   {76, 2, AskMaid},      {76, 3, AskMaid}};

const On kShow{Hooks::ShowHouse, ShowLodgers};
const On kRich{Hooks::FurnishRich, MoveIn};

}  // namespace
