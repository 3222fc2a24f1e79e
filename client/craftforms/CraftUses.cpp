// The items that open the crafting forms.
#include "client/base/app/QZ.h"
#include "client/base/types/gSpecialItem.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/craftforms/CUI_ComPoundForm.h"
#include "client/craftforms/CUI_ConfuseStoneForm.h"
#include "client/craftforms/CUI_DismantleForm.h"
#include "client/craftforms/CUI_EquipStrong.h"
#include "client/craftforms/CUI_EquipmentInheritFurnaceForm.h"
#include "client/craftforms/CUI_SewingKitForm.h"
#include "client/craftforms/CUI_SmithingForm.h"
#include "client/craftforms/LookBoxes.h"
#include "client/items/ItemUse.h"

namespace {

using namespace gSpecialIDConst;
using namespace gSpecialItem;
using enum UseStep;
using Use = const ItemUse&;

// T needs a SetFormTypeThenOpen that takes the bag slot of the used item. Unlike the handlers
// below, this leaves the bag alone.
template <class T>
void Open(Use use) {
    Form<T>()->SetFormTypeThenOpen(use.slot);
}

void OpenCompoundForm(Use use) {
    // Checked before the bag is closed, so a refusal in a fight changes nothing on the screen.
    if (QZ::IsFighting()) return Tell(Texts::kInFight);
    use.CloseBag();
    Form<CUI_ComPoundForm>()->OpenWithSpar(use.slot);
}

void UseEnhanceItem(Use use) {
    // Passes the item's id, not its slot: these are the ids that EnhanceItemFor returns for a
    // fitting target.
    Form<CUI_EquipStrong>()->Toggle(use.id);
    use.CloseBag();
}

void UseDismantle(Use use) {
    // The slot is passed here, since it names one particular tool in the bag.
    Form<CUI_DismantleForm>()->Toggle(use.slot);
    use.CloseBag();
}

void UseConfuseStone(Use use) { Form<CUI_ConfuseStoneForm>()->ToggleWithStone(use.slot); }

// A row picks its items by a list of ids, a single id or a test of CItemDataManager, and ends with
// the handler to run. The table takes effect by being constructed; nothing here calls it by name.
const ItemUses kUses{
    {Special, {ConfuseStoneID, ConfuseStoneID2, ConfuseStoneID3}, UseConfuseStone},
    {Special, {EquipStrongHand, EquipStrongShoe, EquipStrongZeus}, UseEnhanceItem},
    {Special, &CItemDataManager::IsMagicSpar, OpenCompoundForm},
    {General, {HussifID, WeaponMoldID}, Open<CUI_SewingKitForm>},
    {General, {EquipmentInheritID, DamagedEquipmentInheritID}, Open<CUI_EquipmentInheritFurnaceForm>},
    {General, MagicBoxID, Open<CUI_MagicBox>},
    {General, SeparateBox, Open<CUI_SeparateBox>},
    {General, &CItemDataManager::IsReinforceItem,
     [](Use use) { Form<CUI_SmithingForm>()->Toggle(use.slot); }},
    {Request, {SpItem_Plier, SpItem_Pincer, SpItem_Plier2}, UseDismantle},
};

}  // namespace
