/*
 * Repairs a chosen piece with a chosen tool and watches for the result. Using a tool from the bag
 * toggles the form; taps on the form's bag cells then set m_item or m_tool. DoUse sends the
 * request and notes the damage in m_sent, and OnLateFrame goes through these notes until the
 * damage falls, the thing is gone or the time runs out.
 */
#include "client/craftforms/services/CUI_RepairForm.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/net/PendingRequest.h"
#include "client/base/rules/RoleTables.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/ItemUse.h"
#include "engine/core/World.h"
#include "engine/text/Label.h"

using Cell = Ref<CTCY_EquipImage>;

namespace {

constexpr int kUndamaged = 1200078, kNotInFight = 1200079, kRepaired = 1200080, kNotRepairable = 40332;
constexpr uint16_t kQuietlyRepairedItem = 25746;

bool IsRepairable(int slot) {
    const CItemDataManager& items = *DataMgrs::ItemData;
    const uint16_t id = CThingManage::IdAt(slot);
    const COneItemData& item = items.GetOneItem(id);
    return CThingManage::IsFree(slot) && !item.UseCount && item.Kind >= 1 && item.Kind <= 16 &&
           item.FitType >= 1 && item.FitType <= 6 && !items.IsEquipBag(id) &&
           !std::ranges::count(gRoleConst::CBrokenEquipIDList, id);
}

const ItemUses kUses{{UseStep::Request, &CItemDataManager::IsRepairTool, [](const ItemUse& use) {
                          Form<CUI_RepairForm>()->Toggle(use.slot);
                          use.CloseBag();
                      }}};

}  // namespace

void CUI_RepairForm::Toggle(int toolSlot) {
    // Set before the form appears, since OnAppearDo shows this tool's texts. If the call closes
    // the form instead, OnClose empties it again.
    m_tool = ChosenThing(toolSlot);
    TriggerAppear();
}

void CUI_RepairForm::OnCreateDo() {
    if (const auto bag = CreateBag(E_PopInfoShowkind::Repair)) {
        for (const Cell& cell : bag->All()) cell->canDrag = false;
        bag->OnTap(Action<Cell>::Do(this, [this, bag](Cell cell) {
            bag->ShowInfo(cell->Index());
            SetSelectItem(cell->Index());
        }));
    }
    for (const auto& [name, chosen] : {std::pair{"input", &m_item}, {"Tool", &m_tool}})
        if (const Cell cell = CTCY_EquipImage::HandleCreate(Child(name))) {
            cell->canDrag = false;
            // The cell asks for its thing through a pointer to the member, so it follows each new
            // choice; the Ref covers a form that is gone.
            cell->SetSource([form = Ref(this), chosen] { return form ? chosen->Thing() : nullptr; });
        }
    OnSpend("Btn_determine", &CUI_RepairForm::DoUse);
    DimUnless::On(Child("Btn_determine"), [this] { return m_item && m_tool; });
    OnClick("Btn_Close", &CUI_RepairForm::Disappear);
}

void CUI_RepairForm::OnLateFrame() {
    if (Visible() && m_shownTool.Changed(m_tool.ID())) SetAndShowToolsInfo();
    // Runs while the form is hidden too, so a repair is still reported after closing.
    std::erase_if(m_sent, [this](const Sent& repair) { return IsOver(repair); });
}

bool CUI_RepairForm::IsOver(const Sent& repair) {
    const auto thing = repair.item.Thing();
    if (!thing || World::Time() > repair.until) return true;
    // Sent at damage 40, it waits while the damage is 40 or more and is done at 39 or less.
    if (thing->Damage >= repair.damage) return false;
    Tell(thing->Name() + gString::STR(kRepaired));
    QZ::PlaySEB("wav0152");
    return true;
}

void CUI_RepairForm::SetAndShowToolsInfo() {
    const CItemDataManager& items = *DataMgrs::ItemData;
    g_Func::SetLabelShow(Child<Label>("Label_Title"), m_tool ? items.GetName(m_tool.ID()) : "");
    g_Func::SetLabelShow(Child<Label>("Label_explain"), m_tool ? items.GetDesc(m_tool.ID()) : "");
}

void CUI_RepairForm::SetSelectItem(int slot) {
    const uint16_t id = CThingManage::IdAt(slot);
    if (DataMgrs::ItemData->IsRepairTool(id)) {
        if (CThingManage::CheckFree(slot)) m_tool = ChosenThing(slot);
        return;
    }
    // Emptied first, so that a refused piece leaves nothing chosen. The test of id must precede
    // the list, which reads the damage of the thing in the cell.
    m_item = {};
    if (id &&
        !Refuse({{!IsRepairable(slot), kNotRepairable}, {!CThingManage::ThingAt(slot)->Damage, kUndamaged}}))
        m_item = ChosenThing(slot);
}

void CUI_RepairForm::DoUse() {
    if (!m_item || !m_tool) return;
    if (QZ::InGamePlayer()->War_Style() != E_WarType::War_None) return Tell(kNotInFight);
    // Taking the piece out of m_item keeps a second press from sending the same repair again.
    const ChosenThing item = std::exchange(m_item, {});
    const uint8_t damage = item.Thing()->Damage;
    if (!damage) return;
    Manager<CConnect>()->SedMessage(
        23, 84, PacketWriter().Write<uint16_t>(item.ID()).Write<uint8_t>(item.Slot(), m_tool.Slot()));
    // One note for each cell, or a single fall in damage could be told twice.
    std::erase_if(m_sent, [&](const Sent& repair) { return repair.item.Slot() == item.Slot(); });
    // Without a note, nothing is told when this item is repaired.
    if (item.ID() != kQuietlyRepairedItem)
        m_sent.push_back({item, damage, World::Time() + PendingRequest::kPatience});
    Form<CUI_PopInfo>()->PopInfoClose();
}
