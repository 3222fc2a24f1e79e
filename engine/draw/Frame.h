#pragma once
// All quads of a picture, in pixels from its bottom left corner, and the calls that draw them. It needs no
// graphics context, so that it can be timed and tested alone.
#include <vector>

#include "engine/draw/Quads.h"

class Camera;
class Panel;

struct Frame {
    // What lies outside is cut off; towards each side it fades over so many pixels.
    struct Clip {
        Rect rect{-1e6f, -1e6f, 1e6f, 1e6f};
        Rect fade;
        bool operator==(const Clip&) const = default;
    };
    // Neighbours that go out together. The first call of a camera that clears has no quads.
    struct Call {
        const Texture* texture;
        const Material* material;
        Clip clip;
        uint32_t first, count;  // in quads
        bool clears = false;
        Color background{};
    };

    std::vector<Vertex> vertices;
    std::vector<Call> calls;

    void Build();  // anew, from all panels as all cameras show them
    void Add(const Quads& quads, const Transform& toPixels, float alpha, const Clip& clip);

private:
    void AddPanel(const Panel& panel, const Camera& camera);
};
