/*
 * Writes short tune texts to a temporary file, lets ReadTunes parse them, and checks the notes'
 * times, the length of the sound made from them and the messages about mistakes. The last test
 * reads the real sounds instead and matches them with the tracks of HouseMusic.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include "client/house/HouseMusic.h"
#include "engine/resource/Files.h"
#include "engine/sound/Sound.h"
#include "sample/pack/Packer.h"
#include "sample/pack/Tunes.h"
#include "tests/Folders.h"

namespace {

class TunesTest : public testing::Test {
protected:
    ~TunesTest() override { std::filesystem::remove(m_file); }
    std::vector<Tune> Read(std::string_view text) {
        Files::Write(m_file.string(), text);
        return ReadTunes(m_file);
    }
    // The process id keeps test runs that go on at the same time from sharing the file.
    std::filesystem::path m_file =
        std::filesystem::temp_directory_path() / ("tunes-test-" + std::to_string(getpid()) + ".txt");
};

}  // namespace

// At tempo 120 a beat lasts half a second. In the box part a3 and the rest take one beat each, so
// the chord starts at 1; its half beat puts a4 at 1.25, which ends at 1.75. The bass starts again
// at 0 and is over after 1 second, so the box decides the length.
TEST_F(TunesTest, LinesOfOnePartFollowEachOtherAndOthersSoundAtTheSameTime) {
    const auto tunes = Read("music A B\ntempo 120\nbox a3:1 - c4+e4:.5\nbox a4\nbass a2:2\n");
    ASSERT_EQ(tunes.size(), 1u);
    EXPECT_THAT(tunes[0].names, testing::ElementsAre("A", "B"));
    ASSERT_EQ(tunes[0].notes.size(), 5u);
    EXPECT_FLOAT_EQ(tunes[0].notes[0].from, 220);
    EXPECT_DOUBLE_EQ(tunes[0].notes[2].start, 1);     // the chord, after a rest
    EXPECT_DOUBLE_EQ(tunes[0].notes[3].start, 1.25);  // the next line
    EXPECT_DOUBLE_EQ(tunes[0].notes[4].start, 0);     // the bass
    EXPECT_DOUBLE_EQ(tunes[0].length, 1.75);
}

TEST_F(TunesTest, MusicLastsExactlyAsLongAsItsNotes) {
    const auto music = SoundClip::Decode(Read("music A\ntempo 60\nbell c5:2\n")[0].Play(), "A", "test");
    ASSERT_TRUE(music);
    EXPECT_NEAR(music->Seconds(), 2, 0.001);
}

TEST_F(TunesTest, MistakesAreNamedWithTheirLine) {
    for (const auto& [text, message] : {std::pair{"box a3", ":1: a file begins with"},
                                        {"sound A\ntempo fast", ":2: tempo needs a number"},
                                        {"sound A\n\ntuba a3", ":3: there is no instrument \"tuba\""},
                                        {"sound A\nbox a3 h3", ":2: \"h3\" is no note"},
                                        {"sound A\nbox a3:-1", ":2: \"a3:-1\" needs a number of beats"}}) {
        try {
            Read(text);
            ADD_FAILURE() << text;
        } catch (const Mistake& mistake) {
            EXPECT_THAT(mistake.what(), testing::HasSubstr(message));
        }
    }
}

TEST_F(TunesTest, TheGramophoneSoundsDifferentOnMostOfItsTracks) {
    std::map<std::string, std::string> tunes;  // by the names of tracks
    for (const auto& file : std::filesystem::directory_iterator(ProjectPath("sample/content/sounds")))
        for (const Tune& tune : ReadTunes(file))
            for (const std::string& name : tune.names) tunes[name.substr(name.rfind('/') + 1)] = tune.text;
    std::map<std::string, int> tracks;  // by their tunes
    // A track that no file names gets an empty text from operator[], which the check below finds
    // as the key "". Otherwise tracks with the same text are counted together.
    for (const int track : HouseMusic::Tracks()) ++tracks[tunes[HouseMusic::NameOf(track)]];
    EXPECT_FALSE(tracks.contains("")) << "a track without a tune";
    for (const auto& [tune, count] : tracks) EXPECT_LE(count, 4) << tune;
}
