#pragma once
// All quads of a picture, in pixels from its bottom left corner, and the calls that draw them. It needs no
// graphics context, so that it can be timed and tested alone.
#include <vector>

#include "engine/draw/Quads.h"

class Camera;
class Panel;
struct ShaderKind;

struct Frame {
    struct Corner {
        Vec2 place;
        Vec2 picture;  // 0..1 across a page
        uint32_t color;
        uint16_t page, row;  // of `rows`, when the shader takes values
    };
    // What a shader gets of a material and a texture.
    struct Row {
        Material::Values values;
        float left, top, width, height;  // the whole texture on its page
        bool operator==(const Row&) const = default;
    };
    // What lies outside is cut off; towards each side it fades over so many pixels.
    struct Clip {
        Rect rect{-1e6f, -1e6f, 1e6f, 1e6f};
        Rect fade;
        bool Shows(const Rect& place) const;  // wholly, and without fading
        bool operator==(const Clip&) const = default;
    };
    // Neighbours that go out together. A camera that clears begins with a call without quads.
    struct Call {
        const ShaderKind* shader = nullptr;
        const Texture* large = nullptr;  // the texture, when it doesn't lie on the pages
        Clip clip;
        uint32_t first = 0, count = 0;  // in quads
        Color background;
        bool operator==(const Call&) const = default;
    };

    std::vector<Corner> corners;
    std::vector<Row> rows;
    std::vector<Call> calls;
    std::vector<TexturePtr> toUpload;

    void Build();  // anew, from all panels as all cameras show them
    void Add(const Quads& quads, const Transform& toPixels, float alpha, const Clip& clip);
    bool ShowsTheSameAs(const Frame& other) const;

private:
    void AddPanel(const Panel& panel, const Camera& camera);
};
