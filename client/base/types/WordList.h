#pragma once
// Words that players may not use. Looking through a line costs the same however long the list is.
#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

class WordList {
public:
    WordList() = default;
    explicit WordList(std::string_view lines);  // one word a line; blanks around it don't count

    const std::vector<std::string>& Words() const { return m_words; }
    // Whether one of them occurs anywhere in the text, letter for letter.
    bool OccursIn(std::string_view text) const;
    // Each occurrence becomes as many stars as the word has Big5 bytes; earlier words of the list go first.
    std::string Mask(std::string_view text) const;

private:
    template <class Visit>
    void Find(std::string_view text, Visit visit) const;

    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };

    std::vector<std::string> m_words;
    std::unordered_map<std::string, int, Hash, std::equal_to<>> m_places;  // in the list
    std::unordered_map<char32_t, std::set<size_t>> m_lengths;  // of the words that begin with a character
};
