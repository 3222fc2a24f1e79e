/*
 * Shows the keys of the hot key bar and lets the player fill, swap and clear them. The contents
 * belong to the bar: each change is sent there, and OnLateFrame brings it back by comparing every
 * key with what was last drawn. Keys are numbered from 1, which leaves 0 to mean no key.
 */
#include "client/items/forms/HotKeyStrip.h"

#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/Layers.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/hud/CUI_HotKeyForm.h"
#include "client/items/CThingManage.h"
#include "client/items/forms/CTCY_EquipImage.h"
#include "client/items/forms/CustomDragDropItem.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"
#include "engine/input/EventTrigger.h"

static const TypeName<HotKeyStrip> kName;

namespace {

constexpr int kKeys = CUI_HotKeyForm::kKeys;
constexpr int kNoFreeKey = 20326;

Ref<CUI_HotKeyForm> Bar() { return Form<CUI_HotKeyForm>(); }

}  // namespace

void HotKeyStrip::OnCreate() {
    if (const auto button = Child<Button>("btn_changeup"))
        button->onClick.Set(Callback::To(Bar(), &CUI_HotKeyForm::PreHotPage));
    if (const auto button = Child<Button>("btn_changedown"))
        button->onClick.Set(Callback::To(Bar(), &CUI_HotKeyForm::NextHotPage));
    for (int key = 1; key <= kKeys; ++key) {
        const auto cell = Child("ItemFormHotKey_" + std::to_string(key));
        // A missing cell leaves its drag empty; OnLateFrame and KeyOf test for that before they
        // use the key.
        if (!cell) continue;
        const auto drag = m_keys[key].drag = cell->GetOrAdd<DragItem>();
        m_keys[key].picture = cell->Get<Sprite>();
        drag->onDragStart.Set(Callback::To(this, &HotKeyStrip::onHotDragStart, key));
        drag->onDragEnd.Set(Callback::To(this, &HotKeyStrip::onHotDragEnd, key));
        cell->GetOrAdd<EventTrigger>()->onClick.Set(Callback::To(this, &HotKeyStrip::Choose, key));
        DropTarget::On(cell, Action<Ref<CTCY_EquipImage>>::To(this, &HotKeyStrip::TakeItem, key));
    }
}

void HotKeyStrip::OnDisable() { ResetHotGridInfo(); }

void HotKeyStrip::OnLateFrame() {
    for (int key = 1; key <= kKeys; ++key) {
        const THotKey content = Bar()->GetHotKeyAry(key);
        auto& [drag, picture, drawn] = m_keys[key];
        if (!drag || !drawn.Changed(content)) continue;
        // A drag begun with the old content must not end with the new one, for instance after the
        // page was turned. An empty key can't be dragged at all.
        drag->CancelDragging();
        drag->SetInteractive(static_cast<bool>(content));
        CUI_HotKeyForm::ShowIcon(picture, content, /*usable=*/true);
    }
}

void HotKeyStrip::Choose(int key) {
    m_byCurSelectHotGrid = key;
    isMarkedLast = key != 0;
    // The loop begins at 1, so Choose(0) hides all the marks.
    for (int i = 1; i <= kKeys; ++i) g_Func::SetGOActive(Child("Select_" + std::to_string(i)), i == key);
}

// Gives 0 for no object and for one that isn't a key, which onHotDragEnd uses to tell a swap from
// a removal.
int HotKeyStrip::KeyOf(Ref<SceneObject> object) const {
    for (int key = 1; object && key <= kKeys; ++key)
        if (m_keys[key].drag && &m_keys[key].drag->Object() == object.Get()) return key;
    return 0;
}

void HotKeyStrip::SetHotKey(THotKey content) {
    // A chosen key is overwritten even if it is in use; an empty one is looked for only when none
    // is chosen.
    const int key = Chosen() ? Chosen() : Bar()->GetEmptyHotKeyIndex();
    if (!key) return Tell(kNoFreeKey);
    Bar()->SetHotKey(content, key);
    ResetHotGridInfo();
}

void HotKeyStrip::ClearHotKey(int key) {
    Bar()->ClearHotKey(key);
    ResetHotGridInfo();
}

void HotKeyStrip::TakeItem(int key, Ref<CTCY_EquipImage> source) {
    // Only items from the bag are taken. The key gets the item's number and not its cell, so it
    // isn't tied to one place in the bag.
    if (source->Item_Kind() == E_Itemkind::Body && CThingManage::CheckFree(source->Index()))
        Bar()->SetHotKey({source->ID(), E_HotKeyKind::HotKey_Item}, key);
}

void HotKeyStrip::onHotDragStart(int key) {
    if (const auto copy = m_keys[key].drag->Dragged()) copy->GetOrAdd<Panel>()->SetDepth(Layer::Dragged);
}

void HotKeyStrip::onHotDragEnd(int key) {
    const auto under = m_keys[key].drag->Target();
    // Key 2 dropped on key 5 swaps the two. Over any other object key 2 is cleared, and over
    // nothing it stays as it is.
    if (const int other = KeyOf(under))
        Bar()->SwapKeys(key, other);
    else if (under)
        ClearHotKey(key);
}
