/*
 * Packs small contents into an out folder and checks which files are made, kept, removed or
 * refused. The fixture writes two atlases; a test adds or changes files, calls Pack and looks at
 * what lies under shipped and served. Pack makes a new Packer for each run, so whatever a later
 * run knows of an earlier one must come from the disk. ListBundles works on the packed folder and
 * therefore needs Pack first, while CheckForms reads the content alone. The last test calls
 * MakeAtlas directly.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>
#include <zip.h>

#include <filesystem>
#include <pugixml.hpp>

#include "engine/draw/Texture.h"
#include "engine/resource/Files.h"
#include "sample/pack/Atlases.h"
#include "sample/pack/Content.h"
#include "sample/pack/ControlFiles.h"
#include "sample/pack/Packer.h"
#include "tests/Folders.h"

namespace fs = std::filesystem;
using testing::HasSubstr;

namespace {

// Atlas_A ends up in shipped, while the name that begins with Android/ is served as a bundle; its
// {picture} becomes 7, from 7.svg.
class PackTest : public testing::Test {
protected:
    PackTest() {
        Write("pictures/Common.svg",
              "<svg xmlns='http://www.w3.org/2000/svg'><defs><rect id='dot' width='4' "
              "height='4'/></defs></svg>");
        Write("pictures/Style.css", ".leaf { fill: #00ff00 }");
        Write("pictures/Atlases.xml",
              "<atlases><atlas name='Atlas_A' from='a'/><atlas name='Android/Item/Atlas_{picture}' "
              "from='b'/></atlases>");
        Write(
            "pictures/a/Two.svg",
            "<svg xmlns='http://www.w3.org/2000/svg' xmlns:xlink='http://www.w3.org/1999/xlink'>\n"
            "<svg id='Far' width='20' height='10'><use xlink:href='#dot' x='10' y='5' class='leaf'/></svg>\n"
            "<svg id='Near' width='20' height='10'><use xlink:href='#dot' x='1' y='2' class='leaf'/></svg>\n"
            "<svg id='Frame' width='9' height='9' data-borders='3,3,3,3'><use xlink:href='#dot' x='2' "
            "y='2'/></svg>\n"
            "</svg>");
        Write("pictures/b/7.svg",
              "<svg xmlns='http://www.w3.org/2000/svg' width='4' height='4'><rect width='4' "
              "height='4'/></svg>");
    }
    ~PackTest() override { fs::remove_all(m_root); }

    // Paths start at the content folder, so a test reaches the packed files with "../out/".
    void Write(const std::string& file, const std::string& text) {
        Files::Write((m_root / "content" / file).string(), text);
    }
    // The three calls hand their work to the packer and Run carries it out. Returns the number of
    // failures; how many files were made is left in m_made, which the next call overwrites.
    int Pack() {
        Packer packer(m_root / "out");
        PackPictures(packer, m_root / "content");
        PackForms(packer, m_root / "content");
        PackTexts(packer, m_root / "content");
        const int failed = packer.Run();
        m_made = packer.Made();
        return failed;
    }
    bool Has(const std::string& file) const { return fs::exists(m_root / "out" / file); }

    // Content and out lie side by side below this folder, and out survives from one Pack to the
    // next within a test, which the tests of repeated packing rely on.
    fs::path m_root = fs::temp_directory_path() / ("pack-test-" + std::to_string(getpid()));
    int m_made = 0;
};

}  // namespace

TEST_F(PackTest, DrawsTheSameShapeOnceAndRemembersWhatItCutOff) {
    ASSERT_EQ(Pack(), 0);
    pugi::xml_document atlas;
    ASSERT_TRUE(atlas.load_file((m_root / "out/shipped/Atlas_A.xml").c_str()));
    // pugixml answers a missing picture or attribute with an empty text, so a gap shows up as a
    // wrong value and not as a null pointer.
    const auto value = [&](const char* name, const char* attribute) {
        return atlas.child("atlas").find_child_by_attribute("name", name).attribute(attribute).value();
    };
    EXPECT_STREQ(value("Far", "size"), "4,4");
    // Left, top, right, bottom: the dot of 4 by 4 stands at 10,5 in 20 by 10, which leaves 20 - 10
    // - 4 = 6 on the right and 10 - 5 - 4 = 1 below.
    EXPECT_STREQ(value("Far", "margins"), "10,5,6,1");
    EXPECT_STREQ(value("Near", "margins"), "1,2,15,4");
    // Once trimmed, both are the same green dot, so they share one place in the sheet and differ
    // in their margins.
    EXPECT_STREQ(value("Near", "at"), value("Far", "at"));
    // What gets stretched keeps its size.
    EXPECT_STREQ(value("Frame", "size"), "9,9");
    // Its dot would trim to 4 by 4 as well, but the borders are measured from the edges of the
    // full 9 by 9.
    EXPECT_STREQ(value("Frame", "borders"), "3,3,3,3");
}

TEST_F(PackTest, ServesBundles) {
    ASSERT_EQ(Pack(), 0);
    zip_t* zip = zip_open((m_root / "out/served/Android/Item/Atlas_7.bundle").c_str(), ZIP_RDONLY, nullptr);
    ASSERT_NE(zip, nullptr);
    // A bundle is a zip archive. zip_name_locate gives the index of an entry, or -1 when there is
    // none.
    EXPECT_GE(zip_name_locate(zip, "Atlas_7.xml", 0), 0);
    EXPECT_GE(zip_name_locate(zip, "Atlas_7.png", 0), 0);
    // Closes the archive without writing anything back.
    zip_discard(zip);
}

TEST_F(PackTest, ListsWhatIsServedByNameAndContent) {
    // Reads the file anew at each call. A missing list becomes an empty text, which the check of
    // its beginning then refuses.
    const auto list = [&] {
        return Files::ReadText((m_root / "out/served/Android/Data/PackagesVersion.txt").string())
            .value_or("");
    };
    ASSERT_EQ(Pack(), 0);
    EXPECT_EQ(ListBundles(m_root / "out"), 0);
    const std::string before = list();
    EXPECT_THAT(before, testing::StartsWith("Atlas_7;"));
    EXPECT_EQ(ListBundles(m_root / "out"), 0);
    // Listing again without a change must give the same text.
    EXPECT_EQ(list(), before);
    // The second argument alone changes the list, though the bundles have stayed the same.
    EXPECT_EQ(ListBundles(m_root / "out", "after a break-in"), 0);
    EXPECT_NE(list(), before);
    EXPECT_EQ(ListBundles(m_root / "out"), 0);

    // Writes past the packer into its output, so the difference must come from the content of the
    // bundle itself.
    Write("../out/served/Android/Item/Atlas_7.bundle", "changed");
    EXPECT_EQ(ListBundles(m_root / "out"), 0);
    EXPECT_NE(list(), before);
    // The list names a bundle without its folder, so Atlas_7 in Role clashes with the one in Item
    // and counts as a mistake.
    Write("../out/served/Android/Role/Atlas_7.bundle", "another");
    EXPECT_EQ(ListBundles(m_root / "out"), 1);
}

TEST_F(PackTest, TakesTheFormsOfFeaturesButNoneTwice) {
    Write("forms/items/Form_Bag.xml", "<panel/>");
    Write("forms/items/Prefabs/Cell.xml", "<panel/>");
    ASSERT_EQ(Pack(), 0);
    // The folder of the feature, items, does not appear in the packed path. A form becomes a
    // served bundle, but what lies in Prefabs is shipped as plain XML.
    EXPECT_TRUE(Has("served/Android/Form/Form_Bag.bundle"));
    EXPECT_TRUE(Has("shipped/Prefabs/Cell.xml"));
    // Another feature, but the same packed path as the form in items, so one of the two has to be
    // refused.
    Write("forms/shop/Form_Bag.xml", "<panel/>");
    EXPECT_EQ(Pack(), 1);
}

TEST_F(PackTest, DoesOnlyWhatChanged) {
    Write("forms/Form/Form_Bag.xml", "<panel/>");
    Write("forms/Prefabs/Role.xml", "<panel/>");
    ASSERT_EQ(Pack(), 0);
    // Two atlases, one form and one prefab.
    EXPECT_EQ(m_made, 4);
    ASSERT_EQ(Pack(), 0);
    EXPECT_EQ(m_made, 0);

    // Role.xml is the one file to make again. The form that loses its source is removed from the
    // output, and a removal does not count as made.
    Write("forms/Prefabs/Role.xml", "<panel depth='2'/>");
    fs::remove(m_root / "content/forms/Form/Form_Bag.xml");
    ASSERT_EQ(Pack(), 0);
    EXPECT_EQ(m_made, 1);
    EXPECT_TRUE(Has("shipped/Prefabs/Role.xml"));
    EXPECT_FALSE(Has("served/Android/Form/Form_Bag.bundle"));

    // The sources are unchanged here; a missing output alone is reason enough to make the atlas
    // again.
    fs::remove(m_root / "out/shipped/Atlas_A.png");
    ASSERT_EQ(Pack(), 0);
    EXPECT_EQ(m_made, 1);
    EXPECT_TRUE(Has("shipped/Atlas_A.png"));
}

TEST_F(PackTest, ServesMessagesThatTheClientCanRead) {
    Write("texts/Messages.txt", "// At first\n1=Hello\n");
    // Three mistakes: number 1 is already used in Messages.txt, a line has no number, and a text
    // holds a second equals sign.
    for (const char* wrong : {"2=Bye\n1=Hello again\n", "2=Bye\nHello\n", "2=Bye\n3=1+1=2\n"}) {
        Write("texts/messages/bag.txt", wrong);
        EXPECT_EQ(Pack(), 1) << wrong;
    }
    Write("texts/messages/bag.txt", "2=Bye;a remark\n");
    ASSERT_EQ(Pack(), 0);
    EXPECT_TRUE(Has("shipped/Data/Messages.txt"));
    // The semicolon and the remark after it are served as they stand.
    EXPECT_EQ(Files::ReadText((m_root / "out/served/Android/Data/ExtraString.txt").string()),
              "2=Bye;a remark\n");
}

TEST_F(PackTest, GivesPicturesTheNumbersOfTables) {
    // Replaces the fixture's atlases. {number} comes from the table, and the grey copy gets a name
    // of its own.
    Write("pictures/Atlases.xml",
          "<atlases><atlas name='Atlas_{number}' from='a' as='{number}{frame}' "
          "grey='{number}{frame}_off'/></atlases>");
    // data-each makes two drawings from one, with {each} as 2 and then 5; {n} counts them.
    Write("pictures/a/Two.svg",
          "<svg xmlns='http://www.w3.org/2000/svg'><svg id='fire' width='9' height='9'/>"
          "<svg id='fire-{n}' data-each='2 5' width='9' height='9'><rect width='{each}' "
          "height='2'/></svg></svg>");
    Write("tables/pictures.txt", "// what burns\n31 fire   a fire\n");
    ASSERT_EQ(Pack(), 0);
    pugi::xml_document atlas;
    ASSERT_TRUE(atlas.load_file((m_root / "out/shipped/Atlas_31.xml").c_str()));
    std::vector<std::string> names;
    for (const auto& picture : atlas.child("atlas")) names.push_back(picture.attribute("name").value());
    // The table turns fire into 31. The drawing without a frame stays "31", the two others become
    // "31-01" and "31-02", and each is followed by its grey copy.
    EXPECT_THAT(names, testing::ElementsAre("31", "31_off", "31-01", "31-01_off", "31-02", "31-02_off"));
}

TEST_F(PackTest, NamesMistakesAndKeepsFormerFiles) {
    // A first run without mistakes leaves the atlas that the failed runs below must not take away.
    ASSERT_EQ(Pack(), 0);
    Write("pictures/a/Two.svg",
          "<svg xmlns='http://www.w3.org/2000/svg'>\n\n<svg id='Far' height='10'/></svg>");
    // GoogleTest allows one capture of stderr at a time, so each one is fetched before the next
    // begins.
    testing::internal::CaptureStderr();
    EXPECT_EQ(Pack(), 1);
    EXPECT_THAT(testing::internal::GetCapturedStderr(), HasSubstr("Two.svg:3: Far needs a width"));
    EXPECT_TRUE(Has("shipped/Atlas_A.png"));
    // Nothing has changed since the last run, yet a failure is not remembered as work done.
    EXPECT_EQ(Pack(), 1) << "a mistake stays one until it is mended";

    Write("pictures/a/Two.svg",
          "<svg xmlns='http://www.w3.org/2000/svg' xmlns:xlink='http://www.w3.org/1999/xlink' width='4'\n"
          "height='4'><use xlink:href='#dto'/></svg>");
    testing::internal::CaptureStderr();
    EXPECT_EQ(Pack(), 1);
    EXPECT_THAT(testing::internal::GetCapturedStderr(), HasSubstr("Two.svg:2: there is no dto"));

    Write("pictures/a/Two.svg",
          "<svg xmlns='http://www.w3.org/2000/svg' width='4' height='4'>\n<rect class='laef'/></svg>");
    testing::internal::CaptureStderr();
    EXPECT_EQ(Pack(), 1);
    EXPECT_THAT(testing::internal::GetCapturedStderr(), HasSubstr("Two.svg:1: there is no class laef"));
}

TEST_F(PackTest, NamesWhatTheClientWouldNotUnderstandInAForm) {
    // The sample's own forms have to pass the same check.
    EXPECT_EQ(CheckForms(ProjectPath("sample/content")), 0);
    Write("forms/Form/Form_Bag.xml", "<panel>\n  <lable/>\n  <label name='Title' txet='Bag'/>\n</panel>");
    testing::internal::CaptureStderr();
    EXPECT_EQ(CheckForms(m_root / "content"), 2);
    EXPECT_THAT(testing::internal::GetCapturedStderr(),
                AllOf(HasSubstr("Form_Bag.xml:2:"), HasSubstr("Form_Bag.xml:3:")));
}

TEST(AtlasTest, RepeatsEdgesAroundPicturesThatTouchThem) {
    constexpr Image::Pixel kGreen{10, 200, 30, 255};
    Image full(4, 4);
    std::ranges::fill(full.pixels, kGreen);
    // The pictures are filled to their edges, so nothing can be trimmed and their colour would
    // meet whatever lies beside them.
    const auto files = MakeAtlas("A", {{"Ground", full, {}, {}}, {"Again", full, {}, {}}}, 1);
    const auto sheet = Texture::Decode(files.at("A.png"), "A.png");
    // 4 rows of picture and a repeated one on either side make 6.
    ASSERT_GE(sheet->Height(), 6);
    EXPECT_EQ(sheet->Pixels()[0], (Texture::Pixel{10, 200, 30, 255}));
    // With the picture at 1 to 4, the pixel at 5,5 is the repeated corner opposite to the one at
    // 0,0.
    EXPECT_EQ(sheet->Pixels()[5 * sheet->Width() + 5], (Texture::Pixel{10, 200, 30, 255}));

    const auto alone = MakeAtlas("A", {{"Ground", full, {}, {}}}, 1);  // has no neighbour
    // A picture alone in its sheet gets no repeated edge, so the width stays 4 and not 6.
    EXPECT_EQ(Texture::Decode(alone.at("A.png"), "A.png")->Width(), 4);
}
