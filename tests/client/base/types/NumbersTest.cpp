/*
 * Checks reading, narrowing and limiting of numbers. Reading reports failure as nullopt, Narrow
 * throws, and Limit silently takes the nearest value that fits.
 */
#include <gtest/gtest.h>

#include "client/base/types/Numbers.h"

namespace {

TEST(Numbers, AreReadOnlyFromWholeNumbers) {
    EXPECT_EQ(ParseNumber<int>(" \t-42\r\n"), -42);
    EXPECT_EQ(ParseNumber<int>("+7"), 7);
    EXPECT_EQ(ParseNumber<uint8_t>("255"), 255);
    EXPECT_EQ(ParseNumber<double>(" 0.25 "), 0.25);
    // The whole text must be one decimal number apart from outer blanks; the last entry is one
    // more than an int holds.
    for (const char* text : {"", " ", "-", "+", "+-1", "--1", "1a", "1 2", "1.5", "0x10", "2147483648"})
        EXPECT_EQ(ParseNumber<int>(text), std::nullopt) << text;
    EXPECT_EQ(ParseNumber<uint8_t>("256"), std::nullopt);
    EXPECT_EQ(ParseNumber<uint8_t>("-1"), std::nullopt);
}

TEST(Numbers, AreMadeOfAddresses) {
    using g_Func::IpToLong;
    EXPECT_EQ(IpToLong("1.2.3.4"), 0x01020304);
    // -1 is a valid address here, so failure can't be told by it and needs nullopt.
    EXPECT_EQ(IpToLong("255.255.255.255"), -1);
    for (const char* text : {"", "1.2.3", "1.2.3.256", "1.2.3.4.5", "a.b.c.d"})
        EXPECT_EQ(IpToLong(text), std::nullopt) << text;
    // The length comes first and counts the sign: -5 has 2 characters.
    EXPECT_EQ(g_Func::IntToLengthStr(-5), "2-5");
}

TEST(Numbers, AreNarrowedOnlyWhenTheyFit) {
    EXPECT_EQ(Narrow<uint8_t>(255), 255);
    EXPECT_THROW(Narrow<uint8_t>(256), std::out_of_range);
    EXPECT_THROW(Narrow<uint16_t>(-1), std::out_of_range);
    EXPECT_EQ(Limit<uint8_t>(-3), 0);
    EXPECT_EQ(Limit<int>(5'000'000'000), std::numeric_limits<int>::max());
    EXPECT_EQ(Limit<int>(-5'000'000'000), std::numeric_limits<int>::min());
    // All bits set is a huge unsigned number and must not be taken for -1.
    EXPECT_EQ(Limit<int>(~0ull), std::numeric_limits<int>::max());
}

}  // namespace
