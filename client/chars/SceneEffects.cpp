/*
 * Shows and hides the effects of a scene, which hang on the own player's figure. SetSceneEffect
 * creates an effect at its first use or asks for its download; when that arrives,
 * AfterSceneEffectDownloadDo turns the name back into the number and starts again.
 */
#include "client/chars/SceneEffects.h"

#include "client/actions/CRoleAction.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/base/types/SceneHelpers.h"
#include "client/chars/Cplayer.h"

namespace {

constexpr std::string_view kStem = "Scenes";

}  // namespace

void SceneEffects::SetSceneEffect(int iEffectType) {
    const auto player = QZ::InGamePlayer();
    if (iEffectType < 1 || iEffectType >= std::ssize(SceneEffect) || !player || !player->Role()) return;
    if (iEffectType == kRibbon && !player->bIsRibbon) return;
    // Two digits at least: type 3 gives "Scenes03".
    const std::string name = Format("{0}{1:D2}", kStem, iEffectType);
    Ref<SceneObject>& effect = SceneEffect[iEffectType];
    if (!effect) effect = QZ::InstanceGameObject(name, &player->Role()->Object());
    // The insertion succeeds only the first time, so a missing effect is asked for once, however
    // often it is wanted.
    if (effect)
        effect->SetActive(true);
    else if (m_DownloadEffect.insert(name).second)
        QZ::CallDownload(name, "Particle/", E_TemplateUseType::SceneEffect);
}

void SceneEffects::StopSceneEffect(int iEffectType) {
    // The object is only switched off and stays in its place for the next use.
    if (iEffectType > 0 && iEffectType < std::ssize(SceneEffect))
        g_Func::SetGOActive(SceneEffect[iEffectType], false);
}

void SceneEffects::ShowThoseOfScene() {
    constexpr int kGardenFloor = 2, kGardenEffect = 1;
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    // A SpecialType of 0 is turned away by the range check.
    SetSceneEffect(DataMgrs::SceneData->FindOne(player->SceneNum()).SpecialType);
    if (player->NowFloorIdx == kGardenFloor) SetSceneEffect(kGardenEffect);
}

// What the last scene asked for doesn't belong into this one.
void SceneEffects::AfterSceneEffectDownloadDo(const std::string& strDownloadName) {
    if (m_DownloadEffect.contains(strDownloadName))
        SetSceneEffect(ParseNumber<int>(strDownloadName.substr(kStem.size())).value_or(0));
}
