// Items that look at their target first: the balls that improve an accessory, the one that wins a fight, the
// fishing rod, and those that belong to other forms.
#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CCompound2DataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/E_FWSType.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/craftforms/services/CUI_ExchangeCardForm.h"
#include "client/fight/CFightManager.h"
#include "client/fight/COneFighterInfo.h"
#include "client/growth/CUI_PetvaryForm.h"
#include "client/items/ItemUse.h"
#include "client/items/TEquip.h"
#include "client/vehicles/CUI_TrafficDesignDrawingForm.h"

namespace {

using Table = CItemDataManager;
using Use = const ItemUse&;

// --- Balls for accessories

constexpr int kOnlyForPets = 1400350, kNoSaddle = 1400347, kNotThisSaddle = 1400348, kSaddleAtBest = 1400349,
              kAtBest = 1400365, kNotThisAccessory = 1400366;
// Needed in two places: the row that leads to DoUSeWillStone, and its test for the one accessory
// that takes no other stone.
constexpr int kGreatWillStone = 34743;

// Falls back to the player's own accessory, since callers look at it before a use without a pet
// has been refused.
const TEquip& Accessory(Use use) {
    return *(use.pet ? use.pet->Equips : use.player.Equip)[gRoleConst::Equip_Spec];
}

// Sends the request unless one of the refusals holds.
void Improve(Use use, uint8_t kind, std::initializer_list<std::pair<bool, int>> refusals) {
    if (Refuse(refusals)) return;
    // The index tells the server whose accessory is meant. The 0 for the player is reached only
    // from UseDespairBroochEnhanceBall, because the other callers refuse a use without a pet.
    use.Send(23, kind, {use.slot, use.pet ? use.pet->m_byIndex : 0});
    QZ::PlaySEB("SEB0300");
}

void DoUseSaddleUpgradeBall(Use use) {
    constexpr int kLowBall = 34477, kMiddleBall = 34688;
    const int saddle = Table::IsSaddle(Accessory(use).ID()), level = Accessory(use).SaddleBeatLv;
    // Each ball has its ceiling: 80 for the low one, 120 for the middle one, 200 for the rest. A
    // low ball works at level 79 and is refused at 80. The middle one also has a floor: at level
    // 60 it is below its ceiling, but the last row refuses it, so it serves levels 80 to 119.
    Improve(use, 136,
            {{QZ::IsFighting(), Texts::kNotWhileFighting},
             {!use.pet, kOnlyForPets},
             {saddle == 0, kNoSaddle},
             {saddle == 2 || saddle == 7, kNotThisSaddle},
             {level >= (use.id == kLowBall      ? 80
                        : use.id == kMiddleBall ? 120
                                                : 200),
              kSaddleAtBest},
             {use.id == kMiddleBall && level < 80, kNotThisSaddle}});
}

// `most` is the level up to which it helps, 0 where it doesn't suit the accessory.
void ImproveBrooch(Use use, uint8_t kind, int most) {
    // All conditions are worked out before Improve is called, so none may rely on an earlier one
    // having failed. With `most` at 0 the last row holds for a level of 0 or more as well, which
    // is why the unsuitable accessory is listed before it.
    Improve(use, kind,
            {{!use.pet, kOnlyForPets},
             {QZ::IsFighting(), Texts::kNotWhileFighting},
             {most == 0, kNotThisAccessory},
             {Accessory(use).SaddleBeatLv >= most, kAtBest}});
}

void DoUseFriendbroochEnhanceBall(Use use) {
    const Table& items = *DataMgrs::ItemData;
    const int worn = Accessory(use).ID();
    // The ceiling depends on what is worn, not on the ball: 100 for a friend brooch, 200 for a
    // concentric one, and 0 for anything else, which ImproveBrooch turns into a refusal.
    ImproveBrooch(use, 138, items.IsFriendbrooch(worn) ? 100 : items.IsConcentricBrooch(worn) ? 200 : 0);
}

void DoUSeWillStone(Use use) {
    constexpr int kSuited[] = {25847, 25927, 25932, 25933, 25939, 25940, 25954, 25966, 25967, 25968, 25969,
                               25970, 25971, 27555, 27556, 27557, 27558, 27559, 27560, 27561, 27562};
    constexpr int kNeedsGreatStone = 25989;
    const int worn = Accessory(use).ID();
    // The great stone suits the whole list and 25989 besides. Stone 34546 on 25989 therefore gives
    // false, and so a ceiling of 0.
    const bool suits =
        std::ranges::count(kSuited, worn) || (worn == kNeedsGreatStone && use.id == kGreatWillStone);
    ImproveBrooch(use, 141, suits ? 100 : 0);
}

// Neither asks for a pet nor looks at the level, unlike the balls above; only a fight or a
// different accessory stops it here.
void UseDespairBroochEnhanceBall(Use use) {
    Improve(use, 140,
            {{QZ::IsFighting(), Texts::kNotWhileFighting},
             {!DataMgrs::ItemData->IsDespairBrooch(Accessory(use).ID()), kNotThisAccessory}});
}

// --- The item that wins a fight

constexpr int kVictorItem = 34165;
constexpr int kOnlyInFight = 1300111, kWinAtOnce = 1300112, kLeaderIsDown = 1300114, kNotThisFight = 1300115,
              kNotHere = 1300116;

// When the player leads the team, the kind Player is enough to find the leader. Otherwise it is a
// fighter of kind Players whose PID is the team's LeaderID.
bool IsLeaderOf(const Cplayer& player, const COneFighterInfo& fighter) {
    return player.m_TeamStatus == E_TeamStatus::Leader
               ? fighter.HumanKind == E_HumKind::Player
               : fighter.HumanKind == E_HumKind::Players && fighter.PID == player.Team.LeaderID;
}

// Returns the number of the text that explains the refusal, or 0 when the item may be used. The
// tests run from the fight as a whole to the scene and then to the single fighters, and the first
// that holds is the one told.
int WhyNoVictory(const Cplayer& player) {
    using enum E_FWSType;
    using enum E_WarType;
    constexpr E_FWSType EFWSType[] = {FWS_ArenaPK,
                                      FWS_5to5,
                                      FWS_Chaos5to5,
                                      FWS_Mix5to5,
                                      FWS_Br,
                                      FWS_CityPK,
                                      FWS_SerWorldPK,
                                      FWS_SerPKFakePlayer,
                                      FWS_CooperatePK,
                                      FWS_CooperatePKNpc,
                                      FWS_StateBattle,
                                      FWS_CooperateEventFight,
                                      FWS_WorldBossFight,
                                      FWS_EndlessFight};
    const auto fight = Manager<CFightManager>();
    const E_WarType style = player.War_Style();
    if (style == War_None) return kOnlyInFight;
    if (style == War_PkPlayers || style == War_Guest || std::ranges::count(EFWSType, fight->FFWarType()))
        return kNotThisFight;
    if (gGameRuleFunc::IsInOrgAllScene(player.SceneNum()) ||
        gGameRuleFunc::IsGPSRestrainScene(player.SceneNum()) ||
        gGameRuleFunc::IsQGameScene(player.SceneNum()))
        return kNotHere;
    // Places are numbered from 1 to 4 both ways, and those without a fighter are passed over. One
    // fighter with the style War_PkPlayers is enough to refuse, even if the player's own style
    // passed above. HP of 0 matters only for the leader; other fallen fighters don't stop the
    // item.
    for (uint8_t column = 1; column <= 4; ++column)
        for (uint8_t row = 1; row <= 4; ++row) {
            const auto fighter = fight->GetFighterInfo(column, row);
            if (!fighter) continue;
            if (fighter->WarStyle == static_cast<uint8_t>(War_PkPlayers)) return kNotThisFight;
            if (fighter->HP == 0 && IsLeaderOf(player, *fighter)) return kLeaderIsDown;
        }
    return 0;
}

void DoUseVictorItem(Use use) {
    if (const int text = WhyNoVictory(use.player))
        Tell(text);
    else
        use.Ask(gString::STR(kWinAtOnce), [](Use use) { use.Send(23, 106, {1, use.slot}); });
    use.CloseBag();
}

// --- Fishing. Using the rod again ends it.

void DoFishingProcess(Use use) {
    constexpr int kKeepsStall = 90201, kStops = 1400338;
    if (use.player.KeepsStall()) return Tell(kKeepsStall);
    // The comma runs both calls within one return: fishing is ended first, then the player is
    // told. This has to stand before DoFishing, or using the rod again would start over.
    if (use.player.isDoFishing) return use.player.UnDoFishing(), Tell(kStops);
    // IsFishingTool gives more than yes or no: its number goes along with the slot as the sort of
    // rod.
    use.player.DoFishing(use.slot, DataMgrs::ItemData->IsFishingTool(use.id));
    use.CloseBag();
}

// --- On to other forms

void OpenTrafficDesignDrawingForm(Use use) {
    // A drawing without a compound ends here silently, even during a fight, so the form is never
    // opened for one.
    if (!DataMgrs::Compound2Data->DesingID_To_CompoundID(use.id)) return;
    if (QZ::IsFighting()) return Tell(Texts::kInFight);
    Form<CUI_TrafficDesignDrawingForm>()->View(use.id);
    use.CloseBag();
}

void OpenExchangeCardForm(Use use) {
    if (QZ::IsFighting()) return Tell(Texts::kInFight);
    use.CloseBag();
    // This form gets the slot, while the one for drawings gets the item's number.
    Form<CUI_ExchangeCardForm>()->TryOpenForm(use.slot);
}

void OpenPetVaryForm(Use use) {
    constexpr int kNeedsTwoPets = 1400730;
    const Cplayer& player = use.player;
    if (QZ::IsFighting()) return Tell(Texts::kNotWhileFighting);
    // A spare pet is of kind 1 and is neither the one that fights, nor the horse, nor the one that
    // delivers. Of three such pets with one fighting, two are left and the form opens; if another
    // is the horse, one is left and the player is told.
    const auto isSpare = [&](Ref<CFollowNpc> pet) {
        return pet && DataMgrs::NpcData->GetNpcKind(pet->ID) == 1 && pet != player.m_cGoFightNpc &&
               pet != player.FHorse && pet != player.DeliverFNpc;
    };
    if (std::ranges::count_if(player.aryFollowNpc, isSpare) < 2) return Tell(kNeedsTwoPets);
    Form<CUI_PetvaryForm>()->Open(use.slot);
}

// The handlers here return nothing, so whatever they refuse or send is decided inside them. Only
// the item that wins a fight belongs to the First step; the others are found in Special, mostly by
// a test from the item table.
const ItemUses kUses{
    {UseStep::First, kVictorItem, DoUseVictorItem},
    {UseStep::Special, &Table::IsSaddleUpgradeBall, DoUseSaddleUpgradeBall},
    {UseStep::Special, &Table::IsFriendbroochEnhanceBall, DoUseFriendbroochEnhanceBall},
    {UseStep::Special, {34546, 34676, kGreatWillStone}, DoUSeWillStone},
    {UseStep::Special, &Table::IsDespairBroochEnhanceBall, UseDespairBroochEnhanceBall},
    {UseStep::Special, &Table::IsDesign_Drawings, OpenTrafficDesignDrawingForm},
    {UseStep::Special, &Table::IsGECItem, OpenExchangeCardForm},
    {UseStep::Special, &Table::IsFishingTool, DoFishingProcess},
    {UseStep::Special, &Table::IsChangePetModel, OpenPetVaryForm},
};

}  // namespace
