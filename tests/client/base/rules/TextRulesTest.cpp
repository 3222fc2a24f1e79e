/*
 * Checks how texts are screened for words, cut and measured by width, and turned from marked
 * messages into shown ones. The word lists belong to gString and outlast a test, so the test that
 * fills the list of names empties it again. GetTransSymbolMsg returns the text to show and hands a
 * sound or a face back through rMsgExtraOut.
 */
#include <gtest/gtest.h>

#include "client/base/rules/TextRules.h"
#include "client/base/types/GivenName.h"
#include "client/base/types/gString.h"
#include "client/base/types/rMsgExtraOut.h"
#include "engine/text/Label.h"

using namespace gGameRuleFunc;

namespace {

TEST(TextRules, NamesAndTalkAreCheckedForWords) {
    gString::ProcessIllegalWords("壞蛋\ndarn\n");
    gString::ProcessForbidNames("客服\n");
    EXPECT_TRUE(IsValidStr(""));
    EXPECT_TRUE(IsValidStr("阿明"));
    EXPECT_FALSE(IsValidStr("小壞蛋"));
    EXPECT_FALSE(IsValidStr("客服小美"));
    EXPECT_TRUE(IsTalkValidStr("客服小美"));
    EXPECT_FALSE(IsTalkValidStr("oh darn it"));

    EXPECT_EQ(SubChinaTalkStr("   "), "   ");
    EXPECT_EQ(SubChinaTalkStr("  abc  "), "abc");
    // Outer spaces go, and each hit here becomes four asterisks, whether two Chinese characters or
    // four letters. 客服 is masked although IsTalkValidStr accepts it.
    EXPECT_EQ(SubChinaTalkStr(" 壞蛋! darn 客服 "), "****! **** ****");
    gString::ProcessForbidNames("\n");  // none, for the other tests
}

TEST(TextRules, WordsAreFoundInBothWaysOfWriting) {
    // The empty word must be skipped: it occurs in any text and would make 小虎 a hit.
    const std::string words[] = {"", "龍"};
    EXPECT_TRUE(CheckStrInArray(words, "小龍"));
    EXPECT_TRUE(CheckStrInArray(words, "小龙"));
    EXPECT_FALSE(CheckStrInArray(words, "小虎"));
}

TEST(TextRules, LinesAreClippedByWidth) {
    std::string text = "ab中文";
    // ab fills two columns and 中 needs two more, which exceeds 3, so the cut falls before it and
    // text keeps the rest.
    EXPECT_EQ(ClipFixedWordNum(text, 3), "ab\n");
    EXPECT_EQ(text, "中文");
    EXPECT_EQ(ClipFixedWordNum(text, 1), "中\n");  // or clipping would never end
    EXPECT_EQ(ClipFixedWordNum(text, 6), "文\n");
    EXPECT_EQ(ClipFixedWordNum(text, 6), "\n");
}

TEST(TextRules, LinesAreCountedByWidth) {
    // Marks take no width: 25 columns give lines of 10, 10 and 5, then come the empty line and
    // 12345, five in all.
    const auto info = CalcWidgetTextInfo("[FF0000]一二三四五六七八九十十二a[-]\n\n12345", 10);
    EXPECT_EQ(info.NumLines, 5);
    EXPECT_EQ(info.NumMaxLength, 10);
    EXPECT_EQ(CalcWidgetTextInfo("", 10).NumLines, 0);
    EXPECT_EQ(CalcWidgetTextInfo("[ab", 0).NumLines, 3);
}

TEST(TextRules, MarksOfMessagesBecomeWhatTheyMean) {
    using enum E_MsgSyntaxExtraKind;
    const struct {
        const char *message, *shown;
        E_MsgSyntaxExtraKind kind = None;
        const char* detail = "";
    } cases[] = {
        {"", ""},
        {"plain", "plain"},
        {"#r危險/#r!", "[FF0000]危險[-]!"},
        {"#R危險/#r!", "[FF0000]危險[-]!"},
        {"#r never closed", "#r never closed"},
        {"Go#e/#enext", "Go\nnext"},
        {"costs #p5/#p #b!/#b", "costs 5 !"},
        {"#sSE001/#sHello", "Hello", PlaySEB, "SE001"},
        {"#SSE001/#SHello", "Hello", PlaySEB, "SE001"},
        {"#sA/#s#sB/#sHello", "Hello", PlaySEB, "B"},
        {"#sSE001/#s#rHello/#r#e/#e", "[FF0000]Hello[-]\n", PlaySEB, "SE001"},
        {"#f07/#fHi", "Hi", BigFace, "07"},
        {"#f/#fHi", "Hi"},
        {"abc/#s", "abc"},
        {"abc/#s#s", "abc#s"},
    };
    for (const auto& test : cases) {
        // Starts with old content, because a message without sound or face must reset it to None
        // and an empty detail.
        rMsgExtraOut extra{BigFace, "from before"};
        EXPECT_EQ(GetTransSymbolMsg(test.message, extra), test.shown);
        EXPECT_EQ(extra.Kind, test.kind) << test.message;
        EXPECT_EQ(extra.Detail, test.detail) << test.message;
    }
}

TEST(TextRules, ANameInAMessageHasNoMarks) {
    for (const std::string name : {"#n", "/#R", "a#e/#e"}) {
        rMsgExtraOut extra;
        // The name sits inside real marks, and only those may act: #r colours, #n vanishes, #e
        // breaks the line.
        const std::string shown =
            GetTransSymbolMsg("#r" + GivenName(name).Shown() + "/#r #n/#nhere#e/#e", extra);
        EXPECT_EQ(StripMarks(shown), name + " here\n");
    }
}

}  // namespace
