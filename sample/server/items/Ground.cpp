/*
 * Keeps what lies on the ground of each scene copy, in numbered slots, and lets players pick it
 * up. A ground is made when it is first asked for and filled from the scene's events; entering
 * players are then sent its slots. Drops by events or other features go through Put, which takes
 * the lowest free slot and tells everyone in the scene. Picking up frees the slot, and goods with
 * a return time are put back by a timer.
 */
#include "sample/server/items/Ground.h"

#include "client/base/data/events/SceneEvents.h"
#include "sample/server/GameServer.h"
#include "sample/server/events/Events.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/social/SocialChat.h"

namespace {

constexpr uint16_t kLastSlot = 255;

struct Lying {
    CarriedThing thing;
    uint16_t x, y;
    int backAfter = 0;  // seconds; 0 for never
};
// Carries its own scene and copy, so that Put can find the receivers without a visitor, as the
// timer in PickUp needs.
struct Ground {
    uint16_t scene;
    int32_t copy;
    std::map<uint16_t, Lying> slots;
};
// References to a map's entries stay valid while others are added, and the timers in PickUp rely
// on that.
struct Grounds {
    std::map<std::pair<uint16_t, int32_t>, Ground> all;
};

Ground& GroundOf(Visitor& one) {
    const uint16_t scene = one.character->scene;
    const auto [entry, isNew] =
        one.server.State<Grounds>().all.try_emplace({scene, one.sceneCopy}, Ground{scene, one.sceneCopy});
    // Only the first call fills it from the events, so goods that were taken don't reappear with
    // the next visitor.
    if (isNew)
        for (const auto& [slot, goods] : EventsAround(one).GoodsArray)
            entry->second.slots[slot] = {
                {goods.DBID}, Narrow<uint16_t>(goods.PosX), Narrow<uint16_t>(goods.PosY), goods.HideTime};
    return entry->second;
}

// The message names no slot: clients take the first free one, too.
bool Put(GameServer& server, Ground& ground, const Lying& lying, Dropping how) {
    // With slots 1, 2 and 4 taken, this gives 3. With all 255 taken it reaches 256 and the drop is
    // refused.
    uint16_t slot = 1;
    while (ground.slots.contains(slot)) ++slot;
    if (slot > kLastSlot) return false;
    ground.slots[slot] = lying;
    PacketWriter out;
    out.Write<uint16_t>(lying.thing.item, lying.x, lying.y)
        .Write<int32_t>(0)
        .Write<uint8_t>(how == Dropping::Falls ? 3 : 0);
    for (Visitor* one : server.InScene(ground.scene, ground.copy)) one->Send(23, 3, out);
    return true;
}

void SendGround(Visitor& one) {
    constexpr uint8_t kLies = 3;
    if (one.IsResident()) return;
    PacketWriter out;
    for (const auto& [slot, lying] : GroundOf(one).slots) {
        out.Write<uint8_t>(kLies).Write<uint16_t>(slot).Write<int32_t>(lying.thing.item);
        out.Write<uint16_t>(lying.x, lying.y).Write<int32_t>(0);
    }
    one.Send(23, 4, out);
}

// The diary lies there again for the others; nobody carries two.
void PickUp(Visitor& one, PacketReader& in) {
    constexpr int kHasIt = 1709653;
    Ground& ground = GroundOf(one);
    const auto found = ground.slots.find(Limit<uint16_t>(in.Read<int32_t>()));
    if (found == ground.slots.end()) return;
    const CarriedThing& thing = found->second.thing;
    if (Items(one).IsMissionBook(thing.item) && CountOf(one, thing.item)) return ShowText(one, kHasIt);
    if (!Give(one, thing)) return SayNoRoom(one);  // the client doesn't know how many lie there
    // Sent before the extraction, after which the iterator may no longer be used.
    one.SendToScene(23, 2, PacketWriter().Write<uint16_t>(found->first));
    const Lying taken = ground.slots.extract(found).mapped();
    // The timer holds the server, the ground and a copy of the goods, but not the visitor, who may
    // be gone by then. The copy keeps backAfter, so the goods return after the next picking, too.
    if (taken.backAfter)
        one.server.clock.After(taken.backAfter, [&server = one.server, &ground, taken] {
            Put(server, ground, taken, Dropping::Lies);
        });
}

// do drop ITEM X Y
Then Drop(Visitor& one, CommandWords& words) {
    const auto item = Narrow<uint16_t>(words.Number()), x = Narrow<uint16_t>(words.Number());
    DropThing(one, {item}, x, Narrow<uint16_t>(words.Number()), Dropping::Falls);
    return Then::GoOn;
}

const Answers kAnswers{{23, 2, PickUp}};
const On kEnter{Hooks::EnterScene, SendGround};
const EventActions kActions{{"drop", Drop}};

}  // namespace

// backAfter is left at 0, so what is dropped here doesn't come back once taken.
bool DropThing(Visitor& near, const CarriedThing& thing, uint16_t x, uint16_t y, Dropping how) {
    return Put(near.server, GroundOf(near), {thing, x, y}, how);
}

bool DropAtFeet(Visitor& one, const CarriedThing& thing) {
    constexpr int kBeside = 24, kBefore = 12;  // where nothing hides it
    if (!DropThing(one, thing, one.character->x + kBeside, one.character->y + kBefore)) return false;
    SayInChat(one, "東西放在腳邊了，點一下就能撿回來。");  // an open bag hides the ground
    return true;
}

void GiveOrDrop(Visitor& to, const CarriedThing& thing, Giving how) {
    if (Give(to, thing, how)) return;
    DropAtFeet(to, thing);
    SayNoRoom(to);
}
