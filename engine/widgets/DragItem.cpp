/*
 * Carries objects along with the pointer, and lets windows glide on after a drag. A DragItem under
 * way is listed in g_dragging, on which the static queries rest, and EndDragging is the one place
 * that takes it out again. A DragWindow gathers its speed in Drag, makes a goal of it in LetGo,
 * and eases towards that goal in OnFrame.
 */
#include "engine/widgets/DragItem.h"

#include <algorithm>
#include <utility>

#include "engine/core/World.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Widget.h"
#include "engine/input/Collider.h"
#include "engine/input/WidgetEvents.h"
#include "engine/widgets/Grid.h"
#include "engine/widgets/Motion.h"

static const TypeName<DragItem> kItem;
static const TypeName<DragWindow> kWindow;

namespace {
// Plain pointers: an item has to leave the list before it is gone, which OnDestroy sees to.
std::vector<DragItem*> g_dragging;
}

// --- DragItem

void DragItem::Describe(Description<DragItem>& type) {
    type.Field("copies", &DragItem::m_dragsCopy);
    type.Field("interactive", &DragItem::m_interactive);
    type.Field("waits", &DragItem::m_waits);
    type.Field("drag-start", &DragItem::onDragStart);
    type.Field("drag-end", &DragItem::onDragEnd);
}

void DragItem::StartDragging() {
    // Carry is asked last, after the item's own conditions hold; if it refuses, nothing has
    // changed yet.
    if (m_dragging || !m_interactive || !Active() || !WidgetEvents::Carry(*this)) return;
    m_dragging = true;
    g_dragging.push_back(this);
    m_target = nullptr;
    m_dragged = &Object();
    if (m_dragsCopy) {
        m_dragged = Object().Copy(Object().Parent());
        for (const auto& collider : m_dragged->GetAllBelow<Collider>()) collider->SetEnabled(false);
    }
    onDragStart();
}

// Works only between StartDragging and EndDragging, as m_dragged is empty otherwise.
void DragItem::Move(Vec2 units) { m_dragged->SetPosition(m_dragged->Position() + Vec3(units)); }

// Only runs the handlers. The item stays in the list, and a copy stays alive, until EndDragging.
void DragItem::Drop(Ref<SceneObject> target) {
    m_target = target;
    onDragEnd();
}

void DragItem::CancelDragging() { EndDragging(); }

bool DragItem::CancelAll() {
    // A copy of the list, since each cancel erases its item from g_dragging during the loop.
    const auto dragged = g_dragging;
    for (DragItem* item : dragged) item->CancelDragging();
    return !dragged.empty();
}

void DragItem::EndDragging() {
    // Clearing the flag first makes a second call harmless, such as the one from OnDestroy after a
    // cancel.
    if (!std::exchange(m_dragging, false)) return;
    std::erase(g_dragging, this);
    const auto dragged = std::exchange(m_dragged, nullptr);
    // With a copy the original has kept its place, so no layout is needed. An object dragged
    // itself is put back by its grid, if it has one, and otherwise stays where it was left.
    if (dragged != Ref<SceneObject>(&Object())) return Destroy(dragged);
    const auto parent = Object().Parent();
    if (const auto grid = parent ? parent->Get<Grid>() : nullptr) grid->LayoutLater();
}

void DragItem::OnDestroy() { EndDragging(); }

bool DragItem::IsCarried(const SceneObject& object) {
    return std::any_of(g_dragging.begin(), g_dragging.end(), [&](const DragItem* item) {
        return item->m_dragged && object.IsBelow(*item->m_dragged);
    });
}

bool DragItem::IsDragCopy(const SceneObject& object) {
    return std::any_of(g_dragging.begin(), g_dragging.end(), [&](const DragItem* item) {
        // Only the copy itself counts, not what lies inside it. Grid asks this so as to give the
        // copy no cell.
        return item->m_dragsCopy && item->m_dragged == Ref<SceneObject>(&object);
    });
}

// --- DragWindow

void DragWindow::Describe(Description<DragWindow>& type) {
    type.Field("target", &DragWindow::target);
    type.Field("factor", &DragWindow::factor);
    type.Field("springs-back", &DragWindow::springsBack);
}

void DragWindow::Drag(Vec2 world) {
    SceneObject& window = Target();
    const Vec2 way{world.x * factor.x, world.y * factor.y};
    window.SetWorldPosition(window.WorldPosition() + Vec3(way));
    // A running mean that evens out uneven frames: from rest, 10 units in a frame of 0.02 seconds
    // give 300 of the full 500.
    m_speed = m_speed * 0.4f + way * (0.6f / World::RealFrameTime());
}

void DragWindow::LetGo() {
    // Emptied even if the window doesn't spring back, so that the next drag starts from zero.
    const Vec2 glide = std::exchange(m_speed, {}) / Motion::kStrength;  // goes on at the same speed
    if (!springsBack) return;
    Rect all = Rect::None();
    for (const auto& widget : Target().GetAllBelow<Widget>(false)) all = all.With(widget->WorldRect());
    const Vec2 first = Screen::PixelsToWorld({0, 0});
    const Vec2 last = Screen::PixelsToWorld({float(Screen::PixelWidth()), float(Screen::PixelHeight())});
    // Into the screen, or over all of it when the window is larger.
    const auto within = [](float glide, float low, float high, float least, float most) {
        // The moves that bring each edge to its side of the screen. A window from 50 to 150 on a
        // screen from -200 to 200 may go from -250 to 50, so a glide of 80 ends at 50. For a
        // window larger than the screen the two swap order, hence min and max, as std::clamp needs
        // ordered bounds.
        const float toLeast = least - low, toMost = most - high;
        return std::clamp(glide, std::min(toLeast, toMost), std::max(toLeast, toMost));
    };
    // Pixel 0,0 is the top left corner, so last.y is the lower bound. An axis with factor 0 stays
    // put even outside the screen.
    const Vec2 way{factor.x == 0 ? 0 : within(glide.x, all.left, all.right, first.x, last.x),
                   factor.y == 0 ? 0 : within(glide.y, all.bottom, all.top, last.y, first.y)};
    if (way == Vec2()) return;
    const Vec2 goal = Target().WorldPosition().XY() + way;
    const auto parent = Target().Parent();
    m_at = Target().Position();
    // OnFrame moves the local position, so the goal is taken from the world into the parent's
    // space.
    m_goal = {parent ? parent->FromWorld(goal) : goal, m_at.z};
    m_springs = true;
}

void DragWindow::OnFrame() {
    m_speed = m_speed * 0.8f;  // a finger that rests takes the swing out
    // m_at is the position set last, so any difference means that something else has moved the
    // window.
    m_springs = m_springs && Target().Position() == m_at;
    if (!m_springs) return;
    m_at = Motion::EaseTowards(m_at, m_goal);
    Target().SetPosition(m_at);
    m_springs = m_at != m_goal;
}
