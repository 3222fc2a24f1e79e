/*
 * Turns the panels that the cameras see into corners, draw calls and a list of textures to upload,
 * and tells whether there is something new to draw. Build lists the visible parts, compares them
 * with the former list, and makes the quads anew only if something changed or is still owed.
 * Panels that come whole go through AddWhole, which holds on to their last look until the textures
 * are there; the others go straight to Add, which leaves out runs whose texture isn't ready.
 */
#include "engine/draw/Frame.h"

#include <thread>

#include "engine/draw/Camera.h"
#include "engine/draw/Panel.h"
#include "engine/draw/PictureBudget.h"
#include "engine/draw/Screen.h"
#include "engine/draw/ShaderKind.h"
#include "engine/draw/TextureSpot.h"

namespace {

uint32_t Fade(uint32_t color, uint32_t alpha) {  // 0..256
    // The colour bits stay and the top byte is scaled: 256 leaves it as it is, and 128 turns 255
    // into 127.
    return (color & 0xFFFFFF) | ((color >> 24) * alpha >> 8) << 24;
}

bool IsFilled(const Texture& texture) { return texture.HasSpot() && texture.Spot()->IsFilled(); }

// The innermost edge on each side wins, with its own softness.
void Narrow(Frame::Clip& clip, const Rect& rect, Vec2 fade) {
    const auto raise = [](float& edge, float& edgeFade, float to, float toFade) {
        if (to > edge) edge = to, edgeFade = toFade;
    };
    const auto lower = [](float& edge, float& edgeFade, float to, float toFade) {
        if (to < edge) edge = to, edgeFade = toFade;
    };
    raise(clip.rect.left, clip.fade.left, rect.left, fade.x);
    raise(clip.rect.bottom, clip.fade.bottom, rect.bottom, fade.y);
    lower(clip.rect.right, clip.fade.right, rect.right, fade.x);
    lower(clip.rect.top, clip.fade.top, rect.top, fade.y);
}

Frame::Clip ClipOf(const Panel& panel, const Transform& worldToPixels) {
    Frame::Clip clip;
    // Goes from the panel outwards. Narrow takes over an edge only if it is strictly tighter, so
    // where two edges coincide the inner panel's softness stays.
    for (const Panel* at = &panel; at; at = at->Outer().Get()) {
        if (!at->Clips()) continue;
        const Transform toPixels = at->Object().ToWorld().Then(worldToPixels);
        const Vec2 softness = at->ClipSoftness();
        // Softness is a length, so just the width and height of its box are used, not where the
        // box lies.
        const Rect fade = Around(toPixels, {0, 0, softness.x, softness.y});
        Narrow(clip, Around(toPixels, at->ClipRect()), {fade.Width(), fade.Height()});
    }
    return clip;
}

}  // namespace

bool Frame::Clip::Shows(const Rect& place) const {
    // True if the clip would change nothing, soft edges included: with the left edge at 100 and a
    // fade of 10, the place has to begin at 110 or later.
    return place.left >= rect.left + fade.left && place.bottom >= rect.bottom + fade.bottom &&
           place.right <= rect.right - fade.right && place.top <= rect.top - fade.top;
}

bool DrawnQuads::LooksLike(const DrawnQuads& other) const {
    return calls == other.calls && rows == other.rows &&
           std::ranges::equal(corners, other.corners, [](const Corner& a, const Corner& b) {
               // Less than a pixel of movement passes as the same, so 100.4 matches 101.2;
               // colours, pictures and calls have to agree exactly.
               return std::abs(a.place.x - b.place.x) < 1 && std::abs(a.place.y - b.place.y) < 1 &&
                      a.color == b.color && a.picture == b.picture && a.page == b.page && a.row == b.row;
           });
}

void Frame::Add(const Quads& quads, const Transform& toPixels, float alpha, const Clip& clip, bool isThere) {
    static const Material plain;
    static const TexturePtr white = Texture::Create(1, 1, {255, 255, 255, 255});
    const auto fade = static_cast<uint32_t>(Clamp01(alpha) * 256 + 0.5f);

    for (const Quads::Run& run : quads.runs) {
        if (run.count == 0) continue;
        const TexturePtr& texture = run.texture ? run.texture : white;
        const Material& material = run.material ? *run.material : plain;
        texture->MarkDrawn();  // also when only the last look of a figure has it
        // AddWhole has already seen to the textures that the runs name, but not to the white one
        // that stands in for none, so that one is still brought.
        if (!(isThere && run.texture) && !Bring(texture, /*standsOut=*/true)) continue;

        const TextureSpot& spot = *texture->Spot();
        const auto width = static_cast<float>(texture->Width()),
                   height = static_cast<float>(texture->Height());
        const float side = TextureSpot::kPageSide;
        Row row{material.KindValues(), 0, 0, 1, 1};
        // Maps 0..1 across the texture to its part of the page. If the side were 1024, a texture
        // 128 wide at 256 would put 0.5 at 0.25 + 0.5 * 0.125 = 0.3125.
        if (spot.OnPage()) row = {row.values, spot.X() / side, spot.Y() / side, width / side, height / side};
        const auto page = static_cast<uint16_t>(spot.Page());
        uint16_t rowNumber = 0;
        if (!material.Kind().values.empty()) {
            // Neighbouring runs with equal rows share one. Corners name their row by number, so
            // that a change of values alone doesn't split a call.
            if (rows.empty() || !(rows.back() == row)) rows.push_back(row);
            rowNumber = static_cast<uint16_t>(rows.size() - 1);
        }

        // Made before the corners are added, since their count gives the first quad. A texture on
        // a page is left null here, so that runs with different textures of one array can share a
        // call; one that is off the pages names itself.
        const Call call{&material.Kind(),
                        spot.OnPage() ? nullptr : texture.get(),
                        spot.Array(),
                        clip,
                        static_cast<uint32_t>(corners.size() / 4),
                        run.count,
                        {}};
        const Vertex* vertex = &quads.vertices[size_t(run.first) * 4];
        for (const Vertex* end = vertex + size_t(run.count) * 4; vertex != end; ++vertex)
            corners.push_back(
                {toPixels.Point(vertex->place),
                 {row.left + vertex->picture.x * row.width, row.top + vertex->picture.y * row.height},
                 Fade(vertex->color, fade),
                 page,
                 rowNumber});

        // Only the last call may grow: its quads lie directly before the new ones, and joining an
        // earlier call would change what covers what.
        Call* last = calls.empty() ? nullptr : &calls.back();
        if (last && last->shader == call.shader && last->large == call.large && last->array == call.array &&
            last->clip == clip)
            last->count += run.count;
        else
            calls.push_back(call);
    }
}

bool Frame::Enlist(const TexturePtr& texture, bool standsOut) {
    if (std::find(toUpload.begin(), toUpload.end(), texture) != toUpload.end()) return true;
    while (!texture->HasPixels()) {
        if (!PictureBudget::Covers(*texture, standsOut)) return false;
        // Measured from when this frame began, so that the textures share one patience instead of
        // having one each.
        if (std::chrono::steady_clock::now() - m_begun > patience) return false;
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    const size_t texels = size_t(texture->Width()) * size_t(texture->Height());
    // The first texture goes through whatever its size; one larger than the limit could otherwise
    // never be uploaded.
    if (!toUpload.empty() && m_texels + texels > mostTexels) return false;
    m_texels += texels;
    toUpload.push_back(texture);
    texture->Spot();  // for which room is made before it is uploaded
    return true;
}

bool Frame::Bring(const TexturePtr& texture, bool standsOut) {
    texture->MarkDrawn();
    if (texture->IsUploaded() || Enlist(texture, standsOut)) return true;
    // Makes the next Build go on even if nothing moved, so that the texture is asked for again.
    m_isWhole = false;
    return IsFilled(*texture);  // a sheet of letters to which some were added still has the others
}

void Frame::AddWhole(const Part& part) {
    Panel& panel = *part.panel;
    bool isThere = !part.awaitsMore;
    for (const Quads::Run& run : panel.Built().runs)  // to the end, so that all are decoded at once
        if (run.texture && run.count && !Bring(run.texture, panel.StandsOut())) isThere = false;
    if (isThere) panel.SetShown();
    // All or nothing: if one of two textures is missing, the panel keeps its last look instead of
    // showing half of the new one.
    const Quads& look = isThere ? panel.Built() : panel.LastLook();
    const auto canBeDrawn = [](const Quads::Run& run) { return !run.texture || IsFilled(*run.texture); };
    // Nothing is fetched for how it looked.
    if (isThere || std::ranges::all_of(look.runs, canBeDrawn))
        Add(look, part.toPixels, part.alpha, part.clip, true);
}

void Frame::AddMore(const Quads& quads, const Transform& toPixels, const Clip& clip) {
    // These quads belong to no part, so the comparison in Build can't see them change; the flag
    // has the next Build start afresh.
    m_hasMore = true;
    Add(quads, toPixels, 1, clip);
}

std::unordered_set<const Texture*> Frame::Shown() const {
    std::unordered_set<const Texture*> shown;
    for (const Part& part : m_parts)
        if (part.panel)
            for (const Quads* quads : {&part.panel->Built(), &part.panel->LastLook()})
                for (const Quads::Run& run : quads->runs)
                    if (run.texture) shown.insert(run.texture.get());
    return shown;
}

void Frame::ListPanel(Panel& panel, const Camera& camera) {
    const float alpha = panel.FullAlpha();
    // Written this way round so that an alpha that is not a number is left out as well.
    if (panel.Built().vertices.empty() || !(alpha > 0)) return;
    const float scale = static_cast<float>(Screen::PixelHeight()) / 2;
    const Rect view = camera.View();
    // Pixels count upwards from the bottom left here, unlike in Camera::WorldToPixels. In a window
    // 720 high the scale is 360, so the view's bottom lands on 0 and its top on 720.
    const Transform worldToPixels{scale, 0, 0, scale, -view.left * scale, -view.bottom * scale};
    const Transform toPixels = panel.Object().ToWorld().Then(worldToPixels);
    const Rect place = Around(toPixels, panel.Bounds());
    Clip clip = ClipOf(panel, worldToPixels);
    const Rect shown{std::max(clip.rect.left, 0.0f), std::max(clip.rect.bottom, 0.0f),
                     std::min(clip.rect.right, static_cast<float>(Screen::PixelWidth())),
                     std::min(clip.rect.top, static_cast<float>(Screen::PixelHeight()))};
    if (!place.Overlaps(shown)) return;
    // A clip that cuts nothing is dropped, because Add joins only calls with equal clips.
    if (clip.Shows(place)) clip = {};
    m_parts.push_back({&panel, panel.Version(), toPixels, alpha, clip, {}, panel.AwaitsMore()});
}

bool Frame::Build() {
    Panel::RenewOne();
    const auto& panels = Panel::InOrder();
    // Built before the cameras are gone through, since ListPanel reads the finished quads, once
    // for each camera.
    for (Panel* panel : panels)
        if (panel->FullAlpha() > 0) panel->Build();
    m_partsBefore.swap(m_parts);
    m_parts.clear();
    for (const Camera* camera : Camera::InOrder()) {
        // A part without a panel stands for clearing the picture; the loop below tells it by that.
        if (camera->Clears()) m_parts.push_back({.background = camera->Background()});
        for (Panel* panel : panels) ListPanel(*panel, *camera);
    }
    const auto paint = [] { return Texture::Changes() + Material::Changes(); };
    const bool moves = m_parts != m_partsBefore;
    // True if nothing but movement can have changed: the same paint, no added quads and no texture
    // still owed.
    const bool onlyMoves = paint() == m_paint && !m_hasMore && m_isWhole;
    if (!moves && onlyMoves && !m_lags) return false;

    // What was drawn last is kept for the comparison at the end.
    std::swap(m_last, static_cast<DrawnQuads&>(*this));
    corners.clear();
    rows.clear();
    calls.clear();
    toUpload.clear();
    m_hasMore = false;
    m_isWhole = true;
    m_texels = 0;
    m_begun = std::chrono::steady_clock::now();
    for (const Part& part : m_parts) {
        if (!part.panel)
            calls.push_back({.background = part.background});
        else if (part.panel->ComesWhole())
            AddWhole(part);
        else
            Add(part.panel->Built(), part.toPixels, part.alpha, part.clip);
    }
    // Counted after the quads are made, so that changes made along the way don't pass for new ones
    // next time.
    m_paint = paint();
    // Movement of less than a pixel is put off. A panel that drifts 0.4 pixels a frame is skipped
    // at 0.4 and 0.8 and drawn at 1.2. If it stops at 0.8, the next Build still goes on because of
    // this flag, finds no movement, and draws it there.
    m_lags = moves && onlyMoves && m_isWhole && toUpload.empty() && LooksLike(m_last);
    // Puts back the quads that are really on the picture, so that small steps add up against them
    // and not against each other.
    if (m_lags) std::swap(m_last, static_cast<DrawnQuads&>(*this));
    return !m_lags;
}
