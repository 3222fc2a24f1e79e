#include "client/items/forms/CustomDragDropItem.h"

#include "client/base/app/CSystemFlagManager.h"
#include "client/base/app/Managers.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/Layers.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/forms/CUI_ThrowOrDropNumForm.h"
#include "client/items/forms/ItemCells.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"

using Cell = Ref<CTCY_EquipImage>;

namespace {

bool IsBag(Cell cell) { return cell->Item_Kind() == E_Itemkind::Body; }

// Whether the items in both cells are free to be moved. The player hears of the holds that he can end.
bool AreFree(Cell source, Cell target) {
    const auto marked = [](Cell cell) { return cell->showsLock ? cell->Thing().Get() : nullptr; };
    const CBaseThing *from = marked(source), *to = marked(target);
    for (const CBaseThing* one : {from, to})
        if (const auto* thing = dynamic_cast<const CThing*>(one);
            thing && (thing->IsOnSale() || thing->isUseBone))
            return false;
    const auto place = target->Get<DropTarget>();
    const uint8_t ownCode = place ? place->ownCode : 0;
    if (IsBag(source) && CThingManage::IsClientLockCheck(source->Index(), true, ownCode)) return false;
    for (const CBaseThing* thing : {from, to})
        if (thing && ((thing->SelectedKind() && thing->SelectedKind() != ownCode) || thing->isLockKind())) {
            Tell(CThingManage::kBusyText);
            return false;
        }
    const auto* carried = dynamic_cast<const CThing*>(from);
    return !carried || carried->isUsed == E_TrafficUse::None;
}

void MoveInBag(int from, int to, bool asksBySwitch) {
    if (from == to) return;
    const auto thing = CThingManage::ThingAt(from);
    const uint16_t there = CThingManage::IdAt(to);
    const bool asks =
        !asksBySwitch || ((!there || there == thing->ID()) &&
                          Manager<CSystemFlagManager>()->IsOn(gGameSysConst::C_SystemFlag_ShowAskQuant));
    if (thing->Quant() > 1 && asks) return Form<CUI_ThrowOrDropNumForm>()->SetMoveToWhitchGrid(from, to);
    CThingManage::SedMoveItem(from, thing->Quant(), to, /*findNearPlace=*/true);
}

}  // namespace

void DropTarget::On(Ref<SceneObject> object, Action<Cell> take) {
    if (object) object->GetOrAdd<DropTarget>()->take = std::move(take);
}

void CustomDragDropItem::Begin(CTCY_EquipImage& cell, Vec3 from) {
    m_EquipImage = &cell;
    cell.OnLateFrame();
    SetDragsCopy(true);
    onDragEnd.Set(Callback::To(this, &CustomDragDropItem::End));
    StartDragging();
    const auto copy = Dragged();
    if (!copy) return;
    // Only the picture goes along, and a large item's head lies under the finger.
    for (SceneObject* part : copy->Children()) part->SetActive(part->Name() == "ItemPic");
    if (const auto frame = copy->Get<Sprite>()) frame->SetAlpha(0);
    copy->SetPosition(from);
    copy->GetOrAdd<Panel>()->SetDepth(Layer::Dragged);
    Form<CUI_PopInfo>()->PopInfoClose();
    cell.onDragStart();
}

// Forms may be shown smaller than they were designed.
void CustomDragDropItem::Move(Vec2 units) {
    for (auto above = Object().Parent(); above && above->Parent(); above = above->Parent())
        units = {units.x / above->Scale().x, units.y / above->Scale().y};
    DragItem::Move(units);
}

void CustomDragDropItem::End() {
    m_EquipImage->OnLateFrame();  // ends the drag if the item has left in this very frame
    if (!IsDragged()) return;
    const auto under = Target();
    if (const Cell target = under ? under->Get<CTCY_EquipImage>() : nullptr) return CalCuDropItem(target);
    const auto place = under ? under->Get<DropTarget>() : nullptr;
    place ? place->take(m_EquipImage) : onDropElsewhere(under);
}

void CustomDragDropItem::CalCuDropItem(Cell target) {
    const Cell source = m_EquipImage;
    if (target == source) return;
    if (const Cell head = target->Head(); head != source) target = head;
    // What a form holds also goes back onto its own cell, which is held by that very form. And where a list
    // only names an item, nothing comes into the bag.
    if (IsBag(target) && !IsBag(source) && source->ID() &&
        (!source->Thing() || source->Thing() == target->Thing()))
        return source->onDropOnBag(target->Index());
    if (!AreFree(source, target)) return;
    if (!IsBag(target)) {
        if (const auto place = target->Get<DropTarget>()) place->take(source);
    } else if (IsBag(source)) {
        MoveInBag(source->Index(), target->Index(),
                  source->m_cells && source->m_cells == target->m_cells && source->m_cells->asksBySwitch);
    } else {
        source->onDropOnBag(target->Index());
    }
}
