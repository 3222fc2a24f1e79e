#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/sound/Sound.h"

namespace {

// Silence of so many seconds as a WAV file: 8000 samples a second, 16 bits, one channel.
std::vector<uint8_t> Wav(double seconds) {
    const auto size = static_cast<uint32_t>(seconds * 8000) * 2;
    std::vector<uint8_t> file;
    const auto text = [&](std::string_view t) { file.insert(file.end(), t.begin(), t.end()); };
    const auto number = [&](uint32_t n, int bytes) {
        for (int i = 0; i < bytes; ++i) file.push_back(static_cast<uint8_t>(n >> 8 * i));
    };
    text("RIFF"), number(36 + size, 4), text("WAVEfmt "), number(16, 4), number(1, 2), number(1, 2);
    number(8000, 4), number(16000, 4), number(2, 2), number(16, 2), text("data"), number(size, 4);
    file.resize(file.size() + size);
    return file;
}

class Sound : public testing::Test {
protected:
    void Pass(double seconds) {
        for (int i = 0; i < seconds * 60; ++i) {
            Sounds::BeginFrame();
            world.Step();
        }
    }
    World world;
    Ref<SceneObject> object = SceneObject::Create("AudioSource");
};

TEST_F(Sound, PlaysInTheTimeOfTheGame) {
    const auto clip = SoundClip::Decode(Wav(1), "BGM0001", "test");
    ASSERT_TRUE(clip);
    EXPECT_EQ(clip->Seconds(), 1);
    const auto source = object->Add<SoundSource>();
    source->Play();
    EXPECT_FALSE(source->IsPlaying());  // nothing to play
    source->SetClip(clip);
    source->Play();
    EXPECT_TRUE(source->IsPlaying());
    Pass(0.5);
    EXPECT_NEAR(source->Position(), 0.5, 0.001);
    source->SetMuted(true);  // goes on all the same
    source->Pause();
    Pass(1);
    EXPECT_NEAR(source->Position(), 0.5, 0.001);
    source->Play();
    Pass(0.25);
    EXPECT_NEAR(source->Position(), 0.75, 0.001);
    Pass(0.5);
    EXPECT_FALSE(source->IsPlaying());
    source->SetLoops(true);
    source->Play();
    Pass(2.5);
    EXPECT_TRUE(source->IsPlaying());
    EXPECT_NEAR(source->Position(), 0.5, 0.001);
    source->Stop();
    EXPECT_FALSE(source->IsPlaying());
    EXPECT_EQ(source->Position(), 0);
}

TEST_F(Sound, ManySourcesPlayAtOnceOnADevice) {
    setenv("ALSOFT_DRIVERS", "null", 1);
    Sounds::OpenDevice();
    std::vector<Ref<SoundSource>> sources;
    for (int i = 0; i < 400; ++i) {
        sources.push_back(object->Add<SoundSource>());
        sources.back()->SetClip(SoundClip::Decode(Wav(0.5), "x", "test"));
        sources.back()->Play();
    }
    Pass(0.25);
    for (const auto& source : sources) EXPECT_TRUE(source->IsPlaying());
    Destroy(object);
    Pass(0.5);
}

TEST_F(Sound, WhatIsNoneIsRefused) {
    EXPECT_FALSE(SoundClip::Decode({}, "x", "test"));
    const std::vector<uint8_t> text{'R', 'I', 'F', 'F', 1, 2, 3, 4, 'W', 'A', 'V', 'E'};
    EXPECT_FALSE(SoundClip::Decode(text, "x", "test"));
    auto absurd = Wav(0.1);
    absurd[22] = 200;  // channels
    EXPECT_FALSE(SoundClip::Decode(absurd, "x", "test"));
}

}  // namespace
