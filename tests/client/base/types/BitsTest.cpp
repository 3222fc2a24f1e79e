/*
 * Checks bits numbered from 1 at the lowest, waiting against the clock of World, and times split
 * into units.
 */
#include <gtest/gtest.h>

#include "client/base/types/Bits.h"
#include "client/base/types/Times.h"
#include "client/base/types/gString.h"

namespace {

using namespace g_Func;

TEST(Bits, CountFromTheLowest) {
    EXPECT_EQ(GetBitVal(1, 0b101), 1);
    EXPECT_EQ(GetBitVal(2, 0b101), 0);
    EXPECT_EQ(GetBitVal(9, 0xFF), 0);
    uint8_t byte = 0b101;
    SetBitVal(8, true, byte);
    // From 10000101 this leaves 10000100; the places 0 and 9 below lie outside the byte and change
    // nothing.
    SetBitVal(1, false, byte);
    SetBitVal(0, true, byte);
    SetBitVal(9, true, byte);
    EXPECT_EQ(byte, 0b10000100);
    EXPECT_EQ(GetBitIdx(9).byte, 2);
    EXPECT_EQ(GetBitIdx(9).bit, 1);
    EXPECT_EQ(GetBitIdx(16).bit, 8);
    EXPECT_EQ(GetBitIdx(0).byte, 0);
    // 801 is 0x321, so its second group of four bits from the low end is 2.
    EXPECT_EQ(AnalyseBit(801, 4, 2), 2);
    EXPECT_EQ(AnalyseBit(801, 4, 9), 0);
    EXPECT_EQ(AnalyseBit(801, 4, 0), 0);
}

TEST(Times, GoBy) {
    World world;
    double since = World::RealTime();
    EXPECT_FALSE(WaitTime(since, 0.05));
    for (int frame = 0; frame < 4; ++frame) world.Step();
    EXPECT_TRUE(IsOnTime(0, 0.05));
    // Success moves since on to the present, which is why the same question fails right after.
    EXPECT_TRUE(WaitTime(since, 0.05));
    EXPECT_FALSE(WaitTime(since, 0.05));
    EXPECT_EQ(TimeSecToShowHour(7384) * 10000 + TimeSecToShowMin(7384) * 100 + TimeSecToShowSec(7384), 20304);
}

TEST(Times, AreToldWithoutZeroes) {
    gString::LoadDataFromTextAsset("72194=d\n72264=h\n72263=m");
    // The input is in minutes: 1500 is 1440 and 60, and the zero minutes are left out.
    EXPECT_EQ(GetTrainRemainTimeMsg(1500), "1d1h");
    EXPECT_EQ(GetTrainRemainTimeMsg(59), "59m");
    EXPECT_EQ(GetTrainRemainTimeMsg(0), "");
}

}  // namespace
