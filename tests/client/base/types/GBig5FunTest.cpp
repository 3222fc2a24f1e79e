/*
 * Checks the conversions between UTF-8 and Big5 or UTF-16 and between traditional and simplified
 * characters. Packets carry bytes as PacketText, so most checks go through GetBytes and GetString,
 * and lengths and offsets count Big5 bytes. The partner lists of the two forms are shared state
 * that downloaded lists extend and Reset restores.
 */
#include <gtest/gtest.h>
#include <iconv.h>

#include "client/base/types/GBig5Fun.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/Utf16.h"

namespace {

using namespace GBig5Fun;

// As the C library converts it.
std::string Converted(const char* to, const char* from, std::string text) {
    const iconv_t converter = iconv_open(to, from);
    char out[16];
    char *in = text.data(), *end = out;
    size_t left = text.size(), room = sizeof out;
    // iconv moves end past what it wrote and returns -1 for bytes it can't convert; such a pair
    // yields an empty text. The 16 bytes of room suffice for the single character passed here.
    const bool done = iconv(converter, &in, &left, &end, &room) != static_cast<size_t>(-1);
    iconv_close(converter);
    return done ? std::string(out, end) : "";
}

TEST(Big5, AgreesWithTheLibraryOnAllCharacters) {
    int compared = 0;
    for (int lead = 0xA1; lead <= 0xF9; ++lead)
        for (int trail = 0x40; trail <= 0xFE; ++trail) {
            const std::string pair{static_cast<char>(lead), static_cast<char>(trail)};
            const std::string expected = Converted("UTF-8", "BIG5", pair), text = GetString(PacketText{pair});
            // Comparing UTF-8 bytewise follows the order of code points, so this range test holds
            // for whole characters.
            if (expected.empty() || (expected >= "\uE000" && expected <= "\uF8FF")) continue;  // private use
            ASSERT_EQ(text, expected);
            // Compares the text and not the pair, so a character with two codes may come back as
            // the other one.
            EXPECT_EQ(GetString(GetBytes(text)), text);
            EXPECT_EQ(GetLength(text), 2);
            ++compared;
        }
    // Without this the test would pass with nothing compared if the library refused every pair.
    EXPECT_GT(compared, 13400);
    EXPECT_EQ(GetBytes("複").bytes, "\xBD\xC6");
    EXPECT_EQ(GetBytes("A1一十").bytes, "A1\xA4\x40\xA4\x51");
    EXPECT_EQ(GetString(GetBytes("あの")), "あの");
}

TEST(Big5, ReadsAnyBytes) {
    // A NUL ends the text, even behind a lead byte. A bad pair costs both its bytes and gives one
    // ?, so three times \xFE gives two. \xFF and \x80 are no lead bytes and are read singly.
    const struct {
        std::string bytes, text;
    } cases[] = {
        {std::string("A\0B", 3), "A"},
        {"\xA4", "?"},
        {"\xA1\x30"
         "A",
         "?A"},
        {"\x81\x40"
         "A",
         "?A"},
        {"\xFE\xFE\xFE", "??"},
        {"\xA4\x40\xFF\x80", "一\u00FF\u0080"},
        {"\xA3\xE5", "?"},
        {std::string("\xA4\0B", 3), "?"},
        {"", ""},
    };
    for (const auto& [bytes, text] : cases) EXPECT_EQ(GetString(PacketText{bytes}), text);
}

TEST(Big5, LeavesOutWhatItLacks) {
    EXPECT_EQ(GetBytes("a😀b\xFF").bytes, "ab");
    EXPECT_EQ(GetLength("😀"), 0);
    const std::string name(10000, 'x');
    EXPECT_EQ(GetLength(name), 10000);
}

TEST(Big5, CutsBetweenCharacters) {
    const PacketText two = GetBytes("一一");
    // 一一 is four bytes; 3 falls inside the second character and steps back to 2, while a place
    // beyond the end stays as it is.
    EXPECT_EQ(CalcWarpPos(two, 3), 2);
    EXPECT_EQ(CalcWarpPos(two, 4), 4);
    EXPECT_EQ(CalcWarpPos(two, 9), 9);
    EXPECT_EQ(CalcWarpPos(two, 0), -1);
    EXPECT_EQ(CalcWarpPos(two, 1), 0);
    // Offsets are taken without regard to characters: bytes 1 and 2 of A4 40 A4 40 are an @ and a
    // lead byte without its partner.
    EXPECT_EQ(Substring("一一", 1, 2), "@?");
    EXPECT_EQ(Substring("ab一c", 2, 100), "一c");
    // A start outside the text returns it whole, not empty.
    EXPECT_EQ(Substring("abc", 4, 1), "abc");
    EXPECT_EQ(Substring("abc", -1, 1), "abc");
    EXPECT_EQ(Remove("ab一c", 1, 3), "ac");
    EXPECT_EQ(CutSysWord("a\tb\n一"), "ab一");
    EXPECT_TRUE(isBIG5("一"));
    EXPECT_FALSE(isBIG5("a一"));
    // Each lead byte from 0xA1 has 157 trail bytes, and 一 is A4 40, the first of the fourth row.
    EXPECT_EQ(BIG5Offset("一"), 3 * 157);
}

TEST(Forms, AreConvertedCharacterByCharacter) {
    // Whole phrases go before single characters, and longer ones before shorter: 大逃殺 is replaced
    // before the 逃殺 that remains.
    const struct {
        const char *traditional, *simplified;
    } shown[] = {
        {"伺服器", "服务器"},
        {"異教徒", "邪恶之徒"},
        {"可惡的異教徒，", " "},
        {"乾", "干"},
        {"諮", "咨"},
        {"蔔", "蔔"},
        {"Lv.9 é", "Lv.9 é"},
        {"", ""},
        {"😀", "😀"},
        {"大逃殺逃殺", "生存游戏生存"},
    };
    for (const auto& [traditional, simplified] : shown)
        EXPECT_EQ(ToStringSimplified(traditional), simplified);
    // 乾 becomes 干, but 干 becomes 幹, so the two conversions don't undo each other.
    EXPECT_EQ(ToStringTraditional("干"), "幹");
    EXPECT_EQ(ToStringTraditional("碹"), "鏇");
    EXPECT_EQ(ToStringTraditional("万龟"), "萬龜");
    EXPECT_EQ(GetString(GTransWordsFunc::ToLocalStr("呵呵，咨询", true)), "呵呵，咨詢");
}

TEST(Forms, GrowByDownloadedLists) {
    AddTraditional("峯裏蔔\n甲");
    EXPECT_EQ(ToStringSimplified("峯"), "峯");  // has no partner yet
    // The lists are paired by position, so 峯 meets 峰 only once both have arrived.
    AddSimplified("峰里卜\n乙");
    EXPECT_EQ(ToStringSimplified("峯蔔甲\n"), "峰卜甲\n");  // the last pair takes no part
    // Drops the added pairs, which would otherwise reach the tests that follow.
    Reset();
    EXPECT_EQ(ToStringSimplified("峯"), "峯");
}

TEST(PacketTexts, AreBig5OrUtf16) {
    using namespace GTransWordsFunc;
    EXPECT_EQ(ToLocalStr("干", true), GBig5Fun::GetBytes("幹"));
    EXPECT_EQ(ToLocalStr("干"), GBig5Fun::GetBytes("干"));
    EXPECT_EQ(GTransWordsFunc::GetString(PacketText{"\xB8\x55"}, true), "万");
    // Units are little-endian: A is 41 00 and 一, U+4E00, is 00 4E.
    EXPECT_EQ(Unicode_StrToChar("A一").bytes, std::string("A\0\0\x4E", 4));
    for (const char* text : {"", "A", "一😀b"}) EXPECT_EQ(Unicode_CharToStr(Unicode_StrToChar(text)), text);
    EXPECT_EQ(Unicode_CharToStr(PacketText{std::string("A\0B", 3)}), "A");  // half a unit
    EXPECT_EQ(Unicode_CharToStr(PacketText{std::string("\0\xD8"
                                                       "A\0",
                                                       4)}),
              "\uFFFDA");  // half a character
}

}  // namespace
