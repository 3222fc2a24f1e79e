/*
 * Shows a named picture of an atlas as quads: stretched, filled in part, sliced in nine or tiled.
 * Setters ignore equal values and otherwise call Changed; Draw computes everything anew from the
 * atlas, the local rectangle and the fields. While active, a sprite also stands in the list of its
 * atlas, and remembers its index there so that it can leave without a search.
 */
#include "engine/draw/Sprite.h"

#include <array>
#include <cmath>

static const TypeName<Sprite> kName("sprite");

void Sprite::Describe(Description<Sprite>& type) {
    type.Base<Widget>();
    type.Field("atlas", &Sprite::GetAtlas, &Sprite::SetAtlas);
    type.Field("picture", &Sprite::Picture, &Sprite::SetPicture);
    type.Field("kind", &Sprite::Kind, &Sprite::SetKind);
    type.Field("fill", &Sprite::Fill, &Sprite::SetFill);
    type.Field("fill-from", &Sprite::GetFillFrom, &Sprite::SetFillFrom);
}

// --- An atlas tells its sprites when it changes

void Sprite::JoinAtlas() {
    // Leaving first keeps the sprite from standing in two lists, or twice in one.
    LeaveAtlas();
    // An inactive sprite joins nothing; OnEnable comes back here.
    m_joined = Active() ? m_atlas.Get() : nullptr;
    if (!m_joined) return;
    m_place = static_cast<uint32_t>(m_joined->m_sprites.size());
    m_joined->m_sprites.push_back(this);
}

void Sprite::LeaveAtlas() {
    if (!m_joined) return;
    auto& sprites = m_joined->m_sprites;
    // The last sprite fills the gap, so the order of the list isn't kept. When place 1 of 5
    // leaves, the sprite from place 4 moves there and has to learn its new index. If the leaving
    // one is itself the last, it is copied onto itself and then popped.
    sprites[m_place] = sprites.back();
    sprites[m_place]->m_place = m_place;
    sprites.pop_back();
    m_joined = nullptr;
}

void Sprite::OnEnable() {
    Widget::OnEnable();
    JoinAtlas();
}

void Sprite::OnDisable() {
    Widget::OnDisable();
    LeaveAtlas();
}

// --- What it shows

void Sprite::SetAtlas(Ref<Atlas> atlas) {
    if (atlas == m_atlas) return;
    m_atlas = atlas;
    // m_joined still points to the former atlas, so the sprite gets out of that list although
    // m_atlas is already replaced.
    JoinAtlas();
    Changed();
}

void Sprite::SetPicture(std::string name) {
    if (name == m_picture) return;
    m_picture = std::move(name);
    Changed();
}

void Sprite::SetKind(SpriteKind kind) {
    if (kind == m_kind) return;
    m_kind = kind;
    Changed();
}

void Sprite::SetFill(float amount) {
    // Limited before the comparison, so that 1.5 on a full sprite changes nothing.
    amount = Clamp01(amount);
    if (amount == m_fill) return;
    m_fill = amount;
    Changed();
}

void Sprite::SetFillFrom(FillFrom side) {
    if (side == m_fillFrom) return;
    m_fillFrom = side;
    Changed();
}

// Looks the name up at each call and keeps no pointer, so a picture that arrives or changes later
// is found.
const AtlasPicture* Sprite::PictureData() const {
    const Atlas* atlas = m_atlas.Get();
    return atlas && !m_picture.empty() ? atlas->Find(m_picture) : nullptr;
}

Vec2 Sprite::NaturalSize() const {
    const AtlasPicture* picture = PictureData();
    if (!picture) return Widget::NaturalSize();
    return {static_cast<float>(picture->FullWidth()), static_cast<float>(picture->FullHeight())};
}

// --- Drawing

namespace {

// Where the stretches of a line begin and end: in the widget, and in the atlas.
template <size_t N>
struct Cuts {
    // Stretch i runs from cut i to cut i + 1 in both arrays, so 4 cuts make 3 stretches.
    std::array<float, N> place, picture;
};

// The ends of a sliced picture keep their size; both shrink when there isn't room for them.
Cuts<4> Slice(float from, float to, float pictureFrom, float pictureTo, float first, float last) {
    // Either line may run backwards, as the rows of the atlas do; the signs turn the ends inwards
    // in both cases.
    const float room = std::abs(to - from), way = to < from ? -1.0f : 1.0f,
                pictureWay = pictureTo < pictureFrom ? -1.0f : 1.0f;
    // Ends of 30 and 10 in a room of 20 shrink by 0.5 to 15 and 5, and the middle is empty. The
    // cuts in the picture stay where they are, so the ends are scaled down and not cropped.
    // Without ends the sum is 0, which is never more than the room, so nothing is divided by 0.
    const float shrink = first + last > room ? room / (first + last) : 1;
    return {{from, from + way * first * shrink, to - way * last * shrink, to},
            {pictureFrom, pictureFrom + pictureWay * first, pictureTo - pictureWay * last, pictureTo}};
}

}  // namespace

void Sprite::Draw(Quads& quads) const {
    const AtlasPicture* picture = PictureData();
    if (!picture || picture->width <= 0 || picture->height <= 0) return;
    // A picture was found, so m_atlas is there and needs no check of its own.
    const Atlas::Sheet& sheet = *m_atlas->GetSheet();
    const TexturePtr& texture = sheet.TextureOf(*picture);
    if (!texture) return;
    quads.Use(texture, m_atlas->GetMaterial());

    const uint32_t color = PackColor(GetColor());
    // Both rectangles are given in units; `source` counts downwards, so its top is the smaller number.
    const auto add = [&](const Rect& place, const Rect& source) {
        // Drops empty quads, so the cases below may pass a stretch or a part without any size.
        if (place.right > place.left && place.top > place.bottom)
            quads.Add(place, sheet.InTexture(*texture, source), color);
    };

    const Rect whole = LocalRect();
    const float x = picture->x, y = picture->y, width = picture->width, height = picture->height;
    const Rect source = picture->Place();
    // A stretched picture stretches the margins that were cut off; the ends of a sliced one keep them.
    const bool stretches = m_kind == SpriteKind::Simple || m_kind == SpriteKind::Filled;
    // With a full width of 100 in a widget of 200, the scale is 2 and a left margin of 10 takes 20
    // units; a sliced or tiled picture keeps it at 10.
    const float scaleX = stretches ? whole.Width() / picture->FullWidth() : 1;
    const float scaleY = stretches ? whole.Height() / picture->FullHeight() : 1;
    const Rect place{whole.left + picture->marginLeft * scaleX, whole.bottom + picture->marginBottom * scaleY,
                     whole.right - picture->marginRight * scaleX, whole.top - picture->marginTop * scaleY};
    // Margins that aren't scaled can use up a small widget.
    if (place.Width() <= 0 || place.Height() <= 0) return;

    // The part of the picture within a part of the place.
    const auto addPart = [&](const Rect& full, Rect part) {
        // A part wholly outside ends up with its sides crossed, which add drops.
        part = {std::max(part.left, full.left), std::max(part.bottom, full.bottom),
                std::min(part.right, full.right), std::min(part.top, full.top)};
        const float perX = width / full.Width(), perY = height / full.Height();
        // Heights are measured from the top, because the atlas counts downwards. For a picture at
        // y 40 with height 20, drawn from 0 to 10, perY is 2; the lower half, 0 to 5, takes the
        // rows from 40 + 5 * 2 = 50 to 40 + 10 * 2 = 60.
        add(part, {x + (part.left - full.left) * perX, y + (full.top - part.bottom) * perY,
                   x + (part.right - full.left) * perX, y + (full.top - part.top) * perY});
    };

    switch (m_kind) {
        case SpriteKind::Simple:
            add(place, source);
            break;
        case SpriteKind::Filled: {
            // The amount counts across the whole widget with its margins, not just the picture. In
            // a width of 100 with a left margin of 20, a fill of 0.1 from the left ends at 10 and
            // shows nothing yet.
            Rect part = whole;
            switch (m_fillFrom) {
                case FillFrom::Left:
                    part.right = whole.left + whole.Width() * m_fill;
                    break;
                case FillFrom::Right:
                    part.left = whole.right - whole.Width() * m_fill;
                    break;
                case FillFrom::Bottom:
                    part.top = whole.bottom + whole.Height() * m_fill;
                    break;
                case FillFrom::Top:
                    part.bottom = whole.top - whole.Height() * m_fill;
                    break;
            }
            addPart(place, part);
            break;
        }
        case SpriteKind::Sliced: {
            const auto column = Slice(place.left, place.right, source.left, source.right, picture->borderLeft,
                                      picture->borderRight);
            // The bottom of the source is its larger number, so here Slice walks up the widget and
            // backwards through the atlas.
            const auto row = Slice(place.bottom, place.top, source.bottom, source.top, picture->borderBottom,
                                   picture->borderTop);
            for (int j = 0; j < 3; ++j)
                for (int i = 0; i < 3; ++i)
                    add({column.place[i], row.place[j], column.place[i + 1], row.place[j + 1]},
                        {column.picture[i], row.picture[j], column.picture[i + 1], row.picture[j + 1]});
            break;
        }
        case SpriteKind::Tiled: {
            // So many tiles that nobody can tell them apart are one.
            constexpr float kMostTiles = 10000;
            // A place of 2000 × 2000 with tiles of 8 × 8 would need 250 * 250 = 62500 quads; it
            // gets one stretched picture instead.
            if (std::ceil(place.Width() / width) * std::ceil(place.Height() / height) > kMostTiles)
                return add(place, source);
            // Tiles start at the lower left, one unit to a pixel, and addPart crops the last ones:
            // a width of 100 with tiles of 40 shows two whole ones and half of a third.
            for (float bottom = place.bottom; bottom < place.top; bottom += height)
                for (float left = place.left; left < place.right; left += width)
                    addPart({left, bottom, left + width, bottom + height}, place);
            break;
        }
    }
}
