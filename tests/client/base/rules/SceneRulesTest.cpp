/*
 * Checks which scene numbers belong to which class, which floors of a house are scenes, and where
 * travelling is barred. The classes are fixed ranges in the code, while the bar on travelling also
 * looks at the scene table, once one is loaded.
 */
#include <gtest/gtest.h>

#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/gTrainTicket.h"
#include "tests/client/base/data/Tables.h"

using namespace gGameRuleFunc;

namespace {

TEST(SceneRules, ClassesEndWhereTheyEnd) {
    // The functions share one signature, so one loop can test them all. The lists hold the borders
    // of the ranges and the numbers next to them, including gaps inside a class, such as 10053
    // between 10052 and 10054.
    const struct {
        bool (*isIn)(uint16_t);
        std::vector<uint16_t> in, out;
    } cases[] = {
        {IsFurSysSceneNum, {63501, 65500}, {63500, 65501, 0}},
        {IsTreasureScene, {10073, 10078}, {10072, 10079}},
        {IsTowerSceneNum, {10041, 10052, 10054, 10056, 10104, 10108}, {10040, 10053, 10057, 10103, 10109}},
        {IsDrifterScene, {10096, 10097, 10099, 10103}, {10095, 10098, 10104}},
        {CheckIsSpringGround, {0, 11045, 12556}, {11046}},
        {gTrainTicket::IsTrainScene, {13051, 13057}, {0, 13050, 13058, 13059}},
    };
    for (const auto& test : cases) {
        for (const uint16_t scene : test.in) EXPECT_TRUE(test.isIn(scene)) << scene;
        for (const uint16_t scene : test.out) EXPECT_FALSE(test.isIn(scene)) << scene;
    }
}

TEST(SceneRules, HousesHaveFloorsThatAreScenes) {
    // Just floors 2 to 4 are scenes, and their numbers aren't consecutive, so they can't be had by
    // adding the floor to a base.
    const uint16_t scenes[] = {0, 0, 10081, 10083, 10084, 0};
    for (int floor = 0; floor < 6; ++floor) EXPECT_EQ(IsFurSpecFloor(floor), scenes[floor]) << floor;
    EXPECT_FALSE(IsFurNormalFloor(-1));
}

TEST(SceneRules, TheSceneTableBarsTravellingToo) {
    // No table is loaded yet, so these answers come from the code alone; 11001 changes its answer
    // below.
    EXPECT_TRUE(IsSpecTransRestrainScene(13030));
    EXPECT_FALSE(IsSpecTransRestrainScene(11001));

    World world;
    DataMgrs::SceneData = MakeManager<CSceneDataManager>();
    // A LimitType of 4 bars travelling and 3 doesn't, though both scenes are in the table.
    ASSERT_TRUE(DataMgrs::SceneData->Load(
        FileOf<COneSceneData>({{.ID = 11001, .LimitType = 4}, {.ID = 11002, .LimitType = 3}})));
    EXPECT_TRUE(IsSpecTransRestrainScene(11001));
    EXPECT_FALSE(IsSpecTransRestrainScene(11002));
}

}  // namespace
