/*
 * Builds an Atlas from an XML list of pictures. Read gets the main texture from the callback,
 * fills one Sheet with the pictures of the root and then of each spare texture, builds the index
 * over all of them and hangs the sheet on a new template object. ReadPicture throws on a wrong
 * entry, and the Log::Guard around it confines that to the one picture.
 */
#include "engine/resource/AtlasReader.h"

#include <array>

#include "engine/core/Log.h"
#include "engine/resource/XmlText.h"

namespace {

constexpr int kLargest = 8192;  // texels a side
constexpr size_t kMostPictures = 20000;

// "2,40,12,8"; all zero when left out.
template <size_t N>
std::array<int, N> ReadList(std::string_view text) {
    std::array<int, N> numbers{};
    if (text.empty()) return numbers;
    for (size_t i = 0; i < N; ++i) {
        const auto comma = text.find(',');
        // Every number but the last must have a comma behind it, and the last must have none. For
        // N = 2, "40" fails at the first number and "1,2,3" at the second.
        if ((comma == text.npos) != (i + 1 == N))
            detail::BadValue(text, fmt::format("a list of {} numbers", N));
        numbers[i] = static_cast<int>(detail::ReadInteger(text.substr(0, comma), 0, kLargest));
        text.remove_prefix(comma == text.npos ? text.size() : comma + 1);
    }
    return numbers;
}

AtlasPicture ReadPicture(const pugi::xml_node& node, const Texture& texture, int scale) {
    AtlasPicture picture;
    picture.name = node.attribute("name").value();
    const auto [x, y] = ReadList<2>(node.attribute("at").value());
    const auto [width, height] = ReadList<2>(node.attribute("size").value());
    const auto margins = ReadList<4>(node.attribute("margins").value());
    const auto borders = ReadList<4>(node.attribute("borders").value());
    // Places and sizes are written in units of `scale` texels: with scale 2, x = 100 and width =
    // 50 need a texture 300 wide. ReadInteger is given kLargest as its bound, so the products stay
    // far within an int.
    if ((x + width) * scale > texture.Width() || (y + height) * scale > texture.Height())
        throw std::invalid_argument("lies outside the texture");
    picture.x = x, picture.y = y, picture.width = width, picture.height = height;
    picture.marginLeft = margins[0], picture.marginTop = margins[1];
    picture.marginRight = margins[2], picture.marginBottom = margins[3];
    picture.borderLeft = borders[0], picture.borderTop = borders[1];
    picture.borderRight = borders[2], picture.borderBottom = borders[3];
    return picture;
}

}  // namespace

Ref<Atlas> AtlasReader::Read(const XmlText& xml, const std::string& name,
                             const std::function<TexturePtr(std::string_view, Texture::Shows)>& picture) {
    using enum Texture::Shows;
    const auto root = xml.Root();
    const auto sheet = std::make_shared<Atlas::Sheet>();
    // Only figures have pictures to spare.
    sheet->texture = picture(root.attribute("picture").value(), root.child("spare") ? Figure : Anything);
    if (!sheet->texture) return nullptr;
    // Comes before the pictures, whose bounds are checked with it. A wrong scale leaves the
    // sheet's own default.
    Log::Guard(xml.Place(root), [&] {
        if (const auto scale = root.attribute("scale"))
            sheet->scale = static_cast<int>(detail::ReadInteger(scale.value(), 1, 16));
    });
    const auto readPictures = [&](const pugi::xml_node& list, const TexturePtr& texture) {
        for (const auto& node : list.children("picture")) {
            // Counts the whole sheet, main pictures and spare ones together.
            if (sheet->pictures.size() == kMostPictures)
                return Log::Error(xml.Place(node), "the atlas has too many pictures");
            Log::Guard(xml.Place(node), [&] {
                sheet->pictures.push_back(ReadPicture(node, *texture, sheet->scale));
                // Only pictures from another texture carry their own; for the rest the sheet's
                // applies.
                if (texture != sheet->texture) sheet->pictures.back().spare = texture;
            });
        }
    };
    readPictures(root, sheet->texture);
    for (const auto& spare : root.children("spare"))
        if (const auto texture = picture(spare.attribute("picture").value(), RarePoses))
            readPictures(spare, texture);
    sheet->BuildIndex();

    const auto atlas = SceneObject::CreateTemplate(name)->Add<Atlas>();
    atlas->SetSheet(sheet);
    if (const auto shader = root.attribute("shader"))
        atlas->SetMaterial(std::make_shared<Material>(shader.value()));
    return atlas;
}
