// The items by which the player and his pets grow.
#include "client/base/app/Managers.h"
#include "client/base/ui/UIHandle.h"
#include "client/growth/CHangingNetManager.h"
#include "client/growth/CPetCareerManager.h"
#include "client/growth/CPotentialEnergyManager.h"
#include "client/growth/CUI_CareerForm.h"
#include "client/growth/CUI_PotentialEnergyForm.h"
#include "client/growth/CUpgradeAbilityManage.h"
#include "client/items/ItemUse.h"

namespace {

using Use = const ItemUse&;
constexpr int kCareerStaff = 34018;

// Each row joins a step, what picks the item (one ID, a test or a set of abilities) and the
// action. The table is a static object, so managers and forms are looked up inside the actions,
// when an item is used, and not while the table is built.
const ItemUses kUses{
    {UseStep::Special, CHangingNetManager::kDoll,
     [](Use use) { CHangingNetManager::C_GSSendUseWoodManItem(use.slot); }},
    {UseStep::General, &CItemDataManager::IsAbilityUpgradeItem,
     [](Use use) { Manager<CUpgradeAbilityManage>()->UseAbilityUpgradeItem(use.slot, use.order != 0); }},
    {UseStep::General, kCareerStaff,
     [](Use use) {
         // Only the slot goes on; use.order has no effect on this item.
         Form<CUI_CareerForm>()->StaffOpen(use.slot);
         ItemUse::CloseBag();
     }},
    {UseStep::Request, &CPotentialEnergyManager::IsMaterial,
     [](Use use) {
         // Here the order goes along with the slot, while the row for ability items only tells 0
         // from the rest.
         Form<CUI_PotentialEnergyForm>()->Open(use.slot, use.order);
         ItemUse::CloseBag();
     }},
    {UseStep::Request, ItemUses::Ability({CPetCareerManager::kGrowthItem, CPetCareerManager::kNoGrowItem}),
     [](Use use) { Manager<CPetCareerManager>()->UseTranPetItem(use); }},
};

}  // namespace
