#pragma once
// One storey of a house as a grid of cells: where posts and furniture stand, and the rule for where more of
// them may. A cell is a column and a row; columns run down to the right, rows down to the left.
#include <bitset>
#include <vector>

#include "client/base/types/TPoint.h"
#include "client/base/types/gFurConst.h"

class CItemDataManager;
struct rdRE_Furniture;

// The middle of a cell on the map, where y is negative, and back.
constexpr Vec2 CellToPlace(TPoint cell) {
    return TPoint{gFurConst::HomeMapBgnLeft + 30 * (cell.x + 50 - cell.y),
                  gFurConst::HomeMapBgnTop + 15 * (50 - cell.y - cell.x)}
        .ToV2();
}
Vec2 PlaceToCell(Vec2 place);  // unrounded

// The posts of a storey, a bit for each cell of the largest house, row by row. They travel in bytes from 1.
class PostBits {
public:
    static constexpr int kBytes = gFurConst::MaxFloorBitAry;
    // The server leaves out so many bytes before those of a storey.
    static constexpr int Skipped(int storey) { return storey == 1 ? kBytes - gFurConst::MaxFloorBitAry2 : 0; }

    bool Has(TPoint cell) const;
    void Set(TPoint cell, bool stands);  // nothing happens outside, here and below
    uint8_t Byte(int number) const;
    void SetByte(int number, uint8_t bits);
    std::vector<TPoint> Cells() const;
    bool operator==(const PostBits&) const = default;

private:
    std::bitset<kBytes * 8> m_bits;
};

class FloorPlan {
public:
    static constexpr int kLevels = 4;

    struct Fit {
        bool ok = false;
        int level = 1;              // at which its bottom would be
        uint16_t below = 0;         // the furniture on which it would stand
        std::vector<TPoint> cells;  // those that it would cover within the house, also when it doesn't fit
    };

    FloorPlan() = default;
    FloorPlan(const CItemDataManager& items, int size, const PostBits& posts);
    void Add(uint16_t furniture, const rdRE_Furniture& record);

    const gFurConst::FloorRegion& Region() const { return m_region; }
    bool Contains(TPoint cell) const;
    std::vector<TPoint> Footprint(uint16_t item, TPoint cell, int direction) const;
    // The furniture whose bottom is there, or 0.
    uint16_t FloorUtensilIdx(TPoint cell, int level) const;
    bool IsFree(TPoint cell) const;  // within the house, and neither post nor furniture is there

    // `own` is the furniture that is being moved, which isn't in its own way.
    Fit bCheckPlace(uint16_t item, TPoint cell, int direction, uint16_t own = 0) const;
    bool CheckHaveAboveFur(const rdRE_Furniture& record) const;

    bool IsWallPiece(uint16_t item) const;
    // Whether there is a post behind each cell of a wall piece.
    bool HangsOnPosts(uint16_t item, TPoint cell, int direction) const;
    static TPoint Behind(TPoint cell, int direction);
    int WallDirection(uint16_t item, TPoint cell,
                      int otherwise) const;  // that the wall or the posts there give it

private:
    struct Standing {
        uint16_t furniture = 0, item = 0;
    };
    using Stack = std::array<Standing, kLevels + 1>;
    const Stack& At(TPoint cell) const;

    const CItemDataManager* m_items = nullptr;
    gFurConst::FloorRegion m_region;
    PostBits m_posts;
    std::vector<Stack> m_cells;
};
