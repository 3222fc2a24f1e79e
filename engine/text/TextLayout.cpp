/*
 * Turns text with marks into characters with styles and advances, and cuts these into lines. The
 * constructor and StripMarks both leave it to ReadMark what is a mark, so they agree on which
 * brackets are text. The text is read once; Break only rebuilds the lines and can run again for
 * another width. DropLines and DropUnseen need the lines of Break, and what DropUnseen forgets no
 * later Break brings back.
 */
#include "engine/text/TextLayout.h"

#include "engine/text/Font.h"
#include "engine/text/Label.h"
#include "engine/text/Utf8.h"

namespace {

// Bounds the search for a closing bracket, so that many unclosed ones don't each cost a walk to
// the end of the text.
constexpr size_t kLongestAddress = 1000;
constexpr char32_t kParagraphEnd = 0x2029;  // ends all marks with the line

// Only kind tells whether this is a mark, as length is also set for brackets that are text. The
// address points into the text that was read.
struct Mark {
    enum Kind { None, Color, EndColor, Bold, Italic, Underline, Strike, Link } kind = None;
    bool on = true;
    size_t length = 0;  // in bytes, with the brackets
    ::Color color;
    std::string_view address;
};

int HexDigit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'A' && c <= 'F') return c - 'A' + 10;
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    return -1;
}

// Needs 6 or 8 digits, which ReadMark checks. Without the last pair alpha stays 255: FF8000 gives
// 255, 128, 0, 255.
bool ReadColor(std::string_view digits, Color& color) {
    int bytes[4] = {0, 0, 0, 255};
    for (size_t i = 0; i < digits.size(); i += 2) {
        const int high = HexDigit(digits[i]), low = HexDigit(digits[i + 1]);
        if (high < 0 || low < 0) return false;
        bytes[i / 2] = high * 16 + low;
    }
    color = Color::Bytes(bytes[0], bytes[1], bytes[2], bytes[3]);
    return true;
}

// The mark at the beginning of a text that begins with a bracket, if it is one.
Mark ReadMark(std::string_view text) {
    const size_t end = text.substr(0, kLongestAddress).find(']');
    if (end == std::string_view::npos) return {};
    std::string_view name = text.substr(1, end - 1);
    Mark mark{.length = end + 1};
    if (name == "-") {
        mark.kind = Mark::EndColor;
    } else if (name.starts_with("url=")) {
        // Asked before the length, because url=ab has 6 characters and would be tried as a colour.
        mark.kind = Mark::Link;
        mark.address = name.substr(4);
    } else if (name.size() == 6 || name.size() == 8) {
        if (ReadColor(name, mark.color)) mark.kind = Mark::Color;
    } else {
        if (name.starts_with('/')) {
            mark.on = false;
            name.remove_prefix(1);
        }
        if (name == "b")
            mark.kind = Mark::Bold;
        else if (name == "i")
            mark.kind = Mark::Italic;
        else if (name == "u")
            mark.kind = Mark::Underline;
        else if (name == "s")
            mark.kind = Mark::Strike;
        else if (name == "url" && !mark.on)
            mark.kind = Mark::Link;
    }
    return mark;
}

bool IsBlank(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000; }

// Scripts without blanks between words: a line may end after any character.
bool IsIdeograph(char32_t c) {
    return (c >= 0x2E80 && c < 0xA4D0) || (c >= 0xAC00 && c < 0xD7B0) || (c >= 0xF900 && c < 0xFB00) ||
           (c >= 0xFE30 && c < 0xFE50) || (c >= 0xFF00 && c < 0xFFF0) || c >= 0x1F000;
}

bool IsOneOf(std::u32string_view set, char32_t c) {
    // Kana, Han and Hangul syllables lie in this range and nothing from either set does, so they
    // skip the search.
    const bool isLetter = c >= 0x3040 && c < 0xFE00;  // most of what is asked for
    return !isLetter && set.find(c) != std::u32string_view::npos;
}

// Never before a blank, so blanks stay with the line they follow: "to be" can only break before
// the b. Where a isn't a blank, one of the two must be an ideograph.
bool MayBreakBetween(char32_t a, char32_t b) {
    constexpr std::u32string_view kOpening = U"([{‘“〈《「『【〔〖（［｛";
    constexpr std::u32string_view kClosing = U"!%),.:;?]}·’”…、。々〉》」』】〕〗！％），．：；？］｝～";
    if (IsBlank(b)) return false;
    if (!IsBlank(a) && !IsIdeograph(a) && !IsIdeograph(b)) return false;
    return !IsOneOf(kClosing, b) && !IsOneOf(kOpening, a);
}

}  // namespace

std::string StripMarks(std::string_view text) {
    std::string plain;
    for (size_t at = 0; at < text.size();) {
        const Mark mark = text[at] == '[' ? ReadMark(text.substr(at)) : Mark{};
        if (mark.kind == Mark::None)
            plain += text[at++];
        else
            at += mark.length;
    }
    return plain;
}

std::string EscapeMarks(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        escaped += c;
        // [b] becomes [[/s]b]: the first bracket now closes after /s, and "[/s" names no mark.
        if (c == '[') escaped += "[/s]";  // a mark without effect, with which no other one begins
    }
    return escaped;
}

TextLayout::TextLayout(std::string_view text, Font& font, bool marks) {
    m_characters.reserve(text.size() < 64 ? text.size() : size_t(Utf8::Count(text)));
    m_styles.emplace_back();
    Style style;
    std::vector<Color> colors;
    for (size_t at = 0; at < text.size();) {
        const Mark mark = marks && text[at] == '[' ? ReadMark(text.substr(at)) : Mark{};
        if (mark.kind == Mark::None) {
            char32_t code = Utf8::Next(text, at);
            if (code == kParagraphEnd) {
                code = '\n';
                style = {};
                colors.clear();
            }
            // A style is stored only once a character needs it and it differs from the last one,
            // so style numbers never fall along the text.
            if (style != m_styles.back()) m_styles.push_back(style);
            m_characters.push_back({code, uint32_t(m_styles.size() - 1), font.Advance(code, style.bold)});
            continue;
        }
        at += mark.length;
        switch (mark.kind) {
            case Mark::Color:
                colors.push_back(mark.color);
                break;
            case Mark::EndColor:
                if (!colors.empty()) colors.pop_back();
                break;
            case Mark::Bold:
                style.bold = mark.on;
                break;
            case Mark::Italic:
                style.italic = mark.on;
                break;
            case Mark::Underline:
                style.underlined = mark.on;
                break;
            case Mark::Strike:
                style.struck = mark.on;
                break;
            case Mark::Link:
                style.link = mark.on ? static_cast<int>(m_links.size()) : -1;
                if (mark.on) m_links.emplace_back(mark.address);
                break;
            case Mark::None:
                break;
        }
        style.colored = !colors.empty();
        style.color = style.colored ? colors.back() : Color{};
    }
}

bool TextLayout::Break(float width, int maxLines) {
    m_lines.clear();
    m_width = 0;
    bool whole = true;
    const int count = static_cast<int>(m_characters.size());
    const auto isFull = [&] { return maxLines > 0 && static_cast<int>(m_lines.size()) >= maxLines; };

    int first = 0;
    float pen = 0, inked = 0;  // without and with the blanks at the end left out
    int chance = -1;           // where the line could end
    float chanceWidth = 0;
    const auto endLine = [&](int end, float lineWidth) {
        m_lines.push_back({first, end, lineWidth});
        m_width = std::max(m_width, lineWidth);
        first = end;
        pen = inked = 0;
        chance = -1;
    };
    for (int i = 0; i < count; ++i) {
        const Character& character = m_characters[i];
        if (character.code == '\n') {
            endLine(i + 1, inked);
            // Behind a feed at the very end only an empty line is left out, which still counts as
            // whole.
            if (isFull()) return whole && first == count;
            continue;
        }
        if (i > first && MayBreakBetween(m_characters[i - 1].code, character.code)) {
            chance = i;
            chanceWidth = inked;
        }
        const bool isBlank = IsBlank(character.code);
        // i > first gives a line at least one character, so a letter wider than the limit can't
        // stall the loop. Blanks may stick out. The small addition keeps rounding from wrapping a
        // text that just fits.
        if (width > 0 && i > first && !isBlank && pen + character.advance > width + 1e-4f) {
            if (chance < 0) {
                whole = false;
                chance = i;
                chanceWidth = inked;
            }
            endLine(chance, chanceWidth);
            if (isFull()) return false;
            // Characters behind the break are measured again as part of the new line; ++i leads to
            // first.
            i = first - 1;
            continue;
        }
        pen += character.advance;
        if (!isBlank) inked = pen;
    }
    endLine(count, inked);
    return whole;
}

void TextLayout::DropLines(int count) {
    if (count <= 0) return;
    m_lines.erase(m_lines.begin(), m_lines.begin() + std::min<ptrdiff_t>(count, std::ssize(m_lines) - 1));
    m_width = 0;
    for (const Line& line : m_lines) m_width = std::max(m_width, line.width);
}

void TextLayout::DropUnseen(float width) {
    Line& last = m_lines.back();
    float pen = 0;
    // Setting last.end to i also ends the loop. A character that crosses the edge stays, as it
    // begins before it.
    for (int i = last.first; width > 0 && i < last.end; pen += m_characters[i++].advance)
        if (pen > width) last.end = i;
    if (last.end == std::ssize(m_characters)) return;
    m_characters.resize(last.end);
    m_characters.shrink_to_fit();
    // The last character left has the highest style number still in use, so the styles behind it
    // can go.
    m_styles.resize(m_characters.empty() ? 1 : m_characters.back().style + 1);
    m_styles.shrink_to_fit();
}
