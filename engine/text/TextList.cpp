/*
 * Shows a long list of paragraphs by giving the label only those in sight. The line count of each
 * paragraph is kept, so Show finds the first one in sight by counting back from the newest. Adding
 * and scrolling call Measure first, since another shape of the label makes these counts wrong.
 */
#include "engine/text/TextList.h"

#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/text/Label.h"

static const TypeName<TextList> kName("text-list");

void TextList::Describe(Description<TextList>& type) {
    type.Field("label", &TextList::m_label);
    type.Field("keep", &TextList::m_keep);
}

Ref<Label> TextList::GetLabel() {
    if (!m_label) m_label = Object().GetBelow<Label>();
    return m_label;
}

void TextList::Add(std::string paragraph) {
    Measure();
    const int lines = m_label ? m_label->LinesFor(paragraph) : 1;
    m_paragraphs.push_back({std::move(paragraph), lines});
    m_lines += lines;
    while (Count() > std::max(m_keep, 1)) {
        const int gone = m_paragraphs.front().lines;
        m_paragraphs.pop_front();
        m_lines -= gone;
        // Moves along with the lines that go, so that a reader who has scrolled up keeps the same
        // lines in sight: when 3 go, 10 becomes 7.
        m_start = std::max(m_start - static_cast<float>(gone), 0.0f);
    }
    Show();
}

void TextList::Clear() {
    m_paragraphs.clear();
    m_lines = 0;
    m_atNewest = true;
    Show();
}

// Takes the number of lines of all paragraphs when the window has another shape than before.
void TextList::Measure() {
    const Ref<Label> label = GetLabel();
    if (!label) return;
    const Shape shape{label->Width(), label->Height(), label->FontSize()};
    if (shape == m_shape) return;
    m_shape = shape;
    label->SetOverflow(Overflow::Clamp);
    m_room = label->LinesIn(shape.height);
    m_lines = 0;
    for (Paragraph& paragraph : m_paragraphs) m_lines += paragraph.lines = label->LinesFor(paragraph.text);
}

float TextList::LastStart() const { return static_cast<float>(std::max(m_lines - m_room, 0)); }

// When all lines fit, LastStart is 0 and must not divide. With 50 lines and room for 10, a start
// of 10 gives 0.25.
float TextList::Scrolled() const { return m_atNewest || LastStart() == 0 ? 1 : m_start / LastStart(); }

void TextList::SetScrolled(float position) {
    Measure();
    m_start = Clamp01(position) * LastStart();
    m_atNewest = m_start >= LastStart();
    Show();
}

void TextList::ScrollLines(float lines) {
    Measure();
    // Measure may just have changed the counts, so at the newest the move starts from LastStart
    // and not from an outdated m_start.
    m_start = std::clamp((m_atNewest ? LastStart() : m_start) + lines, 0.0f, LastStart());
    m_atNewest = m_start >= LastStart();
    Show();
}

void TextList::Show() {
    if (!m_label) return;
    if (m_atNewest) m_start = LastStart();
    size_t first = m_paragraphs.size();
    // With paragraphs of 3, 2 and 4 lines, room for 5 and a start of 4, below goes 5, 1, -1: the
    // second paragraph comes first, with 1 line above.
    int below = m_lines - RoundEven(m_start);  // lines from the first one in sight on
    while (first > 0 && below > 0) below -= m_paragraphs[--first].lines;
    const int above = -below;  // of the first paragraph, out of sight
    std::string text;
    for (int lines = -above; first < m_paragraphs.size() && lines < m_room; ++first) {
        if (lines > -above) text += "\u2029";  // ends the marks of the paragraph before, too
        text += m_paragraphs[first].text;
        lines += m_paragraphs[first].lines;
    }
    m_label->SetFirstLine(above);
    m_label->SetText(std::move(text));
}

void TextList::OnFrame() {
    const Shape before = m_shape;
    Measure();
    if (m_shape != before) Show();
    for (const Input::Touch& touch : Input::Touches()) {
        if (touch.phase != Input::Phase::Moved || !touch.object || !touch.object->IsBelow(Object())) continue;
        // With a font size of 20 and a PixelHeight twice the Height, this is 40 times
        // kLineDistance.
        const float pixelsOfLine = static_cast<float>(m_shape.fontSize * Screen::PixelHeight()) *
                                   Font::kLineDistance / static_cast<float>(Screen::Height());
        ScrollLines(-touch.moved.y / pixelsOfLine);
    }
}
