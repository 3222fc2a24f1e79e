/*
 * Uses a tool from the bag on a piece of equipment to smith it. Toggle brings the tool, Choose
 * lays the piece if the smithing rules allow it, and OnSlotsChange shows its present level. A
 * click leads through a question to DoReinforce, which sends both slots and closes the form.
 */
#include "client/craftforms/CUI_SmithingForm.h"

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/ui/Refusals.h"
#include "client/craftforms/CraftRules.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"

using gString::STR;

constexpr int kLevel = 1900014, kReallyUse = 73054;

void CUI_SmithingForm::Toggle(int toolSlot) {
    m_item.Release();  // it was chosen for another tool
    m_tool = ChosenThing(toolSlot);
    TriggerAppear();
}

void CUI_SmithingForm::OnCreateDo() {
    CreateBench(/*canDrag=*/true);
    ShowIn("Tool", m_tool);
    ShowIn("main_input", m_item);
    OnClick("Btn_Smithing", &CUI_SmithingForm::OnClickSmithingDo);
}

void CUI_SmithingForm::OnSlotsChange() {
    SetText("Label_ItemName", DataOf(m_tool.ID()).Name);
    SetText("Label_smithLv", STR(kLevel) + (m_item ? "+" + std::to_string(m_item.Thing()->BeatLv) : ""));
}

void CUI_SmithingForm::Choose(int slot) {
    const auto thing = CThingManage::ThingAt(slot);
    // An empty slot, an unknown item and the piece already laid are passed over without a message.
    if (!thing || !DataOf(thing->ID()).ID || slot == m_item.Slot()) return;
    // The result is both the test and the text: 0 means no objection, any other number is the
    // message to show.
    const int why = CraftRules::WhyNotSmith(*thing, DataMgrs::ItemData->IsReinforceItem(m_tool.ID()));
    if (!Refuse({{why, why}, {!CThingManage::IsFree(slot), CThingManage::kBusyText}})) m_item.Put(slot);
}

void CUI_SmithingForm::OnClickSmithingDo() {
    if (Refuse({{!m_item, kChooseEquipment}, {!m_tool, kChooseTool}})) return;
    AskAbout({m_tool.Thing(), m_item.Thing()}, STR(kReallyUse) + m_tool.Thing()->Name() + "?",
             Callback::To(this, &CUI_SmithingForm::DoReinforce));
}

void CUI_SmithingForm::DoReinforce() {
    // The piece may have been taken away during the question. The form closes only if the request
    // went out, and otherwise stays open with the choice intact.
    if (m_item && m_request.Send(23, 121, PacketWriter().Write<uint8_t>(m_tool.Slot(), m_item.Slot())))
        Disappear();
}
