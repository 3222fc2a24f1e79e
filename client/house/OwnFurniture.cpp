// The page of the house form from which the owner drags furniture onto the floor: what of it lies in the bag,
// and what the house keeps in store.
#include <fmt/format.h>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/CBaseView.h"
#include "client/house/CHouseManager.h"
#include "client/house/CUtensilManage.h"
#include "client/house/Recycling.h"
#include "client/house/TGdUtensil.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/forms/CTCY_EquipImage.h"
#include "client/items/forms/CustomDragDropItem.h"
#include "engine/input/Input.h"
#include "engine/text/Label.h"

// Every frame either previews the dragged piece on the floor or rebuilds the page from the bag and
// the furniture list, so changes in those need no notice to this page. A drag works on a copy of
// the entry, taken when it starts, and the drop hands that copy's numbers to CUtensilManage.
class OwnFurniture final : public CBaseView {
public:
    void OnStart() override {
        for (int i = 0; i < kPerPage; ++i) {
            const auto cell = ItemImage[i] =
                CTCY_EquipImage::HandleCreate(Child(fmt::format("Items/{}", i + 1)));
            if (!cell) continue;
            // Only the index of the cell is bound; what lies in it is looked up in m_shown when a
            // drag starts.
            cell->onDragStart = Callback::To(this, &OwnFurniture::onEpItemDragStart, i);
            cell->Get<CustomDragDropItem>()->onDropElsewhere =
                Action<Ref<SceneObject>>::To(this, &OwnFurniture::onDragEnd);
        }
    }
    void OnFrame() override {
        // The page is not rebuilt during a drag, so the cell being dragged keeps its content. Once
        // the cell no longer reports a drag, EndDrag clears what may be left of it.
        if (m_dragged.item && m_cell && m_cell->Get<CustomDragDropItem>()->IsDragged()) return Preview();
        EndDrag();
        UpdateItemImage();
    }

private:
    static constexpr int kPerPage = 10;
    struct Entry {
        uint16_t item = 0;
        // One of the two is set in a filled entry: the slot in the bag, or the index in the
        // house's furniture list for a piece kept in store.
        int bagSlot = 0, kept = 0;
        bool operator==(const Entry&) const = default;
    };

    void OnCreate() override {
        OnClick("Btn_Close_s", &OwnFurniture::Close);
        OnClick("Btn_ArrwL", &OwnFurniture::DoClikArrw, -1);
        OnClick("Btn_ArrwR", &OwnFurniture::DoClikArrw, 1);
    }
    void OnDisable() override { EndDrag(), m_OwnFurNowPage = 1; }
    void Close() { Object().SetActive(false); }
    void DoClikArrw(int step) {
        // Adding the total before the remainder keeps a step back from going negative: from page 1
        // of 3, (0 - 1 + 3) % 3 + 1 gives page 3. The total is at least 1, so the division holds.
        m_OwnFurNowPage = (m_OwnFurNowPage - 1 + step + m_OwnFurTotalPage) % m_OwnFurTotalPage + 1;
    }

    void UpdateItemImage() {
        const CItemDataManager& items = *DataMgrs::ItemData;
        std::vector<Entry> entries;
        // The bag is read up to the first slot without a thing.
        for (int slot = 1; CThingManage::ThingAt(slot); ++slot)
            if (const uint16_t item = CThingManage::IdAt(slot);
                items.IsCanPutInHome(item) == 0 || items.IsUtensilId(item))
                entries.push_back({item, slot, 0});
        for (int i = 1; i <= CUtensilManage::kMost; ++i)
            if (const auto& record = Manager<CUtensilManage>()->Furniture(i);
                record.ID && record.UseStatus == gFurConst::FurUseStatus_Retain)
                entries.push_back({record.ID, 0, i});
        // Rounds up, so 21 entries make 3 pages, and an empty list still has one.
        m_OwnFurTotalPage = std::max(1, (static_cast<int>(entries.size()) + kPerPage - 1) / kPerPage);
        // The list may have shrunk since the last frame, which can leave the current page past the
        // end.
        m_OwnFurNowPage = std::min(m_OwnFurNowPage, m_OwnFurTotalPage);
        g_Func::SetLabelShow(Child<Label>("Label"), fmt::format("{}/{}", m_OwnFurNowPage, m_OwnFurTotalPage));
        g_Func::SetGOActive(Child("Label_Empty"), entries.empty());
        g_Func::SetGOActive(Child("Items"), !entries.empty());
        for (const char* arrow : {"Btn_ArrwL", "Btn_ArrwR"})
            if (const auto button = Child<Button>(arrow)) button->SetUsable(m_OwnFurTotalPage > 1);
        // Filling up the last page with empty entries keeps the index below in range and clears
        // cells that have nothing to show.
        entries.resize(m_OwnFurTotalPage * kPerPage);
        for (int i = 0; i < kPerPage; ++i) {
            const Entry& entry = entries[(m_OwnFurNowPage - 1) * kPerPage + i];
            // The new entry is stored and compared with the old one in one go, so only cells whose
            // item, slot or index changed are set up again.
            if (!ItemImage[i] || std::exchange(m_shown[i], entry) == entry) continue;
            // By its kind the forms of the bag, bank and storages know what is dropped there.
            const E_Itemkind kind = entry.kept      ? E_Itemkind::RetainFurniture
                                    : entry.bagSlot ? E_Itemkind::Body
                                                    : E_Itemkind::None;
            CTCY_EquipImage::HandleCreate(&ItemImage[i]->Object(), kind, entry.bagSlot);
            entry.bagSlot ? ItemImage[i]->SetReferenceThing(CThingManage::ThingAt(entry.bagSlot))
                          : ItemImage[i]->ShowItem(entry.item);
        }
    }

    void onEpItemDragStart(int index) {
        m_dragged = m_shown[index];
        m_cell = ItemImage[index];
    }
    void EndDrag() {
        const auto house = CHouseManager::Instance();
        // The exchange makes repeated calls harmless: the floor is recoloured only when there was
        // a drag to end, and not while the house is being taken down.
        if (std::exchange(m_dragged, {}).item && house && !house->Object().Ending())
            house->ChangeTargetFloorColor({});
    }

    // The cell that is meant by pointing at the floor, at the top of a table or at a wall; none under a form.
    std::optional<TPoint> GetHoveredGridPos(Ref<SceneObject> under) const {
        const auto house = CHouseManager::Instance();
        if (!house || (under && under->IsBelow(*QZ::FormRoot()))) return std::nullopt;
        const FloorPlan& plan = house->Plan();
        const TPoint cell = CHouseManager::Localpos2Grid(house->Object().FromWorld(Input::PointerWorld()));
        const auto piece = under ? under->Get<TGdUtensil>() : nullptr;
        // What is a level higher looks as if it were a row and a column further back.
        for (int up = 0; up <= FloorPlan::kLevels; ++up) {
            // Pointing at cell (4, 6) may mean something one level up that belongs to (5, 7), so
            // each level tries one row and column further.
            const TPoint below{cell.x + up, cell.y + up};
            if (plan.IsWallPiece(m_dragged.item) && plan.Contains(below)) return below;
            // The top of a piece is meant only if the dragged item would rest on the very piece
            // under the pointer.
            if (piece && up && plan.bCheckPlace(m_dragged.item, below, 0).below == piece->FurIdx)
                return below;
        }
        return plan.Contains(cell) ? std::optional(cell) : std::nullopt;
    }

    void Preview() {
        const auto house = CHouseManager::Instance();
        FloorPlan::Fit fit;
        // The direction is found first, since the check of the place depends on it. Without a
        // cell, fit keeps its defaults and is passed on like that.
        if (const auto cell = GetHoveredGridPos(Input::ObjectUnderPointer()))
            fit = house->Plan().bCheckPlace(m_dragged.item, *cell,
                                            house->Plan().WallDirection(m_dragged.item, *cell, 0));
        if (house) house->ChangeTargetFloorColor(fit.cells, fit.ok);
    }

    void onDragEnd(Ref<SceneObject> under) {
        const auto model = Manager<CUtensilManage>();
        // The entry and the cell must be taken before EndDrag, which empties m_dragged;
        // GetHoveredGridPos reads the item from there too.
        const Entry entry = m_dragged;
        const auto cell = GetHoveredGridPos(under);
        const auto piece = under ? under->Get<TGdUtensil>() : nullptr;
        EndDrag();
        // A piece from the store is passed on even if no cell was hit, then with TPoint::zero.
        if (entry.kept) return model->DropItemToFloor(entry.item, 0, entry.kept, cell.value_or(TPoint::zero));
        // The bag may have changed during the drag, so the slot must still hold the same item.
        if (!entry.item || CThingManage::IdAt(entry.bagSlot) != entry.item) return;
        // A work platform or bin under the pointer takes precedence over the floor cell it stands
        // on.
        if (piece && (piece->ID == gFurConst::WorkPlatformID || Recycling::IsBin(piece->ID)))
            model->DropItemToUtensil(entry.bagSlot, piece->FurIdx);
        else if (cell && CThingManage::CheckFree(entry.bagSlot))
            model->DropItemToFloor(entry.item, entry.bagSlot, 0, *cell);
    }

    std::array<Ref<CTCY_EquipImage>, kPerPage> ItemImage;
    std::array<Entry, kPerPage> m_shown;
    int m_OwnFurNowPage = 1, m_OwnFurTotalPage = 1;
    Entry m_dragged;
    Ref<CTCY_EquipImage> m_cell;  // from which it is dragged
};

static const TypeName<OwnFurniture> kName;
