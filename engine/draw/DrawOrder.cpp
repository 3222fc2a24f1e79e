/*
 * Gathers the numbers by which objects are compared from back to front: stage first, then panel,
 * then widget, with the order of making to settle equal depths.
 */
#include "engine/draw/DrawOrder.h"

#include "engine/draw/Panel.h"
#include "engine/draw/Stage.h"
#include "engine/draw/Widget.h"

DrawOrder DrawOrder::Of(const SceneObject& object) {
    const auto orderOf = [](const Widget* widget, const Panel* panel) {
        DrawOrder order;
        if (const auto stage = panel ? panel->m_stage : nullptr) order.stage = stage->Order();
        if (panel) order.panel = panel->FullDepth(), order.panelMade = panel->m_made;
        if (widget) order.widget = widget->m_depth, order.widgetMade = widget->m_made;
        return order;
    };
    if (const auto own = object.Get<Widget>()) return orderOf(own.Get(), own->GetPanel().Get());
    const auto below = object.GetAllBelow<Widget>(false);
    // Without such a widget the panel above still gives a place; the widget's numbers stay 0.
    if (below.empty()) return orderOf(nullptr, object.GetAbove<Panel>().Get());
    // Starts from a real widget, because an empty DrawOrder is all zeros and could wrongly win the
    // minimum.
    DrawOrder rearmost = Of(below.front()->Object());
    for (const auto& widget : below)
        rearmost = std::min(rearmost, orderOf(widget.Get(), widget->GetPanel().Get()));
    return rearmost;
}
