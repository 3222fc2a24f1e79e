/*
 * Checks the limits for levels and experience, which depend on the server's number until the
 * server names its own, and picks single entries out of the constant tables. The limits are shared
 * state, so the order of the calls matters.
 */
#include <gtest/gtest.h>

#include "client/base/rules/RoleTables.h"
#include "client/base/types/gRoleConst.h"

namespace {

TEST(LevelLimits, AreWhatTheServerSaysOrUsual) {
    const std::pair<int, int> servers[] = {{203, 199}, {4, 199}, {5, 100}, {0, 100}, {100, 100}, {500, 100}};
    for (const auto& [server, level] : servers) {
        gRoleConst::SetServer(server);
        EXPECT_EQ(gRoleConst::Max_Lv(), level) << server;
    }
    // A highest level of 1 isn't taken: the 100 of server 500, the last one in the loop, stays.
    gRoleConst::SetLimits({.MaxLv = 1});
    EXPECT_EQ(gRoleConst::Max_Lv(), 100);
    gRoleConst::SetLimits({.MaxExp = 5, .MaxLv = 150, .MaxFixLv = 180});
    EXPECT_EQ(gRoleConst::Max_Lv(), 150);
    EXPECT_EQ(gRoleConst::Max_Exp(), 5);
    EXPECT_EQ(gRoleConst::Max_FixLv1(), 180);
    EXPECT_EQ(gRoleConst::Max_FixExp(), 1995558935);
}

TEST(RoleTables, CountFromOne) {
    EXPECT_EQ(gRoleConst::InitialEquip[gRoleConst::Lady_Dark][gRoleConst::Equip_Spec], 25960);
    EXPECT_EQ(gRoleConst::PetArray[28][3], 15381);
    EXPECT_EQ(gRoleConst::PublicItemToFNpc[12][4], 34064);
    EXPECT_EQ(gRoleConst::EquipAttrValueAry[16][1], 61078);
    EXPECT_EQ(gGameSysConst::GrowNpcRebornVal[7][0], 0);
    EXPECT_EQ(gGameSysConst::GrowNpcRebornVal[34][0], 31148);
}

}  // namespace
