/*
 * Turns a built Frame into OpenGL calls: Draw has it built, uploads new textures, quads and rows
 * of shader values, and Paint then goes through its calls. The vertex array, its buffers and the
 * table of values are bound in the constructor and not again, so the uploads rely on nobody
 * binding others in their place. Texture unit 1 belongs to the table; unit 0 is left active for
 * the pictures.
 */
#include "engine/draw/Renderer.h"

#include <SDL2/SDL_image.h>
#include <epoxy/gl.h>

#include <cstddef>
#include <map>
#include <utility>

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/draw/Frame.h"
#include "engine/draw/Screen.h"
#include "engine/draw/ShaderKind.h"
#include "engine/draw/ShaderProgram.h"
#include "engine/draw/TextureMemory.h"

namespace {

constexpr int kRowsAcross = 64, kRowTexels = 4;  // of the table in which the shaders find their values

// A little more than a frame has, so that few forms come in parts.
constexpr std::chrono::milliseconds kPatience(20);
constexpr size_t kMostTexels = 6 << 20;

constexpr double kTidyEvery = 2;  // seconds

}  // namespace

struct Renderer::Private {
    Frame frame;  // as last drawn
    unsigned array = 0, corners = 0, indices = 0, table = 0;
    size_t indexed = 0;  // quads for which there are indices
    int tableHeight = 0;
    TextureMemory textures;
    double tidied = 0;
    std::map<std::pair<const ShaderKind*, bool>, ShaderProgram> programs;

    void GrowIndices(size_t quads);
    void UploadRows(const std::vector<Frame::Row>& rows);
    const ShaderProgram& Program(const ShaderKind& kind, bool clips);
    void Paint();
};

// All quads take the same six indices, two triangles along the diagonal from corner 0 to corner 2,
// so the buffer depends only on the number of quads and is rewritten only when they outgrow it.
// Quad 1 gets 4, 5, 6, 4, 6, 7.
void Renderer::Private::GrowIndices(size_t quads) {
    if (quads <= indexed) return;
    indexed = std::max<size_t>(quads * 2, 4096);
    std::vector<uint32_t> order;
    order.reserve(indexed * 6);
    for (uint32_t i = 0; i < indexed * 4; i += 4)
        for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) order.push_back(i + corner);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(order.size() * sizeof(uint32_t)),
                 order.data(), GL_STATIC_DRAW);
}

void Renderer::Private::UploadRows(const std::vector<Frame::Row>& rows) {
    // 150 rows make two full lines and one of 22. They go out as two rectangles, since a single
    // one would read past the end of the vector.
    const int count = static_cast<int>(rows.size()), full = count / kRowsAcross, rest = count % kRowsAcross;
    // The line for the remainder is counted even when there is none, so the table exists without
    // any rows, too. A new table has lost its contents, but all rows are sent below anyway.
    if (full + 1 > tableHeight) {
        tableHeight = (full + 1) * 2;
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA32F, kRowsAcross * kRowTexels, tableHeight, 0, GL_RGBA,
                     GL_FLOAT, nullptr);
    }
    const auto upload = [&](int top, int columns, int height) {
        // An empty remainder would otherwise index behind the last row.
        if (columns > 0 && height > 0)
            glTexSubImage2D(GL_TEXTURE_2D, 0, 0, top, columns * kRowTexels, height, GL_RGBA, GL_FLOAT,
                            &rows[size_t(top) * kRowsAcross]);
    };
    upload(0, kRowsAcross, full);
    upload(full, rest, 1);
}

const ShaderProgram& Renderer::Private::Program(const ShaderKind& kind, bool clips) {
    // Compiles only at the first use; a kind drawn both with and without a clip gets two programs.
    // The key is the kind's address, so kinds must stay where they are.
    return programs.try_emplace({&kind, clips}, kind, clips).first->second;
}

Renderer::Renderer(bool isHurried) : m_private(std::make_unique<Private>()) {
    if (isHurried) {
        m_private->frame.patience = kPatience;
        m_private->frame.mostTexels = kMostTexels;
    }
    glGenVertexArrays(1, &m_private->array);
    glBindVertexArray(m_private->array);
    glGenBuffers(1, &m_private->corners);
    glGenBuffers(1, &m_private->indices);
    glBindBuffer(GL_ARRAY_BUFFER, m_private->corners);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_private->indices);
    using Corner = Frame::Corner;
    const auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Corner), at(offsetof(Corner, place)));
    glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Corner), at(offsetof(Corner, picture)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Corner), at(offsetof(Corner, color)));
    glVertexAttribIPointer(3, 2, GL_UNSIGNED_SHORT, sizeof(Corner), at(offsetof(Corner, page)));
    for (const unsigned place : {0, 1, 2, 3}) glEnableVertexAttribArray(place);

    glActiveTexture(GL_TEXTURE1);
    glGenTextures(1, &m_private->table);
    glBindTexture(GL_TEXTURE_2D, m_private->table);
    // The default filter for shrinking needs smaller levels, which this table lacks, and would
    // leave it incomplete.
    for (const unsigned filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, filter, GL_NEAREST);
    glActiveTexture(GL_TEXTURE0);
    glEnable(GL_BLEND);
    // Colours come multiplied by their alpha; GL_SRC_ALPHA would do so a second time and darken
    // soft edges.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

// The programs go with m_private after this body, so the context must still be current then.
Renderer::~Renderer() {
    glDeleteTextures(1, &m_private->table);
    glDeleteBuffers(1, &m_private->corners);
    glDeleteBuffers(1, &m_private->indices);
    glDeleteVertexArrays(1, &m_private->array);
}

bool Renderer::Draw(const std::function<void(Frame&)>& addMore) {
    Frame& frame = m_private->frame;
    // A clock that stands before the last tidying counts as well, or nothing would be tidied until
    // it had caught up.
    if (const double passed = World::RealTime() - m_private->tidied; passed >= kTidyEvery || passed < 0) {
        m_private->textures.Tidy(std::max(passed, 0.0));
        m_private->tidied = World::RealTime();
        frame.Invalidate();  // which also tells what is still drawn
    }
    bool isNew = frame.Build();
    // What was built before is then made again, ahead of all uploads.
    if (m_private->textures.Arrange(frame)) {
        frame.Invalidate();
        isNew = frame.Build();
    }
    if (addMore) addMore(frame);
    if (!isNew && !frame.HasMore()) return false;

    for (const TexturePtr& texture : frame.toUpload) m_private->textures.Upload(*texture);
    frame.toUpload.clear();
    m_private->GrowIndices(frame.corners.size() / 4);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(frame.corners.size() * sizeof(Frame::Corner)),
                 frame.corners.data(), GL_STREAM_DRAW);
    glActiveTexture(GL_TEXTURE1);
    m_private->UploadRows(frame.rows);
    glActiveTexture(GL_TEXTURE0);
    // The uploads above are done even for a picture that is held back here, so that work isn't
    // lost.
    if (Screen::ShowsOnlyWhole()) {
        if (Screen::AwaitsMore()) frame.Invalidate();
        if (!frame.IsWhole()) return false;
    }
    m_private->Paint();
    return true;
}

int Renderer::Megabytes() const { return m_private->textures.Megabytes(); }

void Renderer::Repeat() { m_private->Paint(); }

// Needs nothing but the frame and what Draw has uploaded, which lets Repeat run it again without
// building.
void Renderer::Private::Paint() {
    const Vec2 size{static_cast<float>(Screen::PixelWidth()), static_cast<float>(Screen::PixelHeight())};
    glViewport(0, 0, Screen::PixelWidth(), Screen::PixelHeight());
    // A call without a shader is a background and clears everything itself. If none comes first,
    // the old picture has to be wiped here.
    if (frame.calls.empty() || frame.calls.front().shader) {
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    for (const Frame::Call& call : frame.calls) {
        if (!call.shader) {
            const Color& color = call.background;
            glClearColor(color.r, color.g, color.b, color.a);
            glClear(GL_COLOR_BUFFER_BIT);
            continue;
        }
        // The default clip picks the program without clipping, which ignores the clip it is
        // handed.
        Program(*call.shader, !(call.clip == Frame::Clip())).Use(size, call.clip);
        call.large ? textures.Bind(*call.large) : textures.BindPages(call.array);
        // With an index buffer bound the last argument is an offset in bytes: quad 10 begins at 10
        // * 6 * 4 = 240.
        glDrawElements(GL_TRIANGLES, static_cast<int>(call.count * 6), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(size_t(call.first) * 6 * sizeof(uint32_t)));
    }
}

Renderer::Shot Renderer::ReadPicture() const {
    Shot shot{Screen::PixelWidth(), Screen::PixelHeight(), {}};
    const auto row = static_cast<ptrdiff_t>(shot.width);
    shot.pixels.resize(static_cast<size_t>(row) * shot.height);
    glReadPixels(0, 0, shot.width, shot.height, GL_RGBA, GL_UNSIGNED_BYTE, shot.pixels.data());
    // OpenGL gives the lowest line first, so lines change places from both ends until they meet;
    // in an odd height the middle one stays.
    for (auto top = shot.pixels.begin(), bottom = shot.pixels.end() - row; top < bottom;
         top += row, bottom -= row)
        std::swap_ranges(top, top + row, bottom);
    // A background may have an alpha below 1, which would make the shot see-through.
    for (Texture::Pixel& pixel : shot.pixels) pixel.a = 255;
    return shot;
}

bool Renderer::WritePng(const Shot& shot, const std::string& path) {
    // The surface borrows the shot's pixels, so the shot must outlive it.
    SDL_Surface* surface =
        SDL_CreateRGBSurfaceWithFormatFrom(const_cast<Texture::Pixel*>(shot.pixels.data()), shot.width,
                                           shot.height, 32, shot.width * 4, SDL_PIXELFORMAT_RGBA32);
    const bool good = surface && IMG_SavePNG(surface, path.c_str()) == 0;
    if (!good) Log::Error(path, "the picture can't be written: {}", SDL_GetError());
    SDL_FreeSurface(surface);
    return good;
}
