// The uses of items that change the character, or take it somewhere after a question.
#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CChangeBodyManager.h"
#include "client/chars/Cplayer.h"
#include "client/chars/looks/CUI_ChangeName.h"
#include "client/chars/looks/CUI_ChangeRoleForm.h"
#include "client/chars/looks/CUI_PlayerChangeColor.h"
#include "client/items/ItemUse.h"
#include "client/items/SlotLock.h"
#include "client/items/TEquip.h"

namespace {

using Use = const ItemUse&;
using enum UseStep;

constexpr int kSigil = 34196, kEmergency = 34164, kNewLook = 34648;
constexpr int kChangesBody = 66, kRenames = 201;  // abilities

// Puts the item's name between two texts; the marks around it colour the name red and then end the
// colour.
std::string AboutItem(int before, Use use, int after) {
    return gString::STR(before) + "[FF0000]" + DataMgrs::ItemData->GetName(use.id) + "[-]" +
           gString::STR(after);
}

// Takes the player to his or her spouse.
void UseSigil(Use use) {
    constexpr int kNotNow = 1300111, kNotMarried = 1300221, kUse = 1300223, kToGoToSpouse = 1300224;
    // A MarryId of 0 means that there is no spouse to go to.
    if (Refuse({{QZ::IsFighting(), kNotNow}, {use.player.MarryId == 0, kNotMarried}})) return;
    use.Ask(AboutItem(kUse, use, kToGoToSpouse), [](Use use) {
        use.CloseBag();  // he may be on the same map
        // Sent from the answer to the question, so nothing reaches the server before that. The
        // same holds for UseEmergency.
        use.Send(23, 113, {use.slot}, kHoldsAll);
    });
}

// Takes the player out of a fight.
void UseEmergency(Use use) {
    constexpr int kOnlyInFights = 40107;
    constexpr int kUse = 1500020, kReally = 1500021;
    // The reverse of the other items: this one needs a fight, and a War_Guest is turned away
    // although IsFighting is true for him.
    if (!QZ::IsFighting() || use.player.War_Style() == E_WarType::War_Guest) return Tell(kOnlyInFights);
    use.CloseBag();
    use.Ask(AboutItem(kUse, use, kReally),
            [](Use use) { Manager<CConnect>()->SedMessage(77, PacketWriter().Write<uint8_t>(use.slot)); });
}

void UseDye(Use use) {
    if (QZ::IsFighting()) return Tell(Texts::kInFight);
    use.CloseBag();
    // No message is sent from here; the form gets the slot and carries on with it.
    Form<CUI_PlayerChangeColor>()->UseItem(use.slot);
}

void UseNewLook(Use use) {
    constexpr int kUndressFirst = 50205;
    // An empty slot has the id 0, so a single worn item of any kind is enough to refuse.
    if (std::ranges::any_of(use.player.Equip, [](const auto& worn) { return worn->ID() != 0; }))
        return Tell(kUndressFirst);
    use.CloseBag();
    Form<CUI_ChangeRoleForm>()->SetFormTypeThenOpen(use.slot);
}

// The functions above are local to this file and are reached only through this table. Each row
// joins a step, a test for the item and the function to run; the test is an item id, a question to
// CItemDataManager, or an ability. Dyes are listed twice, under Special and under Request, so that
// both steps lead to the same form. A new use needs a row here, or it can't be found.
const ItemUses kUses{
    {First, kSigil, UseSigil},
    {Special, kEmergency, UseEmergency},
    {Special, &CItemDataManager::IsButiTool, UseDye},
    {General, kNewLook, UseNewLook},
    {General, ItemUses::Ability({kRenames}), [](Use use) { Form<CUI_ChangeName>()->UseItem(use.slot); }},
    {Request, &CItemDataManager::IsButiTool, UseDye},
    {Request, ItemUses::Ability({kChangesBody}),
     [](Use use) { Manager<CChangeBodyManager>()->UseChangeTool(use.slot); }},
};

}  // namespace
