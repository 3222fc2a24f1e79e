#pragma once
// What players may write, and the marks in message texts.
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

struct rMsgExtraOut;

namespace gGameRuleFunc {

bool IsValidStr(std::string_view text);      // as a name: neither a forbidden name nor an illegal word
bool IsTalkValidStr(std::string_view text);  // no illegal word
// What is said, without blanks around it and with stars in place of such words.
std::string SubChinaTalkStr(std::string_view text);

// Whether one of the words occurs in the text, also when that is written in simplified characters.
bool CheckStrInArray(std::span<const std::string> words, std::string_view text);

// Takes off the first line of at most so many Big5 bytes,
// and ends it with a line feed. One character always fits.
std::string ClipFixedWordNum(std::string& text, int byCharNum);

// How many lines a text takes when none is wider than so many Big5 bytes, and how wide it gets. Marks for
// colours take no room.
struct WidgetTextInfo {
    int NumLines = 0, NumMaxLength = 0;
};
WidgetTextInfo CalcWidgetTextInfo(std::string_view text, int most);

// In eight digits of base 2, and in as few as it takes.
std::string DECtoBIN(uint8_t value);
std::string DECtoBIN_Trans10to2(uint8_t value);

// A message ready to be shown. Pairs of marks around a part of it, such as #r and /#r, make that red, give a
// sound or a face to go with it, or stand for a name or a new line; see TextRules.cpp.
std::string GetTransSymbolMsg(std::string_view message, rMsgExtraOut& extra);

}  // namespace gGameRuleFunc
