// Wrapping an item into a package, which remembers what is in it, and opening one.
#include "sample/server/GameServer.h"
#include "sample/server/items/Things.h"

namespace {

constexpr uint16_t kPackage = 34194, kPaper = 34200;

// Where one piece of a stack leaves, its place stays taken.
bool HasRoomInstead(Visitor& one, uint8_t slot, uint16_t item) {
    return FindRoom(one, item, one.character->bag.at(slot).quantity == 1 ? slot : 0);
}

// The package carries the wear of its content.
bool Pack(Visitor& one, uint8_t paperSlot, uint8_t slot) {
    const uint16_t item = one.character->ItemAt(slot);
    if (one.character->ItemAt(paperSlot) != kPaper || !item || item == kPaper || item == kPackage ||
        !HasRoomInstead(one, slot, kPackage))
        return false;
    TakeAt(one, paperSlot);
    CarriedThing package = *TakeAt(one, slot);
    package.madeFrom = std::exchange(package.item, kPackage);
    return Give(one, package, Giving::Silent);
}

void Open(Visitor& one, uint8_t slot) {
    if (one.character->ItemAt(slot) != kPackage) return;
    CarriedThing content = one.character->bag.at(slot);
    content.item = std::exchange(content.madeFrom, 0);
    if (!content.item) return;
    if (!HasRoomInstead(one, slot, content.item)) return SayNoRoom(one);
    TakeAt(one, slot);
    Give(one, content);
}

void PackOrOpen(Visitor& one, PacketReader& in) {
    enum { kPack = 1, kOpen };
    const auto what = in.Read<uint8_t>(), used = in.Read<uint8_t>(), slot = in.Read<uint8_t>();
    if (what == kPack) one.Send(23, 107, PacketWriter().Write<bool>(Pack(one, used, slot)));
    if (what == kOpen) Open(one, used);
}

const Answers kAnswers{{23, 112, PackOrOpen}};

}  // namespace
