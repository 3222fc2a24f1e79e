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
#include "client/items/ItemUse.h"
#include "client/items/SlotLock.h"
#include "client/items/forms/CUI_ItemForm.h"

using namespace gSpecialItem;
using gString::STR;

namespace {

using Use = const ItemUse&;

// The answer counts only while the item lies in its slot, and the pet is there.
void Choose(Use use, const std::string& prompt, std::vector<std::string> choices,
            std::function<void(Use, int)> chosen, Callback closed = {}) {
    // For a pet both conditions must hold; for the player the second one is an empty Subject.
    const Subject about = Both(SameThing(use.slot), use.pet ? SameObject(use.pet) : Subject());
    const auto select = Action<int>::Do(&use.player, [use, chosen](int choice) { chosen(use, choice); });
    Form<TSe_TalkMsgFormPlus>()->showMsg(
        While(about, select), closed ? closed : Callback::Do(&use.player, [] {}), prompt, std::move(choices));
}

// --- Forgetting

constexpr int kForPets = 100;  // codes above are a pet's, and tell the amount
constexpr int kTooLow = 80616;
constexpr int kGoneForGood = 80615, kSameTwice = 72124, kIsHighest = 1400202, kPet = 73094, kLowers = 73092,
              kRaises = 73093, kReally = 72154, kLowestForPet = 72125, kLowerPets = 72152, kRaisePets = 72153,
              kLowerWhich = 80613, kOnlyForPlayer = 80612, kTurnToPet = 72123, kPetIsTooYoung = 40106,
              kNotForMercenaries = 50084;

// A pet's code carries its amount: 110 gives 110 - 100 = 10 points. For the player it is one point
// per use.
int Amount(Use use) { return use.pet ? Items().IsForgetItem(use.id) - kForPets : 1; }

int Value(Use use, int stat) {
    const E_AttrKind kind = BaseStats::kAll[stat].kind;
    return use.pet ? use.pet->GetAttr(kind) : use.player.GetAttr(kind);
}

// The value without the bonus that comes from potential, and never below 0. The limits for
// lowering and raising are checked against this, while the question shows the full Value.
int OwnValue(Use use, int stat) {
    const int potential = use.pet ? use.pet->PotentialEnergy : use.player.PotentialEnergy;
    return std::max(Value(use, stat) - BaseStats::PotentialBonus(potential), 0);
}

void ChooseStat(Use use, int prompt, std::function<void(Use, int)> chosen) {
    constexpr int kStrength = 80620, kConstitution = 80621, kIntelligence = 80622, kWisdom = 80623,
                  kAgility = 80624;
    // The answer is the index into this list. It is used as `stat` in BaseStats::kAll and in the
    // `born` array of LowerPets, so the order must stay the same in all three. Closing the choice
    // brings back the bag, which UseIsForgetItem has shut.
    Choose(use, STR(prompt),
           {STR(kStrength), STR(kConstitution), STR(kIntelligence), STR(kWisdom), STR(kAgility)},
           std::move(chosen), Callback::To(Form<CUI_ItemForm>(), &CBaseForm::Appear));
}

void LowerPlayers(Use use, int stat) {
    if (OwnValue(use, stat) < Amount(use)) return Tell(kTooLow);
    // The message counts attributes from 1, the code from 0: strength is 0 here and goes out as 1.
    use.Ask(STR(kGoneForGood), [stat](Use use) { use.Send(23, 83, {use.slot, 1, 0, stat + 1}, kHoldsAll); });
}

void RaisePets(Use use, int lowered, int raised) {
    // Looked at again in each step, because a fight may begin while a choice is open.
    if (QZ::IsFighting()) return;
    if (raised == lowered) return Tell(kSameTwice);
    // The bonus is left out on both sides, hence Most(0) and not Most of the pet's potential.
    if (OwnValue(use, raised) + Amount(use) > BaseStats::Most(0)) return Tell(kIsHighest);
    const auto line = [&](int text, int stat, int change) {
        return Format("{0}{1}）：{2}->{3}\n", STR(text), BaseStats::kAll[stat].name, Value(use, stat),
                      Value(use, stat) + change);
    };
    use.Ask(STR(kPet) + ": " + use.pet->Name.Shown() + "\n" + line(kLowers, lowered, -Amount(use)) +
                line(kRaises, raised, Amount(use)) + STR(kReally),
            [=](Use use) {
                // The server gets the pet's m_byIndex, not its place in the line. Both attributes
                // are counted from 1.
                use.Send(23, 85, {use.slot, 1, use.pet->m_byIndex, lowered + 1, raised + 1}, kHoldsAll);
            });
}

// A pet keeps at least half of what its kind is born with.
void LowerPets(Use use, int stat) {
    // Without an entry for the pet's kind its inborn values are unknown, so nothing happens.
    if (QZ::IsFighting() || !DataMgrs::NpcData->FindOne(use.pet->ID).ID) return;
    const COneNpcData& npc = DataMgrs::NpcData->FindOne(use.pet->ID);
    const int born[] = {npc.Stg, npc.Con, npc.Int, npc.Wis, npc.Agi},
              left = OwnValue(use, stat) - Amount(use);
    if (left < 0) return Tell(kTooLow);
    // The half is rounded down: born with 25, a pet must keep 12. From an own value of 22 it may
    // lose 10, from 21 it may not.
    if (left < born[stat] / 2) return Tell(kLowestForPet);
    ChooseStat(use, kRaisePets, [stat](Use use, int raised) { RaisePets(use, stat, raised); });
}

void UseIsForgetItem(Use use) {
    constexpr int kLeastLevel = 20;
    const int code = Items().IsForgetItem(use.id);
    // Only codes that end in 1, 10 or 50 go on. That also drops 0 and 100, so the comparisons with
    // kForPets below need not care about equality.
    if (code % kForPets != 1 && code % kForPets != 10 && code % kForPets != 50) return;
    if (code < kForPets && use.pet) return Tell(kOnlyForPlayer);
    if (code > kForPets && !use.pet) return Tell(kTurnToPet);
    if (use.pet && use.pet->TrueLv() < kLeastLevel) return Tell(kPetIsTooYoung, kLeastLevel);
    if (use.pet && DataMgrs::NpcData->IsMercenary(use.pet->ID)) return Tell(kNotForMercenaries);
    use.CloseBag();
    // The player has one choice to make, which attribute to lower. A pet has two: LowerPets opens
    // the second one, for the attribute that RaisePets raises.
    use.pet ? ChooseStat(use, kLowerPets, LowerPets) : ChooseStat(use, kLowerWhich, LowerPlayers);
}

// --- The locator

constexpr uint16_t kLocators[] = {SpItem_GPS, SpItem_GPS2, SpItem_GPS3};
constexpr int kNotInBag = 73058, kWith = 73059, kMake = 73060, kInto = 73061, kUse = 40314, kUpgrade = 73130;

void ChoiceGPSLvup(Use use, int choice) {
    if (QZ::IsFighting() || !CThingManage::CheckFree(use.slot)) return;
    // Choice 0 turns the first locator into the second, choice 1 the second into the third.
    // UseGPSUpgrade offers just these two, so choice + 1 stays inside kLocators.
    const uint16_t present = kLocators[choice], next = kLocators[choice + 1];
    int slot = CThingManage::SearchIDX(present, 1);
    // Passes over locators that a form holds, and searches on from the slot behind each. With slot
    // 0 there is none left to take.
    while (slot && CThingManage::IsClientLockCheck(slot, true))
        slot = CThingManage::SearchIDX(present, slot + 1);
    if (!slot) return Tell(STR(kNotInBag) + Items().GetName(present));
    if (!CThingManage::HasRoomFor(next)) return Tell(Texts::kBagHasNoRoom);
    // The question depends on both items, the card and the locator, since the request names both
    // slots.
    Ask(STR(kWith) + Items().GetName(use.id) + STR(kMake) + Items().GetName(present) + STR(kInto) +
            Items().GetName(next),
        Both(SameThing(use.slot), SameThing(slot)),
        Callback::Do(&use.player, [use, slot] { use.Send(74, 4, {use.slot, slot}); }));
}

void UseGPSUpgrade(Use use) {
    if (QZ::IsFighting() || !CThingManage::CheckFree(use.slot)) return;
    Choose(use, STR(kUse) + Items().GetName(use.id),
           {Items().GetName(kLocators[0]) + STR(kUpgrade), Items().GetName(kLocators[1]) + STR(kUpgrade)},
           ChoiceGPSLvup);
    use.CloseBag();
}

// Constructing this object adds the rows to the shared table; nothing else has to refer to it.
const ItemUses kUses{
    {UseStep::Request, &CItemDataManager::IsForgetItem, UseIsForgetItem},
    {UseStep::Request, SpItem_MemoryCard, UseGPSUpgrade},
};

}  // namespace
