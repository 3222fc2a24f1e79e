/*
 * Shows which vehicle from the car case stands on the aprons and lets the player change it.
 * AskToOpen notes the apron, and RevOpen shows the form once the server has answered. A tap goes
 * through SelectItem or StopShowing, which mark the choice at once and send it; the server's
 * messages fill ExhibitFurItem, from which CheckShowApronTraffic draws the aprons. The chosen
 * place is kept in CStorageManager, so it outlasts the form's closing.
 */
#include "client/household/storage/CUI_ApronForm.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/TExhibitFurItem.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/house/CUtensilManage.h"
#include "client/house/TGdUtensil.h"
#include "client/household/storage/CStorageManager.h"
#include "client/items/CThing.h"
#include "engine/draw/Sprite.h"

using Cell = Ref<CTCY_EquipImage>;

constexpr int kIsOnShow = 1300005, kIsPutAway = 1300006, kNoCarCase = 1300010;
constexpr int kPictureBox = 80;
constexpr float kStandsAt = -28;  // on the apron's picture

void CUI_ApronForm::AskToOpen(uint16_t furniture) {
    // Kept for SelectItem, since RevOpen reads no furniture from the answer.
    Furidx = furniture;
    Manager<CConnect>()->SedMessage(62, 55, PacketWriter().Write<uint16_t>(furniture));
}

void CUI_ApronForm::RevOpen(PacketReader& in) {
    const auto& all = Manager<CUtensilManage>()->FurnitureAry;
    if (std::ranges::none_of(all, CItemDataManager::IsCarCase, &rdRE_Furniture::ID)) return Tell(kNoCarCase);
    // The type has to be read before Appear, since OnAppearDo greys out places by it: with type 1
    // those from 3 on.
    FormType = in.Read<uint8_t>();
    Appear();
}

// Unlike RevExhibit this also sets the marked place, and it leaves FurIdx as it was.
void CUI_ApronForm::RevChoice(PacketReader& in) {
    TExhibitFurItem& shown = Manager<CUtensilManage>()->ExhibitFurItem;
    shown.idx = in.Read<int32_t>();
    shown.inApron = in.Read<uint8_t>();
    shown.ID = in.Read<uint16_t>();
    SetExhibit(shown.idx);
    CheckShowApronTraffic();
}

void CUI_ApronForm::RevExhibit(PacketReader& in) {
    // The player's number comes first in the packet, so it is read here although it is used only
    // near the end.
    const bool own = QZ::InGamePlayer()->IsMe(in.Read<int32_t>());
    TExhibitFurItem& shown = Manager<CUtensilManage>()->ExhibitFurItem;
    shown.idx = in.Read<int32_t>();
    shown.FurIdx = in.Read<uint16_t>();
    shown.ID = in.Read<uint16_t>();
    shown.inApron = 1;
    if (own) Tell(shown.idx ? kIsOnShow : kIsPutAway);
    CheckShowApronTraffic();
}

// The aprons in the house all get the same vehicle. A large picture is preferred, then the icon in
// a box of 80; with neither a large picture nor a vehicle the picture is emptied.
void CUI_ApronForm::CheckShowApronTraffic() {
    const int vehicle = Manager<CUtensilManage>()->ExhibitFurItem.ID;
    for (int furniture = 1; furniture <= CUtensilManage::kMost; ++furniture) {
        const auto piece = CUtensilManage::GetGdUtensilByFurIdx(furniture);
        if (!piece || !CItemDataManager::IsApronCase(piece->ID)) continue;
        const auto picture = piece->Extra("SprShow");
        if (!picture) continue;
        picture->SetPivot(Pivot::Bottom);
        picture->Object().SetPosition({0, kStandsAt, 0});
        if (const int large = DataMgrs::ItemData->GetLeftPicID(vehicle))
            ShowFurniturePicture(picture, large);
        else
            vehicle ? ShowItemIcon(picture, Limit<uint16_t>(vehicle), kPictureBox) : ShowNoIcon(picture);
    }
}

void CUI_ApronForm::OnCreateDo() {
    OnClick("Btn_Close", &CBaseForm::Disappear);
    m_cells = ItemCells::DoCreateGrids(Child("Items"), E_Itemkind::CarCaseSaveItem,
                                       gFurConst::MaxCarCaseKindNum, 1);
    if (!m_cells) return;
    m_cells->largeItemsSpread = false;
    m_cells->OnTap(Action<Cell>::To(this, &CUI_ApronForm::SelectItem));
}

void CUI_ApronForm::OnAppearDo() {
    if (!m_cells) return;
    for (const Cell& cell : m_cells->All()) {
        cell->canDrag = false;
        cell->SetReferenceThing(Manager<CStorageManager>()->CarCaseAt(cell->Index()));
        cell->SetGrayLockPicActive(CStorageManager::IsClosedPlace(FormType, cell->Index()));
    }
    // SetExhibit skips the cells while the form is hidden, so a choice stored meanwhile is marked
    // now.
    SetExhibit(Manager<CStorageManager>()->Exhibit);
}

void CUI_ApronForm::SelectItem(Cell cell) {
    const int place = cell->Index();
    if (CStorageManager::IsClosedPlace(FormType, place)) return;
    // A second tap on the marked vehicle takes it away, but only if the server has reported one on
    // show.
    if (place == Manager<CStorageManager>()->Exhibit && Manager<CUtensilManage>()->ExhibitFurItem.idx)
        return StopShowing(place);
    SetExhibit(place);
    Manager<CConnect>()->SedMessage(62, 49, PacketWriter().Write<uint16_t>(Furidx).Write<int32_t>(place));
}

void CUI_ApronForm::StopShowing(int place) {
    // CStorageManager calls this for each place it takes from the car case; only the one on show
    // matters.
    if (place != Manager<CStorageManager>()->Exhibit) return;
    SetExhibit(0);
    Manager<CConnect>()->SedMessage(62, 49, PacketWriter().Write<uint16_t>(place).Write<int32_t>(0, 0));
}

void CUI_ApronForm::SetExhibit(int place) {
    Manager<CStorageManager>()->Exhibit = place;
    // By now the place is stored, which is all that is needed while the form is hidden or has no
    // cells.
    if (!Visible() || !m_cells) return;
    for (const Cell& cell : m_cells->All()) cell->DoSwitchSelectionShow(cell->Index() == place);
    const Cell chosen = m_cells->At(place);
    const auto picture = Child<Sprite>("SprShow");
    chosen && chosen->ID() ? ShowItemIcon(picture, chosen->ID(), kPictureBox) : ShowNoIcon(picture);
}
