#pragma once
// Draws onto the screen for developers, from within an overlay (App::AddOverlay). Places are in pixels from
// the top left corner.
#include <cstdint>
#include <string_view>

#include "engine/core/Math.h"

namespace CDrawFunc {

enum TextColor : uint8_t { White = 1, Black, Yellow, Red, Cyan, Green };

void DrawText(std::string_view text, Vec2 place, TextColor color, float size = 0);  // 0 for the usual size
void DrawText_withBG(std::string_view text, Vec2 place, TextColor color, float size = 0);  // with a shadow
void DrawLine(Vec2 from, Vec2 to, Color color = {}, float width = 1);

}  // namespace CDrawFunc
