/*
 * Keeps the numbered texts and both word lists in one store that is made at its first use. A table
 * is read line by line, and of two lines with the same number the later one counts. Loading all
 * texts anew clears the old ones, so a reference that STR gave to a loaded text must not be kept
 * beyond that.
 */
#include "client/base/types/gString.h"

#include <unordered_map>

#include "client/base/types/Numbers.h"
#include "client/base/types/WordList.h"
#include "engine/core/Log.h"

namespace {

struct Texts {
    std::unordered_map<int, std::string> byNumber, missing;
    WordList illegalWords, forbidNames;
};

Texts& All() {
    static Texts texts;
    return texts;
}

}  // namespace

const std::string& gString::STR(int number) {
    Texts& texts = All();
    const auto found = texts.byNumber.find(number);
    if (found != texts.byNumber.end()) return found->second;
    // The "#" texts have a map of their own, so Contains stays false for them and a text loaded
    // later wins.
    const auto [missing, isNew] = texts.missing.try_emplace(number, "#" + std::to_string(number));
    if (isNew) Log::Warning("message texts", "there is no text {}", number);
    return missing->second;
}

bool gString::Contains(int number) { return All().byNumber.contains(number); }

void gString::ProcseeData(std::string_view table) {
    if (table.empty()) return;
    All().byNumber.clear();
    LoadDataFromTextAsset(table);
}

bool gString::LoadDataFromTextAsset(std::string_view table) {
    if (table.empty()) return false;
    while (!table.empty()) {
        std::string_view line = NextLine(table);
        if (line.find('=') == line.npos) continue;
        const auto number = ParseNumber<int>(g_Func::CutStrBeforeKey(line, "="));
        if (!number) continue;
        // The text ends at the next "=" or ";": "12=Hello;greeting" stores "Hello" under 12.
        const std::string_view text = line.substr(0, line.find_first_of("=;"));
        All().byNumber[*number] = ReplaceAll(text, "\\n", "\n");
    }
    return true;
}

const WordList& gString::IllegalWords() { return All().illegalWords; }
const WordList& gString::ForbidNames() { return All().forbidNames; }

void gString::ProcessIllegalWords(std::string_view list) {
    if (!list.empty()) All().illegalWords = WordList(list);
}

void gString::ProcessForbidNames(std::string_view list) {
    if (!list.empty()) All().forbidNames = WordList(list);
}
