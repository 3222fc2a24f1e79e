// The strip of announcements lies above all forms, where tall ones have their titles.
// What has <StaysInSight/> isn't covered by a widget with <StepsAside by="-220,0"/>:
// the children of that one move so far meanwhile.
#include <algorithm>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/draw/Widget.h"

namespace {

std::vector<Ref<Widget>> g_inSight;

Rect OnScreen(const Widget& widget) { return Around(widget.Object().ToWorld(), widget.LocalRect()); }

}  // namespace

class StaysInSight final : public Component {
    void OnEnable() override { g_inSight.push_back(Get<Widget>()); }
    void OnDisable() override {
        std::erase_if(g_inSight, [&](Ref<Widget> one) { return !one || &one->Object() == &Object(); });
    }
};

class StepsAside final : public Component {
public:
    static void Describe(Description<StepsAside>& type) { type.Field("by", &StepsAside::m_by); }

private:
    void OnLateFrame() override {
        const auto own = Get<Widget>();
        const bool covers = own && std::ranges::any_of(g_inSight, [&](Ref<Widget> one) {
                                return one && OnScreen(*one).Overlaps(OnScreen(*own));
                            });
        if (covers == m_aside) return;
        m_aside = covers;
        for (const auto& child : Object().Children())
            child->SetPosition(child->Position().XY() + m_by * (covers ? 1.f : -1.f));
    }

    Vec2 m_by;
    bool m_aside = false;
};

static const TypeName<StaysInSight> kStays;
static const TypeName<StepsAside> kSteps;
