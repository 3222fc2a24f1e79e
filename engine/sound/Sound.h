#pragma once
// Any number of sources at once. Time passes for them as
// for everything else; a sound device, if there is one, follows.
#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "engine/core/SceneObject.h"

class SoundClip;
using SoundClipPtr = std::shared_ptr<SoundClip>;

class SoundClip {
public:
    // From the bytes of a WAV, FLAC or OGG file. Nothing, with a logged error at `place`, when they are none.
    // The samples are decoded in the background. Together clips have room for 25 minutes of music.
    static SoundClipPtr Decode(std::span<const uint8_t> file, std::string name, std::string_view place);
    static bool AreMany();  // time to drop those that nobody plays
    ~SoundClip();
    const std::string& Name() const { return m_name; }
    double Seconds() const { return m_seconds; }

private:
    friend class SoundSource;
    struct Samples;
    SoundClip() = default;
    unsigned Buffer() const;  // of the device; 0 until the samples are there
    std::string m_name;
    double m_seconds = 0;
    int64_t m_size = 0;  // samples
    std::shared_ptr<Samples> m_samples;
};

class SoundSource final : public Component {
public:
    static void Describe(Description<SoundSource>& type);

    const SoundClipPtr& Clip() const { return m_clip; }
    void SetClip(SoundClipPtr clip);  // stops
    void Play();                      // from the beginning, or on after a pause
    void Pause();
    void Stop();
    bool IsPlaying() const;
    float Volume() const { return m_volume; }
    void SetVolume(float volume);
    bool IsMuted() const { return m_muted; }
    void SetMuted(bool muted);  // goes on silently
    bool Loops() const { return m_loops; }
    void SetLoops(bool loops);
    double Position() const;  // seconds
    void SetPosition(double seconds);

private:
    friend struct Sounds;
    void OnStart() override;
    void OnDestroy() override;
    void Begin();  // on the device, from the present position
    void LetGo();  // of the device; what has ended by itself may fade out there
    void ShowVolume();

    SoundClipPtr m_clip;
    float m_volume = 1;
    bool m_muted = false, m_loops = false;
    bool m_plays = false;  // by the template, once it is shown
    bool m_running = false;
    double m_position = 0;   // where it starts or goes on
    double m_startedAt = 0;  // on the clock, when it last did
    unsigned m_voice = 0;    // of the device
};

// For the application.
struct Sounds {
    static void OpenDevice();  // without this, or without a device, everything is silent
    static void BeginFrame();
};

// In templates a clip is a name of the resources.
void ReadValueOf(std::string_view name, const ValueSource& source,
                 const std::function<void(SoundClipPtr)>& set);
std::string WriteValueOf(const SoundClipPtr& clip);
