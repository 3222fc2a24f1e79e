#include "sample/pack/Maps.h"

#include <fmt/format.h>

#include <algorithm>

#include "client/base/net/PacketWriter.h"
#include "sample/pack/Tables.h"

namespace fs = std::filesystem;

namespace {

constexpr int kPiece = 1024, kCell = 20;  // units

// Where one may go is drawn, too: with one pixel to a cell, and as much red as an E_Block has.
constexpr const char* kWays =
    "#ground, #things { display: none } #ways * { shape-rendering: crispEdges }"
    ".land { fill: #000000 } .wall { fill: #010000 } .water { fill: #020000 } .ford { fill: #080000 }"
    ".sky { fill: #100000 } #ways .river { stroke: #020000; stroke-width: 200 }";
constexpr Image::Pixel kWall{1, 0, 0, 255};

}  // namespace

std::map<std::string, MapThing> ReadMapThings(const fs::path& content) {
    const auto numbers = ReadNumbers(content / "tables/elements.txt");
    std::map<std::string, MapThing> things;
    for (const auto& entry : fs::directory_iterator(content / "pictures/elements")) {
        const XmlText xml = ReadXml(entry.path());
        for (const auto& node : xml.Root().children("svg")) {
            const auto number = numbers.find(node.attribute("id").value());
            if (number == numbers.end()) continue;  // a further frame
            MapThing& thing = things[number->first];
            thing = {number->second, node.attribute("width").as_int(), node.attribute("height").as_int()};
            const std::string foot = node.attribute("data-foot").value();
            if (!foot.empty() && std::sscanf(foot.c_str(), "%d,%d", &thing.footWidth, &thing.footHeight) != 2)
                throw Mistake(xml.Place(node),
                              "data-foot is the width and the height of the ground it covers");
        }
    }
    return things;
}

std::vector<Picture> DrawGround(const Pictures& pictures, const fs::path& map, int scale) {
    const Image whole = pictures.DrawWhole(map, scale, "#things, #ways { display: none }");
    const int size = kPiece * scale;
    std::vector<Picture> pieces;
    for (int x = 0; x < whole.width; x += size) {
        for (int y = 0; y < whole.height; y += size) {
            Picture& piece = pieces.emplace_back();
            piece.name = fmt::format("{:02}{:02}", x / size + 1, y / size + 1);
            piece.image =
                whole.Cut({x, y, std::min(size, whole.width - x), std::min(size, whole.height - y)});
        }
    }
    return pieces;
}

Packer::Bytes MakeMapData(const Pictures& pictures, const fs::path& map,
                          const std::map<std::string, MapThing>& things) {
    const XmlText xml = ReadXml(map);
    const int width = xml.Root().attribute("width").as_int(),
              height = xml.Root().attribute("height").as_int();
    Image ways = pictures.DrawWhole(map, 1.0 / kCell, kWays);

    PacketWriter elements;
    int count = 0;
    for (const auto& node : xml.Root().find_child_by_attribute("id", "things").children("use")) {
        const std::string_view name = std::string_view(node.attribute("xlink:href").value()).substr(1);
        const auto thing = things.find(std::string(name));
        if (thing == things.end())
            throw Mistake(xml.Place(node), fmt::format("there is no {} in pictures/elements", name));
        const MapThing& it = thing->second;
        const int left = node.attribute("x").as_int(), top = node.attribute("y").as_int();
        elements.Write<uint32_t>(std::stoi(it.number))
            .Write<uint16_t>(uint16_t(Narrow<int16_t>(left)), uint16_t(Narrow<int16_t>(top)));
        ++count;
        // Cells whose middle lies under it are closed.
        const int from = left + (it.width - it.footWidth) / 2, ground = top + it.height;
        const auto cell = [](int at) { return (at + kCell / 2) / kCell; };
        for (int x = std::max(0, cell(from)); x < std::min(ways.width, cell(from + it.footWidth)); ++x)
            for (int y = std::max(0, cell(ground - it.footHeight)); y < std::min(ways.height, cell(ground));
                 ++y)
                ways.At(x, y) = kWall;
    }

    const int number = std::stoi(map.stem().string());
    PacketWriter file;
    file.Write<int32_t>(width, height);
    file.Write<uint8_t>(1).Write<uint16_t>(number, 0, 0);  // whose ground it shows
    file.Write<uint16_t>(ways.width, ways.height);
    for (int x = 0; x < ways.width; ++x)
        for (int y = 0; y < ways.height; ++y) file.Write<uint8_t>((ways.At(x, y).a ? ways.At(x, y) : kWall).r);
    file.Write<uint16_t>(0);  // waves
    file.Write<uint16_t>(count).WriteBytes(elements);
    file.Write<uint8_t>(0, 0, 0);                             // further descriptions
    file.WriteBytes(PacketText{std::string(10, '\0')});       // its name
    file.Write<int32_t>(0, 0).Write<uint8_t>(255, 255, 255);  // its place on a larger map, its light
    const std::string& bytes = static_cast<const PacketText&>(file).bytes;
    return {bytes.begin(), bytes.end()};
}
