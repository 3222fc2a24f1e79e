/*
 * Builds the files of a map from its SVG: the data with its blocked cells, things and tiles, and
 * the atlases of its ground, its small map and its preload picture. ReadMapThings has to run
 * first, as its sizes, footprints and pictures decide which cells the things close. The same SVG
 * is drawn several times with different styles, which show either the ground or the ways. In the
 * picture of the ways a pixel is a cell and its red is the value written to the file.
 */
#include "sample/pack/Maps.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <sstream>

#include "client/base/net/PacketWriter.h"
#include "sample/pack/Atlases.h"
#include "sample/pack/Sources.h"
#include "sample/pack/Tables.h"

namespace fs = std::filesystem;

namespace {

// Sides of a piece of the ground and of a cell.
constexpr int kPiece = 1024, kCell = 20;  // units

// Where one may go is drawn, too: with one pixel to a cell, and as much red as an E_Block has.
constexpr const char* kWays =
    "#ground, #things { display: none } #ways * { shape-rendering: crispEdges }"
    ".land { fill: #000000 } .wall { fill: #010000 } .water { fill: #020000 } .ford { fill: #080000 }"
    ".sky { fill: #100000 } #ways .river { stroke: #020000; stroke-width: 200 }";
constexpr Image::Pixel kWall{1, 0, 0, 255};
constexpr const char* kGroundAlone = "#things, #ways { display: none }";

constexpr int kFineScale = 2;              // pixels to a unit
constexpr double kCoarseScale = 1.0 / 16;  // of what stands in for the ground, or lies hidden under tiles
constexpr double kSmallMapArea = 160 * 80, kSmallMapWidth = 160;  // units
constexpr int kPreloadWidth = 800, kPreloadHeight = 600;

// Every cell of a maze gets a floor, and a block unless one can walk in its middle.
void WriteMaze(PacketWriter& file, int columns, int rows, const Image& ways) {
    constexpr uint16_t kFloor = 100, kBlocks = 20000;
    for (int column = 1; column <= columns; ++column)
        for (int row = 1; row <= rows; ++row) {
            // The middle of a diamond: a column further is 180 right and 90 down, a row further
            // 180 left and 90 down. With 7 rows, column 1 and row 1 give (1268, 93), and row 7
            // gives (188, 633).
            const int x = 181 * rows + 180 * (column - row) + 1, y = 90 * (column + row) - 87;
            // What lies outside the picture is blocked. Ground that isn't plain land, such as a
            // ford, is blocked too.
            const bool open = x / kCell < ways.width && y / kCell < ways.height &&
                              ways.At(x / kCell, y / kCell) == Image::Pixel{0, 0, 0, 255};
            // The second picture comes where the remainder is 3: column 1, row 1 has remainder 0
            // and gets 1, row 2 has 3 and gets 2.
            const int picture = 1 + (column * 5 + row * 3) % 4 / 3;
            file.Write<uint16_t>(kFloor, open ? 0 : kBlocks)
                .Write<uint8_t>(picture, 1, picture)
                .Write<int32_t>(y);
        }
}

// data-tiles="maze 7 7", or "world 4 3"
struct Tiles {
    std::string kind;
    int columns = 0, rows = 0;
};

// A map without the attribute gives an empty kind and 0 columns, by which the callers know that it
// has no tiles.
Tiles ReadTiles(const XmlText& xml) {
    Tiles tiles;
    std::istringstream words(xml.Root().attribute("data-tiles").value());
    if (words >> tiles.kind &&
        (!(words >> tiles.columns >> tiles.rows) || (tiles.kind != "maze" && tiles.kind != "world")))
        throw Mistake(xml.Place(xml.Root()), "data-tiles is maze or world, then columns and rows");
    return tiles;
}

void WriteTiles(PacketWriter& file, const XmlText& xml, const Image& ways) {
    constexpr uint16_t kWorldTile = 500;
    const auto [kind, columns, rows] = ReadTiles(xml);
    // Such a map gets nothing at all, not even a byte for the kind.
    if (kind.empty()) return;
    file.Write<uint8_t>(kind == "maze" ? 1 : 2, Narrow<uint8_t>(columns), Narrow<uint8_t>(rows));
    if (kind == "maze") return WriteMaze(file, columns, rows, ways);
    for (int i = 0; i < columns * rows; ++i)
        file.Write<uint16_t>(kWorldTile, 0).Write<uint8_t>(1, 0, 0).Write<int32_t>(0);
}

// What stands on a map hides whoever stands behind it.
class Screens {
public:
    // m_lines uses m_width, so m_width has to be declared first.
    Screens(int width, int height) : m_width(width / kStep), m_lines(size_t(m_width) * (height / kStep)) {}

    // The picture must have one pixel to a unit. Pixels that are at most half opaque hide nothing.
    // Where things overlap, the one standing furthest down counts.
    void Add(const MapThing& thing, int left, int top) {
        const int ground = top + thing.height;
        for (int y = 0; y < thing.picture.height; ++y)
            for (int x = 0; x < thing.picture.width; ++x)
                if (int* line = thing.picture.At(x, y).a > 127 ? LineAt(left + x, top + y) : nullptr)
                    *line = std::max(*line, ground);
    }
    // Hardly anything shows of a person whose feet are there.
    bool Hide(int x, int y) {
        // Looks at 19 heights with 9 points each, 171 in all. The person counts as hidden from 129
        // points on, which is more than three quarters.
        constexpr int kHalf = 18, kTall = 75;
        int hidden = 0, all = 0;
        for (int up = 0; up < kTall; up += kStep)
            for (int aside = -kHalf; aside < kHalf; aside += kStep) {
                const int* line = LineAt(x + aside, y - up);
                // What stands further down than the feet is in front of the person. Points off the
                // map count as seen.
                hidden += line && *line > y;
                ++all;
            }
        return hidden * 4 > all * 3;
    }

private:
    static constexpr int kStep = 4;  // units
    int* LineAt(int x, int y) {
        // Negative places must be refused by themselves, as -3 / 4 is 0 and would hit the first
        // column. A column too far right would land in the next row.
        const size_t at = size_t(y / kStep) * m_width + x / kStep;
        return x < 0 || y < 0 || x / kStep >= m_width || at >= m_lines.size() ? nullptr : &m_lines[at];
    }
    int m_width;
    std::vector<int> m_lines;  // the lowest ground on which something stands that is seen there
};

}  // namespace

// Goes through each file twice: first for the numbers and sizes, then to draw it and hand the
// pictures to the things by name. Pictures that belong to no thing are dropped.
std::map<std::string, MapThing> ReadMapThings(const fs::path& content, const Pictures& pictures) {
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
            // Without data-foot the footprint stays 0 by 0, and the thing blocks no cell and hides
            // nobody.
            if (!foot.empty() && std::sscanf(foot.c_str(), "%d,%d", &thing.footWidth, &thing.footHeight) != 2)
                throw Mistake(xml.Place(node),
                              "data-foot is the width and the height of the ground it covers");
        }
        // One pixel to a unit, which Screens relies on.
        for (Picture& drawn : pictures.Draw(entry.path(), 1))
            if (const auto thing = things.find(drawn.name); thing != things.end())
                thing->second.picture = std::move(drawn.image);
    }
    return things;
}

// Pieces are named by column, then row, from 1: at a scale of 1/16 they are 64 pixels wide, and
// the one at x = 64, y = 0 is "0201". Pieces at the edge keep the full size and are clear beyond
// the map.
std::vector<Picture> DrawGround(const Pictures& pictures, const fs::path& map, double scale) {
    const Image whole = pictures.DrawWhole(map, scale, kGroundAlone);
    const int size = static_cast<int>(kPiece * scale);
    std::vector<Picture> pieces;
    for (int x = 0; x < whole.width; x += size)
        for (int y = 0; y < whole.height; y += size)
            pieces.push_back(
                {fmt::format("{:02}{:02}", x / size + 1, y / size + 1), whole.Cut({x, y, size, size})});
    return pieces;
}

// Writes the fields one after the other as the format has them, so their order and widths must
// stay as they are.
Packer::Bytes MakeMapData(const Pictures& pictures, const fs::path& map,
                          const std::map<std::string, MapThing>& things) {
    const XmlText xml = ReadXml(map);
    const int width = xml.Root().attribute("width").as_int(),
              height = xml.Root().attribute("height").as_int();
    const Image paths = pictures.DrawWhole(map, 1.0 / kCell, kWays);
    Image ways = paths;  // less what stands on them

    // Collected apart, because their count comes before them in the file and is known after the
    // loop.
    PacketWriter elements;
    Screens screens(width, height);
    int count = 0;
    for (const auto& node : xml.Root().find_child_by_attribute("id", "things").children("use")) {
        // Drops the "#" of the reference.
        const std::string_view name = std::string_view(node.attribute("xlink:href").value()).substr(1);
        const auto thing = things.find(std::string(name));
        if (thing == things.end())
            throw Mistake(xml.Place(node), fmt::format("there is no {} in pictures/elements", name));
        const MapThing& it = thing->second;
        const int left = node.attribute("x").as_int(), top = node.attribute("y").as_int();
        // A thing may begin left of the map or above it: the cast keeps the bits of a negative
        // place, so -5 is written as 65531.
        elements.Write<uint32_t>(std::stoi(it.number))
            .Write<uint16_t>(uint16_t(Narrow<int16_t>(left)), uint16_t(Narrow<int16_t>(top)));
        ++count;
        // Cells whose middle lies under it are closed.
        const int from = left + (it.width - it.footWidth) / 2, ground = top + it.height;
        // From 25 to 65 gives cells 1 and 2, whose middles are at 30 and 50; cell 3 is no longer
        // included.
        const auto cell = [](int at) { return (at + kCell / 2) / kCell; };
        for (int x = std::max(0, cell(from)); x < std::min(ways.width, cell(from + it.footWidth)); ++x)
            for (int y = std::max(0, cell(ground - it.footHeight)); y < std::min(ways.height, cell(ground));
                 ++y)
                ways.At(x, y) = kWall;
        if (it.footWidth) screens.Add(it, left, top);  // else it lies under the feet
    }
    // Has to wait until all things are in `screens`, since several together may hide a place.
    for (int x = 0; x < ways.width; ++x)
        for (int y = 0; y < ways.height; ++y)
            if (screens.Hide(x * kCell + kCell / 2, y * kCell + kCell / 2)) ways.At(x, y) = kWall;

    const int number = std::stoi(map.stem().string());
    PacketWriter file;
    file.Write<int32_t>(width, height);
    file.Write<uint8_t>(1).Write<uint16_t>(number, 0, 0);  // whose ground it shows
    file.Write<uint16_t>(ways.width, ways.height);
    // Cells go column by column. Where nothing was drawn there is a wall.
    for (int x = 0; x < ways.width; ++x)
        for (int y = 0; y < ways.height; ++y)
            file.Write<uint8_t>((ways.At(x, y).a ? ways.At(x, y) : kWall).r);
    file.Write<uint16_t>(0);  // waves
    file.Write<uint16_t>(count).WriteBytes(elements);
    file.Write<uint8_t>(0, 0, 0);                             // further descriptions
    file.WriteBytes(PacketText{std::string(10, '\0')});       // its name
    file.Write<int32_t>(0, 0).Write<uint8_t>(255, 255, 255);  // its place on a larger map, its light
    // Takes the ways without the things, so what stands on a tile doesn't close it.
    WriteTiles(file, xml, paths);
    const std::string& bytes = static_cast<const PacketText&>(file).bytes;
    return {bytes.begin(), bytes.end()};
}

Packer::Output MakeMap(const Pictures& pictures, const fs::path& map,
                       const std::map<std::string, MapThing>& things) {
    const XmlText xml = ReadXml(map);
    const std::string number = map.stem().string(), data = number + ".map";
    Packer::Output output = Place("Android/Data/Map/" + data, {{data, MakeMapData(pictures, map, things)}});
    const auto add = [&](const std::string& place, std::vector<Picture> drawn, int scale) {
        output.merge(Place(place, MakeAtlas(NameOf(place), std::move(drawn), scale)));
    };

    const auto coarse = DrawGround(pictures, map, kCoarseScale);
    add("Atlas/Map/Atlas_M" + number, coarse, 1);
    // Tiles cover the ground, so its coarse pieces will do and the fine ones aren't drawn.
    const bool tiled = ReadTiles(xml).columns > 0;
    for (const Picture& piece : tiled ? coarse : DrawGround(pictures, map, kFineScale))
        add(fmt::format("Android/Map/Atlas_Map{}_{}", number, piece.name), {piece}, tiled ? 1 : kFineScale);

    const double width = xml.Root().attribute("width").as_double(),
                 height = xml.Root().attribute("height").as_double();
    // Keeps to the area, and to the width for maps more than twice as wide as high: 3200 by 1600
    // gives 0.05 by both rules, while 6400 by 800 gives 0.025 by its width.
    const double scale = std::min(std::sqrt(kSmallMapArea / (width * height)), kSmallMapWidth / width);
    const Image small = pictures.DrawWhole(map, scale * kFineScale, "#ways { display: none }");
    // Cut to an even number of pixels, so that its size is whole in units: 161 becomes 160.
    add("Android/MiniMap/Atlas_MiniMap_" + number,
        {{number,
          small.Cut({0, 0, small.width / kFineScale * kFineScale, small.height / kFineScale * kFineScale})}},
        kFineScale);

    // Without two numbers there is no preload picture. "1000,700" gives 1600 by 1200 pixels from
    // (1200, 800).
    if (int x, y; std::sscanf(xml.Root().attribute("data-preload").value(), "%d,%d", &x, &y) == 2) {
        const Image::Area around{(x - kPreloadWidth / 2) * kFineScale, (y - kPreloadHeight / 2) * kFineScale,
                                 kPreloadWidth * kFineScale, kPreloadHeight * kFineScale};
        // Cut can't start left of the picture or above it. Beyond the other two edges it leaves
        // the pixels clear, so they aren't checked.
        if (around.x < 0 || around.y < 0)
            throw Mistake(xml.Place(xml.Root()), "data-preload is too near the edge");
        add("Android/Map/PreloadMap/Atlas_Preload_MapPreload_" + number,
            {{"MapPreload_" + number, pictures.DrawWhole(map, kFineScale, kGroundAlone).Cut(around)}},
            kFineScale);
    }
    return output;
}
