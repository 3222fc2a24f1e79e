#pragma once
// What drifts around the own player in some scenes, and at a wedding: petals, snow, bubbles. An effect hangs
// on the figure and ends with it; its template is fetched when it is first needed.
#include <array>
#include <set>
#include <string>

#include "engine/core/SceneObject.h"

class SceneEffects final : public Component {
public:
    static constexpr int kRibbon = 7;  // only for one who wears it

    void SetSceneEffect(int iEffectType);
    void StopSceneEffect(int iEffectType);
    void ShowThoseOfScene();

    void AfterSceneEffectDownloadDo(const std::string& strDownloadName);
    void ForgetDownloads() { m_DownloadEffect.clear(); }  // in each scene, one that failed is asked for again

private:
    std::array<Ref<SceneObject>, 15> SceneEffect;  // from 1
    std::set<std::string> m_DownloadEffect;
};
