#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/resource/Files.h"
#include "sample/pack/Figures.h"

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
constexpr const char* kPoses =
    "<figures><poses name='person'><pose number='12 40' yaw='0'><frame/><frame "
    "body='0,180,0'/></pose></poses></figures>";

class FiguresTest : public testing::Test {
protected:
    FiguresTest() {
        Files::Write((m_root / "pictures/Common.svg").string(), std::string_view("<svg/>"));
        Files::Write((m_root / "pictures/Style.css").string(), std::string_view(".white { fill: #ffffff }"));
        Files::Write((m_root / "figures/Poses.xml").string(), std::string_view(kPoses));
        Files::Write((m_root / "figures/People.xml").string(), std::string_view(kFigures));
    }
    ~FiguresTest() override { fs::remove_all(m_root); }
    fs::path m_root = fs::temp_directory_path() / ("figures-test-" + std::to_string(getpid()));
};

}  // namespace

TEST_F(FiguresTest, WhatIsWornIsHiddenByTheBodyThatStaysOutOfThePicture) {
    const Pictures drawings(m_root / "pictures");
    const Figures figures(m_root / "figures", drawings);
    ASSERT_EQ(figures.Tasks().size(), 3u);
    EXPECT_THAT(figures.Tasks()[0].names, testing::ElementsAre("A_21_444444444444444444444444444444444444",
                                                               "A_31_444444444444444444444444444444444444"));
    const auto before = figures.Draw(figures.Tasks()[0], 1), behind = figures.Draw(figures.Tasks()[1], 1);
    ASSERT_EQ(before.size(), 4u);  // two frames for each of two poses
    EXPECT_EQ(before[0].name, "12-1");
    EXPECT_EQ(before[1].name, "40-1");
    const auto seen = before[0].image.Content();
    EXPECT_GE(seen.width, 8) << "a ball, and a line around it";
    EXPECT_LE(seen.width, 12);
    EXPECT_EQ(before[2].image.Content().width, 0) << "the body has turned around";
    EXPECT_EQ(behind[0].image.Content().width, 0);
}

TEST_F(FiguresTest, RegionsTellWhatIsDyed) {
    const Pictures drawings(m_root / "pictures");
    const Figures figures(m_root / "figures", drawings);
    const auto ball = figures.Draw(figures.Tasks()[2], 1).at(0);
    EXPECT_EQ(ball.regions.At(64, 96 - 20), (Image::Pixel{0, 255, 0, 255}));
}
