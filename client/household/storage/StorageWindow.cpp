/*
 * Builds the two grids of a storage window and turns taps into ticks and button presses into calls
 * of the subclass. A subclass calls Build from OnCreateDo, which wires buttons and grids. Taps
 * flip entries in m_bagTicks or m_storageTicks, and a button passes control to DoPutInMethod or
 * DoTakeOutMethod, which read those ticks. Closing drops both sets.
 */
#include "client/household/storage/StorageWindow.h"

#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "engine/text/Label.h"

using namespace g_Func;
using Cell = Ref<CTCY_EquipImage>;

namespace {

constexpr int kTickInBag = 30025, kTickInStorage = 30024;
constexpr int kPerLine = 10, kLikeTheBag = 50;
// Upper limits in rising order, which the choice of frame in Build depends on.
constexpr std::pair<const char*, int> kFrames[] = {
    {"Storage_5_10", 10}, {"Storage_15_20", 20}, {"Storage_25", 25}, {"Storage_50", kLikeTheBag}};

// From the upper edge of `parent` down. Only in the largest storage do large items cover several cells.
Ref<ItemCells> MakeCells(Ref<SceneObject> parent, E_Itemkind kind, int places) {
    const bool likeTheBag = places == kLikeTheBag;
    const auto cells = likeTheBag ? ItemCells::DoCreateGrids(parent, kind)
                                  : ItemCells::DoCreateGrids(parent, kind, places, 1);
    if (!cells) return nullptr;
    cells->largeItemsSpread = likeTheBag;
    // Centers a line on the parent: 10 places give 4.5, so x runs from -4.5 to 4.5 sides.
    const float middle = (std::min(places, kPerLine) - 1) / 2.f, side = CTCY_EquipImage::kSide;
    for (const Cell& cell : cells->All()) {
        const int i = cell->Index() - 1, strip = CTRE_ItemGrid::kColumns;
        // Index 12 of 20 has i = 11, so it is second in the second line. The 50 places fill strip
        // by strip downwards instead.
        const int x = likeTheBag ? i / strip : i % kPerLine, y = likeTheBag ? i % strip : i / kPerLine;
        cell->Object().SetPosition({side * (x - middle), -side * (y + 0.5f), 0});
        cell->canDrag = likeTheBag;
    }
    return cells;
}

}  // namespace

Ref<ItemCells> StorageWindow::Build(E_Itemkind kind, int places, const std::string& title) {
    SetCloseDestroyed(true);
    int smaller = -1;
    // Each frame covers the sizes above the previous limit: 15 lies over 10 and within 20, so only
    // Storage_15_20 shows. Starting at -1 lets 0 places use the first frame.
    for (const auto& [frame, most] : kFrames)
        SetGOActive(Child(frame), places > std::exchange(smaller, most) && places <= most);
    SetLabelShow(Child<Label>("Label_Name"), title);
    for (const char* button : {"Btn_ToStorage", "Btn_ToBody"}) SetGOActive(Child(button), places != 0);
    SetGOActive(Child("Lab_NoPlaces"), places == 0);
    OnClick("Btn_Close", &CBaseForm::Disappear);
    OnClick("Btn_ToStorage", &StorageWindow::DoPutIn);
    OnClick("Btn_ToBody", &StorageWindow::DoTakeOut);
    DimUnless::On(Child("Btn_ToStorage"), [this] { return !m_bagTicks.Cells().empty(); });
    DimUnless::On(Child("Btn_ToBody"), [this] { return !m_storageTicks.Cells().empty(); });
    OnClick("Btn_Enlarge", &StorageWindow::SetEnlarged, true);
    OnClick("Btn_Narrow", &StorageWindow::SetEnlarged, false);
    // Brings frame and size buttons in line with the current flag.
    SetEnlarged(m_enlarged);

    if (const auto bag = ItemCells::DoCreateGrids(Child("Items"), E_Itemkind::Body))
        bag->OnTap(Action<Cell>::To(this, &StorageWindow::DoSelectBodyItem));
    // Null for 0 places, so users of StorageCells() have to test it.
    m_storage = places ? MakeCells(Child("StorageItems"), kind, places) : nullptr;
    if (m_storage) m_storage->OnTap(Action<Cell>::To(this, &StorageWindow::DoSelectStorageItem));
    return m_storage;
}

void StorageWindow::OnClose() {
    m_bagTicks.Clear();
    m_storageTicks.Clear();
}

void StorageWindow::DoSelectBodyItem(Cell cell) {
    const int slot = cell->Index();
    ShowInfo(cell, slot <= kLikeTheBag / 2);
    // A ticked slot skips the subclass's check, which could refuse it for being held and so
    // prevent unticking. The information box appears even for a thing that can't be ticked.
    if (cell->ID() && (m_bagTicks.Has(slot) || DoSelectBodyItemMethod(slot)))
        m_bagTicks.Flip(cell->Thing(), slot);
}

void StorageWindow::DoSelectStorageItem(Cell cell) {
    ShowInfo(cell, cell->Index() <= std::ssize(m_storage->All()) / 2);
    // Needs no check for an empty cell, as Flip ticks only a cell with a thing in it.
    m_storageTicks.Flip(cell->Thing(), cell->Index());
}

void StorageWindow::DoPutIn() {
    // The subclass has to read the ticks during this call, since they are gone right after it,
    // whether or not anything was sent.
    m_bagTicks.Cells().empty() ? Tell(kTickInBag) : DoPutInMethod();
    m_bagTicks.Clear();
    Form<CUI_PopInfo>()->PopInfoClose();
}

void StorageWindow::DoTakeOut() {
    m_storageTicks.Cells().empty() ? Tell(kTickInStorage) : DoTakeOutMethod();
    m_storageTicks.Clear();
    Form<CUI_PopInfo>()->PopInfoClose();
}

void StorageWindow::SetEnlarged(bool enlarged) {
    m_enlarged = enlarged;
    ShowEnlarged(enlarged);
    SetGOActive(Child("Btn_Enlarge"), !enlarged);
    SetGOActive(Child("Btn_Narrow"), enlarged);
}
