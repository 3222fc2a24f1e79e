#pragma once
// The readable tables: who has which number, which words
// stand for numbers, and what the lines of a record say.
#include <deque>
#include <filesystem>
#include <map>
#include <string>
#include <vector>

class RecordLayout;

class TablesSource {
public:
    struct Line {
        std::string place, name, value;
    };
    struct Record {
        std::string place, name;
        int number;        // 0 for a pattern: the records behind it begin as its copy
        std::string like;  // the pattern as whose copy it begins itself
        std::vector<Line> lines;
        bool beginsFile;  // patterns hold within their file only
    };

    explicit TablesSource(const std::filesystem::path& folder);

    bool isRough = false;  // all texts of binary tables are as long as they can be

    const std::vector<Record>& Records(const std::string& table) const;
    int NumberOf(const std::string& table, const std::string& name, const std::string& place) const;
    void Add(const std::string& table, Record record);  // from a source of another kind
    // Puts what the lines say into a record of the client. Texts live as long as this.
    void Fill(const std::string& table, const std::vector<Line>& lines, const RecordLayout& layout,
              void* record);
    // Makes each text as long as its field allows; the first part of one that has several.
    void Lengthen(const RecordLayout& layout, void* record);
    // A text file with the number in place of each {name} or {table/name}.
    std::string Numbered(const std::filesystem::path& file) const;

private:
    struct Target {  // a field that a line fills
        std::string field;
        int first = 0;     // the element that the first value goes to
        double added = 0;  // when the line gives one value for several fields
    };
    struct Words {
        std::map<std::string, std::vector<Target>> lines;
        std::map<std::string, std::map<std::string, double>> numbers;  // by field
        std::map<std::string, std::string> tables;                     // whose records a field names
        std::map<std::string, double> neutral;                         // from which +1 and -1 count
    };

    void ReadRecords(const std::filesystem::path& file, std::map<int, std::string>& taken);
    void ReadWords(const std::filesystem::path& file);
    double Value(const Words& words, const Line& line, const std::string& field,
                 const std::string& text) const;

    std::map<std::string, std::vector<Record>> m_records;
    std::map<std::string, Words> m_words;
    std::deque<std::string> m_texts;
};
