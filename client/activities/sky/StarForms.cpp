/*
 * Moves and fades the pictures of the star show in its two forms. Each form offers one routine
 * that the manager awaits: the first lifts the star from the middle to the upper edge, the second
 * lifts it from the lower edge to the middle and blends it into the constellation. The star
 * objects are hidden on appearing, so nothing shows before its picture is set.
 */
#include "client/activities/sky/StarForms.h"

#include "client/base/app/QZ.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gStarSystemConst.h"
#include "engine/core/World.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Sprite.h"
#include "engine/widgets/Tween.h"

using g_Func::SetGOActive;

namespace {

constexpr const char* kFlightSound = "wav0149";
constexpr float kSkySpeed = 20, kSkyRepeats = 800;
constexpr float kFadesAfter = 5, kClosesAfter = 6;  // seconds from the constellation on

// Places count from the middle of the screen: a height of 600 gives 300 here, and -300 for the
// lower edge.
float UpperEdge() { return static_cast<float>(Screen::Height()) / 2; }

void ShowPicture(Ref<Sprite> sprite, Ref<Atlas> atlas, std::string picture) {
    if (sprite) sprite->SetAtlas(atlas);
    g_Func::SetspriteName(sprite, std::move(picture));
}

Routine Rise(Ref<SceneObject> star, float from, float to) {
    // The step is scaled by the frame time, so the speed doesn't depend on the frame rate. The
    // loop also ends if the star is gone.
    for (float y = from; star; y += gStarSystemConst::C_fStarMoveSpeed * World::FrameTime()) {
        // The last step may overshoot, so it is cut to land exactly on the goal.
        star->SetPosition({0, std::min(y, to), 0});
        if (y >= to) break;
        co_await NextFrame();
    }
}

void Fade(Ref<SceneObject> object, float from, float to, float delay = 0) {
    const auto tween = object ? object->Get<TweenAlpha>() : nullptr;
    if (!tween) return;
    tween->from = from;
    tween->to = to;
    tween->delay = delay;
    tween->Restart();
}

}  // namespace

void CStarToSkyManager::OnAppearDo() { SetGOActive(m_star, false); }

Routine CStarToSkyManager::StarToSky(Ref<Atlas> atlas, std::string name) {
    ShowPicture(Child<Sprite>("Star/uiSprite_Star"), atlas, name + "-01");
    SetGOActive(m_star, true);
    QZ::PlaySEB(kFlightSound);
    return Rise(m_star, 0, UpperEdge());
}

void CUI_StarSystem::OnCreateDo() {
    m_view = FShowObj();
    m_sky = Child("Background/Sky");
    m_star = Child("Star");
    // Copied from the star so that the second picture lies in the same place and can fade in over
    // the first.
    m_constellation = m_star ? m_star->Copy(m_star->Parent(), "Constellation") : nullptr;
}

void CUI_StarSystem::OnAppearDo() {
    SetGOActive(m_star, false);
    SetGOActive(m_constellation, false);
    Fade(m_view, 0, 1);
}

void CUI_StarSystem::OnFrame() {
    if (!Visible() || !m_sky) return;
    // Starts over at 800 without losing the rest: from 799, a step of 2 gives 1.
    m_sky->SetPosition({std::fmod(m_sky->Position().x + kSkySpeed * World::FrameTime(), kSkyRepeats), 0, 0});
}

Routine CUI_StarSystem::ShowStarInSky(Ref<Atlas> atlas, std::string name) {
    ShowPicture(Child<Sprite>("Star"), atlas, name + "-01");
    ShowPicture(Child<Sprite>("Constellation"), atlas, name + "-02");
    SetGOActive(m_star, true);
    // The last show faded the star out to 0, so it is made opaque again.
    Fade(m_star, 1, 1);
    co_await Rise(m_star, -UpperEdge(), 0);
    SetGOActive(m_constellation, true);
    Fade(m_constellation, 0, 1);
    Fade(m_star, 1, 0);
    // Waits five seconds before it begins, which leaves one second until the routine ends and the
    // manager closes the form.
    Fade(m_view, 1, 0, kFadesAfter);
    co_await Seconds(kClosesAfter);
}
