/*
 * Builds a tappable object for one item under the current map and then looks after it frame by
 * frame: OnFrame switches the picture off while it is outside the screen, and OnFixedStep lowers
 * an item that falls. Both work from the object's own position, so the visibility test follows the
 * fall. A tap hands the component itself to CGroundGoodManager.
 */
#include "client/events/OneGoodItem.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/SceneHelpers.h"
#include "client/events/CGroundGoodManager.h"
#include "client/map/CMap.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Sprite.h"
#include "engine/input/Collider.h"
#include "engine/input/EventTrigger.h"

Ref<OneGoodItem> OneGoodItem::Make(uint16_t slot, int item, TPoint at, int baseOffSetY, bool falls) {
    const COneItemData& data = DataMgrs::ItemData->GetOneItem(item);
    const auto map = CMap::Current();
    const auto atlases = CAtlasManager::Current();
    const auto object =
        data.ID && map && atlases ? QZ::InstanceGameObject("GroundThing", &map->Object()) : nullptr;
    if (!object) return nullptr;
    object->SetName(Format("Good_{0}_{1}", slot, item));
    const auto made = object->Add<OneGoodItem>();
    made->iAryIdx = slot;
    made->uDBID = data.ID;
    made->m_fDropHeight = falls ? static_cast<float>(Screen::Height()) : 0;
    object->SetPosition({at.ToV2().x, made->m_fDropHeight - at.ToV2().y, 0});
    // The depth comes from the resting place, not from the height of the fall, so it stays the
    // same on the way down. The sum is made in 64 bits and then limited to an int.
    object->Get<Panel>()->SetDepth(Limit<int>(int64_t{baseOffSetY} + at.y));
    object->GetOrAdd<EventTrigger>()->onClick.Set(Callback::To(made, &OneGoodItem::OnClickMe));

    // AdjBoxCollider reads this field, so it must be set before the atlas is requested with that
    // method as its callback.
    const auto sprite = made->uiSpriteGood = g_Func::GetChildComponent<Sprite>(object, "Picture");
    sprite->SetPicture(std::to_string(data.BoySGID));
    sprite->SetAtlas(atlases->GetAtlas_Item(sprite, data.BoySGID,
                                            ProcOfVoidWihtSprite::To(made, &OneGoodItem::AdjBoxCollider)));
    made->AdjBoxCollider();
    return made;
}

void OneGoodItem::AdjBoxCollider() {
    uiSpriteGood->MakeNatural();
    Object().GetOrAdd<Collider>()->SetSize(TPoint{uiSpriteGood->Width(), uiSpriteGood->Height()}.ToV2());
}

void OneGoodItem::OnClickMe() { Manager<CGroundGoodManager>()->PickUp(*this); }

void OneGoodItem::OnFrame() {
    const Vec2 here = Object().Position().XY(), half = uiSpriteGood->NaturalSize() * 0.5f;
    uiSpriteGood->SetEnabled(
        QZ::isInScreen({here.x - half.x, here.y - half.y, here.x + half.x, here.y + half.y}));
}

void OneGoodItem::OnFixedStep() {
    constexpr float C_DropRate = 1, C_ShiftRate = 0.5f, C_MaxShift = 20;
    if (m_fDropHeight <= 0) return;
    const auto sway = [&] { return m_bIsShiftRight ? C_ShiftRate : -C_ShiftRate; };
    m_fShiftX += sway();
    // From 0, 40 steps of 0.5 reach 20 and turn the sway to the left; 80 more reach -20 and turn
    // it back.
    if (std::abs(m_fShiftX) >= C_MaxShift) m_bIsShiftRight = m_fShiftX < 0;
    m_fDropHeight = std::max(m_fDropHeight - C_DropRate, 0.f);
    if (m_fDropHeight > 0) Object().SetPosition(Object().Position().XY() + Vec2{sway(), -C_DropRate});
}
