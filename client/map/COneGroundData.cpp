/*
 * Turns the bytes of a map file into a COneGroundData. LoadGround moves one MapFile over them from
 * front to back, so the order of its reads is the file format itself: a read added, dropped or
 * moved shifts all that follows. Impossible sizes and values cut in the middle throw, and then no
 * ground is returned.
 */
#include "client/map/COneGroundData.h"

#include <fmt/format.h>

#include <cstring>
#include <stdexcept>

#include "client/base/types/GTransWordsFunc.h"

namespace {

constexpr int kLargestMap = 99 * 1024;  // pictures of the ground are named with two digits an axis
constexpr size_t kNameWidth = 10;

// Older files end early, and what they lack is 0. A value or a list that breaks off is an error.
class MapFile {
public:
    explicit MapFile(std::span<const uint8_t> bytes) : m_rest(bytes) {}
    bool AtEnd() const { return m_rest.empty(); }

    std::span<const uint8_t> Take(size_t count, const char* what) {
        Need(count, what);
        return std::exchange(m_rest, m_rest.subspan(count)).first(count);
    }
    // Copies the values in turn, in the machine's own byte order. At the end of the file a value
    // is left as it was; with 3 bytes left for an int32_t, Take throws.
    template <class... T>
    void Read(T&... values) {
        ((AtEnd() ? nullptr : std::memcpy(&values, Take(sizeof values, "a number").data(), sizeof values)),
         ...);
    }
    template <class T>
    T Count() {
        T count = 0;
        Read(count);
        return count;
    }
    // Takes no bytes itself; the caller's loop reads the entries. `width` must be the sum of what
    // that loop reads for one entry, as 2 + 2 + 1 + 1 = 6 for a wave. The check comes before the
    // resize, so a false count throws before memory is taken for it.
    template <class T>
    std::vector<T>& Size(std::vector<T>& list, size_t count, size_t width, const char* what) const {
        Need(count * width, what);
        list.resize(count);
        return list;
    }

private:
    void Need(size_t count, const char* what) const {
        if (count > m_rest.size()) throw std::runtime_error(fmt::format("the file ends within {}", what));
    }
    std::span<const uint8_t> m_rest;
};

BlockGrid ReadBlocks(MapFile& in) {
    const int columns = in.Count<uint16_t>(), rows = in.Count<uint16_t>();
    if (columns > BlockGrid::kMost || rows > BlockGrid::kMost)
        throw std::runtime_error(fmt::format("no map has {} by {} blocks", columns, rows));
    // The bytes run down one column after the other, and blocks count from 1: in a grid of 3
    // columns and 2 rows the third byte is block 2,1.
    auto kind = in.Take(size_t(columns) * rows, "the blocks").begin();
    BlockGrid grid(columns, rows);
    for (int x = 1; x <= columns; ++x)
        for (int y = 1; y <= rows; ++y) grid.Set({x, y}, static_cast<E_Block>(*kind++));
    return grid;
}

}  // namespace

std::shared_ptr<COneGroundData> COneGroundData::LoadGround(std::span<const uint8_t> file) {
    const auto ground = std::make_shared<COneGroundData>();
    COneGroundData& map = *ground;
    MapFile in(file);
    in.Read(map.mMapWidth, map.mMapHeight);
    if (std::min(map.mMapWidth, map.mMapHeight) < 1 || std::max(map.mMapWidth, map.mMapHeight) > kLargestMap)
        throw std::runtime_error(fmt::format("no map is {} by {} large", map.mMapWidth, map.mMapHeight));
    // Each set overwrites the one before, so the last one stays.
    for (int sets = in.Count<uint8_t>(); sets > 0; --sets) in.Read(map.mNewID, map.mNewX, map.mNewY);
    map.arybyTempBlock = ReadBlocks(in);

    for (auto& wave : in.Size(map.aryWaveRecord, in.Count<uint16_t>(), 6, "the waves"))
        in.Read(wave.WaveBlockX, wave.WaveBlockY, wave.WaveNo, wave.WaveDist);
    for (auto& element : in.Size(map.aryElmInfo, in.Count<uint16_t>(), 8, "the elements"))
        in.Read(element.uiName, element.shLeft, element.shTop);
    in.Read(map.mGarNpcCnt, map.mGeolBaseAtt);
    for (auto& terrain : in.Size(map.aryGeolRecord, in.Count<uint8_t>(), 9, "the terrains"))
        in.Read(terrain.Attr, terrain.Left, terrain.Top, terrain.Right, terrain.Bottom);
    if (!in.AtEnd()) {
        // The tenth byte is never part of the name, and a zero ends it sooner.
        const auto name = in.Take(kNameWidth, "the name").first(kNameWidth - 1);
        map.PlaceName = GTransWordsFunc::GetString(std::span(name.begin(), std::ranges::find(name, 0)));
    }
    in.Read(map.iGM_MapX, map.iGM_MapY, map.RGB.Red, map.RGB.Green, map.RGB.Blue);

    in.Read(map.mMazeKind, map.mMazeCol, map.mMazeRow);
    // If the file has ended before this, both factors are still 0 and the list is empty.
    for (auto& cell : in.Size(map.aryMazeElmInfo, size_t(map.mMazeCol) * map.mMazeRow, 11, "the maze"))
        in.Read(cell.GroundID, cell.BlockID, cell.GroundKind, cell.BlockIndex, cell.BlockKind, cell.BaseY);
    return ground;
}
