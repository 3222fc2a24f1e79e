/*
 * Checks lookups around a character: account numbers, first clothes and skills, weapons, careers,
 * the names of exchanging figures, and neighbours in a grid of cells. Most take plain numbers and
 * need no setup; the names come from ServerSettings, which is filled here from a packet. Unknown
 * input mostly gives 0, an empty list or an empty text, and these answers are checked along with
 * the good ones.
 */
#include <gtest/gtest.h>

#include <array>

#include "client/base/app/ServerSettings.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/RoleRules.h"
#include "client/base/types/E_CareerType.h"
#include "client/base/types/E_WeaponKind.h"
#include "client/base/types/FixedRecord.h"
#include "client/base/types/gSpecialItem.h"
#include "engine/core/World.h"

using namespace gGameRuleFunc;

namespace {

TEST(RoleRules, CharacterNumbersLeadToAccounts) {
    // Numbers from 4,500,001 to 9,000,000 lead back by 4,500,000, so two characters share an
    // account. Numbers beyond that and negative ones stay as they are.
    const int cases[][2] = {{1, 1},  {4500000, 4500000}, {4500001, 1}, {9000000, 4500000}, {9000001, 9000001},
                            {-1, -1}};
    for (const auto& [id, account] : cases) EXPECT_EQ(RoleIdToAid(id), account) << id;
}

TEST(RoleRules, LooksHaveClothesAndAFirstSkill) {
    EXPECT_EQ(GetInitialEquipIdx(2, 2), 0);
    EXPECT_EQ(GetInitialEquipIdx(0, 0), 0);
    EXPECT_EQ(GetInitialEquipIdx(4, 9), 16);
    // Both start at 9, so that 99 below shows that an unknown index leaves them untouched.
    uint8_t sex = 9, face = 9;
    GetSexAndHeadStyle(14, sex, face);
    EXPECT_EQ(sex * 10 + face, 99);
    // Goes there and back: the sex and face found for index 8 must lead to 8 again.
    GetSexAndHeadStyle(8, sex, face);
    EXPECT_EQ(GetInitialEquipIdx(sex, face), 8);
    EXPECT_EQ(GetInintialEquip(2, 1, 0), 21001);
    EXPECT_EQ(GetInintialEquip(7, 1, 0), 0);
    EXPECT_EQ(GetInintialEquip(2, 9, 9), 0);

    EXPECT_EQ(CSkillDataManager::FindRoleFirstSkill(4, 9), 25396);
    // The same pair has index 0 above, yet the answer here is 99999 and not 0, so callers can't
    // test for 0.
    EXPECT_EQ(CSkillDataManager::FindRoleFirstSkill(2, 2), 99999);
    EXPECT_EQ(CheckNewSkill(12050), 12050);
    EXPECT_EQ(CheckNewSkill(12051), 15003);
    EXPECT_EQ(CheckNewSkill(0), 0);
    EXPECT_FALSE(isFirstSkill(15003));
    EXPECT_EQ(CSkillDataManager::RoleFirstSkill_To_CommonFirstSkill(15003), 15003);
    EXPECT_EQ(CSkillDataManager::RoleFirstSkill_To_CommonFirstSkill(12050), 0);
}

TEST(RoleRules, SkillsTakeTheirWeapons) {
    const std::array<uint8_t, 5> bladesAndStaffs{0, 1, 0, 1, 0};
    EXPECT_TRUE(IsForWeapon(bladesAndStaffs, E_WeaponKind::Axe));
    EXPECT_TRUE(IsForWeapon(bladesAndStaffs, E_WeaponKind::Cane));
    EXPECT_FALSE(IsForWeapon(bladesAndStaffs, E_WeaponKind::Empty));
    EXPECT_FALSE(IsForWeapon(bladesAndStaffs, E_WeaponKind::Gun));
    // The bazooka depends on the flags too: it is allowed with these and refused with none set.
    EXPECT_TRUE(IsForWeapon(bladesAndStaffs, E_WeaponKind::Bazooka));
    EXPECT_FALSE(IsForWeapon({}, E_WeaponKind::Bazooka));

    // The second argument makes no difference to the spear, while the bow has a skill for 0 and
    // for 1 and none beyond.
    EXPECT_EQ(GetNormalSkill(E_WeaponKind::Spear, 7), 10005);
    EXPECT_EQ(GetNormalSkill(E_WeaponKind::Bow, 0), 10019);
    EXPECT_EQ(GetNormalSkill(E_WeaponKind::Bow, 1), 10020);
    EXPECT_EQ(GetNormalSkill(E_WeaponKind::Bow, 2), 0);
    EXPECT_EQ(GetNormalSkill(static_cast<E_WeaponKind>(12), 0), 0);
}

TEST(RoleRules, CareersHaveTheirEquipment) {
    EXPECT_TRUE(IsSetEquipMatchCareer(7, E_CareerType::Asn));
    EXPECT_FALSE(IsSetEquipMatchCareer(8, E_CareerType::Asn));
    EXPECT_FALSE(IsSetEquipMatchCareer(6, E_CareerType::None));
    EXPECT_FALSE(IsSetEquipMatchCareer(13, E_CareerType::Dragon));
    EXPECT_EQ(GetCareerEquip(E_CareerType::Dragon).front(), 15077);
    EXPECT_TRUE(GetCareerEquip(E_CareerType::None).empty());
    EXPECT_TRUE(GetCareerEquip(static_cast<E_CareerType>(8)).empty());

    using gSpecialItem::SpecItemWantBeWeaponAppearance;
    EXPECT_TRUE(SpecItemWantBeWeaponAppearance(14240, true));
    // The flag turns the answer round for this item, so both values are needed.
    EXPECT_FALSE(SpecItemWantBeWeaponAppearance(14221, true));
    EXPECT_TRUE(SpecItemWantBeWeaponAppearance(14221, false));
    EXPECT_FALSE(SpecItemWantBeWeaponAppearance(18070, false));
}

TEST(RoleRules, NpcsAreCalledByWhatTheyExchange) {
    const World world;
    // Asked before any ServerSettings exist, which must give an empty name and not fail.
    EXPECT_EQ(IsActivityExchangeNpc(12), "");
    const auto server = SceneObject::Create("Game")->Add<ServerSettings>();
    // The name starts with its length in bytes: 2, for the one character expected below.
    rActivityExchange exchange{.NpcID = 12, .NpcName = {2, 0xA4, 0x40}};
    // The packet is a count of one byte, here 1, followed by that many records.
    PacketReader in(PacketWriter().Write<uint8_t>(1) + g_Func::StructToByteAry(exchange));
    server->RevActivityExchangeInfo(in);
    EXPECT_EQ(IsActivityExchangeNpc(12), "一");
    EXPECT_EQ(IsActivityExchangeNpc(13), "");
    EXPECT_EQ(IsActivityExchangeNpc(0), "");
}

// Cells count from 1, row by row, five to a row. Directions lie like a square of three by three
// read from its upper left, with 5 as the cell itself: from 7, direction 1 leads to 1 and 9 to 13.
// Leaving the grid gives 0, and 5 must not run on into 6, the start of the next row.
TEST(RoleRules, CellsHaveNeighboursInsideTheGrid) {
    const int cases[][4] = {// cell, rows, direction, neighbour
                            {1, 4, 1, 0},  {7, 4, 9, 13}, {7, 4, 1, 1}, {5, 4, 6, 0},
                            {6, 4, 4, 0},  {20, 4, 8, 0}, {7, 4, 5, 7}, {7, 4, 0, 0},
                            {7, 4, 10, 0}, {21, 4, 2, 0}, {0, 4, 6, 0}, {16, 4, 3, 12}};
    for (const auto& [cell, rows, direction, neighbour] : cases)
        EXPECT_EQ(GetNearIdx(cell, rows, 5, direction), neighbour) << cell << " " << direction;
}

}  // namespace
