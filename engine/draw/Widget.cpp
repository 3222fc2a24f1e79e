/*
 * Keeps a widget's size, colour, depth and pivot, and tells its panel when they change. Setters
 * skip equal values and otherwise mark the panel through Changed; a new depth or companion also
 * makes the panel's order unsorted. FindPanel ties the widget to the nearest panel above while it
 * is active, and runs on enabling, disabling and a new parent.
 */
#include "engine/draw/Widget.h"

#include "engine/draw/Panel.h"

void Widget::Describe(Description<Widget>& type) {
    type.Field("size", &Widget::SizeField, &Widget::SetSizeField);
    type.Field("width", &Widget::WidthField, &Widget::SetWidth);
    type.Field("height", &Widget::HeightField, &Widget::SetHeight);
    type.Field("depth", &Widget::Depth, &Widget::SetDepth);
    type.Field("color", &Widget::GetColor, &Widget::SetColor);
    type.Field("alpha", &Widget::Alpha, &Widget::SetAlpha);
    type.Field("pivot", &Widget::GetPivot, &Widget::SetPivot);
}

Widget::Widget()
    : m_made([] {
          static uint32_t count = 0;
          return ++count;
      }()) {}

void Widget::SetSize(int width, int height) {
    if (width == m_width && height == m_height) return;
    m_width = width;
    m_height = height;
    Changed();
}

Vec2 Widget::NaturalSize() const { return {static_cast<float>(Width()), static_cast<float>(Height())}; }

void Widget::MakeNatural() {
    const Vec2 size = NaturalSize();
    SetSize(RoundEven(size.x), RoundEven(size.y));
}

void Widget::SetDepth(int depth) {
    if (depth == m_depth) return;
    m_depth = depth;
    if (m_panel) m_panel->m_sorted = false;
    Changed();
}

void Widget::DrawWith(Ref<Widget> other, int side) {
    if (other == m_companion && side == m_side) return;
    m_companion = other;
    m_side = side;
    if (m_panel) m_panel->m_sorted = false;
    Changed();
}

void Widget::SetColor(Color color) {
    if (color == m_color) return;
    m_color = color;
    Changed();
}

void Widget::SetAlpha(float alpha) { SetColor({m_color.r, m_color.g, m_color.b, alpha}); }

void Widget::SetPivot(Pivot pivot) {
    if (pivot == m_pivot) return;
    m_pivot = pivot;
    Changed();
}

Rect Widget::LocalRect() const {
    const float width = Width(), height = Height();
    // Pivots count from the top left in rows of three, and y goes up. For 100 × 40, Center is 4,
    // so column 1 and row 1 give -50 to 50 and -20 to 20; BottomRight is 8 and gives -100 to 0 and
    // 0 to 40.
    const int column = static_cast<int>(m_pivot) % 3, row = static_cast<int>(m_pivot) / 3;
    const float left = -width * column / 2, top = height * row / 2;
    return {left, top - height, left + width, top};
}

Rect Widget::WorldRect() const { return Around(Object().ToWorld(), LocalRect()); }

// A widget that isn't active has no m_panel, so the search goes up from its object.
Ref<Panel> Widget::GetPanel() const { return m_panel ? m_panel : Object().GetAbove<Panel>(); }

void Widget::Changed() {
    if (m_panel) m_panel->m_changed = true;
}

void Widget::FindPanel() {
    Panel* panel = Active() ? Object().GetAbove<Panel>().Get() : nullptr;
    // Under the same panel the widget may still have moved in the tree, so its quads are due
    // again.
    if (panel == m_panel) return Changed();
    if (m_panel) m_panel->Leave(*this);
    m_panel = panel;
    if (m_panel) m_panel->Enter(*this);
}

void Widget::OnEnable() { FindPanel(); }
void Widget::OnDisable() { FindPanel(); }
void Widget::OnParentChange() { FindPanel(); }
