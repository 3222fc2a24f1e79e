/*
 * Checks the rules for places on a map: the change between map positions and blocks, which blocks
 * can be passed, the way a figure faces, how near a door must be, and how a speed level is read.
 * Blocks measure 20 by 20 and y falls towards the lower edge of the map. Most cases sit right at a
 * border, where rounding decides.
 */
#include <gtest/gtest.h>

#include "client/base/rules/MapRules.h"
#include "client/base/types/E_Block.h"
#include "client/base/types/E_Face.h"
#include "client/base/types/E_TrafficKind.h"
#include "client/base/ui/CFlyMsgManager.h"
#include "engine/core/World.h"

using namespace gGameRuleFunc;

namespace {

TEST(MapRules, BlocksCountFromOneAndOwnTheirRightAndLowerEdges) {
    // 40 / 20 is exactly 2 and stays in block 2, while 40.5 already belongs to block 3. The sign
    // of y doesn't matter, and 0 gives block 0.
    EXPECT_EQ(MapToBlockPos({40, -40}), (TPoint{2, 2}));
    EXPECT_EQ(MapToBlockPos({40, 40}), (TPoint{2, 2}));
    EXPECT_EQ(MapToBlockPos({40.5f, -0.1f}), (TPoint{3, 1}));
    EXPECT_EQ(MapToBlockPos({0, 0}), (TPoint{0, 0}));

    // Without the flag the result is the right lower corner of the block, with it the middle, 10
    // back in both directions. Fractions of a block are cut off first: 2.7 and 3.2 count as 2 and
    // 3.
    EXPECT_EQ(BlockToMapPos(TPoint{2, 2}, false), (Vec2{40, -40}));
    EXPECT_EQ(BlockToMapPos(TPoint{2, 2}, true), (Vec2{30, -30}));
    EXPECT_EQ(BlockToMapPos(Vec2{2.7f, 3.2f}, true), (Vec2{30, -50}));

    // Moves a position to the middle of its block, so a position already there stays where it is.
    EXPECT_EQ(MapToBlockMap({41, -39}), (Vec2{50, -30}));
    EXPECT_EQ(MapToBlockMap({50, -30}), (Vec2{50, -30}));
}

TEST(MapRules, AWayOfTravellingLeadsOverItsBlocks) {
    EXPECT_TRUE(CheckBlockPass(E_TrafficWay::None, E_Block::Water));
    EXPECT_FALSE(CheckBlockPass(E_TrafficWay::None, E_Block::Sea));
    EXPECT_FALSE(CheckBlockPass(E_TrafficWay::Land, E_Block::Water));
    EXPECT_TRUE(CheckBlockPass(E_TrafficWay::Sea, E_Block::Sea));
    EXPECT_TRUE(CheckBlockPass(E_TrafficWay::Sky, E_Block::Land));
    EXPECT_FALSE(CheckBlockPass(E_TrafficWay::Sky, E_Block::Sky));
    // A value outside the enumeration gets an empty list, so it leads nowhere.
    EXPECT_TRUE(GetBlockPassList(static_cast<E_TrafficWay>(9)).empty());
}

// The slope decides between straight and diagonal: 1 down on 4 across is still Right, and 26 on
// 100 is RightDown. Positions are rounded before they are compared, and Max means that no
// direction results.
TEST(MapRules, FiguresLookWhereTheyGo) {
    using enum E_Face;
    const struct {
        Vec2 from, to;
        E_Face face;
    } cases[] = {
        {{0, 0}, {10, -10}, RightDown},  {{10, -10}, {0, 0}, LeftUp},
        {{0, -10}, {10, 0}, RightUp},    {{10, 0}, {0, -10}, LeftDown},
        {{0, 0}, {10, -2}, Right},       {{0, 0}, {-10, 0}, Left},
        {{0, 0}, {1, -30}, Down},        {{0, -30}, {0, 0}, Up},
        {{0, 0}, {4, -1}, Right},  // a quarter up or down is still sideways
        {{0, 0}, {100, -26}, RightDown}, {{0, 0}, {0.4f, -0.4f}, Max},  // the same place
        {{2.5f, 0}, {2, 0}, Max},                                       // halves go to the even neighbour
        {{3.5f, 0}, {3, 0}, Left},
    };
    for (const auto& test : cases)
        EXPECT_EQ(GetDirection(Max, test.from, test.to), test.face) << test.to.x << "," << test.to.y;
}

TEST(MapRules, DoorsOpenFromNearby) {
    World world;
    SceneObject::Create("UI Root_Form");
    SceneObject::Create("Game")->Add<CFlyMsgManager>();
    // The message isn't looked for at once but after 30 frames, which give it time to appear.
    const auto said = [&world] {
        for (int frame = 0; frame < 30; ++frame) world.Step();
        return static_cast<bool>(World::Find("FlyMsgPanel/Msg"));
    };
    // The distance counts for each axis by itself: 170 on both is still near, though the straight
    // line is about 240. Half a unit more on one axis is too far, and the player is told so.
    EXPECT_FALSE(CheckPosIsFar({170, -170}, {}));
    EXPECT_FALSE(said());
    EXPECT_TRUE(CheckPosIsFar({0, -170.5f}, {}));
    EXPECT_TRUE(said());
}

TEST(MapRules, TheUpperBitsOfASpeedLevelCount) {
    // The lowest three bits are dropped: 40 >> 3 is 5, times 1.5 is 7.5. Levels below 8 therefore
    // give 0.
    EXPECT_EQ(SpeedLevelToReal(40, 1.5), 7.5);
    EXPECT_EQ(SpeedLevelToReal(7, 2), 0);
    EXPECT_EQ(SpeedLevelToReal(255, 1), 31);
}

}  // namespace
