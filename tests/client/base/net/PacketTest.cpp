/*
 * Fixes the byte layout of the fields and checks that PacketReader gets back what PacketWriter
 * wrote. The rest covers the edges: a message that ends too early reads as zeros without an error,
 * while a value too large for its field is refused when it is written.
 */
#include <gtest/gtest.h>

#include "client/base/net/CBaseConnect.h"

namespace {

// Takes ints so that bytes above 127 can be written as plain numbers.
PacketText Bytes(std::initializer_list<int> values) {
    PacketText text;
    for (const int value : values) text.bytes += static_cast<char>(value);
    return text;
}

TEST(Packet, FieldsHaveTheirLayout) {
    // -2 is 0xFFFFFFFE, and the low byte 254 goes first.
    EXPECT_EQ(CBaseConnect::IntToChar(-2), Bytes({254, 255, 255, 255}));
    EXPECT_EQ(CBaseConnect::DWordToChar(0x80000001u), Bytes({1, 0, 0, 128}));
    EXPECT_EQ(CBaseConnect::WordToChar(300), Bytes({0x2C, 1}));
    EXPECT_EQ(CBaseConnect::ByteToChar(200), Bytes({200}));
    EXPECT_EQ(CBaseConnect::BoolToChar(true), Bytes({1}));
    // A float travels as an eight-byte double: 1.5 is 0x3FF8000000000000, which ends in 248, 63.
    EXPECT_EQ(CBaseConnect::FloatToChar(1.5f), Bytes({0, 0, 0, 0, 0, 0, 248, 63}));
    EXPECT_EQ(CBaseConnect::FloatToChar(0.1f),
              Bytes({0, 0, 0, 160, 153, 153, 185, 63}));  // the float, widened
    EXPECT_EQ(CBaseConnect::DoubleToChar(0.1), Bytes({154, 153, 153, 153, 153, 153, 185, 63}));
}

TEST(Packet, WhatIsWrittenIsRead) {
    PacketReader in(PacketWriter()
                        .Write<int32_t>(-2)
                        .Write<uint32_t>(4'000'000'000u)
                        .Write<uint16_t>(65535)
                        .Write<bool>(true)
                        .Write<float>(0.1f)
                        .Write<double>(0.1)
                        .WriteText({"name"})
                        .WriteBytes({"rest"}));
    EXPECT_EQ(in.Read<int32_t>(), -2);
    EXPECT_EQ(in.Read<uint32_t>(), 4'000'000'000u);
    EXPECT_EQ(in.Read<uint16_t>(), 65535);
    EXPECT_TRUE(in.Read<bool>());
    EXPECT_EQ(in.Read<float>(), 0.1f);
    EXPECT_EQ(in.Read<double>(), 0.1);
    EXPECT_EQ(in.ReadText(), PacketText{"name"});
    // The rest has no length in front, so it can only be the last field.
    EXPECT_EQ(in.ReadRest(), PacketText{"rest"});
    EXPECT_TRUE(in.AtEnd());
}

TEST(Packet, OnlyOneIsTrue) { EXPECT_FALSE(PacketReader(Bytes({2})).Read<bool>()); }

TEST(Packet, WhatIsMissingReadsAsZeroAndEndsTheReading) {
    PacketReader in(Bytes({7, 1, 2, 3}));
    EXPECT_EQ(in.Read<uint8_t>(), 7);
    // Three bytes are left where four are needed: the value is 0 rather than a part of it, and the
    // three are given up, so later reads find nothing either.
    EXPECT_EQ(in.Read<int32_t>(), 0);
    EXPECT_TRUE(in.AtEnd());
    EXPECT_EQ(in.Read<double>(), 0);
    EXPECT_EQ(in.ReadText(), PacketText());

    // The length says 200 but two bytes follow; a text keeps what is there.
    PacketReader text(Bytes({200, 'a', 'b'}));
    EXPECT_EQ(text.ReadText(), PacketText{"ab"});
    EXPECT_TRUE(text.AtEnd());
}

TEST(Packet, ValuesThatDoNotFitAreRefused) {
    EXPECT_THROW(CBaseConnect::ByteToChar(256), std::out_of_range);
    EXPECT_THROW(CBaseConnect::WordToChar(-1), std::out_of_range);
    // 2^31 is one more than an int32_t holds.
    EXPECT_THROW(CBaseConnect::IntToChar(int64_t{1} << 31), std::out_of_range);
    // The length of a text is a single byte, so 255 is the longest.
    EXPECT_THROW(PacketWriter().WriteText({std::string(256, 'x')}), std::out_of_range);
}

}  // namespace
