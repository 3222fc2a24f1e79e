#pragma once
// The part of an object that takes taps: a box in its local points. The topmost one under a finger, by stage,
// panel and widget depth, gets the press; the rest get nothing.
#include <vector>

#include "engine/core/SceneObject.h"

class Collider final : public Component {
public:
    static void Describe(Description<Collider>& type);

    const Vec2& Center() const { return m_center; }
    void SetCenter(Vec2 center) {
        m_center = center;
        m_follows = false;
    }
    const Vec2& Size() const { return m_size; }
    void SetSize(Vec2 size) {
        m_size = size;
        m_follows = false;
    }
    // Until it is given a size, it follows that of the object's own widget or of its clipping panel.
    void FitToWidgets();  // around all shown widgets of the object and below

    Rect LocalBox() const;
    bool Contains(Vec2 worldPoint) const;
    // It is shown there, not cut off by a panel, on no panel of alpha 0, and not dragged. Another one may lie
    // in front of it.
    bool Takes(Vec2 worldPoint) const;

    // A tap on this object, if there is one, pays, uses up or gives away: see WidgetEvents::LetNewsBeRead.
    static void MarkSpending(Ref<SceneObject> object);
    bool Spends() const { return m_spends; }

    static const std::vector<Collider*>& All();  // active ones, in no order
    // The topmost object that takes taps there, and has no disabled button. Such a button lets them through,
    // but to no lower stage: who taps one over the world doesn't mean the ground there. Then there is none,
    // and `isShut` gets true.
    static Ref<SceneObject> Topmost(Vec2 worldPoint, bool* isShut = nullptr);

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

    Vec2 m_center, m_size{100, 100};
    bool m_follows = true, m_spends = false;
    uint32_t m_made = 0;   // goes up from one to the next
    uint32_t m_place = 0;  // among the active ones
};
