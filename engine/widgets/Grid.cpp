/*
 * Sets the children of an object out in rows or columns, starting at its origin. Changed settings
 * only ask for a layout, and OnLateFrame makes one for all of them together, or when the children
 * have changed. Layout works out the places, and with a slide time it lists the children that have
 * to move, which Slide then takes there frame by frame.
 */
#include "engine/widgets/Grid.h"

#include <algorithm>

#include "engine/core/World.h"
#include "engine/widgets/DragItem.h"

static const TypeName<Grid> kName("grid");

void Grid::Describe(Description<Grid>& type) {
    type.Field("cell", &Grid::m_cell, &Grid::LayoutLater);
    type.Field("per-line", &Grid::m_perLine, &Grid::LayoutLater);
    type.Field("fill", &Grid::m_fill, &Grid::LayoutLater);
    type.Field("order", &Grid::m_order, &Grid::LayoutLater);
    type.Field("with-hidden", &Grid::m_withHidden, &Grid::LayoutLater);
    type.Field("slide", &Grid::m_slide);
}

void Grid::SetCellSize(Vec2 size) {
    m_cell = size;
    LayoutLater();
}

void Grid::SetPerLine(int count) {
    m_perLine = count;
    LayoutLater();
}

void Grid::SetOrder(GridOrder order) {
    m_order = order;
    LayoutLater();
}

void Grid::OnEnable() { Layout(); }

void Grid::OnLateFrame() {
    if (m_wanted || m_seen != Object().ChildChanges()) Layout();
    if (!m_sliding.empty()) Slide();
}

void Grid::Layout() {
    m_wanted = false;
    m_seen = Object().ChildChanges();
    std::vector<SceneObject*> children;
    for (SceneObject* child : Object().Children())
        if ((m_withHidden || child->IsSelfActive()) && !DragItem::IsDragCopy(*child))
            children.push_back(child);
    // Stable, so that children of equal name or height keep their order among the children. Height
    // goes by where they are now, the highest first.
    if (m_order == GridOrder::Name)
        std::stable_sort(children.begin(), children.end(),
                         [](auto* a, auto* b) { return a->Name() < b->Name(); });
    else if (m_order == GridOrder::Height)
        std::stable_sort(children.begin(), children.end(),
                         [](auto* a, auto* b) { return a->Position().y > b->Position().y; });

    // A layout in the middle of a slide starts it over, from where each child has got to.
    m_sliding.clear();
    m_slid = 0;
    for (size_t i = 0; i < children.size(); ++i) {
        // Without a limit all children share one line. The loop runs only when there are some, so
        // this is never 0.
        const size_t perLine = m_perLine > 0 ? static_cast<size_t>(m_perLine) : children.size();
        // With 3 to a line, index 5 gets column 2 and row 1; filled by columns, it gets column 1
        // and row 2.
        auto column = static_cast<float>(i % perLine), row = static_cast<float>(i / perLine);
        if (m_fill == GridFill::Columns) std::swap(column, row);
        SceneObject& child = *children[i];
        // Its index is still counted, so its cell stays free while the finger has it.
        if (DragItem::IsCarried(child)) continue;
        const Vec3 place{column * m_cell.x, -row * m_cell.y, child.Position().z};
        // The first layout with children places them at once, so that they don't slide in from
        // wherever they were made.
        if (m_slide > 0 && m_laidOut && !Near(child.Position(), place))
            m_sliding.push_back({&child, child.Position(), place});
        else
            child.SetPosition(place);
    }
    // A grid that has run empty counts as new again.
    m_laidOut = !children.empty();
}

void Grid::Slide() {
    m_slid += World::RealFrameTime();
    // Fast at first, slow at the end: after half the time left is 0.5 and done is 0.875.
    const float left = 1 - Clamp01(m_slid / m_slide), done = 1 - left * left * left;
    // A child that is gone or was picked up since the layout is passed over. The last step sets
    // the goal itself, free of rounding errors.
    for (const auto& [child, from, to] : m_sliding)
        if (child && !DragItem::IsCarried(*child))
            child->SetPosition(left > 0 ? from + (to - from) * done : to);
    if (left == 0) m_sliding.clear();
}
