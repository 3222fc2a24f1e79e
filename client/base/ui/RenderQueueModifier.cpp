/*
 * Each fixed step shows or hides the widgets found below its object at start, as the target is
 * drawn or not, and sets their place in the drawing order. Widgets added later aren't touched.
 */
#include "client/base/ui/RenderQueueModifier.h"

#include "engine/draw/Widget.h"

static const TypeName<RenderQueueModifier> kName;

constexpr int kFirstQueue = 3000;

void RenderQueueModifier::OnStart() { m_widgets = Object().GetAllBelow<Widget>(false); }

void RenderQueueModifier::OnFixedStep() {
    if (m_type != Force && !m_target) return;
    const bool isShown = m_type == Force || m_target->IsDrawn();
    for (const auto& renderer : m_widgets) {
        if (!renderer || renderer == m_target) continue;
        renderer->SetEnabled(isShown);  // not its object, on which this component may sit
        // A value of 3005 gives depth 5.
        if (m_type == Force) renderer->SetDepth(ForceQueen - kFirstQueue);
        renderer->DrawWith(m_type == Force ? nullptr : m_target, m_type);
    }
}
