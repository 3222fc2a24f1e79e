// Shelves: what the owner offers stays in his bag until a visitor has paid for it.
#include "client/base/data/CItemDataManager.h"
#include "sample/server/GameServer.h"
#include "sample/server/house/House.h"
#include "sample/server/household/Household.h"
#include "sample/server/items/Things.h"

namespace {

// Lets an owner offer things on shelves and visitors buy them. An offer is a priced copy of a
// stack, kept in the house by row, while the goods remain in the bag until Buy moves them. Since
// the bag can change meanwhile, IsOffered reports the slots on offer, and Shrink corrects or
// removes a row when something is taken from its slot. Every new or changed offer gets a new
// serial, by which Buy recognises a buyer whose view is out of date.
constexpr uint16_t kShelf = 39059;

struct Offer {
    uint16_t shelf = 0;
    uint8_t place = 0, slot = 0;
    // Copied from the bag when put up. It serves for showing and reckoning; what is handed over
    // comes from the bag itself.
    CarriedThing thing;
    // For one piece: at 12, a stack of five costs 60.
    int32_t price = 0;
    uint32_t serial = 0;  // tells it from an earlier offer in its row
};
// Of a house.
struct Offers {
    std::map<int, Offer> rows;
    uint32_t lastSerial = 0;
};

PacketWriter About(const House& house, int row) {
    return PacketWriter().Write<int32_t>(house.owner).Write<uint16_t>(row);
}

PacketText OfferRecord(const House& house, int row, const Offer& offer) {
    PacketWriter out = About(house, row);
    out.Write<uint16_t>(offer.shelf).Write<uint8_t>(offer.place, offer.slot, offer.thing.quantity);
    return out.Write<int32_t>(offer.price).WriteBytes(ThingRecord(offer.thing, offer.serial));
}

enum Refusal : uint8_t { kNotForSale = 1, kSoldOut, kNotNow, kTooPoor, kShelvesAreFull, kNoRoom };

void Refuse(Visitor& one, Refusal why) { one.Send(62, 25, PacketWriter().Write<uint8_t>(why)); }

// The caller fills in shelf, place, slot and price; the thing and the serial are added here, once
// all is checked.
void PutUp(Visitor& owner, House& house, Offer offer) {
    Offers& offers = house.State<Offers>();
    const auto& bag = owner.character->bag;
    // A slot can be on offer once, and a place of a shelf holds one offer.
    const auto clashes = [&](const auto& other) {
        return other.second.slot == offer.slot ||
               (other.second.shelf == offer.shelf && other.second.place == offer.place);
    };
    // The lowest free row, so numbers are used again: with rows 1 and 3 taken it is 2. That is why
    // an offer needs its serial too.
    int row = 1;
    while (offers.rows.contains(row)) ++row;
    if (row > gFurConst::MaxFurStallItemNum) return Refuse(owner, kShelvesAreFull);
    // The shelf is looked up with contains first, because pieces[] would add an empty piece for an
    // unknown number.
    if (!house.pieces.contains(offer.shelf) || house.pieces[offer.shelf].ID != kShelf || offer.place < 1 ||
        offer.place > 2 || offer.price < 1 || !bag.contains(offer.slot) ||
        std::ranges::any_of(offers.rows, clashes))
        return Refuse(owner, kNotForSale);
    offer.thing = bag.at(offer.slot);
    offer.serial = ++offers.lastSerial;
    SendToHouse(owner.server, house, 62, 21, OfferRecord(house, row, offers.rows[row] = offer));
}

void AskToPutUp(Visitor& one, PacketReader& in) {
    // The reads follow the layout of the packet, so their order can't change.
    Offer offer{.shelf = in.Read<uint16_t>()};
    in.Skip(2);  // the item and its quantity are those of the slot
    offer.slot = in.Read<uint8_t>();
    in.Skip(1);
    offer.price = in.Read<int32_t>();
    offer.place = in.Read<uint8_t>();
    if (House* house = OwnHouseAround(one)) PutUp(one, *house, offer);
}

// Does nothing for a row that is already gone. The extracted offer still supplies the shelf for
// the packet.
void TakeDown(GameServer& server, House& house, int row) {
    if (const auto offer = house.State<Offers>().rows.extract(row))
        SendToHouse(server, house, 62, 22, About(house, row).Write<uint16_t>(offer.mapped().shelf));
}

// Everything that can refuse comes before the first change. The owner has to be in the game too,
// as the goods lie in his bag.
void Buy(Visitor& buyer, PacketReader& in) {
    House* house = HouseAround(buyer);
    Visitor* owner = buyer.server.Find(in.Read<int32_t>());
    const int row = in.Read<uint16_t>();
    in.Skip(3);
    if (!house || !owner || owner == &buyer || house->owner != owner->Id()) return Refuse(buyer, kNotNow);
    auto& rows = house->State<Offers>().rows;
    // The same row may hold another offer by now; only the serial shows that it is the one the
    // buyer saw.
    if (!rows.contains(row) || rows[row].serial != in.Read<uint32_t>()) return Refuse(buyer, kSoldOut);
    // A copy, because its row is erased before the goods change hands.
    const Offer offer = rows[row];
    // The bag has the last word: if the slot no longer holds enough of the same item, the offer is
    // taken down instead of sold.
    const auto held = owner->character->bag.find(offer.slot);
    if (held == owner->character->bag.end() || held->second.item != offer.thing.item ||
        held->second.quantity < offer.thing.quantity) {
        TakeDown(buyer.server, *house, row);
        return Refuse(buyer, kSoldOut);
    }
    // In 64 bits, since 100 pieces at 50,000,000 make 5,000,000,000, too much for 32.
    const int64_t price = int64_t{offer.price} * offer.thing.quantity;
    if (!HasRoomFor(buyer, offer.thing.item, offer.thing.quantity)) return Refuse(buyer, kNoRoom);
    if (owner->character->gold + price > kMostGold) return Refuse(buyer, kNotNow);
    // The last of the checks, because when it succeeds the buyer has already paid.
    if (!TakeGold(buyer, price)) return Refuse(buyer, kTooPoor);
    // Gone before the goods leave the bag, so that Shrink finds no offer for the slot and doesn't
    // announce this one again.
    rows.erase(row);
    SendToHouse(buyer.server, *house, 62, 24,
                About(*house, row).Write<uint8_t>(offer.thing.quantity).Write<uint16_t>(offer.shelf));
    // Relies on the check of held above, which made sure that the slot has that many.
    Give(buyer, *TakeAt(*owner, offer.slot, offer.thing.quantity));
    GiveGold(*owner, price);
}

void ShowOffers(Visitor& to, House& house) {
    for (const auto& [row, offer] : house.State<Offers>().rows)
        to.Send(62, 21, OfferRecord(house, row, offer));
}

// His bag is a new one for the client.
void RemindOwner(Visitor& one) {
    if (House* house = FindHouse(one.server, one.Id())) ShowOffers(one, *house);
}

bool IsOffered(Visitor& owner, uint8_t slot) {
    const House* house = FindHouse(owner.server, owner.Id());
    return house && std::ranges::any_of(house->State<Offers>().rows,
                                        [=](const auto& row) { return row.second.slot == slot; });
}

// Only what is left is for sale.
void Shrink(Visitor& owner, uint8_t slot) {
    House* house = FindHouse(owner.server, owner.Id());
    if (!house) return;
    Offers& offers = house->State<Offers>();
    // One match at most, as PutUp refuses a slot that is already on offer.
    const auto found =
        std::ranges::find(offers.rows, slot, [](const auto& entry) { return entry.second.slot; });
    if (found == offers.rows.end()) return;
    auto& [row, offer] = *found;
    if (!owner.character->ItemAt(slot)) return TakeDown(owner.server, *house, row);
    offer.thing.quantity = owner.character->bag.at(slot).quantity;
    // Makes purchases of the earlier offer fail with kSoldOut, so nobody pays for a quantity he
    // hasn't seen.
    offer.serial = ++offers.lastSerial;
    SendToHouse(owner.server, *house, 62, 21, OfferRecord(*house, row, offer));
}

void StockNeighbour(GameServer& server, House& house) {
    const uint16_t shelf = Furnish(server, house, {kShelf, 39, 33});
    // PutUp copies from a bag, so the neighbour has to be there as a visitor, with something in
    // slots 2 and 3; otherwise the shelf stays empty.
    Visitor* owner = server.Find(house.owner);
    if (!owner) return;
    PutUp(*owner, house, {.shelf = shelf, .place = 1, .slot = 2, .price = 12});
    PutUp(*owner, house, {.shelf = shelf, .place = 2, .slot = 3, .price = 40});
}

const Answers kAnswers{
    {62, 21, AskToPutUp},
    {62, 22,
     [](Visitor& one, PacketReader& in) {
         if (House* house = OwnHouseAround(one)) TakeDown(one.server, *house, in.Read<uint16_t>());
     }},
    {62, 23, Buy},
};

const On kShow{Hooks::ShowHouse, ShowOffers};
const On kEnter{Hooks::EnterGame, RemindOwner};
const On kHolds{Hooks::HoldsPlace, IsOffered};
const On kTaken{Hooks::TakenFrom, Shrink};
// Offers aren't noted in the contents of the piece, so a shelf is recognised as in use by the rows
// that name it.
const On kKeeps{Hooks::KeepsInFurniture, [](GameServer&, House& house, uint16_t number) {
                    const rdRE_Furniture& piece = house.pieces.at(number);
                    return (piece.HoldsAnything() && piece.ID != gFurConst::WorkPlatformID) ||
                           std::ranges::any_of(house.State<Offers>().rows,
                                               [=](const auto& row) { return row.second.shelf == number; });
                }};
const On kRich{Hooks::FurnishRich,
               [](GameServer& server, House& house) { Furnish(server, house, {kShelf, 29, 29, 1}); }};
const On kNeighbours{Hooks::FurnishNeighbour, StockNeighbour};

}  // namespace
