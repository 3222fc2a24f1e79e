/*
 * Plays one shot in three steps: ShowFireWork starts the flare, the end of its tween calls
 * ShowExplode, and a delay of the explosion's length leads to Finish. IsFinished is false in
 * between, which keeps the owner's pool from handing the object out again. BombKind and BombIdx
 * have to be set before the flare lands.
 */
#include "client/activities/sky/COneFireWorks.h"

#include "client/base/app/QZ.h"
#include "client/base/types/SceneHelpers.h"
#include "engine/core/Random.h"
#include "engine/widgets/SpriteAnimation.h"
#include "engine/widgets/Tween.h"

static const TypeName<COneFireWorks> kName;

namespace {

constexpr const char *kFlare = "Fireworks", *kLaunchSound = "SEB0077", *kBurstSound = "SEB0051";
constexpr int kExplosions = 5, kBigExplosion = 5;

std::string ExplosionName(int index) { return "explode" + std::to_string(index); }

struct Explosion {
    int index;
    double seconds;
};

Explosion Choose(uint8_t kind, int index) {
    if (kind == COneFireWorks::kHeart) return {1, 0.6};
    if (kind == COneFireWorks::kHappyNew) return {1, 0.7};
    // Explosion 5 is the big one, whether it comes from the kind or from a plain banger with index
    // 5.
    if (kind == COneFireWorks::kBigBanger || index == kBigExplosion) return {kBigExplosion, 1.5};
    // Index 4 gives explosion 4 for 0.8 seconds, and 0 draws one at random for as long. An index
    // above 5 gets 0 seconds.
    return {index ? index : RandomInt(1, 3), index <= kExplosions ? 0.8 : 0};
}

}  // namespace

void COneFireWorks::OnCreate() {
    // Set once, and it serves every later shot, since ShowFireWork restarts the same tween.
    if (const auto flight = g_Func::GetChildComponent<TweenPosition>(&Object(), kFlare))
        flight->onFinished.Set(Callback::To(this, &COneFireWorks::ShowExplode));
    HideAll();
}

void COneFireWorks::HideAll() {
    g_Func::SetGOActive(Object().Child(kFlare), false);
    for (int i = 1; i <= kExplosions; ++i) g_Func::SetGOActive(Object().Child(ExplosionName(i)), false);
}

void COneFireWorks::ShowFireWork(Vec3 position) {
    // A Finish still due from an earlier shot would hide the new one in mid-flight.
    CancelDelayed(&COneFireWorks::Finish);
    const auto flight = g_Func::GetChildComponent<TweenPosition>(&Object(), kFlare);
    // Without a flare nothing would ever call ShowExplode, so the object is given back at once.
    if (!flight) return Finish();
    HideAll();
    IsFinished = false;
    Object().SetPosition(position);
    Object().SetActive(true);
    flight->Object().SetActive(true);
    flight->Restart();
    QZ::PlaySEB(kLaunchSound);
}

void COneFireWorks::ShowExplode() {
    HideAll();
    const auto [index, seconds] = Choose(BombKind, BombIdx);
    BombIdx = static_cast<uint8_t>(index);
    const auto explosion = Object().Child(ExplosionName(index));
    g_Func::SetGOActive(explosion, true);
    if (const auto frames = g_Func::GetChildComponent<SpriteAnimation>(explosion, "Sprite")) {
        frames->SetLoops(false);
        frames->Restart();
    }
    QZ::PlaySEB(kBurstSound);
    Delay(seconds, &COneFireWorks::Finish);
}

void COneFireWorks::Finish() {
    IsFinished = true;
    HideAll();
    Object().SetActive(false);
}
