/*
 * Lays a night over the forms and hands it to a routine, which looks after each wait whether the
 * night still exists.
 */
#include "client/actions/CEffectManager.h"

#include "client/actions/CRoleAction.h"
#include "client/base/app/QZ.h"
#include "client/base/types/SceneHelpers.h"
#include "client/chars/Cplayer.h"
#include "client/chars/looks/CharacterView.h"
#include "client/map/CMap.h"

namespace {

// Left undisturbed, a night lasts 7.4 seconds in all.
constexpr double kFade = 1, kLullaby = 6.4;  // seconds; the template fades in by itself

}  // namespace

void CEffectManager::PlaySleepEffect() {
    // The object itself marks a running night, so no separate flag has to be reset when WakeUp
    // destroys it.
    if (gObj_Black || !QZ::InGamePlayer()) return;
    gObj_Black = QZ::InstanceGameObject("Inn_Night", QZ::FormRoot());
    if (gObj_Black) Run(Sleep(gObj_Black));
}

// Another scene or a fight takes the night away, and brings its own music.
Routine CEffectManager::Sleep(Ref<SceneObject> night) {
    co_await Seconds(kFade);
    if (!night) co_return;
    g_Func::SetGOActive(night->Child("Sleeper"), true);
    CharacterView::Of(*night).Show(*QZ::InGamePlayer());
    if (const auto figure = night->GetBelow<CRoleAction>()) {
        // CommSetSpriteAnim doesn't loop this pose.
        figure->SetPose(E_Pose::Lie);
        figure->SetDirection(1);
        figure->SetShadowActive(false);
    }
    QZ::StopBGM();
    QZ::PlaySEB("wav0149");

    co_await Seconds(kLullaby);
    if (!night) co_return;
    Destroy(night);
    if (const auto map = CMap::Current()) map->PlaySceneBGM();
}
