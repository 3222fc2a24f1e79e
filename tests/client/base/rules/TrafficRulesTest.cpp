/*
 * Checks what is known about vehicles, rods and riders from an item number or a kind. Built-in
 * vehicles are answered from code, others from the table in DataMgrs::TrafficSettingDataMgr, and
 * durability needs the item table in DataMgrs::ItemData. Those tests create a World first, then
 * the manager, then load its rows, and only then ask. Places and seats come from constants and
 * need no table.
 */
#include <gtest/gtest.h>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CTrafficSettingDataMgr.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/rules/TrafficRules.h"
#include "client/base/rules/VehicleSeats.h"
#include "client/base/types/gFishingRod.h"
#include "client/base/types/gRidePetConst.h"
#include "client/base/types/gTransportationConst.h"
#include "tests/client/base/data/Tables.h"

using namespace gGameRuleFunc;
using enum E_TrafficKind;

namespace {

TEST(TrafficRules, BuiltInVehiclesAreKnownWithoutATable) {
    // The last two rows are items that are no vehicle. They get kind None and no way, yet the
    // rider still shows, so hiding the body is the exception that a vehicle must ask for.
    const struct {
        uint16_t item;
        E_TrafficKind kind;
        E_TrafficWay way;
        bool cover, rider;
    } cases[] = {
        {48007, Motor, E_TrafficWay::Land, true, true},
        {48016, Raft, E_TrafficWay::Sea, false, true},
        {48026, Blanket, E_TrafficWay::Land, false, true},
        {48015, LifeBoat, E_TrafficWay::Sea, true, true},
        {48030, Yacht, E_TrafficWay::Sea, false, false},
        {48032, Robot, E_TrafficWay::Land, true, true},
        {48034, LandingCraft, E_TrafficWay::Sky, false, false},
        {48043, BalloonNY, E_TrafficWay::Sky, true, true},
        {48035, None, E_TrafficWay::None, false, true},
        {0, None, E_TrafficWay::None, false, true},
    };
    for (const auto& test : cases) {
        EXPECT_EQ(GetTrafficKind(test.item), test.kind) << test.item;
        EXPECT_EQ(GetTrafficWayKind(test.item), test.way) << test.item;
        // The cover is looked up by kind, while the other three questions take the item number.
        EXPECT_EQ(GetHasCoverPic(test.kind), test.cover) << test.item;
        EXPECT_EQ(IsTrafficShowBody(test.item), test.rider) << test.item;
    }
}

TEST(TrafficRules, TheTableKnowsTheOthers) {
    World world;
    DataMgrs::TrafficSettingDataMgr = MakeManager<CTrafficSettingDataMgr>();
    ASSERT_TRUE(DataMgrs::TrafficSettingDataMgr->Load(
        Raw("MaxTrafficTool\n1\nTrafficID\n48100\nTrafficWayKind\n2\nMaskPic\n1\nShowHum\n0\n")));
    // A vehicle known only from the table gets the kind Max instead of one of its own. The next
    // two questions are put to that kind, and their answers match the row: way 2 is Sea and
    // MaskPic 1 is a cover.
    const E_TrafficKind kind = GetTrafficKind(48100);
    EXPECT_EQ(kind, Max);
    EXPECT_EQ(GetTrafficWayKind(kind), E_TrafficWay::Sea);
    EXPECT_TRUE(GetHasCoverPic(kind));
    EXPECT_FALSE(IsTrafficShowBody(48100));
    // 48101 has no row, so it falls back to showing the rider, whereas ShowHum 0 hides the one of
    // 48100.
    EXPECT_TRUE(IsTrafficShowBody(48101));
}

TEST(TrafficRules, VehiclesLastForTheirLevel) {
    // Asked before this test has loaded any items, the durability is 0 rather than a failure.
    EXPECT_EQ(GetTrafficDurable(48001), 0);
    World world;
    DataMgrs::ItemData = MakeManager<CItemDataManager>();
    ASSERT_TRUE(DataMgrs::ItemData->Load(
        FileOf<COneItemData>({{.ID = 48001, .Level = 1}, {.ID = 48013, .Level = 2}})));
    EXPECT_EQ(GetTrafficDurable(48001), 1800);
    // The level decides, and not in proportion: level 2 lasts three times as long as level 1.
    EXPECT_EQ(GetTrafficDurable(48013), 5400);
    EXPECT_EQ(GetTrafficDurable(0), 0);
}

TEST(TrafficRules, SomeVehiclesGoToFixedPlaces) {
    using gTransportationConst::Destinations;
    // The robot is a vehicle without fixed places; its kind None must still be accepted by
    // Destinations and give an empty list.
    EXPECT_EQ(IsTransmiTool(48032), E_TransmiKind::None);
    EXPECT_TRUE(Destinations(IsTransmiTool(48032)).empty());
    EXPECT_EQ(Destinations(IsTransmiTool(48031)).size(), 19u);
    EXPECT_EQ(Destinations(IsTransmiTool(48033))[1].Scene, 10082);
    EXPECT_EQ(Destinations(IsTransmiTool(48058))[0].Name, 1100501);
    EXPECT_EQ(Destinations(IsTransmiTool(48062))[19].Scene,
              Destinations(E_TransmiKind::LandingCraft)[0].Scene);
}

TEST(TrafficRules, RidersSitWhereTheyShould) {
    using namespace gTrafficToolConst;
    EXPECT_EQ(RiderSeat(Blanket, 3, 5), (Vec2{0, 25}));
    EXPECT_EQ(RiderSeat(Motor, 4, 7), (Vec2{-7, -3}));
    // A seat at zero is a valid answer and differs from the nullopt of an unknown kind below.
    EXPECT_EQ(RiderSeat(Motor, 5, 8), (Vec2{}));
    EXPECT_EQ(RiderSeat(static_cast<E_TrafficKind>(18), 1, 0), std::nullopt);
    EXPECT_EQ(MotorcyclePassengerSeat(1, 1), (Vec2{25, -1}));

    using namespace gRidePetConst;
    EXPECT_EQ(RiderOffset(Pet_MayaOld, 2, 0), (Vec2{1, 10}));
    EXPECT_EQ(RiderOffset(Pet_Frog, 1, 3), (Vec2{0, -1}));
}

TEST(TrafficRules, FishingRodsAreMirroredOnTheOtherSide) {
    const auto right = gFishingRod::PlaceOfRod(6, 0);
    EXPECT_EQ(right.Position, (Vec2{-2, 21}));
    EXPECT_EQ(right.Depth, 1);
    EXPECT_TRUE(right.Mirrored);
    EXPECT_EQ(right.Picture, 48);
    const auto down = gFishingRod::PlaceOfRod(4, 48010);
    EXPECT_EQ(down.Position, (Vec2{27, 3}));
    EXPECT_EQ(down.Depth, 12);
    // Position is optional: for some pairs of direction and vehicle there is none, so callers must
    // test it before use.
    EXPECT_EQ(gFishingRod::PlaceOfRod(0, 48001).Position, std::nullopt);
}

}  // namespace
