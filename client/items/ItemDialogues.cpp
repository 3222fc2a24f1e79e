// Items that lead through choices before they are used: those that move points from one attribute to another,
// and the card that improves a locator.
#include "client/actions/CFollowNpc.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/Lookups.h"
#include "client/base/types/gSpecialItem.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/items/BaseStats.h"
#include "client/items/CThingManage.h"
#include "client/items/ChosenThing.h"
#include "client/items/ItemUse.h"
#include "client/items/forms/CUI_ItemForm.h"

using namespace gSpecialItem;
using gString::STR;

namespace {

using Use = const ItemUse&;

// The answer counts only while the item lies in its slot, and the pet is there.
void Choose(Use use, const std::string& prompt, std::vector<std::string> choices,
            std::function<void(Use, int)> chosen, Callback closed = {}) {
    const Subject about = Both(SameThing(use.slot), use.pet ? SameObject(use.pet) : Subject());
    const auto select = Action<int>::Do(&use.player, [use, chosen](int choice) { chosen(use, choice); });
    Form<TSe_TalkMsgFormPlus>()->showMsg(
        While(about, select), closed ? closed : Callback::Do(&use.player, [] {}), prompt, std::move(choices));
}

// --- Forgetting

constexpr int kForPets = 100;  // codes above are a pet's, and tell the amount
constexpr int kTooLow = 80616;

int Amount(Use use) { return use.pet ? Items().IsForgetItem(use.id) - kForPets : 1; }

int Value(Use use, int stat) {
    const E_AttrKind kind = BaseStats::kAll[stat].kind;
    return use.pet ? use.pet->GetAttr(kind) : use.player.GetAttr(kind);
}

int OwnValue(Use use, int stat) {
    const int potential = use.pet ? use.pet->PotentialEnergy : use.player.PotentialEnergy;
    return std::max(Value(use, stat) - BaseStats::PotentialBonus(potential), 0);
}

void ChooseStat(Use use, int prompt, std::function<void(Use, int)> chosen) {
    Choose(use, STR(prompt), {STR(80620), STR(80621), STR(80622), STR(80623), STR(80624)}, std::move(chosen),
           Callback::To(Form<CUI_ItemForm>(), &CBaseForm::Appear));
}

void LowerPlayers(Use use, int stat) {
    if (OwnValue(use, stat) < Amount(use)) return Tell(kTooLow);
    use.Ask(STR(80615), [stat](Use use) { use.Send(23, 83, {use.slot, 1, 0, stat + 1}); });
}

void RaisePets(Use use, int lowered, int raised) {
    if (QZ::IsFighting()) return;
    if (raised == lowered) return Tell(72124);
    if (OwnValue(use, raised) + Amount(use) > BaseStats::Most(0)) return Tell(1400202);
    const auto line = [&](int text, int stat, int change) {
        return Format("{0}{1}）：{2}->{3}\n", STR(text), BaseStats::kAll[stat].name, Value(use, stat),
                      Value(use, stat) + change);
    };
    use.Ask(STR(73094) + ": " + use.pet->Name.Shown() + "\n" + line(73092, lowered, -Amount(use)) +
                line(73093, raised, Amount(use)) + STR(72154),
            [=](Use use) {
                use.Send(23, 85, {use.slot, 1, use.pet->m_byIndex, lowered + 1, raised + 1});
            });
}

// A pet keeps at least half of what its kind is born with.
void LowerPets(Use use, int stat) {
    if (QZ::IsFighting() || !DataMgrs::NpcData->FindOne(use.pet->ID).ID) return;
    const COneNpcData& npc = DataMgrs::NpcData->FindOne(use.pet->ID);
    const int born[] = {npc.Stg, npc.Con, npc.Int, npc.Wis, npc.Agi},
              left = OwnValue(use, stat) - Amount(use);
    if (left < 0) return Tell(kTooLow);
    if (left < born[stat] / 2) return Tell(72125);
    ChooseStat(use, 72153, [stat](Use use, int raised) { RaisePets(use, stat, raised); });
}

void UseIsForgetItem(Use use) {
    constexpr int kLeastLevel = 20;
    const int code = Items().IsForgetItem(use.id);
    if (code % kForPets != 1 && code % kForPets != 10 && code % kForPets != 50) return;
    if (code < kForPets && use.pet) return Tell(80612);
    if (code > kForPets && !use.pet) return Tell(72123);
    if (use.pet && use.pet->TrueLv() < kLeastLevel) return Tell(40106, kLeastLevel);
    if (use.pet && DataMgrs::NpcData->IsMercenary(use.pet->ID)) return Tell(50084);
    use.CloseBag();
    use.pet ? ChooseStat(use, 72152, LowerPets) : ChooseStat(use, 80613, LowerPlayers);
}

// --- The locator

constexpr uint16_t kLocators[] = {SpItem_GPS, SpItem_GPS2, SpItem_GPS3};

void ChoiceGPSLvup(Use use, int choice) {
    if (QZ::IsFighting() || !CThingManage::CheckFree(use.slot)) return;
    const uint16_t present = kLocators[choice], next = kLocators[choice + 1];
    int slot = CThingManage::SearchIDX(present, 1);
    while (slot && CThingManage::IsClientLockCheck(slot, true))
        slot = CThingManage::SearchIDX(present, slot + 1);
    if (!slot) return Tell(STR(73058) + Items().GetName(present));
    if (!CThingManage::FindEmpty(next)) return Tell(Texts::kBagHasNoRoom);
    Ask(STR(73059) + Items().GetName(use.id) + STR(73060) + Items().GetName(present) + STR(73061) +
            Items().GetName(next),
        Both(SameThing(use.slot), SameThing(slot)), Callback::Do(&use.player, [use, slot] {
            use.Send(74, 4, {use.slot, slot});
        }));
}

void UseGPSUpgrade(Use use) {
    if (QZ::IsFighting() || !CThingManage::CheckFree(use.slot)) return;
    Choose(use, STR(40314) + Items().GetName(use.id),
           {Items().GetName(kLocators[0]) + STR(73130), Items().GetName(kLocators[1]) + STR(73130)},
           ChoiceGPSLvup);
    use.CloseBag();
}

const ItemUses kUses{
    {UseStep::Request, &CItemDataManager::IsForgetItem, UseIsForgetItem},
    {UseStep::Request, SpItem_MemoryCard, UseGPSUpgrade},
};

}  // namespace
