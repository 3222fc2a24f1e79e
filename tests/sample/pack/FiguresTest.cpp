/*
 * Draws figures from small XML descriptions and checks names, visible pixels and regions of the
 * pictures that come out. The fixture writes a folder of poses and figures; a test makes Pictures
 * and then Figures from it, picks a task by its index and draws it. A test that needs other poses
 * overwrites Poses.xml before it makes these two. The last test uses the sample's own content
 * instead and compares clothes with the bare body pixel by pixel.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/resource/Files.h"
#include "sample/pack/Figures.h"
#include "tests/Folders.h"

namespace fs = std::filesystem;

namespace {

// A ball for a body; one may wear a small ball before or behind it.
constexpr const char* kFigures = R"(<figures>
  <skeleton name='ball'><joint name='body' at='0,20,0'/></skeleton>
  <wearer name='somebody' n='2 3' skeleton='ball'><ball on='body' size='10'/></wearer>
  <figure name='A_{n}1_{plain}' for='somebody'><ball on='body' at='0,0,14' size='4' color='ff0000'/></figure>
  <figure name='A_{n}2' for='somebody'><ball on='body' at='0,0,-14' size='4' color='ff0000'/></figure>
  <figure name='B' skeleton='ball' dyed='true'><ball on='body' size='10' dye='hair'/></figure>
</figures>)";
// One pose under two numbers, 12 and 40. Its second frame turns the body half around, which
// carries a worn ball from the front to the back.
constexpr const char* kPoses =
    "<figures><poses name='person'><pose number='12 40' yaw='0'><frame/><frame "
    "body='0,180,0'/></pose></poses></figures>";

// The order of the figures in People.xml matters to the tests, which take tasks by index: 0 wears
// the ball in front, 1 behind, and 2 is the dyed ball.
class FiguresTest : public testing::Test {
protected:
    FiguresTest() {
        Files::Write((m_root / "pictures/Common.svg").string(), std::string_view("<svg/>"));
        Files::Write((m_root / "pictures/Style.css").string(), std::string_view(".white { fill: #ffffff }"));
        Files::Write((m_root / "figures/Poses.xml").string(), std::string_view(kPoses));
        Files::Write((m_root / "figures/People.xml").string(), std::string_view(kFigures));
    }
    ~FiguresTest() override { fs::remove_all(m_root); }
    // The process number keeps test programs that run at the same time apart. This initializer
    // runs before the constructor's body, which already writes below the folder.
    fs::path m_root = fs::temp_directory_path() / ("figures-test-" + std::to_string(getpid()));
};

}  // namespace

TEST_F(FiguresTest, WhatIsWornIsHiddenByTheBodyThatStaysOutOfThePicture) {
    const Pictures drawings(m_root / "pictures");
    const Figures figures(m_root / "figures", drawings);
    // Three figures make three tasks, although the two worn ones stand for two names each.
    ASSERT_EQ(figures.Tasks().size(), 3u);
    // The wearer has n='2 3', so {n} becomes 2 and then 3, and both names share one drawing.
    EXPECT_THAT(figures.Tasks()[0].names, testing::ElementsAre("A_21_444444444444444444444444444444444444",
                                                               "A_31_444444444444444444444444444444444444"));
    const auto before = figures.Draw(figures.Tasks()[0], 1), behind = figures.Draw(figures.Tasks()[1], 1);
    ASSERT_EQ(before.size(), 4u);  // two frames for each of two poses
    EXPECT_EQ(before[0].name, "12-1");
    EXPECT_EQ(before[1].name, "40-1");
    // The worn ball has size 4, which is half its width: 8 pixels, and up to 12 with the line.
    const auto seen = before[0].image.Content();
    EXPECT_GE(seen.width, 8) << "a ball, and a line around it";
    EXPECT_LE(seen.width, 12);
    // Index 2 is the second frame of number 12, because both numbers of a frame come before the
    // next frame. The body of size 10 is not painted, yet it still covers the smaller ball that is
    // now behind it.
    EXPECT_EQ(before[2].image.Content().width, 0) << "the body has turned around";
    EXPECT_EQ(behind[0].image.Content().width, 0);
}

TEST_F(FiguresTest, RegionsTellWhatIsDyed) {
    const Pictures drawings(m_root / "pictures");
    const Figures figures(m_root / "figures", drawings);
    const auto ball = figures.Draw(figures.Tasks()[2], 1).at(0);
    // The joint is 20 above the ground and y counts downwards, so the middle of the ball is at 96
    // - 20 = 76. Green marks what is dyed like the hair.
    EXPECT_EQ(ball.regions.At(64, 96 - 20), (Image::Pixel{0, 255, 0, 255}));
}

// The water stands at 20, the height of the joint, and so cuts the ball through its middle. The
// same ball in pose 12 has no water and serves as the measure.
TEST_F(FiguresTest, WaterHidesWhatIsInIt) {
    Files::Write((m_root / "figures/Poses.xml").string(),
                 std::string_view("<figures><poses name='person'><pose number='66' yaw='0' water='20'/>"
                                  "<pose number='12' yaw='0'/></poses></figures>"));
    const Pictures drawings(m_root / "pictures");
    const Figures figures(m_root / "figures", drawings);
    const auto balls = figures.Draw(figures.Tasks()[2], 1);
    const auto bathes = balls.at(0).image.Content(), stands = balls.at(1).image.Content();
    // Water takes away from below, so the upper left corner of what is seen must not move.
    EXPECT_EQ(std::pair(bathes.x, bathes.y), std::pair(stands.x, stands.y));
    EXPECT_NEAR(bathes.height, 0.65 * stands.height, 2) << "one looks down a little on the half that is left";
    // The last visible row, in the middle column: a dark outline there would have little red.
    const auto lowest = balls.at(0).image.At(bathes.x + bathes.width / 2, bathes.y + bathes.height - 1);
    EXPECT_GT(lowest.r, 150) << "no line where it goes on below the water";
}

// Under its clothes the body has a shirt and shorts of its own, dyed as the player likes.
TEST(ClothesTest, CoverWhatTheBodyWearsUnderThem) {
    const Pictures drawings(ProjectPath("sample/content/pictures"));
    const Figures figures(ProjectPath("sample/content/figures"), drawings);
    const auto draw = [&](const std::string& name) {
        // A task may stand for several names, and its names may go on after the part given here,
        // so the beginning of the last one is compared.
        const auto task = std::ranges::find_if(
            figures.Tasks(), [&](const Figures::Task& each) { return each.names.back().starts_with(name); });
        return task == figures.Tasks().end() ? std::vector<Picture>() : figures.Draw(*task, 1);
    };
    const auto body = draw("Atlas/Role/Atlas_Role_5000");
    for (const int clothes : {201, 202, 203, 204, 205, 206, 207, 208, 209, 210, 213, 214, 404, 405, 414}) {
        // The underscore ends the number, so that 5201 cannot be taken for the beginning of a
        // longer one.
        const auto worn = draw(fmt::format("Android/Role/Atlas_Role_5{}_", clothes));
        ASSERT_EQ(worn.size(), body.size()) << clothes;
        for (size_t i = 0; i < body.size(); ++i) {
            int bare = 0;
            for (size_t at = 0; at < body[i].regions.pixels.size(); ++at) {
                const auto region = body[i].regions.pixels[at];
                // Blue without red marks the body's own shirt and shorts. A pixel counts as bare
                // when the clothes' picture is less than half opaque at the same index, which
                // needs both pictures to have the same size.
                bare += region.b > 128 && region.r < 128 && worn[i].image.pixels[at].a < 128;
            }
            EXPECT_LE(bare, 4) << clothes << " in picture " << body[i].name;
        }
    }
}
