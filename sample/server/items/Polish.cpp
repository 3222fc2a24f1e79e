// The balls that raise the level of a saddle or a brooch.
#include "client/base/data/CItemDataManager.h"
#include "sample/server/GameServer.h"
#include "sample/server/actions/Pets.h"
#include "sample/server/items/Equipment.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/items/Things.h"

namespace {

// The slot counts from 1, while a pet's equipment array counts from 0, so 6 is read there as index
// 5.
constexpr int kAccessory = 6, kBestLevel = 200;

// The first kind of ball that matches settles it, so a saddle ball is never tried against the
// brooches.
bool Suits(const CItemDataManager& items, int ball, int worn) {
    if (items.IsSaddleUpgradeBall(ball)) return items.IsSaddle(worn);
    if (items.IsFriendbroochEnhanceBall(ball))
        return items.IsFriendbrooch(worn) || items.IsConcentricBrooch(worn);
    return items.IsDespairBroochEnhanceBall(ball) && items.IsDespairBrooch(worn);
}

void Polish(Visitor& one, PacketReader& in) {
    const auto slot = in.Read<uint8_t>(), petPlace = in.Read<uint8_t>();
    const auto& bag = one.character->bag;
    Pet* pet = one.character->State<Pets>().At(petPlace);
    // With place 0 a missing pet is no obstacle, since the player's own piece is meant then.
    if (!bag.contains(slot) || (petPlace && !pet)) return;
    CarriedThing& worn = pet ? pet->equipment[kAccessory - 1] : WornAt(*one.character, kAccessory);
    // These checks come before TakeAt, so a refusal costs no ball. Level 199 still rises to 200,
    // and 200 stops here.
    if (!Suits(Items(one), bag.at(slot).item, worn.item) || worn.saddleLevel >= kBestLevel) return;
    TakeAt(one, slot);
    ++worn.saddleLevel;
    if (!pet) return SendEquipment(one);
    PacketText piece = WornRecord(worn);
    // WornRecord writes the enhancement last and in two bytes, so cutting one byte works only
    // while that field stays at the end.
    piece.bytes.pop_back();  // this message has one byte for the enhancement
    one.Send(23, 24, PacketWriter().Write<uint8_t>(petPlace).WriteBytes(piece));
}

const Answers kAnswers{{23, 136, Polish}, {23, 138, Polish}, {23, 140, Polish}};

}  // namespace
