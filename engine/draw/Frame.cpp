#include "engine/draw/Frame.h"

#include "engine/draw/Camera.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Screen.h"

namespace {

uint32_t Fade(uint32_t color, uint32_t alpha) {  // 0..256
    return (color & 0xFFFFFF) | ((color >> 24) * alpha >> 8) << 24;
}

// The innermost edge on each side wins, with its own softness.
void Narrow(Frame::Clip& clip, const Rect& rect, Vec2 fade) {
    const auto raise = [](float& edge, float& edgeFade, float to, float toFade) {
        if (to > edge) edge = to, edgeFade = toFade;
    };
    const auto lower = [](float& edge, float& edgeFade, float to, float toFade) {
        if (to < edge) edge = to, edgeFade = toFade;
    };
    raise(clip.rect.left, clip.fade.left, rect.left, fade.x);
    raise(clip.rect.bottom, clip.fade.bottom, rect.bottom, fade.y);
    lower(clip.rect.right, clip.fade.right, rect.right, fade.x);
    lower(clip.rect.top, clip.fade.top, rect.top, fade.y);
}

Frame::Clip ClipOf(const Panel& panel, const Transform& worldToPixels) {
    Frame::Clip clip;
    for (const Panel* at = &panel; at; at = at->Outer().Get()) {
        if (!at->Clips()) continue;
        const Transform toPixels = at->Object().ToWorld().Then(worldToPixels);
        const Vec2 softness = at->ClipSoftness();
        const Rect fade = Around(toPixels, {0, 0, softness.x, softness.y});
        Narrow(clip, Around(toPixels, at->ClipRect()), {fade.Width(), fade.Height()});
    }
    return clip;
}

}  // namespace

void Frame::Add(const Quads& quads, const Transform& toPixels, float alpha, const Clip& clip) {
    const auto first = static_cast<uint32_t>(vertices.size() / 4);
    const auto fade = static_cast<uint32_t>(Clamp01(alpha) * 256 + 0.5f);
    vertices.resize(vertices.size() + quads.vertices.size());
    Vertex* to = vertices.data() + size_t(first) * 4;
    for (const Vertex& from : quads.vertices)
        *to++ = {toPixels.Point(from.place), from.picture, Fade(from.color, fade)};

    for (const Quads::Run& run : quads.runs) {
        if (run.count == 0) continue;
        if (!calls.empty()) {
            Call& last = calls.back();
            if (!last.clears && last.texture == run.texture.get() && last.material == run.material.get() &&
                last.clip == clip) {
                last.count += run.count;
                continue;
            }
        }
        calls.push_back({run.texture.get(), run.material.get(), clip, first + run.first, run.count});
    }
}

void Frame::AddPanel(const Panel& panel, const Camera& camera) {
    const float alpha = panel.FullAlpha();
    if (panel.Built().vertices.empty() || !(alpha > 0)) return;
    const float scale = static_cast<float>(Screen::PixelHeight()) / 2;
    const Rect view = camera.View();
    const Transform worldToPixels{scale, 0, 0, scale, -view.left * scale, -view.bottom * scale};
    const Transform toPixels = panel.Object().ToWorld().Then(worldToPixels);
    const Clip clip = ClipOf(panel, worldToPixels);
    const Rect shown{std::max(clip.rect.left, 0.0f), std::max(clip.rect.bottom, 0.0f),
                     std::min(clip.rect.right, static_cast<float>(Screen::PixelWidth())),
                     std::min(clip.rect.top, static_cast<float>(Screen::PixelHeight()))};
    if (Around(toPixels, panel.Bounds()).Overlaps(shown)) Add(panel.Built(), toPixels, alpha, clip);
}

void Frame::Build() {
    vertices.clear();
    calls.clear();
    const auto& panels = Panel::InOrder();
    for (Panel* panel : panels)
        if (panel->FullAlpha() > 0) panel->Build();
    for (const Camera* camera : Camera::InOrder()) {
        if (camera->Clears()) calls.push_back({nullptr, nullptr, {}, 0, 0, true, camera->Background()});
        for (const Panel* panel : panels) AddPanel(*panel, *camera);
    }
}
