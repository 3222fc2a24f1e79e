/*
 * Decides which pieces may pass on or receive levels, works out the result and warns before it is
 * made final. WhyNot vets each piece for its place, and Outcome serves both the preview and the
 * warning, so the two agree. Confirm asks a first question, ConfirmAndAsk adds a second if the
 * receiving piece would lose something, and DoSewing ends the path.
 */
#include "client/craftforms/CUI_EquipmentInheritFurnaceForm.h"

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/gItemConst.h"
#include "client/base/types/gSpecialItem.h"
#include "client/base/types/gString.h"
#include "client/craftforms/CraftRules.h"
#include "client/items/CThing.h"

using gString::STR;
using namespace CraftRules;

namespace {

constexpr int kNotWithThatSpar = 72343, kReallyInherit = 73148, kTwoBecomeOne = 73149, kLevelsFall = 73150;
constexpr uint16_t kKeepTheirLevels[] = {21641, 21663, 21666, 22851, 22871, 22872,
                                         23335, 23345, 23346, 24383, 24401, 24402};

template <class Level>
void Weaken(Level& level) {
    // Four fifths of the level, rounded to a whole number: 10 becomes 8, 7 becomes 5.6 and so 6.
    // Levels 1 and 2 come out unchanged.
    level = static_cast<Level>(RoundEven(level * 0.8f));
}

}  // namespace

CUI_EquipmentInheritFurnaceForm::CUI_EquipmentInheritFurnaceForm()
    : MergeForm(gLockConst::SelectedKind_Inherit, 225,
                {.lookIsGiven = 73144, .done = 73146, .failed = 73147}) {}

// An empty text means that the thing may be laid. The order of the checks decides which reason the
// player reads.
std::string CUI_EquipmentInheritFurnaceForm::WhyNot(const CThing& thing, Place place) const {
    const CItemDataManager& items = *DataMgrs::ItemData;
    const uint16_t id = thing.ID();
    const COneItemData& item = DataOf(id);
    const bool isSpecial = item.FitType == gItemFitType::EquipSpecial;
    if (IsHolySword(id) || !items.IsEquipItemId(id) || (isSpecial && item.Kind != kCape) ||
        std::ranges::count(kKeepTheirLevels, id))
        return NotWithThisTool();
    if (items.IsMarryThing(id)) return STR(kNotWith);
    if (items.IsEquipBag(id)) return NotWithThisTool();
    // Of the special pieces only capes get this far, and isSpecial turns them away here with
    // another text.
    if (item.Kind == kGun || isSpecial || item.Restrict & kShopOnly || items.IsSaddle(id) || IsCape(id) ||
        items.isShowBodyCape(id))
        return STR(kNotWith);
    if (items.GetKind(thing.MagicSparId) == kWeaponSpar) return STR(kNotWithThatSpar);
    if (item.AssignId) return NotWithThisTool();
    // The first piece laid has nothing to match. The second must have the same fit type.
    const ItemSlot& other = OtherThan(place);
    return other && DataOf(other.ID()).FitType != item.FitType ? STR(kOtherKind) : "";
}

// Both places must be filled. The state is a copy of the giving piece's, with Differ and Modeling
// from the receiving one, so neither thing is altered.
ThingState CUI_EquipmentInheritFurnaceForm::Outcome() const {
    ThingState state = *m_values.Thing();
    state.Differ = m_look.Thing()->Differ;
    state.Modeling = m_look.Thing()->Modeling;
    if (m_tool.ID() != gSpecialIDConst::DamagedEquipmentInheritID) return state;
    // The spar's number falls by 2 but not below 1: 5 becomes 3, and 2 or 1 becomes 1. A 0 is no
    // spar and must stay 0, or the piece would gain one.
    if (state.MagicSparId) state.MagicSparId = static_cast<uint16_t>(std::max(state.MagicSparId - 2, 1));
    Weaken(state.BeatLv);
    Weaken(state.EnhanceLv);
    return state;
}

void CUI_EquipmentInheritFurnaceForm::Confirm() {
    AskToInherit(kTwoBecomeOne, Callback::To(this, &CUI_EquipmentInheritFurnaceForm::ConfirmAndAsk));
}

void CUI_EquipmentInheritFurnaceForm::ConfirmAndAsk() {
    // Outcome reads both things, and either may have been taken away during the first question.
    if (!m_look || !m_values) return DoSewing();
    const ThingState before = *m_look.Thing(), after = Outcome();
    // One lower value is enough to ask again. With the damaged tool a BeatLv of 8 arrives as 6,
    // which is a loss for a piece that had 7.
    if (after.MagicSparId >= before.MagicSparId && after.BeatLv >= before.BeatLv &&
        after.EnhanceLv >= before.EnhanceLv)
        return DoSewing();
    AskToInherit(kLevelsFall, Callback::To(this, &CUI_EquipmentInheritFurnaceForm::DoSewing));
}

void CUI_EquipmentInheritFurnaceForm::AskToInherit(int warning, Callback yes) {
    AskAbout(AllThings(), STR(warning) + "\n" + STR(kReallyInherit) + "?", std::move(yes));
}
