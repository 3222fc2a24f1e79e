/*
 * Draws SVG files into images with librsvg and cairo. For each picture of a file, Draw builds a
 * document of its own from the common definitions, borrowed parts and the picture's elements,
 * fills in the placeholders and hands it to DrawDocument together with a style sheet. References
 * and classes are checked first, because the renderer would leave out or blacken what it doesn't
 * find without an error. Dyed pictures are drawn twice, with a second style that shows the
 * regions.
 */
#include "sample/pack/Pictures.h"

#include <fmt/format.h>
#include <librsvg/rsvg.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <regex>
#include <set>
#include <sstream>

#include "client/base/types/TextParts.h"
#include "engine/resource/Files.h"
#include "sample/pack/Packer.h"

namespace {

// Frees what glib and cairo hand out.
template <auto Free>
struct Freeing {
    template <class T>
    void operator()(T* thing) const {
        Free(thing);
    }
};
using Handle = std::unique_ptr<RsvgHandle, Freeing<g_object_unref>>;
using Surface = std::unique_ptr<cairo_surface_t, Freeing<cairo_surface_destroy>>;
using Context = std::unique_ptr<cairo_t, Freeing<cairo_destroy>>;

std::string Print(pugi::xml_object_range<pugi::xml_named_node_iterator> nodes) {
    std::ostringstream text;
    for (const auto& node : nodes) node.print(text, "", pugi::format_raw);
    return text.str();
}

// A drawing that uses what isn't there is drawn without it, and nobody would know why.
void CheckUses(const XmlText& xml, std::string_view shared) {
    constexpr std::string_view kId = " id=\"";
    std::set<std::string_view> known;
    // The shared definitions are already printed text, so their ids are searched for as text;
    // those of the file itself come from its tree.
    for (size_t at = 0; (at = shared.find(kId, at)) != shared.npos;) {
        at += kId.size();
        known.insert(shared.substr(at, shared.find('"', at) - at));
    }
    for (const auto& owner : xml.Root().select_nodes("//*[@id]"))
        known.insert(owner.node().attribute("id").value());
    for (const auto& user : xml.Root().select_nodes("//*[@xlink:href]")) {
        const std::string_view name = user.node().attribute("xlink:href").value();
        // Only references within the document are checked. One with a "{" gets its name later,
        // when the placeholders are filled.
        if (name.starts_with('#') && name.find('{') == name.npos && !known.contains(name.substr(1)))
            throw Mistake(xml.Place(user.node()), fmt::format("there is no {}", name.substr(1)));
    }
}

bool HasRule(std::string_view style, const std::string& name) {
    const std::string selector = "." + name;
    for (size_t at = 0; (at = style.find(selector, at)) != style.npos;) {
        at += selector.size();
        // The name must end here: ".arm" is found in ".arm {" but not in ".armor" or ".arm-left".
        if (at == style.size() || !(std::isalnum(style[at]) || style[at] == '-')) return true;
    }
    return false;
}

// What has a class without a rule is black.
void CheckClasses(const std::string& svg, std::string_view style, const std::string& place) {
    constexpr std::string_view kClass = " class=\"";
    std::set<std::string> known;
    for (size_t at = 0; (at = svg.find(kClass, at)) != svg.npos;) {
        at += kClass.size();
        std::istringstream names(svg.substr(at, svg.find('"', at) - at));
        for (std::string name; names >> name;)
            if (known.insert(name).second && !HasRule(style, name) && !HasRule(svg, name))
                throw Mistake(place, fmt::format("there is no class {}", name));
    }
}

Image ToImage(cairo_surface_t* surface) {
    // Cairo may still hold back drawing; its pixels can be read only after a flush.
    cairo_surface_flush(surface);
    Image image(cairo_image_surface_get_width(surface), cairo_image_surface_get_height(surface));
    const unsigned char* data = cairo_image_surface_get_data(surface);
    const int stride = cairo_image_surface_get_stride(surface);
    for (int y = 0; y < image.height; ++y) {
        // A row may be longer than its pixels, so the stride in bytes decides where the next one
        // starts. Cairo keeps a pixel as one 32-bit number in the machine's own byte order, so
        // shifts find the channels everywhere.
        const auto* row = reinterpret_cast<const uint32_t*>(data + ptrdiff_t(y) * stride);
        for (int x = 0; x < image.width; ++x) {
            const uint32_t argb = row[x], alpha = argb >> 24;
            // There is no color to get back here, and the division below would be by zero.
            if (alpha == 0) continue;
            const auto channel = [&](int shift) {
                // Cairo stores colors multiplied by alpha, and this undoes it with rounding: 64 at
                // alpha 128 gives (64 * 255 + 64) / 128 = 128.
                return uint8_t(std::min(255u, ((argb >> shift & 255) * 255 + alpha / 2) / alpha));
            };
            image.At(x, y) = {channel(16), channel(8), channel(0), uint8_t(alpha)};
        }
    }
    return image;
}

// Draws a whole document at `scale` pixels for each of its units.
Image DrawDocument(const std::string& svg, const std::string& style, int width, int height, double scale,
                   const std::string& place) {
    CheckClasses(svg, style, place);
    GError* error = nullptr;
    // Throws with the library's text if it left one. The error is freed first, as the throw leaves
    // no later chance.
    const auto check = [&](bool fine) {
        if (fine) return;
        const std::string text = error ? error->message : "can't be drawn";
        g_clear_error(&error);
        throw Mistake(place, text);
    };
    const Handle handle(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error));
    check(handle != nullptr);
    check(rsvg_handle_set_stylesheet(handle.get(), reinterpret_cast<const guint8*>(style.data()),
                                     style.size(), &error));
    // Rounded up, so that nothing is cut off: 33 units at 1.5 are 49.5 and get 50 pixels. The
    // rectangle below keeps the 49.5, or the drawing would be stretched.
    const Surface surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, int(std::ceil(width * scale)),
                                                     int(std::ceil(height * scale))));
    const Context context(cairo_create(surface.get()));
    const RsvgRectangle whole{0, 0, width * scale, height * scale};
    check(rsvg_handle_render_document(handle.get(), context.get(), &whole, &error));
    return ToImage(surface.get());
}

}  // namespace

XmlText ReadXml(const std::filesystem::path& file) {
    const auto text = Files::ReadText(file.string());
    if (!text) throw Mistake(file.string(), "can't be read");
    XmlText xml(*text, file.string());
    if (!xml.Root()) throw Mistake(file.string(), "is no XML");
    return xml;
}

Pictures::Pictures(std::filesystem::path folder) : m_folder(std::move(folder)) {
    const auto style = Files::ReadText((m_folder / "Style.css").string());
    if (!style) throw Mistake((m_folder / "Style.css").string(), "can't be read");
    // The classes that say what something is, not how it looks.
    m_style = *style + "\n.land, .wall, .water, .ford, .dye-skin, .dye-hair, .dye-clothes, .dye-eyes {}";
    m_definitions = Print(ReadXml(m_folder / "Common.svg").Root().children("defs"));
}

Image Pictures::DrawText(const std::string& elements, int width, int height, int scale,
                         const std::string& place) const {
    const std::string svg = fmt::format(
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="{0}" height="{1}" viewBox="0 0 {0} {1}">{2}{3}</svg>)",
        width, height, m_definitions, elements);
    return DrawDocument(svg, m_style, width, height, scale, place);
}

std::vector<Picture> Pictures::Draw(const std::filesystem::path& file, int scale) const {
    return Draw(file, scale, m_style);
}

// Both drawings come from the same file, so they have the same pictures in the same order and
// size, and each region lies exactly on its picture.
std::vector<Picture> Pictures::DrawDyed(const std::filesystem::path& file, int scale) const {
    // Added behind the normal style, with !important to win over it: skin is red, hair green,
    // clothes blue, eyes white and all else black. Shapes of class "line" must stay unfilled, or
    // they would cover what they only outline.
    static constexpr const char* kRegions =
        "* { fill: #000 !important; stroke: #000 !important } .line { fill: none !important }"
        ".dye-skin { fill: #f00 !important } .dye-hair { fill: #0f0 !important }"
        ".dye-clothes { fill: #00f !important } .dye-eyes { fill: #fff !important }";
    auto pictures = Draw(file, scale, m_style);
    auto regions = Draw(file, scale, m_style + kRegions);
    for (size_t i = 0; i < pictures.size(); ++i) pictures[i].regions = std::move(regions[i].image);
    return pictures;
}

std::map<std::string, std::string> Pictures::Colors() const {
    // Finds only rules that begin with a fill of six small hex digits, right behind the class:
    // ".sand { fill: #e0c080" gives "sand" and "e0c080". Of several rules for one class the first
    // counts.
    static const std::regex kRule("\\.([a-z-]+)\\s*\\{\\s*fill:\\s*#([0-9a-f]{6})");
    std::map<std::string, std::string> colors;
    for (std::sregex_iterator rule(m_style.begin(), m_style.end(), kRule), end; rule != end; ++rule)
        colors.emplace((*rule)[1], (*rule)[2]);
    return colors;
}

Image Pictures::DrawWhole(const std::filesystem::path& file, double scale, const std::string& style) const {
    // Draws all pictures of the file and keeps the first. There is one at least, since a file
    // without named pictures is itself a picture.
    return std::move(Draw(file, scale, m_style + style).at(0).image);
}

std::vector<Picture> Pictures::Draw(const std::filesystem::path& file, double scale,
                                    const std::string& style) const {
    const XmlText xml = ReadXml(file);
    const pugi::xml_node root = xml.Root();
    std::string shared = m_definitions;  // what the pictures of a file have in common
    std::istringstream parts(root.attribute("data-parts").value());
    for (std::string part; parts >> part;) {
        const XmlText lent = ReadXml(m_folder / (part + ".svg"));
        // Whole pictures of a part are wrapped in defs, so that they can be used by their id but
        // don't appear by themselves.
        shared +=
            Print(lent.Root().children("defs")) + "<defs>" + Print(lent.Root().children("svg")) + "</defs>";
    }
    shared += Print(root.children("defs"));
    CheckUses(xml, shared);

    struct Source {
        pugi::xml_node node;
        std::string number, word;  // for {n} and {each}
    };
    std::vector<Source> sources;
    for (const auto& node : root.children("svg")) {
        if (!node.attribute("id")) continue;
        // Each word makes one picture: with data-each="red blue" the id "hat-{each}" gives hat-red
        // with number 01 and hat-blue with 02. The default "-" is one word and so makes a single
        // picture.
        std::istringstream words(node.attribute("data-each").as_string("-"));
        int number = 0;
        for (std::string word; words >> word;)
            sources.push_back({node, fmt::format("{:02}", ++number), std::move(word)});
    }
    const bool single = sources.empty();
    // Without pictures inside, the root is the picture. It takes its name from the file, and its
    // placeholders become empty.
    if (single) sources.push_back({root});

    std::vector<Picture> pictures;
    for (const auto& [node, number, word] : sources) {
        const std::string place = xml.Place(node);
        const auto fill = [&](const std::string& text) {
            return ReplaceAll(ReplaceAll(text, "{n}", number), "{each}", word);
        };
        Picture picture;
        picture.name = single ? file.stem().string() : fill(node.attribute("id").value());
        const int width = node.attribute("width").as_int(), height = node.attribute("height").as_int();
        if (width <= 0 || height <= 0)
            throw Mistake(place, fmt::format("{} needs a width and a height in whole units", picture.name));
        if (std::ranges::any_of(pictures, [&](const Picture& other) { return other.name == picture.name; })) {
            throw Mistake(place, fmt::format("there is another {} above", picture.name));
        }
        if (const std::string borders = node.attribute("data-borders").value(); !borders.empty()) {
            int* b = picture.borders;
            char rest = 0;
            // The %c catches anything behind the fourth number: "4,4,4,4px" reads five items and
            // is refused, just as "4,4,4" with three.
            if (std::sscanf(borders.c_str(), "%d,%d,%d,%d%c", b, b + 1, b + 2, b + 3, &rest) != 4) {
                throw Mistake(place, "data-borders are four numbers: left,top,right,bottom");
            }
        }

        std::ostringstream svg;
        svg << fmt::format(
                   R"(<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="{0}" height="{1}" viewBox="{2}">)",
                   width, height,
                   node.attribute("viewBox").as_string(fmt::format("0 0 {} {}", width, height).c_str()))
            << shared;
        for (const auto& child : node.children()) {
            // The defs of a root that is the picture are in `shared` already, and printing them
            // again would double their ids. Those inside a named picture are not, so they go in
            // here.
            if (!single || std::string_view(child.name()) != "defs") child.print(svg, "", pugi::format_raw);
        }
        svg << "</svg>";
        // Filled in the whole text, so shared definitions may use {n} and {each}, too, and differ
        // from picture to picture.
        picture.image = DrawDocument(fill(svg.str()), style, width, height, scale, place);
        pictures.push_back(std::move(picture));
    }
    return pictures;
}
