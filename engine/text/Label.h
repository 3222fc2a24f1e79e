#pragma once
// Text in one font and size, with marks inside: [RRGGBB] or [RRGGBBAA] colours what follows until [-] or the
// next one (they nest), [b] [i] [u] [s] with [/b] … set the style, [url=ADDRESS]…[/url] makes a link. Other
// brackets are text.
#include <optional>
#include <string>
#include <vector>

#include "engine/draw/Widget.h"
#include "engine/text/Font.h"

class TextLayout;

// What happens to a text that is larger than its box. Shrink and Clamp keep the box: the letters get smaller,
// or what doesn't fit is left out. Resize makes the box as large as the text, ResizeHeight only as high.
enum class Overflow { Shrink, Clamp, Resize, ResizeHeight };
ENGINE_ENUM(Overflow, "shrink", "clamp", "resize", "resize-height");
enum class TextEffect { None, Shadow, Outline };
ENGINE_ENUM(TextEffect, "none", "shadow", "outline");
enum class Align { Automatic, Left, Center, Right };  // automatic follows the pivot
ENGINE_ENUM(Align, "automatic", "left", "center", "right");

class Label : public Widget {
public:
    static void Describe(Description<Label>& type);

    const std::string& Text() const { return m_text; }  // exactly what was set
    void SetText(std::string text);                     // setting the present text costs nothing
    int FontSize() const { return m_fontSize; }
    void SetFontSize(int size);
    const FontPtr& GetFont() const { return m_font; }  // empty for the default one
    void SetFont(FontPtr font);
    Overflow GetOverflow() const { return m_overflow; }
    void SetOverflow(Overflow overflow);
    void SetMaxWidth(int width);  // for Overflow::Resize: longer lines wrap; 0 for no limit
    void SetMaxLines(int lines);  // 0 for any number
    void SetFirstLine(int line);  // the ones before it are left out; for long texts that scroll
    void SetEffect(TextEffect effect, Color color = {0, 0, 0, 1}, Vec2 distance = {1, 1});
    void SetGradient(Color top, Color bottom);  // over the height of each line, on top of the colour
    void SetMarks(bool understood);             // false shows all brackets as they are

    // The sizes are right in the very call that changed the text.
    void SetSize(int width, int height) override;
    Vec2 PrintedSize() const;  // of the text itself
    int LineCount() const;
    int LinesIn(int height) const;              // how many lines have room there
    int LinesFor(std::string_view text) const;  // how many another text would take in this width
    Vec2 NaturalSize() const override;          // for the text in full size

    std::string LinkAt(Vec2 worldPoint) const;  // the address of the link there, or empty
    // Characters count without their marks. Places between them count from 0, before the first one.
    int CharacterAt(Vec2 worldPoint) const;  // the nearest place
    Rect CaretRect(int character) const;     // in local points
    std::vector<Rect> RangeRects(int first, int last) const;

    // What an input shows on its label without touching the text: where typing goes on, what is selected, and
    // what an input method has not settled yet.
    struct Cursor {
        int place = 0, anchor = 0;
        bool lit = true;
        std::string composing;
        bool operator==(const Cursor&) const = default;
    };
    void SetCursor(std::optional<Cursor> cursor);

    void Draw(Quads& quads) const override;

private:
    void Measure(int& width, int& height) const override;
    void Relayout();
    Font& UsedFont() const;
    const TextLayout& Layout() const;
    float LineDistance(int size) const;
    int LinesIn(int height, int size) const;
    bool ShowsOneLine() const;       // which is then cut at the sides of the box instead of wrapped
    Vec2 LineStart(int line) const;  // its upper left corner, in local points
    float PenAt(int line, int character) const;  // from there
    int LineOf(int character) const;
    int LineAt(Vec2 point) const;
    int CursorPlace() const;  // behind what is being composed
    Vec2 SizeOf(const TextLayout& layout, int fontSize) const;

    std::string m_text;
    int m_fontSize = 20;
    FontPtr m_font;
    Overflow m_overflow = Overflow::Shrink;
    Align m_align = Align::Automatic;
    TextEffect m_effect = TextEffect::None;
    Color m_effectColor{0, 0, 0, 1};
    Vec2 m_effectDistance{1, 1};
    Color m_gradientTop, m_gradientBottom;
    int m_maxWidth = 0, m_maxLines = 0, m_firstLine = 0;
    int m_lineSpacing = 0;  // on top of what the font has
    bool m_marks = true;
    bool m_fromTop = false;  // fills its box from the upper edge, whatever the pivot
    std::optional<Cursor> m_cursor;
    mutable std::shared_ptr<TextLayout> m_layout;  // made when first asked for
    mutable int m_shownSize = 0;                   // the font size after shrinking
    mutable float m_scrolled = 0;                  // a single line follows its cursor
};

// Takes all marks out of a text.
std::string StripMarks(std::string_view text);
// What shows a text as it stands, whatever brackets it has and whatever follows it.
std::string EscapeMarks(std::string_view text);
