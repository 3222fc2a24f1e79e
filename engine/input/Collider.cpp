/*
 * Decides which object gets a tap. Active colliders stand in one shared list; Topmost asks each
 * whether it takes the point, ranks those that do by draw order and then by age, and holds back
 * the result when a disabled button lies on a higher stage. Boxes are kept in local points, so a
 * world point first goes through the inverse of the object's transform.
 */
#include "engine/input/Collider.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/draw/DrawOrder.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Widget.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/DragItem.h"

static const TypeName<Collider> kName;

namespace {

std::vector<Collider*> g_active;

// The last widget in tree order at or below the object: later children first, the object's own one
// only when they have none. A nested panel counts as having none, as what lies below it belongs to
// that panel.
const Widget* LastWithin(const SceneObject& object) {
    if (object.Get<Panel>()) return nullptr;
    for (auto child = object.Children().rbegin(); child != object.Children().rend(); ++child)
        if (const Widget* last = LastWithin(**child)) return last;
    return object.Get<Widget>().Get();
}

// The nearest widget of the panel that stands earlier in the tree.
const Widget* Preceding(const SceneObject& object, const Panel& panel) {
    // The panel must stand at or above the object, or the climb never meets its end. At each level
    // the siblings before it come first, then the parent, which precedes its children.
    for (const SceneObject* at = &object; at != &panel.Object(); at = at->Parent().Get()) {
        const SceneObject& parent = *at->Parent();
        for (int i = at->Index() - 1; i >= 0; --i)
            if (const Widget* last = LastWithin(*parent.Children()[static_cast<size_t>(i)])) return last;
        if (const auto above = parent.Get<Widget>()) return above.Get();
    }
    return nullptr;
}

// A hit area without any picture lies right over what comes before it.
DrawOrder OrderOf(const SceneObject& object, const Panel& panel) {
    if (!object.GetBelow<Widget>(false))
        if (const Widget* widget = Preceding(object, panel)) return DrawOrder::Of(widget->Object());
    return DrawOrder::Of(object);
}

}  // namespace

void Collider::Describe(Description<Collider>& type) {
    type.Field("center", &Collider::Center, &Collider::SetCenter);
    type.Field("size", &Collider::Size, &Collider::SetSize);
    type.Field("follows-widget", &Collider::m_follows);
}

void Collider::MarkSpending(Ref<SceneObject> object) {
    if (const auto collider = object ? object->Get<Collider>() : nullptr) collider->m_spends = true;
}

const std::vector<Collider*>& Collider::All() { return g_active; }

void Collider::OnCreate() {
    static uint32_t made = 0;
    m_made = ++made;
}

void Collider::OnEnable() {
    m_place = static_cast<uint32_t>(g_active.size());
    g_active.push_back(this);
}

void Collider::OnDisable() {
    // The last collider fills the gap and learns its new place. With A, B and C, removing A leaves
    // C, B.
    g_active[m_place] = g_active.back();
    g_active[m_place]->m_place = m_place;
    g_active.pop_back();
}

Rect Collider::LocalBox() const {
    if (m_follows) {
        if (const auto widget = Get<Widget>()) return widget->LocalRect();
        if (const auto panel = Get<Panel>(); panel && panel->Clips()) return panel->ClipRect();
    }
    const Vec2 half = m_size / 2;
    return {m_center.x - half.x, m_center.y - half.y, m_center.x + half.x, m_center.y + half.y};
}

bool Collider::Contains(Vec2 worldPoint) const {
    const Transform toLocal = Object().ToWorld().Inverse();
    // An all-zero inverse counts as a miss, since it would bring far points to the origin too.
    return toLocal != Transform{0, 0, 0, 0, 0, 0} && LocalBox().Contains(toLocal.Point(worldPoint));
}

bool Collider::Takes(Vec2 worldPoint) const {
    if (!Contains(worldPoint)) return false;
    const auto panel = Object().GetAbove<Panel>();
    return panel && panel->FullAlpha() > 0 && panel->ShowsPoint(worldPoint) && !DragItem::IsCarried(Object());
}

void Collider::FitToWidgets() {
    const Transform toLocal = Object().ToWorld().Inverse();
    Rect box = Rect::None();
    // As if the object itself were shown: figures are often made ready before.
    const auto isShown = [&](const SceneObject* at) {
        while (at != &Object() && at->IsSelfActive()) at = at->Parent().Get();
        return at == &Object();
    };
    for (const auto& widget : Object().GetAllBelow<Widget>())
        if (widget->Enabled() && isShown(&widget->Object()))
            box = box.With(Around(widget->Object().ToWorld().Then(toLocal), widget->LocalRect()));
    // Without a shown widget the box stays as it was, and goes on following if it did.
    if (box.IsNone()) return;
    SetCenter(box.Center());
    SetSize({box.Width(), box.Height()});
}

Ref<SceneObject> Collider::Topmost(Vec2 worldPoint, bool* isShut) {
    std::pair<DrawOrder, uint32_t> highest;
    const SceneObject* topmost = nullptr;
    constexpr int kNone = std::numeric_limits<int>::min();
    int disabledOn = kNone;  // the highest stage with a disabled button there
    for (const Collider* collider : g_active) {
        if (!collider->Takes(worldPoint)) continue;
        const SceneObject& object = collider->Object();
        // Takes was true only with a panel above, so there is one to follow here. Of two with
        // equal draw order, the one made later wins.
        const std::pair order{OrderOf(object, *object.GetAbove<Panel>()), collider->m_made};
        if (const auto button = object.Get<Button>(); button && !button->IsEnabled()) {
            disabledOn = std::max(disabledOn, order.first.stage);
            continue;
        }
        if (topmost && order < highest) continue;
        highest = order;
        topmost = &object;
    }
    // A disabled button on stage 2 blocks an enabled object on stage 1, but not one on stage 2.
    // With neither there, the result is null and nothing is shut.
    const bool passes = topmost ? highest.first.stage >= disabledOn : disabledOn == kNone;
    if (isShut) *isShut = !passes;
    return passes ? topmost : nullptr;
}
