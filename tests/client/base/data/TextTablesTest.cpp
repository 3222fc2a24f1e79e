/*
 * Feeds short texts to the managers of the text tables and looks at what they keep. Some tables
 * hold one entry per line; others are run by keywords, where a word such as RolePic or Index
 * chooses what the following lines belong to. The fixture's log is in place before a test loads
 * anything, so a bad line can be checked by its warning as well as by the entries that came
 * through in spite of it.
 */
#include <gtest/gtest.h>

#include "client/base/data/CChangeItemColorData.h"
#include "client/base/data/CDupReward.h"
#include "client/base/data/CFightLightData.h"
#include "client/base/data/CForumData.h"
#include "client/base/data/CFurnitureSettingDataMgr.h"
#include "client/base/data/CItemAniData.h"
#include "client/base/data/CLightTable.h"
#include "client/base/data/COrgOccupiedBattleData.h"
#include "client/base/data/CPackingIDData.h"
#include "client/base/data/CPlayerTitleData.h"
#include "client/base/data/CRidePetSettingDataMgr.h"
#include "client/base/data/CTrafficSettingDataMgr.h"
#include "client/base/data/CTransferPointData.h"
#include "tests/client/base/data/Tables.h"

namespace {

class TextTables : public testing::Test {
protected:
    World m_world;
    Logged m_logged;
};

TEST_F(TextTables, AreReadInUtf8AndInBig5) {
    const std::string line = "1 0 1 2 3 4 5 6 7 8 - - - 青禾鎮";
    const auto table = MakeManager<CTransferPointData>();
    // The three bytes of the UTF-8 mark stand right before the number 1; if they stayed, the first
    // field wouldn't be a number.
    ASSERT_TRUE(table->Load(Raw("\xEF\xBB\xBF" + line + "\r\n")));
    EXPECT_EQ(table->GetData(1).MapName, "青禾鎮");
    ASSERT_TRUE(table->Load(Raw(GBig5Fun::GetBytes(line).bytes)));
    EXPECT_EQ(table->GetData(1).MapName, "青禾鎮");
}

TEST_F(TextTables, ABadLineCostsItself) {
    const auto table = MakeManager<CTransferPointData>();
    ASSERT_TRUE(
        table->Load(Raw("// places\n"
                        "1 0 1 2 3 104 5 6 7 8 - - - first\n"
                        "2 0 1 2 3 4 5 70000 7 8 - - - wrong\n"
                        "\n"
                        "3 0 1 2 3 4 5 6 7 8 - - short\n"
                        "4 1 1 2 3 4 60 6 7 8 - - - closed\n"
                        "1 0 1 2 3 107 50 6 7 8 - - - again\n"
                        "5 0 1 2 3 4 5 6 7 8 - - - last // comment")));
    EXPECT_EQ(m_logged.lines.size(), 2u);
    EXPECT_EQ(m_logged.lines[0].substr(0, 12), "MobileMap:3:");
    EXPECT_EQ(m_logged.lines[1].substr(0, 12), "MobileMap:5:");
    EXPECT_EQ(table->LastOrder(), 5);
    EXPECT_EQ(table->GetData(1).MapName, "first");
    EXPECT_EQ(table->GetData(5).MapName, "last");
    EXPECT_EQ(table->GetData(2).MapName, "");
    // Scene 5 stands in the first entry with mark 104 and in the last with 4: the earlier one
    // stays. The repeated order 1 doesn't replace the first place, but its scene 50 is still
    // learnt.
    EXPECT_EQ(table->SceneIDToMarkID(5), 104);
    EXPECT_EQ(table->SceneIDToMarkID(50), 107);
    EXPECT_EQ(table->SceneIDToMarkID(60), 0);
}

TEST_F(TextTables, NoneKeepsThePlayerWaitingForItsBadLines) {
    std::string lines;
    for (int i = 0; i < 20000; ++i) lines += "x\n";
    EXPECT_FALSE(MakeManager<CTransferPointData>()->Load(Raw(lines)));
    // Half of the bad lines and one message more, so the loader gives up on the way.
    EXPECT_EQ(m_logged.lines.size(), 10001u);
    EXPECT_FALSE(MakeManager<CTransferPointData>()->Load(Raw(std::string(9000000, '\n'))));
}

constexpr auto kBus = static_cast<E_TrafficKind>(23), kBoat = static_cast<E_TrafficKind>(24);

TEST_F(TextTables, VehiclesAreToldOfOneThingAfterTheOther) {
    const auto table = MakeManager<CTrafficSettingDataMgr>();
    // A keyword is followed by one line for each vehicle in turn. The table says there are 2, so
    // the third TrafficID gets kind 0.
    ASSERT_TRUE(
        table->Load(Raw("maxtraffictool\n2\n"
                        "TrafficID\n48101\n48102\n48103\n"
                        "TrafficWayKind\n0\n2\n"  // the first one is wrong
                        "TrafficCapacity\n1\n2\n"
                        "TrafficAdjust\n300\n"
                        "TrafficSpeedAdd\n1.5\n"
                        "MaskPic\n1\n0\n"
                        "SitOnTraffic Bath\n"
                        "1 2 3 4 5 6 7 8 9\n10 20\n5  6\n0\n0\n0\n0\n0\n"
                        "99 99\n"  // of a second seat, which the vehicle doesn't have
                        "SitOnTraffic\n1\n1\n1\n1\n1\n1\n1\n1\n7 8\n"
                        "SitOnTraffic\n5\n")));
    EXPECT_EQ(m_logged.lines.size(), 2u);
    EXPECT_EQ(table->GetTrafficKind(48101), kBus);
    EXPECT_EQ(table->GetTrafficKind(48102), kBoat);
    EXPECT_EQ(table->GetTrafficKind(48103), static_cast<E_TrafficKind>(0));
    EXPECT_EQ(table->GetTrafficKind(0), static_cast<E_TrafficKind>(0));
    EXPECT_EQ(table->GetTrafficWayKind(kBus), static_cast<E_TrafficWay>(0));
    EXPECT_EQ(table->GetTrafficWayKind(kBoat), static_cast<E_TrafficWay>(2));
    EXPECT_EQ(table->GetTrafficAdjust(kBus), 300);
    EXPECT_EQ(table->GetTrafficSpeedAdd(kBus), 1.5f);
    EXPECT_TRUE(table->GetHasCoverPic(kBus));
    EXPECT_EQ(table->GetPose(kBus), E_Pose::Bath);
    EXPECT_EQ(table->GetPose(kBoat), E_Pose::Sit);
    // A seat takes eight lines, four pairs of x and y with a value for each direction. In the
    // first pair direction 2 has x 2 and y 20; the y line ends after two values, so direction 8
    // has x 8 and y 0.
    EXPECT_EQ(table->GetSitPos(kBus, 1, 1, 2), (Vec2{2, 20}));
    EXPECT_EQ(table->GetSitPos(kBus, 1, 1, 8), (Vec2{8, 0}));
    EXPECT_EQ(table->GetSitPos(kBus, 1, 2, 3), (Vec2{6, 0}));  // two blanks leave one direction at 0
    EXPECT_EQ(table->GetSitPos(kBus, 2, 1, 1), Vec2{});
    // The boat has two seats, so its ninth line is the x of the second: 7 8 gives 8 for direction
    // 2.
    EXPECT_EQ(table->GetSitPos(kBoat, 2, 1, 2), (Vec2{8, 0}));
    EXPECT_EQ(table->GetSitPos(kBoat, 5, 1, 1), Vec2{});
    EXPECT_EQ(table->GetPose(static_cast<E_TrafficKind>(25)), E_Pose::None);

    // With 0 vehicles the load succeeds, and those of the former load are gone.
    ASSERT_TRUE(table->Load(Raw("MaxTrafficTool\n0\nTrafficID\n48101")));
    EXPECT_FALSE(table->IsValidTraffickind(kBus));
    EXPECT_EQ(table->GetPose(kBus), E_Pose::None);
}

TEST_F(TextTables, RidersSitOnPets) {
    const auto table = MakeManager<CRidePetSettingDataMgr>();
    // The first block comes before any RolePic and belongs to no pet, and the second RolePic 10 is
    // passed over, so pet 10 stays without positions.
    ASSERT_TRUE(
        table->Load(Raw("SitOnPet Ride\n1 1\n"
                        "RolePic 10\n"
                        "RolePic 11\nSitOnPet Ride\n1 2\n3 4\n0\n0\n0\n0\n0\n0\n9 9\n"
                        "ModifyY\n5\n6\n7\n8\n9\nModifyY Walk\n1 2\n"
                        "RolePic 10\nSitOnPet Ride\n7\n")));
    // Pet 10 is listed without a pose and sits; pet 12 isn't listed and gets Riding.
    EXPECT_EQ(table->GetPose(10), E_Pose::Sit);
    EXPECT_EQ(table->GetPose(11), E_Pose::Riding);
    EXPECT_EQ(table->GetPose(12), E_Pose::Riding);
    EXPECT_EQ(table->GetRidePos(11, 1, 1, 2), (Vec2{2, 4}));
    EXPECT_EQ(table->GetRidePos(11, 2, 1, 2), Vec2{});
    EXPECT_EQ(table->GetRidePos(10, 1, 1, 1), Vec2{});
    // ModifyY without a pose is for standing. Its lines are chosen by the third argument and hold
    // y, so the fourth line gives 8 and x stays 0.
    EXPECT_EQ(table->GetModifyPos(1, 11, 4, 1, E_Pose::Stand), (Vec2{0, 8}));
    EXPECT_EQ(table->GetModifyPos(1, 11, 1, 2, E_Pose::Walk), (Vec2{0, 2}));
    EXPECT_EQ(table->GetModifyPos(1, 11, 1, 1, E_Pose::Sit), Vec2{});
}

TEST_F(TextTables, FurnitureHasSeats) {
    const auto table = MakeManager<CFurnitureSettingDataMgr>();
    ASSERT_TRUE(
        table->Load(Raw("FurnitureCount 3\n"
                        "FurnitureID 1\nPutPosition 0\nSitPos_LB\n1 2\n3 4\n5\n6 7\nSitPos_RB Ride\n-1 -2\n"
                        "FurnitureID 2\nPutPosition 9\n"
                        "FurnitureID 3\n"
                        "FurnitureID 4\nPutPosition 2\nFurnitureID\n")));
    EXPECT_EQ(table->GetSeatCount(1), 3);
    EXPECT_EQ(table->FindOne(1).v2SitPos_RB, (std::vector<Vec2>{{}, {-1, -2}}));
    EXPECT_EQ(table->FindOne(1).byPose, E_Pose::Riding);
    EXPECT_EQ(table->FindOne(2).byPose, E_Pose::Sit);
    // 0 is raised to 1 and 9 lowered to 4; furniture 3 says nothing and gets 1. Item 0 and item 4,
    // which is above the count of 3, give 0.
    const int positions[] = {0, 1, 4, 1, 0};
    for (int item = 0; item < 5; ++item) EXPECT_EQ(table->GetPutPosition(item), positions[item]) << item;

    // A piece without a number is reported, and what is said of it touches no other.
    EXPECT_FALSE(
        table->Load(Raw("FurnitureCount 3\nFurnitureID 1\nFurnitureID\nPutPosition 3\nFurnitureID 2\n")));
    EXPECT_EQ(table->GetPutPosition(1), 1);
    EXPECT_EQ(table->GetPutPosition(2), 1);
    EXPECT_FALSE(table->Load(Raw("FurnitureCount 0")));
    EXPECT_TRUE(table->Load(Raw("FurnitureID 1")));
    EXPECT_EQ(table->GetPutPosition(1), 0);
}

TEST_F(TextTables, GuildsMakeThingsByContinent) {
    const auto table = MakeManager<COrgOccupiedBattleData>();
    ASSERT_TRUE(
        table->Load(Raw("OpenContinentsNum 3\nIndex 2\n"
                        "MakingInfo 1  100 2 80 5000 7 1 8\n"
                        "MakingInfo 0 101 1 100 free 1 1 2 2 3 3 4 4 5 5\n")));
    EXPECT_EQ(table->GetOpenContinentsNum(), 3);
    const auto& making = table->GetOne(2);
    ASSERT_EQ(making.size(), 2u);
    EXPECT_EQ(making[0].MakingID, 100);
    EXPECT_EQ(making[0].MakingCost, 5000u);
    // Materials start at entry 1. The 8 has no quantity behind it and is dropped, which leaves
    // entry 2 at 0.
    EXPECT_EQ(making[0].MakingMaterials[1].MID, 7);
    EXPECT_EQ(making[0].MakingMaterials[2].MID, 0);
    EXPECT_EQ(making[1].MakingMaterials[4].MQuant, 4);
    for (const int continent : {0, 1, 4, 2000000000}) EXPECT_TRUE(table->GetOne(continent).empty());

    // A group of servers has its own, until it can't be had.
    EXPECT_TRUE(table->LoadDataFromTextResourceForSpecificDBData(
        "OpenContinentsNum 5\nIndex 5\nMakingInfo 0 9 1 1 1 1 1"));
    EXPECT_EQ(table->GetOpenContinentsNum(), 5);
    EXPECT_TRUE(table->GetOne(2).empty());
    // The group's list doesn't overwrite the one loaded before, so a failed download brings back
    // the 3 continents and both things to make.
    table->DownloadFailDo();
    EXPECT_EQ(table->GetOpenContinentsNum(), 3);
    EXPECT_EQ(table->GetOne(2).size(), 2u);

    // A count of 0, a MakingInfo without count or Index, an Index above the count, a material
    // without a quantity, and a quantity of 0.
    for (const char* bad :
         {"OpenContinentsNum 0", "MakingInfo 0 101 1 100 0 1 1", "OpenContinentsNum 1\nIndex 2",
          "OpenContinentsNum 1\nIndex 1\nMakingInfo 0 101 1 100 0 1",
          "OpenContinentsNum 1\nIndex 1\nMakingInfo 0 101 1 100 0 1 0"})
        EXPECT_FALSE(table->Load(Raw(bad))) << bad;
    EXPECT_TRUE(table->GetOne(1).empty());
}

TEST_F(TextTables, TitlesAreTextsPicturesOrAnimations) {
    const auto table = MakeManager<CPlayerTitleData>();
    EXPECT_FALSE(table->Load(
        Raw("5,text,[FF0000]Hero[-]\n6,pic,Crown\n7,ani,Star,Atlas_Star,12\n8,ani,Moon,Atlas_Moon,x\n"
            "9,song,[x]y\n5,text,again\n10,ani,short\nword,text,zero\n11,text,last")));
    EXPECT_EQ(m_logged.lines.size(), 3u);  // one twice, one too short, and the load
    EXPECT_EQ(table->GetTitle(5, true), "[FF0000]Hero[-]");
    // Without colour the tag in front is taken off, while the [-] at the end stays.
    EXPECT_EQ(table->GetTitle(5, false), "Hero[-]");
    EXPECT_EQ(table->GetTitle(6, true), "");
    EXPECT_EQ(table->GetTitle(6, false), "");
    EXPECT_TRUE(table->isPic(6));
    EXPECT_TRUE(table->isAni(7));
    EXPECT_EQ(table->GetAtlasName(7), "Atlas_Star");
    EXPECT_EQ(table->GetFPS(7), 12);
    EXPECT_EQ(table->GetFPS(8), 0);
    EXPECT_EQ(table->GetTitle(9, true), "");
    EXPECT_EQ(table->GetTitle(0, true), "zero");
    EXPECT_EQ(table->GetTitle(11, true), "last");
    EXPECT_EQ(table->GetTitle(99, true), "");
}

TEST_F(TextTables, ListsOfItems) {
    const auto colors = MakeManager<CChangeItemColorData>();
    // The later colour for part 3 of 25001 replaces the first: 255 / 255 = 1 for blue and 51 / 255
    // = 0.2 for alpha. Part 4 lacks a value and isn't stored.
    EXPECT_FALSE(
        colors->Load(Raw("25001;3_255_0_0_255\n25001;4_0_0_0\n25002\n25003;5\n25001;3_0_0_255_51//blue")));
    EXPECT_EQ(colors->Find(25001, 3), (Color{0, 0, 1, 0.2f}));
    EXPECT_EQ(colors->Find(25001, 4), Color());

    const auto animated = MakeManager<CItemAniData>();
    EXPECT_TRUE(animated->Load(Raw("25001\n25002")));
    EXPECT_TRUE(animated->IsAniItem(25001));
    EXPECT_FALSE(animated->Load(Raw("250011\nx\n25002\n25002")));  // a character too many in the first line
    EXPECT_TRUE(animated->IsAniItem(25001));
    EXPECT_TRUE(animated->IsAniItem(25002));

    const auto packing = MakeManager<CPackingIDData>();
    EXPECT_TRUE(packing->Load(Raw("abc\n0\n7\n7\n8")));
    EXPECT_EQ(packing->Count(), 2u);
}

TEST_F(TextTables, Lights) {
    const auto fight = MakeManager<CFightLightData>();
    // The name a keeps its first effect. The line of b gives one shift value and leaves the speed
    // at 1, while c has a gap before its 3 and is left out.
    EXPECT_FALSE(fight->Load(Raw("a;Effect\nno effect\nb;Shifted;2\nc;Wrong;;3\nd;Fast;0;0;1.5\na;Again")));
    EXPECT_EQ(fight->Get3DObjectName("a"), "Effect");
    EXPECT_EQ(fight->GetShift("b"), (Vec3{2, 0, 0}));
    EXPECT_EQ(fight->GetSpeed("b"), 1);
    EXPECT_EQ(fight->GetSpeed("d"), 1.5f);
    EXPECT_EQ(fight->Get3DObjectName("c"), "");

    const auto movie = MakeManager<CLightTable>();
    // The empty fields of star read as type 1 and width 64; short has too few fields and isn't
    // kept.
    EXPECT_TRUE(movie->Load(Raw("lamp,1,4,64,32,x\nstar,,6,,,x\nshort,1,2,3,4")) == false);
    EXPECT_EQ(movie->GetOneLightInfo("star").Type, 1);
    EXPECT_EQ(movie->GetOneLightInfo("star").Num, 6);
    EXPECT_EQ(movie->GetOneLightInfo("star").Width, 64);
    EXPECT_EQ(movie->GetOneLightInfo("short").Name, "");
}

TEST_F(TextTables, DungeonsHaveRewards) {
    const auto table = MakeManager<CDupReward>();
    EXPECT_EQ(table->GetDupRewardNPCNumber(61501), 0);
    // Thirty good lines and a bad one, of which 25 are kept. Each serves ten numbers from 61501
    // on: (61515 - 61501) / 10 = 1 is the second line, 71. 61751 lies behind the 25 * 10 numbers,
    // and 106 isn't one of them.
    std::string text = "106 11021 70\nx y z\n";
    for (int i = 1; i < 30; ++i) text += fmt::format("106 11021 {}\n", 70 + i);
    ASSERT_TRUE(table->Load(Raw(text)));
    EXPECT_EQ(table->Count(), 25u);
    EXPECT_EQ(table->GetDupRewardNPCNumber(61501), 70);
    EXPECT_EQ(table->GetDupRewardNPCNumber(61515), 71);
    EXPECT_EQ(table->GetDupRewardNPCNumber(61751), 0);
    EXPECT_EQ(table->GetDupRewardNPCNumber(106), 0);
}

TEST_F(TextTables, TheForumIsAWebAddress) {
    const auto table = MakeManager<CForumData>();
    EXPECT_TRUE(table->Load(Raw(" https://forum.example/a?b=c\r\n")));
    EXPECT_EQ(table->ForumURL(), "https://forum.example/a?b=c");
    // Nothing, a local file, a blank within, another scheme, and two lines. Each one also clears
    // the address that was loaded before.
    for (const char* bad : {"", "file:///etc/passwd", "https://a b", "javascript:1", "http://a\nhttp://b"}) {
        EXPECT_FALSE(table->Load(Raw(bad))) << bad;
        EXPECT_EQ(table->ForumURL(), "");
    }
}

}  // namespace
