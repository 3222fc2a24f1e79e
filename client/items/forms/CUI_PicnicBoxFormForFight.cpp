/*
 * Shows the food of a picnic box in a fight and makes the chosen one the item to use. Open sends
 * the player to the ordinary box form outside a fight; within one it notes the box's bag slot on
 * the player and shows this form. A tap on a cell opens the info box, whose use button leads to
 * DoUseFood, which checks everything again and passes the food to the fight screen.
 */
#include "client/items/forms/CUI_PicnicBoxFormForFight.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/types/gSpecialItem.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/fight/CFightManager.h"
#include "client/fightui/CFightUI.h"
#include "client/hud/E_PopInfoShowkind.h"
#include "client/items/CThingManage.h"
#include "client/items/ItemUse.h"
#include "client/items/forms/BoxForms.h"
#include "client/items/forms/CTCY_EquipImage.h"
#include "client/items/forms/ItemCells.h"

using gSpecialIDConst::PicnicBoxID;

namespace {

constexpr int kLines = 3, kPerLine = 5;
constexpr float kAside = 214;
constexpr uint8_t kFromPicnicBox = 1;
constexpr int kNotNow = 60045;

void Open(const ItemUse& use) {
    use.CloseBag();
    if (!QZ::IsFighting()) return Form<CUI_PicnicBoxForm>()->Open(use.slot);
    // DoUseFood looks the box up by this slot, so it has to be set before the form can be used.
    use.player.m_iPicnicBoxItemIdx = use.slot;
    Form<CUI_PicnicBoxFormForFight>()->Appear();
}

const ItemUses kUses{{UseStep::General, PicnicBoxID, Open}};

}  // namespace

void CUI_PicnicBoxFormForFight::OnCreateDo() {
    OnClick("Btn_Close", &CUI_PicnicBoxFormForFight::Disappear);
    const auto cells =
        ItemCells::DoCreateGrids(Child("parent_Storages"), E_Itemkind::PicnicBoxItem, kLines * kPerLine, 1);
    if (!cells) return;
    cells->largeItemsSpread = false;
    cells->OnTap(Action<Ref<CTCY_EquipImage>>::To(this, &CUI_PicnicBoxFormForFight::CallShowPopInfo));
    for (const auto& cell : cells->All()) {
        constexpr float kSide = CTCY_EquipImage::kSide;
        // Index counts from 1. Cell 1 gives i = 0 and lands at column -2, row 1, the top left;
        // cell 8 lands at 0, 0; cell 15 at 2, -1, the bottom right.
        const int i = cell->Index() - 1;
        cell->Object().SetPosition(
            {kSide * (i % kPerLine - kPerLine / 2), kSide * (kLines / 2 - i / kPerLine), 0});
        cell->canDrag = false;
    }
}

void CUI_PicnicBoxFormForFight::OnAppearDo() {
    // Without a fight screen the side found last time stays.
    if (const auto screen = CFightUI::Instance())
        m_playerIsLeft = screen->PlayerPartyKind() == E_FightPartyKind::Left;
    FShowObj()->SetPosition({m_playerIsLeft ? kAside : -kAside, 0, 0});
}

void CUI_PicnicBoxFormForFight::CallShowPopInfo(Ref<CTCY_EquipImage> cell) {
    // The food's ID is bound now, when the box opens, so that DoUseFood can tell whether the cell
    // has come to hold something else since.
    cell->ShowInfo(E_PopInfoShowkind::PicnicBoxForFight, /*onRight=*/!m_playerIsLeft,
                   {.use = Callback::To(this, &CUI_PicnicBoxFormForFight::DoUseFood, cell, cell->ID())});
}

void CUI_PicnicBoxFormForFight::DoUseFood(Ref<CTCY_EquipImage> cell, uint16_t shown) {
    const auto player = QZ::InGamePlayer();
    const auto screen = CFightUI::Instance();
    if (!player || !screen || !Visible()) return;
    if (Manager<CFightManager>()->FFWarType() == E_FWSType::FWS_WorldBossFight) return Tell(kNotNow);
    // The info box may have stood for a while. The noted slot must still hold a picnic box and the
    // cell the same food, or the tap is dropped without a text.
    if (CThingManage::IdAt(player->m_iPicnicBoxItemIdx) != PicnicBoxID || !cell || cell->ID() != shown)
        return;
    // Any kind other than 0 means the food is already taken for something, so it can't be chosen
    // twice.
    if (cell->Thing()->SelectedKind()) return Tell(CThingManage::kBusyText);  // eaten in this round
    screen->SetCurrentUseItem(cell->Index(), shown, kFromPicnicBox);
    Disappear();
}
