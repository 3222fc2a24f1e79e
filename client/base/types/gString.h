#pragma once
// The texts that the player sees, by number, and the words that players may not use.
#include <string>
#include <string_view>

#include "client/base/types/Format.h"

class WordList;

namespace gString {

// A number without a text reads as "#" and the number, and is logged once.
const std::string& STR(int number);
bool Contains(int number);
// The text with its places filled in.
template <class... Values>
    requires(sizeof...(Values) > 0)
std::string STR(int number, const Values&... values) {
    return Format(STR(number), values...);
}

// Lines "number=text;remark", where \n begins a new line. Others are passed over.
void ProcseeData(std::string_view table);            // in place of all texts, unless it is empty
bool LoadDataFromTextAsset(std::string_view table);  // adds and replaces; false when it is empty

const WordList& IllegalWords();  // neither in names nor in what is said
const WordList& ForbidNames();   // not in names
// Lists with a word on each line; an empty one changes nothing.
void ProcessIllegalWords(std::string_view list);
void ProcessForbidNames(std::string_view list);

}  // namespace gString
