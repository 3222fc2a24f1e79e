/*
 * Converts between places on the map and blocks of the grid, and answers what movement needs to
 * know: which blocks a way of travelling may enter, where a figure faces and whether a door is in
 * reach. The two conversions belong together, as MapToBlockMap chains them to find the middle of a
 * block. Only CheckPosIsFar does more than calculate, since it also tells the player.
 */
#include "client/base/rules/MapRules.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "client/base/types/E_Block.h"
#include "client/base/types/E_Face.h"
#include "client/base/types/E_TrafficKind.h"
#include "client/base/types/gDataConst.h"
#include "client/base/ui/Tell.h"

using namespace gDataConst;

Vec2 gGameRuleFunc::BlockToMapPos(Vec2 block, bool bUseCenter) {
    const int back = bUseCenter ? C_HalfBlockSize : 0;
    // With block size S and half size H, block (2, 3) has its middle at (2S - H, H - 3S) and its
    // corner at (2S, -3S).
    return {std::floor(block.x) * C_OneBlockSize - back, back - std::floor(block.y) * C_OneBlockSize};
}

TPoint gGameRuleFunc::MapToBlockPos(Vec2 place) {
    // Rounding up makes the count start from 1: with blocks of 60, x = 60 is block 1 and 61 is
    // block 2, but exactly 0 gives 0.
    return {static_cast<int>(std::ceil(place.x / C_OneBlockSize)),
            static_cast<int>(std::ceil(std::abs(place.y) / C_OneBlockSize))};
}

std::span<const E_Block> gGameRuleFunc::GetBlockPassList(E_TrafficWay way) {
    // Static, so that the returned span stays valid.
    static constexpr E_Block kOnFoot[] = {E_Block::None, E_Block::Water};
    static constexpr E_Block kOnLand[] = {E_Block::None};
    static constexpr E_Block kAtSea[] = {E_Block::Sea, E_Block::Water};
    static constexpr E_Block kInTheAir[] = {E_Block::None, E_Block::Land, E_Block::Sea, E_Block::Water};
    switch (way) {
        case E_TrafficWay::None:
            return kOnFoot;
        case E_TrafficWay::Land:
            return kOnLand;
        case E_TrafficWay::Sea:
            return kAtSea;
        case E_TrafficWay::Sky:
            return kInTheAir;
    }
    return {};
}

bool gGameRuleFunc::CheckBlockPass(E_TrafficWay way, E_Block block) {
    const auto allowed = GetBlockPassList(way);
    return std::find(allowed.begin(), allowed.end(), block) != allowed.end();
}

E_Face gGameRuleFunc::GetDirection(E_Face before, Vec2 from, Vec2 to) {
    const int right = RoundEven(to.x) - RoundEven(from.x);
    // Map y is negative, so the absolute values make downwards positive.
    const int down = std::abs(RoundEven(to.y)) - std::abs(RoundEven(from.y));
    // The small addend prevents a division by zero and makes a purely vertical move very steep. 10
    // right and 5 down is about 0.5, a diagonal.
    const double slope = std::abs(down) / (std::abs(right) + 0.001);
    if (slope > 0.25 && slope < 2) {
        if (right < 0) return down > 0 ? E_Face::LeftDown : E_Face::LeftUp;
        return down > 0 ? E_Face::RightDown : E_Face::RightUp;
    }
    if (slope <= 0.25 && right != 0) return right > 0 ? E_Face::Right : E_Face::Left;
    if (down != 0) return down > 0 ? E_Face::Down : E_Face::Up;
    return before;
}

bool gGameRuleFunc::CheckPosIsFar(Vec2 door, Vec2 here) {
    constexpr float kReach = 170;
    constexpr int kTooFar = 40007;
    const Vec2 way = door - here;
    // Each axis counts alone, so the reach is a square: 170 by 170 away is still near, though the
    // distance is about 240.
    if (std::abs(way.x) <= kReach && std::abs(way.y) <= kReach) return false;
    Tell(kTooFar);
    return true;
}
