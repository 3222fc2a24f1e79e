/*
 * Holds one bag item in the smith's cell and has it beaten for shop points, or has a shop weapon
 * turned into the next of its chain. SetUseItemInfo checks a chosen slot and Hold locks it; the
 * beat buttons then go through CheckClickUse and OnClickBeat, which either passes the order to
 * CShoppingManager or opens the confirmation that Confirm answers. OnFrame compares the bag with
 * what was last shown, so a result reaches the labels without a call from outside. Slot 0 means
 * that nothing is held.
 */
#include "client/shop/mall/BeatPanel.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gSpecialItem.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/craftforms/CraftRules.h"
#include "client/hud/CUI_PopInfo.h"
#include "client/hud/E_PopInfoShowkind.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/forms/CTCY_EquipImage.h"
#include "client/items/forms/ItemCells.h"
#include "client/shop/CShoppingManager.h"
#include "engine/text/Label.h"

using namespace g_Func;
using gString::STR;

namespace {

constexpr int kCannot = 72221, kOnlyALook = 1300401, kAssigned = 72222, kAtHighest = 72218, kTimed = 72217;
constexpr int kChooseOne = 1700023, kBindsIt = 73142, kLastOfChain = 72243, kNoRoom = 90324,
              kOneAtATime = 1700036;
constexpr int kCost = 1900013, kNoCost = 1900015, kLevel = 1900014, kOnceTitle = 1700026, kTenTitle = 1700027;
constexpr int kUpgradeIt = 1700018, kYouHave = 20750, kOnceCosts = 72223, kTenCost = 1700025,
              kPoints = 1900023, kSure = 72224;
// The first id is refused by CanBeBeaten; the second serves to ask whether the bag has room for a
// shop weapon.
constexpr uint16_t kUnbeatable = 12001, kFirstShopWeapon = 11101;
constexpr uint8_t kBeatableThoughAssigned = 157, kHighestLevel = 100;

int CostOfOne() { return QZ::InGamePlayer()->IsBeatOnSale ? 1 : 3; }

bool CanBeBeaten(const CThing& thing) {  // the player is told why not
    const CItemDataManager& items = *DataMgrs::ItemData;
    const COneItemData& item = items.GetOneItem(thing.ID());
    // A stack is refused whatever it holds, and an id without item data is turned away without a
    // word.
    if (Refuse({{thing.Quant() != 1, kCannot}, {!item.ID, Refusal::kSilently}})) return false;
    if (gSpecialItem::SpecItemWantBeWeaponAppearance(item.ID, true)) {
        Tell(thing.Name() + STR(kOnlyALook));
        return false;
    }
    const bool plain = !CraftRules::HasAttributes(item.ID);
    // Shop weapons skip this block, as their level comes from their id and not from BeatLv, but
    // not the check on timed items after it. An item with an AssignId needs ability 157 to pass.
    // Level 99 may still be beaten, 100 may not.
    if (!items.IsShopWeapon(item.ID) &&
        Refuse({{item.FitType < 1 || item.FitType > 5, kCannot},
                {item.AssignId && item.SpecialAbility != kBeatableThoughAssigned, kAssigned},
                {item.ID == kUnbeatable || (item.Restrict & CraftRules::kShopOnly) || plain, kCannot},
                {thing.BeatLv >= kHighestLevel, kAtHighest}}))
        return false;
    return !Refuse({{items.IsTimeItem(item.ID) != 0, kTimed}});
}

// A shop weapon becomes the next one of its chain instead. The player is told why not.
bool CheckCanBecomeNext(uint16_t item, bool tenTimes) {
    const CItemDataManager& items = *DataMgrs::ItemData;
    // Other equipment passes at once. A shop weapon goes one step at a time, needs a successor and
    // needs room in the bag, which is asked for with the first shop weapon's id whatever the next
    // one is.
    return !items.IsShopWeapon(item) || !Refuse({{tenTimes, kOneAtATime},
                                                 {!items.HasNextBeatLv(item), kLastOfChain},
                                                 {!CThingManage::HasRoomFor(kFirstShopWeapon), kNoRoom}});
}

}  // namespace

// The bag's fifty cells are made only for those who come here.
void BeatPanel::Open() {
    // The flag is set in the same step as it is read, so a later call leaves here and no cell or
    // handler is made twice.
    if (std::exchange(m_isBuilt, true)) return;
    const auto choose = Action<int>::To(this, &BeatPanel::SetUseItemInfo);
    ItemCells::CreateBag(Child("Items"), E_PopInfoShowkind::BeatItem, choose);
    if (const auto cell = CTCY_EquipImage::HandleCreate(Child("SmithItem"))) {
        cell->showsLock = cell->canDrag = false;
        cell->SetSource([self = Ref(this)] { return self ? self->m_item.Thing() : nullptr; });
        cell->onTap = Action<Ref<CTCY_EquipImage>>::Do(this, [this] { CancelSmithSlot(); });
        cell->OnDropFromBag(choose);
    }
    OnSpend("Btn_Beat", &BeatPanel::CheckClickUse, false);
    OnSpend("Btn_BeatTen", &BeatPanel::CheckClickUse, true);
    OnSpend("Btn_Confirm", &BeatPanel::Confirm);
    OnClick("Btn_Cancel", &BeatPanel::CloseSmithCheck);
    OnClick("Btn_Close", &BeatPanel::CloseSmithCheck);
}

// Reached by a tap in the bag and by a drop on the smith's cell. Choosing the slot that is already
// held does nothing.
void BeatPanel::SetUseItemInfo(int slot) {
    if (slot != BeatIdx() && CanBeBeaten(*CThingManage::ThingAt(slot)) && CThingManage::CheckFree(slot))
        Hold(slot);
}

// The slot of a shop weapon is remembered apart from the lock, since OnFrame needs it when the
// lock has lost its thing. Other items set it to 0.
void BeatPanel::Hold(int slot) {
    m_item.Hold(CThingManage::ThingAt(slot), slot);
    m_shopWeaponSlot = DataMgrs::ItemData->IsShopWeapon(m_item.ID()) ? slot : 0;
}

void BeatPanel::CancelSmithSlot() {
    m_item.Release();
    // Without this, OnFrame would take the weapon up again in the next frame.
    m_shopWeaponSlot = 0;
}

void BeatPanel::MarkBusy(int slot) {
    // An empty smith's cell has slot 0, too, so 0 must not count as a match.
    if (slot && slot == BeatIdx()) m_item.ServerKnows(gLockConst::Lock_BeatItem);
}

void BeatPanel::OnFrame() {
    if (!QZ::InGamePlayer()) return;
    // The lock is empty but a shop weapon lies in the remembered slot: it is held again, so that
    // the player can go on along the chain.
    if (!m_item && DataMgrs::ItemData->IsShopWeapon(CThingManage::IdAt(m_shopWeaponSlot)))
        Hold(m_shopWeaponSlot);
    const uint16_t item = CThingManage::IdAt(BeatIdx());
    const bool shopWeapon = DataMgrs::ItemData->IsShopWeapon(item);
    const int level = shopWeapon ? CItemDataManager::ShopWeaponBeatLv(item)
                      : item     ? CThingManage::ThingAt(BeatIdx())->BeatLv
                                 : 0;
    // The cost is watched as well, so a sale that begins or ends renews the label and closes a
    // question that names the old price.
    if (!m_shown.Changed(BeatIdx(), item, level, CostOfOne())) return;
    CloseSmithCheck();  // it asked about something else
    SetLabelShow(Child<Label>("Label_smithCost"),
                 item && !shopWeapon ? STR(kCost, CostOfOne()) : STR(kNoCost));
    SetLabelShow(Child<Label>("Label_smithLv"), STR(kLevel) + (item ? "+" + std::to_string(level) : ""));
}

void BeatPanel::CheckClickUse(bool tenTimes) {
    if (!BeatIdx()) return Tell(kChooseOne);
    Form<CUI_PopInfo>()->PopInfoClose();
    if (!CheckCanBecomeNext(m_item.ID(), tenTimes)) return;
    if (!CThingManage::CheckCanTradeThingToFirstUpSet(BeatIdx())) return OnClickBeat(tenTimes);
    // The question about binding is tied to the slot for which it was asked, and to the life of
    // the panel.
    const Subject stillThere = [self = Ref(this), slot = BeatIdx()] {
        return self && self->BeatIdx() == slot;
    };
    Ask(STR(kBindsIt), stillThere, Callback::To(this, &BeatPanel::OnClickBeat, tenTimes));
}

void BeatPanel::OnClickBeat(bool tenTimes) {
    const CItemDataManager& items = *DataMgrs::ItemData;
    const uint16_t item = CThingManage::IdAt(BeatIdx());
    const auto shop = Manager<CShoppingManager>();
    Order order{tenTimes};
    std::string question;
    // Checked again, because the question about binding may have stood open since CheckClickUse
    // did so.
    if (!CheckCanBecomeNext(item, tenTimes)) return;
    if (items.IsShopWeapon(item)) {
        question = STR(kUpgradeIt, items.GetName(item), items.ShopWeaponBeatLv(item) + 1);
    } else {
        // Ten beats cost 10 points during a sale and 30 otherwise. An order equal to the agreed
        // one goes out at once; another price or number of beats is asked about anew.
        order.cost = CostOfOne() * (tenTimes ? 10 : 1);
        if (order == m_agreed) return shop->DoBeating(BeatIdx(), tenTimes);
        question = STR(kYouHave) + std::to_string(shop->SavePoint()) + "\n" +
                   STR(tenTimes ? kTenCost : kOnceCosts) + "[FFFF00]" + std::to_string(order.cost) +
                   STR(kPoints) + "[FFFFFF]\n" + STR(kSure);
    }
    // Withdrawn before asking, so that closing the question leaves no agreement behind.
    m_agreed.reset();
    m_asked = order;
    SetLabelShow(Child<Label>("Label_SmithTitle"), STR(tenTimes ? kTenTitle : kOnceTitle));
    SetLabelShow(Child<Label>("Label_SmithCheckInfo"), question);
    SetGOActive(Child("SmithCheck"), true);
}

void BeatPanel::Confirm() {
    if (!m_asked) return;
    // Copied first, as closing the question clears m_asked. A second tap then finds nothing asked
    // and sends nothing.
    m_agreed = m_asked;
    CloseSmithCheck();
    Manager<CShoppingManager>()->DoBeating(BeatIdx(), m_agreed->tenTimes);
}

void BeatPanel::CloseSmithCheck() {
    m_asked.reset();
    SetGOActive(Child("SmithCheck"), false);
}
