#pragma once
// What widgets hand to the renderer: textured rectangles in the order of drawing.
#include <cstdint>
#include <vector>

#include "engine/core/Math.h"
#include "engine/draw/Material.h"
#include "engine/draw/Texture.h"

struct Vertex {
    Vec2 place;      // in the widget's local space when drawn, in its panel's afterwards
    Vec2 picture;    // 0..1 across the texture, from its top left corner
    uint32_t color;  // bytes r, g, b, a
};

uint32_t PackColor(Color color);

class Quads {
public:
    // What follows is drawn with this texture and material.
    void Use(const TexturePtr& texture, const MaterialPtr& material);
    // Corners run from the bottom left one anticlockwise: bottom left, bottom right, top right, top left.
    void Add(const Vertex (&corners)[4]);
    void Add(Rect place, Rect picture,
             uint32_t color);  // picture.top is its upper edge, so it is the smaller number

    struct Run {  // neighbours that go out in one call
        TexturePtr texture;
        MaterialPtr material;
        uint32_t first, count;  // in quads
    };
    std::vector<Vertex> vertices;
    std::vector<Run> runs;
    void Clear();
};
