/*
 * Fills and empties two small storages by messages to the server. In both forms a tap on a bag
 * item is judged by DoSelectBodyItemMethod, and the two buttons then walk through the ticked cells
 * and send one message for each. Nothing is moved here: the forms just ask. The picnic box has to
 * be held from Open to OnClose, since its slot goes into each message; the pledge box is named by
 * its furniture index instead.
 */
#include "client/items/forms/BoxForms.h"

#include "client/base/app/Managers.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/E_AttrKind.h"
#include "client/base/types/gFurConst.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "client/items/CThingManage.h"

using namespace gLockConst;

namespace {

constexpr int kPicnicBox = 1400416, kPicnicBoxFull = 1400417, kPledgeBox = 1400360, kPledgeBoxFull = 1400361;
constexpr int kNotForThisBox = 72213, kNoRoomForFood = 1400187;

// What gives life or spirit, and what does anything in a fight.
bool IsFood(int id) {
    constexpr int kBattleItem = 24;
    const COneItemData& item = DataMgrs::ItemData->GetOneItem(id);
    // Kind 24 counts with any attribute at all, kinds 23 and 32 with Hp or Sp alone. An item of
    // another kind isn't food, whatever its attributes are.
    const auto counts = [&](int attribute) {
        if (item.Kind == kBattleItem) return attribute != 0;
        return (item.Kind == 23 || item.Kind == 32) && (attribute == static_cast<int>(E_AttrKind::Hp) ||
                                                        attribute == static_cast<int>(E_AttrKind::Sp));
    };
    // One of the two attributes is enough. An ID of 0 stands for no item, so an empty slot is no
    // food.
    return item.ID && !item.OpenUsed && (counts(item.Attribute[0]) || counts(item.Attribute[1]));
}

void Send(uint8_t type, uint8_t kind, auto... bytes) {
    Manager<CConnect>()->SedMessage(type, kind, PacketWriter().Write<uint8_t>(bytes...));
}

}  // namespace

// --- The picnic box

CUI_PicnicBoxForm::CUI_PicnicBoxForm()
    : CUI_BaseUtensilStorageForm({E_Itemkind::PicnicBoxItem, E_PopInfoShowkind::PicnicBoxItem,
                                  SelectedKind_PicnicBoxForm, gFurConst::MaxPicnicBoxSpace, kPicnicBox}) {}

void CUI_PicnicBoxForm::Open(int boxSlot) {
    if (m_box.Take(boxSlot)) Appear();
}

void CUI_PicnicBoxForm::OnClose() {
    // Lets go of the box before the base form closes, so that its slot in the bag is free again.
    m_box.Release();
    CUI_BaseUtensilStorageForm::OnClose();
}

bool CUI_PicnicBoxForm::DoSelectBodyItemMethod(int slot) {
    return m_box && !Refuse({{!IsFood(CThingManage::IdAt(slot)), kNotForThisBox}}) &&
           CThingManage::CheckFree(slot, SelectedKind_PicnicBoxForm);
}

void CUI_PicnicBoxForm::DoPutInMethod() {
    for (const int slot : m_bagTicks.Cells()) {
        // The slot may have changed since it was ticked, so it is tested again; one that fails is
        // passed over and the rest go on.
        if (!DoSelectBodyItemMethod(slot)) continue;
        const int place = FindEmpthStorage();
        // Place 0 means that none is empty. This ends the loop, but what was sent for earlier
        // ticks stays sent.
        if (!place) return Tell(kPicnicBoxFull);
        Send(23, 131, 1, slot, place, 0, m_box.Slot());
    }
}

void CUI_PicnicBoxForm::DoTakeOutMethod() {
    if (!m_box) return;
    for (const int place : TicksThatFitBag(kNoRoomForFood)) Send(23, 131, 2, place, 0, m_box.Slot());
}

// --- The pledge box

CUI_PledgeBoxForm::CUI_PledgeBoxForm()
    : CUI_BaseUtensilStorageForm({E_Itemkind::PledgeItem, E_PopInfoShowkind::PledgeItem,
                                  SelectedKind_PledgeBox, gFurConst::MaxPledgeSpace, kPledgeBox}) {}

bool CUI_PledgeBoxForm::DoSelectBodyItemMethod(int slot) {
    return !CThingManage::IsClientLockCheck(slot, /*showMessage=*/false, SelectedKind_PledgeBox) &&
           !Refuse({{!CThingManage::ThingIsIdle(slot), CThingManage::kBusyText},
                    {!DataMgrs::ItemData->IsPledgeItem(CThingManage::IdAt(slot)), kNotForThisBox}});
}

void CUI_PledgeBoxForm::DoPutInMethod() {
    for (const int slot : m_bagTicks.Cells()) {
        const int place = FindEmpthStorage();
        if (!place) return Tell(kPledgeBoxFull);
        // The index has to fit into one byte, so its low byte goes out: 300 is sent as 44.
        Send(62, 52, 7, mwFurIdx % 256, place, slot);
    }
}

void CUI_PledgeBoxForm::DoTakeOutMethod() {
    for (const int place : TicksThatFitBag(Texts::kBagHasNoRoom)) Send(62, 52, 8, mwFurIdx % 256, place);
}
