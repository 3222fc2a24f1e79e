#pragma once
// Moves what lies on its clipping panel with the finger, and springs back inside the bounds.
#include "engine/core/SceneObject.h"
#include "engine/draw/Panel.h"

enum class ScrollWay { Vertical, Horizontal, Both };
ENGINE_ENUM(ScrollWay, "vertical", "horizontal", "both");

class ScrollBar;

class ScrollView final : public Component {
public:
    static void Describe(Description<ScrollView>& type);

    void ToStart();                    // at once
    void Scroll(Vec2 units);           // by code; pulled back inside the bounds at once
    void SpringTo(Vec2 position);      // eases to a local position of the panel; replaces a running one
    Vec2 Position() const;             // 0..1 from the start
    void SetPosition(Vec2 position);
    Rect ContentBounds() const;        // of the shown widgets, in panel points

private:
    friend class WidgetEvents;
    void OnCreate() override;
    void OnFrame() override;
    ScrollWay m_way = ScrollWay::Vertical;
    Ref<ScrollBar> m_bar;
    Vec2 m_start, m_speed, m_goal;
    bool m_held = false, m_springs = false;
};
