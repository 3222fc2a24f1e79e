/*
 * Finds listed words in a text by an index that the constructor builds: the first character of a
 * word leads to the lengths of the words that begin with it, and pieces of those lengths are
 * looked up whole. OccursIn and Mask share this search through Find and differ in what their
 * callbacks do with a hit. Places and lengths count bytes of UTF-8.
 */
#include "client/base/types/WordList.h"

#include <algorithm>
#include <map>

#include "client/base/types/GBig5Fun.h"
#include "client/base/types/TextParts.h"
#include "engine/text/Utf8.h"

WordList::WordList(std::string_view lines) {
    constexpr int kMostLines = 10000;
    // Blank and repeated lines count towards the limit too.
    for (int line = 0; line < kMostLines && !lines.empty(); ++line) {
        const std::string_view word = Trim(NextLine(lines));
        // The size is read before the word is appended, so it is the word's own index. A repeated
        // word keeps its first one.
        if (word.empty() || !m_places.try_emplace(std::string(word), static_cast<int>(m_words.size())).second)
            continue;
        size_t at = 0;
        m_lengths[Utf8::Next(word, at)].insert(word.size());
        m_words.emplace_back(word);
    }
}

// Calls visit(word, place) for every occurrence until it returns false.
template <class Visit>
void WordList::Find(std::string_view text, Visit visit) const {
    for (size_t at = 0; at < text.size();) {
        const size_t place = at;
        const auto lengths = m_lengths.find(Utf8::Next(text, at));
        if (lengths == m_lengths.end()) continue;
        for (const size_t length : lengths->second) {
            // The set is in ascending order, so once one length is too long, the rest are as well.
            if (length > text.size() - place) break;
            const auto word = m_places.find(text.substr(place, length));
            if (word != m_places.end() && !visit(word->second, place)) return;
        }
    }
}

bool WordList::OccursIn(std::string_view text) const {
    bool occurs = false;
    Find(text, [&](int, size_t) {
        occurs = true;
        return false;
    });
    return occurs;
}

std::string WordList::Mask(std::string_view text) const {
    std::vector<std::pair<int, size_t>> found;  // word, place
    Find(text, [&](int word, size_t place) {
        found.emplace_back(word, place);
        return true;
    });
    // Sorts by index in the list first, then by place, which gives earlier words their precedence.
    std::sort(found.begin(), found.end());

    std::vector<bool> hidden(text.size());
    std::map<size_t, const std::string*> masks;
    for (const auto& [word, place] : found) {
        const auto first = hidden.begin() + place, last = first + m_words[word].size();
        // An occurrence that touches hidden bytes is dropped whole: with the list "bc", "ab", the
        // text "abc" becomes "a**".
        if (std::find(first, last, true) != last) continue;
        std::fill(first, last, true);
        masks[place] = &m_words[word];
    }

    std::string masked;
    size_t at = 0;
    // The map runs from left to right and its entries don't overlap, so place - at can't fall
    // below zero.
    for (const auto& [place, word] : masks) {
        masked += text.substr(at, place - at);
        masked.append(GBig5Fun::GetLength(*word), '*');
        // Moves on by the word's length in UTF-8, which may differ from the number of stars.
        at = place + word->size();
    }
    return masked += text.substr(at);
}
