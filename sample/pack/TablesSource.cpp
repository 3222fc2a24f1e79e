/*
 * Reads the readable tables into lists of records and translates their words into the numbers and
 * texts of the client's records. The constructor reads the words first, because their sections
 * name the tables to read and hold the rules by which Fill later understands each line. Fill finds
 * the fields of a line and asks Value for its numbers, and Value asks NumberOf when a word names
 * another record. Converted texts are kept in m_texts, so filled records must not outlive this
 * object. Mistakes are thrown with the file and line they come from.
 */
#include "sample/pack/TablesSource.h"

#include <fmt/format.h>

#include <functional>

#include "client/base/data/TableFormat.h"
#include "client/base/types/GBig5Fun.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/TextParts.h"
#include "engine/resource/Files.h"
#include "sample/pack/Sources.h"

namespace fs = std::filesystem;

namespace {

constexpr std::string_view kWords = "words";

std::string_view Word(std::string_view& text) {
    text = Trim(text);
    const std::string_view word = text.substr(0, std::min(text.find_first_of(" \t"), text.size()));
    text = Trim(text.substr(word.size()));
    return word;
}

std::vector<std::string_view> Parts(std::string_view text, std::string_view separator) {
    std::vector<std::string_view> parts;
    while (!text.empty()) parts.push_back(Trim(g_Func::CutStrBeforeKey(text, separator)));
    return parts;
}

// Calls `take` with each line that says something, and with its place.
void EachLine(const fs::path& file, const std::function<void(std::string_view, const std::string&)>& take) {
    // A file that can't be read gives no lines. The views handed to `take` point into this string
    // and are gone afterwards.
    const std::string content = Files::ReadText(file.string()).value_or("");
    std::string_view text = content;
    // Skipped lines are counted as well, so that places match the file.
    for (int number = 1; !text.empty(); ++number) {
        std::string_view line = NextLine(text);
        if (Trim(line).starts_with("//")) continue;
        // A remark needs a blank before it: `a//b` stays whole. Blanks at the start of the line
        // are kept, as ReadRecords tells by them whether a record begins.
        line = line.substr(0, line.find(" //"));
        if (!Trim(line).empty()) take(line, fmt::format("{}:{}", file.string(), number));
    }
}

// Where the values of a field go: its elements one after the other, also those of records within the record.
struct Spot {
    const TableField* field;
    void* record;
    int element;
};
// Gathers the spots of equal field names in one list. Three inner records with the fields A and B
// give A three spots and B three, so one line can fill A across all of them.
void Collect(const RecordLayout& layout, void* record, std::map<std::string, std::vector<Spot>>& places) {
    for (const TableField& field : layout.Fields()) {
        for (int i = 0; i < field.Count(); ++i) {
            if (field.Parts())
                Collect(*field.Parts(), field.Element(record, i), places);
            else
                places[field.Name()].push_back({&field, record, i});
        }
    }
}

}  // namespace

TablesSource::TablesSource(const fs::path& folder) {
    for (const auto& file : WithNamesakes(folder / fmt::format("{}.txt", kWords))) ReadWords(file);
    // Only tables with a section in the words are read. `taken` spans all files of a table, so a
    // number can't come again in the folder of a feature.
    for (const auto& [table, words] : m_words) {
        std::map<int, std::string> taken;
        for (const auto& file : WithNamesakes(folder / (table + ".txt"))) ReadRecords(file, taken);
    }
}

void TablesSource::ReadWords(const fs::path& file) {
    Words* words = nullptr;
    EachLine(file, [&](std::string_view line, const std::string& place) {
        if (line.starts_with('[')) {
            // A map doesn't move its entries, so the pointer holds while sections are added. A
            // section named again goes on where it was.
            words = &m_words[std::string(line.substr(1, line.find(']') - 1))];
            return;
        }
        const std::string name(Word(line));
        const std::string_view verb = Word(line);
        if (!words) throw Mistake(place, "belongs to no [table]");
        if (verb == "names") {
            words->tables[name] = line;
        } else if (verb == "counts") {
            // With 100 here, +5 becomes 105 in Value, while a plain 5 stays 5.
            words->neutral[name] = ParseNumber<double>(line).value_or(0);
        } else if (verb == "means") {
            for (std::string_view part : Parts(line, ",")) {
                const std::string word(Word(part));
                const auto number = ParseNumber<double>(part);
                if (!number) throw Mistake(place, "no number stands behind " + word);
                words->numbers[name][word] = *number;
            }
        } else if (verb == "fills") {
            for (std::string_view part : Parts(line, ",")) {
                std::string_view field = Word(part);
                // `Power[2] 1` starts at the third element of Power and adds 1. Without the
                // brackets and the number both are 0.
                Target target{std::string(g_Func::CutStrBeforeKey(field, "["))};
                if (!field.empty())
                    target.first = ParseNumber<int>(field.substr(0, field.size() - 1)).value_or(0);
                target.added = ParseNumber<double>(part).value_or(0);
                words->lines[name].push_back(std::move(target));
            }
        } else {
            throw Mistake(place, fmt::format("\"{}\" is none of: fills, names, means, counts", verb));
        }
    });
}

void TablesSource::ReadRecords(const fs::path& file, std::map<int, std::string>& taken) {
    // The stem leaves out the folder, so the file of a feature adds to the same list as its
    // namesake. `before` marks where this file's own records begin.
    auto& records = m_records[file.stem()];
    const size_t before = records.size();
    EachLine(file, [&](std::string_view line, const std::string& place) {
        const bool begins = line[0] != ' ' && line[0] != '\t';
        const std::string name(Word(line));
        if (!begins) {
            if (records.size() == before) throw Mistake(place, "belongs to no record");
            if (name == "Like")
                records.back().like = line;
            else
                records.back().lines.push_back({place, name, std::string(line)});
            return;
        }
        const auto number = ParseNumber<int>(name);
        if (!number || *number < 0)
            throw Mistake(place, "a record begins with its number, its lines with a blank");
        // Any number of patterns may share the 0; other numbers must be new to the table.
        if (const auto [first, isNew] = taken.emplace(*number, place); !isNew && *number)
            throw Mistake(place, fmt::format("the number {} is taken: {}", *number, first->second));
        records.push_back({place, std::string(line), *number, {}, {}, records.size() == before});
    });
}

const std::vector<TablesSource::Record>& TablesSource::Records(const std::string& table) const {
    static const std::vector<Record> kNone;
    const auto found = m_records.find(table);
    return found == m_records.end() ? kNone : found->second;
}

void TablesSource::Add(const std::string& table, Record record) {
    auto& records = m_records[table];
    if (const auto other = std::ranges::find(records, record.number, &Record::number); other != records.end())
        throw Mistake(other->place,
                      fmt::format("the number {} is needed for {}", record.number, record.place));
    // The new record follows the last one read, so unless its beginsFile is set, EachRecord starts
    // it from the pattern still running there. The list may move as it grows, so references to its
    // records don't outlast this.
    records.push_back(std::move(record));
}

int TablesSource::NumberOf(const std::string& table, const std::string& name,
                           const std::string& place) const {
    const Record* found = nullptr;
    for (const Record& record : Records(table)) {
        // What stands behind a picture's name describes it.
        std::string_view own = record.name;
        // A record named `apple red` answers to its whole name and to `apple`. If another is named
        // `apple`, asking for that is a mistake, which is why the search goes on after its first
        // find.
        if (record.number == 0 || (own != name && Word(own) != name)) continue;
        if (found)
            throw Mistake(
                place, fmt::format("\"{}\" is the name of two: {} and {}", name, found->place, record.place));
        found = &record;
    }
    if (!found) throw Mistake(place, fmt::format("there is no \"{}\" in {}.txt", name, table));
    return found->number;
}

double TablesSource::Value(const Words& words, const Line& line, const std::string& field,
                           const std::string& text) const {
    // What is said of the line goes before what is said of the field.
    const auto said = [&](const auto& map) {
        const auto found = map.find(line.name);
        return found == map.end() ? map.find(field) : found;
    };
    if (const auto number = ParseNumber<double>(text)) {
        const auto neutral = said(words.neutral);
        const bool counts = neutral != words.neutral.end() && (text[0] == '+' || text[0] == '-');
        return counts ? neutral->second + *number : *number;
    }
    const auto numbers = said(words.numbers);
    const auto number = [&](std::string_view word) -> std::optional<double> {
        if (numbers == words.numbers.end()) return std::nullopt;
        const auto found = numbers->second.find(std::string(word));
        return found == numbers->second.end() ? std::nullopt : std::optional(found->second);
    };
    const auto names = said(words.tables);
    // A word with a number of its own wins over a record of that name.
    if (names != words.tables.end() && !number(text)) return NumberOf(names->second, text, line.place);
    double sum = 0;
    // Words can be added up: with fire at 1 and ice at 4, `fire+ice` gives 5. One unknown word
    // fails the whole.
    for (const std::string_view word : Parts(text, "+")) {
        const auto known = number(word);
        if (!known)
            throw Mistake(line.place, fmt::format("{} can't be \"{}\"; see {}.txt", line.name, word, kWords));
        sum += *known;
    }
    return sum;
}

void TablesSource::Fill(const std::string& table, const std::vector<Line>& lines, const RecordLayout& layout,
                        void* record) {
    std::map<std::string, std::vector<Spot>> places;
    Collect(layout, record, places);
    std::map<std::string, std::string> texts;
    std::map<std::string, std::string> given;
    // Throws for a table that has no section in the words.
    const Words& words = m_words.at(table);
    for (const Line& line : lines) {
        const auto named = words.lines.find(line.name);
        const std::vector<Target> targets =
            named == words.lines.end() ? std::vector<Target>{{line.name}} : named->second;
        // All fields are checked before one is looked up, since the brackets of a map would make
        // an empty list for an unknown name, and the first spot is read just below.
        for (const Target& target : targets)
            if (!places.contains(target.field))
                throw Mistake(line.place, "there is no field " + target.field);

        const Spot& first = places[targets[0].field][0];
        if (first.field->GetKind() == TableField::Kind::Text) {
            // A text may have several lines.
            std::string& text = texts[targets[0].field] += line.value;
            // The text so far is converted anew with each line, and lines are joined without a
            // blank. A deque leaves its strings in place as it grows, so pointers into earlier
            // ones hold.
            const std::string& big5 = m_texts.emplace_back(GBig5Fun::GetBytes(text).bytes);
            // Converting back shows whether a character was lost.
            if (GBig5Fun::GetString({reinterpret_cast<const uint8_t*>(big5.data()), big5.size()}) != text)
                throw Mistake(line.place, "Big5 lacks a character of this text");
            *static_cast<TableText*>(first.field->Element(first.record, 0)) = TableText(big5.c_str());
            continue;
        }
        // Unlike a text, a line of numbers may come only once in a call. A record can still
        // override its pattern, which was filled by an earlier call.
        if (const auto [before, isNew] = given.emplace(line.name, line.place); !isNew)
            throw Mistake(line.place, fmt::format("{} was given before: {}", line.name, before->second));
        int element = 0;
        // Groups between commas go to successive elements, the words within a group to successive
        // targets. With targets A and B, where B adds 2, `10, 20 30` sets A to 10 and 20, and B to
        // 12 and 32.
        for (std::string_view group : Parts(line.value, ",")) {
            double value = 0;
            for (const Target& target : targets) {
                // The last value serves for all fields that are left.
                const bool own = !group.empty();
                if (own) value = Value(words, line, target.field, std::string(Word(group)));
                const auto& elements = places[target.field];
                const size_t place = target.first + element;
                if (place >= elements.size())
                    throw Mistake(line.place,
                                  fmt::format("{} has {} values at most", line.name, elements.size()));
                try {
                    elements[place].field->Set(elements[place].record, elements[place].element,
                                               value + target.added);
                } catch (const std::invalid_argument& wrong) {
                    throw Mistake(line.place, wrong.what());
                }
            }
            if (!group.empty()) throw Mistake(line.place, fmt::format("what is \"{}\"?", group));
            ++element;
        }
    }
}

void TablesSource::Lengthen(const RecordLayout& layout, void* record) {
    constexpr size_t kLongestName = 20;  // bytes; only those of missions have room for more
    static const std::string kRest = GBig5Fun::GetBytes("一二三四五六七八九十").bytes;
    for (const TableField& field : layout.Fields()) {
        if (field.GetKind() != TableField::Kind::Text || field.Name() == "MusicName") continue;
        auto& text = *static_cast<TableText*>(field.Element(record, 0));
        std::string& longer = m_texts.emplace_back(text.Big5());
        // The filling goes before the first #0 that isn't at the very start, so only the first
        // part grows. One byte of the width stays free, and a Name stops at 20 bytes.
        const size_t end = std::min(longer.find("#0", 1), longer.size()),
                     room = field.Name() == "Name" ? std::min<size_t>(field.Width() - 1, kLongestName)
                                                   : field.Width() - 1;
        // Characters of two bytes are added while a whole one fits: a Name of 5 bytes with room
        // for 20 gets 14 more and ends at 19. A text that already fills its room is left as it is.
        std::string rest;
        while (longer.size() + rest.size() + 2 <= room) rest += kRest.substr(rest.size() % kRest.size(), 2);
        longer.insert(end, rest);
        text = TableText(longer.c_str());
    }
}

std::string TablesSource::Numbered(const fs::path& file) const {
    const std::string content = Files::ReadText(file.string()).value_or("");
    std::string_view text = content;
    std::string numbered;
    for (int number = 1; !text.empty(); ++number) {
        std::string_view line = NextLine(text);
        const std::string place = fmt::format("{}:{}", file.string(), number);
        // `{items/apple}` becomes the number of apple in items. A line of remarks turns into an
        // empty one, which keeps the count of lines. The test runs again after each brace, so `//`
        // right behind one ends the line too.
        while (!line.starts_with("//") && !line.empty()) {
            numbered += g_Func::CutStrBeforeKey(line, "{");
            if (line.empty()) break;
            std::string_view name = g_Func::CutStrBeforeKey(line, "}");
            const std::string table(g_Func::CutStrBeforeKey(name, "/"));
            numbered += std::to_string(NumberOf(table, std::string(name), place));
        }
        numbered += '\n';
    }
    return numbered;
}
