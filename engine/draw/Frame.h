#pragma once
// All quads of a picture, in pixels from its bottom left corner, and the calls that draw them. It needs no
// graphics context, so that it can be timed and tested alone.
#include <chrono>
#include <unordered_set>
#include <vector>

#include "engine/draw/Quads.h"

class Camera;
class Panel;
struct ShaderKind;

struct DrawnQuads {
    struct Corner {
        Vec2 place;
        Vec2 picture;  // 0..1 across a page
        uint32_t color;
        uint16_t page, row;  // of the call's array, and of `rows` when the shader takes values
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
        int array = 0;                   // of pages
        Clip clip;
        uint32_t first = 0, count = 0;  // in quads
        Color background;
        bool operator==(const Call&) const = default;
    };

    std::vector<Corner> corners;
    std::vector<Row> rows;
    std::vector<Call> calls;
    // Nothing has changed but places, and those by less than a pixel.
    bool LooksLike(const DrawnQuads& other) const;
};

struct Frame : DrawnQuads {
    std::vector<TexturePtr> toUpload;
    // How long it waits for pictures that are still being decoded, and how many texels it uploads. The rest
    // comes with later frames.
    std::chrono::milliseconds patience = std::chrono::hours(1);
    size_t mostTexels = SIZE_MAX;

    // From all panels as all cameras show them. False when that would look the same again: what moves slowly
    // waits until it has moved by a pixel, or has come to rest.
    bool Build();
    std::unordered_set<const Texture*> Shown() const;
    void Invalidate() { m_isWhole = false; }  // the next Build makes all anew
    // These quads are drawn over all that, until the next Build.
    void AddMore(const Quads& quads, const Transform& toPixels, const Clip& clip);
    bool HasMore() const { return m_hasMore; }
    bool IsWhole() const { return m_isWhole; }

private:
    // A panel as a camera shows it, or the colour in which a camera clears.
    struct Part {
        Panel* panel = nullptr;
        uint32_t version = 0;
        Transform toPixels;
        float alpha = 0;
        Clip clip;
        Color background;
        bool awaitsMore = false;
        bool operator==(const Part&) const = default;
    };
    bool Enlist(const TexturePtr& texture, bool standsOut);  // for uploading; false when it has to wait
    bool Bring(const TexturePtr& texture, bool standsOut);   // false when it can't be drawn yet
    void ListPanel(Panel& panel, const Camera& camera);
    void Add(const Quads& quads, const Transform& toPixels, float alpha, const Clip& clip,
             bool isThere = false);
    void AddWhole(const Part& part);  // or not at all

    std::vector<Part> m_parts, m_partsBefore;
    DrawnQuads m_last;
    bool m_lags = false;   // something has moved by less than a pixel since
    uint64_t m_paint = 0;  // the changes of textures and materials that it knows
    bool m_hasMore = false;
    bool m_isWhole = true;  // nothing is still to come
    size_t m_texels = 0;    // to upload
    std::chrono::steady_clock::time_point m_begun;
};
