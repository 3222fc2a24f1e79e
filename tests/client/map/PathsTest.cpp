/*
 * Checks the three ways of finding a path over a grid of blocks: the straight line, the wave
 * search for short distances and the A* search for long ones. The first two answer at once. The
 * third reports its path to a callback and may need many frames, so its fixture steps a world and
 * gathers the paths that arrive. Blocks are counted from 1 and are 20 units wide; only the
 * straight line works with places, whose y is negative.
 */
#include <gmock/gmock.h>

#include "client/map/CAStarPathSearch.h"
#include "client/map/WaveSearch.h"
#include "engine/core/World.h"

// Lets failed checks print points readably. GoogleTest finds it through the type's namespace, so
// it has to stay outside the unnamed one.
void PrintTo(const TPoint& point, std::ostream* out) { *out << point.ToString(); }

namespace {

using Path = std::vector<TPoint>;
constexpr auto kOnFoot = E_TrafficWay::None;

void Fill(BlockGrid& grid, TPoint first, TPoint last, E_Block kind = E_Block::Land) {
    for (int x = first.x; x <= last.x; ++x)
        for (int y = first.y; y <= last.y; ++y) grid.Set({x, y}, kind);
}

TEST(Blocks, AStraightLineEndsAtWhatItsTravellerCannotEnter) {
    BlockGrid grid(20, 3);
    grid.Set({4, 1}, E_Block::Water);
    // The water covers x 60 to 80 and the wall x 140 to 160.
    grid.Set({8, 1}, E_Block::Land);
    const struct {
        Vec2 from, to;
        E_TrafficWay way;
        bool open;
        Vec2 last;
    } cases[] = {
        {{10, -10}, {103, -3}, kOnFoot, true, {110, -10}},              // the middle of the goal's block
        {{10, -10}, {115, -10}, E_TrafficWay::Land, false, {55, -10}},  // a car doesn't wade
        {{10, -10}, {190, -10}, kOnFoot, false, {130, -10}},
        {{10, -10}, {190, -10}, E_TrafficWay::Sky, true, {190, -10}},
        {{15, -10}, {25, -10}, kOnFoot, true, {15, -10}},      // too short to count
        {{150, -10}, {250, -10}, kOnFoot, false, {150, -10}},  // from within the wall
    };
    // The stops lie at multiples of 15 from the start: 10 + 3 * 15 = 55, and the next would be 70,
    // in the water; 10 + 8 * 15 = 130, and the next would be 145, in the wall.
    for (const auto& [from, to, way, open, last] : cases) {
        Vec2 reached;
        EXPECT_EQ(grid.IsLineOpen(from, to, way, reached), open) << to.x;
        EXPECT_EQ(TPoint::Round(reached), TPoint::Round(last)) << to.x;
    }
    EXPECT_TRUE(grid.IsBlocked({0, 1}, kOnFoot));
    // Blocks outside the grid count as closed on either side, whereas a place slightly left of it,
    // as in the next line, does not.
    EXPECT_TRUE(grid.IsBlocked({900, 1}, kOnFoot));
    EXPECT_FALSE(grid.IsPlaceBlocked({-5, -50}, kOnFoot));
}

TEST(Waves, ReachAlongACorridorFor38Blocks) {
    BlockGrid grid(60, 1);
    EXPECT_EQ(WaveSearch::FindPath(grid, {5, 1}, {15, 1}, kOnFoot), (Path{{6, 1}, {14, 1}}));
    // A path leaves out the start and the goal, so between neighbours nothing remains. An empty
    // path therefore doesn't always mean that there is no way.
    EXPECT_EQ(WaveSearch::FindPath(grid, {5, 1}, {6, 1}, kOnFoot), Path{});
    EXPECT_EQ(WaveSearch::FindPath(grid, {5, 1}, {43, 1}, kOnFoot), (Path{{6, 1}, {42, 1}}));
    EXPECT_EQ(WaveSearch::FindPath(grid, {5, 1}, {44, 1}, kOnFoot), Path{});
    grid.Set({5, 1}, E_Block::Land), grid.Set({15, 1}, E_Block::Land);  // start and goal may be closed
    EXPECT_EQ(WaveSearch::FindPath(grid, {5, 1}, {15, 1}, kOnFoot), (Path{{6, 1}, {14, 1}}));
    // The goal is 34 blocks away and within reach, so only this wall in a corridor one block high
    // can empty the path.
    grid.Set({35, 1}, E_Block::Land);  // however far from the start
    EXPECT_EQ(WaveSearch::FindPath(grid, {6, 1}, {40, 1}, kOnFoot), Path{});
}

TEST(Waves, LeadRoundAWallAndCutOnlyOpenCorners) {
    BlockGrid grid(30, 30);
    EXPECT_EQ(WaveSearch::FindPath(grid, {2, 2}, {10, 10}, kOnFoot), (Path{{3, 2}, {10, 9}}));
    Fill(grid, {4, 4}, {5, 5});
    Fill(grid, {12, 1}, {12, 14});
    Path path = WaveSearch::FindPath(grid, {8, 8}, {16, 8}, kOnFoot);
    EXPECT_EQ(path, (Path{{9, 8}, {11, 8}, {11, 15}, {16, 15}, {16, 9}}));
    WaveSearch::DoShrinkSameLinePts(grid, path, kOnFoot);
    // The corner at 11, 8 goes, because the line from 9, 8 to 11, 15 is open. The others stay: a
    // line from 11, 15 to 16, 9 would cut through the wall in column 12.
    EXPECT_EQ(path, (Path{{9, 8}, {11, 15}, {16, 15}, {16, 9}}));
}

class AStar : public testing::Test {
protected:
    void Start(const BlockGrid& grid, TPoint start, TPoint goal) {
        // The search gets a copy of the grid, so later changes to the test's own grid don't reach
        // a search that is already running.
        search->GetPath(
            std::make_shared<BlockGrid>(grid), start, goal, kOnFoot,
            CAStarPathSearch::Found::Do(search.Get(), [this](const Path& path) { found.push_back(path); }));
    }
    int Finish() {
        int frames = 0;
        for (; search->IsSearching(); ++frames) world.Step();
        return frames;
    }
    // Declared before the search, because members are built in this order and the search's object
    // is created in a world.
    World world;
    Ref<CAStarPathSearch> search = SceneObject::Create("Game")->Add<CAStarPathSearch>();
    std::vector<Path> found;
};

TEST_F(AStar, GivesLegsOfAtMost20Blocks) {
    BlockGrid corner(2, 2);
    corner.Set({1, 2}, E_Block::Land), corner.Set({2, 1}, E_Block::Land);
    Start(BlockGrid(50, 3), {1, 2}, {46, 2});
    Start(BlockGrid(5, 5), {3, 3}, {3, 3});
    // Both blocks beside the diagonal are closed, and the step between the corners is allowed all
    // the same.
    Start(corner, {1, 1}, {2, 2});
    Start(corner, {1, 1}, {3, 2});  // outside
    // No frame has passed, so searches as short as these report before GetPath returns. A failure
    // is reported too, as an empty path.
    EXPECT_THAT(found, testing::ElementsAre(Path{{1, 2}, {21, 2}, {41, 2}, {46, 2}}, Path{{3, 3}, {3, 3}},
                                            Path{{1, 1}, {2, 2}}, Path{}));
}

TEST_F(AStar, ALongWayTakesSeveralFramesAndYieldsToANewerOne) {
    BlockGrid winding(201, 201);  // longer than 16 bits could count
    // Walls stand in the even columns, with their gap by turns in row 201 and row 1. The way winds
    // through 101 corridors of about 200 steps each, some 20,000 in all.
    for (int x = 2; x < 201; x += 2) Fill(winding, {x, x % 4 ? 1 : 2}, {x, x % 4 ? 200 : 201});
    Start(winding, {1, 1}, {201, 201});
    EXPECT_GE(Finish(), 20);
    ASSERT_EQ(found.size(), 1u);
    for (const TPoint block : found[0]) EXPECT_EQ(winding.At(block), E_Block::None);
    EXPECT_EQ(found[0].back(), (TPoint{201, 201}));

    found.clear();
    Start(winding, {1, 1}, {201, 201});
    // Replaces the long search at once. The steps that follow give the old one time to report,
    // which it must not do.
    Start(winding, {1, 1}, {1, 3});
    for (int i = 0; i < 50; ++i) world.Step();
    // Closes the gap of the wall in column 100, so the goal is cut off. It has to happen before
    // Start takes its copy.
    winding.Set({100, 1}, E_Block::Land);
    Start(winding, {1, 1}, {201, 201});
    Finish();
    EXPECT_THAT(found, testing::ElementsAre(Path{{1, 1}, {1, 3}}, Path{}));
}

}  // namespace
