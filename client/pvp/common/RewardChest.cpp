/*
 * Shows a reward chest and plays its opening. Show sets the picture and the wobble from the state;
 * PopOpen and PopItem are separate calls for the jump with its light and for the icons. The icons
 * are copies below "PumpItemParent", and each gets StopLightAni as its OnStopDo. Rest ends the
 * jump, the light and the icons, and OnDisable calls it too.
 */
#include "client/pvp/common/RewardChest.h"

#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/COnePumpItem.h"
#include "client/base/ui/Icons.h"
#include "engine/input/WidgetEvents.h"
#include "engine/widgets/Motion.h"
#include "engine/widgets/SpriteAnimation.h"
#include "engine/widgets/Tween.h"

using g_Func::SetGOActive;

static const TypeName<RewardChest> kName;

static constexpr const char* kChest = "Btn_GetTreasure";  // at rest in the middle of its parent
static constexpr const char* kLight = "GetRewardLightAni";

void RewardChest::Show(State state, int kind) {
    const auto chest = Child<Button>(kChest);
    // Without the button, or with a value beyond Closed, nothing changes, not even m_state.
    if (!chest || state > State::Closed) return;
    // A second tap on an open one would ask whether to clear it away.
    if (std::exchange(m_state, state) != state) WidgetEvents::LetRead(&chest->Object());
    const bool opened = state == State::Opened;
    // Kind 2 gives "reward_00002_02" when opened and "reward_00002_01" when ready or closed; the
    // empty picture ignores the kind.
    chest->SetNormalPicture(state == State::Empty ? "ICON_blackBOX"
                                                  : Format("reward_{0:D5}_{1:D2}", kind, opened ? 2 : 1));
    SetGOActive(Child("Icon_GetReward"), opened);
    const auto wobble = chest->Get<TweenRotation>();
    if (!wobble) return;
    if (state == State::Ready) {
        // Show may come again in the same state; restarting a running wobble would make it jerk.
        if (!wobble->IsPlaying()) wobble->Restart();
    } else {
        wobble->Stop();
        // The wobble can stop at a tilt, so the chest is set upright.
        chest->Object().SetRotation({});
    }
}

void RewardChest::PopOpen() {
    constexpr float kJump = 20;
    if (const auto light = Child<SpriteAnimation>(kLight)) {
        SetGOActive(light, true);
        light->Restart();
    }
    if (const auto chest = Child(kChest)) {
        Motion::Stop(chest);
        Motion::Path(chest, {{0, kJump, 0}, {}}, 1 / QZ::GameRootObj()->Scale().x);
    }
    QZ::PlaySEB("wav9902");
}

void RewardChest::PopItem(uint16_t item, int count, Flight flight) {
    constexpr int kIconSize = 44, kMostFlying = 100;  // of the 65,000 that a message can name
    const auto model = Child("PumpItemSample"), flying = Child("PumpItemParent");
    if (!model || !flying || item == 0 || DataMgrs::ItemData->GetItemSmallPic(item) == 0) return;
    // Icons still there count as well: with 90 of them, a count of 30 adds 10 and drops the other
    // 20.
    for (; count > 0 && flying->ChildCount() < kMostFlying; --count) {
        const auto icon = model->Copy(flying, "Pumped");
        icon->SetActive(true);
        ShowItemIcon(icon->Get<Sprite>(), item, kIconSize);
        const auto pump = icon->GetOrAdd<COnePumpItem>();
        pump->OnStopDo = Action<uint8_t>::To(this, &RewardChest::StopLightAni);
        flight == Flight::FallsBack ? pump->dopump() : pump->dopump2();
    }
}

void RewardChest::StopLightAni() { SetGOActive(Child(kLight), false); }

void RewardChest::ClearItems() {
    // The loop ends only because Destroy takes the child out of its parent at once.
    if (const auto flying = Child("PumpItemParent"))
        while (flying->ChildCount() > 0) Destroy(flying->ChildAt(0));
}

void RewardChest::Rest() {
    // OnDisable may come while the object itself is ending; its children are then left alone.
    if (Object().Ending()) return;
    ClearItems();
    StopLightAni();
    if (const auto chest = Child(kChest)) {
        Motion::Stop(chest);
        chest->SetPosition({});
    }
}
