/*
 * Reads motions from short texts and checks the values that come out, or the line that a mistake
 * is blamed on. Read puts the text and a table with one light into a temporary folder and hands
 * both to ReadMotions.
 */
#include <gmock/gmock.h>

#include "sample/pack/Motions.h"
#include "sample/pack/Packer.h"
#include "tests/engine/TestFolder.h"

namespace {

// The table gives the light Glow the number 7, so a text may call it by name.
CMotionDataManager::Motions Read(const std::string& text) {
    const TestFolder folder;
    folder.Write("a.motions", text);
    folder.Write("FightLight.txt", "S7B;Effect_Glow;0;0;1\n");
    return ReadMotions({folder.Path("a.motions")}, {folder.Path("FightLight.txt")});
}

TEST(SampleMotions, AreReadFromTheirText) {
    const auto motions = Read(
        "motion jab\n step Short:2 at=510,20 hold=90\n step Run away\n"
        "motion 1 2\n like jab\n hit 1 time=250ms\n light Glow at=570,30 time=2  // behind\n");
    // jab is a pattern for like and has no number, so the numbers 1 and 2 are all that is counted.
    ASSERT_EQ(motions.size(), 2u);
    const auto& motion = motions.at(2);
    // Short:2 becomes 1, as the text counts from one and the data from zero.
    EXPECT_EQ(std::tuple(motion.StepAt(1).MotionRj, motion.StepAt(1).MotionStep, motion.StepAt(2).MotionRj,
                         motion.HitTime),
              std::tuple(35, 1, 64, 250));
    // The second step has no place of its own: it shows the first one's, with y turned from 20 to
    // -20.
    EXPECT_EQ(motion.StepAt(2).MotionPath, (TPoint{510, -20}));
    EXPECT_EQ(std::pair(motion.Lights.at(0).LightID, motion.Lights[0].LightPositionKind),
              std::pair(7, E_LightPicDirKind::Behind));
}

TEST(SampleMotions, AMistakeIsNamedWithItsLine) {
    for (const char* line :
         {"step Dance", "step hodl=5", "damage time=50ms", "light Shine", "like 9", "motion 1", "jump"})
        EXPECT_THAT([&] { Read(std::string("motion 1\n") + line); },
                    testing::ThrowsMessage<Mistake>(testing::HasSubstr("a.motions:2")))
            << line;
    EXPECT_THROW(Read("motion 1\n hit 2\n"), Mistake);
}

}  // namespace
