/*
 * Turns small SVG maps into the bytes of map data and into ground pictures, and checks both. The
 * fixture writes a tree, its number and a map; a test may overwrite these files before it reads
 * them. Pictures come first, then ReadMapThings joins them with the table, and MakeMapData uses
 * both for the map. The expected bytes hold numbers with the low byte first, and the cells follow
 * a header of 19 bytes.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/resource/Files.h"
#include "sample/pack/Maps.h"

namespace fs = std::filesystem;

namespace {

// 60 by 40 units: three columns and two rows of cells.
constexpr const char* kMap = R"(
<svg xmlns='http://www.w3.org/2000/svg' xmlns:xlink='http://www.w3.org/1999/xlink' width='60' height='40'
     data-parts='elements/Trees'>
  <g id='ground'><rect width='60' height='40'/></g>
  <g id='things'><use xlink:href='#tree' x='20' y='0'/></g>
  <g id='ways'><rect width='60' height='40' class='land'/><rect x='40' width='20' height='20' class='water'/></g>
</svg>)";

// The tree is 20 by 40 with a foot of 20 by 20, so on the map its lower half blocks a cell while
// its top does not.
class MapsTest : public testing::Test {
protected:
    MapsTest() {
        Write("pictures/Common.svg", "<svg/>");
        Write("pictures/Style.css", "");
        Write("pictures/elements/Trees.svg",
              "<svg><svg id='tree' width='20' height='40' data-foot='20,20'/></svg>");
        // The name in this table has to match the id in Trees.svg; it gives the tree the number
        // 20001 that the map data carries.
        Write("tables/elements.txt", "// trees\n20001 tree\n    Size 20 40\n");
        Write("7.svg", kMap);
    }
    ~MapsTest() override { fs::remove_all(m_root); }
    void Write(const char* file, std::string_view text) { Files::Write((m_root / file).string(), text); }

    fs::path m_root = fs::temp_directory_path() / ("maps-test-" + std::to_string(getpid()));
};

}  // namespace

TEST_F(MapsTest, OneWalksAroundThingsAndNotThroughWater) {
    const Pictures pictures(m_root / "pictures");
    const auto map = MakeMapData(pictures, m_root / "7.svg", ReadMapThings(m_root, pictures));
    // 19 bytes of header and 3 * 2 cells make 25. The columns read 0 0, 0 1 and 2 0: the tree at x
    // 20 blocks the lower cell of the second, and the water from x 40 fills the upper cell of the
    // third.
    const std::vector<uint8_t> start(map.begin(), map.begin() + 25);
    EXPECT_THAT(start, testing::ElementsAre(60, 0, 0, 0, 40, 0, 0, 0, 1, 7, 0, 0, 0, 0, 0,  // size, ground
                                            3, 0, 2, 0, 0, 0, 0, 1, 2, 0));  // column by column
    const std::vector<uint8_t> things(map.begin() + 27, map.begin() + 37);
    // 0x21, 0x4e is 20001 with the low byte first, and the 20 is the x of the tree.
    EXPECT_THAT(things, testing::ElementsAre(1, 0, 0x21, 0x4e, 0, 0, 20, 0, 0, 0));
}

// The tree covers y 40 to 180 and its foot the middle cell from 160 to 180. Rows 5 to 7 are
// blocked though no foot is there, because the tree would hide a person; further up he looks out
// over it, and row 9 is in front.
TEST_F(MapsTest, NobodyStandsWhereAThingHidesHim) {
    Write("pictures/elements/Trees.svg",
          "<svg><svg id='tree' width='60' height='140' data-foot='20,20'><rect width='60' "
          "height='140'/></svg></svg>");
    Write(
        "7.svg",
        "<svg xmlns:xlink='http://www.w3.org/1999/xlink' width='60' height='200' data-parts='elements/Trees'>"
        "<g id='things'><use xlink:href='#tree' x='0' y='40'/></g>"
        "<g id='ways'><rect width='60' height='200' class='land'/></g></svg>");
    const Pictures pictures(m_root / "pictures");
    const auto map = MakeMapData(pictures, m_root / "7.svg", ReadMapThings(m_root, pictures));
    // 200 units make 10 cells to a column, so the second column begins 10 bytes after the header.
    const std::vector<uint8_t> middle(map.begin() + 19 + 10, map.begin() + 19 + 20);  // the second column
    EXPECT_THAT(middle, testing::ElementsAre(0, 0, 0, 0, 0, 1, 1, 1, 1, 0));
}

TEST_F(MapsTest, NoHedgeGrowsWhereAThingStandsOnThePath) {
    // The tree's foot covers x 175 to 195 and y 85 to 105, in the way of the maze's path.
    Write("7.svg",
          "<svg xmlns:xlink='http://www.w3.org/1999/xlink' width='400' height='200' data-tiles='maze 1 1' "
          "data-parts='elements/Trees'>"
          "<g id='things'><use xlink:href='#tree' x='175' y='65'/></g>"
          "<g id='ways'><rect width='400' height='200' class='land'/></g></svg>");
    const Pictures pictures(m_root / "pictures");
    const auto map = MakeMapData(pictures, m_root / "7.svg", ReadMapThings(m_root, pictures));
    const std::vector<uint8_t> cell(map.end() - 11, map.end() - 7);
    EXPECT_THAT(cell, testing::ElementsAre(100, 0, 0, 0));  // its floor, and no block
}

TEST_F(MapsTest, TheGroundIsCutIntoSquares) {
    // The ground is cut at 1024, so a width of 1030 leaves 6 units for a second piece, and the one
    // black rect lies wholly in it.
    Write("8.svg",
          "<svg xmlns='http://www.w3.org/2000/svg' width='1030' height='20'><rect x='1024' width='6' "
          "height='20'/></svg>");
    const auto pieces = DrawGround(Pictures(m_root / "pictures"), m_root / "8.svg", 1);
    ASSERT_EQ(pieces.size(), 2u);
    // An empty square is still returned, so the index of a piece does not depend on what is drawn.
    EXPECT_EQ(pieces[0].image.Content().width, 0);
    // The column comes first in the name: second column, first row.
    EXPECT_EQ(pieces[1].name, "0201");
    EXPECT_EQ(pieces[1].image.Content().width, 6);
}

TEST_F(MapsTest, AnUnknownThingIsNamedWithItsLine) {
    Write("7.svg", "<svg width='60' height='40'>\n<g id='things'>\n<use xlink:href='#cow'/></g></svg>");
    const Pictures pictures(m_root / "pictures");
    try {
        MakeMapData(pictures, m_root / "7.svg", ReadMapThings(m_root, pictures));
        FAIL();
    } catch (const Mistake& mistake) {
        EXPECT_THAT(mistake.what(), testing::HasSubstr("7.svg:3: there is no cow"));
    }
}
