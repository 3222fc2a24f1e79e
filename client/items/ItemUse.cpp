/*
 * Carries the use of a bag item from the first checks to the message for the server. Begin builds
 * an ItemUse and asks the rows of the table step by step: First, then Special and General for what
 * is no equipment; equipment goes to CEquipManager. What they leave open reaches SedUseItem, which
 * can also be called directly, and which asks the Request rows and WhyNot before it sends. During
 * a fight UseGenerally hands the item to CFightManager instead. The rows lie in one list for the
 * whole program, which ItemUses objects fill as they are constructed.
 */
#include "client/items/ItemUse.h"

#include <algorithm>
#include <optional>

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/IsOneOf.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/gItemConst.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/events/CEventManage.h"
#include "client/fight/CFightManager.h"
#include "client/fight/replay/CFightReviewManage.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/house/CHouseForm.h"
#include "client/house/CUtensilManage.h"
#include "client/household/storage/CUI_StorageForm.h"
#include "client/hud/CUI_HotKeyForm.h"
#include "client/items/BaseStats.h"
#include "client/items/CEquipManager.h"
#include "client/items/CThingManage.h"
#include "client/items/SlotLock.h"
#include "client/items/forms/CUI_ItemForm.h"

using namespace gGameRuleFunc;
using gString::STR;

namespace {

constexpr int kOnlyForPets = 80600, kOnlyForPlayer = 80612, kNoUse = 80591;

std::vector<ItemUses::Row>& AllRows() {
    // Created at the first call, so it exists whichever file's rows are constructed first at the
    // start of the program.
    static std::vector<ItemUses::Row> rows;
    return rows;
}

// Nothing for an empty slot, and for a pet that isn't there.
std::optional<ItemUse> UseOf(int slot, int order) {
    const auto player = QZ::InGamePlayer();
    const uint16_t id = CThingManage::IdAt(slot);
    // Order 0 stands for the player and looks up no pet. An empty slot ends the search for a pet
    // too.
    const auto pet = id && order ? player->aryFollowNpc.at(player->FindOrderFNpc(order)) : nullptr;
    if (!id || (order && !pet)) return std::nullopt;
    return ItemUse{*player, static_cast<uint8_t>(slot), id, DataMgrs::ItemData->GetOneItem(id), order, pet};
}

// What can only be put up in a house. True when the use goes on.
bool UseFurnishing(const ItemUse& use) {
    constexpr int kOnlyTheOwner = 80308, kDragItThere = 80592;
    const CItemDataManager& items = *DataMgrs::ItemData;
    if (!items.IsHomeKind(use.id) && !items.IsComponent(use.id)) return Tell(kNoUse), false;
    // In a house these two kinds are put up by a request of their own. They return false because
    // the use is then settled; the rest has to be dragged to its place.
    if (IsFurSysSceneNum(use.player.SceneNum())) {
        if (!Manager<CUtensilManage>()->isOwner()) return Tell(kOnlyTheOwner), false;
        if (items.IsSrickItem(use.id)) return use.Send(62, 10, {use.slot}), false;
        if (items.IsWallpaperItem(use.id)) return use.Send(62, 11, {use.slot}), false;
    }
    Tell(kDragItThere);
    if (const auto form = CHouseForm::Instance()) {
        ItemUse::CloseBag();
        form->OpenOwnFur();
    }
    return true;
}

void UseGenerally(const ItemUse& use) {
    constexpr int kNotForFights = 0x100;  // a bit of Restrict
    // What fits nobody and is no automatic tool counts as furnishing. UseFurnishing has then
    // either settled the use or lets it go on to the General rows.
    if (use.item.FitType == 0 && !DataMgrs::ItemData->IsAutoTool(use.id) && !UseFurnishing(use)) return;
    if (use.item.Restrict & kNotForFights && QZ::IsFighting()) return Tell(Texts::kInFight);
    if (ItemUses::Settle(UseStep::General, use)) return;
    if (!QZ::IsFighting()) return CThingManage::SedUseItem(use.slot, 1, use.order);
    // In a fight nothing is sent from here: the fight manager receives the item and its slot, and
    // the forms that would cover the fight are closed.
    Manager<CFightManager>()->SetConItem(use.id, use.slot);
    Form<CUI_StorageForm>()->Disappear();
    use.CloseBag();
}

// The text that tells why a plain use makes no sense for whom it is meant; 0 when it does.
int WhyNot(const ItemUse& use) {
    constexpr int kOnlyFollows = 40333, kFollowsLeader = 40310, kNotForMercenaries = 50084,
                  kOnlyForBeasts = 1700035, kWorksAlready = 1300036, kStatsAreFull = 1500039;
    const Cplayer& player = use.player;
    const auto& pet = use.pet;
    const int ability = use.item.SpecialAbility, gender = use.item.Gender;
    constexpr int kPlayers = 3, kPets = 8, kBeasts = 13, kPetsRemedy = 34708;
    // The first reason that applies is the one the player reads, so the order of these lines
    // decides between several.
    if (pet && pet->CanGrow == E_FollowNpcType::Follow) return kOnlyFollows;
    if (ability == 32 && player.m_TeamStatus == E_TeamStatus::Member) return kFollowsLeader;
    if (ability == 32 && player.m_byTraOrgIdx) return Texts::kInCrew;
    if (IsOneOf(ability, {113, 114, 127, 128, 143, 144}) && QZ::IsFighting()) return Texts::kInFight;
    if (IsOneOf(ability, {113, 114}) && pet && DataMgrs::NpcData->IsMercenary(pet->ID))
        return kNotForMercenaries;
    if (gender == kPets && !pet) return kOnlyForPets;
    // Meant for pets of kind 1 alone: the player and pets of other kinds get the same text.
    if (gender == kBeasts && (!pet || DataMgrs::NpcData->GetNpcKind(pet->ID) != 1)) return kOnlyForBeasts;
    if (gender == kPlayers && pet) return kOnlyForPlayer;
    if (gender == kPlayers && IsOneOf(ability, {143, 144}) && player.isUseBom) return kWorksAlready;
    if (DataMgrs::ItemData->IsUpStatsItem(use.id)) {
        if (!pet) return kOnlyForPets;
        // The smallest of the five decides: as long as one attribute lies below the limit, the
        // item still has something to raise.
        if (std::min({pet->Stg, pet->Con, pet->Int, pet->Wis, pet->Agi}) >=
            BaseStats::Most(pet->PotentialEnergy))
            return kStatsAreFull;
    }
    return use.id == kPetsRemedy && !pet ? kOnlyForPets : 0;
}

int WhyNotWoodManExpDouble(const ItemUse& use) {
    constexpr int kGivesNothing = 1400717, kOtherRate = 1400718, kLongEnough = 1400719;
    const int rate = use.item.Value[0];
    if (rate < 100) return kGivesNothing;
    // The running rate is held in whole multiples, the item's in hundredths: 200 fits a running
    // rate of 2, while 300 is refused until that one has ended.
    if (use.player.IsUseWoodManExpDouble() && use.player.m_byWoodManExpDoubleRate != rate / 100)
        return kOtherRate;
    // The item's time is in hours, the time left in seconds: 2 hours on top of 3600 seconds make
    // 10800. Only a sum above the maximum is refused.
    const int64_t seconds = use.player.m_iWoodManExpSecTime + int64_t{use.item.ItemAvailTime} * 3600;
    return seconds > gItemConst::C_MaxWoodManExpTime ? kLongEnough : 0;
}

void SendUse(const ItemUse& use, int pieces) {
    // A kind other than 0 selects message 82 in place of 15. The pet is named by its m_byIndex,
    // and 0 stands there for the player.
    use.Send(23, use.kind ? 82 : 15, {use.slot, use.quantity, use.pet ? use.pet->m_byIndex : 0, use.useType},
             pieces);
}

// A potion of another strength ends the one that works. Its name begins with that strength.
bool AskForOtherPotion(const ItemUse& use) {
    constexpr int kUse = 40314, kWorksNow = 1200710, kTimes = 1200709, kReplaceIt = 1200711;
    const std::string name = use.item.Name;
    // The character means "times". Without it the name tells no strength, and the potion is sent
    // without a question.
    const size_t times = name.find("倍");
    if (!CItemDataManager::IsExpPotionItem(use.id) || use.player.isExpDBUse != 1 || times == name.npos)
        return false;
    const double strength = ParseNumber<double>(name.substr(0, times)).value_or(0);
    // GetExpPotionMul counts in tenths: a name that begins with 2.5 gives 25. If that equals the
    // running strength, nothing would be replaced and no question is needed.
    if (std::trunc(strength * 10) == use.player.GetExpPotionMul) return false;
    use.Ask(Format("{0}#R{1}/#R{2}#R{3}{4}/#R\n{5}", STR(kUse), name, STR(kWorksNow),
                   fmt::format("{}", use.player.GetExpPotionMul / 10.), STR(kTimes), STR(kReplaceIt)),
            [](const ItemUse& use) {
                use.Send(23, 217, {});
                SendUse(use, kHoldsAll);  // a second one would end the time of the first
            });
    return true;
}

}  // namespace

// --- The table

ItemUses::ItemUses(std::initializer_list<Row> rows) {
    // Runs once for each table, in no fixed order between files. Each time, rows with numbers are
    // moved before those with a test; within both groups the order of arrival stays. A row for one
    // item thus gets its turn before a row for its whole class.
    AllRows().insert(AllRows().end(), rows);
    std::ranges::stable_partition(AllRows(), [](const Row& row) { return !row.which.test; });
}

ItemUses::Which ItemUses::Ability(std::vector<int> abilities) {
    return [abilities](const ItemUse& use) {
        return std::ranges::count(abilities, use.item.SpecialAbility) > 0;
    };
}

// Lets a handler end with a check: a text settles the use, 0 passes it on to the next row.
ItemUses::Outcome ItemUses::Refuse(int text) {
    if (text) Tell(text);
    return text ? Settled : GoOn;
}

bool ItemUses::Settle(UseStep step, const ItemUse& use) {
    // Stops at the first row that settles the use. A row that matches but answers GoOn doesn't
    // stop the search, so its handler may have acted before a later one does.
    return std::ranges::any_of(AllRows(), [&](const Row& row) {
        return row.step == step &&
               (row.which.test ? row.which.test(use) : std::ranges::count(row.which.ids, use.id) > 0) &&
               row.handler.run(use) == Settled;
    });
}

// --- The way through it

void ItemUse::Begin(int slot, int order) {
    constexpr int kFightsByItself = 72291, kAnotherActs = 72292;
    if (Manager<CFightReviewManage>()->IsPlayReview()) return Tell(Texts::kShowsReplay);
    const auto use = UseOf(slot, order);
    if (!use) return;
    const bool isEquipment = DataMgrs::ItemData->IsEquipItemId(use->id);
    if (!isEquipment && CItemDataManager::IsBone(use->id)) return;
    if (QZ::IsFighting() && CAutoPlayManager::Works(E_AutoFlags::Fight)) return Tell(kFightsByItself);
    const auto bag = Form<CUI_ItemForm>();
    // Only a notice: the use goes on after it.
    if (use->player.IsFighter() && bag->Visible() && bag->currentPlayer() != bag->FightInfoPlayer)
        Tell(kAnotherActs);
    // CheckFree comes first, so that no row has to deal with a slot that is held or busy.
    if (!CThingManage::CheckFree(slot) || ItemUses::Settle(UseStep::First, *use)) return;
    if (isEquipment) {
        // A pet whose CanGrow is anything but None can't be given equipment, and the player isn't
        // told.
        if (!use->pet || use->pet->CanGrow == E_FollowNpcType::None) CEquipManager::SedFitEquip(slot, order);
    } else if (!ItemUses::Settle(UseStep::Special, *use)) {
        UseGenerally(*use);
        Form<CUI_HotKeyForm>()->Use.ReturnHotState(false);
    }
}

// When called directly, the rows of First, Special and General haven't been asked, so a feature
// that must catch those uses as well needs a Request row.
void CThingManage::SedUseItem(int slot, int quantity, int followerOrder, uint8_t useType, uint8_t kind) {
    auto use = UseOf(slot, followerOrder);
    if (!use) return;
    use->quantity = Narrow<uint8_t>(quantity);
    use->useType = useType;
    use->kind = kind;
    if (!CheckFree(slot) || ItemUses::Settle(UseStep::Request, *use)) return;  // hot keys haven't looked
    if (const int text = WhyNot(*use)) return Tell(text);
    const CItemDataManager& items = *DataMgrs::ItemData;
    // With a camp already set up, the item doesn't count as a plain use: a message of its own goes
    // out, with just the slot.
    if (items.IsCamp(use->id) && (use->player.CampSceneNum || use->player.CampItemId))
        return use->Send(65, 2, {slot});
    if (const int text = items.IsWoodManExpDouble(use->id) ? WhyNotWoodManExpDouble(*use) : 0)
        return Tell(text);
    // What lies in piles is used up, except for tents and for what can only be put up in a house.
    const bool goes = items.IsPresentItem(use->id) ||
                      (items.GetCanOverlap(use->id) && use->item.FitType && !items.IsCamp(use->id));
    // A second hot spring would be wasted while the first one works.
    if (!AskForOtherPotion(*use)) SendUse(*use, items.IsSpringItem(use->id) ? kHoldsAll : goes);
}

// --- For the rows

void ItemUse::Send(uint8_t type, uint8_t messageKind, std::initializer_list<int> bytes, int pieces) const {
    PacketWriter out;
    // Each value goes out as a single byte, so it has to lie between 0 and 255.
    for (const int byte : bytes) out.Write<uint8_t>(byte);
    SendTaking({slot}, type, messageKind, out, pieces);
}

// What comes out may take the place of the last one.
void ItemUse::Open(uint8_t messageKind, std::initializer_list<int> bytes) const {
    Send(23, messageKind, bytes, /*pieces=*/1);
}

void ItemUse::Ask(std::string text, std::function<void(const ItemUse&)> yes) const {
    // The pet must still have the same place in the line, or the yes could reach one that has been
    // moved. For the player, order 0, this holds without a pet.
    const Subject samePet = [pet = pet, order = order] { return !order || (pet && pet->PosOrder == order); };
    ::Ask(std::move(text), Both(SameThing(slot), samePet),
          Callback::Do(&player, [use = *this, yes] { yes(use); }));
}

void ItemUse::CloseBag() { Form<CUI_ItemForm>()->Disappear(); }

bool ItemUse::CheckCanUse() {
    constexpr int kInTeam = 1400024, kInVehicle = 1400026, kSceneIsClosed = 1400030, kNotHere = 1400027,
                  kFishes = 1400032, kKeepsStall = 1400033, kGathers = 1400034, kInEvent = 1400035,
                  kInWater = 1400036;
    const auto player = QZ::InGamePlayer();
    if (!player) return false;
    constexpr int kNoItems = 4, kClosedScene = 11094, kClosedLand = 14;
    const uint16_t scene = player->SceneNum();
    const COneSceneData& place = DataMgrs::SceneData->FindOne(scene);
    // All conditions are computed before FirstReason is called. None may rely on an earlier one,
    // which is why the missing player is dealt with above.
    const int refusal = FirstReason({
        {player->m_TeamStatus != E_TeamStatus{}, kInTeam},
        {QZ::IsFighting(), Texts::kNotWhileFighting},
        {player->isTrafficTool() != E_TrafficUse::None, kInVehicle},
        {player->m_byTraOrgIdx, Texts::kInCrew},
        {scene == kClosedScene, kSceneIsClosed},
        {IsTreasureScene(scene) || IsTreasureScene2(scene) || IsFurSysSceneNum(scene) ||
             IsTowerSceneNum(scene) || IsQGameScene(scene) || IsGPSRestrainScene(scene) ||
             place.LimitType & kNoItems,
         kNotHere},
        {player->isDoFishing || player->FishIdx || player->FishKind, kFishes},
        {player->KeepsStall(), kKeepsStall},
        {player->m_bisAutoGather, kGathers},
        {Manager<CEventManage>()->DoingEvent(), kInEvent},
        {place.LandType == kClosedLand, kInWater},
    });
    return ItemUses::Refuse(refusal) == ItemUses::GoOn;
}

bool ItemUse::CheckAndUseTransfer(int slot) {
    constexpr int kInTeam = 1300109, kKeepsStall = 1300102, kInEvent = 1300108, kMakesThings = 1300103,
                  kInFight = 1300104, kNotHere = 1300105;
    const auto player = QZ::InGamePlayer();
    // ThingAt is also empty without a player, so this line has to stay before the first access to
    // him.
    if (!CThingManage::ThingAt(slot)) return false;
    const uint16_t scene = player->SceneNum();
    if (player->m_TeamStatus != E_TeamStatus{}) return Tell(kInTeam), false;
    if (CThingManage::IsClientLockCheck(slot, /*showMessage=*/false)) return false;
    const int refusal = FirstReason({
        {!CThingManage::ThingIsIdle(slot), CThingManage::kBusyText},
        {player->KeepsStall(), kKeepsStall},
        {Manager<CEventManage>()->DoingEvent(), kInEvent},
        {player->MakingThingIdx && !player->MarkHuman, kMakesThings},
        {QZ::IsFighting(), kInFight},
        {player->m_byTraOrgIdx, Texts::kInCrew},
        {IsFurSysSceneNum(scene) || IsFurSpecFloor(player->NowFloorIdx) || IsSpecTransRestrainScene(scene),
         kNotHere},
    });
    // A refusal of 0 makes Refuse answer GoOn, which becomes true here; any text has been told by
    // then, and gives false.
    return ItemUses::Refuse(refusal) == ItemUses::GoOn;
}
