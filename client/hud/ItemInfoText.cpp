/*
 * Builds the texts that describe an item from its table entry and, for a piece somebody has, from
 * its ThingState. PopItemInfo and PopOfferInfo both go through Describe, which joins the parts in
 * the order they are shown; a part that does not apply is an empty string and leaves no blank
 * line. AttributeText also serves PopMakeThingInfo and Bonuses, which show the plain table values.
 * Those values are stored with kNoChange added, so it has to be subtracted before a change is
 * shown.
 */
#include "client/hud/ItemInfoText.h"

#include <algorithm>
#include <cmath>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/data/Lookups.h"
#include "client/base/rules/LevelRules.h"
#include "client/base/rules/RoleRules.h"
#include "client/base/types/Times.h"
#include "client/base/types/gItemConst.h"
#include "client/base/types/gString.h"
#include "client/base/ui/CommonTexts.h"
#include "client/chars/Cplayer.h"
#include "client/items/TEquip.h"

using gItemConst::kNoChange;
using gString::STR;

namespace {

constexpr const char* kColor = "[FFFF00FF]";
constexpr int kMagicStore = 2'000'000;
constexpr int kBreak = 73033, kRebornLearnMore = 73041, kPercent = 73042, kDays = 72194, kHours = 72196,
              kLessThanAnHour = 72195, kTimeLeft = 79107, kMinutesLeft = 1400291, kUsesLeft = 72275,
              kTimes = 72276, kCondition = 20356, kWorkedOn = 81253, kAndEnhanced = 1700047,
              kEnhanced = 1700048, kNeedsLevel = 20355, kGrade = 80593, kPledge = 80507, kInside = 73057,
              kLook = 72249, kCriticalHits = 1700055, kOpenBracket = 80210, kCloseBracket = 80211,
              kSize = 80598;

// A negative number brings its own minus, so only the plus is added; 0 becomes "+0".
std::string Signed(int64_t value) { return (value < 0 ? "" : "+") + std::to_string(value); }

struct AttributeName {
    E_AttrKind kind;
    int text;
    bool counts;  // for what forging and enhancing add
};
// Entries are found by kind, so their order is free. A kind that is missing here is shown as a
// bare number, without a name.
constexpr AttributeName kNames[] = {
    {E_AttrKind::Hp, 80156, true},     {E_AttrKind::Sp, 80157, true},        {E_AttrKind::Exp, 20035, false},
    {E_AttrKind::Faith, 80599, false}, {E_AttrKind::DefShoot, 11000, false}, {E_AttrKind::EMHp, 80171, true},
    {E_AttrKind::EMSp, 80172, true},   {E_AttrKind::EAtk, 80166, true},      {E_AttrKind::EDef, 80167, true},
    {E_AttrKind::ESpd, 80170, true},   {E_AttrKind::EMAtk, 80168, true},     {E_AttrKind::EMDef, 80169, true},
};
const AttributeName* NameOf(E_AttrKind kind) {
    const auto name = std::ranges::find(kNames, kind, &AttributeName::kind);
    return name == std::end(kNames) ? nullptr : name;
}
const AttributeName* NameOf(int code) {
    // Codes outside 0 to 255 are turned away before the cast and give null, like a kind without a
    // name.
    return std::in_range<uint8_t>(code) ? NameOf(static_cast<E_AttrKind>(code)) : nullptr;
}

struct Attribute {
    E_AttrKind kind;
    int64_t value;

    // Both 0 and kNoChange stand for a place that changes nothing. A value between them is a loss:
    // it shows, but does not raise.
    bool Shows() const { return kind != E_AttrKind::Special && value != 0 && value != kNoChange; }
    bool Raises() const { return value > kNoChange; }
};
Attribute AttributeOf(const COneItemData& item, int place) {
    return {static_cast<E_AttrKind>(item.Attribute[place]), item.Value[place]};
}
// Counts, among the two attributes of an item, those that raise something and whose kind passes
// the given test. Share then splits a bonus by the result, which is 0, 1 or 2.
template <class Counts>
int CountRaised(const COneItemData& item, Counts counts) {
    int count = 0;
    for (int place = 0; place < 2; ++place)
        if (const auto one = AttributeOf(item, place); one.Raises() && counts(one.kind)) ++count;
    return count;
}

// An item that raises one attribute gets all of a bonus there; two share it.
int Share(int bonus, int raised) { return raised == 1 ? 2 * bonus : raised == 2 ? bonus : 0; }

// The name of the attribute and by how much it changes; empty when there is nothing to tell. Reborn players
// learn more from books of experience, which adds a remark.
std::string AttributeText(const COneItemData& item, Attribute attribute, int differ, std::string& remark) {
    if (!attribute.Shows()) return {};
    std::string text;
    if (const auto* name = NameOf(attribute.kind)) text = STR(name->text) + STR(Texts::kColon);
    // A table value of kNoChange + 30 on a piece that differs by -2 is shown as "+28".
    text += Signed(attribute.value + differ - kNoChange);
    const bool learns = item.SpecialAbility == 113 && attribute.kind == E_AttrKind::Exp;
    if (learns || (item.SpecialAbility == 119 && attribute.kind == E_AttrKind::DefShoot)) text += "%";
    const auto player = QZ::InGamePlayer();
    // Each point of the book counts twentyfold in the remark: a value of kNoChange + 5 shows "+5%"
    // and puts 100 into the remark. The remark is handed back apart from the line because callers
    // place it after the item's description.
    if (learns && player && player->GetAttr(E_AttrKind::TrueLv) >= gGameRuleFunc::CalcTrueLv(162, 1))
        remark = STR(kBreak) + STR(kRebornLearnMore) + std::to_string(20 * (attribute.value - kNoChange)) +
                 STR(kPercent);
    return text;
}

// How far this piece differs from the table: a sign and three bits for each attribute.
int DifferAt(int place, uint8_t differ) {
    // The high four bits belong to the first attribute, the low four to the second, and 8 is the
    // sign. With 0x2B the first differs by 2 and the second, 1011 in bits, by -3.
    const int bits = place == 0 ? differ >> 4 : differ & 15;
    return bits & 8 ? -(bits & 7) : bits;
}

// The element that at least five worn things share, when it works as a set.
int SetElement() {
    const auto player = QZ::InGamePlayer();
    if (!player) return 0;
    int element = 0, count = 0;
    for (const auto& worn : player->Equip) {
        // Empty places, things without an element and ids that the table does not know are left
        // out of the count.
        if (!worn || worn->Element == 0 || !Items().Exists(worn->ID())) continue;
        if (element == 0) element = worn->Element;
        count += worn->Element == element;
    }
    return count >= 5 && gGameRuleFunc::IsMagicSparDbSet(element) ? element : 0;
}

// On the anvil, what one wears gets better, but for capes.
bool IsForged(const COneItemData& item, const ThingState& state) {
    return item.FitType >= 1 && item.FitType <= 5 && state.BeatLv != 0;
}

int SparBonus(const COneItemData& item, const ThingState& state, bool worn) {
    if (!Items().IsEquipItemId(item.ID) || Items().GetKind(state.MagicSparId) != 52) return 0;
    // The level of the spar is the bonus that Share splits. Level 4 gives 8 to a single raised
    // attribute or 4 to each of two, and a working set doubles that to 16 or 8. The test is wider
    // than the one in Attributes: kinds without a name count here as well.
    const int bonus = Share(Items().GetLevel(state.MagicSparId), CountRaised(item, [](E_AttrKind kind) {
                                return kind != E_AttrKind::None && kind != E_AttrKind::Special;
                            }));
    const int set = worn ? SetElement() : 0;
    const auto capeOfCareer = [&] {
        return Items().IsCareerCape(item.ID) && item.FitType == 6 &&
               gGameRuleFunc::IsSetEquipMatchCareer(set, QZ::InGamePlayer()->Job);
    };
    // The test of set must stay first. SetElement gives 0 when there is no player, and so the
    // lambda, which uses the player without asking, is not run then.
    return set && (state.Element != 0 || capeOfCareer()) ? 2 * bonus : bonus;
}

std::string Attributes(const COneItemData& item, const ThingState& state, bool worn, std::string& remark) {
    // Counted before the loop, because the share of each attribute depends on how many there are
    // in all.
    const int raised = CountRaised(item, [](E_AttrKind kind) {
        const auto* name = NameOf(kind);
        return name && name->counts;
    });
    const int spar = SparBonus(item, state, worn);
    const int beat = IsForged(item, state) ? Share(state.BeatLv, raised) : 0;
    const int enhance = Share(gGameRuleFunc::GetEnhanceLevel(state.EnhanceLv), raised);
    const bool isHolySword = gItemConst::IsHolySword(item.ID);  // enhanced by rules of its own
    std::string text;
    for (int place = 0; place < 2; ++place) {
        const auto attribute = AttributeOf(item, place);
        const std::string line = AttributeText(item, attribute, DifferAt(place, state.Differ), remark);
        // A place that shows nothing gets no bonus either, not even the enhancement of a holy
        // sword.
        if (line.empty()) continue;
        std::string bonus;
        // Bonuses are listed and not added up, in the order spar, forging, enhancement. An
        // attribute of +30 with 8 from the spar and 4 from forging reads "+30 +8+4".
        if (attribute.Raises() && spar != 0) bonus += Signed(spar);
        if (attribute.Raises() && beat > 0) bonus += Signed(beat);
        if (enhance > 0 && (attribute.Raises() || isHolySword)) {
            // Holy swords show their enhancement on attributes that are not raised too, and three
            // times over on a raised EMHp: a share of 4 is "+12" there and "+4" elsewhere.
            const bool threefold = isHolySword && attribute.Raises() && attribute.kind == E_AttrKind::EMHp;
            bonus += Signed(threefold ? 3 * enhance : enhance);
        }
        text += line + (bonus.empty() ? "" : " " + bonus) + "\n";
    }
    return text;
}

std::string MagicBottle(const COneItemData& item, const ThingState& state) {
    const int kind = Items().IsMagicBottle(item.ID);
    if (kind == 0) return {};
    // Kinds 1 and 2 carry their store in the piece itself: the table gives the room, and Durable
    // is what has been taken. With room for 1000 and 300 taken, the text is "700/1000".
    if (kind <= 2) {
        const int64_t room = int64_t{item.Value[0]} - kNoChange;
        return std::to_string(room - state.Durable) + "/" + std::to_string(room) + "\n";
    }
    const auto player = QZ::InGamePlayer();
    // Higher kinds draw on a store kept with the player, where kind 3 has index 1. Without a
    // player the store is shown as 0.
    return std::to_string(player ? player->EMagicBottleSaveNum.at(kind - 2) : 0) + "/" +
           std::to_string(kMagicStore) + "\n";
}

// It begins to count when the player gets it.
std::string TimeLeft(const COneItemData& item, const ThingState& state) {
    if (!Items().IsTimeItem(item.ID)) return {};
    const auto server = Manager<ServerSettings>();
    // Server time is counted in days, hence the 24 to get hours. An AvailTime of 0 means that the
    // time has not begun, so the full span is shown.
    const double passed = state.AvailTime == 0 || !server ? 0 : 24 * (server->ServerTime() - state.AvailTime);
    // Kept between 0 and the full span, so a clock that is behind cannot promise more than the
    // item has. Of 72 hours, 36 are left after a day and a half, shown as one day and twelve
    // hours.
    const int left =
        static_cast<int>(std::fmin(std::fmax(item.ItemAvailTime - passed, 0), item.ItemAvailTime));
    const std::string span = g_Func::SpanText({{left / 24, kDays}, {left % 24, kHours}});
    return STR(kTimeLeft) + ": " + (span.empty() ? STR(kLessThanAnHour) : span) + "\n";
}

std::string UsesLeft(const COneItemData& item, const ThingState& state) {
    if (!Items().IsShowUseCountItem(item.ID)) return {};
    // For these, Damage is counted in the same unit as UseCount and is subtracted directly.
    if (Items().IsKungDoll(item.ID))
        return STR(kMinutesLeft, std::max(item.UseCount - state.Damage, 0)) + "\n";
    // Damage runs up to 250, and the uses left are rounded up. Of 10 uses, 6 are left at Damage
    // 100 and 1 at 249; at 250 there are none.
    const int left = (int{item.UseCount} * std::max(250 - state.Damage, 0) + 249) / 250;
    return STR(kUsesLeft) + ": " + std::to_string(left) + STR(kTimes) + "\n";
}

std::string Condition(const COneItemData& item, const ThingState& state) {
    const bool isFullEgg = Items().IsEggItem(item.ID) == 2 && state.GetItemID != 0;
    const bool wears = Items().IsEquipItemId(item.ID) && !Items().IsShowUseCountItem(item.ID);
    if (!isFullEgg && !wears) return {};
    int text = 20357;  // as good as new; each of the next ones is worse
    // Each limit reached moves one text further, so the four texts must have consecutive ids:
    // Damage 150 keeps 20357, and 200 gives 20359.
    for (const int limit : {151, 200, 250}) text += state.Damage >= limit;
    return STR(kCondition) + " " + STR(text) + "\n";
}

std::string SparAndEnhancement(const COneItemData& item, const ThingState& state) {
    const bool hasSpar = Items().IsMagicSpar(state.MagicSparId);
    // Holy swords are left out, so their enhancement shows only in the lines of attributes.
    const bool enhanced = state.EnhanceLv != 0 && !gItemConst::IsHolySword(item.ID);
    if (!hasSpar && !enhanced) return {};
    std::string text = STR(kWorkedOn) + ": ";
    if (hasSpar) text += Items().GetName(state.MagicSparId);
    if (enhanced)
        text += STR(hasSpar ? kAndEnhanced : kEnhanced, gGameRuleFunc::GetEnhanceLevel(state.EnhanceLv));
    return text + "\n";
}

std::string LevelNeeded(const COneItemData& item) {
    return item.NeedLV ? STR(kNeedsLevel) + std::to_string(item.NeedLV) + "\n" : std::string();
}
std::string Grade(const COneItemData& item) {
    return STR(kGrade) + STR(Texts::kColon) + std::to_string(item.Level) + "\n";
}

// Without a piece, there is nothing to tell of its condition and of what is left of it.
std::string Describe(uint16_t id, const ThingState& state, bool worn, bool isPiece) {
    const COneItemData& item = Items().GetOneItem(id);
    // An entry with id 0 counts as no item, and the whole text is empty.
    if (item.ID == 0) return {};
    const bool isBottle = Items().IsMagicBottle(id) != 0;
    std::string remark;

    std::string text = kColor;
    text += "[ " + item.Name.Str();
    // Bottles show neither forging nor attributes; MagicBottle reads their first value as room
    // instead.
    if (!isBottle && IsForged(item, state)) text += Signed(state.BeatLv);
    if (!isBottle && state.SaddleBeatLv) text += Signed(state.SaddleBeatLv);
    text += " ]\n";
    if (Items().IsPledgeItem(id)) text += "< " + STR(kPledge) + " >\n";
    if (!isBottle) text += Attributes(item, state, worn, remark);
    text += Grade(item) + LevelNeeded(item) + MagicBottle(item, state);
    if (isPiece) text += TimeLeft(item, state) + UsesLeft(item, state);
    if (Items().IsEggItem(id) == 2 && state.GetItemID)
        text += STR(kInside) + ": " + Items().GetName(state.GetItemID) + "\n";
    if (isPiece) text += Condition(item, state) + SparAndEnhancement(item, state);
    if (state.Modeling) text += STR(kLook) + ": " + Items().GetName(state.Modeling) + "\n";
    text += item.Desc.Str() + remark;
    // One point for every two levels of forging, rounded down and capped: level 9 gives 4, and 50
    // is reached at level 100.
    if (isPiece && Items().IsBeatEnhaceCriWe(id))
        text += STR(kCriticalHits, std::min(state.BeatLv / 2, 50));  // begins a new line
    return text + "\n";
}

}  // namespace

std::string ItemInfoText::PopItemInfo(uint16_t id, const ThingState& state, bool worn) {
    return Describe(id, state, worn, /*isPiece=*/true);
}

// Describes an item nobody has yet, with a default state in place of a real one; nothing is said
// of time, uses or condition.
std::string ItemInfoText::PopOfferInfo(uint16_t id) {
    return Describe(id, {}, /*worn=*/false, /*isPiece=*/false);
}

std::string ItemInfoText::PopMakeThingInfo(uint16_t id) {
    const COneItemData& item = Items().GetOneItem(id);
    std::string text = kColor + STR(Texts::kOpenQuote) + item.Name.Str() + STR(Texts::kCloseQuote) + "\n";
    constexpr std::pair<uint8_t, int> kKinds[] = {{28, 80594}, {29, 80595}, {30, 80596}, {39, 80597}};
    for (const auto& [kind, name] : kKinds)
        if (item.Kind == kind) text += STR(kOpenBracket) + STR(name) + STR(kCloseBracket) + "\n";
    if (Items().IsBigSizeItem(id))
        text += STR(kSize) + STR(Texts::kColon) + std::to_string(item.ItemW) + "x" +
                std::to_string(item.ItemH) + "\n";
    std::string remark;
    // A differ of 0 is passed, as no piece exists that could deviate from the table.
    for (int place = 0; place < 2; ++place)
        if (const std::string line = AttributeText(item, AttributeOf(item, place), 0, remark); !line.empty())
            text += line + "\n";
    return text + LevelNeeded(item) + Grade(item) + item.Desc.Str() + remark + "\n";
}

std::string ItemInfoText::Bonuses(uint16_t id) {
    const COneItemData& item = Items().GetOneItem(id);
    // AttributeText needs somewhere to put the remark, but this short line leaves it out.
    std::string line, remark;
    for (int place = 0; place < 2; ++place)
        if (const std::string text = AttributeText(item, AttributeOf(item, place), 0, remark); !text.empty())
            line += (line.empty() ? "" : "，") + text;
    return line;
}

int ItemInfoText::AttributeName(int attribute) {
    // The result is the number of a text, and 0 means that the attribute has no name.
    const auto* name = NameOf(attribute);
    return name ? name->text : 0;
}

int ItemInfoText::ImprovableName(int attribute) {
    const auto* name = NameOf(attribute);
    // Gives 0 also for named attributes that forging does not improve: Exp has the text 20035 in
    // AttributeName, but none here.
    return name && name->counts ? name->text : 0;
}
