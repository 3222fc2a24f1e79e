// Texts come from the server, from files and from other players: none may break what works on them.
#include <gtest/gtest.h>

#include <random>

#include "client/base/rules/TextRules.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/OleDate.h"
#include "client/base/types/TextParts.h"
#include "client/base/types/WordList.h"
#include "client/base/types/gString.h"
#include "client/base/types/rMsgExtraOut.h"

namespace {

// Builds random texts from meaningful fragments and stray bytes. The generator has a fixed seed,
// so a failing round comes back at the same place in the next run.
class AnyBytes : public testing::Test {
protected:
    // A mix of what means something to one of them.
    std::string Next() {
        // 龍 stands beside \xE9\xBE, its first two bytes in UTF-8, so whole and broken characters
        // both occur.
        static const std::string kPieces[] = {"#r",  "/#r", "#s",  "/#S", "#f", "/#f",      "[FF00", "]",
                                              "[-]", "{0",  "{1:", "}",   "{",  "D99999",   ",-9",   "00.0#;",
                                              "=",   ";",   "\\n", "\n",  "龍", "\xE9\xBE", "\xA4",  "\x81"};
        std::string text;
        // Takes 0 to 11 parts; three times in four a part is a known piece, otherwise a single
        // byte of any value.
        for (int count = Below(12); count > 0; --count)
            text +=
                Below(4) ? kPieces[Below(std::size(kPieces))] : std::string(1, static_cast<char>(Below(256)));
        return text;
    }
    // Gives 0 to limit - 1, since the distribution includes its upper bound; limit must be at
    // least 1.
    int Below(size_t limit) {
        return std::uniform_int_distribution<int>(0, static_cast<int>(limit) - 1)(m_random);
    }

    std::mt19937 m_random{1};
};

TEST_F(AnyBytes, AreTakenAsTheyAre) {
    const WordList words("龍\n#r\n00");
    for (int round = 0; round < 5000; ++round) {
        const std::string text = Next();
        SCOPED_TRACE(testing::PrintToString(text));

        const std::string decoded = GTransWordsFunc::GetString(PacketText{text}, true);
        EXPECT_LE(decoded.size(), text.size() * 15);  // one character may become a remark
        EXPECT_EQ(GBig5Fun::GetBytes(text).bytes.size(), static_cast<size_t>(GBig5Fun::GetLength(text)));
        // The offsets may lie beyond the text or inside a character; the results don't matter
        // here, only that the calls return.
        GBig5Fun::Substring(text, Below(9), Below(9));
        GBig5Fun::Remove(text, Below(9), Below(9));
        EXPECT_LE(GBig5Fun::CalcWarpPos(PacketText{text}, Below(9)), 8);
        GTransWordsFunc::Unicode_CharToStr(PacketText{text});

        // Masking one word must not leave or form another one.
        EXPECT_FALSE(words.OccursIn(words.Mask(text)));
        // Bounds the widths a text can ask for: {1:D99999} must not produce 99999 digits.
        EXPECT_LT(Format(text, round, 0.5).size(), 5000u);
        OleDate::Text(round, text);
        gString::LoadDataFromTextAsset(text);

        rMsgExtraOut extra;
        gGameRuleFunc::GetTransSymbolMsg(text, extra);
        gGameRuleFunc::CalcWidgetTextInfo(text, Below(9));
        std::string rest = text, lines;
        while (!rest.empty()) lines += gGameRuleFunc::ClipFixedWordNum(rest, 4);
        // Clipping adds line breaks, so they are removed on both sides; every other byte must
        // survive, broken characters included.
        EXPECT_EQ(ReplaceAll(lines, "\n", ""), ReplaceAll(text, "\n", ""));
    }
}

}  // namespace
