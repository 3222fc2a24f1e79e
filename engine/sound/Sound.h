#pragma once
// Any number of sources at once. Without a sound device everything works silently.
#include <memory>
#include <span>
#include <string>

#include "engine/core/SceneObject.h"

class SoundClip;
using SoundClipPtr = std::shared_ptr<SoundClip>;

class SoundClip {
public:
    // From the bytes of a WAV, FLAC or OGG file. Nothing, with a logged error at `place`, when they are none.
    static SoundClipPtr Decode(std::span<const uint8_t> file, std::string name, std::string_view place);
    ~SoundClip();
    const std::string& Name() const { return m_name; }
    double Seconds() const { return m_seconds; }

private:
    friend class SoundSource;
    SoundClip() = default;
    std::string m_name;
    double m_seconds = 0;
    unsigned m_buffer = 0;
    std::vector<int16_t> m_samples;
    int m_rate = 0, m_channels = 0;
};

class SoundSource final : public Component {
public:
    static void Describe(Description<SoundSource>& type);

    const SoundClipPtr& Clip() const { return m_clip; }
    void SetClip(SoundClipPtr clip);
    void Play();   // from the beginning, or on after a pause
    void Pause();
    void Stop();
    bool IsPlaying() const;
    float Volume() const { return m_volume; }
    void SetVolume(float volume);
    bool IsMuted() const { return m_muted; }
    void SetMuted(bool muted);  // goes on silently
    bool Loops() const { return m_loops; }
    void SetLoops(bool loops);
    double Position() const;    // seconds
    void SetPosition(double seconds);

private:
    void OnDestroy() override;
    SoundClipPtr m_clip;
    float m_volume = 1;
    bool m_muted = false, m_loops = false;
    unsigned m_source = 0;
    double m_silentStart = -1;  // without a device, time alone tells how far it is
};

// In templates a clip is a name of the resources.
void ReadValueOf(std::string_view name, const ValueSource& source, const std::function<void(SoundClipPtr)>& set);
std::string WriteValueOf(const SoundClipPtr& clip);
