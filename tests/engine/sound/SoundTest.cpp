/*
 * Sounds are tested in two ways: by the time of the game, which Pass moves on frame by frame, and
 * by what a device really plays. For the second, HeardSound lets OpenAL Soft write to a file, the
 * tape, and HearUntil reads the new samples from it while frames go by. Other tests cover which
 * files are decoded and how much sound may be held at once. The tape and the place read so far are
 * shared by all HeardSound tests of one process.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstring>
#include <thread>

#include "engine/core/World.h"
#include "engine/resource/Files.h"
#include "engine/resource/Resources.h"
#include "engine/sound/Sound.h"
#include "tests/engine/TestFolder.h"
#include "tests/engine/WavFile.h"
#include "tests/engine/ZipFile.h"

namespace {

std::vector<uint8_t> Wav(double seconds) {
    const std::string file = MakeWav(seconds);
    return {file.begin(), file.end()};
}

class Sound : public testing::Test {
protected:
    void Pass(double seconds) {
        // A frame is a sixtieth of a second, so 0.5 makes 30 rounds and the 0.016 of HearUntil
        // exactly one.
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
    // The second spent in pause doesn't count: 0.5 + 0.25. Half a second more then runs past the
    // end of the one-second clip.
    EXPECT_NEAR(source->Position(), 0.75, 0.001);
    Pass(0.5);
    EXPECT_FALSE(source->IsPlaying());
    source->SetLoops(true);
    source->Play();
    Pass(2.5);
    EXPECT_TRUE(source->IsPlaying());
    // After two whole rounds of one second, half a second of the third is over.
    EXPECT_NEAR(source->Position(), 0.5, 0.001);
    source->Stop();
    EXPECT_FALSE(source->IsPlaying());
    EXPECT_EQ(source->Position(), 0);
}

// With a device that writes down what a loudspeaker would play, and takes as long for it.
class HeardSound : public Sound {
protected:
    HeardSound() {
        // Static, so that the folder outlasts the single test: the device goes on writing to the
        // same tape in the next ones.
        static const TestFolder folder;
        tape = folder.Path("tape.wav");
        // OpenAL Soft looks at these variables when it starts, so they must be set before the
        // device is opened.
        setenv("ALSOFT_DRIVERS", "wave", 1);
        setenv("ALSOFT_CONF", folder.Write("alsoft.conf", "[wave]\nfile = " + tape + "\n").c_str(), 1);
        Sounds::OpenDevice();
    }
    // One speaker, until it does or doesn't sound; from the last time on.
    std::vector<float> HearUntil(bool sounds, double seconds = 10) {
        std::vector<float> heard;
        for (int frame = 0; frame < seconds * 60; ++frame) {
            // The device writes in real time, so each frame of the game has to take about as long.
            std::this_thread::sleep_for(std::chrono::milliseconds(16));
            Pass(0.016);
            const Bytes all = Files::Read(tape).value_or(Bytes());
            // A step covers a float for each of two speakers, and the first is taken. A sample not
            // yet fully written is left for the next round.
            for (; read + sizeof(float) <= all.size(); read += 2 * sizeof(float))
                std::memcpy(&heard.emplace_back(), &all[read], sizeof(float));
            // Only the newest sample decides, and without any new one the wait goes on.
            if (!heard.empty() && (heard.back() != 0) == sounds) return heard;
        }
        ADD_FAILURE() << "it " << (sounds ? "is silent" : "goes on");
        return heard;
    }
    Ref<SoundSource> Steady() {  // pressure, so to speak
        auto file = Wav(20);
        // After a head of 44 bytes this is the high byte of each 16-bit sample, which puts all of
        // them near half of full strength. So flat a sound has no jumps of its own, and any on the
        // tape come from starting or stopping.
        for (size_t at = 45; at < file.size(); at += 2) file[at] = 0x40;
        const auto source = object->Add<SoundSource>();
        source->SetClip(SoundClip::Decode(file, "x", "test"));
        return source;
    }
    std::string tape;
    static inline size_t read = 68;  // its head is that long
};

TEST_F(HeardSound, MusicNeitherBeginsNorEndsWithAClick) {
    const auto source = Steady();
    source->SetLoops(true);
    source->Play();
    auto heard = HearUntil(true);
    source->Stop();
    for (const float sample : HearUntil(false)) heard.push_back(sample);
    // A hard start or stop would be a single large step between neighbours; staying under 0.01
    // takes a gradual one.
    for (size_t i = 1; i < heard.size(); ++i) ASSERT_LT(std::abs(heard[i - 1] - heard[i]), 0.01);
}

TEST_F(HeardSound, IsNotMadeUpForByADeviceThatHung) {
    Steady()->Play();
    HearUntil(true);
    // 21 seconds of the game pass almost at once, more than the 20 of the clip, while the device
    // has hardly played. It must fall silent soon instead of playing the remainder.
    Pass(21);
    HearUntil(false, 2);
}

TEST_F(HeardSound, ManySourcesPlayAtOnce) {
    std::vector<Ref<SoundSource>> sources;
    // OpenAL Soft grants 256 sources by default, but all 400 must count as playing.
    for (int i = 0; i < 400; ++i) {
        sources.push_back(object->Add<SoundSource>());
        sources.back()->SetClip(SoundClip::Decode(Wav(0.5), "x", "test"));
        sources.back()->Play();
    }
    Pass(0.25);
    for (const auto& source : sources) EXPECT_TRUE(source->IsPlaying());
    // The sources go halfway through their clips, and the frames after that must do without them.
    Destroy(object);
    Pass(0.5);
}

TEST_F(HeardSound, TheProgramMayEndWhileTheDeviceIsOpened) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");  // begins anew, without the device of the other tests
    // The delays let the program end at different moments after the device was asked for. OpenAL
    // Soft complains on stderr about a device left open, and that output is searched.
    for (int milliseconds = 0; milliseconds < 5; ++milliseconds)
        EXPECT_EXIT(
            {
                std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
                std::exit(0);
            },
            testing::ExitedWithCode(0), testing::Not(testing::HasSubstr("not closed")));
}

// The head of a FLAC file of 12 minutes in stereo.
std::vector<uint8_t> LongSound() {
    std::vector<uint8_t> file{'f', 'L', 'a', 'C', 0x80, 0, 0, 34, 16, 0, 16, 0, 0, 0, 0, 0, 0, 0};
    for (const int byte : {0x0A, 0xC4, 0x42, 0xF0, 0x01, 0xE4, 0x80, 0x00}) file.push_back(uint8_t(byte));
    file.resize(file.size() + 16);
    return file;
}

TEST_F(Sound, TogetherTheyHaveALimit) {
    std::vector<SoundClipPtr> clips;
    for (int i = 0; i < 2; ++i) ASSERT_TRUE(clips.emplace_back(SoundClip::Decode(LongSound(), "x", "test")));
    // No sound follows the head, so the length can only come from what the head says.
    EXPECT_NEAR(clips[0]->Seconds(), 720, 1);
    EXPECT_TRUE(SoundClip::AreMany());
    EXPECT_FALSE(SoundClip::Decode(LongSound(), "x", "test"));
    // This drops the last pointer to the clip, and its share of the limit is free for the next.
    clips.pop_back();
    EXPECT_TRUE(SoundClip::Decode(LongSound(), "x", "test"));
}

TEST_F(Sound, WhatFindsNoRoomMayComeLater) {
    const std::vector<uint8_t> sound = LongSound();
    const std::string zip = MakeZip({{"Long.flac", {sound.begin(), sound.end()}}});
    const auto bundle = Bundle::Open({zip.begin(), zip.end()}, "x.bundle");
    std::vector<SoundClipPtr> others;
    for (int i = 0; i < 2; ++i) others.push_back(SoundClip::Decode(sound, "x", "test"));
    // The bundle mustn't remember this failure, or the sound would still be missing once there is
    // room.
    EXPECT_FALSE(bundle->Sound("Long"));
    others.clear();
    EXPECT_TRUE(bundle->Sound("Long"));
}

TEST_F(Sound, WhatIsNoneIsRefused) {
    EXPECT_FALSE(SoundClip::Decode({}, "x", "test"));
    const std::vector<uint8_t> text{'R', 'I', 'F', 'F', 1, 2, 3, 4, 'W', 'A', 'V', 'E'};
    EXPECT_FALSE(SoundClip::Decode(text, "x", "test"));
    auto absurd = Wav(0.1);
    absurd[22] = 200;  // channels
    EXPECT_FALSE(SoundClip::Decode(absurd, "x", "test"));
    // The length is given because of the zeros inside.
    const std::string_view au("\x2Esnd\0\0\0\x18\0\0\0\4\0\0\0\3\0\0\x1F\x40\0\0\0\1\1\2\3\4", 28);
    EXPECT_FALSE(SoundClip::Decode(std::vector<uint8_t>(au.begin(), au.end()), "x", "test"));
}

// The size of the note inside leads back to its beginning.
TEST_F(Sound, NotesInAWavAreNotRead) {
    constexpr std::string_view kNotes("INFO\x10\0\0\0cart\xF8\xFF\xFF\xFF........", 24);
    auto file = Wav(0.5);
    // 12 bytes in is just behind "RIFF", the size and "WAVE", so a reader meets the notes before
    // the sound.
    file.insert(file.begin() + 12, kNotes.begin(), kNotes.end());
    const auto clip = SoundClip::Decode(file, "x", "test");
    ASSERT_TRUE(clip);
    EXPECT_EQ(clip->Seconds(), 0.5);
}

}  // namespace
