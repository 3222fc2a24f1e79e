/*
 * Checks the numbered message texts and the lists of forbidden words, both of which are read from
 * plain text and kept in static state. What one call has loaded stays until another replaces it.
 */
#include <gtest/gtest.h>

#include "client/base/types/WordList.h"
#include "client/base/types/gString.h"
#include "engine/core/Log.h"

namespace {

TEST(MessageTexts, AreReadFromTables) {
    // The text ends at a second "=" or at ";", a written \n becomes a line break, and blanks after
    // the "=" stay. Of two lines with the same number the later wins.
    gString::ProcseeData(
        "100=Hello;greeting\r\n101=a=b\n102=first\\nsecond\\n\n\nx=abc\n103\n +104 = {0} of {1}\n105=;\n"
        "99999999999=z\n100=Hello again");
    EXPECT_EQ(gString::STR(100), "Hello again");
    EXPECT_EQ(gString::STR(101), "a");
    EXPECT_EQ(gString::STR(102), "first\nsecond\n");
    EXPECT_EQ(gString::STR(104, 1, "two"), " 1 of two");
    EXPECT_EQ(gString::STR(105), "");

    // This way of loading adds to the table: 100 is replaced and 101 stays. ProcseeData below
    // replaces the whole table, unless its text is empty.
    EXPECT_TRUE(gString::LoadDataFromTextAsset("100=Bye\n200=New"));
    EXPECT_EQ(gString::STR(100), "Bye");
    EXPECT_EQ(gString::STR(200), "New");
    EXPECT_EQ(gString::STR(101), "a");
    EXPECT_FALSE(gString::LoadDataFromTextAsset(""));
    gString::ProcseeData("");
    EXPECT_EQ(gString::STR(100), "Bye");
    gString::ProcseeData("1=one");
    EXPECT_EQ(gString::STR(100), "#100");
}

TEST(MessageTexts, ShowTheirNumberWhenMissing) {
    int logged = 0;
    const auto former = Log::Listen([&](Log::Level, std::string_view, std::string_view) { ++logged; });
    EXPECT_EQ(gString::STR(-77), "#-77");
    EXPECT_EQ(gString::STR(-77, 5), "#-77");
    Log::Listen(former);
    // Two requests for the same missing number are logged once.
    EXPECT_EQ(logged, 1);
}

TEST(WordLists, KeepOneWordALine) {
    gString::ProcessIllegalWords("  bad \r\n\n   \n笨蛋");
    EXPECT_EQ(gString::IllegalWords().Words(), (std::vector<std::string>{"bad", "笨蛋"}));
    gString::ProcessIllegalWords("");
    EXPECT_EQ(gString::IllegalWords().Words().size(), 2u);
    EXPECT_TRUE(gString::ForbidNames().Words().empty());
}

TEST(WordLists, FindAndMask) {
    const WordList words("蛋糕\n笨蛋\nbad\nba\naa");
    EXPECT_TRUE(words.OccursIn("你是笨蛋"));
    EXPECT_FALSE(words.OccursIn("你是蛋"));
    EXPECT_FALSE(words.OccursIn("Bad"));
    EXPECT_FALSE(words.OccursIn(""));
    const std::pair<const char*, const char*> cases[] = {
        {"你是笨蛋!", "你是****!"}, {"笨蛋糕", "笨****"},  // the earlier word of the list wins
        {"bad bat", "*** **t"},     {"aaaaa", "****a"},   {"", ""}, {"\xE7\xAC", "\xE7\xAC"},
    };
    // A Chinese character becomes two stars, a letter one. Masked text can't match again: once 蛋糕
    // is gone from 笨蛋糕, 笨蛋 isn't found, and aaaaa holds aa twice with one a left over. Half a
    // character passes unchanged.
    for (const auto& [text, masked] : cases) EXPECT_EQ(words.Mask(text), masked);
}

}  // namespace
