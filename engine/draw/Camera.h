#pragma once
// Looks at a part of the world and puts it on the whole picture. Cameras are drawn by order; one that doesn't
// clear draws over what the earlier ones left.
#include "engine/core/SceneObject.h"

class Camera final : public Component {
public:
    static void Describe(Description<Camera>& type);

    int Order() const { return m_order; }
    void SetOrder(int order) { m_order = order; }
    bool Clears() const { return m_clears; }
    void SetClears(bool clears) { m_clears = clears; }
    const Color& Background() const { return m_background; }
    void SetBackground(Color color) { m_background = color; }

    Rect View() const;                      // what it shows, in world points; two units high
    Vec2 PixelsToWorld(Vec2 pixels) const;  // from the top left corner of the window
    Vec2 WorldToPixels(Vec2 world) const;

    static Ref<Camera> Main();  // the active one that has been there longest
    static std::vector<Camera*>
    InOrder();  // the active ones, as they are drawn: a tap asks the last one first

private:
    void OnEnable() override;
    void OnDisable() override;
    int m_order = 0;
    bool m_clears = true;
    Color m_background{0, 0, 0, 1};
};
