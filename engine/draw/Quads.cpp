/*
 * Collects quads as four vertices each and groups neighbours of the same texture and material into
 * runs, which count in quads, not vertices. Use opens a run and Add fills the last one, so the
 * order of calls is the order of drawing.
 */
#include "engine/draw/Quads.h"

uint32_t PackColor(Color color) {
    // The added half rounds to the nearest: 0.5 gives 127.5 + 0.5 = 128.
    const auto byte = [](float part) { return static_cast<uint32_t>(Clamp01(part) * 255 + 0.5f); };
    return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}

void Quads::Use(const TexturePtr& texture, const MaterialPtr& material) {
    const auto next = static_cast<uint32_t>(vertices.size() / 4);
    if (!runs.empty()) {
        Run& last = runs.back();
        if (last.texture == texture && last.material == material) return;
        // Nothing was drawn with it, so it is overwritten and leaves no empty run.
        if (last.count == 0) {
            last = {texture, material, next, 0};
            return;
        }
    }
    runs.push_back({texture, material, next, 0});
}

void Quads::Add(const Vertex (&corners)[4]) {
    if (runs.empty()) Use(nullptr, nullptr);
    vertices.insert(vertices.end(), corners, corners + 4);
    ++runs.back().count;
}

void Quads::Add(Rect place, Rect picture, uint32_t color) {
    Add({{{place.left, place.bottom}, {picture.left, picture.bottom}, color},
         {{place.right, place.bottom}, {picture.right, picture.bottom}, color},
         {{place.right, place.top}, {picture.right, picture.top}, color},
         {{place.left, place.top}, {picture.left, picture.top}, color}});
}

void Quads::Clear() {
    vertices.clear();
    runs.clear();
}
