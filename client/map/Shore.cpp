/*
 * Decides whether a tap near the shore ends or begins a trip by boat. StepsAshore follows the line
 * to the goal and MoveDoRecycleSeaTraffic looks around one block ahead; both recycle the boat on
 * open land. MoveDoSeaTrafficThrow looks for sea ahead and launches the first fit boat in the bag.
 * When they answer false, nothing was asked of CTrafficManage that changes the boat. Places on the
 * map count y upwards, while PointOf gives the manager a y without its sign.
 */
#include "client/map/Shore.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/rules/TrafficRules.h"
#include "client/base/types/gDataConst.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/items/CThing.h"
#include "client/map/BlockGrid.h"
#include "client/map/CMap.h"
#include "client/vehicles/CTrafficManage.h"

namespace {

constexpr int kInOtherBody = 1400169, kTapBesideBoat = 1709608;
constexpr float kBlock = gDataConst::C_OneBlockSize;

// One block on, slantwise towards the goal.
Vec2 Ahead(Vec2 from, Vec2 goal) {
    // Both axes move even when the goal lies straight ahead, since an equal coordinate counts as
    // plus.
    return from + Vec2{goal.x < from.x ? -kBlock : kBlock, goal.y < from.y ? -kBlock : kBlock};
}

// The first of the nine blocks there that is of this kind; its y counts downwards.
std::optional<Vec2> FindAround(const BlockGrid& blocks, Vec2 middle, E_Block kind) {
    // The search goes column by column from the left, so it yields the first match and not the
    // nearest.
    for (const float x : {-kBlock, 0.0f, kBlock})
        for (const float y : {-kBlock, 0.0f, kBlock})
            if (const Vec2 place{middle.x + x, y - middle.y}; blocks.AtPlace(place) == kind) return place;
    return std::nullopt;
}

TPoint PointOf(Vec2 place) { return {static_cast<int>(place.x), static_cast<int>(std::abs(place.y))}; }

bool Sails() {
    const auto player = QZ::InGamePlayer();
    return player->isTrafficTool() == E_TrafficUse::Use && player->TrafficWayKind() == E_TrafficWay::Sea;
}

bool IsSeaworthy(const CThing& thing) {
    using namespace gGameRuleFunc;
    if (Manager<CTrafficManage>()->Find(QZ::InGamePlayer()->ID(), thing.ID())) return false;
    // With a limit of 100, a Durable of 99 still passes and 100 doesn't.
    return GetTrafficWayKind(thing.ID()) == E_TrafficWay::Sea &&
           thing.Durable < GetTrafficDurable(thing.ID()) && thing.isUsed == E_TrafficUse::None;
}

}  // namespace

bool Shore::StepsAshore(const BlockGrid& blocks, Vec2 from, Vec2 goal) {
    constexpr float kAtHand = 100;
    const float far = (goal - from).Length();
    if (!Sails() || blocks.AtPlace(goal) != E_Block::None) return false;
    // The way may run up to a block past the goal, where `place` is held at the goal, so that the
    // goal gets tested too. It stays below 100 even if `far` is 200.
    for (float way = kBlock / 2; way < std::min(far + kBlock, kAtHand); way += kBlock / 2) {
        const Vec2 place = from + (goal - from) * std::min(way / far, 1.f);
        if (!blocks.IsPlaceBlocked(place, E_TrafficWay::Sea)) continue;
        // The first place closed to boats decides. If it isn't open land, something else bars the
        // way and the boat is kept.
        if (blocks.AtPlace(place) != E_Block::None) return false;
        Manager<CTrafficManage>()->SedRecycleTraffic(PointOf(place));
        return true;
    }
    return false;
}

bool Shore::MoveDoRecycleSeaTraffic(const BlockGrid& blocks, Vec2 from, Vec2 goal) {
    if (!Sails()) return false;
    const Vec2 ahead = Ahead(from, goal);
    const auto land =
        blocks.AtPlace(ahead) == E_Block::None ? FindAround(blocks, ahead, E_Block::None) : std::nullopt;
    if (land)
        Manager<CTrafficManage>()->SedRecycleTraffic(PointOf(*land));
    else if (blocks.AtPlace(goal) == E_Block::None)
        Tell(kTapBesideBoat);
    return land.has_value();
}

bool Shore::MoveDoSeaTrafficThrow(const BlockGrid& blocks, Vec2 from, Vec2 goal) {
    const auto player = QZ::InGamePlayer();
    const auto sea = FindAround(blocks, Ahead(from, goal), E_Block::Sea);
    if (player->isTrafficTool() != E_TrafficUse::None || !sea) return false;
    const auto boat = std::ranges::find_if(
        player->Thing, [](const Ref<CThing>& thing) { return thing && thing->ID() && IsSeaworthy(*thing); });
    if (boat == player->Thing.end()) return false;
    // This comes after the search of the bag, so that a player without a boat isn't told about his
    // body.
    if (player->BodyOffId) {
        Tell(kInOtherBody);
        return false;
    }
    if (!CTrafficManage::CheckPlayerCanUseTraffic((*boat)->ID())) return false;
    Manager<CTrafficManage>()->SendSerThrowAndUseTraffic(static_cast<uint8_t>(boat - player->Thing.begin()),
                                                         (*boat)->ID(), PointOf(*sea));
    return true;
}

std::optional<TPoint> Shore::NearestOpen(const CMap& map, Vec2 place, E_TrafficWay way, int reach) {
    const Rect ground = map.FrcGround();
    std::optional<TPoint> nearest;
    int least = 0;
    for (int x = -reach; x <= reach; ++x)
        for (int y = -reach; y <= reach; ++y) {
            const Vec2 there{place.x + kBlock * x, kBlock * y - std::abs(place.y)};
            // Squares of block counts are enough to compare: an offset of (3, 4) gives 25 and
            // loses to (0, 4) with 16. Asking this first spares the other lookups, as a reach of
            // 60 means 121 x 121 places.
            if ((nearest && x * x + y * y >= least) || !ground.Contains(there) ||
                CMap::CheckMapBlocked(there.x, there.y, way))
                continue;
            nearest = PointOf(there);
            least = x * x + y * y;
        }
    return nearest;
}
