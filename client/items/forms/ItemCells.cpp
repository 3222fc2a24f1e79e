/*
 * Builds the grids of item cells that forms show, and answers questions about them by an index
 * that counts from 1. DoCreateGrids makes the cells and gives each a link back to its grid;
 * CreateBag puts taps on top of that. The handlers for taps and drops are handed to the cells one
 * by one, some of them bound to the cell's index. Grid lays out afresh what the cells show at that
 * moment, and HeadOf asks that layout which item covers an empty cell.
 */
#include "client/items/forms/ItemCells.h"

#include "client/base/app/QZ.h"

using Cell = Ref<CTCY_EquipImage>;

Ref<ItemCells> ItemCells::DoCreateGrids(Ref<SceneObject> parent, E_Itemkind kind, int strips, int perStrip,
                                        Vec2 gap) {
    const auto first = parent ? QZ::InstanceGameObject("ItemGrid", parent) : nullptr;
    if (!first) return nullptr;
    const auto cells = parent->Add<ItemCells>();
    const Vec2 step{CTCY_EquipImage::kSide + gap.x, -CTCY_EquipImage::kSide - gap.y};
    // Copies have the same depths, so all frames are drawn in one go, and all pictures lie above them.
    const int count = strips * perStrip;
    std::vector<Ref<SceneObject>> objects{first};
    while (std::ssize(objects) < count) objects.push_back(first->Copy(parent, "cell"));
    for (int i = 0; i < count; ++i) {
        objects[i]->SetName(std::to_string(i + 1));
        // The grid is centred on the parent. With 10 strips of 5, i = 7 is strip 1, cell 2: 3.5
        // steps left of the middle and level with it.
        objects[i]->SetPosition({step.x * (i / perStrip - (strips - 1) / 2.f),
                                 step.y * (i % perStrip - (perStrip - 1) / 2.f), 0});
        cells->m_cells.push_back(CTCY_EquipImage::HandleCreate(objects[i], kind, i + 1));
        cells->m_cells.back()->m_cells = cells;
    }
    return cells;
}

Ref<ItemCells> ItemCells::CreateBag(Ref<SceneObject> parent, E_PopInfoShowkind info, Action<int> choose,
                                    Callback chooseNone) {
    const auto bag = DoCreateGrids(parent, E_Itemkind::Body);
    if (!bag) return nullptr;
    bag->m_info = info;
    bag->OnTap(Action<Cell>::Do(bag.Get(), [bag, choose, chooseNone](Cell cell) {
        bag->ShowInfo(cell->Index());
        cell->ID() ? choose(cell->Index()) : chooseNone();
    }));
    return bag;
}

// The box stands over the half that wasn't tapped.
void ItemCells::ShowInfo(int slot) {
    // With ten strips of five, slots 1 to 25 fill the left half. A slot outside the grid is
    // ignored.
    if (const Cell cell = At(slot)) cell->ShowInfo(m_info, /*onRight=*/slot <= 25);
}

Cell ItemCells::At(int index) const {
    return index >= 1 && index <= std::ssize(m_cells) ? m_cells[index - 1] : nullptr;
}

Cell ItemCells::Selected() const {
    for (const Cell& cell : m_cells)
        if (cell->IsSelected()) return cell;
    return nullptr;
}

CTRE_ItemGrid ItemCells::Grid() const {
    CTRE_ItemGrid grid(static_cast<int>(m_cells.size()));
    // A cell that shows no amount counts as one piece.
    for (const Cell& cell : m_cells) grid.AddItemInto(cell->ID(), std::max(cell->number(), 1), cell->Index());
    return grid;
}

Cell ItemCells::HeadOf(int index) const {
    // Null for a cell with an item of its own, which needs no head.
    return largeItemsSpread && !At(index)->ID() ? At(Grid().GetHeadIdx(index)) : nullptr;
}

Vec2 ItemCells::Reach(int head, int item) const {
    const TPoint size = CTRE_ItemGrid::GetItemSize(item);
    // A 2 by 3 item at head 1 ends at cell 2 + 2 * kColumns. One that would run past the last
    // column gets no reach, since its end would land in the next row.
    const Cell last = At(head + size.x - 1 + (size.y - 1) * CTRE_ItemGrid::kColumns);
    if (!largeItemsSpread || !last || (head - 1) % CTRE_ItemGrid::kColumns + size.x > CTRE_ItemGrid::kColumns)
        return {};
    return last->Object().Position().XY() - At(head)->Object().Position().XY();
}

void ItemCells::OnTap(Action<Cell> tapped) {
    for (const Cell& cell : m_cells) cell->onTap = tapped;
}

void ItemCells::OnDoubleTap(Action<int> put) {
    for (const Cell& cell : m_cells)
        cell->onDoubleTap = Action<Cell>::Do(this, [put](Cell tapped) {
            if (tapped->ID()) put(tapped->Index());
        });
}

void ItemCells::OnDrop(Action<Cell, int> take) {
    for (const Cell& cell : m_cells)
        cell->OnDrop(
            Action<Cell>::Do(this, [take, index = cell->Index()](Cell source) { take(source, index); }));
}

void ItemCells::OnDropOnBag(Action<int, int> give) {
    for (const Cell& cell : m_cells)
        cell->onDropOnBag =
            Action<int>::Do(this, [give, index = cell->Index()](int slot) { give(index, slot); });
}
