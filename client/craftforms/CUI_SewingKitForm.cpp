/*
 * Judges which look may go onto which weapon or piece of clothing, shows the result and writes it
 * into the thing when the answer comes. WhyNot hands each thing to the weapon or the clothing
 * rules, depending on the tool, and then applies the rules both share. ShowOutcome changes a copy
 * for the preview only. Confirm asks first if trading is at stake, and ApplyResult sets the look
 * for good.
 */
#include "client/craftforms/CUI_SewingKitForm.h"

#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketReader.h"
#include "client/base/types/gItemConst.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/types/gSpecialItem.h"
#include "client/base/types/gString.h"
#include "client/chars/Cplayer.h"
#include "client/craftforms/CraftRules.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"

using gString::STR;
using namespace gItemFitType;
using namespace CraftRules;

namespace {

constexpr int kOnlyALook = 1300400, kNoLookToGive = 1300406, kOtherSex = 73038, kEndsTrade = 72248,
              kUseIt = 72244;
constexpr uint16_t kLookEvenForBows = 10151;

bool IsOnlyALook(uint16_t item) { return gSpecialItem::SpecItemWantBeWeaponAppearance(item, false); }
bool IsLookForAnyWeapon(int item) { return item >= 11267 && item <= 11270; }
// These items take a look whatever their level, and give none.
bool OnlyTakesLooks(int item) { return (item >= 25231 && item <= 25530) || (item >= 25740 && item <= 25745); }

// An ordinary look needs a weapon of its own kind. An item that is only a look goes onto any kind
// but bows, and kLookEvenForBows goes onto those too.
bool LookSuitsWeapon(const COneItemData& look, const COneItemData& weapon) {
    if (!IsOnlyALook(look.ID)) return look.Kind == weapon.Kind;
    return look.ID == kLookEvenForBows || weapon.Kind != kBow;
}

bool SuitsSex(int gender, int sex) {
    using namespace gRoleConst;
    constexpr int kMale = 1, kFemale = 2, kOnlyBoys = 4, kOnlyWomen = 7, kLastGender = 13;
    if (gender == kMale) return sex == Role_Boy || sex == Role_Man;
    if (gender == kFemale) return sex == Role_Girl || sex == Role_Woman;
    // Genders 4 to 7 stand for one role each, counted from Role_Boy: 4 is Role_Boy itself and 6 is
    // the second after it. This needs the role numbers to follow one another. The remaining
    // genders up to 13 suit everyone, and higher ones nobody.
    if (gender >= kOnlyBoys && gender <= kOnlyWomen) return sex == Role_Boy + gender - kOnlyBoys;
    return gender <= kLastGender;
}

}  // namespace

CUI_SewingKitForm::CUI_SewingKitForm()
    : MergeForm(gLockConst::SelectedKind_Sewing, 105,
                {.lookIsGiven = 73036, .done = 72247, .failed = 72250}) {}

bool CUI_SewingKitForm::IsForWeapons() const { return m_tool.ID() == gSpecialIDConst::WeaponMoldID; }

std::pair<int, int> CUI_SewingKitForm::Captions() const {
    constexpr int kLookOfWeapon = 1950015, kWeapon = 1950016, kLookOfClothes = 1950013, kClothes = 1950014;
    return IsForWeapons() ? std::pair(kLookOfWeapon, kWeapon) : std::pair(kLookOfClothes, kClothes);
}

// As in WhyNot, an empty text means no objection.
std::string CUI_SewingKitForm::WhyNotWeapon(const COneItemData& item, Place place) const {
    const CItemDataManager& items = *DataMgrs::ItemData;
    if (item.FitType != EquipWeapon || item.Kind == kGun) return NotWithThisTool();
    if (place == Values && IsOnlyALook(item.ID)) return items.GetName(item.ID) + STR(kOnlyALook);
    const COneItemData& other = DataOf(OtherThan(place).ID());
    // LookSuitsWeapon wants the look first, so the arguments change places with the place being
    // filled. If the other place is empty its ID is 0 and there is nothing to compare.
    if (other.ID && !(place == Look ? LookSuitsWeapon(item, other)
                                    : IsLookForAnyWeapon(other.ID) || LookSuitsWeapon(other, item)))
        return STR(kOtherKind);
    return items.IsMarryThing(item.ID) || items.IsEquipBag(other.ID) ? STR(kNotWith) : "";
}

std::string CUI_SewingKitForm::WhyNotClothing(const COneItemData& item, Place place) const {
    const CItemDataManager& items = *DataMgrs::ItemData;
    if (!items.IsEquipItemId(item.ID) || item.FitType == EquipWeapon) return NotWithThisTool();
    if (item.FitType != EquipSpecial && items.IsMarryThing(item.ID)) return STR(kNotWith);
    // Among special pieces only capes are let through, and the bag check is for the other clothes.
    if (item.FitType == EquipSpecial ? item.Kind != kCape : items.IsEquipBag(item.ID))
        return NotWithThisTool();
    // Such an item is refused only as the giver of a look. In the other place it is welcome.
    return place == Look && OnlyTakesLooks(item.ID) ? STR(kNoLookToGive) : "";
}

std::string CUI_SewingKitForm::WhyNot(const CThing& thing, Place place) const {
    const COneItemData& item = DataOf(thing.ID());
    std::string why = IsForWeapons() ? WhyNotWeapon(item, place) : WhyNotClothing(item, place);
    if (!why.empty()) return why;
    if (!SuitsSex(item.Gender, QZ::InGamePlayer()->OwnSex())) return STR(kOtherSex);
    // Things of level 1 or below are refused, except those that only take looks, and these only in
    // the Values place. Item 25231 at level 1 can thus receive a look.
    if ((item.Level <= 1 && !(place == Values && OnlyTakesLooks(item.ID))) || item.AssignId)
        return NotWithThisTool();
    const ItemSlot& other = OtherThan(place);
    return other && DataOf(other.ID()).FitType != item.FitType ? STR(kOtherKind) : "";
}

void CUI_SewingKitForm::ShowOutcome() {
    // The preview works on a copy, so the thing in the bag keeps its look until ApplyResult.
    ThingState state = *m_values.Thing();
    state.Modeling = m_look.Thing()->ShowID();
    ShowPreview(m_values.ID(), state);
}

void CUI_SewingKitForm::Confirm() {
    using CThingManage::CheckCanTradeThingToFirstUpSet;
    // The question warns that trading ends, so it is left out when neither thing passes the trade
    // check.
    if (!CheckCanTradeThingToFirstUpSet(m_look.Slot()) && !CheckCanTradeThingToFirstUpSet(m_values.Slot()))
        return DoSewing();
    AskAbout(AllThings(), STR(kEndsTrade) + "\n" + STR(kUseIt) + m_tool.Thing()->Name() + "?",
             Callback::To(this, &CUI_SewingKitForm::DoSewing));
}

void CUI_SewingKitForm::ApplyResult(PacketReader& in) {
    // The message holds a byte that names the thing, then two bytes with its new look. They must
    // be read in this order.
    CThing& thing = NamedThing(in.Read<uint8_t>());
    thing.Modeling = in.Read<uint16_t>();
}
