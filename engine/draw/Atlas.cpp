/*
 * Finds the pictures of a sheet by name, lists animation frames in playing order and tells sprites
 * when their atlas changes. A Sheet is filled first, then BuildIndex makes its hash table and
 * playing order, and from then on atlases share it as constant. Each atlas has a material pointer
 * of its own, and setting the sheet or the material passes through TellSprites.
 */
#include "engine/draw/Atlas.h"

#include <algorithm>
#include <charconv>
#include <numeric>

#include "engine/draw/Sprite.h"

namespace {

// Text order, but with numbers by value: "Fire2" before "Fire10".
bool PlaysBefore(std::string_view a, std::string_view b) {
    const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    const auto takeNumber = [&](std::string_view& text) {
        // Leading zeros are dropped, so that the count of digits left tells which number is
        // greater, however long: "2" has one digit and "10" has two, so "Fire2" comes first.
        text.remove_prefix(std::min(text.find_first_not_of('0'), text.size()));
        const auto digits =
            text.substr(0, std::find_if_not(text.begin(), text.end(), isDigit) - text.begin());
        text.remove_prefix(digits.size());
        return digits;
    };
    std::string_view x = a, y = b;
    while (!x.empty() && !y.empty()) {
        if (isDigit(x[0]) && isDigit(y[0])) {
            const auto p = takeNumber(x), q = takeNumber(y);
            if (p.size() != q.size()) return p.size() < q.size();
            if (p != q) return p < q;
        } else {
            // Compared as unsigned, so that bytes above 127 come after plain letters whether or
            // not char is signed.
            if (x[0] != y[0]) return static_cast<uint8_t>(x[0]) < static_cast<uint8_t>(y[0]);
            x.remove_prefix(1);
            y.remove_prefix(1);
        }
    }
    // If both end together, as "Fire01" and "Fire1" do, plain text order decides, so that
    // different names never count as equal.
    return x.empty() == y.empty() ? a < b : x.empty();
}

}  // namespace

// What only code sets; described so that copies take it over.
static void ReadValueOf(std::string_view text, const ValueSource&,
                        const std::function<void(std::shared_ptr<const Atlas::Sheet>)>&) {
    detail::BadValue(text, "for templates");
}
static std::string WriteValueOf(const std::shared_ptr<const Atlas::Sheet>& sheet) {
    return sheet ? std::to_string(sheet->pictures.size()) + " pictures" : "";
}

void Atlas::Describe(Description<Atlas>& type) {
    type.Field("sheet", &Atlas::GetSheet, &Atlas::SetSheet);
    type.Field("shader", &Atlas::GetMaterial, &Atlas::SetMaterial);
}

Atlas::~Atlas() {
    // Sprites hold a bare pointer to the atlas; it is cleared before Changed is called, so that
    // they don't reach for an atlas that is going.
    for (Sprite* sprite : m_sprites) {
        sprite->m_joined = nullptr;
        sprite->Changed();
    }
}

void Atlas::Sheet::BuildIndex() {
    // A power of two, so that a mask can replace the remainder, and at least twice the pictures,
    // so that a free bucket ends each search. Five pictures need 10 and get 16 buckets.
    size_t size = 8;
    while (size < pictures.size() * 2) size *= 2;
    m_buckets.assign(size, 0);
    for (uint32_t i = 0; i < pictures.size(); ++i) {
        size_t at = std::hash<std::string_view>()(pictures[i].name) & (size - 1);
        while (m_buckets[at] && pictures[m_buckets[at] - 1].name != pictures[i].name)
            at = (at + 1) & (size - 1);
        if (!m_buckets[at]) m_buckets[at] = i + 1;  // the first of equal names wins
    }
    m_playing.resize(pictures.size());
    std::iota(m_playing.begin(), m_playing.end(), 0);
    std::stable_sort(m_playing.begin(), m_playing.end(),
                     [&](uint32_t a, uint32_t b) { return PlaysBefore(pictures[a].name, pictures[b].name); });
}

Rect Atlas::Sheet::InTexture(const Texture& of, const Rect& units) const {
    // With a scale of 2 and a texture 1024 wide, unit 256 is texel 512 and becomes 0.5.
    const float x = static_cast<float>(scale) / static_cast<float>(of.Width());
    const float y = static_cast<float>(scale) / static_cast<float>(of.Height());
    return {units.left * x, units.bottom * y, units.right * x, units.top * y};
}

const AtlasPicture* Atlas::Sheet::Find(std::string_view name) const {
    if (m_buckets.empty()) return nullptr;
    const size_t mask = m_buckets.size() - 1;
    // Goes the same way as BuildIndex did, up to the first free bucket. Names changed after that
    // call would not be found in their place.
    for (size_t at = std::hash<std::string_view>()(name) & mask; m_buckets[at]; at = (at + 1) & mask)
        if (const AtlasPicture& picture = pictures[m_buckets[at] - 1]; picture.name == name) return &picture;
    return nullptr;
}

const AtlasPicture* Atlas::Find(std::string_view picture) const {
    return m_sheet ? m_sheet->Find(picture) : nullptr;
}

const std::vector<AtlasPicture>& Atlas::Pictures() const {
    static const std::vector<AtlasPicture> none;
    return m_sheet ? m_sheet->pictures : none;
}

std::vector<std::string> Atlas::Frames(std::string_view prefix) const {
    std::vector<std::string> names;
    if (!m_sheet) return names;
    for (const uint32_t i : m_sheet->m_playing)
        if (const auto& name = m_sheet->pictures[i].name; name.starts_with(prefix)) names.push_back(name);
    return names;
}

void Atlas::TellSprites() {
    for (Sprite* sprite : m_sprites) sprite->Changed();
}

void Atlas::SetSheet(std::shared_ptr<const Sheet> sheet) {
    m_sheet = std::move(sheet);
    TellSprites();
}

void Atlas::SetMaterial(MaterialPtr material) {
    m_material = std::move(material);
    TellSprites();
}

Ref<Atlas> Atlas::CopyWithOwnMaterial() const {
    const auto copy = SceneObject::Create(Name())->Add<Atlas>();
    copy->m_sheet = m_sheet;
    // Copied, so that colours set here leave the first atlas alone; the sheet stays shared. The
    // members are set directly, as no sprite shows the new atlas yet.
    copy->m_material = m_material ? m_material->Copy() : std::make_shared<Material>();
    copy->m_ownsObject = true;
    return copy;
}

void Atlas::OnDestroy() {
    if (m_ownsObject) Destroy(&Object());
}
