/*
 * Checks helpers that cut, trim, split and replace text. Those that cut take a string_view and
 * shorten it in place while they return a piece, so the lines of such a test hang together: each
 * works on what the one before has left.
 */
#include <gtest/gtest.h>

#include "client/base/types/TextParts.h"

namespace {

using namespace g_Func;

TEST(TextParts, AreCutAtKeys) {
    std::string_view text = "a,b,c";
    EXPECT_EQ(CutStrBeforeKey(text, ","), "a");
    EXPECT_EQ(text, "b,c");
    EXPECT_EQ(CutStrAfterKey(text, ","), "c");
    EXPECT_EQ(text, "b");
    // Without a comma left, cutting from the end gives nothing and keeps the text, while cutting
    // from the front takes all of it.
    EXPECT_EQ(CutStrAfterKey(text, ","), "");
    EXPECT_EQ(text, "b");
    EXPECT_EQ(CutStrBeforeKey(text, ","), "b");
    EXPECT_EQ(text, "");
}

TEST(TextParts, AreTrimmedOfChineseBlanksToo) {
    EXPECT_EQ(Trim("\u3000 a\u3000b \u3000\r\n"), "a\u3000b");
    EXPECT_EQ(Trim("\u3000\u3000"), "");
}

// The order of the list decides, not that of the text: A= comes first in the text, yet B= with
// index 0 is found.
TEST(TextParts, FollowTheFirstKeyOfTheList) {
    constexpr std::string_view kKeys[] = {"B=", "A="};
    std::string_view text = "A= 1 B= 2 ";
    EXPECT_EQ(OutKeyInStr(text, kKeys), 0);
    EXPECT_EQ(text, "2");
    EXPECT_EQ(OutKeyInStr(text, kKeys), -1);
    EXPECT_EQ(text, "2");
}

TEST(TextParts, AreLines) {
    std::string_view text = "one\r\n\ntwo";
    EXPECT_EQ(NextLine(text), "one");
    EXPECT_EQ(NextLine(text), "");
    EXPECT_EQ(NextLine(text), "two");
    EXPECT_TRUE(text.empty());
}

TEST(TextParts, AreReplaced) {
    EXPECT_EQ(ReplaceAll("aXbXX", "X", "yX"), "ayXbyXyX");
    EXPECT_EQ(ReplaceAll("abc", "", "x"), "abc");
    EXPECT_EQ(ReplaceAll("", "a", "x"), "");
}

}  // namespace
