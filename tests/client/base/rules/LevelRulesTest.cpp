/*
 * Checks the arithmetic of experience, life, enhancement and VIP grades against numbers that can
 * be worked out by hand. Much of it takes its constants from a formula record, which Use packs
 * into a table and loads into the shared DataMgrs, where the rules find it. A test that needs the
 * record must therefore call Use first.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "client/base/data/CFormulaDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/rules/LevelRules.h"
#include "tests/client/base/data/Tables.h"

using namespace gGameRuleFunc;

namespace {

class LevelRules : public testing::Test {
protected:
    // An ASSERT leaves only this function: after a failed load the test is marked as failed but
    // still runs on.
    static void Use(const COneFormulaData& formula) {
        DataMgrs::FormulaData = MakeManager<CFormulaDataManager>();
        ASSERT_TRUE(DataMgrs::FormulaData->Load(FileOf<COneFormulaData>({formula})));
    }
    World m_world;
};

TEST_F(LevelRules, WithoutAFormulaNothingIsWorthAnything) {
    EXPECT_EQ(GetUpExp(10, 0), 0);
    EXPECT_EQ(GetNeedTExp(10, 1), 0);
    EXPECT_EQ(GetExpBarPercent(10, 10, 0), 0);
    EXPECT_EQ(CalcMaxHp(10, 10, 10, 10, 10), 0);
}

// A level costs level^2 + 50 with this formula. Levels 1 to 10 add up to 385 + 500 = 885, so 885
// is just enough for level 10 and 884 is not.
TEST_F(LevelRules, ExperienceAddsUpToLevels) {
    Use({.aW31 = 2, .aExtraExp = 50});
    EXPECT_EQ(GetUpExp(1, 0), 51);
    EXPECT_EQ(GetNeedTExp(0, 0), 0);
    const int ten = static_cast<int>(GetNeedTExp(10, 0));
    EXPECT_EQ(ten, 10 * 50 + 385);
    EXPECT_EQ(GetLv(ten, 0, 1), 10);
    EXPECT_EQ(GetLv(ten - 1, 0, 1), 9);
    EXPECT_EQ(GetLv(0, 0, 10), 9);  // it only climbs
    EXPECT_EQ(GetLv(2'000'000'000, 0, 1), GetMaxLv(0));
    EXPECT_FLOAT_EQ(GetExpBarPercent(ten, 10, 0), 0);
    // Level 11 costs 121 + 50 = 171, so 57 points beyond level 10 fill a third of the bar.
    EXPECT_FLOAT_EQ(GetExpBarPercent(ten + 57, 10, 0), 57 / 171.f);

    EXPECT_EQ(GetSkillUpExp(1), 0);
    EXPECT_EQ(GetSkillLvNeedExp(3), 54 + 59);
}

TEST_F(LevelRules, TheRebornNeedMore) {
    Use({.aW31 = 2, .aExtraExp = 50});
    // The power 3.3 replaces the 2 of the formula. Up to level 150 the extra 50 is added; above it
    // comes (level - 150)^4.9 instead, which is 1 for level 151.
    EXPECT_EQ(GetUpExp(150, 1), std::lround(std::pow(150, 3.3) + 50));
    EXPECT_EQ(GetUpExp(151, 1), std::lround(std::pow(151, 3.3) + 1));
    EXPECT_EQ(GetUpExp(160, 2), std::lround(std::pow(160, 3.3) + std::pow(10, 4.9)));
    // 105^4.9 is about 8 thousand million, so the result is held at the largest int instead of
    // overflowing.
    EXPECT_EQ(GetUpExp(255, 1), std::numeric_limits<int>::max());
    EXPECT_EQ(CalcTrueLv(50, 0), 50);
    // Each rebirth counts as 100 levels: 50 + 2 * 100. A negative number counts as none.
    EXPECT_EQ(CalcTrueLv(50, 2), 250);
    EXPECT_EQ(CalcTrueLv(50, -1), 50);
}

TEST_F(LevelRules, LifeAndSpiritGrowWithLevelAndPoints) {
    Use({.aW32 = 0.5, .aW33 = 2, .aW34 = 0.5, .aW35 = 3, .aW36 = 1, .aBaseHp = 100, .aBaseSp = 7});
    // The sum is 178: 30 from the points, 0.5 * 4 = 2 from the level, 2 * 10 * 4^0.5 = 40 from
    // both, the base of 100, and 1 + 2 + 3 added as they are.
    EXPECT_EQ(CalcMaxHp(4, 10, 1, 2, 3), 3 * 10 + 2 + 2 * 10 * 2 + 100 + 6);
    EXPECT_EQ(CalcMaxHp(1, 0, 0, 0, 0), 100);  // 100.5 goes to the even neighbour
    // 101.5 goes up to 102, where 100.5 went down, so halves aren't simply cut off.
    EXPECT_EQ(CalcMaxHp(3, 0, 0, 0, 0), 102);
    EXPECT_EQ(CalcMaxHp(1, 0, -500, 0, 0), 0);
    EXPECT_EQ(CalcMaxSp(4, 10, 1, 0, 0), 12);
}

// Level n begins at n * (n + 1) / 2 points: 1, 3, 6 and so on. With 5 points that is level 2 and a
// rest of 2.
TEST_F(LevelRules, EnhancingTakesOnePointMoreEachLevel) {
    const int levels[] = {0, 1, 1, 2, 2, 2, 3}, rest[] = {0, 0, 1, 0, 1, 2, 0};
    for (int points = 0; points < 7; ++points) {
        EXPECT_EQ(GetEnhanceLevel(points), levels[points]) << points;
        EXPECT_EQ(GetCurrentLevelEnhahceLv(points), rest[points]) << points;
    }
    // Level 361 begins at 65,341 points and level 362 at 65,703.
    EXPECT_EQ(GetEnhanceLevel(65535), 361);
}

// Above 0 the grade is (level - 1) / 10 + 1 and the step (level - 1) % 10, so 255 gives 26 and 4.
TEST_F(LevelRules, TenVipLevelsMakeAGrade) {
    const int cases[][3] = {{0, 0, 0}, {1, 1, 0}, {10, 1, 9}, {11, 2, 0}, {255, 26, 4}};
    for (const auto& [level, grade, step] : cases) {
        EXPECT_EQ(GetVIPLevelKind(level), grade) << level;
        EXPECT_EQ(GetVIPLevelNum(level), step) << level;
    }
}

}  // namespace
