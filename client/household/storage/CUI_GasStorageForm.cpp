/*
 * Lets the player tick gas cans in the bag and sends their slots in one request for the chosen
 * tank. Open picks the tank, which decides the level, the capacity and the message sent. OnFrame
 * derives the display from the ticks and the player's counts, so no other method has to redraw.
 * The ticks end when the request ends or the form closes.
 */
#include "client/household/storage/CUI_GasStorageForm.h"

#include "client/base/app/QZ.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gFurConst.h"
#include "client/base/ui/FormHelpers.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

constexpr int C_BigGasAmount = 6000, C_SmallGasAmount = 250;
constexpr int kNoGas = 80379, kTankFull = 1400116, kTickCans = 1400120;

void CUI_GasStorageForm::Open(E_GasFormKind kind) {
    m_EGasFormKind = kind;
    // Ticks made for the other tank must not carry over to this one.
    UnLockItem();
    Appear();
}

void CUI_GasStorageForm::OnCreateDo() {
    CreateBag(E_PopInfoShowkind::GasStorage, Action<int>::To(this, &CUI_GasStorageForm::SetSelectItem));
    m_cans = CTCY_EquipImage::HandleCreate(Child("input"));
    if (m_cans) m_cans->canDrag = false;
    m_pouring.onEnd = Callback::To(this, &CUI_GasStorageForm::UnLockItem);
    OnClick("Btn_Close", &CBaseForm::Disappear);
    OnClick("Btn_GasStorage", &CUI_GasStorageForm::DoGasStorage);
}

// Without a player the level reads as 0.
int CUI_GasStorageForm::Level() const {
    const auto player = QZ::InGamePlayer();
    return !player ? 0 : IsBig() ? player->GasCount : player->SmallGasCount;
}

int CUI_GasStorageForm::Capacity() const { return IsBig() ? C_BigGasAmount : C_SmallGasAmount; }

void CUI_GasStorageForm::OnFrame() {
    if (!Visible()) return;
    int cans = 0;
    for (const int slot : m_ticks.Cells()) cans += CThingManage::ThingAt(slot)->Quant();
    // Labels and sprites are touched only when a value differs from the last frame. The form's
    // object is among them, so a newly built one is filled in even if the numbers are the same.
    if (!m_shown.Changed(FShowObj(), cans, Level(), Capacity())) return;
    if (m_cans) m_cans->ShowItem(cans ? gFurConst::C_GasID : 0, cans);
    SetFill(Child<Sprite>("GasCanCap"), FillOf(Level(), Capacity()));
    g_Func::SetLabelShow(Child<Label>("Label_RCQuantity"), Format("{0:D}/{1:D}", Level(), Capacity()));
}

void CUI_GasStorageForm::SetSelectItem(int slot) {
    if (CThingManage::IdAt(slot) != gFurConst::C_GasID) return Tell(kNoGas);
    // A slot ticked here may count as held itself, so Has lets the second click through to untick
    // it.
    const bool held = CThingManage::IsClientLockCheck(slot, false) || !CThingManage::ThingIsIdle(slot);
    if (held && !m_ticks.Has(slot)) return Tell(CThingManage::kBusyText);
    m_ticks.Flip(CThingManage::ThingAt(slot), slot);
}

// How much of it fits is for the server to say.
void CUI_GasStorageForm::DoGasStorage() {
    if (Level() >= Capacity()) return Tell(kTankFull);
    if (m_ticks.Cells().empty()) return Tell(kTickCans);
    PacketWriter out;
    // One byte for each slot, in rising order and with no count in front.
    for (const int slot : m_ticks.Cells()) out.Write<uint8_t>(slot);
    m_pouring.Send(62, IsBig() ? 62 : 63, out);
}
