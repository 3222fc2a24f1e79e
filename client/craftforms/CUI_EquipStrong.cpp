/*
 * Spends enhance items on one piece of equipment and shows how far it has come. Toggle fixes the
 * enhance item, and Choose lets in only pieces that this item suits. Laying a piece leads to
 * OnSlotsChange, which works out the bar and the texts, while the stock is watched each frame in
 * OnLateFrame. Both buttons take the same way and differ only in the mode: CheckClickUse, the
 * question about binding, then OnClickUse, with CheckTarget run before and after the question.
 */
#include "client/craftforms/CUI_EquipStrong.h"

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/LevelRules.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gItemConst.h"
#include "client/base/types/gSpecialItem.h"
#include "client/base/ui/Refusals.h"
#include "client/craftforms/CraftRules.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "engine/widgets/Bars.h"

using gString::STR;
using namespace CraftRules;
using namespace gGameRuleFunc;

constexpr int kCannot = 1700028, kNoEnhanceItem = 1700033, kAtHighest = 1700037, kNotForShoes = 1700045,
              kNotForWrists = 1700046, kOnlyForSwords = 1700072, kLevel = 1700034, kSwordLevel = 1700073;

void CUI_EquipStrong::Toggle(uint16_t enhanceItem) {
    // A piece laid for another enhance item is let go, as it was checked against that one. The
    // same item again keeps it.
    if (std::exchange(m_iEnhanceID, enhanceItem) != enhanceItem) m_target.Release();
    TriggerAppear();
}

void CUI_EquipStrong::OnCreateDo() {
    CreateBench(/*canDrag=*/false);
    ShowIn("Item_Equip", m_target);
    m_EnhanceItem = BenchCell("Item_EquipStrong");
    OnSpend("Btn_USE", &CUI_EquipStrong::CheckClickUse, UseOne);
    OnSpend("Btn_USEAll", &CUI_EquipStrong::CheckClickUse, UseAll);
}

void CUI_EquipStrong::OnClose() { g_Func::SetGOActive(Child("Light"), false); }

void CUI_EquipStrong::Choose(int slot) {
    using namespace gSpecialIDConst;
    using namespace gItemFitType;
    const CItemDataManager& items = *DataMgrs::ItemData;
    const auto thing = CThingManage::ThingAt(slot);
    if (!thing || !thing->ID()) return;
    const uint16_t id = thing->ID();
    if (Refuse({{thing->Quant() != 1, kCannot}, {!items.Exists(id), Refusal::kSilently}})) return;
    if (gSpecialItem::SpecItemWantBeWeaponAppearance(id, true)) return Tell(thing->Name() + STR(kCannot));
    const int fit = items.GetFitType(id);
    const bool forSwords = m_iEnhanceID == EquipStrongZeus;
    // The sword item takes holy swords alone, and the others take wrist bands or shoes. The last
    // two rows then part those: a wrist band passes the third row with the shoe item and is
    // refused by the fourth.
    if (Refuse({{fit == EquipWeapon && items.IsShopWeapon(id), kCannot},
                {forSwords && !IsHolySword(id), kOnlyForSwords},
                {!forSwords && fit != EquipWrist && fit != EquipShoes, kCannot},
                {fit == EquipWrist && m_iEnhanceID == EquipStrongShoe, kNotForWrists},
                {fit == EquipShoes && m_iEnhanceID == EquipStrongHand, kNotForShoes}}))
        return;
    // There is no return here, so the piece is laid all the same, and CheckTarget refuses it when
    // a button is pressed.
    if (thing->EnhanceLv >= MostEnhancement(id)) Tell(kAtHighest);  // it may still be looked at
    if (!Refuse({{!HasAttributes(id) || items.IsTimeItem(id), kCannot}})) m_target.Put(slot);
}

void CUI_EquipStrong::OnSlotsChange() {
    const uint16_t id = m_target.ID(), points = id ? m_target.Thing()->EnhanceLv : 0;
    const int level = GetEnhanceLevel(points);
    const int highest = GetEnhanceLevel(static_cast<uint16_t>(MostEnhancement(id)));
    // The next level takes one point more than the number of the present one. At level 3, below a
    // highest level of 10, 2 points into the level show as 2/4 and a half-full bar. At level 10
    // both numbers are 10 and the bar is full.
    const int needed = std::min(level + 1, highest);
    const int reached = level < highest ? GetCurrentLevelEnhahceLv(points) : highest;
    if (const auto bar = Child<ProgressBar>("BAR_MARK")) bar->SetValue(static_cast<float>(reached) / needed);
    SetText("Label_BAR", id ? Format("{0}/{1}", reached, needed) : "");
    SetText("Label_StrongLV", id ? STR(IsHolySword(id) ? kSwordLevel : kLevel, level) : "");
    SetText("Label_Increased", IncreaseText(id, level));
}

void CUI_EquipStrong::OnLateFrame() {
    CraftForm::OnLateFrame();
    if (Visible() && m_EnhanceItem) RefreshEnhanceItem();
}

void CUI_EquipStrong::RefreshEnhanceItem() {
    // The count includes items that are busy elsewhere. It is compared together with the cell and
    // the item, so a new cell is filled even if the stock is the same.
    const int stock =
        CThingManage::FindIDX(m_iEnhanceID) ? CThingManage::GetAllQuant(m_iEnhanceID, /*onlyIdle=*/false) : 0;
    if (!m_shownStock.Changed(m_EnhanceItem, m_iEnhanceID, stock)) return;
    m_EnhanceItem->ShowItem(m_iEnhanceID);
    SetText("Label_Stock", std::to_string(stock));
}

// All rows are worked out before Refuse is called, so the third must test m_target itself although
// the second already refuses an empty one. The last row looks for the enhance item that suits the
// piece, not for m_iEnhanceID.
bool CUI_EquipStrong::CheckTarget() const {
    return !Refuse({{m_request.Waiting(), Refusal::kSilently},
                    {!m_target, kChooseEquipment},
                    {m_target && m_target.Thing()->EnhanceLv >= MostEnhancement(m_target.ID()), kAtHighest},
                    {!CThingManage::FindIDX(EnhanceItemFor(m_target.ID())), kNoEnhanceItem}});
}

void CUI_EquipStrong::CheckClickUse(Mode mode) {
    if (!CheckTarget()) return;
    AskIfItBinds(m_target.Slot(), {m_target.Thing()}, Callback::To(this, &CUI_EquipStrong::OnClickUse, mode));
}

void CUI_EquipStrong::OnClickUse(Mode mode) {
    // The piece or the stock may have gone while the question was open. The mode is sent as its
    // number, 1 for one item and 2 for all.
    if (CheckTarget()) m_request.Send(23, 137, PacketWriter().Write<uint8_t>(mode, m_target.Slot()));
}

// Its sparks begin anew whenever they are shown, and end by themselves.
void CUI_EquipStrong::ShowEnhanceLight() {
    if (!Visible()) return;
    // A light still on from the last time would not start anew by being set on again, so it goes
    // off first.
    for (const bool shown : {false, true}) g_Func::SetGOActive(Child("Light"), shown);
}
