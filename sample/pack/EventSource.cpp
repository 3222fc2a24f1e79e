/*
 * Splits event files into words and nests the lines by their indentation; LineReader then hands
 * the words of a line out one at a time. Each line carries its place, and a failed read throws a
 * Mistake with it, so callers need not check whether a word is there. Taking a word moves the
 * reader on, so calls must follow the order of the words, and End comes last to reject what is
 * left. A reader only refers to its line, which has to outlive it.
 */
#include "sample/pack/EventSource.h"

#include <fmt/format.h>

#include "client/base/types/Numbers.h"
#include "client/base/types/TextParts.h"
#include "engine/resource/Files.h"
#include "sample/pack/Packer.h"
#include "sample/pack/Sources.h"
#include "sample/pack/TablesSource.h"

namespace {

std::vector<EventLine::Word> WordsOf(std::string_view line, const std::string& place) {
    std::vector<EventLine::Word> words;
    // A // counts only where a word begins, so one inside quotes stays text. A quoted word runs to
    // the next quote, spaces included.
    for (line = Trim(line); !line.empty() && !line.starts_with("//"); line = Trim(line)) {
        const bool quoted = line[0] == '"';
        line.remove_prefix(quoted);
        if (quoted && line.find('"') == line.npos) throw Mistake(place, "a text lacks its closing quote");
        words.push_back({std::string(g_Func::CutStrBeforeKey(line, quoted ? "\"" : " ")), quoted});
    }
    return words;
}

std::optional<TPoint> PointOf(std::string_view word) {
    // CutStrBeforeKey takes the x and the comma off the word, so x must be declared before y:
    // "120,80" gives 120, then 80.
    const auto x = ParseNumber<uint16_t>(g_Func::CutStrBeforeKey(word, ",")), y = ParseNumber<uint16_t>(word);
    return x && y ? std::optional(TPoint{*x, *y}) : std::nullopt;
}

}  // namespace

std::vector<EventLine> ReadEventLines(const std::filesystem::path& file) {
    const std::string content = Files::ReadText(file.string()).value_or("");
    std::vector<EventLine> top;
    std::vector<std::pair<size_t, std::vector<EventLine>*>> open{{0, &top}};  // by how far they are indented
    std::string_view text = content;
    for (int number = 1; !text.empty(); ++number) {
        const std::string_view source = NextLine(text);
        EventLine line{fmt::format("{}:{}", file.string(), number)};
        line.words = WordsOf(source, line.place);
        if (line.words.empty()) continue;
        const size_t indent = source.find_first_not_of(' ');
        // A deeper line opens the list below the last line. The pointer stays good because deeper
        // lists are closed before an outer one grows, which may move its lines in memory.
        if (indent > open.back().first && !open.back().second->empty())
            open.emplace_back(indent, &open.back().second->back().below);
        while (indent < open.back().first) open.pop_back();
        // Indents of 0, 4 and then 2 end here: the 2 closes the list at 4 and doesn't match the 0.
        if (indent != open.back().first)
            throw Mistake(line.place, "is indented like none of the lines above");
        open.back().second->push_back(std::move(line));
    }
    return top;
}

std::vector<EventLine> ReadAllEventLines(const std::filesystem::path& folder) {
    std::vector<EventLine> all;
    if (!std::filesystem::exists(folder)) return all;
    for (const auto& file : FilesIn(folder, ".txt"))
        std::ranges::move(ReadEventLines(file), std::back_inserter(all));
    return all;
}

void LineReader::Fail(const std::string& why) const { throw Mistake(m_line.place, why); }

void LineReader::End() const {
    if (Left()) Fail(fmt::format("what is \"{}\"?", m_rest[0].text));
}

const EventLine::Word& LineReader::Next(std::string_view what) {
    if (m_rest.empty()) Fail(fmt::format("{} is missing", what));
    return std::exchange(m_rest, m_rest.subspan(1))[0];
}

bool LineReader::Takes(std::string_view word) {
    // A quoted word is never a keyword, so a text or a name may read like one.
    if (m_rest.empty() || m_rest[0].quoted || m_rest[0].text != word) return false;
    Next(word);
    return true;
}

bool LineReader::NumberFollows() const { return Left() && ParseNumber<int>(m_rest[0].text); }
bool LineReader::PointFollows() const { return Left() && PointOf(m_rest[0].text); }

int LineReader::Number(int least, int most) {
    const std::string& word = Next("a number").text;
    const auto number = ParseNumber<int>(word);
    if (!number || *number < least || *number > most)
        Fail(fmt::format("\"{}\" is no number from {} to {}", word, least, most));
    return *number;
}

TPoint LineReader::Point() {
    const std::string& word = Next("a point x,y").text;
    const auto point = PointOf(word);
    if (!point) Fail(fmt::format("\"{}\" is no point x,y", word));
    return *point;
}

uint16_t LineReader::Record(const std::string& table) {
    // A number is taken as it stands; only a name is looked up in the table.
    if (NumberFollows()) return static_cast<uint16_t>(Number(1, UINT16_MAX));
    return static_cast<uint16_t>(
        m_tables.NumberOf(table, Next("a name of " + table + ".txt").text, m_line.place));
}

int LineReader::TakesOneOf(std::span<const std::string_view> words) {
    for (size_t i = 0; i < words.size(); ++i)
        if (Takes(words[i])) return static_cast<int>(i) + 1;
    return 0;
}

int LineReader::OneOf(std::span<const std::string_view> words) {
    const int found = TakesOneOf(words);
    if (!found) Fail(fmt::format("one of these must follow: {}", fmt::join(words, " ")));
    return found;
}
