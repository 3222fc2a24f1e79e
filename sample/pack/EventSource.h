#pragma once
// A line of a file of events, with the lines that are indented below it. docs/events.md has the language.
#include <filesystem>
#include <span>
#include <string>
#include <vector>

#include "client/base/types/TPoint.h"

class TablesSource;

struct EventLine {
    struct Word {
        std::string text;
        bool quoted = false;
    };
    std::string place;  // "file:line"
    std::vector<Word> words;
    std::vector<EventLine> below;

    const std::string& Verb() const { return words[0].text; }
};

// The emotions over heads, from E101 on.
inline constexpr std::string_view kFeelings[] = {
    "happy",  "laughing", "in-love",   "sad",  "crying", "angry",        "surprised", "wondering",
    "sleepy", "sweating", "shy",       "cool", "heart",  "broken-heart", "idea",      "singing",
    "money",  "dizzy",    "well-done", "no",   "hungry", "cheering",     "scared",    "speechless"};

// Those at the margin. Throws a Mistake, as does everything here.
std::vector<EventLine> ReadEventLines(const std::filesystem::path& file);
// Of the folder's text files, if it is there.
std::vector<EventLine> ReadAllEventLines(const std::filesystem::path& folder);

// Takes the words of a line one after the other, from the one behind its verb.
class LineReader {
public:
    LineReader(const EventLine& line, const TablesSource& tables)
        : m_line(line), m_rest(std::span(line.words).subspan(1)), m_tables(tables) {}

    size_t Left() const { return m_rest.size(); }
    bool Takes(std::string_view word);  // only if that comes next
    bool NumberFollows() const;
    bool PointFollows() const;
    const EventLine::Word& Next(std::string_view what);
    int Number(int least, int most);
    TPoint Point();
    uint16_t Record(const std::string& table);                // by its name or its number
    int OneOf(std::span<const std::string_view> words);       // its place among them, from 1
    int TakesOneOf(std::span<const std::string_view> words);  // or 0
    void End() const;
    [[noreturn]] void Fail(const std::string& why) const;

    const std::string& Place() const { return m_line.place; }

private:
    const EventLine& m_line;
    std::span<const EventLine::Word> m_rest;
    const TablesSource& m_tables;
};
