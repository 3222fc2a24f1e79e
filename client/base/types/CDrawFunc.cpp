#include "client/base/types/CDrawFunc.h"

#include <imgui.h>

#include <array>

namespace {

constexpr std::array kColors{
    IM_COL32(255, 255, 255, 255), IM_COL32(0, 0, 0, 255),     IM_COL32(255, 235, 4, 255),
    IM_COL32(255, 0, 0, 255),     IM_COL32(0, 255, 255, 255), IM_COL32(0, 255, 0, 255),
};

ImVec2 At(Vec2 place) { return {place.x, place.y}; }

}  // namespace

void CDrawFunc::DrawText(std::string_view text, Vec2 place, TextColor color, float size) {
    ImGui::GetBackgroundDrawList()->AddText(ImGui::GetFont(), size > 0 ? size : ImGui::GetFontSize(),
                                            At(place), kColors.at(color - White), text.data(),
                                            text.data() + text.size());
}

void CDrawFunc::DrawText_withBG(std::string_view text, Vec2 place, TextColor color, float size) {
    DrawText(text, place + Vec2{1, 1}, Black, size);
    DrawText(text, place, color, size);
}

void CDrawFunc::DrawLine(Vec2 from, Vec2 to, Color color, float width) {
    ImGui::GetBackgroundDrawList()->AddLine(
        At(from), At(to), ImGui::ColorConvertFloat4ToU32({color.r, color.g, color.b, color.a}), width);
}
