/*
 * Plays the client's music from one looping source and its sounds from a growing set of sources,
 * all on one object that outlives scene changes. Music that isn't there yet is downloaded: PlayBGM
 * notes its name in m_wantedBGM, and AfterBGMDownload comes back to PlayBGM if that name is still
 * wanted. Volumes are kept in Settings, while muting follows the flags of CSystemFlagManager.
 */
#include "client/base/app/CAudioManager.h"

#include "client/base/app/CSystemFlagManager.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/base/resources/COneDownloadRec.h"
#include "client/base/resources/CStreamManager.h"
#include "client/base/resources/UH_CBeforeGameStartDownloadsHandler.h"
#include "client/base/ui/CLoadingAnimManager.h"
#include "engine/core/World.h"
#include "engine/resource/Settings.h"
#include "engine/sound/Sound.h"
#include "engine/widgets/Button.h"

using namespace gGameSysConst;

namespace {

constexpr const char* C_AudioBGMVolSavekey = "QZAudioBGMVol";
constexpr const char* C_AudioSEBVolSaveKey = "QZAudioSEBVol";
constexpr float kStartVolume = 0.5f;
constexpr double C_SEBCDTime = 0.15;

// Without a flag manager, or with a flag that is not exactly Off, the sound is heard.
bool IsMuted(SystemFlag flag) {
    const auto flags = Manager<CSystemFlagManager>();
    return flags && flags->GetSwitchFlagStatus(flag) == C_SystemFlag_Off;
}

SoundClipPtr Shipped(const std::string& name) { return Resources::Sound("Sound/" + name); }
SoundClipPtr Downloaded(const std::string& name) {
    const auto streams = Manager<CStreamManager>();
    return streams ? streams->GetAudioClip(name) : nullptr;
}

void Change(float& volume, float delta, const char* setting) {
    volume = Clamp01(volume + delta);
    Settings::Set(setting, volume);
}

}  // namespace

void CAudioManager::OnCreate() {
    m_BGMVol = Settings::GetFloat(C_AudioBGMVolSavekey, kStartVolume);
    m_SEBVol = Settings::GetFloat(C_AudioSEBVolSaveKey, kStartVolume);
    m_AudioSourceObj = SceneObject::Create("AudioSource");
    m_AudioSourceObj->KeepOnLoad();
    m_BGMSource = m_AudioSourceObj->Add<SoundSource>();
    m_BGMSource->SetLoops(true);
    if (const auto flags = Manager<CSystemFlagManager>())
        flags->onChange.Add(Action<int>::To(this, &CAudioManager::RefreshSwitch));
    Button::clickSound = C_ClickBtnSoundName;
    Button::playSound = [](const std::string& name) { QZ::PlaySEB(name); };
}

// All sounds that don't ship with the client come in one bundle, once the login has what it needs. Until it
// has come it is asked for again.
void CAudioManager::OnFrame() {
    if (World::RealTime() < m_asksForSounds || !UH_CBeforeGameStartDownloadsHandler::IsComplete()) return;
    // Set before the call, so a request that fails also waits out the pause instead of coming back
    // in the next frame.
    m_asksForSounds = World::RealTime() + QZ::PauseBeforeNextTry();
    QZ::CallDownload("Sound", "", E_DownloadType::MultiSound, 1);
}

void CAudioManager::OnDestroy() { Destroy(m_AudioSourceObj); }

// Sources are muted, not stopped, so nothing has to be played again when the switch goes back on.
void CAudioManager::RefreshSwitch() {
    m_BGMSource->SetMuted(IsMuted(C_SystemFlag_BGM));
    for (const auto& source : m_effects) source->SetMuted(IsMuted(C_SystemFlag_SEB));
}

// Looks among the downloads first, so a downloaded piece goes before a shipped one of the same
// name. While a missing piece is on its way, the former music isn't touched.
void CAudioManager::PlayBGM(const std::string& name) {
    auto clip = Downloaded(name);
    if (!clip) clip = Shipped(name);
    m_wantedBGM.clear();
    if (clip) {
        m_BGMSource->SetClip(std::move(clip));
        m_BGMSource->SetVolume(m_BGMVol);
        m_BGMSource->SetMuted(IsMuted(C_SystemFlag_BGM));
        m_BGMSource->Play();
        m_strCurrentBGM = name;
    } else if (QZ::CallDownload(name, "BGM/", E_DownloadType::SingleAudioClip, 1)) {
        m_wantedBGM = name;
        Manager<CLoadingAnimManager>()->NeedShowLoadAdd(this);
    }
}

void CAudioManager::AfterBGMDownload(const COneDownloadRec& record) {
    Manager<CLoadingAnimManager>()->NeedShowLoadRemove(this);
    // A piece that was overtaken by a later wish starts nothing when it arrives. std::exchange
    // gives PlayBGM a string of its own: PlayBGM clears m_wantedBGM, and would empty its own
    // argument if that were passed directly.
    if (record.DownloadFileName() == m_wantedBGM) PlayBGM(std::exchange(m_wantedBGM, {}));
}

void CAudioManager::BGMDownloadFail(const COneDownloadRec& record) {
    Manager<CLoadingAnimManager>()->NeedShowLoadRemove(this);
    if (record.DownloadFileName() == m_wantedBGM && !Manager<CDownloadManager>()->AskAgainLater(record))
        m_wantedBGM.clear();
}

void CAudioManager::StopBGM() {
    // Without this, music still on its way would start after the stop.
    m_wantedBGM.clear();
    m_BGMSource->Stop();
}

void CAudioManager::PauseBGM() { m_BGMSource->Pause(); }

void CAudioManager::PlaySEB(const std::string& name) {
    auto clip = Shipped(name);
    if (!clip) clip = Downloaded(name);
    if (!clip) return;
    Ref<SoundSource> free;
    // The search goes on past a free source, as a later one may have just begun the same clip.
    // With that one at position 0.1 the new request is dropped; at 0.2 the clip plays again over
    // it, from another source.
    for (const auto& source : m_effects) {
        if (!source->IsPlaying())
            free = source;
        else if (source->Clip() == clip && source->Position() < C_SEBCDTime)
            return;
    }
    if (!free) m_effects.push_back(free = m_AudioSourceObj->Add<SoundSource>());
    free->SetClip(std::move(clip));
    free->SetVolume(m_SEBVol);
    free->SetMuted(IsMuted(C_SystemFlag_SEB));
    free->Play();
}

void CAudioManager::ChangeBGMVolum(float delta) {
    Change(m_BGMVol, delta, C_AudioBGMVolSavekey);
    m_BGMSource->SetVolume(m_BGMVol);
}

void CAudioManager::ChangeSEBVolum(float delta) {
    Change(m_SEBVol, delta, C_AudioSEBVolSaveKey);
    for (const auto& source : m_effects) source->SetVolume(m_SEBVol);
}
