/*
 * Throws the object along a path with a random sideways swing, then fades and destroys it. OnFrame
 * does nothing until Pump has started the clock.
 */
#include "client/base/ui/COnePumpItem.h"

#include <utility>

#include "client/base/app/QZ.h"
#include "client/base/types/gGameSysConst.h"
#include "engine/core/Random.h"
#include "engine/core/World.h"
#include "engine/draw/Sprite.h"
#include "engine/widgets/Motion.h"

void COnePumpItem::Pump(float end) {
    constexpr float kSpeed = 2.5f;  // in the world, so that it looks the same at every size of the screen
    began = true;
    time1 = 0;
    Thesprite = Get<Sprite>();
    const auto aside = static_cast<float>(RandomInt(-50, 50)),
               height = static_cast<float>(RandomInt(-20, 20));
    // Dividing by the root's scale turns the world speed into one for these local points.
    Motion::Path(&Object(), {{0, 40, 0}, {aside, 75 + height, 0}, {2 * aside, end, 0}},
                 kSpeed / QZ::GameRootObj()->Scale().x);
    QZ::PlaySEB(gGameSysConst::C_GetItemSoundName);
}

void COnePumpItem::OnFrame() {
    constexpr float kWait = 0.8f, kFade = 0.75f, kFaded = 0.85f;
    if (!began) return;
    time1 += World::FrameTime();
    if (time1 <= kWait) return;
    const float left = Thesprite ? Thesprite->Alpha() - World::FrameTime() / kFade : 0;
    if (Thesprite) Thesprite->SetAlpha(std::max(left, 0.f));
    // The exchange empties OnStopDo before the call, so later frames below 0.85 don't tell the
    // caller again. Without a sprite, this and the end come in the same frame.
    if (left < kFaded) std::exchange(OnStopDo, {})(m_byindex);
    if (left <= 0) Destroy(&Object());
}
