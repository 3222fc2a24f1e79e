/*
 * Pairs one item with one stone and sends both off in a single request. A tap arrives in Choose,
 * which takes enhancing tools as the stone and anything else as the item, while ToggleWithWorn
 * brings in a worn piece along with its owner. Both ways end in SetSelectItem, which vets the
 * item. OnLateFrame redraws the crystal, the button and the fires when the choice or the item's
 * spar has changed. CheckClickUse puts the question about binding, and DoUse checks again before
 * it sends.
 */
#include "client/craftforms/CUI_ConfuseStoneForm.h"

#include "client/base/app/Managers.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gItemConst.h"
#include "client/base/ui/Refusals.h"
#include "client/craftforms/CraftRules.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "engine/input/WidgetEvents.h"

namespace {

constexpr int kFires = 16;
constexpr int kNotForThis = 1400206, kNotForGuns = 1400204, kChooseItem = 1400292, kChooseStone = 1400293,
              kAtHighest = 40390;

bool Refuses(uint16_t id) {
    const CItemDataManager& items = *DataMgrs::ItemData;
    return Refuse(
        {{items.IsShopWeapon(id) || items.IsCanCompound(id), kNotForThis},
         {!items.IsEquipItemId(id), CraftForm::kOnlyEquipment},
         {items.GetKind(id) == CraftRules::kGun, kNotForGuns},
         {items.GetFitType(id) == gItemFitType::EquipSpecial && !CraftRules::IsCape(id), kNotForThis}});
}

}  // namespace

// TriggerAppear may just as well have hidden the form, so the stone is chosen only if it shows
// now.
void CUI_ConfuseStoneForm::ToggleWithStone(int slot) {
    TriggerAppear();
    if (Visible()) Choose(slot);
}

void CUI_ConfuseStoneForm::ToggleWithItem(int slot) {
    TriggerAppear();
    if (!Visible()) return;
    Choose(slot);
    m_opensInfo = true;
}

void CUI_ConfuseStoneForm::ToggleWithWorn(ChosenThing piece, int owner) {
    TriggerAppear();
    if (!Visible() || !piece) return;
    // The old item goes first, since SetSelectItem leaves m_item alone when it refuses. Otherwise
    // a bag item could stay behind with m_isWorn set, and its slot would be sent as a worn place.
    m_item = {};
    m_isWorn = true;
    m_owner = static_cast<uint8_t>(owner);
    SetSelectItem(piece);
    m_opensInfo = true;
}

void CUI_ConfuseStoneForm::OnCreateDo() {
    CreateBench(/*canDrag=*/false);
    m_itemCell = ShowIn("item", m_item);
    m_crystal = BenchCell("crystal");
    OnSpend("Btn_determine", &CUI_ConfuseStoneForm::CheckClickUse);
}

// A stone replaces only the stone. Any other tap empties the item cell first, so a refused thing
// leaves it empty. The test of tapped must stay in front of Refuse, whose rows read the thing.
void CUI_ConfuseStoneForm::Choose(int slot) {
    const ChosenThing tapped(slot);
    if (CItemDataManager::EnhanceToolKind(tapped.ID())) {
        if (!Refuse({{HasOtherSpar(), kHasSpar}})) m_stone = tapped;
        return;
    }
    m_item = {};
    m_isWorn = false;
    m_owner = 0;
    if (tapped && !Refuse({{tapped.Thing()->SelectedKind(), CThingManage::kBusyText},
                           {!CThingManage::ThingIsIdle(slot), Refusal::kSilently}}))
        SetSelectItem(tapped);
}

// An item with a spar of another kind is still accepted, so that it can be looked at, but the
// stone is dropped.
void CUI_ConfuseStoneForm::SetSelectItem(ChosenThing item) {
    if (Refuses(item.ID())) return;
    m_item = item;
    if (Refuse({{HasOtherSpar(), kHasSpar}})) m_stone = {};
}

bool CUI_ConfuseStoneForm::HasOtherSpar() const {
    const uint16_t spar = m_item ? m_item.Thing()->MagicSparId : 0;
    return spar && !CItemDataManager::IsConfuseStoneID(spar);
}

void CUI_ConfuseStoneForm::OnLateFrame() {
    // The flag is cleared only once the cell exists, so a request made before the form is built
    // waits for it.
    if (m_itemCell && std::exchange(m_opensInfo, false)) ShowItemInfo();
    if (!Visible() || !m_crystal) return;
    const uint16_t spar = m_item ? m_item.Thing()->MagicSparId : 0;
    // The spar is watched beside the item because it can change while the item stays the same.
    if (!m_shown.Changed(m_crystal, m_item.Thing(), spar, m_stone.Thing())) return;
    // A spar of another kind shows in the stone's place, as it is what keeps stones away.
    m_crystal->ShowItem(HasOtherSpar() ? spar : 0, 1);
    if (!HasOtherSpar()) m_crystal->SetReferenceThing(m_stone.Thing());
    if (const auto button = Child<Button>("Btn_determine"))
        button->SetNormalTint(HasOtherSpar() ? button->DisabledTint() : Color());
    FreshAllFireEffect();
}

// A big fire for each level, and a small one for the next.
void CUI_ConfuseStoneForm::FreshAllFireEffect() {
    const uint16_t spar = m_item ? m_item.Thing()->MagicSparId : 0;
    // Without an item the level is -1, so that not even the first small fire burns. Level 5 lights
    // big fires 1 to 5 and small fire 6, and level 16 leaves no small one. For another spar the
    // level is divided by 3 and rounded down: 17 gives 5.
    const int level = !m_item          ? -1
                      : HasOtherSpar() ? DataOf(spar).Level / 3
                                       : CItemDataManager::IsConfuseStoneID(spar);
    for (int fire = 1; fire <= kFires; ++fire) {
        g_Func::SetGOActive(Child(Format("Parent_Fire{0}/Big", fire)), fire <= level);
        g_Func::SetGOActive(Child(Format("Parent_Fire{0}/Small", fire)), fire == level + 1);
    }
}

void CUI_ConfuseStoneForm::CheckClickUse() {
    if (Refuse({{HasOtherSpar(), kHasSpar}, {!m_stone, kChooseStone}, {!m_item, kChooseItem}})) return;
    AskIfItBinds(m_isWorn ? 0 : m_item.Slot(), {m_item.Thing(), m_stone.Thing()},
                 Callback::To(this, &CUI_ConfuseStoneForm::DoUse));
}

void CUI_ConfuseStoneForm::DoUse() {
    // The choice may have changed while the question was open.
    if (!m_item || !m_stone) return;
    if (CItemDataManager::IsConfuseStoneID(m_item.Thing()->MagicSparId) == kFires) return Tell(kAtHighest);
    // Only one of the two places is filled: a bag item in slot 12 sends 12 and worn place 0, a
    // piece worn at place 3 sends slot 0 and 3.
    const uint8_t slot = m_isWorn ? 0 : m_item.Slot(), wornPlace = m_isWorn ? m_item.Slot() : 0;
    m_request.Send(23, 127, PacketWriter().Write<uint8_t>(slot, m_stone.Slot(), wornPlace, m_owner));
    ShowItemInfo();
}

void CUI_ConfuseStoneForm::LetLevelBeRead() { WidgetEvents::LetRead(Child("Btn_determine")); }

void CUI_ConfuseStoneForm::ShowItemInfo() {
    if (Visible() && m_itemCell) m_itemCell->onTap(m_itemCell);
}
