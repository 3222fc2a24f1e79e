/*
 * Plays single actions and rounds of a fight directly on a FightField, without clients or
 * messages, and checks life, skill points and states afterwards. The skills come from the table of
 * a real GameServer. Results that depend on chance are checked within a margin.
 */
#include <gtest/gtest.h>

#include "client/base/data/CSkillDataManager.h"
#include "sample/server/GameServer.h"
#include "sample/server/fight/FightField.h"
#include "tests/Folders.h"

namespace {

constexpr uint16_t kHand = 10001, kGuard = 60021, kFlame = 13001, kWake = 13005, kHealAll = 13011,
                   kPoison = 13014, kSleep = 16003;

// Two friends against two beasts, all of a hundred life and equally fast.
class FightRules : public testing::Test {
protected:
    Fighter& Add(bool left) {
        Fighter one{.kind = left ? E_HumKind::MapNpc : E_HumKind::Players,
                    .id = 1 + int(field.fighters.size())};
        one.hp = one.maxHp = one.sp = one.maxSp = 100;
        one.attack = one.magic = 40;
        one.plainAttack = kHand;
        for (const uint16_t skill : {kFlame, kWake, kHealAll, kPoison, kSleep}) one.skills[skill] = 1;
        return *field.Add(one, left);
    }

    // The order of these members matters: the field takes its table and its chance from the
    // server, and the fighters are added to the field while the references are bound.
    World world;
    GameServer server{{.files = BuildPath("world/served")}};
    FightField field{server.Table<CSkillDataManager>(), server.Chance("test")};
    Fighter &hero = Add(false), &friendly = Add(false), &beast = Add(true), &other = Add(true);
};

TEST_F(FightRules, GuardsComeFirstAndTakeHalfAndMayHitBack) {
    friendly.speed = 9;
    hero.command = friendly.command = FightCommand{0, beast.cell};
    beast.command = FightCommand{kGuard};
    // The guard goes first although friendly is faster; between the other two, speed decides.
    EXPECT_EQ(field.BeginRound(), (std::vector{&beast, &friendly, &hero}));
    int counters = 0;
    for (int i = 0; i < 50; ++i) {
        hero.hp = beast.hp = 100;
        const FightAction action = field.Act(hero, *hero.command);
        // A blow at an unguarded fighter takes about 72, as the critical strike below also counts
        // on, so a guard loses about 36 of 100.
        EXPECT_NEAR(beast.hp, 64, 4);
        EXPECT_EQ(hero.hp, 100 - action.counter);
        counters += action.counter > 0;
    }
    EXPECT_NEAR(counters, 20, 12);
}

TEST_F(FightRules, ACriticalStrikeHitsTwiceAsHard) {
    beast.hp = beast.maxHp = 1000;
    hero.critical = 100;
    field.Act(hero, {0, beast.cell});
    EXPECT_NEAR(beast.hp, 1000 - 2 * 72, 16);
}

TEST_F(FightRules, AttacksFindAnotherEnemyAndOnlyPaidSkillsAreDone) {
    beast.hp = 0;
    EXPECT_EQ(field.Act(hero, {kFlame, beast.cell}).hits.at(0).cell, other.cell);
    EXPECT_EQ(hero.sp, 92);
    // The flame has just cost 8 points, from 100 down to 92. With 7 left it can't be paid, and the
    // plain attack takes its place.
    hero.sp = 7;
    other.hp = other.maxHp = 1000;
    EXPECT_EQ(field.Act(hero, {kFlame, other.cell}).skill, kHand);
    EXPECT_EQ(field.Act(friendly, {13002, hero.cell}).hits.at(0).cell,
              other.cell);  // unknown, and at a friend
    EXPECT_EQ(hero.hp, 100);
}

TEST_F(FightRules, HealingStopsAtTheMostAndPassesTheFallenBy) {
    hero.hp = 95;
    friendly.hp = 0;
    // Two friends stand on this side, but the fallen one gets no hit. The other gains 5 at most,
    // from 95 to 100.
    EXPECT_EQ(field.Act(hero, {kHealAll, hero.cell}).hits.size(), 1);
    EXPECT_EQ(hero.hp, 100);
    field.Act(hero, {kWake, friendly.cell});
    EXPECT_EQ(friendly.hp, 33);
}

TEST_F(FightRules, SleepEndsWithABlowAndPoisonWithTimeWithoutFelling) {
    field.Act(hero, {kSleep, beast.cell});
    EXPECT_FALSE(FightField::CanChoose(beast));
    field.Act(hero, {0, beast.cell});
    EXPECT_TRUE(FightField::CanChoose(beast));
    EXPECT_TRUE(field.TakeStateNews().at(0).ended);

    field.Act(hero, {kPoison, other.cell});
    other.hp = 12;
    // The poison would take more than the 12 that are left, but stops at 1, and it is gone before
    // the nine rounds are over.
    for (int round = 0; round < 9; ++round) field.EndRound();
    EXPECT_EQ(other.hp, 1);
    EXPECT_TRUE(other.states.empty());
}

}  // namespace
