// Words for tours about items.
//   same-bag          holds when the client's bag, gold and equipment are those of the server
//   same-bank         the same for the bank: its things, its rows and its gold
//   item:33001        the cell of a shown bag that holds the item
//   free:33001        the first cell of it with room for such an item
#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/types/Numbers.h"
#include "client/chars/Cplayer.h"
#include "client/items/CBankThing.h"
#include "client/items/CBankThingManage.h"
#include "client/items/CThingManage.h"
#include "client/items/TEquip.h"
#include "client/items/forms/CTCY_EquipImage.h"
#include "engine/app/Driver.h"
#include "engine/app/Target.h"
#include "engine/input/Input.h"
#include "sample/server/actions/Pets.h"
#include "sample/server/items/Bank.h"
#include "sample/server/items/Equipment.h"
#include "tour/program/Playthrough.h"

namespace {

// Checks that the client's things are those of the server, and finds the cells of the bag on the
// screen. Compare writes both sides of one thing as a line of numbers and throws at the first
// difference; SameBag and SameBank call it cell by cell, then compare the gold. PlaceOfSlot serves
// both places, which differ only in how they choose the slot.
void Compare(const std::string& where, const CBaseThing& shown, int quantity, const CarriedThing& kept) {
    // Casting to double lets fields of different types share one array and print alike.
    const auto describe = [](auto... fields) {
        return fmt::format("{}", fmt::join(std::array{double(fields)...}, " "));
    };
    // Without an item the quantity counts as 0, so a leftover number in an empty cell is no
    // difference. The other fields still count. Both lists must keep the same order, since the
    // texts are compared as a whole.
    const std::string client =
        describe(shown.ID(), shown.ID() ? quantity : 0, shown.Damage, shown.Element, shown.ElementValue,
                 shown.MagicSparId, shown.BeatLv, shown.SaddleBeatLv, shown.EnhanceLv, shown.Modeling,
                 shown.GetItemID, shown.Durable, shown.Firing, shown.AvailTime, shown.Differ);
    const std::string server =
        describe(kept.item, kept.item ? kept.quantity : 0, kept.damage, kept.element, kept.elementValue,
                 kept.spar, kept.beatLevel, kept.saddleLevel, kept.enhancement, kept.modeling, kept.madeFrom,
                 kept.used, kept.firing, kept.until, kept.differ);
    if (client != server)
        throw std::runtime_error(fmt::format("{}: the client has {}, the server {}", where, client, server));
}

void SameBag(const Driver::Words&) {
    Character& kept = *Playthrough::Current().Me().character;
    const Cplayer& me = *QZ::InGamePlayer();
    for (int slot = 1; slot < std::ssize(me.Thing); ++slot)
        Compare(fmt::format("slot {}", slot), *me.Thing[slot], me.Thing[slot]->Quant(),
                kept.bag.contains(slot) ? kept.bag.at(slot) : CarriedThing());
    // The server keeps a pet's equipment from index 0, the client from place 1: place 3 is
    // compared with equipment[2]. Worn things count as one piece.
    for (int place = 1; place < std::ssize(me.Equip); ++place) {
        Compare(fmt::format("worn {}", place), *me.Equip[place], 1, WornAt(kept, place));
        for (const Pet& pet : kept.State<Pets>().line)
            Compare(fmt::format("worn {} of pet {}", place, pet.place),
                    *me.aryFollowNpc.at(pet.place)->Equips[place], 1, pet.equipment[place - 1]);
    }
    if (me.Gold() != kept.gold)
        throw std::runtime_error(fmt::format("the client has {} gold, the server {}", me.Gold(), kept.gold));
}

void SameBank(const Driver::Words&) {
    const Bank& kept = Playthrough::Current().Me().character->State<Bank>();
    // The client sets the end: the loop stops at the first cell for which ThingAt gives nothing. A
    // cell that the server doesn't have must be empty.
    for (int cell = 1; const auto thing = CBankThingManage::ThingAt(cell); ++cell)
        Compare(fmt::format("cell {}", cell), *thing, thing->Quant(),
                kept.things.contains(cell) ? kept.things.at(cell) : CarriedThing());
    if (QZ::InGamePlayer()->BankGold != kept.gold ||
        Manager<CBankThingManage>()->CurrentReleaseLockCount() != kept.unlocks)
        throw std::runtime_error(
            fmt::format("the server's bank has {} gold and {} more rows", kept.gold, kept.unlocks));
}

// Of the bag that lies on top.
Vec2 PlaceOfSlot(int slot) {
    // Remembers that a matching cell was found though something lay over it, which decides the
    // message at the end.
    std::optional<Vec2> covered;
    for (const auto& cell : QZ::FormRoot()->GetAllBelow<CTCY_EquipImage>(false)) {
        if (cell->Item_Kind() != E_Itemkind::Body || cell->Index() != slot) continue;
        covered = Target::PixelsOf(cell->Object()).Center();
        // Two open bags can both have a cell with this index. Only the one whose centre is hit by
        // the pointer counts; otherwise the search goes on.
        if (Input::ObjectAtPixels(*covered).Get() == &cell->Object()) return *covered;
    }
    throw std::runtime_error(covered ? "that cell is covered" : "no bag that shows has such a cell");
}

// A word that is no 16-bit number ends in the exception of value().
int Item(std::string_view word) { return ParseNumber<uint16_t>(word).value(); }

const Driver::Conditions kConditions{{"same-bag", 0, SameBag}, {"same-bank", 0, SameBank}};
const Target::Places kPlaces{
    {"item", [](std::string_view item) { return PlaceOfSlot(QZ::InGamePlayer()->FindItem(Item(item), 0)); }},
    {"free", [](std::string_view item) { return PlaceOfSlot(CThingManage::FindEmpty(Item(item))); }}};

}  // namespace
