/*
 * Scrolls by moving the object one way and its panel's clip window the other way by the same
 * amount, so that the window stays in place while the content passes under it. Dragging, gliding,
 * springing, the bar and calls from code all end in MoveTo, and Limits tells them how far the
 * content reaches. A drag may leave those limits and builds up a speed; after letting go, OnFrame
 * lets the list glide, slows it down and springs it back. After a move the bar is brought up to
 * date, and a bar value that differs from the one last shown is taken as a wish to scroll.
 */
#include "engine/widgets/ScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/core/World.h"
#include "engine/draw/Widget.h"
#include "engine/widgets/Bars.h"
#include "engine/widgets/DragItem.h"
#include "engine/widgets/Motion.h"

static const TypeName<ScrollView> kName("scroll");

namespace {

constexpr int kLookEvery = 16;     // frames in which a resting list looks for changes of its content
constexpr float kSlowest = 8;      // units a second
constexpr float kFriction = 2.5f;  // how fast a gliding list loses its speed

// As if the list itself were shown: forms bring it to its start before they appear.
Rect BoundsBelow(const SceneObject& object, const Transform& toPanel) {
    Rect bounds = Rect::None();
    for (const SceneObject* child : object.Children()) {
        // Hidden children and the copies made for dragging must not stretch the content.
        if (!child->IsSelfActive() || DragItem::IsDragCopy(*child)) continue;
        const Transform place = child->ToParent().Then(toPanel);
        // A nested clipping panel counts with its window alone; rows scrolled out of it would make
        // this list too long.
        if (const auto panel = child->Get<Panel>(); panel && panel->Clips()) {
            bounds = bounds.With(Around(place, panel->ClipRect()));
            continue;
        }
        if (const auto widget = child->Get<Widget>(); widget && widget->Enabled())
            bounds = bounds.With(Around(place, widget->LocalRect()));
        bounds = bounds.With(BoundsBelow(*child, place));
    }
    return bounds;
}

Vec2 Clamped(Vec2 point, Vec2 least, Vec2 most) {
    return {std::clamp(point.x, least.x, most.x), std::clamp(point.y, least.y, most.y)};
}

}  // namespace

void ScrollView::Describe(Description<ScrollView>& type) {
    type.Field("way", &ScrollView::m_way);
    type.Field("bar", &ScrollView::m_bar);
}

void ScrollView::OnCreate() { m_panel = Object().GetOrAdd<Panel>(); }

Rect ScrollView::ContentBounds() const { return BoundsBelow(Object(), Transform()); }

// What the panel has moved is what its window has moved on it, the other way.
Vec2 ScrollView::Scrolled() const { return m_panel->ClipOffset() * -1; }

void ScrollView::MoveTo(Vec2 scrolled) {
    if (scrolled == Scrolled()) return;
    const Vec3 scale = Object().Scale();
    const auto moved = [&](Vec2 way) { return Vec3(way.x * scale.x, way.y * scale.y); };
    // Scrolled by 30 from an origin of 100, the object was left at 130. If code then puts it at
    // 180, the origin becomes 150 and the scrolling carries on from there.
    if (Object().Position() != m_place)
        m_origin = Object().Position() - moved(Scrolled());  // code has moved it
    m_place = m_origin + moved(scrolled);
    Object().SetPosition(m_place);
    m_panel->SetClipOffset(scrolled * -1);
}

ScrollView::Range ScrollView::Limits() const {
    const Rect content = ContentBounds();
    const Vec2 now = Scrolled();
    // Starts at the present place, so a direction that does not scroll keeps its value and a list
    // without content stays put.
    Range range{now, now};
    if (content.IsNone()) return range;
    const Vec2 center = m_panel->ClipCenter(), half = m_panel->ClipSize() / 2, soft = m_panel->ClipSoftness();
    if (m_way != ScrollWay::Horizontal) {
        // With a window 200 high around 0 and content from 100 down to -400, the range is 0 to
        // 300. If the content ends at 0 instead, both ends are 0 and nothing scrolls. The softness
        // is added at the far end, so that the last row can come clear of the soft edge.
        range.least.y = std::min(0.0f, center.y + half.y - content.top);
        range.most.y = std::max(range.least.y, center.y - half.y + soft.y - content.bottom);
    }
    if (m_way != ScrollWay::Vertical) {
        // Sideways the start is the greatest value, since going on moves the content to the left;
        // Position and ShowBar therefore count down from `most.x`.
        range.most.x = std::max(0.0f, center.x - half.x - content.left);
        range.least.x = std::min(range.most.x, center.x + half.x - soft.x - content.right);
    }
    return range;
}

void ScrollView::Stop() {
    m_speed = {};
    m_springs = false;
}

void ScrollView::ToStart() { SetPosition({0, 0}); }

void ScrollView::Scroll(Vec2 units) {
    Stop();
    const Range range = Limits();
    MoveTo(Clamped(Scrolled() + units, range.least, range.most));
    ShowBar(range);
}

void ScrollView::Show(const SceneObject& content, const Rect& part) {
    const Rect window = m_panel->ClipRect(),
               shown = Around(content.ToWorld().Then(Object().ToWorld().Inverse()), part);
    // A part taller than the window is aligned by its top, because the bottom is looked at only
    // when the top is not above the window.
    if (shown.top > window.top)
        Scroll({0, window.top - shown.top});
    else if (shown.bottom < window.bottom)
        Scroll({0, window.bottom - shown.bottom});
}

void ScrollView::SpringTo(Vec2 position) {
    const Vec3 now = Object().Position(), scale = Object().Scale();
    m_speed = {};
    // Turns the position into scrolled units by undoing the object's scale. It is not held to the
    // limits here; once arrived outside them, OnFrame springs back.
    m_goal = Scrolled() + Vec2{(position.x - now.x) / scale.x, (position.y - now.y) / scale.y};
    m_springs = true;
}

Vec2 ScrollView::Position() const {
    const Range range = Limits();
    const Vec2 now = Scrolled(), all = range.most - range.least;
    return {all.x > 0 ? Clamp01((range.most.x - now.x) / all.x) : 0,
            all.y > 0 ? Clamp01((now.y - range.least.y) / all.y) : 0};
}

void ScrollView::SetPosition(Vec2 position) {
    Stop();
    const Range range = Limits();
    const Vec2 all = range.most - range.least;
    MoveTo({range.most.x - all.x * Clamp01(position.x), range.least.y + all.y * Clamp01(position.y)});
    ShowBar(range);
}

void ScrollView::ShowBar(const Range& range) {
    if (!m_bar) return;
    const bool isAcross = m_way == ScrollWay::Horizontal;
    const Vec2 now = Scrolled(), all = range.most - range.least;
    const float hidden = isAcross ? all.x : all.y,
                seen = isAcross ? m_panel->ClipSize().x : m_panel->ClipSize().y;
    // The share of the content that is in view, at least a tenth: a window of 200 with 300 hidden
    // gives 0.4.
    m_bar->SetBarSize(std::max(seen / std::max(seen + hidden, 1.0f), 0.1f));
    if (hidden > 0) m_bar->SetValue((isAcross ? range.most.x - now.x : now.y - range.least.y) / hidden);
    // Read back after the change, so that OnFrame does not mistake it for one by the player.
    m_barValue = m_bar->Value();
}

// --- With the finger

void ScrollView::Hold() {
    Stop();
    m_held = true;
}

void ScrollView::Drag(Vec2 world) {
    m_held = true;
    Vec2 way = Object().ToWorld().Inverse().Vector(world);
    if (m_way == ScrollWay::Vertical) way.x = 0;
    if (m_way == ScrollWay::Horizontal) way.y = 0;
    const Range range = Limits();
    const Vec2 goal = Scrolled() + way, inside = Clamped(goal, range.least, range.most);
    // A step of 10 that would end outside moves by just 5.
    MoveTo(goal == inside ? goal : goal - way * 0.5f);  // beyond the end it follows reluctantly
    // Mixes in the earlier speed, so that one uneven frame does not decide how the list glides
    // when it is let go.
    m_speed = m_speed * 0.4f + way * (0.6f / World::RealFrameTime());
    ShowBar(range);
}

void ScrollView::OnFrame() {
    if (m_bar && m_bar->Value() != m_barValue) {
        SetPosition({m_bar->Value(), m_bar->Value()});
        return;
    }
    if (m_held) {
        // The speed outlives LetGo and starts the glide. Ten frames without a drag leave about a
        // tenth of it.
        m_speed = m_speed * 0.8f;  // a finger that rests takes the swing out
        return;
    }
    const Vec2 now = Scrolled();
    const bool isGliding = m_speed.Length() > kSlowest;
    // Looking through the content is costly, so a resting list does it on one frame in 16, and not
    // at all when it is unscrolled and has no bar.
    if (!m_springs && !isGliding && (World::FrameCount() % kLookEvery != 0 || (!m_bar && now == Vec2())))
        return;

    const Range range = Limits();
    if (m_springs) {
        MoveTo(Motion::EaseTowards(now, m_goal).XY());
        // EaseTowards returns the goal itself when close, which ends the spring.
        m_springs = Scrolled() != m_goal;
    } else if (isGliding) {
        MoveTo(now + m_speed * World::RealFrameTime());
        // After 0.4 s about 37% of the speed is left, whatever the frame rate.
        m_speed = m_speed * std::exp(-kFriction * World::RealFrameTime());
    }
    const Vec2 inside = Clamped(Scrolled(), range.least, range.most);
    // Waits for a running spring, so that SpringTo can finish; then the nearest place inside
    // becomes the goal.
    if (!m_springs && inside != Scrolled()) {
        m_speed = {};
        m_goal = inside;
        m_springs = true;
    }
    ShowBar(range);
}
