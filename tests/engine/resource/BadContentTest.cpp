/*
 * Feeds broken, oversized and misleading content to bundles, resource folders and the font loader,
 * and checks that it is refused with a short log instead of a crash or endless work. Most tests
 * build an archive in memory, open it as a bundle and then ask for its content or whether it is
 * whole. The fixture gathers the log as "place: text" lines, and most checks compare the whole of
 * it, so a test with several steps has to clear it in between.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <random>

#include "engine/core/World.h"
#include "engine/resource/Resources.h"
#include "engine/sound/Sound.h"
#include "engine/text/Font.h"
#include "tests/engine/PngFile.h"
#include "tests/engine/ZipFile.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// A PNG whose head says that it is so large.
std::string PngOfSize(const std::string& width, const std::string& height) {
    // The signature takes 8 bytes, the first chunk's length and type 4 each, so the width lies at
    // 16 to 19 and the height at 20 to 23, high byte first. Both texts must be 4 bytes long, or
    // the rest of the file moves. The chunk's checksum stays that of 4 by 4.
    std::string png = MakePng(4, 4);
    return png.replace(16, 4, width).replace(20, 4, height);
}

struct Case {
    std::string file, content;
    std::string line;  // what the log says of it, after the file's name
    bool (*find)(Bundle& bundle, std::string_view name);
};

bool FindTemplate(Bundle& bundle, std::string_view name) { return bool(bundle.Template(name)); }
bool FindAtlas(Bundle& bundle, std::string_view name) { return bool(bundle.GetAtlas(name)); }
bool FindPicture(Bundle& bundle, std::string_view name) { return bool(bundle.Picture(name)); }
bool FindSound(Bundle& bundle, std::string_view name) { return bool(bundle.Sound(name)); }

class BadContent : public testing::Test {
protected:
    // The listener holds this fixture and writes into its log, so TearDown has to replace it
    // before the fixture is gone.
    void SetUp() override {
        Log::Listen([this](Log::Level, std::string_view where, std::string_view text) {
            log.push_back(fmt::format("{}: {}", where, text));
        });
    }
    void TearDown() override { Log::Listen({}); }
    std::vector<std::string> log;
    World world;
};

TEST_F(BadContent, IsLoggedOnceWithItsPlaceAndGivesNothing) {
    const std::string png = MakePng(4, 4);
    // Texts with zero bytes need their length, since a plain literal would end at the first zero.
    // The cut PNG keeps 40 bytes: 8 of signature, 25 of the chunk with the size, and 7 of the
    // next, so its size can be read but not its pixels. The JPEG heads claim 8 by 8; in late.jpg
    // one more 0xFF stands before the marker of the size, and in late.png a chunk of 21 bytes
    // stands before the one with the size.
    const std::vector<Case> cases = {
        {"cut.xml", "<panel>\n<sprite", ":2: ", FindTemplate},
        {"none.xml", "", ":1: ", FindTemplate},
        {"endless.xml", R"(<object><use template="endless"/></object>)", ":1: the template has no end",
         FindTemplate},
        {"lonely.xml", "<atlas\npicture='gone.png'/>", ":1: the atlas has no picture", FindAtlas},
        {"cut.png", png.substr(0, 40), ": the picture can't be read", FindPicture},
        {"text.png", "no picture", ": this is no PNG or JPEG picture", FindPicture},
        {"huge.png", PngOfSize("\x7F\xFF\xFF\xFF", "\x7F\xFF\xFF\xFF"), " is too large", FindPicture},
        {"empty.png", PngOfSize(std::string(4, '\0'), "\1\1\1\1"), ": this is no PNG", FindPicture},
        {"drawing.jpg",
         std::string("\xFF\xD8\xFF\xC0\0\x11\x08\0\x08\0\x08", 11) + "<svg width='16000' height='16000'/>",
         ": the picture can't be read", FindPicture},
        // What other readers take for the size stands further on.
        {"late.png",
         png.substr(0, 8) + std::string("\0\0\0\x09vpAg\0\0\0\x08\0\0\0\x08\0....", 21) + png.substr(8),
         ": this is no PNG", FindPicture},
        {"late.jpg", std::string("\xFF\xD8\xFF\xFF\xC0\0\x11\x08\0\x08\0\x08", 12) + std::string(40, '\0'),
         ": this is no PNG", FindPicture},
        {"noise.wav", "RIFF....WAVE", ": is no sound", FindSound},
        {"noise.ogg", std::string(5000, 'O'), ": is no sound", FindSound},
    };
    // The torn atlas is sound in itself and fails only through its picture.
    std::vector<std::pair<std::string, std::string>> files = {{"good.xml", "<object/>"},
                                                              {"good.png", png},
                                                              {"torn.png", png.substr(0, 40)},
                                                              {"torn.xml", "<atlas picture='torn.png'/>"}};
    for (const Case& bad : cases) files.emplace_back("in/" + bad.file, bad.content);
    const std::string zip = MakeZip(files);
    const auto bundle = Bundle::Open(Bytes(zip.begin(), zip.end()), "x.bundle");
    ASSERT_TRUE(bundle);
    for (const Case& bad : cases) {
        SCOPED_TRACE(bad.file);
        log.clear();
        // The second request must fail like the first, but add no line: the check below wants
        // exactly one.
        for (int i = 0; i < 2; ++i) EXPECT_FALSE(bad.find(*bundle, "in/" + bad.file));
        EXPECT_THAT(log,
                    ElementsAre(testing::AllOf(HasSubstr("x.bundle/in/" + bad.file), HasSubstr(bad.line))));
    }
    log.clear();
    // The failure of the picture isn't told again for the atlas that needs it.
    EXPECT_FALSE(bundle->GetAtlas("torn"));
    EXPECT_THAT(log, ElementsAre(HasSubstr("torn.png")));
    log.clear();
    EXPECT_TRUE(bundle->Template("good"));
    EXPECT_TRUE(bundle->Picture("good"));
    EXPECT_THAT(log, IsEmpty());
}

// Little to fetch, and gigabytes or hours to open.
TEST_F(BadContent, WhatAsksForTooMuchIsRefusedAtOnce) {
    // 0x1000 is 4096, so each picture claims 4096 by 4096, about 16.8 million pixels. The expected
    // line names d.png: three of them still fit, the fourth goes over the sum.
    const std::string large(100000, 'x'),
        picture = PngOfSize(std::string("\0\0\x10\0", 4), std::string("\0\0\x10\0", 4));
    const std::string atlas = "<atlas>" + std::string(3000000, '\n') + "</atlas>";
    // Small texts that multiply: 5000 elements with a style that holds 100000 letters ask for 500
    // million, and with a style that holds 5000 uses for 25 million uses. The attributes are
    // numbered so that no two share a name.
    std::string styled = "<object>", uses, many = "<object ";
    for (int i = 0; i < 5000; ++i) {
        styled += "<object style='s'/>";
        uses += "<use template='gone'/>";
        many += fmt::format("a{}='' ", i);
    }
    std::vector<std::pair<std::string, std::string>> forms, namesakes;
    // 15000 files share the last part of their name with the template that is asked for, but are
    // texts. The repeat asks for it 25000 times 5000, that is 125 million times.
    for (int i = 0; i < 15000; ++i) namesakes.emplace_back(fmt::format("{}/gone.txt", i), "");
    namesakes.emplace_back("a.xml", "<object><repeat count='25000'>" + uses + "</repeat></object>");
    // Each template makes 12000 objects, the hundred together 1.2 million. The expected line
    // leaves the file's number open, as it only matters that their sum is refused.
    for (int i = 0; i < 100; ++i)
        forms.emplace_back(fmt::format("{}.xml", i),
                           "<object><repeat count='12000'><object/></repeat></object>");
    const struct {
        std::vector<std::pair<std::string, std::string>> files;
        const char* line;
    } cases[] = {
        {forms, ".xml: asks for too much"},
        {{{"a.xml",
           "<object><repeat count='50000'><repeat count='50000'><repeat "
           "count='50000'/></repeat></repeat></object>"}},
         "a.xml: the template has no end"},
        {{{"a.xml", styled + "</object>"},
          {"Styles.xml", "<styles><style name='s'><object name='" + large + "'/></style></styles>"}},
         "a.xml: the texts of the template have no end"},
        {{{"a.xml", styled + "</object>"},
          {"Styles.xml", "<styles><style name='s'>" + uses + "</style></styles>"}},
         "a.xml: asks for too much"},
        {{{"a.xml", many + "/>"}}, "a.xml: an element has too many attributes"},
        {{{"a.xml", atlas}, {"b.xml", atlas}}, "b.xml: the templates and atlases are too large"},
        {namesakes, "a.xml: the template has no end"},
        {{{"a.xml", "<panel><repeat count='300'><label text='" + large + "'/></repeat></panel>"}},
         "a.xml: the texts of the template have no end"},
        {{{"a.png", picture}, {"b.png", picture}, {"c.png", picture}, {"d.png", picture}},
         "d.png: the pictures are too large"},
    };
    for (const auto& [files, line] : cases) {
        log.clear();
        const std::string zip = MakeZip(files);
        const auto bundle = Bundle::Open(Bytes(zip.begin(), zip.end()), "x.bundle");
        ASSERT_TRUE(bundle);
        // Such a bundle still opens; it is IsWhole that tells of the refusal. Exactly one line is
        // allowed, also where many elements or files are to blame.
        EXPECT_FALSE(bundle->IsWhole());
        EXPECT_THAT(log, ElementsAre(HasSubstr(line)));
    }
}

// What takes long without taking memory.
TEST_F(BadContent, SearchesEnd) {
    // The 10000 inputs name a label that stands behind 9000 objects, so a walk past these for each
    // input takes 90 million steps. The other template names 1000 different fonts.
    std::string fonts = "<panel>", names = "<panel><repeat count='9000'><object/></repeat><object>";
    for (int i = 0; i < 1000; ++i) fonts += fmt::format("<label font='{}'/>", i);
    for (int i = 0; i < 10000; ++i) names += "<TextInput label='/Last'/>";
    const std::string zip = MakeZip(
        {{"fonts.xml", fonts + "</panel>"}, {"names.xml", names + "</object><label name='Last'/></panel>"}});
    const auto bundle = Bundle::Open(Bytes(zip.begin(), zip.end()), "x.bundle");
    for (const char* name : {"fonts", "names"}) {
        log.clear();
        EXPECT_FALSE(bundle->Template(name));
        EXPECT_THAT(log, ElementsAre(HasSubstr("asks for too much")));
    }
}

// Lists copy what a template has for a row.
TEST_F(BadContent, CopiesOfALargeTemplateLeaveRoomForSmallOnes) {
    const TestFolder folder;
    // One copy brings 5000 objects with an input each, so the 300 copies below ask for 1.5
    // million.
    folder.Write("row.xml", "<object><repeat count='5000'><object><TextInput/></object></repeat></object>");
    Resources::SetFolders({folder.Path()});
    const auto row = Resources::Template("row");
    const auto list = SceneObject::Create("List"), small = SceneObject::Create("Small");
    const auto fill = [&] {
        for (int i = 0; i < 300; ++i) row->Copy(list);
    };
    // Copy throws when there is no room left, and what was copied before stays in the list. More
    // than five copies must have fitted, so the limit doesn't hinder lists of a usual length.
    EXPECT_THROW(fill(), std::length_error);
    const int made = list->ChildCount();
    EXPECT_GT(made, 5);
    EXPECT_FALSE(Resources::Make("row", nullptr));  // as if there were none
    // Small copies still succeed while the large template is refused; a throw here would fail the
    // test.
    for (int i = 0; i < 10000; ++i) small->Copy(list);
    // Destroying the list gives its room back at once, without a step of the world.
    Destroy(list);
    EXPECT_TRUE(Resources::Make("row", nullptr));
    // The folders outlast the test unless they are reset, and this fixture's TearDown doesn't do
    // it.
    Resources::SetFolders({});
}

// Little to fetch, and hours to unpack.
TEST_F(BadContent, FilesMayNotShareTheirPackedBytes) {
    std::mt19937 random(1);
    std::string noise(1000, ' ');  // which can't be packed
    for (char& one : noise) one = static_cast<char>(random());
    std::string zip = MakeZip({{"a.txt", noise}});
    // Without a comment the archive's end record takes its last 22 bytes. The directory before it
    // has a single entry, which begins at the last "PK\1\2"; searching from the back keeps clear
    // of the noise.
    const size_t end = zip.size() - 22, start = zip.rfind("PK\1\2");
    // Both counts of entries, at 8 and 10 of the end record, become 2, and the directory's size at
    // 12 is doubled. Only its low byte is written, which is enough below 256: an entry of 46 bytes
    // and a name of 5 make 51, doubled 102. These edits come before the insertion, which moves the
    // end record.
    zip[end + 8] = zip[end + 10] = 2;
    zip[end + 12] = static_cast<char>(2 * (end - start));
    // The copied entry points to the same packed bytes as the first. The directory still begins
    // where it did, so its offset needs no change.
    zip.insert(start, zip.substr(start, end - start));
    EXPECT_FALSE(Bundle::Open(Bytes(zip.begin(), zip.end()), "x.bundle"));
    EXPECT_THAT(log, ElementsAre("x.bundle: is no bundle: its files share their bytes"));
}

TEST_F(BadContent, UnpackingNothingCountsToo) {
    std::string packed;
    // A stored block that is not the last: its length is 0, followed by the complement 0xFFFF.
    // 20000 of them take 100000 bytes and yield nothing.
    for (int i = 0; i < 20000; ++i) packed += {"\0\0\0\xFF\xFF", 5};
    // The last block, with length 9 and its complement 0xFFF6, holds the 9 letters of the element:
    // 5 and 9 make 14.
    packed += {"\1\x9\0\xF6\xFF<object/>", 14};
    const std::string slow = MakeStreamedZip("slow.xml", "<object/>", packed),
                      zip =
                          MakeZip({{"a.xml", "<a><repeat count='5000'><use template='slow'/></repeat></a>"}});
    const auto used = Bundle::Open(Bytes(slow.begin(), slow.end()), "slow.bundle"),
               bundle = Bundle::Open(Bytes(zip.begin(), zip.end()), "x.bundle");
    // Used once, the slow template is no fault. Only the bundle that repeats it 5000 times is
    // refused, and the log names that one alone.
    ASSERT_TRUE(used && used->IsWhole());
    EXPECT_FALSE(bundle->IsWhole());
    EXPECT_THAT(log, ElementsAre("x.bundle/a.xml: asks for too much"));
}

// What a template takes for an atlas may be another template, and so on.
TEST_F(BadContent, TemplatesThatNameOneAnotherAreMadeOneByOne) {
    std::vector<std::pair<std::string, std::string>> files;
    // Each name leads to the next file, down to 9999, which names one that doesn't exist. Were
    // each template made while the one before it is still in the making, the calls would nest
    // 10000 deep.
    for (int i = 0; i < 10000; ++i)
        files.emplace_back(fmt::format("{}.xml", i), fmt::format("<sprite atlas='{}'/>", i + 1));
    const std::string zip = MakeZip(files);
    const auto bundle = Bundle::Open(Bytes(zip.begin(), zip.end()), "x.bundle");
    ASSERT_TRUE(bundle);
    EXPECT_TRUE(bundle->IsWhole());
    EXPECT_TRUE(bundle->Template("0"));
    EXPECT_THAT(log, ElementsAre(HasSubstr("0.xml:1: ")));
}

TEST_F(BadContent, ABundleGivesNoMoreThanItClaims) {
    constexpr size_t kSize = 24;  // in the directory's entry
    const auto claim = [](std::string_view size) {
        std::string zip = MakeZip({{"a.txt", std::string(70000, 'x')}});
        zip.replace(zip.rfind("PK\1\2") + kSize, 4, size);
        return Bundle::Open(Bytes(zip.begin(), zip.end()), "x.bundle");
    };
    // Claims 1 byte for a text of 70000. Whether the bundle is refused on opening or found not to
    // be whole is left open, but it may not pass for whole.
    const auto small = claim({"\1\0\0\0", 4});
    EXPECT_TRUE(!small || !small->IsWhole());
    log.clear();
    // Low byte first this is 0xFFFFFFF0, nearly 4 GiB, and just below 0xFFFFFFFF, which the format
    // keeps as a mark for larger sizes.
    EXPECT_FALSE(claim("\xF0\xFF\xFF\xFF"));
    EXPECT_THAT(log, ElementsAre("x.bundle: is no bundle: too large"));
}

// Any damage may cost the content, and never the program.
TEST_F(BadContent, DamagedBundlesDoNoHarm) {
    const std::string zip = MakeZip(
        {{"Atlas.xml", R"(<atlas picture="Atlas.png"><picture name="A" at="0,0" size="4,4"/></atlas>)"},
         {"Atlas.png", MakePng(4, 4)},
         {"Form.xml", R"(<panel><sprite atlas="Atlas" picture="A"/></panel>)"},
         {"../../escaped.txt", "out"}});
    for (size_t at = 0; at < zip.size(); ++at) {
        std::string damaged = zip;
        // Flipping all eight bits makes sure that the byte differs. There are no expectations in
        // this loop: the test passes if it gets to its end.
        damaged[at] = static_cast<char>(damaged[at] ^ 0xFF);
        const auto bundle = Bundle::Open(Bytes(damaged.begin(), damaged.end()), "x.bundle");
        if (!bundle) continue;
        for (const std::string& name : bundle->Names()) bundle->Data(name);
        // A form that still loads is also copied, so that damage to the atlas or picture it names
        // gets as far as the world's step below.
        if (const auto form = bundle->Template("Form")) form->Copy(nullptr);
    }
    world.Step();
}

TEST_F(BadContent, AFontThatIsNoneIsReplaced) {
    const TestFolder folder;
    const std::string file = folder.Write("font.ttf", "no font");
    EXPECT_FALSE(Font::Load(file));
    // Asking again gives nothing again, but the log keeps its single line.
    EXPECT_FALSE(Font::Load(file));
    EXPECT_THAT(log, ElementsAre(HasSubstr(file)));
    EXPECT_TRUE(Font::Default());
}

}  // namespace
