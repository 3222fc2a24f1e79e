/*
 * Carries out a tap on a hot key, from the checks that may turn it down to the message for the
 * server. UseHotKey passes items to UseItem and the rest to UseSkill, which act at once, refuse
 * with a text, or hand the key to Choose. While the key waits in m_waits, ClickPlayer and
 * ClickFollowNpc describe the tapped figure as a Target, and Click asks WhyNot before it sends
 * anything. m_waits is the state that links the two taps: when filled, a target is awaited, and
 * ReturnHotState empties it.
 */
#include "client/hud/HotKeyUse.h"

#include <algorithm>

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/RoleRules.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/IsOneOf.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/types/gSkillConst.h"
#include "client/base/types/gSpecialItem.h"
#include "client/base/types/gString.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/PlayerRules.h"
#include "client/events/CGroundGoodManager.h"
#include "client/fight/CFightManager.h"
#include "client/fight/COneFighterInfo.h"
#include "client/fight/replay/CFightReviewManage.h"
#include "client/fightui/CFightUI.h"
#include "client/fightui/CommandRules.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/fightui/autoplay/CUI_AutoPlayForm.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/forms/CUI_ItemForm.h"
#include "engine/input/WidgetEvents.h"

using CThingManage::SedUseItem;
using gString::STR;

// Whom something is used on.
struct HotKeyUse::Target {
    E_HumKind kind;
    uint8_t pet;  // its place, 0 for the player
    // 0 for the player, like the place above.
    int32_t id;
    int hp, maxHp, sp, maxSp, faith;
};

namespace {

constexpr uint16_t kClosedScene = 10701, kOnlyToKeep = 34399;
constexpr int kFullFaith = 100;
// The results of GetFightWay that UseSkill accepts outside fights; WhyNot uses them again to judge
// whether a target needs the skill.
enum FightWay { kGivesSpirit = 6, kHeals = 7, kGivesBoth = 14 };
constexpr int kNotUsable = 80122, kNotDirectly = 20365, kOnlyWithAnother = 72001, kNoVehicle = 72105,
              kWrongFuel = 72107, kItemOnlyInFights = 40107, kPresentsInBag = 72127, kCareersInBag = 1200302,
              kSkillOnlyInFights = 40094, kTooLittleSpirit = 40032, kToUse = 81202, kWear = 81201,
              kForWhom = 80617, kTapSomebody = 80619, kNobody = 1700010, kUses = 1300150,
              kNotForOneself = 40095, kSkillIsNotNeeded = 80130, kOnlyForPets = 80600,
              kItemIsNotNeeded = 80601;

void UseNormally(int place) { Form<CUI_ItemForm>()->UseItem(place); }

// Some fights are fought without the strong medicines.
bool IsBarred(const Cplayer& player, uint16_t id) {
    constexpr uint16_t kTrialScene = 10118, kNotForEndless = 33030;
    constexpr uint16_t kNotInTrial[] = {33005, 33006, 33010, 33011, 33012, 33013, 33014, 33015, 33016,
                                        33027, 33028, 33029, 33030, 33034, 33038, 33039, 33044, 33045,
                                        33051, 33052, 33053, 33054, 33055, 34165, 25200};
    // The list counts only during a fight in the trial scene, while the single id is refused in an
    // endless fight whatever the scene. That id stands in both rules, so changing one leaves the
    // other in force.
    return (player.SceneNum() == kTrialScene && QZ::IsFighting() && std::ranges::count(kNotInTrial, id)) ||
           (id == kNotForEndless && Manager<CFightManager>()->FFWarType() == E_FWSType::FWS_EndlessFight);
}

// Walks the places of a grid of four columns and four rows, both counted from 1. Empty places are
// skipped, and one fighter with the right style settles it.
bool FightsPlayers() {
    for (uint8_t column = 1; column <= 4; ++column)
        for (uint8_t row = 1; row <= 4; ++row)
            if (const auto fighter = Manager<CFightManager>()->GetFighterInfo(column, row);
                fighter && static_cast<E_WarType>(fighter->WarStyle) == E_WarType::War_PkPlayers)
                return true;
    return false;
}

// Whether the wizard's item is of no use in this fight. Where nobody can leave, that goes without saying.
bool RefusesWizardry(const Cplayer& player) {
    constexpr int kNotHere = 1300116, kNotAgainstPlayers = 1300115;
    const uint16_t scene = player.SceneNum();
    const bool watchesOrFightsOne =
        IsOneOf(player.War_Style(), {E_WarType::War_Guest, E_WarType::War_PkPlayers});
    // All four conditions are worked out before Refuse is called, so none of them may rely on an
    // earlier one having been false.
    return Refuse({{gGameRuleFunc::IsGPSRestrainScene(scene) || gGameRuleFunc::IsQGameScene(scene), kNotHere},
                   {watchesOrFightsOne, kNotAgainstPlayers},
                   {DataMgrs::SceneData->IsNoTravel(scene), Refusal::kSilently},
                   {FightsPlayers(), kNotAgainstPlayers}});
}

}  // namespace

// The general refusals come first, so UseItem and UseSkill can count on a player, a filled key, no
// replay and a scene that is not closed.
void HotKeyUse::UseHotKey(THotKey key, bool usable) {
    const auto player = QZ::InGamePlayer();
    if (!player || !key) return;
    if (Manager<CFightReviewManage>()->IsPlayReview()) return Tell(Texts::kShowsReplay);
    if (player->SceneNum() == kClosedScene) return Tell(Texts::kNotHere);
    if (!usable) {
        WidgetEvents::LetTapAgain();  // it may be grey only until the next round
        return Tell(kNotUsable);
    }
    if (key.Kind == E_HotKeyKind::HotKey_Item)
        UseItem(*player, key.ID);
    else
        UseSkill(*player, key.ID);
}

// --- Items

void HotKeyUse::UseItem(const Cplayer& player, uint16_t id) {
    const CItemDataManager& items = *DataMgrs::ItemData;
    const COneItemData& item = items.GetOneItem(id);
    // Of one pile the last piece may be on its way, or somebody eats it in this round.
    uint8_t place = items.GetCanOverlap(id) ? CThingManage::FindFree(id) : 0;
    // Reached for things that do not pile up and for piles without a free piece. A place of 0
    // means that none was found; it is reported further down, after the refusals that hold for the
    // kind of item anyway.
    if (!place) place = CThingManage::FindIDX(id);
    if (CommandRules::ForbidsItems()) return Tell(CommandRules::kNoItems);
    if (IsBarred(player, id)) return Tell(Texts::kNotUsableNow);
    if (item.Kind >= 17 && item.Kind <= 19) return Tell(kNotDirectly);
    if (items.IsTrafficExchangeItem(id) && QZ::IsFighting()) return Tell(Texts::kNoExchangeInFight);
    if (place == 0) return Tell(CThingManage::kBusyText);  // what is used up leaves its key
    switch (item.SpecialAbility) {
        case 0:
        case 25:
        case 54:
        case 123:
        case 124:
        case 125:
            return UseGeneralItem(player, item, place);
        case 58:
            return Tell(kOnlyWithAnother);
        case 105:  // plays by itself
            Form<CUI_AutoPlayForm>()->TriggerAppear();
            return Manager<CAutoPlayManager>()->UseTool(place);
        case 113:
        case 114:
        case 118:
        case 151:
            // In a fight the item goes to the fight manager with its place, and no target is
            // chosen here.
            if (QZ::IsFighting()) return Manager<CFightManager>()->SetConItem(id, place);
            // This is only advice: there is no return, so the player is still asked for a target
            // below.
            if (items.IsBattleItem(id))
                Tell(STR(Texts::kOpenQuote) + item.Name.Str() + STR(Texts::kCloseQuote) +
                     STR(Texts::kBetterInFights));
            return Choose({id, E_HotKeyKind::HotKey_Item});
        case 121: {  // fuel
            if (QZ::IsFighting()) return Tell(Texts::kInFight);
            if (player.TrafficID() == 0) return Tell(kNoVehicle);
            // The first two values of a vehicle's table entry are the ids of the fuels it takes,
            // so they are compared with the item's id and not with an amount.
            const auto& takes = items.GetOneItem(player.TrafficID()).Value;
            return id == takes[0] || id == takes[1] ? SedUseItem(place) : Tell(kWrongFuel);
        }
        case 127:
        case 128:
            return QZ::IsFighting() ? Tell(Texts::kInFight) : SedUseItem(place);
        default:
            // Camp items are held back while the player gathers automatically; the other items
            // left over go the way of the item form.
            return items.IsCamp(id) && player.m_bisAutoGather ? Tell(Texts::kStopGathering)
                                                              : UseNormally(place);
    }
}

// Sorts the general items by a chain of tests in which the first match decides. An item may belong
// to several groups, so the order matters: moving a test can change both the text and whether the
// item is used at all.
void HotKeyUse::UseGeneralItem(const Cplayer& player, const COneItemData& item, uint8_t place) {
    const CItemDataManager& items = *DataMgrs::ItemData;
    const uint16_t id = item.ID;
    const bool fights = QZ::IsFighting();
    if ((items.IsBattleItem(id) || items.IsEmergency(id)) && !fights) return Tell(kItemOnlyInFights);
    const bool inPeace = items.IsSpringItem(id) || items.IsReserveExpItem(id) || items.IsSpecEffectItem(id);
    if (inPeace && fights) return Tell(Texts::kInFight);
    if (items.IsSpringItem(id) && player.isSIUse == 1) return Tell(Texts::kSpringStillWorks);
    // No test for fights is needed here, because both groups were turned away above when one is
    // going on.
    if (items.IsSpringItem(id) || items.IsReserveExpItem(id)) return SedUseItem(place);
    // There is no Tell here, since the texts were already given to Refuse.
    if (items.IsWizardly(id) && fights && RefusesWizardry(player)) return;
    if (items.IsSpecEffectItem(id) && player.UsedPiano) return Tell(Texts::kNotUsableNow);
    if (items.IsPresentItem(id)) return Tell(kPresentsInBag);
    if (items.IsCanChangeCareer(id)) return Tell(kCareersInBag);
    // Items with a special effect end here even in peace and without UsedPiano, so a hot key never
    // uses them up.
    if (items.IsSpecEffectItem(id) || items.IsEmotionItem(id) || id == kOnlyToKeep) return Tell(kNotDirectly);
    if (items.IsTrafficExchangeItem(id)) return UseTrafficExchange(id, place);
    UseNormally(place);
}

// A voucher for a vehicle, which needs a free place.
void HotKeyUse::UseTrafficExchange(uint16_t id, uint8_t place) {
    // The table answers 0 for a voucher that stands for no vehicle.
    const uint16_t vehicle = DataMgrs::ItemData->TrafficExchangeItemToTrafficId(id);
    if (!vehicle) return Tell(Texts::kNotExchangeable);
    // Room is sought for the vehicle and not for the voucher, as it is the vehicle that has to fit
    // into the bag.
    return CThingManage::HasRoomFor(vehicle) ? SedUseItem(place) : Tell(Texts::kBagIsFull);
}

// --- Skills

void HotKeyUse::UseSkill(const Cplayer& player, uint16_t id) {
    // During a fight the fight screen decides everything about the skill; without a screen the tap
    // has no effect.
    if (QZ::IsFighting()) {
        if (const auto screen = CFightUI::Instance()) screen->UseSkillKey(id);
        return;
    }
    const CSkillDataManager& skills = *DataMgrs::SkillData;
    const int way = skills.GetFightWay(id);
    if ((way != kGivesSpirit && way != kHeals && way != kGivesBoth) || id == gSkillConst::C_Skill_Weaz)
        return Tell(kSkillOnlyInFights);
    // The way of fighting and the cost in spirit are read with the key's own id, but level, name
    // and the waiting key use the id returned here. The two may differ, so they must not be mixed
    // up.
    const uint16_t skill = gGameRuleFunc::CheckNewSkill(id);
    if (player.GetSkillLv(skill) == 0) return Tell(kNotUsable);
    if (player.Sp < skills.FindOne(id).ReduceSP) return Tell(kTooLittleSpirit);
    // The first skill also depends on the initial equipment. When that check fails, the text names
    // the skill and the clothes that belong to the player's sex and head style.
    if (skill == gSkillConst::FirstSkill && !gGameRuleFunc::CheckInitialEquip()) {
        const uint16_t clothes =
            gGameRuleFunc::GetInintialEquip(gRoleConst::Equip_Body, player.OwnSex(), player.HeadStyle);
        return Tell(STR(kToUse) + "[" + skills.FindOne(skill).Name.Str() + "]" + STR(kWear) + "[" +
                    DataMgrs::ItemData->GetName(clothes) + "]");
    }
    Choose({skill, E_HotKeyKind::HotKey_Skill});
}

// --- Whom it is for

void HotKeyUse::Choose(THotKey key) {
    // Filling m_waits is what makes Choosing() true. A second key tapped meanwhile simply replaces
    // the first.
    m_waits = key;
    Tell(STR(kForWhom) + STR(kTapSomebody));
}

bool HotKeyUse::ReturnHotState(bool tell) {
    if (!Choosing()) return false;
    m_waits = {};
    if (tell) Tell(kNobody);
    return true;
}

void HotKeyUse::ClickPlayer() {
    if (const auto player = QZ::InGamePlayer())
        Click(
            {E_HumKind::Players, 0, 0, player->Hp, player->MaxHp(), player->Sp, player->MaxSp(), kFullFaith});
}

void HotKeyUse::ClickFollowNpc(Ref<CFollowNpc> pet) {
    if (pet)
        Click({E_HumKind::FollowNpc, pet->m_byIndex, pet->ID, pet->HP, pet->m_iMaxHP, pet->SP, pet->m_iMaxSP,
               pet->Faith});
}

// Handles the tap on a figure for both callers. Without a waiting key the tap is meant for what
// lies on the ground behind the figure.
void HotKeyUse::Click(const Target& target) {
    const auto player = QZ::InGamePlayer();
    if (!player || QZ::IsFighting()) return;
    if (!Choosing()) return Manager<CGroundGoodManager>()->PickUpUnderPointer();  // he stands in front of it
    const bool isItem = m_waits.Kind == E_HotKeyKind::HotKey_Item;
    // The place is looked up again because the bag may have changed since the key was tapped;
    // m_waits keeps only kind and id.
    const uint8_t place = isItem ? CThingManage::FindIDX(m_waits.ID) : 0;
    if (isItem && place == 0) return void(ReturnHotState(/*tell=*/true));  // it has gone meanwhile
    const bool isBottle = isItem && DataMgrs::ItemData->IsFillBottle(m_waits.ID);
    // A refusal leaves m_waits filled, so the player can tap somebody else without using the key
    // again. Bottles skip the question of need.
    if (const int reason = isBottle ? 0 : WhyNot(target)) return Tell(reason);
    if (isItem) Tell(STR(kUses) + " " + DataMgrs::ItemData->GetName(m_waits.ID));
    if (isBottle) {
        // Bottles are sent with the pet's PosOrder, not with its index in aryFollowNpc; 0 means
        // the player.
        SedUseItem(place, 1, target.pet ? player->aryFollowNpc.at(target.pet)->PosOrder : 0);
    } else {
        constexpr uint8_t kUser = 0;  // the player
        // The order and widths of these writes are the layout of the message: kind, id, user, kind
        // of target, place of the pet, id of the target. The receiver has to read them the same
        // way.
        Manager<CConnect>()->SedMessage(23, 20,
                                        PacketWriter()
                                            .Write<uint8_t>(m_waits.Kind)
                                            .Write<uint16_t>(m_waits.ID)
                                            .Write<uint8_t>(kUser, target.kind, target.pet)
                                            .Write<int32_t>(target.id));
    }
    // No text here, since the use went through and was not called off.
    ReturnHotState(false);
}

// The text that tells why it would be of no use; 0 when it is.
int HotKeyUse::WhyNot(const Target& target) const {
    const bool hurt = target.hp < target.maxHp, tired = target.sp < target.maxSp;
    if (m_waits.Kind == E_HotKeyKind::HotKey_Skill) {
        const int way = DataMgrs::SkillData->GetFightWay(m_waits.ID);
        // Skills that give spirit are for pets, so a target with place 0 is refused before its
        // need is looked at.
        const bool isForOthers = way == kGivesSpirit || way == kGivesBoth;
        if (isForOthers && target.pet == 0) return kNotForOneself;
        // Healing counts for the hurt and spirit for the tired; kGivesBoth serves either. With
        // kHeals, a pet at 100 of 100 health and 30 of 50 spirit gives false, and the skill is
        // refused as not needed.
        const bool helps = (hurt && way != kGivesSpirit) || (tired && way != kHeals);
        return helps ? 0 : kSkillIsNotNeeded;
    }
    // One useful attribute is enough. Medicine for health and spirit is accepted at 80 of 100
    // health even when spirit is full; experience is always welcome.
    for (const uint16_t attribute : DataMgrs::ItemData->GetOneItem(m_waits.ID).Attribute) {
        const auto kind = static_cast<E_AttrKind>(attribute);
        if (kind == E_AttrKind::Faith && target.pet == 0) return kOnlyForPets;
        if ((kind == E_AttrKind::Hp && hurt) || (kind == E_AttrKind::Sp && tired) ||
            kind == E_AttrKind::Exp || (kind == E_AttrKind::Faith && target.faith < kFullFaith))
            return 0;
    }
    return kItemIsNotNeeded;
}
