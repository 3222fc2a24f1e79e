/*
 * Checks records against their layout in packets and the small value types beside them.
 * ByteAryToStruct reads a record at an offset, PosByteAryToStruct also moves that offset on, and
 * StructToByteAry writes the bytes back. Fields follow each other without padding, low byte first,
 * so a changed field order or type shifts everything behind it.
 */
#include <gtest/gtest.h>

#include "client/base/types/FNpcRdBuf.h"
#include "client/base/types/FixedRecord.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/OleDate.h"
#include "client/base/types/RBorder.h"
#include "client/base/types/TExhibitFurItem.h"
#include "client/base/types/TMission.h"
#include "client/base/types/TPoint.h"
#include "client/base/types/TTrafficOrgInfo.h"
#include "client/base/types/T_OnePkRankStr.h"

namespace {

using namespace g_Func;

TEST(Records, HaveTheSizesOfTheWire) {
    EXPECT_EQ(RecordSize<rThingBuf>(), 55u);
    EXPECT_EQ(RecordSize<rEquipBuf>(), 39u);
    EXPECT_EQ(RecordSize<rActivityExchange>(), 65u);
    EXPECT_EQ(RecordSize<FNpcRdBuf>(), 370u - 13u);  // without the number and the name
}

TEST(Records, AreReadFromBytes) {
    std::vector<uint8_t> bytes(55);
    // Bytes 1 and 2 hold the ID: 0x2710 is 10000. Four bytes of 0xFF from 13 on make Durable -1,
    // and AvailTime ends at byte 35.
    bytes[1] = 0x10;
    bytes[2] = 0x27;
    std::fill_n(&bytes[13], 4, 0xFF);
    bytes[34] = 0xF0;  // the double 1.0
    bytes[35] = 0x3F;
    const auto thing = ByteAryToStruct<rThingBuf>(bytes);
    EXPECT_EQ(thing.ID, 10000);
    EXPECT_EQ(thing.Durable, -1);
    EXPECT_EQ(thing.AvailTime, 1.0);
    EXPECT_EQ(StructToByteAry(thing).bytes, std::string(bytes.begin(), bytes.end()));
    // From 1 on, only 54 of the 55 bytes are left. An offset of 56 lies past the end, where a
    // subtraction of sizes would wrap around.
    EXPECT_THROW(ByteAryToStruct<rThingBuf>(bytes, 1), std::out_of_range);
    EXPECT_THROW(ByteAryToStruct<rThingBuf>(bytes, 56), std::out_of_range);
    EXPECT_THROW(ByteAryToStruct<rThingBuf>({}), std::out_of_range);

    bytes.insert(bytes.end(), bytes.begin(), bytes.end());
    size_t at = 0;
    PosByteAryToStruct<rThingBuf>(bytes, at);
    // The first call moved at to 55, so this one reads the second copy and leaves 110.
    EXPECT_EQ(PosByteAryToStruct<rThingBuf>(bytes, at).ID, 10000);
    EXPECT_EQ(at, 110u);
}

TEST(Records, KeepNestedOnesInOrder) {
    FNpcRdBuf pet;
    pet.HP = 0x0102;
    pet.Skill[3].Exp = 7;
    pet.Equip[6].EnhanceLv = 9;
    pet.m_wModelingID = 31027;
    const PacketText bytes = StructToByteAry(pet);
    EXPECT_EQ(bytes.bytes.substr(0, 2), "\x02\x01");
    // The offset 338 counts the 13 bytes of number and name that aren't part of this record. 31027
    // is 121 * 256 + 51, so the byte here is 51.
    EXPECT_EQ(static_cast<uint8_t>(bytes.bytes[338 - 13]), 31027 % 256);
    const auto back = ByteAryToStruct<FNpcRdBuf>(bytes);
    EXPECT_EQ(back.Skill[3].Exp, 7);
    EXPECT_EQ(back.Equip[6].EnhanceLv, 9);
    EXPECT_EQ(back.ModelingID(), 31027);
}

TEST(Records, ShowTheNameOfAnExchange) {
    rActivityExchange exchange;
    // The name is preceded by its length in bytes: two Big5 characters make 4.
    const std::string name = "\x04" + GTransWordsFunc::ToLocalStr("龍騎").bytes;
    std::copy(name.begin(), name.end(), exchange.NpcName.begin());
    EXPECT_EQ(exchange.Name(), "龙骑");
}

TEST(Records, KeepWhatTheirClearingSpares) {
    TMission mission(5, 250);
    mission.ModifyQuantity(5, false);
    EXPECT_EQ(mission.Quantity, 255);
    // 255 is the most that Quantity holds; a refused change must leave it untouched, as checked
    // below.
    EXPECT_THROW(mission.ModifyQuantity(1, false), std::out_of_range);
    EXPECT_THROW(TMission(65536, 0), std::out_of_range);
    EXPECT_EQ(mission.Quantity, 255);

    T_OnePkRankStr line{.ID = 4, .Name = GivenName("a"), .Job = 3};
    line.reset();
    EXPECT_EQ(line.ID, 0);
    // reset() clears the ID but spares the Job, so a reused line still carries the old one.
    EXPECT_EQ(line.Job, 3);

    // The constructor numbers the crew by position.
    EXPECT_EQ(TTrafficOrgInfo().CrewInfo[20].byIdx, 20);
    EXPECT_EQ(TTrafficOrgInfo().CrewInfo[0].byIdx, 0);
}

TEST(Points, RoundAndMeasure) {
    // Halves go to the even neighbour: 2.5 becomes 2, but 3.5 becomes 4.
    EXPECT_EQ(TPoint::Round({2.5f, -2.5f}), (TPoint{2, -2}));
    EXPECT_EQ(TPoint::Round({3.5f, 0.49f}), (TPoint{4, 0}));
    EXPECT_EQ((TPoint{3, 4}).GetDistance({}), 5);
    EXPECT_EQ((TPoint{3, -4}).ToString(), "x:3,y:-4");
    EXPECT_TRUE((TPoint{3, 4}) == (Vec2{3, 4}));
    EXPECT_FALSE((TPoint{3, 5}) == (Vec2{3, 4}));
    // Sides of zero or less count as unset; a single positive one is enough to set the border.
    EXPECT_TRUE((RBorder{-1, -5, 0, 0}).IsUnset());
    EXPECT_FALSE((RBorder{0, 0, 0, 1}).IsUnset());
    EXPECT_EQ((RBorder{1, 2, 3, 4}).borderWidth(), 7);
}

TEST(OleDates, ReadAsLocalTimes) {
    // Days count from 1899-12-30 and the fraction is the time of day, so .75 is 18:00.
    EXPECT_EQ(OleDate::Text(0, "yyyy-MM-dd HH:mm:ss"), "1899-12-30 00:00:00");
    EXPECT_EQ(OleDate::Text(45000.75, "yyyy-MM-dd HH:mm"), "2023-03-15 18:00");
    EXPECT_EQ(OleDate::Text(45000.999999999, "yyyyMMdd"), "20230316");  // a hair before midnight is midnight
    EXPECT_EQ(OleDate::Text(45000, "M/d"), "3/15");
    // Times that are negative, too large or not a number fall back to day 0.
    for (const double time : {-1.0, 1e300, std::nan("")}) EXPECT_EQ(OleDate::Text(time, "yyyy"), "1899");

    const std::time_t seconds = std::time(nullptr);
    char expected[20];
    std::strftime(expected, sizeof expected, "%Y-%m-%d", std::localtime(&seconds));
    EXPECT_EQ(OleDate::Text(OleDate::Now(), "yyyy-MM-dd"), expected);
}

}  // namespace
