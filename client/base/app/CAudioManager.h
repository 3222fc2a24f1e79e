#pragma once
// One piece of music at a time, and any number of sounds. The rest of the client plays them through QZ.
#include <string>
#include <vector>

#include "engine/core/Component.h"

class COneDownloadRec;
class SoundSource;

class CAudioManager final : public Component {
public:
    void PlayBGM(const std::string& name);  // as soon as it is there
    void StopBGM();
    void PauseBGM();
    // What was asked for last, even if it is still on its way.
    const std::string& CurrentBGM() const { return m_wantedBGM.empty() ? m_strCurrentBGM : m_wantedBGM; }

    void PlaySEB(const std::string& name);  // the same one again only after a moment

    float BGMVol() const { return m_BGMVol; }
    float SEBVol() const { return m_SEBVol; }
    void ChangeBGMVolum(float delta);
    void ChangeSEBVolum(float delta);

    void AfterBGMDownload(const COneDownloadRec& record);
    void BGMDownloadFail(const COneDownloadRec& record);

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;
    void RefreshSwitch();

    Ref<SceneObject> m_AudioSourceObj;  // carries all sources
    Ref<SoundSource> m_BGMSource;
    std::vector<Ref<SoundSource>> m_effects;  // a silent one serves the next sound
    std::string m_strCurrentBGM;
    std::string m_wantedBGM;     // on its way
    double m_asksForSounds = 0;  // when it does so the next time
    float m_BGMVol = 0, m_SEBVol = 0;
};
