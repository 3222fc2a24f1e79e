// Teleport items, and the compasses that remember places.
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CTransferPointData.h"
#include "sample/server/GameServer.h"
#include "sample/server/events/Missions.h"
#include "sample/server/items/Things.h"

namespace {

constexpr uint16_t kWalkingMap = 34163, kFirefly = 34169, kPaperCrane = 34435;
constexpr std::array<uint16_t, 3> kCompasses{34006, 34195, 34373};  // for one, two and three places
constexpr uint16_t kLodestone = 37257, kMuddyBoots = 25090, kBlossomShoes = 25091;

// Belongs to the character and not to the compass, so the places outlast an upgrade. The keys are
// the places of a compass, from 1.
struct Remembered {
    struct Place {
        uint16_t scene, x, y;
    };
    std::map<uint8_t, Place> places;
};

// 0 for what is no compass.
int PlacesOf(uint16_t item) {
    // The position in the list plus one: 34195 is the second, so it has two places.
    const auto found = std::ranges::find(kCompasses, item);
    return found == kCompasses.end() ? 0 : static_cast<int>(found - kCompasses.begin()) + 1;
}

// The map is good for many journeys, the others for one.
void Teleport(Visitor& one, PacketReader& in) {
    const auto& point = one.server.Table<CTransferPointData>().GetData(in.Read<uint8_t>());
    const auto slot = in.Read<uint8_t>();
    const uint16_t item = one.character->ItemAt(slot);
    // All is checked before the item is used up, so a request that fails costs nothing.
    if (!point.SceneID || (item != kWalkingMap && item != kPaperCrane && !CItemDataManager::IsAlderfly(item)))
        return;
    if (item == kWalkingMap)
        UseOnce(one, slot);
    else
        TakeAt(one, slot);
    one.MoveTo(point.SceneID, point.MapX, point.MapY);
}

void SendPlace(Visitor& one, uint8_t index, const Remembered::Place& place) {
    one.Send(74, 1, PacketWriter().Write<uint8_t>(index).Write<uint16_t>(place.scene, place.x, place.y));
}

// The place of a compass that a request names; 0 when that has no such place.
uint8_t ReadIndex(const Visitor& one, PacketReader& in) {
    const int places = PlacesOf(one.character->ItemAt(in.Read<uint8_t>()));
    const auto index = in.Read<uint8_t>();
    // For a compass with two places, an index of 3 becomes 0. A 0 that was sent stays 0, and
    // nothing is ever stored under it.
    return index <= places ? index : 0;
}

void Locate(Visitor& one, PacketReader& in) {
    Character& here = *one.character;
    // In a copy of a scene nothing is remembered: a Place holds no copy and couldn't lead back
    // there.
    if (const uint8_t index = ReadIndex(one, in); index && one.sceneCopy == 0)
        SendPlace(one, index, here.State<Remembered>().places[index] = {here.scene, here.x, here.y});
}

void Deliver(Visitor& one, PacketReader& in) {
    const auto& places = one.character->State<Remembered>().places;
    // The compass isn't used up, but it must have the place that is asked for, even if the
    // character remembers it.
    if (const auto found = places.find(ReadIndex(one, in)); found != places.end())
        one.MoveTo(found->second.scene, found->second.x, found->second.y);
}

void Upgrade(Visitor& one, PacketReader& in) {
    const auto stone = in.Read<uint8_t>(), compass = in.Read<uint8_t>();
    const size_t places = PlacesOf(one.character->ItemAt(compass));
    // The compass for three places is the last, so there is nothing to make of it.
    if (one.character->ItemAt(stone) != kLodestone || places == 0 || places == kCompasses.size()) return;
    // As places counts from 1 and the list from 0, this is the next compass: one place leads to
    // kCompasses[1], 34195. It is given first, so that stone and old compass stay in the bag when
    // that fails.
    if (!Give(one, kCompasses[places])) return;
    TakeAt(one, stone);
    TakeAt(one, compass);
}

void SendPlaces(Visitor& one) {
    for (const auto& [index, place] : one.character->State<Remembered>().places) SendPlace(one, index, place);
}

void Furnish(Visitor& one) {
    for (const uint16_t item : {kWalkingMap, kCompasses.back(), kMuddyBoots}) Give(one, item);
    one.character->equipment[4] = kBlossomShoes;
}

const Answers kAnswers{{23, 89, Teleport}, {74, 1, Locate}, {74, 2, Deliver}, {74, 4, Upgrade}};
const On kEnter{Hooks::EnterGame, SendPlaces};
// The mark of a scene serves as the number of a mission, which the first arrival finishes. Scenes
// without a mark have 0.
const On kArrive{Hooks::Arrive, [](Visitor& one) {
                     const uint16_t mark =
                         one.server.Table<CTransferPointData>().SceneIDToMarkID(one.character->scene);
                     if (mark && !IsMissionDone(one, mark)) FinishMission(one, mark);
                 }};
const On kRich{Hooks::PrepareRich, Furnish};
const On kDemo{Hooks::PrepareDemo, [](Visitor& one) { Give(one, kFirefly, 10); }};

}  // namespace
