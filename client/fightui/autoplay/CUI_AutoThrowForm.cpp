/*
 * Keeps, shows and edits one list of items that automatic play gets rid of. TmpThrowIDS is the
 * state that counts: taps and drops change it, and Show redraws from it both the small pictures on
 * the settings page and the places in the panel. Link has to come before OnOpenSetData, since it
 * finds the objects that Show draws on. Nothing is saved here; the edited list is read through
 * Items.
 */
#include "client/fightui/autoplay/CUI_AutoThrowForm.h"

#include <algorithm>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/hud/E_PopInfoShowkind.h"
#include "client/items/ItemSale.h"
#include "client/items/forms/CustomDragDropItem.h"
#include "client/items/forms/ItemCells.h"
#include "engine/draw/Sprite.h"

using Cell = Ref<CTCY_EquipImage>;

namespace {

constexpr int kNoThrowing = 0x80;  // a bit of Restrict
constexpr int kCannotThrow = 80120, kCannotSell = 80110;
constexpr int kIcon = 32;

}  // namespace

void CUI_AutoThrowForm::Link(Ref<SceneObject> page, const std::string& pictures, bool sells) {
    m_sells = sells;
    if (const auto bag = ItemCells::CreateBag(Child("Items"), E_PopInfoShowkind::ThrowUnit))
        bag->OnDoubleTap(Action<int>::Do(this, [this, bag](int slot) { Add(bag->At(slot)); }));
    OnClick("exit_form", &CUI_AutoThrowForm::SetOpen, false);
    for (size_t i = 0; i < TmpThrowIDS.size(); ++i) {
        const std::string number = std::to_string(i + 1);
        if (const auto small = page->Find(pictures + number)) {
            small->GetOrAdd<Button>()->onClick.Set(Callback::To(this, &CUI_AutoThrowForm::SetOpen, true));
            m_CurThrowItemObjList[i] = g_Func::GetChildComponent<Sprite>(small, "Icon");
        }
        const Cell cell = m_TmpThrowItemList[i] = CTCY_EquipImage::HandleCreate(Child("ThrowItem" + number));
        // A missing place stays null in m_TmpThrowItemList, which Show tests for.
        if (!cell) continue;
        cell->OnDrop(Action<Cell>::To(this, &CUI_AutoThrowForm::Drop, i));
        cell->onDropOnBag = Action<int>::Do(this, [this, i] { SetFormThrowID(i, 0); });
        cell->Object().GetOrAdd<CustomDragDropItem>()->onDropElsewhere =
            Action<Ref<SceneObject>>::Do(this, [this, i](Ref<SceneObject> under) {
                if (under) SetFormThrowID(i, 0);
            });
    }
    Object().SetActive(false);
}

void CUI_AutoThrowForm::SetOpen(bool open) {
    // The pop-up is closed only if the panel was showing, so closing the panel twice leaves a
    // later pop-up alone.
    if (!open && Object().IsSelfActive()) Form<CUI_PopInfo>()->PopInfoClose();
    Object().SetActive(open);
}

void CUI_AutoThrowForm::OnOpenSetData(const AutoPlaySettings::ItemList& items) {
    TmpThrowIDS = items;
    Show();
}

void CUI_AutoThrowForm::Add(Cell source) {
    Form<CUI_PopInfo>()->PopInfoClose();  // it lies over the list
    const auto free = std::ranges::find(TmpThrowIDS, 0);
    // A free place holds 0, so an ID of 0 is turned away here along with items already listed.
    if (free == TmpThrowIDS.end() || std::ranges::count(TmpThrowIDS, source->ID())) return;
    Drop(free - TmpThrowIDS.begin(), source);
}

void CUI_AutoThrowForm::Drop(size_t index, Cell source) {
    // A cell of the panel itself means a move: the two places trade contents, and restrictions
    // aren't looked at. Dropping the first place on the third turns {5, 7, 0, 0, 0} into {0, 7, 5,
    // 0, 0}.
    if (const auto other = std::ranges::find(m_TmpThrowItemList, source); other != m_TmpThrowItemList.end()) {
        std::swap(TmpThrowIDS[index], TmpThrowIDS[other - m_TmpThrowItemList.begin()]);
        return Show();
    }
    const int restrictions = DataMgrs::ItemData->GetRestrict(source->ID());
    if (!Refuse({{(restrictions & kNoThrowing) != 0, kCannotThrow},
                 {m_sells && restrictions & ItemSale::kNoSale, kCannotSell}}))
        SetFormThrowID(index, source->ID());
}

void CUI_AutoThrowForm::SetFormThrowID(size_t index, uint16_t item) {
    // Clears the place where the item stood before, so that no item is listed twice. For item 0
    // this changes nothing, and the next line empties the place.
    std::ranges::replace(TmpThrowIDS, item, uint16_t{0});
    TmpThrowIDS[index] = item;
    Show();
}

void CUI_AutoThrowForm::Show() {
    for (size_t i = 0; i < TmpThrowIDS.size(); ++i) {
        const uint16_t item = TmpThrowIDS[i];
        item ? ShowItemIcon(m_CurThrowItemObjList[i], item, kIcon) : ShowNoIcon(m_CurThrowItemObjList[i]);
        if (m_TmpThrowItemList[i]) m_TmpThrowItemList[i]->ShowItem(item);
    }
}
