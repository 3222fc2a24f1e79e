#pragma once
// Draws onto the screen for developers, from within an overlay (App::AddOverlay). Places are in pixels from
// the top left corner.
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/Math.h"
#include "engine/draw/Texture.h"

namespace CDrawFunc {

enum TextColor : uint8_t { White = 1, Black, Yellow, Red, Cyan, Green };

void DrawText(std::string_view text, Vec2 place, TextColor color, float size = 0);  // 0 for the usual size
void DrawText_withBG(std::string_view text, Vec2 place, TextColor color, float size = 0);  // with a shadow
void DrawLine(Vec2 from, Vec2 to, Color color = {}, float width = 1);

// A part of a picture counts from 0 to 1, from its bottom left corner. Without a picture nothing is drawn.
void DrawPic(const TexturePtr& picture, Vec2 place);  // in its own size
void DrawPic(const TexturePtr& picture, Vec2 place, Vec2 size, Color tint = {}, Rect part = {0, 0, 1, 1});
void NewDrawPic(const TexturePtr& picture, Vec2 place, Vec2 size);  // y counts from the bottom here,
void DrawSegmentPic(const TexturePtr& picture, int strips, int strip,
                    Vec2 place);  // and here; strip 1 is the top one

// A text in a box, before a picture if there is one. `anchor` runs from 0,0 at the top left to 1,1.
struct Box {
    Vec2 place, size, anchor, offset;
    TexturePtr background;
};
void ShowWordLine(std::string_view text, const Box& box, Color color, float size = 0, bool shadow = false);
void ShowEditor(const char* name, std::string& text, size_t mostCharacters, const Box& box);  // of one line

}  // namespace CDrawFunc
