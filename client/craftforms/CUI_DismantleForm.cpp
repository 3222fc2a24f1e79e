/*
 * Checks a tool against a piece of equipment and asks for the piece's spar to be taken out. Toggle
 * brings the tool, and Choose takes further taps as either another tool or the piece to work on.
 * DoUse repeats the checks that time can upset, sends the request and empties the piece's cell,
 * while the tool stays for the next one. The title and description follow the tool through
 * OnLateFrame.
 */
#include "client/craftforms/CUI_DismantleForm.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/gSpecialItem.h"
#include "client/base/ui/Refusals.h"
#include "client/chars/Cplayer.h"
#include "client/craftforms/CraftRules.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"

using enum CUI_DismantleForm::E_ToolKind;

namespace {

constexpr int kNotInFight = 1200079, kNotWithThisTool = 1400209, kNotThisOne = 40332, kHasNoSpar = 1300004,
              kSparTooBig = 1300034, kBagFull = 90345;
// Level 25 still comes out with the small pliers, level 26 does not.
constexpr int kTooBigForSmallPliers = 26;  // the spar's level

bool IsAtWar() { return QZ::InGamePlayer()->War_Style() != E_WarType::War_None; }

}  // namespace

// None also serves as the answer to whether an item is a tool at all, which is how Choose tells
// tools from equipment.
CUI_DismantleForm::E_ToolKind CUI_DismantleForm::ToolKindOf(int item) {
    using namespace gSpecialItem;
    return item == SpItem_Plier    ? Plier
           : item == SpItem_Pincer ? SmallPlier
           : item == SpItem_Plier2 ? Plier2
                                   : None;
}

void CUI_DismantleForm::Toggle(int toolSlot) {
    m_item = {};  // it was chosen for another tool
    // The tool is set before the form appears, because OnAppearDo reads its name and description.
    m_tool = ChosenThing(toolSlot);
    TriggerAppear();
}

void CUI_DismantleForm::OnCreateDo() {
    CreateBench(/*canDrag=*/false);
    ShowIn("Tool", m_tool);
    ShowIn("input", m_item);
    OnSpend("Btn_determine", &CUI_DismantleForm::DoUse);
}

void CUI_DismantleForm::OnAppearDo() {
    SetText("Label_Title", DataOf(m_tool.ID()).Name);
    SetText("Label_explain", DataOf(m_tool.ID()).Desc);
}

void CUI_DismantleForm::OnLateFrame() {
    // Choose can swap the tool while the form is open, when OnAppearDo would not run by itself.
    if (Visible() && m_shownTool.Changed(m_tool.ID())) OnAppearDo();
}

void CUI_DismantleForm::Choose(int slot) {
    const ChosenThing tapped(slot);
    // Cleared before any check, so an empty slot, a new tool or a refused piece leaves no earlier
    // choice behind.
    m_item = {};
    if (!tapped) return;
    if (ToolKindOf(tapped.ID()) != None) {
        m_tool = tapped;
        return;
    }
    const E_ToolKind tool = ToolKindOf(m_tool.ID());
    const COneItemData& item = DataOf(tapped.ID());
    const uint16_t spar = tapped.Thing()->MagicSparId;
    const bool isEquipment =
        DataMgrs::ItemData->IsEquipItemId(item.ID) && item.Kind >= 1 && item.Kind <= CraftRules::kCape;
    // Plier2 and confuse spars belong together: the third row refuses when just one of the two is
    // present, such as Plier on a confuse spar or Plier2 on any other. As the spar is 0 for a
    // piece without one, Plier2 is refused there by the same row.
    if (!Refuse({{IsAtWar(), kNotInFight},
                 {tool == None, kChooseTool},
                 {(tool == Plier2) != (CItemDataManager::IsConfuseStoneID(spar) != 0), kNotWithThisTool},
                 {!isEquipment || !CThingManage::IsFree(slot), kNotThisOne},
                 {!spar, kHasNoSpar},
                 {tool == SmallPlier && DataOf(spar).Level >= kTooBigForSmallPliers, kSparTooBig}}))
        m_item = tapped;
}

void CUI_DismantleForm::DoUse() {
    // This check stands alone because the next line reads the piece.
    if (Refuse({{!m_tool, kChooseTool}, {!m_item, kChooseEquipment}})) return;
    const uint16_t spar = m_item.Thing()->MagicSparId;
    if (Refuse({{!spar, kHasNoSpar},
                {!CThingManage::HasRoomFor(spar), kBagFull},
                {IsAtWar(), kNotInFight},
                {DataMgrs::ItemData->IsTimeItem(m_item.ID()), kNotWithThisTool}}))
        return;
    // The number of the kind goes into the message, so the order of E_ToolKind must not change.
    const auto tool = static_cast<uint8_t>(ToolKindOf(m_tool.ID()));
    Manager<CConnect>()->SedMessage(23, 86,
                                    PacketWriter().Write<uint8_t>(m_item.Slot(), m_tool.Slot(), tool));
    QZ::PlaySEB("wav0152");
    // With the cell empty, a second press is refused instead of sending the same piece again.
    m_item = {};
    CloseItemBox();
}
