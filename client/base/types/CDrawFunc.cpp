/*
 * Draws texts, lines and pictures through ImGui's background list, so they lie behind its windows;
 * only the editor opens a window of its own. The picture functions all end in the DrawPic that
 * takes a size, which skips missing pictures and converts the part to ImGui's coordinates. Calls
 * need a running ImGui frame, and what is drawn later covers what came before.
 */
#include "client/base/types/CDrawFunc.h"

#include <imgui.h>

#include <array>

#include "engine/app/Overlays.h"
#include "engine/text/Utf8.h"

namespace {

// In the order of TextColor, which starts at 1: Red is 4 and so takes the entry at index 3.
constexpr std::array kColors{
    IM_COL32(255, 255, 255, 255), IM_COL32(0, 0, 0, 255),     IM_COL32(255, 235, 4, 255),
    IM_COL32(255, 0, 0, 255),     IM_COL32(0, 255, 255, 255), IM_COL32(0, 255, 0, 255),
};

ImVec2 At(Vec2 place) { return {place.x, place.y}; }
ImU32 Packed(Color color) { return ImGui::ColorConvertFloat4ToU32({color.r, color.g, color.b, color.a}); }
// On a screen 720 pixels high, a y of 100 becomes 620.
Vec2 FromBottom(Vec2 place) { return {place.x, ImGui::GetIO().DisplaySize.y - place.y}; }
Vec2 SizeOf(const Texture& picture) { return Vec2(picture.Width(), picture.Height()); }

}  // namespace

// A colour outside the enum falls back to white instead of reading past the table.
void CDrawFunc::DrawText(std::string_view text, Vec2 place, TextColor color, float size) {
    ImGui::GetBackgroundDrawList()->AddText(ImGui::GetFont(), size > 0 ? size : ImGui::GetFontSize(),
                                            At(place),
                                            kColors[color >= White && color <= Green ? color - White : 0],
                                            text.data(), text.data() + text.size());
}

void CDrawFunc::DrawText_withBG(std::string_view text, Vec2 place, TextColor color, float size) {
    DrawText(text, place + Vec2{1, 1}, Black, size);
    DrawText(text, place, color, size);
}

void CDrawFunc::DrawLine(Vec2 from, Vec2 to, Color color, float width) {
    ImGui::GetBackgroundDrawList()->AddLine(At(from), At(to), Packed(color), width);
}

// The test must come before SizeOf, which needs a real picture.
void CDrawFunc::DrawPic(const TexturePtr& picture, Vec2 place) {
    if (picture) DrawPic(picture, place, SizeOf(*picture));
}

// ImGui counts v from the top, the part from the bottom, so both ends are turned over: the whole
// picture runs from 0 to 1 again.
void CDrawFunc::DrawPic(const TexturePtr& picture, Vec2 place, Vec2 size, Color tint, Rect part) {
    if (!picture) return;
    ImGui::GetBackgroundDrawList()->AddImage(Overlays::PictureId(picture), At(place), At(place + size),
                                             {part.left, 1 - part.top}, {part.right, 1 - part.bottom},
                                             Packed(tint));
}

// Only the place is turned over. It is still the top left corner, and the picture extends
// downwards from it.
void CDrawFunc::NewDrawPic(const TexturePtr& picture, Vec2 place, Vec2 size) {
    DrawPic(picture, FromBottom(place), size);
}

// With 4 strips, strip 1 has its bottom at 0.75 and shows the top quarter. The strip should be
// from 1 to the number of strips.
void CDrawFunc::DrawSegmentPic(const TexturePtr& picture, int strips, int strip, Vec2 place) {
    if (!picture || strips < 1) return;
    const float share = 1.f / strips, bottom = share * (strips - strip);
    DrawPic(picture, FromBottom(place), Vec2(picture->Width(), picture->Height() * share), {},
            {0, bottom, 1, bottom + share});
}

void CDrawFunc::ShowWordLine(std::string_view text, const Box& box, Color color, float size, bool shadow) {
    DrawPic(box.background, box.place, box.size);
    if (size <= 0) size = ImGui::GetFontSize();
    const char *begin = text.data(), *end = begin + text.size();
    const ImVec2 needed = ImGui::GetFont()->CalcTextSizeA(size, FLT_MAX, 0, begin, end);
    // The anchor shares out the room left over: a text 60 wide in a box of 100 with anchor 0.5
    // starts at 20. A text wider than the box sticks out evenly on both sides.
    const Vec2 place = box.place + box.offset +
                       Vec2{(box.size.x - needed.x) * box.anchor.x, (box.size.y - needed.y) * box.anchor.y};
    const auto draw = [&](float shift, Color in) {
        ImGui::GetBackgroundDrawList()->AddText(ImGui::GetFont(), size, At(place + Vec2{shift, shift}),
                                                Packed(in), begin, end);
    };
    // The shadow takes the text's alpha, so that both fade together.
    if (shadow)
        for (const float shift : {0, 1, 2}) draw(shift, {0, 0, 0, color.a});
    draw(0, color);
}

// Call it in each frame with the same string, which holds the text between frames. The name
// identifies the ImGui window, so two editors need different ones.
void CDrawFunc::ShowEditor(const char* name, std::string& text, size_t mostCharacters, const Box& box) {
    constexpr size_t kLongestCharacter = 4;
    DrawPic(box.background, box.place, box.size);
    ImGui::SetNextWindowPos(At(box.place + box.offset));
    ImGui::SetNextWindowSize(At(box.size));
    ImGui::Begin(name, nullptr, ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoBackground);
    ImGui::SetNextItemWidth(-1);
    // ImGui writes into the string itself, so it first grows to the most bytes that the text can
    // take: 40 for 10 characters. The extra 1 below is the string's own terminator.
    text.resize(mostCharacters * kLongestCharacter);
    ImGui::InputText("##text", text.data(), text.size() + 1);
    ImGui::End();
    // Cuts the unused bytes off. The next cut counts characters, since 40 bytes would also hold 40
    // ASCII letters.
    text = text.c_str();
    text.resize(Utf8::Offset(text, mostCharacters));
}
