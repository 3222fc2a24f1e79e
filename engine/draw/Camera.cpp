/*
 * Keeps the active cameras in the order in which they were enabled, and converts between window
 * pixels and world points. Both conversions start from View, which is two units high and as wide
 * as the window's proportions ask.
 */
#include "engine/draw/Camera.h"

#include "engine/draw/Screen.h"

static const TypeName<Camera> kName;

namespace {
std::vector<Camera*> g_cameras;  // the active ones
}

void Camera::Describe(Description<Camera>& type) {
    type.Field("order", &Camera::m_order);
    type.Field("clears", &Camera::m_clears);
    type.Field("background", &Camera::m_background);
}

void Camera::OnEnable() { g_cameras.push_back(this); }
void Camera::OnDisable() { std::erase(g_cameras, this); }

std::vector<Camera*> Camera::InOrder() {
    auto cameras = g_cameras;
    // Stable, so that cameras of equal order are drawn in the order in which they were enabled.
    std::stable_sort(cameras.begin(), cameras.end(),
                     [](auto* a, auto* b) { return a->m_order < b->m_order; });
    return cameras;
}

Ref<Camera> Camera::Main() { return g_cameras.empty() ? nullptr : g_cameras.front(); }

Rect Camera::View() const {
    const Vec2 center = Object().WorldPosition().XY();
    const float half = static_cast<float>(Screen::PixelWidth()) / static_cast<float>(Screen::PixelHeight());
    return {center.x - half, center.y - 1, center.x + half, center.y + 1};
}

Vec2 Camera::PixelsToWorld(Vec2 pixels) const {
    const Rect view = View();
    const float scale = 2.0f / static_cast<float>(Screen::PixelHeight());
    // Pixels count downwards and the world upwards. In a window 720 high, pixel 360 lies one unit
    // below the top, at the camera's centre.
    return {view.left + pixels.x * scale, view.top - pixels.y * scale};
}

Vec2 Camera::WorldToPixels(Vec2 world) const {
    const Rect view = View();
    const float scale = static_cast<float>(Screen::PixelHeight()) / 2;
    return {(world.x - view.left) * scale, (view.top - world.y) * scale};
}
