/*
 * Cuts a text into lines, strips comments and blanks, and hands what is left to ReadLine of the
 * derived class. A BadLine thrown there is logged and counted, and the reading goes on until the
 * text ends, StopReading is called or too many lines were bad.
 */
#include "client/base/data/CDataBehaviour_Text.h"

#include <algorithm>

#include "client/base/types/GTransWordsFunc.h"
#include "engine/core/Log.h"
#include "engine/text/Utf8.h"

namespace {

constexpr size_t kLargestText = 8 << 20;  // bytes
constexpr int kMostBadLines = 10000;      // each takes its time

// Changes A to Z only, so the bytes of longer UTF-8 characters stay as they are.
char Small(char letter) { return letter >= 'A' && letter <= 'Z' ? char(letter - 'A' + 'a') : letter; }

}  // namespace

bool CDataBehaviour_Text::LoadDataFromBytes(Bytes file) {
    if (file.size() > kLargestText) throw std::length_error("the text is too large");
    return LoadDataFromTextResource(
        GTransWordsFunc::GetFileText({reinterpret_cast<const char*>(file.data()), file.size()}));
}

bool CDataBehaviour_Text::LoadDataFromTextResource(std::string_view text) {
    Clear();
    int badLines = 0;
    m_stopped = false;
    // Counts empty and comment lines too, so the logged number is the line's place in the text.
    for (int number = 1; !text.empty() && !m_stopped; ++number) {
        const size_t end = std::min(text.find('\n'), text.size());
        std::string_view line = text.substr(0, end);
        // The last line may have no line break; then end + 1 would be past the text.
        text.remove_prefix(std::min(text.size(), end + 1));
        if (const size_t comment = line.find("//"); comment != line.npos) {
            line = line.substr(0, comment);
            // Drops the one character before the slashes as well: "12 //x" leaves "12".
            if (!line.empty() && m_comments == Comments::BeforeTheBlank)
                line = line.substr(0, Utf8::Offset(line, Utf8::Count(line) - 1));
        }
        line = Trim(line);
        if (line.empty()) continue;
        try {
            ReadLine(line);
        } catch (const BadLine& bad) {
            Log::Warning(fmt::format("{}:{}", DataFileName(), number), "{}: \"{}\"", bad.what(), line);
            // Gives up even under BadLines::GoOn; the records read so far stay.
            if (++badLines == kMostBadLines) return false;
        }
    }
    return badLines == 0 || m_badLines == BadLines::GoOn;
}

CDataBehaviour_Text::Fields CDataBehaviour_Text::Split(std::string_view line, char separator) {
    Fields fields;
    for (;;) {
        // Without a separator the whole rest is the last field, so there is at least one field,
        // and "a;;b" gives three.
        const size_t end = line.find(separator);
        fields.push_back(line.substr(0, end));
        if (end == line.npos) return fields;
        line.remove_prefix(end + 1);
    }
}

bool CDataBehaviour_Text::Same(std::string_view word, std::string_view keyword) {
    return std::equal(word.begin(), word.end(), keyword.begin(), keyword.end(),
                      [](char a, char b) { return Small(a) == Small(b); });
}

void CDataBehaviour_Text::ThrowBadNumber(const Fields& fields, size_t index) {
    if (index >= fields.size()) throw BadLine(fmt::format("field {} is missing", index + 1));
    throw BadLine(fmt::format("\"{}\" can't be field {}", fields[index], index + 1));
}
