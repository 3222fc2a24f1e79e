// The uses of items that need no form of another feature.
#include "client/actions/CFollowNpc.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/rules/LevelRules.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/Bits.h"
#include "client/base/types/gSpecialItem.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/items/CThingManage.h"
#include "client/items/ItemUse.h"
#include "client/items/SlotLock.h"
#include "client/social/wedding/CUI_BlessBallon.h"

using namespace gSpecialIDConst;
using namespace gSpecialItem;
using gString::STR;

namespace {

using Table = CItemDataManager;
using Use = const ItemUse&;
using Outcome = ItemUses::Outcome;
using enum ItemUses::Outcome;
using enum UseStep;
// A using-declaration can't bring a class member into a namespace, so constants give Refuse and
// Ability their short names here.
constexpr auto Refuse = ItemUses::Refuse;
constexpr auto Ability = ItemUses::Ability;

constexpr int kNotWhileFighting = 1300104, kNotNow = 1300111, kBagFull = 90345, kNoUse = 80591,
              kOnlyForPets = 80600, kIsFull = 80601;
constexpr int kNotInHouse = 1400232, kNotForPets = 1200025;

// Reads from the pet when the use has one and from the player otherwise, so the checks below serve
// both with one comparison.
int Attr(Use use, E_AttrKind kind) { return use.pet ? use.pet->GetAttr(kind) : use.player.GetAttr(kind); }
bool InHouse(Use use) { return gGameRuleFunc::IsFurSysSceneNum(use.player.SceneNum()); }
// For rows that must name a handler although the item does nothing by itself at that step.
void Nothing(Use) {}

// Tells the player about a full bag itself, so callers add no text of their own and should ask
// only where that text is wanted.
bool HasRoom() {
    const bool has = CThingManage::GetEmptyGridCount() > 0;
    if (!has) Tell(kBagFull);
    return has;
}

// --- Before anything else

Outcome UseWizardly(Use use) {
    constexpr int kNoItems = 4;
    if (!QZ::IsFighting()) return Refuse(kNotNow);
    // LimitType is a set of bits, and only the one worth 4 counts here: 6 & 4 gives 4 and settles
    // the use without a text, while 3 & 4 gives 0 and lets it go on.
    return DataMgrs::SceneData->FindOne(use.player.SceneNum()).LimitType & kNoItems ? Settled : GoOn;
}

void UseTimeCloak(Use use) {
    constexpr int kMakesNothing = 1300127;
    if (QZ::IsFighting()) return Tell(kNotNow);
    // The cloak works on something that is being made, so without a MakingThingIdx there is
    // nothing to send and the player is told instead.
    use.player.MakingThingIdx ? use.Send(23, 108, {use.slot}) : Tell(kMakesNothing);
}

void UseStopExp(Use use) {
    constexpr int kCountAgain = 1200714, kStopCounting = 1200712;
    if (QZ::IsFighting()) Tell(Texts::kInFight);
    const bool stopped = use.player.IsUseStopExp;
    // The state is captured by value, so the answer fits the question that was asked even if the
    // flag changes meanwhile. Slot 0 in the request means counting again, a real slot means
    // stopping.
    use.Ask(STR(stopped ? kCountAgain : kStopCounting),
            [stopped](Use use) { use.Send(23, 110, {stopped ? 0 : use.slot}); });
}

// A ticket for the other kind of training ends the one that runs.
Outcome UseTrainingTicket(Use use) {
    constexpr int kEndFirstKind = 2000160, kEndSecondKind = 2000161;
    const int running = use.player.TrainingKind;
    // The kinds that exclude each other are 1 and 2, so a sum of 3 means that the ticket is for
    // the other one: 1 running and a ticket of 2 asks first, 1 and 1 makes 2 and goes on. With
    // nothing running there is nothing to end, whatever the sum.
    if (running + Table::IsTrainingTicket(use.id) != 3 || running == 0) return GoOn;
    use.Ask(STR(running == 1 ? kEndFirstKind : kEndSecondKind),
            [](Use use) { CThingManage::SedUseItem(use.slot, 1, use.order); });
    // The question is still open at this point. The use counts as settled because only the
    // callback above sends the request, and going on would use the ticket without an answer.
    return Settled;
}

// --- Bags, boxes and chests

// With a full bag the server still finds room where the box was.
void OpenAnyway(Use use, int keySlot) {
    // Called for its text only: the result is dropped on purpose, and the request goes out with a
    // full bag too.
    HasRoom();
    use.Open(75, {use.slot, keySlot});
}

void OpenChest(Use use) {
    constexpr int kNeedsGoldenKey = 1400201;
    // 0 means that no key was found. It is also what the boxes without a lock pass to OpenAnyway
    // as their key slot.
    const int key = CThingManage::FindGoldenKey();
    key ? OpenAnyway(use, key) : Tell(kNeedsGoldenKey);
}

void OpenWithRoom(Use use) {
    // Unlike OpenAnyway this sends nothing while the bag is full.
    if (HasRoom()) use.Open(128, {use.slot, 0});
}

void OpenPhoneBag(Use use) {
    constexpr int kNeedsLevel = 1400415;
    // The needed level itself is enough: with NeedLV 30 a player of level 29 is told the number,
    // and one of level 30 opens the bag.
    use.player.TrueLv() < use.item.NeedLV ? Tell(kNeedsLevel, use.item.NeedLV) : use.Open(120, {use.slot});
}

// --- Others that go their own way

Outcome UseBattleItem(Use use) {
    constexpr int kMedicine = 25;
    // Medicine is let through outside of fights as well, since ability 25 has its own check,
    // CheckLife, among the Request rows.
    if (QZ::IsFighting() || use.item.SpecialAbility == kMedicine) return GoOn;
    Tell(STR(Texts::kOpenQuote) + use.item.Name.Str() + STR(Texts::kCloseQuote) +
         STR(Texts::kBetterInFights));
    return Settled;
}

// One of each class at a time.
void UseAttrPlusItem(Use use) {
    if (QZ::IsFighting()) return Tell(Texts::kInFight);
    // The hundreds of the number are the class, by integer division: 305 and 399 both give 3 and
    // so exclude each other, while 401 gives 4.
    const int itsClass = DataMgrs::ItemData->IsAttrAddPlusItem(use.id) / 100;
    g_Func::AnalyseBit(use.player.AttrAddPlusKind, 4, itsClass) ? Tell(Texts::kNotUsableNow)
                                                                : use.Send(23, 119, {3, use.slot}, kHoldsAll);
}

Outcome CheckVehicleVoucher(Use use) {
    const uint16_t vehicle = DataMgrs::ItemData->TrafficExchangeItemToTrafficId(use.id);
    // The first reason that holds is the one told. The test for vehicle 0 has to stand before
    // HasRoomFor, which would otherwise be asked about an item that doesn't exist.
    return Refuse(QZ::IsFighting()                     ? Texts::kNoExchangeInFight
                  : !vehicle                           ? Texts::kNotExchangeable
                  : !CThingManage::HasRoomFor(vehicle) ? Texts::kBagIsFull
                                                       : 0);
}

Outcome CheckCamp(Use use) {
    constexpr int kKeepsStall = 90284, kFishes = 90285, kPlaysByItself = 90286, kNoCampHere = 90363,
                  kNotAtHome = 80117;
    if (use.player.KeepsStall()) return Refuse(kKeepsStall);
    if (use.player.isDoFishing) return Refuse(kFishes);
    if (use.player.m_bisAutoGather) return Refuse(Texts::kStopGathering);
    if (CAutoPlayManager::Works()) return Refuse(kPlaysByItself);
    if (DataMgrs::SceneData->IsNoCamp(use.player.SceneNum())) return Refuse(kNoCampHere);
    if (!InHouse(use)) return GoOn;
    // This text ends with the name of the item, so it can't go through Refuse, which gets just a
    // text number. It is told here and the use settled by hand.
    Tell(STR(kNotAtHome) + use.item.Name.Str());
    return Settled;
}

// A riddle begins, and its prize needs room.
Outcome CheckRiddle(Use use) {
    if (QZ::IsFighting()) return GoOn;
    // While IsBeQ is set the use ends silently, as HasRoom isn't called any more. Otherwise
    // HasRoom has already told why.
    if (use.player.IsBeQ || !HasRoom()) return Settled;
    use.CloseBag();
    return GoOn;
}

// --- Whether a plain use would do any good

Outcome CheckFood(Use use) {
    constexpr int kNotForMercenaries = 50084;
    // Food that lists Faith among its attributes is for pets only, and not for mercenaries among
    // them. Such food still has to pass the test for spring items below.
    if (std::ranges::count(use.item.Attribute, static_cast<uint16_t>(E_AttrKind::Faith))) {
        if (!use.pet) return Refuse(kOnlyForPets);
        if (DataMgrs::NpcData->IsMercenary(use.pet->ID)) return Refuse(kNotForMercenaries);
    }
    if (!Table::IsSpringItem(use.id)) return GoOn;
    return Refuse(use.pet ? kNoUse : use.player.isSIUse == 1 ? Texts::kSpringStillWorks : 0);
}

// Refuses at the maximum or above it: 500 of 500 is full, 499 of 500 goes on. CheckBottle shares
// this for its life bottles.
Outcome CheckLife(Use use) {
    return Refuse(Attr(use, E_AttrKind::Hp) >= (use.pet ? use.pet->m_iMaxHP : use.player.MaxHp()) ? kIsFull
                                                                                                  : 0);
}

Outcome CheckBottle(Use use) {
    // The row picks bottles by IsFillBottle, but the sort comes from IsMagicBottle: 0 goes on
    // unchecked, odd numbers such as 1 and 3 fill Hp, even ones such as 2 and 4 fill Sp.
    const int kind = DataMgrs::ItemData->IsMagicBottle(use.id);
    if (kind == 0) return GoOn;
    if (kind % 2) return CheckLife(use);
    return Refuse(Attr(use, E_AttrKind::Sp) >= (use.pet ? use.pet->m_iMaxSP : use.player.MaxSp()) ? kIsFull
                                                                                                  : 0);
}

Outcome CheckExperience(Use use) {
    constexpr int kHasAll = 73088;
    // The limit belongs to the Degree of the same pet or player whose Exp is compared, so both
    // must come through Attr.
    return Refuse(
        Attr(use, E_AttrKind::Exp) >= gGameRuleFunc::GetMaxExp(Attr(use, E_AttrKind::Degree)) ? kHasAll : 0);
}

Outcome CheckLevelGift(Use use) {
    constexpr int kPlayers = 34419, kPets = 34420;
    constexpr int kOnlyForPlayer = 80612, kTurnToPet = 72123, kLevelIsTooHigh = 1400330;
    // Compares with the gift meant for the other side: 34419 on a pet and 34420 on the player are
    // refused, each with its own text. At exactly NeedLV the gift can still be used.
    if (use.id == (use.pet ? kPlayers : kPets)) return Refuse(use.pet ? kOnlyForPlayer : kTurnToPet);
    return Refuse(Attr(use, E_AttrKind::TrueLv) > use.item.NeedLV ? kLevelIsTooHigh : 0);
}

// A row joins a step, the items it is for (a number, a list or a test) and a handler. Handlers
// that return an Outcome can let the use go on with GoOn. An item may stand in several steps:
// SpItem_Wizardly is tested against the scene in First and against being outside a fight in
// Request. The handlers read DataMgrs only when they run, not while this table is built.
const ItemUses kUses{
    {First, MagnetID, Nothing},
    {First, SpItem_Wizardly, UseWizardly},
    {First, SpItem_TimeCloak, UseTimeCloak},
    {First, SpItem_StopExp, UseStopExp},
    {First, Item_LoveFlower, [](Use) { Refuse(QZ::IsFighting() ? kNotWhileFighting : 0); }},
    {First, BlessBalloon,
     [](Use use) {
         // The result must be looked at here, because the bag may close and the form open only
         // when nothing was refused. In a house during a fight, the house is what the player hears
         // about.
         if (Refuse(InHouse(use) ? kNotInHouse : QZ::IsFighting() ? kNotWhileFighting : 0) == Settled) return;
         use.CloseBag();
         Form<CUI_BlessBallon>()->UseItem(use.slot);
     }},
    {Special, &Table::IsTrainingTicket, UseTrainingTicket},

    {General, [](Use use) { return DataMgrs::ItemData->IsEggItem(use.id) == 1; },
     [](Use use) { use.Send(62, 34, {use.slot}); }},
    {General,
     {30256, 30265, 34015, 34016, 34020, 34023, 34025, 34030, 34080, 34082, 34118, 34127, 34141, 34142,
      34149, 34150, 34151, 34159, 34162, 34171, 34172, 34174, 34178, 34192, 34193, 34197, 34199, 34201,
      34229, 34234, 34241, 34242, 34248, 34252, 34257, 34260, 34262, 34266, 34696, 34697, 34698, 34699},
     [](Use use) { OpenAnyway(use, 0); }},
    {General, GoldenChest, OpenChest},
    {General, HappinessPackageId,
     [](Use use) {
         if (HasRoom()) use.Open(74, {use.slot});
     }},
    {General,
     {30340, 34274, 34288, 34293, 34296, 34297, 34308, 34310, 34322, 34333, 34334, 34341,
      34343, 34346, 34349, 34355, 34357, 34363, 34365, 34366, 34367, 34369, 34379, 34380,
      34381, 34382, 34383, 34384, 34385, 34386, 34387, 34388, 34400, 34401, 34406},
     OpenWithRoom},
    {General, &Table::IsLuckyBag, OpenWithRoom},
    {General, &Table::IsCellPhoneBag, OpenPhoneBag},
    {General, TransmitTicket,
     [](Use use) {
         // The whole stack is held until the answer, so that a second tap can't spend another
         // ticket.
         if (use.CheckCanUse()) use.Send(23, 75, {use.slot, 0}, kHoldsAll);
     }},
    {General, vellumID, Nothing},
    {General, &Table::IsItemBag,
     [](Use use) { QZ::IsFighting() ? Tell(Texts::kInFight) : use.Send(62, 50, {}); }},
    {General, &Table::IsCellBook, [](Use use) { use.CloseBag(); }},
    {General, &Table::IsBattleItem, UseBattleItem},
    {General, &Table::IsAttrAddPlusItem, UseAttrPlusItem},
    {General, &Table::IsTrafficExchangeItem, CheckVehicleVoucher},
    {General, &Table::IsCamp, CheckCamp},
    {General, {LightGuessId, 34240, 34540, 34544, 34553, 34568}, CheckRiddle},

    {Request, Ability({0}), CheckFood},
    {Request, Ability({25}), CheckLife},
    {Request, Ability({113}), CheckExperience},
    {Request, Ability({114}), CheckLevelGift},
    {Request, Ability({127}), [](Use use) { return Refuse(use.pet ? kNoUse : 0); }},
    {Request, Ability({128}), [](Use use) { return Refuse(use.pet ? kNotForPets : 0); }},
    {Request, Ability({146}), [](Use use) { use.Send(23, 96, {use.slot}); }},
    {Request, &Table::IsFillBottle, CheckBottle},
    {Request, {Bone, SpItem_CareerStaff, CapsultItem}, Nothing},
    {Request, {SpItem_Victor, SpItem_Wizardly}, [](Use) { Refuse(QZ::IsFighting() ? 0 : kNotNow); }},
};

}  // namespace
