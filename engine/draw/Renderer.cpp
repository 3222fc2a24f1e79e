#include "engine/draw/Renderer.h"

#include <SDL2/SDL_image.h>
#include <epoxy/gl.h>

#include <cstddef>

#include "engine/core/Log.h"
#include "engine/draw/Frame.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Shaders.h"

struct Renderer::Private {
    Frame frame;
    unsigned array = 0, vertices = 0, indices = 0;
    size_t indexed = 0;  // quads for which there are indices
    TexturePtr white = Texture::Create(1, 1, {255, 255, 255, 255});

    void GrowIndices(size_t quads);
};

void Renderer::Private::GrowIndices(size_t quads) {
    if (quads <= indexed) return;
    indexed = std::max<size_t>(quads * 2, 4096);
    std::vector<uint32_t> corners;
    corners.reserve(indexed * 6);
    for (uint32_t i = 0; i < indexed * 4; i += 4)
        for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) corners.push_back(i + corner);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * sizeof(uint32_t)),
                 corners.data(), GL_STATIC_DRAW);
}

Renderer::Renderer() : m_private(std::make_unique<Private>()) {
    glGenVertexArrays(1, &m_private->array);
    glBindVertexArray(m_private->array);
    glGenBuffers(1, &m_private->vertices);
    glGenBuffers(1, &m_private->indices);
    glBindBuffer(GL_ARRAY_BUFFER, m_private->vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_private->indices);
    const auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, place)));
    glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, picture)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, color)));
    for (const unsigned place : {0, 1, 2}) glEnableVertexAttribArray(place);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
}

Renderer::~Renderer() {
    Shader::Forget();
    Texture::ForgetUploads();
}

void Renderer::Draw(const std::function<void(Frame&)>& addMore) {
    Frame& frame = m_private->frame;
    frame.Build();
    if (addMore) addMore(frame);

    const int width = Screen::PixelWidth(), height = Screen::PixelHeight();
    glViewport(0, 0, width, height);
    if (frame.calls.empty() || !frame.calls.front().clears) {
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    m_private->GrowIndices(frame.vertices.size() / 4);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(frame.vertices.size() * sizeof(Vertex)),
                 frame.vertices.data(), GL_STREAM_DRAW);

    static const Material plain;
    const Shader* shader = nullptr;
    for (const Frame::Call& call : frame.calls) {
        if (call.clears) {
            const Color& color = call.background;
            glClearColor(color.r, color.g, color.b, color.a);
            glClear(GL_COLOR_BUFFER_BIT);
            continue;
        }
        const Material& material = call.material ? *call.material : plain;
        const Shader* next = &Shader::Named(material.Shader());
        if (next != shader) next->Use(width, height);
        shader = next;
        shader->Take(material);
        const auto& [rect, fade] = call.clip;
        glUniform4f(shader->clip, rect.left, rect.bottom, rect.right, rect.top);
        glUniform4f(shader->fade, fade.left, fade.bottom, fade.right, fade.top);
        (call.texture ? call.texture : m_private->white.get())->Bind();
        glDrawElements(GL_TRIANGLES, static_cast<int>(call.count * 6), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(size_t(call.first) * 6 * sizeof(uint32_t)));
    }
}

Renderer::Shot Renderer::ReadPicture() const {
    Shot shot{Screen::PixelWidth(), Screen::PixelHeight(), {}};
    const auto row = static_cast<ptrdiff_t>(shot.width);
    shot.pixels.resize(static_cast<size_t>(row) * shot.height);
    glReadPixels(0, 0, shot.width, shot.height, GL_RGBA, GL_UNSIGNED_BYTE, shot.pixels.data());
    for (auto top = shot.pixels.begin(), bottom = shot.pixels.end() - row; top < bottom;
         top += row, bottom -= row)
        std::swap_ranges(top, top + row, bottom);
    for (Texture::Pixel& pixel : shot.pixels) pixel.a = 255;
    return shot;
}

bool Renderer::WritePng(const Shot& shot, const std::string& path) {
    SDL_Surface* surface =
        SDL_CreateRGBSurfaceWithFormatFrom(const_cast<Texture::Pixel*>(shot.pixels.data()), shot.width,
                                           shot.height, 32, shot.width * 4, SDL_PIXELFORMAT_RGBA32);
    const bool good = surface && IMG_SavePNG(surface, path.c_str()) == 0;
    if (!good) Log::Error(path, "the picture can't be written: {}", SDL_GetError());
    SDL_FreeSurface(surface);
    return good;
}

int Renderer::BuildPanels() {
    int built = 0;
    for (Panel* panel : Panel::InOrder())
        if (panel->FullAlpha() > 0 && panel->Build()) ++built;
    return built;
}
