/*
 * Judges which items may be smithed, enhanced, inlaid and compounded, and supplies the texts for
 * refusals and gains. Nothing is kept between calls: the answer comes from the item data and from
 * the thing or table passed in. Refusals are listed as pairs of a condition and a text, in order
 * of precedence, so moving a pair changes what the player is told. JudgeCompound first looks at
 * each thing alone, then counts the table into a Laid and applies the rules about combinations.
 */
#include "client/craftforms/CraftRules.h"

#include <algorithm>
#include <vector>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/data/Lookups.h"
#include "client/base/types/IsOneOf.h"
#include "client/base/types/gItemConst.h"
#include "client/base/types/gSpecialItem.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Tell.h"
#include "client/craftforms/CraftForm.h"
#include "client/hud/ItemInfoText.h"
#include "client/items/CBaseThing.h"

using gString::STR;
using namespace gItemFitType;

namespace CraftRules {

namespace {

constexpr int kCannotCompound = 80111;

// What lies on the compound table, by its part in the rules.
struct Laid {
    std::vector<Ref<CBaseThing>> equipment;
    uint16_t spar = 0;
    // These count occupied cells, except spars, which adds up quantities: a single stack of 3
    // spars gives all = 1 and spars = 3.
    int all = 0, spars = 0, scrolls = 0, capes = 0, growthItems = 0, equipmentBags = 0;

    explicit Laid(const CompoundTable& table) {
        for (const auto& thing : table) {
            if (!thing) continue;
            const uint16_t id = thing->ID();
            ++all;
            scrolls += Items().IsMixScroll(id) != 0;
            capes += IsCape(id);
            growthItems += Items().IsUpStatsItem(id);
            equipmentBags += Items().IsEquipBag(id);
            if (Items().IsEquipItemId(id)) equipment.push_back(thing);
            if (!Items().IsMagicSpar(id)) continue;
            // With several kinds of spar the last one on the table stays here; the inlay rules use
            // it only when there is a single spar.
            spar = id;
            spars += thing->Quant();
        }
    }
};

int WhyNotInlay(const CBaseThing& piece, int spar) {
    constexpr int kTakesNoSpar = 81259, kNotIntoGuns = 81260, kOnlyIntoWeapons = 1500007,
                  kNotThisSpar = 1500010;
    const COneItemData& item = Items().GetOneItem(piece.ID());
    if (piece.MagicSparId) return CraftForm::kHasSpar;
    // Capes take any spar and skip the tests below; other special equipment takes none.
    if (item.FitType == EquipSpecial) return IsCape(item.ID) ? 0 : kTakesNoSpar;
    const bool forWeapons = Items().GetKind(spar) == kWeaponSpar;
    const bool isExcepted =
        IsOneOf(item.SpecialAbility, {137, 161, 185}) || IsOneOf(item.ID, {10111, 10116, 11266, 14259});
    // A gun refuses every spar. A weapon spar also needs a weapon that isn't excepted, while other
    // spars go into whatever is left.
    return FirstReason({{item.Kind == kGun, kNotIntoGuns},
                        {forWeapons && item.FitType != EquipWeapon, kOnlyIntoWeapons},
                        {forWeapons && isExcepted, kNotThisSpar}});
}

}  // namespace

bool IsCape(int item) { return Items().IsCareerCape(item) || Items().IsSpecialCape(item); }

bool HasAttributes(int item) {
    constexpr int kSpecialAttribute = 250;
    // Codes 0 and 250 don't count, so an item with nothing but 250 can't be smithed.
    return std::ranges::any_of(Items().GetOneItem(item).Attribute,
                               [](int code) { return code && code != kSpecialAttribute; });
}

int WhyNotSmith(const CBaseThing& thing, int toolKind) {
    constexpr int kShopWeapon = 73081, kCannot = 72221, kAssigned = 72222, kAtHighest = 72218, kTimed = 72217,
                  kToolTooWeak = 1500075, kToolTooStrong = 1500076;
    constexpr int kOnlyTo109 = 2000150, kOnlyTo119 = 2000151, kOnlyTo199 = 1500077;
    constexpr int kLastMasterTool = 15, kSpearTool = 29, kSpear = 12001, kForgedThoughAssigned = 157;
    constexpr int kMasterLevel = 100, kHighestLevel = 200;
    const COneItemData& item = Items().GetOneItem(thing.ID());
    const int level = thing.BeatLv;
    // Kinds 9 to 15 take over at level 100, where ordinary tools stop. The spear tool, 29, is
    // outside that range and works from the start up to 200.
    const bool isMasterTool = toolKind >= 9 && toolKind <= kLastMasterTool;
    // A few weapons end early. The last of the master's tools stops a level before the end.
    const auto [end, nearEnd] = IsOneOf(item.ID, {15084, 15085, 17091}) ? std::pair(110, kOnlyTo109)
                                : IsOneOf(item.ID, {15086, 15087})      ? std::pair(120, kOnlyTo119)
                                                                   : std::pair(kHighestLevel, kOnlyTo199);
    // All conditions are computed before the call, so none may rely on an earlier one having been
    // false. At level 100 an ordinary tool is too weak, at 99 a master's tool too strong. Item
    // 15084 ends at 110: tool 15 is refused from 109 on with its own text, the other master's
    // tools from 110 on. The spear and its tool go only with each other.
    return FirstReason({
        {item.FitType < EquipHead || item.FitType > EquipShoes, CraftForm::kOnlyEquipment},
        {Items().IsShopWeapon(item.ID), kShopWeapon},
        {(item.ID == kSpear) != (toolKind == kSpearTool), kCannot},
        {IsOneOf(item.ID, {17082, 17090}) || (end < kHighestLevel && level >= end), kCannot},
        {isMasterTool && level < kMasterLevel, kToolTooStrong},
        {toolKind == kLastMasterTool && level >= end - 1, nearEnd},
        {!isMasterTool && level >= (toolKind == kSpearTool ? kHighestLevel : kMasterLevel), kToolTooWeak},
        {item.AssignId && item.SpecialAbility != kForgedThoughAssigned, kAssigned},
        {item.Restrict & kShopOnly || !HasAttributes(item.ID), kCannot},
        {level >= kHighestLevel, kAtHighest},
        {Items().IsTimeItem(item.ID), kTimed},
    });
}

int MostEnhancement(int item) {
    return IsHolySword(item) ? gItemConst::MaxZeusHolySwordEnhanceLv : gItemConst::MaxEnhanceLv;
}

uint16_t EnhanceItemFor(int target) {
    using namespace gSpecialIDConst;
    // Shoes and wrist pieces are told by where they are worn; the holy swords are asked about
    // last.
    if (Items().GetFitType(target) == EquipShoes) return EquipStrongShoe;
    if (Items().GetFitType(target) == EquipWrist) return EquipStrongHand;
    return IsHolySword(target) ? EquipStrongZeus : 0;
}

std::string IncreaseText(int id, int level) {
    constexpr int kAnd = 80213;
    const COneItemData& item = Items().GetOneItem(id);
    // Gives 0 for an attribute whose value is not above kNoChange, which leaves it out of the
    // text. If both are left out, the text is empty.
    const auto nameAt = [&](int place) {
        return item.Value[place] > gItemConst::kNoChange ? ItemInfoText::ImprovableName(item.Attribute[place])
                                                         : 0;
    };
    const int first = nameAt(0), second = nameAt(1);
    // One attribute alone gains twice as much as each of two. Level 5 gives +5 and +5, or +10 for
    // a single one. On a holy sword the second is trebled: +15 beside a first, +30 alone.
    const int increase = first && second ? level : 2 * level;
    std::string text;
    if (first) text = STR(first) + "+" + std::to_string(increase);
    if (first && second) text += STR(kAnd);
    if (second) text += STR(second) + "+ " + std::to_string(IsHolySword(id) ? 3 * increase : increase);
    return text;
}

std::string WhyNotCompound(int item) {
    constexpr int kNotThisOne = 80115;
    constexpr int kTooBig = 80113, kIsVehicle = 80106, kOfNoMaterial = 80112;
    // Code 0 means that the item may be compounded. Codes 2, 3 and 4 have a reason that is joined
    // to the common ending; any other code gets the general text.
    const int code = Items().IsCanCompound(item);
    if (const int why =
            FirstReason({{code == 2, kTooBig}, {code == 3, kIsVehicle}, {code == 4, kOfNoMaterial}}))
        return STR(why) + STR(Texts::kComma) + STR(kCannotCompound);
    return code ? STR(kNotThisOne) : "";
}

CompoundVerdict JudgeCompound(const CompoundTable& table) {
    constexpr int kScrollFirst = 1200175, kOneScroll = 1200171, kTooFew = 80114,
                  kTooFewBesideScroll = 1200170, kNotAllAlike = 1300304, kOneSparOnePiece = 81256,
                  kNotWithCapes = 1200215;
    for (const auto& thing : table) {
        if (!thing) continue;
        if (Items().IsCanCompound(thing->ID())) return {thing->Name() + STR(kCannotCompound)};
        if (!Items().IsMixScroll(thing->ID())) continue;
        // A scroll may lie in any cell but the first, and as a single one, not a stack.
        if (thing == table.front()) return {STR(kScrollFirst)};
        if (thing->Quant() != 1) return {STR(kOneScroll)};
    }
    const Laid laid(table);
    // Cells are counted here, not quantities. One stack alone is too few, and so is a scroll with
    // one other thing, since 2 - 1 leaves 1.
    if (const int why = FirstReason({{laid.all < 2, kTooFew},
                                     {laid.scrolls > 1, kOneScroll},
                                     {laid.all - laid.scrolls < 2, kTooFewBesideScroll}}))
        return {STR(why)};
    // Beside a spar, equipment bags don't make the table special, so the inlay rules below decide.
    const int bags = laid.spars ? 0 : laid.equipmentBags;
    const bool isSpecial = laid.growthItems || bags;
    // Growth items or bags must fill all the occupied cells: growth items in 2 of 3 are refused
    // and the table is cleared.
    if (isSpecial && laid.growthItems != laid.all && bags != laid.all)
        return {.refusal = STR(kNotAllAlike), .clearsTable = true};
    if (laid.spars) {
        const auto piece = InlayTarget(table);
        // Exactly two cells may be occupied, one with a single spar and one with the piece; a
        // scroll as a third thing is refused too.
        if (!piece || laid.all != 2) return {STR(kOneSparOnePiece)};
        if (const int why = WhyNotInlay(*piece, laid.spar)) return {"[ " + piece->Name() + " ]" + STR(why)};
    }
    // A cape is welcome only as the piece that takes a spar; without a spar a single cape is one
    // too many.
    if (laid.capes > (laid.spars == 1 ? 1 : 0)) return {STR(kNotWithCapes)};
    // After an inlay losesSpar stays false, as a piece that already has a spar was refused above.
    return {.isSpecial = isSpecial,
            .losesSpar = std::ranges::any_of(laid.equipment, [](auto piece) { return piece->MagicSparId; })};
}

Ref<CBaseThing> InlayTarget(const CompoundTable& table) {
    const Laid laid(table);
    // A stack of two spars gives null here. Whether the piece would take the spar is not asked;
    // WhyNotInlay does that.
    return laid.spars == 1 && laid.equipment.size() == 1 ? laid.equipment.front() : nullptr;
}

}  // namespace CraftRules
