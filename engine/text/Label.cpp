/*
 * Lays out a text when somebody needs its lines, and draws it with its effect, selection and
 * caret. Setters store a value and either drop the layout through Relayout or merely ask for a new
 * drawing; Layout then builds the lines and settles the shown size. LineStart and PenAt turn lines
 * and characters into places, and drawing, links, clicks and selections rely on the same places.
 * While something is being composed, the layout contains it, so character numbers of the layout
 * and of the text differ behind the cursor.
 */
#include "engine/text/Label.h"

#include <utility>

#include "engine/draw/Panel.h"
#include "engine/draw/Screen.h"
#include "engine/text/TextLayout.h"
#include "engine/text/Utf8.h"

static const TypeName<Label> kName("label");

namespace {

constexpr int kSmallestFont = 8;      // that a text shrinks to
constexpr int kMostLetters = 100000;  // each is drawn, also where nobody sees it
constexpr Color kSelection{0.25f, 0.5f, 0.95f, 0.45f};

// Pictures are sharp when they lie exactly on pixels. Panels are put on whole pixels, so what counts is the
// place on the panel.
struct PixelGrid {
    explicit PixelGrid(const Widget& widget)
        : unit(static_cast<float>(Screen::Height()) / static_cast<float>(Screen::PixelHeight())) {
        // The widget's position on the panel is added before rounding and taken off afterwards, so
        // that the rounding happens on the panel's pixels and not on the widget's own.
        if (const auto panel = widget.GetPanel())
            place = panel->Object().FromWorld(widget.Object().WorldPosition().XY());
    }
    Vec2 ToPixels(Vec2 point) const { return (point + place) / unit; }
    Vec2 FromPixels(Vec2 pixels) const { return pixels * unit - place; }
    Vec2 Nearest(Vec2 point) const {
        const Vec2 pixels = ToPixels(point);
        return FromPixels({std::round(pixels.x), std::round(pixels.y)});
    }
    // With a height of 720 units on 1440 pixels this is 0.5.
    const float unit;  // the size of a pixel
    Vec2 place;
};

Color Mix(Color a, Color b, float way) {
    return {a.r + (b.r - a.r) * way, a.g + (b.g - a.g) * way, a.b + (b.b - a.b) * way,
            a.a + (b.a - a.a) * way};
}

struct Letter {
    char32_t code;
    // Refers into the layout, so a letter must not outlive it.
    const TextLayout::Style& style;
    float left, right, top;  // the room it takes, from the upper edge of the line
};

class Painter {
public:
    Painter(Quads& quads, Font& font, const Widget& widget, float size)
        : m_quads(quads), m_font(font), m_grid(widget), m_size(size) {}

    void Draw(const Letter& letter, Color top, Color bottom, Vec2 offset, float outline) {
        const TextLayout::Style& style = letter.style;
        const float unit = m_grid.unit;
        // Letters of different widths look uneven when all begin on whole pixels.
        const Vec2 exact = m_grid.ToPixels(Vec2{letter.left, letter.top - m_font.Ascent() * m_size} + offset);
        // Characters from 0x2E80 on, among them the Chinese ones, begin on whole pixels, which
        // spares three of four pictures. Others choose among four places.
        const int steps = letter.code < 0x2E80 ? 4 : 1;
        // 10.3 gives 41 quarters, that is pixel 10 and 1 quarter. The floor and the mask also hold
        // left of zero: -0.3 gives -1, that is pixel -1 and 3 quarters.
        const auto across = static_cast<int>(std::floor(exact.x * static_cast<float>(steps) + 0.5f));
        const int quarters = across & (steps - 1);
        const Vec2 pen =
            m_grid.FromPixels({static_cast<float>((across - quarters) / steps), std::round(exact.y)});
        // Size and outline go over in pixels, and the place comes back in pixels. The glyph is
        // good until the next Get, which Fill calls, so lines are drawn after the last use of it.
        const Font::Glyph& glyph =
            m_font.Get(letter.code, {m_size / unit, style.bold, style.italic, outline / unit, quarters});
        if (glyph.texture) {
            const Rect place{pen.x + glyph.place.left * unit, pen.y + glyph.place.bottom * unit,
                             pen.x + glyph.place.right * unit, pen.y + glyph.place.top * unit};
            m_quads.Use(glyph.texture, nullptr);
            if (top == bottom) {
                m_quads.Add(place, glyph.picture, PackColor(top));
            } else {
                // The way is measured over the whole line and not the single letter, so that
                // neighbours of different height match. At size 20, a point 5 below the upper edge
                // has gone a quarter of it.
                const auto colorAt = [&](float y) {
                    return PackColor(Mix(top, bottom, Clamp01((letter.top - y) / m_size)));
                };
                const uint32_t low = colorAt(place.bottom), high = colorAt(place.top);
                const Rect& picture = glyph.picture;
                m_quads.Add({{{place.left, place.bottom}, {picture.left, picture.bottom}, low},
                             {{place.right, place.bottom}, {picture.right, picture.bottom}, low},
                             {{place.right, place.top}, {picture.right, picture.top}, high},
                             {{place.left, place.top}, {picture.left, picture.top}, high}});
            }
        }
        // Drawn for characters without a picture, too, so that a line runs on through the spaces.
        // At size 32 it is 2 thick. An effect's outline widens it on all sides.
        const auto line = [&](float height) {
            const float thickness = std::max(m_size / 16, 1.0f);
            const Vec2 low{letter.left + offset.x, pen.y + height * m_size};
            Fill({low.x - outline, low.y - outline, letter.right + offset.x + outline,
                  low.y + thickness + outline},
                 bottom);
        };
        if (style.underlined) line(-0.14f);
        if (style.struck) line(0.3f);
    }

    void Fill(Rect place, Color color) {
        const Font::Glyph& white = m_font.Get(Font::kSolid, {});
        // Rounding both corners may leave nothing: with a unit of 2, heights 1.2 and 2.2 both fall
        // on pixel 1. Therefore an area gets at least one pixel each way.
        const Vec2 low = m_grid.Nearest({place.left, place.bottom}),
                   high = m_grid.Nearest({place.right, place.top});
        m_quads.Use(white.texture, nullptr);
        m_quads.Add(
            {low.x, low.y, std::max(high.x, low.x + m_grid.unit), std::max(high.y, low.y + m_grid.unit)},
            white.picture, PackColor(color));
    }

private:
    Quads& m_quads;
    Font& m_font;
    const PixelGrid m_grid;
    const float m_size;
};

}  // namespace

void Label::Describe(Description<Label>& type) {
    type.Base<Widget>();
    // These three go through their setters, so that the limits there hold for templates as well.
    type.Field("text", &Label::Text, &Label::SetText);
    type.Field("font", &Label::GetFont, &Label::SetFont);
    type.Field("font-size", &Label::FontSize, &Label::SetFontSize);
    type.Field("overflow", &Label::m_overflow, &Label::Relayout);
    type.Field("align", &Label::m_align, &Label::Relayout);
    type.Field("from-top", &Label::m_fromTop, &Label::Relayout);
    type.Field("max-width", &Label::m_maxWidth, &Label::Relayout);
    type.Field("max-lines", &Label::m_maxLines, &Label::Relayout);
    type.Field("line-spacing", &Label::m_lineSpacing, &Label::Relayout);
    type.Field("marks", &Label::m_marks, &Label::Relayout);
    type.Field("effect", &Label::m_effect, &Label::Relayout);
    type.Field("effect-color", &Label::m_effectColor, &Label::Relayout);
    type.Field("effect-distance", &Label::m_effectDistance, &Label::Relayout);
    type.Field("gradient-top", &Label::m_gradientTop, &Label::Relayout);
    type.Field("gradient-bottom", &Label::m_gradientBottom, &Label::Relayout);
}

// --- What is set

void Label::Relayout() {
    // Dropped first, so that measuring can't meet the old lines. In the other modes the widget's
    // size doesn't depend on the text, and a new drawing is enough.
    m_layout = nullptr;
    if (m_overflow == Overflow::Resize || m_overflow == Overflow::ResizeHeight) MeasureAgain();
    Changed();
}

void Label::SetText(std::string text) {
    const size_t size = text.size();
    // Counting bytes first is cheap, and there are never fewer bytes than characters. The cut is
    // made at the offset of a character, so none is split.
    if (size > kMostLetters) text.resize(Utf8::Offset(text, kMostLetters));
    // Compared after the cut, so that setting the same overlong text again neither logs nor lays
    // out anew.
    if (text == m_text) return;
    if (text.size() < size) Log::Error(Object().Name(), "a text of {} bytes is cut off", size);
    m_text = std::move(text);
    Relayout();
}

void Label::SetFontSize(int size) {
    // Never 0, since widths are divided by the size.
    size = std::clamp(size, 1, 1000);
    if (std::exchange(m_fontSize, size) != size) Relayout();
}

void Label::SetFont(FontPtr font) {
    if (font == m_font) return;
    m_font = std::move(font);
    Relayout();
}

void Label::SetOverflow(Overflow overflow) {
    if (std::exchange(m_overflow, overflow) != overflow) Relayout();
}

void Label::SetMaxWidth(int width) {
    if (std::exchange(m_maxWidth, width) != width) Relayout();
}

void Label::SetMaxLines(int lines) {
    if (std::exchange(m_maxLines, lines) != lines) Relayout();
}

void Label::SetFirstLine(int line) {
    if (std::exchange(m_firstLine, line) != line) Relayout();
}

void Label::SetEffect(TextEffect effect, Color color, Vec2 distance) {
    m_effect = effect;
    m_effectColor = color;
    m_effectDistance = distance;
    // Colours and distances don't move a line break, so the layout stays.
    Changed();
}

void Label::SetGradient(Color top, Color bottom) {
    m_gradientTop = top;
    m_gradientBottom = bottom;
    Changed();
}

void Label::SetMarks(bool understood) {
    if (std::exchange(m_marks, understood) != understood) Relayout();
}

void Label::SetSize(int width, int height) {
    if (width == WidthField() && height == HeightField()) return;
    Widget::SetSize(width, height);
    // The width decides the breaks and the height how many lines have room, so both need new
    // lines.
    Relayout();
}

void Label::SetCursor(std::optional<Cursor> cursor) {
    if (cursor == m_cursor) return;
    // The composed text is part of the layout, so that stays good only if the same text stands at
    // the same place, or none is composed. Then a moving or blinking caret costs just a drawing.
    // Gaining or losing the cursor always needs new lines, because without one Layout drops what
    // is unseen.
    const bool keepsLayout = m_cursor && cursor && m_cursor->composing == cursor->composing &&
                             (cursor->composing.empty() || m_cursor->place == cursor->place);
    if (!cursor) m_scrolled = 0;
    m_cursor = std::move(cursor);
    if (keepsLayout)
        Changed();
    else
        Relayout();
}

// --- Where it stands

Font& Label::UsedFont() const { return m_font ? *m_font : *Font::Default(); }

float Label::LineDistance(int size) const {
    // At size 20 without extra spacing this is 24. A negative spacing can't bring it below 1,
    // since others divide by it.
    return std::max(static_cast<float>(size) * Font::kLineDistance + static_cast<float>(m_lineSpacing), 1.0f);
}

int Label::LinesIn(int height, int size) const {
    // The first line needs just its size, and further ones a whole distance. A height of 68 at
    // size 20 holds 1 + 48 / 24 = 3 lines; the small addition keeps rounding from making it 2.
    // Even too low a box counts as one line.
    return 1 +
           static_cast<int>(std::max(static_cast<float>(height - size), 0.0f) / LineDistance(size) + 1e-3f);
}

int Label::LinesIn(int height) const { return LinesIn(height, m_fontSize); }

int Label::LinesFor(std::string_view text) const {
    // A layout of its own, so the label's lines stay as they are. Neither max-lines nor the
    // composed text counts here.
    TextLayout layout(text, UsedFont(), m_marks);
    layout.Break(static_cast<float>(WidthField()) / static_cast<float>(m_fontSize), 0);
    return static_cast<int>(layout.Lines().size());
}

bool Label::ShowsOneLine() const {
    return m_overflow == Overflow::Clamp && (m_maxLines == 1 || LinesIn(HeightField()) == 1);
}

const TextLayout& Label::Layout() const {
    // Whoever reads m_shownSize must have called this before, since it is settled here. The
    // reference is good until something drops the layout.
    if (m_layout) return *m_layout;
    std::string text = m_text;
    if (m_cursor) text.insert(Utf8::Offset(text, m_cursor->place), m_cursor->composing);
    m_layout = std::make_shared<TextLayout>(text, UsedFont(), m_marks);
    m_shownSize = m_fontSize;

    const auto breakAt = [&](int width, int size, int lines) {
        // Lines before the first shown one are dropped at the end, so they must not use up the
        // limit. 0 stays 0, which sets none.
        if (lines > 0) lines += m_firstLine;
        return m_layout->Break(static_cast<float>(width) / static_cast<float>(size), lines);
    };
    // Breaks the text as it tests, so the layout is that of the last size tried. Therefore the
    // test comes first in the condition below: modes that don't shrink need its breaks as well.
    const auto fits = [&](int size) {
        const int room = LinesIn(HeightField(), size);
        return breakAt(WidthField(), size, m_maxLines > 0 ? std::min(m_maxLines, room) : room);
    };
    if (m_overflow == Overflow::Resize) {
        breakAt(m_maxWidth, m_fontSize, m_maxLines);
    } else if (m_overflow == Overflow::ResizeHeight) {
        breakAt(WidthField(), m_fontSize, m_maxLines);
    } else if (ShowsOneLine()) {
        breakAt(0, m_fontSize, 1);
    } else if (!fits(m_fontSize) && m_overflow == Overflow::Shrink) {
        // Halves the range between a size taken as good and one that is too large. From 24, if 13
        // is the largest that fits, it tries 16, 12, 14 and 13. The smallest size is accepted even
        // if the text doesn't fit.
        int good = std::min(kSmallestFont, m_fontSize), bad = m_fontSize;
        while (bad - good > 1) {
            const int middle = (good + bad) / 2;
            (fits(middle) ? good : bad) = middle;
        }
        m_shownSize = good;
        // The last size tried may have been a bad one, so the lines are broken once more for the
        // chosen size.
        fits(good);
    }
    m_layout->DropLines(m_firstLine);
    // A cursor may stand where nobody sees it yet.
    if (!m_cursor) m_layout->DropUnseen(ShowsOneLine() ? float(WidthField()) / float(m_shownSize) : 0);
    return *m_layout;
}

Vec2 Label::SizeOf(const TextLayout& layout, int fontSize) const {
    const auto size = static_cast<float>(fontSize), more = static_cast<float>(layout.Lines().size() - 1);
    constexpr float kNothing = 1e-3f;  // rounding must not ask for one more unit
    // Three lines at size 20 are 20 + 2 * 24 = 68 high: the last one needs no distance below it.
    return {std::ceil(layout.Width() * size - kNothing),
            std::ceil(size + more * LineDistance(fontSize) - kNothing)};
}

Vec2 Label::PrintedSize() const {
    // Fetched before m_shownSize is read, because making the layout may change that.
    const TextLayout& layout = Layout();
    return SizeOf(layout, m_shownSize);
}

Vec2 Label::NaturalSize() const {
    if (m_overflow == Overflow::Resize) return PrintedSize();
    if (m_overflow == Overflow::ResizeHeight) return {static_cast<float>(WidthField()), PrintedSize().y};
    // In the remaining modes the box doesn't count: this is the size at the full font size,
    // limited by max-width and max-lines only. What is being composed is left out.
    TextLayout layout(m_text, UsedFont(), m_marks);
    layout.Break(static_cast<float>(m_maxWidth) / static_cast<float>(m_fontSize), m_maxLines);
    return SizeOf(layout, m_fontSize);
}

void Label::Measure(int& width, int& height) const {
    // Asked before PrintedSize makes a layout. One that was there before stays, because a caller
    // may hold a reference to it; a large one made just for this is given back.
    const bool hadLayout = bool(m_layout);  // which somebody may be reading
    const Vec2 printed = PrintedSize();
    if (m_overflow == Overflow::Resize) width = static_cast<int>(printed.x);
    height = static_cast<int>(printed.y);
    constexpr size_t kLarge = 5000;  // a list measures all its rows, and few of them are drawn
    if (!hadLayout && m_layout->Characters().size() > kLarge) m_layout = nullptr;
}

int Label::LineCount() const { return static_cast<int>(Layout().Lines().size()); }

float Label::PenAt(int line, int character) const {
    const auto& characters = Layout().Characters();
    // Counts in characters of the layout. A character before the line gives 0.
    const int end = std::min(character, static_cast<int>(characters.size()));  // the text may be cut off
    float pen = 0;
    for (int i = Layout().Lines()[line].first; i < end; ++i) pen += characters[i].advance;
    return pen * static_cast<float>(m_shownSize);
}

int Label::LineOf(int character) const {
    const auto& lines = Layout().Lines();
    // Finds the first line that begins behind the character and goes back one. With lines from 0,
    // 10 and 25, character 10 belongs to the second line and not to the end of the first.
    const auto next =
        std::upper_bound(lines.begin(), lines.end(), character,
                         [](int place, const TextLayout::Line& line) { return place < line.first; });
    return std::max(static_cast<int>(next - lines.begin()) - 1, 0);
}

Vec2 Label::LineStart(int line) const {
    const Rect box = LocalRect();
    const TextLayout& layout = Layout();
    // A pivot counts through three columns and three rows from the upper left: 5 is the right
    // column, 2, in the middle row, 1. Half the column or row is the share of the free room before
    // the text.
    const int column =
        m_align == Align::Automatic ? static_cast<int>(GetPivot()) % 3 : static_cast<int>(m_align) - 1;
    const int row = m_fromTop ? 0 : static_cast<int>(GetPivot()) / 3;
    const float top = box.top - (box.Height() - SizeOf(layout, m_shownSize).y) * static_cast<float>(row) / 2;
    const float spare = box.Width() - layout.Lines()[line].width * static_cast<float>(m_shownSize);
    float left = box.left + spare * static_cast<float>(column) / 2;
    if (spare < 0 && ShowsOneLine()) {
        if (m_cursor) {
            const float pen = PenAt(line, CursorPlace());
            // Scrolls just as far as the caret needs, then never past either end of the text. In a
            // box of 100 with a line of 250, a caret at 180 moves the scroll from 0 to 80; going
            // back to 120 leaves it there. The value is kept between calls for that reason.
            m_scrolled = std::clamp(m_scrolled, pen - box.Width(), pen);
            m_scrolled = std::clamp(m_scrolled, 0.0f, -spare);
        }
        left = box.left - (m_cursor ? m_scrolled : 0);
    }
    return {left, top - static_cast<float>(line) * LineDistance(m_shownSize)};
}

int Label::CursorPlace() const { return m_cursor ? m_cursor->place + Utf8::Count(m_cursor->composing) : 0; }

// --- What lies where

int Label::LineAt(Vec2 point) const {
    const float below = (LineStart(0).y - point.y) / LineDistance(m_shownSize);
    // Points above the text count for the first line and points below it for the last, so that a
    // click always finds one. With a distance of 24, a point 50 below the top is in the third
    // line.
    return static_cast<int>(std::clamp(below, 0.0f, static_cast<float>(LineCount() - 1)));
}

std::string Label::LinkAt(Vec2 worldPoint) const {
    const Vec2 point = Object().FromWorld(worldPoint);
    const TextLayout& layout = Layout();
    const int index = LineAt(point);
    const Vec2 start = LineStart(index);
    // LineAt takes the nearest line for any point, so points outside it have to be refused here.
    // Behind the last character the loop ends without a link.
    if (point.x < start.x || point.y > start.y || point.y < start.y - LineDistance(m_shownSize)) return {};
    const TextLayout::Line& line = layout.Lines()[index];
    float pen = start.x;
    for (int i = line.first; i < line.end; ++i) {
        const auto& character = layout.Characters()[i];
        pen += character.advance * static_cast<float>(m_shownSize);
        if (point.x >= pen) continue;
        const int link = layout.StyleOf(character).link;
        return link < 0 ? "" : layout.Link(link);
    }
    return {};
}

int Label::CharacterAt(Vec2 worldPoint) const {
    const Vec2 point = Object().FromWorld(worldPoint);
    const TextLayout& layout = Layout();
    const int index = LineAt(point);
    const TextLayout::Line& line = layout.Lines()[index];
    float pen = LineStart(index).x;
    int place = line.first;
    for (; place < line.end; ++place) {
        const auto& character = layout.Characters()[place];
        const float advance = character.advance * static_cast<float>(m_shownSize);
        // A point in the left half of a character means the place before it, one in the right half
        // the place behind. It stops at a line break, so that the caret stays in the clicked line.
        if (point.x < pen + advance / 2 || character.code == '\n') break;
        pen += advance;
    }
    if (!m_cursor || place <= m_cursor->place) return place;
    // Leads back to characters of the text itself. With the cursor at 3 and 2 characters composed,
    // place 7 becomes 5, and 4, amid the composed ones, becomes 3.
    return std::max(place - Utf8::Count(m_cursor->composing), m_cursor->place);
}

Rect Label::CaretRect(int character) const {
    // This counts in characters of the layout, composed ones included. The end of the text is a
    // good place, too.
    character = std::clamp(character, 0, static_cast<int>(Layout().Characters().size()));
    const int line = LineOf(character);
    const Vec2 start = LineStart(line);
    const float left = start.x + PenAt(line, character);
    return {left, start.y - static_cast<float>(m_shownSize), left + 1, start.y};
}

std::vector<Rect> Label::RangeRects(int first, int last) const {
    // The ends may come in either order, as a selection can be drawn backward; the last character
    // itself isn't included.
    if (first > last) std::swap(first, last);
    std::vector<Rect> rects;
    const auto& lines = Layout().Lines();
    // Only left and right are used. A single line may reach out of the box and is cut there;
    // otherwise there is no limit.
    const Rect box = ShowsOneLine() ? LocalRect() : Rect{-1e30f, 0, 1e30f, 0};
    for (int i = LineOf(first); i < static_cast<int>(lines.size()) && lines[i].first < last; ++i) {
        const int from = std::max(first, lines[i].first), to = std::min(last, lines[i].end);
        const Vec2 start = LineStart(i);
        const float left = std::max(start.x + PenAt(i, from), box.left);
        const float right = std::min(start.x + PenAt(i, to), box.right);
        // As high as the distance of lines, so that rectangles of neighbouring lines touch. An
        // empty range gives none.
        if (left < right) rects.push_back({left, start.y - LineDistance(m_shownSize), right, start.y});
    }
    return rects;
}

// --- Drawing

void Label::Draw(Quads& quads) const {
    const TextLayout& layout = Layout();
    // Read after Layout, which may have shrunk it.
    const auto size = static_cast<float>(m_shownSize);
    const Rect box = LocalRect();
    const bool isCut = ShowsOneLine();
    Painter painter(quads, UsedFont(), *this, size);

    // Walks through the letters for the effect and again for the text itself, so that both stand
    // at the same places.
    const auto forEachLetter = [&](const auto& draw) {
        for (int index = 0; index < LineCount(); ++index) {
            const TextLayout::Line& line = layout.Lines()[index];
            const Vec2 start = LineStart(index);
            float pen = start.x;
            for (int i = line.first; i < line.end; ++i) {
                const TextLayout::Character& character = layout.Characters()[i];
                const float next = pen + character.advance * size;
                // In a single line a letter that would be cut by the edge is left out whole. Half
                // a unit is allowed for rounding.
                const bool isOutside = isCut && (pen < box.left - 0.5f || next > box.right + 0.5f);
                if (next > pen && !isOutside)
                    draw(Letter{character.code, layout.StyleOf(character), pen, next, start.y});
                pen = next;
            }
        }
    };

    if (m_cursor) {
        // What is being composed stands at the caret, before or behind the selection.
        const int before = m_cursor->anchor > m_cursor->place ? CursorPlace() - m_cursor->place : 0;
        // With the cursor at 1, the anchor at 4 and 2 characters composed, these take places 1 and
        // 2, and the selection moves to 3 up to 6. With the anchor before the cursor nothing
        // moves.
        for (const Rect& rect : RangeRects(m_cursor->place + before, m_cursor->anchor + before))
            painter.Fill(rect, kSelection);
    }
    if (m_effect != TextEffect::None) {
        const bool isShadow = m_effect == TextEffect::Shadow;
        // A positive distance goes down, while y points up here. An outline lies around the letter
        // without an offset, as thick as the mean of the two distances.
        const Vec2 offset = isShadow ? Vec2{m_effectDistance.x, -m_effectDistance.y} : Vec2{};
        const float outline = isShadow ? 0 : (m_effectDistance.x + m_effectDistance.y) / 2;
        // The effect is finished for the whole text before any letter is drawn, or the outline of
        // one would cover its neighbour.
        forEachLetter([&](const Letter& letter) {
            Color color = m_effectColor;
            color.a *= Alpha() * letter.style.color.a;
            painter.Draw(letter, color, color, offset, outline);
        });
    }
    forEachLetter([&](const Letter& letter) {
        // A colour from the marks replaces the label's and has yet to be faded with the widget.
        // When both gradient colours are the same, the painter takes its way for a single colour.
        Color color = letter.style.colored ? letter.style.color : GetColor();
        if (letter.style.colored) color.a *= Alpha();
        painter.Draw(letter, color * m_gradientTop, color * m_gradientBottom, {}, 0);
    });
    if (!m_cursor) return;
    const int caret = CursorPlace();
    // Underlines what is being composed, which lies between the cursor's place and the caret.
    // Without any the range is empty and nothing is drawn.
    for (const Rect& rect : RangeRects(m_cursor->place, caret))
        painter.Fill({rect.left, rect.bottom, rect.right, rect.bottom + 1}, GetColor());
    // Comes last, so that the caret lies above the letters.
    if (m_cursor->lit) painter.Fill(CaretRect(caret), GetColor());
}
