/*
 * Lets the added functions build their windows with Dear ImGui and turns the resulting triangles
 * into quads of the game's own Frame. The context starts with the first Draw that has an overlay
 * and lasts until End; g_letters, the texture of the letters, is also the sign that it exists.
 * Take hands events on only while it does. The state is in plain globals without a lock.
 */
#include "engine/app/Overlays.h"

#include <SDL2/SDL.h>
#if __has_include(<backends/imgui_impl_sdl2.h>)
#include <backends/imgui_impl_sdl2.h>
#else  // Debian 12
#include <backends/imgui_impl_sdl.h>
#endif
#include <imgui.h>

#include <cstring>
#include <vector>

#include "engine/core/Log.h"
#include "engine/draw/Frame.h"
#include "engine/draw/Screen.h"
#include "engine/text/Font.h"

namespace {

struct Overlay {
    const void* owner;
    std::function<void()> draw;
};
std::vector<Overlay> g_overlays;
TexturePtr g_letters;                // there while Dear ImGui runs
std::vector<TexturePtr> g_pictures;  // of this frame; their ids count from 1, and 0 is the letters'

void Start(SDL_Window* window) {
    if (g_letters) return;
    ImGui::CreateContext();
    // Otherwise Dear ImGui writes the places of its windows to imgui.ini in the working directory.
    ImGui::GetIO().IniFilename = nullptr;
    ImGui_ImplSDL2_InitForOpenGL(window, nullptr);
    ImFontAtlas& fonts = *ImGui::GetIO().Fonts;
    // Without this font the atlas builds itself from Dear ImGui's own.
    if (const auto [file, face] = Font::FileOf("Noto Sans CJK SC"); !file.empty()) {
        ImFontConfig config;
        config.FontNo = face;
        config.OversampleH = 1;
        fonts.AddFontFromFileTTF(file.c_str(), 16, &config, fonts.GetGlyphRangesChineseFull());
    }
    unsigned char* pixels;
    int width, height;
    // The pixels stay the atlas's property. The cast below needs Texture::Pixel to be laid out as
    // r, g, b, a in one byte each.
    fonts.GetTexDataAsRGBA32(&pixels, &width, &height);
    g_letters = Texture::Create(width, height);
    g_letters->Write(0, 0, width, height,
                     {reinterpret_cast<const Texture::Pixel*>(pixels), size_t(width) * size_t(height)});
}

}  // namespace

void Overlays::Add(const void* owner, std::function<void()> draw) {
    // An owner has one overlay at most; adding again replaces it and puts it last.
    Remove(owner);
    g_overlays.push_back({owner, std::move(draw)});
}

void Overlays::Remove(const void* owner) {
    std::erase_if(g_overlays, [&](const Overlay& overlay) { return overlay.owner == owner; });
}

void* Overlays::PictureId(TexturePtr picture) {
    // Keeps the picture alive until Draw clears the list, so an id mustn't be stored for a later
    // frame.
    g_pictures.push_back(std::move(picture));
    return reinterpret_cast<void*>(g_pictures.size());
}

bool Overlays::Take(const SDL_Event& event) {
    // Before the first Draw there is no context that could take the event.
    if (!g_letters || g_overlays.empty()) return false;
    ImGui_ImplSDL2_ProcessEvent(&event);
    const ImGuiIO& io = ImGui::GetIO();
    switch (event.type) {
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEWHEEL:
            return io.WantCaptureMouse;
        case SDL_KEYDOWN:
            return io.WantCaptureKeyboard;
        case SDL_TEXTINPUT:
            return io.WantTextInput;
        default:
            return false;  // what began in the game also ends there
    }
}

void Overlays::Draw(Frame& frame, SDL_Window* window) {
    if (g_overlays.empty()) return;
    Start(window);
    ImGui_ImplSDL2_NewFrame();
    ImGui::NewFrame();
    // Goes through a copy, as an overlay may add or remove overlays, itself too, while it draws.
    for (const Overlay& overlay : std::vector(g_overlays)) Log::Guard("an overlay", overlay.draw);
    ImGui::Render();

    const ImDrawData& data = *ImGui::GetDrawData();
    const Vec2 scale{data.FramebufferScale.x, data.FramebufferScale.y};
    const auto height = static_cast<float>(Screen::PixelHeight());
    for (int n = 0; n < data.CmdListsCount; ++n) {
        const ImDrawList* list = data.CmdLists[n];
        for (const ImDrawCmd& command : list->CmdBuffer) {
            Quads quads;  // each triangle is one with two corners in the same place
            const auto picture = reinterpret_cast<size_t>(command.TextureId);
            quads.Use(picture ? g_pictures.at(picture - 1) : g_letters, nullptr);
            const auto corner = [&](unsigned index) -> Vertex {
                const ImDrawVert& from =
                    list->VtxBuffer[command.VtxOffset + list->IdxBuffer[command.IdxOffset + index]];
                return {{from.pos.x, from.pos.y}, {from.uv.x, from.uv.y}, from.col};
            };
            for (unsigned i = 0; i < command.ElemCount; i += 3)
                quads.Add({corner(i), corner(i + 1), corner(i + 2), corner(i + 2)});
            const ImVec4& clip = command.ClipRect;
            // Turns y round, as Dear ImGui counts from the top: with a height of 720 and scale 1,
            // a clip from y 100 to 300 becomes 420 to 620.
            frame.AddMore(
                quads, {scale.x, 0, 0, -scale.y, 0, height},
                {{clip.x * scale.x, height - clip.w * scale.y, clip.z * scale.x, height - clip.y * scale.y},
                 {}});
        }
    }
    g_pictures.clear();
}

void Overlays::End() {
    if (!g_letters) return;
    // Null again lets a later Draw start afresh. The backend below has to go before the context it
    // lives in.
    g_letters = nullptr;
    ImGui_ImplSDL2_Shutdown();
    ImGui::DestroyContext();
}
