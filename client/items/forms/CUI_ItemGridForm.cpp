/*
 * Keeps the item slots of a form in step with its cells while the form shows. A slot enters itself
 * in the form's list when it is built, Put fills it from the bag, and LinkSlot joins it to a cell
 * for drawing, dropping and dragging back. OnLateFrame compares the slots with what it last saw in
 * them and reports a difference through OnSlotsChange. Hiding the form through SetVisible releases
 * them.
 */
#include "client/items/forms/CUI_ItemGridForm.h"

#include "client/base/ui/Refusals.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/forms/CUI_ThrowOrDropNumForm.h"
#include "engine/widgets/DragItem.h"

using Cell = Ref<CTCY_EquipImage>;

ItemSlot::ItemSlot(CUI_ItemGridForm& form, gLockConst::SelectedKind kind, Accepts accepts)
    : SlotLock(kind), m_accepts(std::move(accepts)) {
    // The pointer is not owned. Base members are built before those of the derived form, so the
    // list is ready when a slot member registers.
    form.m_slots.push_back({this, {}});
}

bool ItemSlot::Put(int bagSlot) {
    if (!CThingManage::IdAt(bagSlot)) return false;
    // 0 accepts the item, any other number is the reason for refusal. A slot without m_accepts
    // takes whatever the bag slot holds.
    const int refusal = m_accepts ? m_accepts(*CThingManage::ThingAt(bagSlot)) : 0;
    return !Refuse(refusal) && Take(bagSlot);
}

void CUI_ItemGridForm::SetVisible(bool visible) {
    if (visible != Visible()) {
        if (const auto chooser = Form<CUI_ThrowOrDropNumForm>()) chooser->Disappear();
        if (const auto box = Form<CUI_PopInfo>()) box->PopInfoClose();
    }
    // Visible() still gives the old state here, because the base is told last. OnClose runs before
    // the release, so it can still read the slots.
    if (!visible && Visible()) {
        if (const auto shown = FShowObj())
            for (const Cell& cell : shown->GetAllBelow<CTCY_EquipImage>())
                if (cell->IsSelected()) cell->DoSwitchSelectionShow(false);
        OnClose();
        for (auto& [slot, seen] : m_slots) slot->Release();
    }
    CBaseForm::SetVisible(visible);
}

void CUI_ItemGridForm::OnLateFrame() {
    if (!Visible()) return;
    bool changed = false;
    for (auto& [slot, seen] : m_slots) {
        const auto thing = slot->Thing();
        // Quantity and state are copied, since the thing may stay the same object while its
        // quantity goes from 5 to 4.
        const Seen now = thing ? Seen{thing, thing->Quant(), *thing} : Seen();
        // The exchange must run for every slot. Stopping at the first difference would leave later
        // slots stale and report them a frame late.
        changed |= std::exchange(seen, now) != now;
    }
    if (changed) OnSlotsChange();
}

void CUI_ItemGridForm::ShowEnlarged(bool enlarged) {
    const auto shown = FShowObj();
    shown->SetScale(enlarged ? Vec3{1, 1, 1} : Vec3{0.7f, 0.7f, 1});
    shown->SetPosition(enlarged ? Vec3{0, -90, 0} : Vec3{130, 0, 0});
    for (const auto& drag : shown->GetAllBelow<DragWindow>()) {
        drag->factor = {0, enlarged ? 1.f : 0.f};
        drag->springsBack = enlarged;
    }
    Form<CUI_PopInfo>()->PopInfoClose();  // it stands beside the other size
}

Ref<ItemCells> CUI_ItemGridForm::CreateBag(E_PopInfoShowkind info, Action<int> choose, Callback chooseNone) {
    return ItemCells::CreateBag(Child("Items"), info, std::move(choose), std::move(chooseNone));
}

Cell CUI_ItemGridForm::LinkSlot(std::string_view path, ItemSlot& slot, E_PopInfoShowkind info, bool onRight) {
    const Cell cell = CTCY_EquipImage::HandleCreate(Child(path));
    if (!cell) return nullptr;
    cell->showsLock = false;
    // The slot is part of the form, so its reference may be used only after the form has proved to
    // be there still.
    cell->SetSource([form = Ref(this), &slot] { return form ? slot.Thing() : nullptr; });
    cell->ShowInfoOnTap(info, onRight);
    cell->OnDropFromBag(Action<int>::Do(this, [&slot](int bagSlot) { slot.Put(bagSlot); }));
    cell->onDropOnBag = Action<int>::Do(this, [&slot] { slot.Release(); });
    return cell;
}
