#pragma once
// How a text stands: its characters without marks, how each looks, and where lines end. All measures are for
// the size 1, so that a text which must shrink is read only once.
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"

class Font;

class TextLayout {
public:
    TextLayout(std::string_view text, Font& font, bool marks);

    struct Style {
        bool colored = false, bold = false, italic = false, underlined = false, struck = false;
        Color color;    // of a mark
        int link = -1;  // index of its address
        bool operator==(const Style&) const = default;
    };
    struct Character {
        char32_t code;
        uint32_t style;
        float advance;
    };
    struct Line {
        int first, end;  // characters; a line feed is the last one of its line
        float width;     // without blanks at its end
    };

    // Ends lines at their feeds, and before they get wider than `width`; 0 for no limit. No line begins with
    // a closing punctuation mark unless it must. False when lines beyond `maxLines`, if that isn't 0, were
    // left out or a word was torn.
    bool Break(float width, int maxLines);
    void DropLines(int count);  // at the beginning; one always stays
    // Forgets the characters behind the last line, and those of it that begin beyond `width`; 0 for no limit.
    void DropUnseen(float width);

    const std::vector<Character>& Characters() const { return m_characters; }
    const Style& StyleOf(const Character& character) const { return m_styles[character.style]; }
    const std::string& Link(int index) const { return m_links.at(index); }
    const std::vector<Line>& Lines() const { return m_lines; }  // after Break at least one
    float Width() const { return m_width; }                     // of the widest line

private:
    std::vector<Character> m_characters;
    std::vector<Style> m_styles;
    std::vector<std::string> m_links;
    std::vector<Line> m_lines;
    float m_width = 0;
};
