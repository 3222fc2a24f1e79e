#pragma once
// A layer of widgets. Panels are drawn by depth, whatever their place in the tree; widgets belong to the
// nearest panel above them. A panel in which nothing changed isn't built again, also when it moves as a
// whole. It needs a Stage above.
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/draw/Quads.h"

class Stage;
class Widget;

class Panel final : public Component {
public:
    static void Describe(Description<Panel>& type);
    Panel();

    int Depth() const { return m_depth; }
    void SetDepth(int depth) { m_depth = depth; }
    // Raises it with all panels within it, also those that come later or change their depth.
    void SetLift(int lift) { m_lift = lift; }
    int FullDepth() const { return m_depth + Lift(); }  // by which it is drawn
    float Alpha() const { return m_alpha; }  // multiplies everything on it; 0 hides, but keeps it alive
    void SetAlpha(float alpha) { m_alpha = alpha; }
    float FullAlpha() const;  // with the panels above it

    // Widgets are cut off outside this rectangle,
    // softly over the given margin. Panels within follow it as well.
    bool Clips() const { return m_clips; }
    void SetClips(bool clips) { m_clips = clips; }
    const Vec2& ClipSize() const { return m_clipSize; }
    void SetClipSize(Vec2 size) { m_clipSize = size; }
    const Vec2& ClipCenter() const { return m_clipCenter; }
    const Vec2& ClipOffset() const { return m_clipOffset; }  // moves with scrolling, on top of the centre
    void SetClipOffset(Vec2 offset) { m_clipOffset = offset; }
    const Vec2& ClipSoftness() const { return m_clipSoftness; }
    void SetClipSoftness(Vec2 softness) { m_clipSoftness = softness; }
    Rect ClipRect() const;                   // centre, offset and size together, in local points
    bool ShowsPoint(Vec2 worldPoint) const;  // not cut off by this panel or one above it

    Ref<Panel> Outer() const { return m_outer; }  // the nearest panel above this one

    // Never shows in pieces, as a figure: until all pictures of a new look are in memory, the last one stays.
    void SetComesWhole(bool whole) { m_comesWhole = whole; }
    bool ComesWhole() const { return m_comesWhole; }
    void SetAwaitsMore(bool awaits) { m_awaitsMore = awaits; }  // its new look lacks a part that is fetched
    bool AwaitsMore() const { return m_awaitsMore; }
    // Its pictures find room however many others of its kind there are, as do those of panels within it.
    void SetStandsOut(bool standsOut) { m_standsOut = standsOut; }
    bool StandsOut() const { return m_standsOut || (m_outer && m_outer->StandsOut()); }

    // The active panels on active stages, from the back to the front.
    static const std::vector<Panel*>& InOrder();
    // What shows textures of which this is true is built anew, as is what found no room: one panel with each
    // picture, so that none takes long. Frame calls the second one.
    static void RenewWhatShows(bool (*isOld)(const Texture&));
    static void RenewOne();
    // Brings the quads up to date. False when nothing had changed.
    bool Build();
    const Quads& Built() const { return m_quads; }   // in panel points, as last built
    uint32_t Version() const { return m_version; }   // of these quads; no two panels ever have the same
    const Rect& Bounds() const { return m_bounds; }  // of these quads
    // Of one that comes whole: the quads of which it was last told that they are shown.
    const Quads& LastLook() const { return m_lastLook; }
    void SetShown();

private:
    friend class Widget;
    friend struct DrawOrder;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnParentChange() override;
    void OnDestroy() override;

    int Lift() const { return m_outer ? m_lift + m_outer->Lift() : m_lift; }
    bool IsDrawn() const;
    bool WantsRenewal() const;
    void Forget();
    void FindOuter();
    void Enter(Widget& widget);
    void Leave(Widget& widget);
    void SortWidgets();
    void SetSizeField(Vec2 size);

    int m_depth = 0, m_lift = 0;
    float m_alpha = 1;
    bool m_clips = false;
    Vec2 m_clipSize{300, 200}, m_clipCenter, m_clipOffset, m_clipSoftness{4, 4};

    const uint32_t m_made;  // the order of creation
    Ref<Panel> m_outer;
    Ref<Stage> m_stage;
    std::vector<Widget*> m_widgets;  // the active ones, and gaps of those that left since the last build
    bool m_sorted = true;            // m_widgets is in the order of drawing, without gaps
    bool m_changed = true;
    uint32_t m_movesWithin = 0;  // of the object, as last built
    int m_pixelHeight = 0;       // of the window, as last built: text is made for its pixels
    double m_built = 0;          // when it was last
    bool m_isCut = false;        // for want of room
    uint32_t m_version = 0;
    Quads m_quads;
    Rect m_bounds;
    bool m_comesWhole = false, m_awaitsMore = false, m_standsOut = false, m_isShown = false;
    Quads m_lastLook;
};
