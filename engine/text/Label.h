#pragma once
// Text in one font and size, with marks inside: [RRGGBB] or [RRGGBBAA] colours what follows until [-] or the next one
// (they nest), [b] [i] [u] [s] with [/b] … set the style, [url=ADDRESS]…[/url] makes a link. Other brackets are text.
#include <string>
#include <vector>

#include "engine/draw/Widget.h"
#include "engine/text/Font.h"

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
    const FontPtr& GetFont() const { return m_font; }   // empty for the default one
    void SetFont(FontPtr font);
    Overflow GetOverflow() const { return m_overflow; }
    void SetOverflow(Overflow overflow);
    void SetMaxWidth(int width);  // for Overflow::Resize: longer lines wrap; 0 for no limit
    void SetMaxLines(int lines);  // 0 for any number
    void SetEffect(TextEffect effect, Color color = {0, 0, 0, 1}, Vec2 distance = {1, 1});
    void SetGradient(Color top, Color bottom);  // over the height of each line
    void SetMarks(bool understood);             // false shows all brackets as they are

    // All of these are right in the very call that changed the text.
    int Width() const;
    int Height() const;
    Vec2 PrintedSize() const;  // of the text itself
    int LineCount() const;
    Vec2 NaturalSize() const override { return PrintedSize(); }

    std::string LinkAt(Vec2 worldPoint) const;  // the address of the link there, or empty
    // Characters count without their marks.
    int CharacterAt(Vec2 worldPoint) const;
    Rect CaretRect(int character) const;  // in local points
    std::vector<Rect> RangeRects(int first, int last) const;

    void Draw(Quads& quads) const override;

private:
    friend class LabelLayout;
    struct Layout;
    const Layout& GetLayout() const;
    void Relayout();

    std::string m_text;
    int m_fontSize = 20;
    FontPtr m_font;
    Overflow m_overflow = Overflow::Shrink;
    Align m_align = Align::Automatic;
    TextEffect m_effect = TextEffect::None;
    Color m_effectColor{0, 0, 0, 1};
    Vec2 m_effectDistance{1, 1};
    Color m_gradientTop, m_gradientBottom;
    int m_maxWidth = 0, m_maxLines = 0;
    int m_lineSpacing = 0;
    bool m_marks = true;
    mutable std::shared_ptr<const Layout> m_layout;  // made when first asked for
};

// Takes all marks out of a text.
std::string StripMarks(std::string_view text);
