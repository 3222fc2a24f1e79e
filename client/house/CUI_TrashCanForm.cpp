/*
 * A stack picked in the bag waits in m_chosen with its amount, is shown in the picture slot on
 * each visible frame, and goes to the server as message 62, 5 once the player has said yes.
 * Picking runs through SetSelectItem to Choose, by way of the amount form when the stack holds
 * more than one. The button runs through DoRecycle and its question to DoRecycle2. The bin's index
 * from Open serves both the icon and the message.
 */
#include "client/house/CUI_TrashCanForm.h"

#include "client/base/app/Managers.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/UIHandle.h"
#include "client/house/CUtensilManage.h"
#include "client/house/Recycling.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/SlotLock.h"
#include "client/items/forms/CUI_ThrowOrDropNumForm.h"
#include "engine/draw/Sprite.h"

void CUI_TrashCanForm::Open(uint16_t furniture) {
    // Set before Appear, as OnAppearDo looks up the icon by it.
    m_wTrashCanFurIdx = furniture;
    Appear();
}

void CUI_TrashCanForm::OnCreateDo() {
    const auto select = Action<int>::To(this, &CUI_TrashCanForm::SetSelectItem);
    CreateBag(E_PopInfoShowkind::TrashCan, select, Callback::Do(this, [this] { m_chosen = {}; }));
    if ((m_RecyclePic = CTCY_EquipImage::HandleCreate(Child("main_input")))) {
        m_RecyclePic->canDrag = false;
        m_RecyclePic->OnDropFromBag(select);
    }
    OnClick("Btn_Close1", &CUI_TrashCanForm::Disappear);
    OnClick("Btn_Recycle", &CUI_TrashCanForm::DoRecycle);
    DimUnless::On(Child("Btn_Recycle"), [this] { return bool(m_chosen); });
}

void CUI_TrashCanForm::OnAppearDo() {
    constexpr int kIconBox = 84;
    ShowItemIcon(Child<Sprite>("ICON"), Manager<CUtensilManage>()->Furniture(m_wTrashCanFurIdx).ID, kIconBox);
}

void CUI_TrashCanForm::OnFrame() {
    // The stack can shrink after the choice: 10 chosen with 4 left becomes 4.
    if (m_chosen) m_byRecycleThingQuant = std::min<int>(m_byRecycleThingQuant, m_chosen.Thing()->Quant());
    if (Visible() && m_RecyclePic) m_RecyclePic->ShowItem(m_chosen.ID(), m_byRecycleThingQuant);
}

void CUI_TrashCanForm::SetSelectItem(int slot) {
    const ChosenThing thing(slot);
    // Dropped before the checks, so a refused pick leaves nothing chosen and not the former item.
    m_chosen = {};
    if (!thing || !DataMgrs::ItemData->Exists(thing.ID())) return;
    if (CThingManage::IsClientLockCheck(slot, false) || !CThingManage::ThingIsIdle(slot))
        return Tell(CThingManage::kBusyText);
    if (Recycling::IsBarred(thing.ID())) return Recycling::TellBarred(thing.ID());
    if (thing.Thing()->Quant() == 1) return Choose(thing, 1);
    Form<CUI_ThrowOrDropNumForm>()->AskQuantity(thing.Thing()->Quant(), SameThing(slot),
                                                Action<int>::To(this, &CUI_TrashCanForm::Choose, thing));
}

void CUI_TrashCanForm::Choose(ChosenThing thing, int quantity) {
    m_chosen = thing;
    m_byRecycleThingQuant = quantity;
}

void CUI_TrashCanForm::DoRecycle() {
    if (!m_chosen) return;
    Form<CUI_PopInfo>()->PopInfoClose();
    Ask(gString::STR(Recycling::Question(m_chosen.ID())), SameThing(m_chosen.Slot()),
        Callback::To(this, &CUI_TrashCanForm::DoRecycle2, m_chosen, m_byRecycleThingQuant));
}

void CUI_TrashCanForm::DoRecycle2(ChosenThing thing, int quantity) {
    // The bin is read here, at the answer, while slot and amount come from the question.
    SendTaking({thing.Slot()}, 62, 5,
               PacketWriter().Write<uint8_t>(thing.Slot(), quantity).Write<uint16_t>(m_wTrashCanFurIdx),
               quantity);
    m_chosen = {};
}
