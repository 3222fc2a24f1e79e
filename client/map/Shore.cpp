#include "client/map/Shore.h"

#include "client/base/app/QZ.h"
#include "client/base/rules/TrafficRules.h"
#include "client/base/types/gDataConst.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/items/CThing.h"
#include "client/map/BlockGrid.h"

namespace {

constexpr int kInOtherBody = 1400169;
constexpr float kBlock = gDataConst::C_OneBlockSize;

// One block on, slantwise towards the goal.
Vec2 Ahead(Vec2 from, Vec2 goal) {
    return from + Vec2{goal.x < from.x ? -kBlock : kBlock, goal.y < from.y ? -kBlock : kBlock};
}

// The first of the nine blocks there that is of this kind; its y counts downwards.
std::optional<Vec2> FindAround(const BlockGrid& blocks, Vec2 middle, E_Block kind) {
    for (const float x : {-kBlock, 0.0f, kBlock})
        for (const float y : {-kBlock, 0.0f, kBlock})
            if (const Vec2 place{middle.x + x, y - middle.y}; blocks.AtPlace(place) == kind) return place;
    return std::nullopt;
}

bool IsSeaworthy(const CThing& thing) {
    using namespace gGameRuleFunc;
    // TODO(vehicles): and CTrafficManage::FindIndex(the player's ID, the item, false) is below 1
    return GetTrafficWayKind(thing.ID()) == E_TrafficWay::Sea &&
           thing.Durable < GetTrafficDurable(thing.ID()) && thing.isUsed == E_TrafficUse::None;
}

}  // namespace

bool Shore::MoveDoRecycleSeaTraffic(const BlockGrid& blocks, Vec2 from, Vec2 goal) {
    const auto player = QZ::InGamePlayer();
    if (player->isTrafficTool() != E_TrafficUse::Use || player->TrafficWayKind() != E_TrafficWay::Sea)
        return false;
    if (blocks.AtPlace(Ahead(from, goal)) != E_Block::None) return false;
    const auto land = FindAround(blocks, Ahead(from, goal), E_Block::None);
    // TODO(vehicles): CTrafficManage's m_v3ThrowPos = *land, then SedRecycleTraffic()
    return land.has_value();
}

bool Shore::MoveDoSeaTrafficThrow(const BlockGrid& blocks, Vec2 from, Vec2 goal) {
    const auto player = QZ::InGamePlayer();
    const auto sea = FindAround(blocks, Ahead(from, goal), E_Block::Sea);
    if (player->isTrafficTool() != E_TrafficUse::None || !sea) return false;
    const auto boat = std::ranges::find_if(
        player->Thing, [](const Ref<CThing>& thing) { return thing && thing->ID() && IsSeaworthy(*thing); });
    if (boat == player->Thing.end()) return false;
    if (player->BodyOffId) {
        Tell(kInOtherBody);
        return false;
    }
    // TODO(vehicles): false unless CTrafficManage::CheckPlayerCanUseTraffic(the item, player, true); else
    // m_v3ThrowPos = *sea and SendSerThrowAndUseTraffic(the boat's slot, the item)
    return true;
}
