/*
 * Keeps what stands on each cell of a storey and works out whether another piece fits. Posts and
 * furniture are both stored under the cell numbers of the largest house, while m_region limits the
 * answers to the house at hand. Add enters a piece under each cell of its footprint, at the level
 * of its bottom; bCheckPlace walks the same footprint and looks down each stack for what would
 * carry the new piece. The plan only points to the item table, which must outlive it.
 */
#include "client/base/rules/FloorPlan.h"

#include "client/base/data/CItemDataManager.h"
#include "client/base/types/rdRE_Furniture.h"

using namespace gFurConst;

namespace {

// Of a cell of the largest house, from 0; -1 outside.
int NumberOf(TPoint cell) {
    // Numbers run along a row first, so the cell two columns right of and one row below the first
    // is cFloorW + 2. Test for -1 before using the result as an index.
    const bool inside =
        cell.x >= ValidRcLeft && cell.x <= ValidRcRight && cell.y >= ValidRcTop && cell.y <= ValidRcBottom;
    return inside ? (cell.y - ValidRcTop) * cFloorW + cell.x - ValidRcLeft : -1;
}

}  // namespace

Vec2 PlaceToCell(Vec2 place) {
    // Solves the two equations of CellToPlace. For cell (10, 20) `across` is 1200 and `down` is
    // -600, which gives 600 / 60 = 10 and -1800 / 60 + 50 = 20.
    const float down = (HomeMapBgnTop - place.y) * 2, across = place.x - HomeMapBgnLeft;
    return {(down + across) / 60, (down - across) / 60 + 50};
}

bool PostBits::Has(TPoint cell) const { return NumberOf(cell) >= 0 && m_bits[NumberOf(cell)]; }

void PostBits::Set(TPoint cell, bool stands) {
    if (NumberOf(cell) >= 0) m_bits[NumberOf(cell)] = stands;
}

uint8_t PostBits::Byte(int number) const {
    int bits = 0;
    // The lowest bit is the first cell: bit 0 of byte 2 is cell number 8. A byte number out of
    // range leaves the result 0.
    for (int bit = 0; bit < 8 && number >= 1 && number <= kBytes; ++bit)
        bits |= m_bits[(number - 1) * 8 + bit] << bit;
    return static_cast<uint8_t>(bits);
}

void PostBits::SetByte(int number, uint8_t bits) {
    for (int bit = 0; bit < 8 && number >= 1 && number <= kBytes; ++bit)
        m_bits[(number - 1) * 8 + bit] = bits >> bit & 1;
}

std::vector<TPoint> PostBits::Cells() const {
    std::vector<TPoint> cells;
    // Undoes NumberOf: the remainder is the column, the quotient the row.
    for (int n = 0; n < kBytes * 8; ++n)
        if (m_bits[n]) cells.push_back({ValidRcLeft + n % cFloorW, ValidRcTop + n / cFloorW});
    return cells;
}

// The grid has the size of the largest house whatever `size` is, because NumberOf counts in that
// width.
FloorPlan::FloorPlan(const CItemDataManager& items, int size, const PostBits& posts)
    : m_items(&items), m_region(ValidRectOf(size)), m_posts(posts), m_cells(cFloorW * cFloorH) {}

void FloorPlan::Add(uint16_t furniture, const rdRE_Furniture& record) {
    // The level is used as an index into the stack; slot 0 stays empty.
    if (record.Z < 1 || record.Z > kLevels) return;
    // The item is stored beside the furniture so that its height and kind can be looked up later
    // without the record.
    for (const TPoint cell : Footprint(record.ID, {record.X, record.Y}, record.Direction))
        if (Contains(cell)) m_cells[NumberOf(cell)][record.Z] = {furniture, record.ID};
}

// This guards the indexing of m_cells, so the region must lie within the largest house.
bool FloorPlan::Contains(TPoint cell) const { return m_region.Contains(cell.ToV2().x, cell.ToV2().y); }

std::vector<TPoint> FloorPlan::Footprint(uint16_t item, TPoint cell, int direction) const {
    constexpr int kFar = 1000;  // keeps the sums below from overflowing
    std::vector<TPoint> cells;
    if (!m_items || cell.x > kFar || cell.y > kFar) return cells;
    const COneItemData& data = m_items->GetOneItem(item);
    // Turning swaps the sides: SizeW 3 and SizeH 1 cover one column and three rows.
    const bool turned = direction == FurDir_RB;
    for (int x = 0; x < (turned ? data.SizeH : data.SizeW); ++x)
        for (int y = 0; y < (turned ? data.SizeW : data.SizeH); ++y)
            cells.push_back({cell.x + x, cell.y + y});
    return cells;
}

const FloorPlan::Stack& FloorPlan::At(TPoint cell) const {
    // One shared empty stack lets callers look at cells outside the house without a check of their
    // own.
    static const Stack kNothing;
    return Contains(cell) ? m_cells[NumberOf(cell)] : kNothing;
}

uint16_t FloorPlan::FloorUtensilIdx(TPoint cell, int level) const {
    return level >= 1 && level <= kLevels ? At(cell)[level].furniture : 0;
}

bool FloorPlan::IsFree(TPoint cell) const {
    return Contains(cell) && !m_posts.Has(cell) &&
           std::ranges::none_of(At(cell), [](const Standing& one) { return one.furniture != 0; });
}

FloorPlan::Fit FloorPlan::bCheckPlace(uint16_t item, TPoint first, int direction, uint16_t own) const {
    Fit fit;
    const std::vector<TPoint> footprint = Footprint(item, first, direction);
    // HangsOnPosts is true for a footprint without cells, so an empty one must end here.
    if (footprint.empty()) return fit;
    const COneItemData& data = m_items->GetOneItem(item);
    bool ok = true, blocked = false, even = true;
    for (const TPoint cell : footprint) {
        if (!Contains(cell)) {
            ok = false;
            continue;
        }
        // A wall piece has to touch the wall that its direction names with each cell; other pieces
        // have to keep off the posts.
        const bool atWall = direction == FurDir_LB ? cell.y == m_region.Top : cell.x == m_region.Left;
        ok = ok && (IsWallPiece(item) ? atWall : !m_posts.Has(cell));

        // Looks for the highest bottom in the cell, passing over the piece that is being moved; 0
        // means that the floor is free.
        int level = 1, top = kLevels;
        while (top >= 1 && (!At(cell)[top].furniture || At(cell)[top].furniture == own)) --top;
        if (top >= 1) {
            blocked = true;
            const COneItemData& lower = m_items->GetOneItem(At(cell)[top].item);
            // The top of the new piece must stay within kLevels. On a piece at level 1 with SizeL
            // 2, one with SizeL 2 reaches 1 + 2 + 2 - 1 = 4 and fits at level 3; with SizeL 3 it
            // would reach 5.
            if (data.FurPutKind & FurPutKind_2 && lower.FurPutKind & FurPutKind_1 &&
                top + lower.SizeL + data.SizeL - 1 <= kLevels) {
                level = top + lower.SizeL;
                fit.below = At(cell)[top].furniture;
            } else {
                ok = false;
            }
        }
        // The first cell within the house sets the level and the others must agree, so a piece
        // can't rest half on the floor and half on a table. This has to run before the cell is
        // added.
        if (fit.cells.empty()) fit.level = level;
        even = even && level == fit.level;
        fit.cells.push_back(cell);
    }
    // A wall piece away from the walls gets a second chance on posts, but only if nothing stood in
    // its way. HangsOnPosts checks the bounds again, so a piece that sticks out still fails.
    fit.ok = even && (ok || (!blocked && HangsOnPosts(item, first, direction)));
    return fit;
}

bool FloorPlan::CheckHaveAboveFur(const rdRE_Furniture& record) const {
    // An item that the table doesn't know counts as having something on it.
    if (!m_items || !m_items->Exists(record.ID)) return true;
    if (!record.IsPlaced() || m_items->IsCarpet(record.ID) || record.Z < 1 || record.Z > kLevels)
        return false;
    // A piece on top has its bottom at Z + SizeL, as bCheckPlace sets it: Z 1 and SizeL 2 make 3.
    // With SizeL 0 the record would find itself, hence the first comparison below.
    const int above = record.Z + m_items->GetOneItem(record.ID).SizeL;
    return above > record.Z && above <= kLevels &&
           std::ranges::any_of(
               Footprint(record.ID, {record.X, record.Y}, record.Direction),
               [&](TPoint cell) { return At(cell)[above].furniture && !IsWallPiece(At(cell)[above].item); });
}

bool FloorPlan::IsWallPiece(uint16_t item) const {
    return m_items && m_items->GetFurPutKind(item) & FurPutKind_4;
}

TPoint FloorPlan::Behind(TPoint cell, int direction) {
    return direction == FurDir_LB ? TPoint{cell.x, cell.y - 1} : TPoint{cell.x - 1, cell.y};
}

bool FloorPlan::HangsOnPosts(uint16_t item, TPoint first, int direction) const {
    return IsWallPiece(item) && std::ranges::all_of(Footprint(item, first, direction), [&](TPoint cell) {
               return Contains(cell) && !m_posts.Has(cell) && m_posts.Has(Behind(cell, direction));
           });
}

// Real walls come before posts, and in the corner of both walls FurDir_LB wins. The walls are
// judged by the given cell alone, the posts by the whole footprint.
int FloorPlan::WallDirection(uint16_t item, TPoint cell, int otherwise) const {
    if (!IsWallPiece(item)) return otherwise;
    if (cell.y == m_region.Top) return FurDir_LB;
    if (cell.x == m_region.Left) return FurDir_RB;
    if (HangsOnPosts(item, cell, FurDir_LB)) return FurDir_LB;
    return HangsOnPosts(item, cell, FurDir_RB) ? FurDir_RB : otherwise;
}
