/*
 * Lets the player put one vehicle of the bag into a slot, shows its wear and its price in points,
 * and repairs it after a question. WhyNot decides what the slot takes, and OnSlotsChange redraws
 * the label and the bar when the slot or the points change. The repair button leads through
 * CheckRepair to the question, and agreeing leads through CheckRepair again to
 * CRepairVehicleManager, which gets the bag slot.
 */
#include "client/vehicles/CUI_RepairVehicleForm.h"

#include "client/base/app/Managers.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CTrafficSettingDataMgr.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/rules/TrafficRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/events/CEventManage.h"
#include "client/hud/CUI_PopInfo.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/shop/CShoppingManager.h"
#include "client/vehicles/CRepairVehicleManager.h"
#include "engine/text/Label.h"
#include "engine/widgets/Bars.h"

using namespace gGameRuleFunc;

namespace {

constexpr int kNoVehicle = 80302, kGetOffFirst = 1400364, kBeyondRepair = 72214, kAsGoodAsNew = 72216,
              kRepairFor = 1400362, kPointsAndCost = 1400363;
constexpr int kOtherRepairableKind = 57;  // of items, besides vehicles

// The price depends on the kind of vehicle, not on its wear, and must fit in a byte. 0 stands for
// one that can't be repaired.
uint8_t CostOf(uint16_t item) {
    return static_cast<uint8_t>(DataMgrs::TrafficSettingDataMgr->GetFixTafficCost(GetTrafficKind(item)));
}
uint32_t Points() { return Manager<CShoppingManager>()->SavePoint(); }

}  // namespace

void CUI_RepairVehicleForm::SetVisible(bool visible) {
    // Hiding is let through at any time, so the form can still close once the event is over.
    if (!visible || Manager<CEventManage>()->DoingEvent()) CUI_ItemGridForm::SetVisible(visible);
}

void CUI_RepairVehicleForm::OnCreateDo() {
    CreateBag(E_PopInfoShowkind::Repair, Action<int>::Do(this, [this](int slot) { m_vehicle.Put(slot); }));
    LinkSlot("input", m_vehicle, E_PopInfoShowkind::Repair);
    OnClick("Btn_Close", &CUI_RepairVehicleForm::Disappear);
    OnClick("Btn_Repair", &CUI_RepairVehicleForm::DoAskRepair);
    DimUnless::On(Child("Btn_Repair"), [this] { return bool(m_vehicle); });
}

int CUI_RepairVehicleForm::WhyNot(const CThing& thing) {
    const auto& items = *DataMgrs::ItemData;
    const bool isVehicle =
        items.IsTrafficTool(thing.ID()) || items.GetKind(thing.ID()) == kOtherRepairableKind;
    // A hold by this form itself doesn't count as busy; one for any other purpose does.
    const uint8_t holder = thing.SelectedKind();
    // All conditions are worked out before the call, so each must cope with any item of the bag,
    // not just vehicles.
    return FirstReason({{Manager<CRepairVehicleManager>()->IsSendFix(), ItemSlot::kRefuseSilently},
                        {!isVehicle || GetTrafficKind(thing.ID()) == E_TrafficKind::None, kNoVehicle},
                        {thing.isLockKind() || (holder && holder != gLockConst::SelectedKind_FixTraffic),
                         CThingManage::kBusyText},
                        {thing.isUsed != E_TrafficUse::None, kGetOffFirst},
                        {CostOf(thing.ID()) == 0, kBeyondRepair}});
}

void CUI_RepairVehicleForm::OnFrame() {
    // Points can change while the form is open without any change of the slot.
    if (Visible() && m_points.Changed(Points())) OnSlotsChange();
}

void CUI_RepairVehicleForm::OnSlotsChange() {
    const int full = GetTrafficDurable(m_vehicle.ID());
    g_Func::SetLabelShow(Child<Label>("Label_NeedGreenDiamonds"),
                         gString::STR(kPointsAndCost, Points(), CostOf(m_vehicle.ID())));
    // A full value of 0 hides the bar, and below it also keeps the division from a zero divisor.
    g_Func::SetGOActive(Child("Damaged"), full > 0);
    // Durable counts the wear, not what is left: 30 of 120 gives 1 - 0.25, a bar at 0.75.
    if (const auto bar = Child<ProgressBar>("Damaged"); bar && full > 0)
        bar->SetValue(1 - static_cast<float>(m_vehicle.Thing()->Durable) / static_cast<float>(full));
}

bool CUI_RepairVehicleForm::CheckRepair() {
    // The slot is tested first because the list reads Thing() at once. An empty slot gives false
    // without a message.
    return m_vehicle && !Refuse({{Points() < CostOf(m_vehicle.ID()), Texts::kTooFewPoints},
                                 {m_vehicle.Thing()->Durable <= 0, kAsGoodAsNew}});
}

void CUI_RepairVehicleForm::DoAskRepair() {
    if (!CheckRepair()) return;
    Form<CUI_PopInfo>()->PopInfoClose();
    Ask("[" + m_vehicle.Thing()->Name() + "]" + gString::STR(kRepairFor, CostOf(m_vehicle.ID())),
        SameThing(m_vehicle.Slot()), Callback::To(this, &CUI_RepairVehicleForm::DoRepair));
}

void CUI_RepairVehicleForm::DoRepair() {
    // Points or wear may have changed while the question stood there.
    if (!CheckRepair()) return;
    // The number is taken before Release gives up the slot that holds it.
    const uint8_t slot = m_vehicle.Slot();
    m_vehicle.Release();
    Manager<CRepairVehicleManager>()->Repair(slot);
}
