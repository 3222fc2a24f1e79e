#pragma once
// A layer of widgets. Panels are drawn by depth, whatever their place in the tree; widgets belong to the nearest panel
// above them. A panel in which nothing changed isn't built again, also when it moves as a whole.
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/draw/Quads.h"

class Widget;

class Panel final : public Component {
public:
    static void Describe(Description<Panel>& type);
    ~Panel() override;

    int Depth() const { return m_depth; }
    void SetDepth(int depth) { m_depth = depth; }
    float Alpha() const { return m_alpha; }  // multiplies everything on it; 0 hides, but keeps it alive
    void SetAlpha(float alpha) { m_alpha = alpha; }
    float FullAlpha() const;  // with the panels above it

    // Widgets are cut off outside this rectangle, softly over the given margin. Panels within follow it as well.
    bool Clips() const { return m_clips; }
    void SetClips(bool clips) { m_clips = clips; }
    const Vec2& ClipSize() const { return m_clipSize; }
    void SetClipSize(Vec2 size) { m_clipSize = size; }
    const Vec2& ClipCenter() const { return m_clipCenter; }
    void SetClipCenter(Vec2 center) { m_clipCenter = center; }
    const Vec2& ClipOffset() const { return m_clipOffset; }  // moves with scrolling, on top of the centre
    void SetClipOffset(Vec2 offset) { m_clipOffset = offset; }
    const Vec2& ClipSoftness() const { return m_clipSoftness; }
    void SetClipSoftness(Vec2 softness) { m_clipSoftness = softness; }
    Rect ClipRect() const;  // centre, offset and size together, in local points
    bool ShowsPoint(Vec2 worldPoint) const;  // not cut off by this panel or one above it

private:
    friend class Widget;
    friend class Renderer;
    void OnEnable() override;
    void OnDisable() override;

    int m_depth = 0;
    float m_alpha = 1;
    bool m_clips = false;
    Vec2 m_clipSize{300, 200}, m_clipCenter, m_clipOffset, m_clipSoftness{4, 4};

    std::vector<Widget*> m_widgets;  // the active ones
    bool m_sorted = false;           // m_widgets is in the order of drawing
    Quads m_quads;                   // in panel points, as last built
};
