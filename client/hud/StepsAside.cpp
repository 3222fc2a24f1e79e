// The strip of announcements lies above all forms, where tall ones have their titles.
// What has <StaysInSight/> isn't covered by a widget with <StepsAside by="0,-422" or="0,-358"/>:
// the children of that one move so far meanwhile, or else to the second place.
#include <algorithm>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Widget.h"

namespace {

std::vector<Ref<Widget>> g_inSight;

Rect OnScreen(const Widget& widget, Vec2 aside = {}) {
    const Rect rect = widget.LocalRect();
    return Around(widget.Object().ToWorld(),
                  {rect.left + aside.x, rect.bottom + aside.y, rect.right + aside.x, rect.top + aside.y});
}

bool Covers(const Widget& widget, Vec2 aside) {
    return std::ranges::any_of(g_inSight, [&](Ref<Widget> one) {
        const auto panel = one ? one->GetPanel() : nullptr;
        return panel && panel->FullAlpha() > 0 && OnScreen(*one).Overlaps(OnScreen(widget, aside));
    });
}

}  // namespace

class StaysInSight final : public Component {
    void OnEnable() override { g_inSight.push_back(Get<Widget>()); }
    void OnDisable() override {
        std::erase_if(g_inSight, [&](Ref<Widget> one) { return !one || &one->Object() == &Object(); });
    }
};

class StepsAside final : public Component {
public:
    static void Describe(Description<StepsAside>& type) {
        type.Field("by", &StepsAside::m_by);
        type.Field("or", &StepsAside::m_or);
    }

private:
    void OnLateFrame() override {
        const auto own = Get<Widget>();
        if (!own) return;
        const Vec2 aside = !Covers(*own, {}) ? Vec2() : !Covers(*own, m_by) ? m_by : m_or;
        const Vec2 step = aside - std::exchange(m_aside, aside);
        if (step != Vec2())
            for (const auto& child : Object().Children()) child->SetPosition(child->Position().XY() + step);
    }

    Vec2 m_by, m_or, m_aside;
};

static const TypeName<StaysInSight> kStays;
static const TypeName<StepsAside> kSteps;
