/*
 * Sorts drawn pictures into atlases and names them by patterns from an XML node. If a pattern asks
 * for a number, the constructor reads the table of numbers, and Add then refuses a picture that
 * the table doesn't know. One picture can go in several times, under more names or in grey.
 */
#include "sample/pack/PictureNames.h"

#include <fmt/format.h>

#include <sstream>

#include "client/base/types/TextParts.h"
#include "engine/resource/Files.h"
#include "sample/pack/Packer.h"
#include "sample/pack/Tables.h"

namespace fs = std::filesystem;

namespace {

// For what can't be used now.
Picture Grey(Picture picture) {
    for (auto& pixel : picture.image.pixels) {
        const int light = (pixel.r * 3 + pixel.g * 6 + pixel.b) / 10;
        // Squeezes the brightness into 48 to 239, so that black and white turn grey, too. Alpha
        // stays as it is.
        pixel.r = pixel.g = pixel.b = uint8_t(light * 3 / 4 + 48);
    }
    return picture;
}

}  // namespace

PictureNames::PictureNames(const pugi::xml_node& node, const fs::path& tables)
    : m_atlas(node.attribute("name").value()),
      m_names(node.attribute("as").as_string("{picture}")),
      m_greyNames(node.attribute("grey").value()) {
    if ((m_atlas + m_names + m_greyNames).find("{number}") == m_names.npos) return;
    // The tables call pictures by names, the client by numbers.
    m_table = tables / node.attribute("numbers").as_string("pictures.txt");
    m_numbers = ReadNumbers(*m_table);
}

std::string PictureNames::NumbersIn(const fs::path& file) const {
    const std::string text = Files::ReadText(file.string()).value_or("");
    // With data-each, names are put together only while drawing and can't be found in the text, so
    // the whole table counts.
    const bool makesNames = text.find("data-each") != text.npos;
    std::string numbers;
    for (const auto& [name, number] : m_numbers)
        if (makesNames || name == file.stem() || text.find(name) != text.npos) numbers += name + number;
    return numbers;
}

void PictureNames::Add(const Picture& picture, const fs::path& from,
                       std::map<std::string, std::vector<Picture>>& atlases) const {
    std::string number, frame;
    if (m_table) {
        auto found = m_numbers.find(picture.name);
        if (const auto dash = picture.name.rfind('-');
            found == m_numbers.end() && dash != picture.name.npos) {
            // The full name goes first; only then is the part after the last dash taken for a
            // frame. If the table has just Coin with 12, "Coin-03" gets number 12 and frame "-03",
            // and "{number}{frame}" becomes "12-03".
            found = m_numbers.find(picture.name.substr(0, dash));
            frame = picture.name.substr(dash);
        }
        if (found == m_numbers.end())
            throw Mistake(from.string(),
                          fmt::format("{} gives no number to {}", m_table->string(), picture.name));
        number = found->second;
    }
    const auto fill = [&](const std::string& text) {
        const std::string stem = picture.name.substr(0, picture.name.rfind('-'));
        const std::string named = ReplaceAll(ReplaceAll(text, "{picture}", picture.name), "{stem}", stem);
        return ReplaceAll(ReplaceAll(named, "{number}", number), "{frame}", frame);
    };
    auto& atlas = atlases[fill(m_atlas)];
    const auto add = [&](const std::string& names, const Picture& drawn) {
        std::istringstream words(names);
        // Each word of the pattern is one more name, and each gets its own copy of the picture.
        for (std::string word; words >> word;) {
            atlas.push_back(drawn);
            atlas.back().name = fill(word);
        }
    };
    add(m_names, picture);
    if (!m_greyNames.empty()) add(m_greyNames, Grey(picture));
}
