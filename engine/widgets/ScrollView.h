#pragma once
// Moves its clipping panel, and so what lies on it, with the finger,
// and springs back inside the bounds of the content.
#include "engine/core/SceneObject.h"
#include "engine/draw/Panel.h"

enum class ScrollWay { Vertical, Horizontal, Both };
ENGINE_ENUM(ScrollWay, "vertical", "horizontal", "both");

class ScrollBar;

class ScrollView final : public Component {
public:
    static void Describe(Description<ScrollView>& type);

    void ToStart();           // at once
    void Scroll(Vec2 units);  // by code: moves the content; pulled back inside the bounds at once
    void Show(const SceneObject& content, const Rect& part);  // scrolls up or down until that is in view
    void SpringTo(Vec2 position);  // eases to a local position of the panel; replaces a running one
    Vec2 Position() const;         // 0..1 from the start
    void SetPosition(Vec2 position);
    Rect ContentBounds() const;  // of the shown widgets, in panel points

private:
    friend class WidgetEvents;
    void OnCreate() override;
    void OnFrame() override;
    void Hold();
    void Drag(Vec2 world);
    void LetGo() { m_held = false; }

    // How far the panel is from its place when nothing is scrolled, and may be.
    struct Range {
        Vec2 least, most;
    };
    Vec2 Scrolled() const;
    Range Limits() const;
    void MoveTo(Vec2 scrolled);
    void Stop();
    void ShowBar(const Range& range);

    Ref<Panel> m_panel;
    Ref<ScrollBar> m_bar;
    ScrollWay m_way = ScrollWay::Vertical;
    Vec2 m_speed, m_goal;    // units a second; where it springs to, as Scrolled()
    Vec3 m_origin, m_place;  // of the object, unscrolled and as last set; sums of many steps would drift
    float m_barValue = 0;    // as last shown; another one comes from the player or from code
    bool m_held = false, m_springs = false;
};
