#include "engine/sound/Sound.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <sndfile.h>

#include <algorithm>
#include <atomic>
#include <future>
#include <thread>

#include "engine/core/Worker.h"
#include "engine/core/World.h"

namespace {

constexpr sf_count_t kMostSamples = 64 << 20;  // some twelve minutes in stereo
constexpr sf_count_t kMostOfAll = 128 << 20;   // which is 256 MB
sf_count_t g_samples = 0;                      // of all clips

// An Ogg or FLAC file, or the format and the samples of a WAV. Other formats, and what else a WAV may hold,
// can lead libsndfile in a circle.
std::string NeededPart(std::string_view file) {
    if (file.starts_with("OggS") || file.starts_with("fLaC")) return std::string(file);
    if (!file.starts_with("RIFF")) return {};
    const auto first = [&](std::string_view kind) {
        for (size_t at = 12, length = 0; at + 8 <= file.size(); at += length) {
            uint32_t size = 0;
            file.copy(reinterpret_cast<char*>(&size), sizeof size, at + 4);
            length = 8 + size_t(size) + size % 2;
            if (file.substr(at).starts_with(kind)) return file.substr(at, length);
        }
        return std::string_view();
    };
    return std::string(file.substr(0, 12)).append(first("fmt ")).append(first("data"));
}

// A file in memory, as libsndfile reads it.
struct Memory {
    std::string bytes;
    sf_count_t at = 0;

    static Memory& Of(void* user) { return *static_cast<Memory*>(user); }
    static sf_count_t Size(void* user) { return static_cast<sf_count_t>(Of(user).bytes.size()); }
    static sf_count_t Tell(void* user) { return Of(user).at; }
    static sf_count_t Seek(sf_count_t offset, int whence, void* user) {
        Memory& m = Of(user);
        const sf_count_t from = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? m.at : Size(user);
        return m.at = std::clamp<sf_count_t>(from + offset, 0, Size(user));
    }
    static sf_count_t Read(void* to, sf_count_t count, void* user) {
        Memory& m = Of(user);
        count = std::clamp<sf_count_t>(count, 0, Size(user) - m.at);
        std::copy_n(m.bytes.begin() + m.at, count, static_cast<uint8_t*>(to));
        m.at += count;
        return count;
    }
    static sf_count_t Write(const void*, sf_count_t, void*) { return 0; }
};

struct State {
    // Opens the device, decodes and closes it, in this order. A piece of music takes longer than a frame, and
    // a device that hangs takes for ever.
    Worker worker{1};
    std::atomic<bool> hasDevice = false;    // or will have
    std::atomic<bool> ends = false;         // the program, which waits for no tune
    std::atomic<bool> hasReturned = false;  // the device, which has forgotten what it played
    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    std::vector<unsigned> freeVoices;
    struct Ending {
        unsigned voice;
        SoundClipPtr clip;
        int patience = 60;  // frames; a device that hung would play all that it missed at once
    };
    std::vector<Ending> ending;             // finished by the clock or fading, perhaps not yet silent
    std::vector<Ref<SoundSource>> running;  // some wait for their samples or a voice
};
State& Shared() {
    static auto* state = new State;  // its thread never ends
    return *state;
}

}  // namespace

struct SoundClip::Samples {
    Memory file;
    SNDFILE* decoder = nullptr;
    SF_INFO info{};
    unsigned buffer = 0;  // of the device
    std::atomic<bool> ready = false;

    ~Samples() {
        sf_close(decoder);
        if (buffer) alDeleteBuffers(1, &buffer);
    }
    void Decode() {
        std::vector<int16_t> pcm;
        pcm.reserve(static_cast<size_t>(info.frames * info.channels));
        std::vector<int16_t> part(static_cast<size_t>(65536 * info.channels));
        for (sf_count_t left = info.frames, got = 1; left > 0 && got > 0; left -= got) {
            if (Shared().ends) return;
            got = std::max<sf_count_t>(
                sf_readf_short(decoder, part.data(), std::min<sf_count_t>(left, 65536)), 0);
            pcm.insert(pcm.end(), part.begin(), part.begin() + got * info.channels);
        }
        sf_close(std::exchange(decoder, nullptr));
        std::string().swap(file.bytes);  // gives the memory back
        alGenBuffers(1, &buffer);
        alBufferData(buffer, info.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, pcm.data(),
                     static_cast<ALsizei>(pcm.size() * sizeof(int16_t)), info.samplerate);
        ready = true;
    }
};

// --- Clips

SoundClipPtr SoundClip::Decode(std::span<const uint8_t> file, std::string name, std::string_view place) {
    static SF_VIRTUAL_IO io{Memory::Size, Memory::Seek, Memory::Read, Memory::Write, Memory::Tell};
    const auto samples = std::make_shared<Samples>();
    samples->file.bytes = NeededPart({reinterpret_cast<const char*>(file.data()), file.size()});
    samples->decoder = sf_open_virtual(&io, SFM_READ, &samples->info, &samples->file);
    const SF_INFO& info = samples->info;
    if (!samples->decoder) {
        Log::Error(place, "is no sound: {}", sf_strerror(nullptr));
        return nullptr;
    }
    if (info.channels < 1 || info.channels > 2 || info.samplerate < 1 || info.frames < 0 ||
        info.frames > kMostSamples / info.channels) {
        Log::Error(place, "is no sound of up to two channels and twelve minutes");
        return nullptr;
    }
    const sf_count_t size = info.frames * info.channels;
    if (size > kMostOfAll - g_samples) {
        Log::Error(place, "there is no room for a sound of {} seconds", info.frames / info.samplerate);
        return nullptr;
    }
    const SoundClipPtr clip(new SoundClip);
    g_samples += clip->m_size = size;
    clip->m_name = std::move(name);
    clip->m_seconds = static_cast<double>(info.frames) / info.samplerate;
    clip->m_samples = samples;
    if (Shared().hasDevice)
        Shared().worker.Add([waiting = std::weak_ptr(samples)] {
            if (const auto wanted = waiting.lock()) wanted->Decode();
        });
    return clip;
}

bool SoundClip::AreMany() { return g_samples > kMostOfAll / 2; }

SoundClip::~SoundClip() { g_samples -= m_size; }

unsigned SoundClip::Buffer() const { return m_samples->ready ? m_samples->buffer : 0; }

// --- Sources

void SoundSource::Describe(Description<SoundSource>& type) {
    type.Field("clip", &SoundSource::Clip, &SoundSource::SetClip);
    type.Field("volume", &SoundSource::Volume, &SoundSource::SetVolume);
    type.Field("muted", &SoundSource::IsMuted, &SoundSource::SetMuted);
    type.Field("loops", &SoundSource::Loops, &SoundSource::SetLoops);
    type.Field("plays", &SoundSource::m_plays);
    type.Method("Play", &SoundSource::Play);
    type.Method("Stop", &SoundSource::Stop);
}
static const TypeName<SoundSource> kName;

void SoundSource::SetClip(SoundClipPtr clip) {
    Stop();
    m_clip = std::move(clip);
}

void SoundSource::Play() {
    if (!m_clip) return;
    if (m_running) Stop();
    m_running = true;
    m_startedAt = World::RealTime();
    if (!Shared().hasDevice) return;
    auto& running = Shared().running;
    if (std::find(running.begin(), running.end(), Ref(this)) == running.end()) running.push_back(this);
    Begin();
}

void SoundSource::Pause() {
    if (!IsPlaying()) return;
    const double position = Position();
    Stop();
    m_position = position;
}

void SoundSource::Stop() {
    LetGo();
    m_running = false;
    m_position = 0;
}

bool SoundSource::IsPlaying() const {
    return m_running && (m_loops || m_position + World::RealTime() - m_startedAt < m_clip->Seconds());
}

double SoundSource::Position() const {
    if (!m_running) return m_position;
    const double passed = m_position + World::RealTime() - m_startedAt, length = m_clip->Seconds();
    if (!m_loops) return passed < length ? passed : 0;
    return length > 0 ? std::fmod(passed, length) : 0;
}

void SoundSource::SetPosition(double seconds) {
    m_position = std::clamp(seconds, 0.0, m_clip ? m_clip->Seconds() : 0.0);
    m_startedAt = World::RealTime();
    if (m_voice) alSourcef(m_voice, AL_SEC_OFFSET, static_cast<float>(m_position));
}

void SoundSource::SetVolume(float volume) {
    m_volume = Clamp01(volume);
    ShowVolume();
}

void SoundSource::SetMuted(bool muted) {
    m_muted = muted;
    ShowVolume();
}

void SoundSource::SetLoops(bool loops) {
    if (m_running) SetPosition(Position());
    m_loops = loops;
    if (m_voice) alSourcei(m_voice, AL_LOOPING, loops);
}

void SoundSource::OnStart() {
    if (m_plays) Play();
}

void SoundSource::OnDestroy() { Stop(); }

void SoundSource::Begin() {
    auto& free = Shared().freeVoices;
    const unsigned buffer = m_clip->Buffer();
    if (!buffer || free.empty()) return;
    m_voice = free.back();
    free.pop_back();
    // A short wait for the samples cuts nothing off; after a longer one the sound is where it would be. Music
    // doesn't miss its beginning.
    if (m_loops) m_startedAt = World::RealTime();
    const bool late = World::RealTime() - m_startedAt > 0.3;
    // Its end may still ring in its beginning. The device fades in what doesn't start at its first sample.
    const double first = m_loops ? 0.001 : 0;
    alSourcei(m_voice, AL_BUFFER, static_cast<ALint>(buffer));
    alSourcei(m_voice, AL_LOOPING, m_loops);
    alSourcef(m_voice, AL_SEC_OFFSET, static_cast<float>(std::max(first, late ? Position() : m_position)));
    ShowVolume();
    alSourcePlay(m_voice);
}

void SoundSource::LetGo() {
    if (!m_voice) return;
    // What breaks off at once clicks; the device fades it out within a few milliseconds.
    if (IsPlaying()) alSourcef(m_voice, AL_GAIN, 0);
    Shared().ending.push_back({std::exchange(m_voice, 0), m_clip});
}

void SoundSource::ShowVolume() {
    if (m_voice) alSourcef(m_voice, AL_GAIN, m_muted ? 0 : m_volume);
}

// --- The device

static void Open(State& shared) {
    shared.device = alcOpenDevice(nullptr);
    shared.context = shared.device ? alcCreateContext(shared.device, nullptr) : nullptr;
    if (!shared.context || !alcMakeContextCurrent(shared.context)) {
        shared.hasDevice = false;
        return Log::Info("sound", "there is no device; all is silent");
    }
    unsigned voice = 0;
    while (shared.freeVoices.size() < 256 && (alGenSources(1, &voice), alGetError() == AL_NO_ERROR)) {
        alSourcei(voice, AL_SOURCE_RELATIVE, AL_TRUE);  // equally loud everywhere
        shared.freeVoices.push_back(voice);
    }
}

// The sound server may have been started anew.
static void FollowServer(State& shared) {
    using Reopen = ALCboolean (*)(ALCdevice*, const ALCchar*, const ALCint*);
    const auto reopen = reinterpret_cast<Reopen>(alcGetProcAddress(shared.device, "alcReopenDeviceSOFT"));
    ALCint isConnected = ALC_TRUE;
    alcGetIntegerv(shared.device, ALC_CONNECTED, 1, &isConnected);
    if (!isConnected && reopen && reopen(shared.device, nullptr, nullptr)) shared.hasReturned = true;
}

static void Close(State& shared) {
    // The last sounds still fade.
    if (shared.hasDevice) std::this_thread::sleep_for(std::chrono::milliseconds(100));
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(shared.context);
    alcCloseDevice(shared.device);
}

void Sounds::OpenDevice() {
    State& shared = Shared();
    if (shared.hasDevice.exchange(true)) return;
    shared.worker.Add([&shared] { Open(shared); });
    // Also while it is still being opened: the library must not end while the worker is in it.
    [[maybe_unused]] static const int atExit = std::atexit([] {
        const auto closed = std::make_shared<std::promise<void>>();
        Shared().ends = true;
        Shared().worker.Add([closed] {
            Close(Shared());
            closed->set_value();
        });
        closed->get_future().wait_for(std::chrono::seconds(1));
    });
}

void Sounds::BeginFrame() {
    State& shared = Shared();
    static int frames = 0;
    if (shared.hasDevice && ++frames % 120 == 0) shared.worker.Add([&shared] { FollowServer(shared); });
    std::erase_if(shared.ending, [&](State::Ending& ending) {
        ALint state = AL_STOPPED;
        alGetSourcei(ending.voice, AL_SOURCE_STATE, &state);
        if (state == AL_PLAYING && --ending.patience > 0) return false;
        alSourceStop(ending.voice);
        alSourcei(ending.voice, AL_BUFFER, 0);
        shared.freeVoices.push_back(ending.voice);
        return true;
    });
    const bool hasReturned = shared.hasReturned.exchange(false);
    std::erase_if(shared.running, [&](const Ref<SoundSource>& source) {
        if (!source) return true;
        if (!source->IsPlaying()) {
            source->LetGo();
            return true;
        }
        if (hasReturned) {
            source->SetPosition(source->Position());
            source->LetGo();
        }
        if (!source->m_voice) source->Begin();
        return false;
    });
}
