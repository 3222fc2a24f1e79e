// Bags, boxes and chests: they go, and something else comes.
#include "client/base/types/gSpecialItem.h"
#include "sample/server/GameServer.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/items/Things.h"
#include "sample/server/shop/ShopLuckyBags.h"

namespace {

using Contents = std::vector<std::pair<uint16_t, int>>;

Contents ContentsOf(Visitor& one, uint16_t item) {
    if (const uint16_t inside = Items(one).GetPresentID(item)) return {{inside, 1}};
    if (Items(one).IsLuckyBag(item)) return {DrawFromLuckyBag(one)};
    if (item == gSpecialIDConst::GoldenChest) return {{10011, 1}, {33003, 5}};
    constexpr uint16_t kTreats[] = {33001, 33002, 33006};
    return {{33210, 3}, {kTreats[one.server.Chance("presents").Roll(0, 2)], 5}};
}

// All or nothing: it is tried on a copy of the bag first.
void Unpack(Visitor& one, uint8_t slot, uint8_t keySlot = 0) {
    auto& bag = one.character->bag;
    // Drawn once, before the trial, so that what is tested for room is also what is given.
    const Contents contents = ContentsOf(one, bag.at(slot).item);
    const auto before = bag;
    // A place becomes free only when its last piece goes: one from a stack of 3 leaves 2, which
    // still cover their cells. A key slot of 0 means that no key is used up.
    for (const uint8_t used : {slot, keySlot})
        if (used && --bag.at(used).quantity == 0) bag.erase(used);
    const bool fits = HasRoomFor(one, contents);
    // The bag is whole again before TakeAt does the real taking, because TakeAt also tells the
    // client and calls Hooks::TakenFrom.
    bag = before;
    if (!fits) return SayNoRoom(one);
    TakeAt(one, slot);
    // Without a key this asks for place 0. Places count from 1, so TakeAt finds nothing there and
    // changes nothing.
    TakeAt(one, keySlot);
    for (const auto& [item, quantity] : contents) Give(one, item, quantity);
}

void Open(Visitor& one, PacketReader& in) {
    using namespace gSpecialIDConst;
    constexpr uint16_t kGiftBag = 34171;
    const auto slot = in.Read<uint8_t>(), keySlot = in.Read<uint8_t>();
    const auto& bag = one.character->bag;
    const auto itemAt = [&](uint8_t at) { return bag.contains(at) ? bag.at(at).item : 0; };
    if (itemAt(slot) == GoldenChest) {
        // A chest without a fitting key stays shut, and no message is sent.
        if (itemAt(keySlot) == GoldenKey || itemAt(keySlot) == GoldenKey2) Unpack(one, slot, keySlot);
    } else if (itemAt(slot) == kGiftBag || Items(one).IsLuckyBag(itemAt(slot))) {
        Unpack(one, slot);
    } else if (itemAt(slot)) {
        // What is neither chest nor bag goes to the features that listen to UseItem, Unwrap among
        // them.
        Hooks::UseItem(one, slot, 0);
    }
}

bool Unwrap(Visitor& one, uint8_t slot, uint8_t) {
    // False leaves the item to other listeners. The place must hold something, since at() throws
    // for an empty one.
    if (!Items(one).GetPresentID(one.character->bag.at(slot).item)) return false;
    Unpack(one, slot);
    return true;
}

const Answers kAnswers{{23, 74, Open}, {23, 75, Open}, {23, 128, Open}};
const On kUnwrap{Hooks::UseItem, Unwrap, 50};

}  // namespace
