// The strip of announcements lies above all forms, where tall ones have their titles or their first rows.
// What has <StaysInSight/>, within a rim="10" if it has one, is covered as little as can be by a widget with
// <StepsAside or="A" else="B"/>: while one of these two covers less, the children of the first one lie there.
#include <algorithm>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/draw/DrawOrder.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Widget.h"

class StaysInSight final : public Component {
public:
    static void Describe(Description<StaysInSight>& type) { type.Field("rim", &StaysInSight::m_rim); }

    Rect Place() const;  // on the screen; empty while one can't see it

private:
    void OnEnable() override;
    void OnDisable() override;

    float m_rim = 0;
};

namespace {

std::vector<Ref<StaysInSight>> g_inSight;

Rect OnScreen(const Widget& widget, float rim = 0) {
    const Rect rect = widget.LocalRect();
    return Around(widget.Object().ToWorld(),
                  {rect.left + rim, rect.bottom + rim, rect.right - rim, rect.top - rim});
}

float SharedArea(const Rect& a, const Rect& b) {
    return std::max(0.0f, std::min(a.right, b.right) - std::max(a.left, b.left)) *
           std::max(0.0f, std::min(a.top, b.top) - std::max(a.bottom, b.bottom));
}

// One form may hide another, as the bag does with the fight's menu that has opened it.
bool IsHiddenByAnother(const StaysInSight& one) {
    const Rect place = one.Place();
    return std::ranges::any_of(g_inSight, [&](const auto& other) {
        return other && SharedArea(other->Place(), place) > SharedArea(place, place) / 2 &&
               DrawOrder::Of(other->Object()) > DrawOrder::Of(one.Object());
    });
}

float CoveredBy(const Widget& widget) {
    const Rect place = OnScreen(widget);
    float area = 0;
    for (const auto& one : g_inSight)
        if (const float shared = one ? SharedArea(one->Place(), place) : 0;
            shared > 0 && !IsHiddenByAnother(*one))
            area += shared;
    return area;
}

}  // namespace

void StaysInSight::OnEnable() { g_inSight.push_back(this); }
void StaysInSight::OnDisable() {
    std::erase_if(g_inSight, [this](const auto& one) { return !one || one == this; });
}

Rect StaysInSight::Place() const {
    const auto widget = Get<Widget>();
    const auto panel = widget ? widget->GetPanel() : nullptr;
    return panel && panel->FullAlpha() > 0 ? OnScreen(*widget, m_rim) : Rect();
}

class StepsAside final : public Component {
public:
    static void Describe(Description<StepsAside>& type) {
        type.Field("or", &StepsAside::m_or);
        type.Field("else", &StepsAside::m_else);
    }

private:
    void OnLateFrame() override {
        Ref<Widget> best = Get<Widget>();
        if (!best) return;
        for (float least = CoveredBy(*best); const auto& place : {m_or, m_else})
            if (const float area = place && least > 0 ? CoveredBy(*place) : least; area < least)
                least = area, best = place;
        const Vec2 aside = Object().FromWorld(OnScreen(*best).Center());
        const Vec2 step = aside - std::exchange(m_aside, aside);
        if (step != Vec2())
            for (const auto& child : Object().Children()) child->SetPosition(child->Position().XY() + step);
    }

    Ref<Widget> m_or, m_else;
    Vec2 m_aside;
};

static const TypeName<StaysInSight> kStays;
static const TypeName<StepsAside> kSteps;
