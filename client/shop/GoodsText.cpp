/*
 * Builds short item descriptions from attributes, special abilities and a few particular item IDs.
 * Attribute values are stored shifted by kNoChange, so that value means no effect, higher ones a
 * gain and lower ones a loss. Both description functions collect their pieces in one text and fall
 * back on the item's own Desc if it stays empty. GetGoodsDesc looks inside a wrapping first and
 * then goes the way of GetItemDesc.
 */
#include "client/shop/GoodsText.h"

#include <fmt/format.h>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/E_AttrKind.h"
#include "client/base/types/gItemConst.h"
#include "client/base/types/gString.h"
#include "client/base/ui/CommonTexts.h"
#include "client/hud/ItemInfoText.h"

using gItemConst::kNoChange;
using gString::STR;

namespace {

constexpr int kInBrackets = 1900024, kNeedsLevel = 30016;
constexpr int kChanceOf = 72266, kToStrike = 72267, kToResistSeals = 1200248;
constexpr int kRevives = 73031, kWhenFallen = 73032, kBreak = 73033, kWhenMateFalls = 73039;
constexpr int kForBeasts = 1700029, kForHumanPets = 1700030;
constexpr uint8_t kMedicine = 113, kShotGuard = 119, kCriticalWeapon = 137, kResistSeal = 145,
                  kCapeResistSeal = 162;
constexpr uint16_t kFriendBrooch = 25706, kRevival = 33052, kOwnRevival = 33053, kMateRevival = 33055;
constexpr uint8_t kHumanPets = 9, kBeastPets = 13;  // as genders

bool Is(int code, E_AttrKind kind) { return code == static_cast<int>(kind); }

// An empty field of 0 counts as no change too, and would otherwise show as a large loss.
bool Changes(int value) { return value != 0 && value != kNoChange; }
// A value of kNoChange + 15 gives "+15", and kNoChange - 5 gives "-5".
std::string Change(int value) { return fmt::format("{:+}", int64_t{value} - kNoChange); }

std::string AttributesOf(const COneItemData& item) {
    if (item.ID == kOwnRevival || DataMgrs::ItemData->IsMagicBottle(item.ID)) return {};
    std::string text;
    for (const int i : {0, 1}) {
        const int code = item.Attribute[i];
        // Special is left to SealResistanceOf, which words it as a chance.
        if (!Changes(item.Value[i]) || Is(code, E_AttrKind::Special)) continue;
        // The same attribute is a plain number on other items. Its meaning as a percentage hangs
        // on the item's special ability.
        const bool percent = (item.SpecialAbility == kMedicine && Is(code, E_AttrKind::Exp)) ||
                             (item.SpecialAbility == kShotGuard && Is(code, E_AttrKind::DefShoot));
        // An attribute without a name still shows its number here, whereas GetSaleThingDesc leaves
        // it out.
        const int name = ItemInfoText::AttributeName(code);
        text += (text.empty() ? "" : "、") + (name ? STR(name) : "") + Change(item.Value[i]) +
                (percent ? "%" : "");
    }
    return text;
}

// The first Special attribute above kNoChange decides: kNoChange + 20 reads as 20%.
std::string SealResistanceOf(const COneItemData& item) {
    for (const int i : {0, 1})
        if (Is(item.Attribute[i], E_AttrKind::Special) && item.Value[i] > kNoChange)
            return fmt::format("{}{}%{}", STR(kChanceOf), item.Value[i] - kNoChange, STR(kToResistSeals));
    return {};
}

}  // namespace

std::string GetItemDesc(const COneItemData& item) {
    if (item.ID == kFriendBrooch) return item.Desc;
    std::string text = AttributesOf(item);
    const auto add = [&](const std::string& more) {
        text += (text.empty() ? "" : STR(Texts::kComma)) + more;
    };

    // Level 5 gives 5 * 2 + 10, a chance of 20%. Level 0 adds nothing.
    if (item.SpecialAbility == kCriticalWeapon && item.Level)
        text += fmt::format("{} {}{}%{}", text.empty() ? "" : " ,", STR(kChanceOf), item.Level * 2 + 10,
                            STR(kToStrike));
    if (item.SpecialAbility == kCapeResistSeal || item.SpecialAbility == kResistSeal)
        add(" " + SealResistanceOf(item));
    if (item.ID == kRevival) add(" " + STR(kRevives));
    if (item.ID == kMateRevival) add(STR(kWhenMateFalls) + STR(kBreak) + STR(kRevives));
    if (item.ID == kOwnRevival) add(" " + STR(kWhenFallen) + STR(kBreak) + STR(kRevives));
    if (item.AssignId) text += STR(kInBrackets, item.Desc.Str());
    // This comes before the hints for pets, so a plain Desc is returned without them.
    if (text.empty()) return item.Desc;
    if (item.Gender == kBeastPets) text += STR(kInBrackets, STR(kForBeasts));
    if (item.Gender == kHumanPets && !item.AssignId) text += STR(kInBrackets, STR(kForHumanPets));
    return text;
}

std::string GetSaleThingDesc(const COneItemData& item, bool withLevel) {
    std::string text;
    for (const int i : {0, 1}) {
        // The low byte alone is the code here, so it must be masked before it is compared or
        // looked up.
        const int code = item.Attribute[i] & 0xFF, name = ItemInfoText::AttributeName(code);
        if (!name || Is(code, E_AttrKind::Exp) || Is(code, E_AttrKind::Faith) || item.Value[i] == kNoChange)
            continue;
        text += (text.empty() ? "" : STR(Texts::kComma)) + STR(name) + STR(Texts::kColon) +
                Change(item.Value[i]) + (Is(code, E_AttrKind::DefShoot) ? "%" : "");
    }
    // The level line counts as text, so equipment shown with its level doesn't fall back on Desc.
    if (withLevel && DataMgrs::ItemData->IsEquipItemId(item.ID))
        text += (text.empty() ? "" : "\n") + STR(kNeedsLevel) + std::to_string(item.NeedLV);
    return text.empty() ? item.Desc.Str() : text;
}

// One layer is unwrapped: a PresentID of the content itself isn't followed.
std::string GetGoodsDesc(const COneItemData& item) {
    constexpr uint8_t kNoGrowNpcChange = 173;  // an ability whose PresentID is no content
    const bool wrapped = item.PresentID && item.SpecialAbility != kNoGrowNpcChange;
    return GetItemDesc(wrapped ? DataMgrs::ItemData->GetOneItem(item.PresentID) : item);
}

std::string GoodsBadge(int logKind) {
    constexpr const char* kBadges[] = {
        "", "Icon_New", "Icon_Hot", "Icon_Time", "Icon_SpecItem", "Icon_Limited01", "Icon_Limited02"};
    // 3 gives "Icon_Time", while 7 or a negative number gives the empty text. The signed size
    // keeps a negative number from passing as a huge one.
    return logKind >= 0 && logKind < std::ssize(kBadges) ? kBadges[logKind] : "";
}
