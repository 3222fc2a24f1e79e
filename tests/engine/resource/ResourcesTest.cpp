/*
 * Tests how shipped content is found and used: by name in folders and bundles, as atlases,
 * templates and styles, and as whole scenes. The fixture collects the log and sets up a world; the
 * tests write files or build archives, hand them to Resources or Bundle, and then look at what
 * comes out. The folders and the log's listener are shared by the program, so they are reset after
 * each test. Bundles count only as long as a test holds them.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/core/World.h"
#include "engine/draw/Sprite.h"
#include "engine/resource/Resources.h"
#include "tests/engine/PngFile.h"
#include "tests/engine/ZipFile.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

constexpr const char* kAtlas = R"(<atlas picture="Atlas_Common.png" scale="2">
    <picture name="Box" at="1,1" size="6,4" margins="1,2,3,4" borders="2,1,2,1"/>
    <picture name="Outside" at="10,0" size="10,4"/>
    <picture name="Nonsense" at="1" size="big"/>
</atlas>)";

class Shipped : public testing::Test {
protected:
    void SetUp() override {
        Log::Listen([this](Log::Level, std::string_view where, std::string_view text) {
            log.push_back(fmt::format("{}: {}", where, text));
        });
    }
    void TearDown() override {
        // Otherwise the next test would search in a folder that belonged to this one.
        Resources::SetFolders({});
        Log::Listen({});
    }
    std::vector<std::string> log;
    TestFolder folder;
    World world;
};

TEST_F(Shipped, ContentIsFoundByNameInTheOrderOfTheFolders) {
    folder.Write("a/Data/Item.Dat", "table");
    folder.Write("a/Data/Text.txt", "near");
    folder.Write("b/Data/Text.txt", "far");
    folder.Write("b/Data/Other.txt", "other");
    Resources::SetFolders({folder.Path("a"), folder.Path("b")});
    EXPECT_EQ(Resources::Text("Data/Item.Dat"), "table");
    // Neither the case nor the missing ending matters, and the first folder wins over the second.
    EXPECT_EQ(Resources::Text("data/TEXT"), "near");
    EXPECT_EQ(Resources::Text("Data/Other"), "other");
    EXPECT_FALSE(Resources::Text("Other"));  // only by the full name
    // There is a file of this name, but of another kind. That counts as nothing found and isn't
    // logged.
    EXPECT_FALSE(Resources::Template("Data/Text"));
    EXPECT_FALSE(Resources::Picture("Data/Text"));
    EXPECT_THAT(log, ElementsAre());
}

TEST_F(Shipped, AtlasesKeepTheirGoodPictures) {
    folder.Write("Atlas/Atlas_Common.xml", kAtlas);
    folder.Write("Atlas/Atlas_Common.png", MakePng(20, 20));
    folder.Write("Atlas/Atlas_Alone.xml", R"(<atlas picture="None.png"/>)");
    folder.Write("Atlas/Atlas_Broken.xml", R"(<atlas picture="Atlas_Broken.png"/>)");
    folder.Write("Atlas/Atlas_Broken.png", "\x89PNG no more");
    Resources::SetFolders({folder.Path()});
    const auto atlas = Resources::GetAtlas("Atlas/Atlas_Common");
    ASSERT_TRUE(atlas);
    EXPECT_EQ(atlas->Name(), "Atlas_Common");
    const auto* box = atlas->Find("Box");
    ASSERT_TRUE(box);
    // The 6 of its size and the margins 1 and 3 at its sides, which are the first and third of the
    // four.
    EXPECT_EQ(box->FullWidth(), 10);
    EXPECT_EQ(box->borderLeft, 2);
    EXPECT_EQ(atlas->Pictures().size(), 1u);
    EXPECT_THAT(log, ElementsAre(HasSubstr("Atlas_Common.xml:3: "), HasSubstr("Atlas_Common.xml:4: ")));
    // An atlas without a usable picture is not given at all. These requests come after the check
    // of the log, since they may add to it.
    EXPECT_FALSE(Resources::GetAtlas("Atlas/Atlas_Alone"));
    EXPECT_FALSE(Resources::GetAtlas("Atlas/Atlas_Broken"));
}

TEST_F(Shipped, AtlasesMayHaveSpareSheets) {
    // Strike reaches to 8, so it fits only if it is measured against its own sheet of 8 by 8 and
    // not against the 4 by 4 of the atlas. The different widths also tell below which texture a
    // picture belongs to.
    folder.Write("A.xml", R"(<atlas picture="A.png"><picture name="Walk" at="0,0" size="4,4"/>
        <spare picture="B.png"><picture name="Strike" at="4,4" size="4,4"/></spare>
        <spare picture="None.png"><picture name="Lost" at="0,0" size="4,4"/></spare></atlas>)");
    folder.Write("A.png", MakePng(4, 4));
    folder.Write("B.png", MakePng(8, 8));
    Resources::SetFolders({folder.Path()});
    const auto& sheet = *Resources::GetAtlas("A")->GetSheet();
    EXPECT_EQ(sheet.TextureOf(*sheet.Find("Walk"))->Width(), 4);
    EXPECT_EQ(sheet.TextureOf(*sheet.Find("Strike"))->Width(), 8);
    for (const char* picture : {"Walk", "Strike"})
        EXPECT_TRUE(sheet.TextureOf(*sheet.Find(picture))->IsOfFigure());
    // A spare sheet that is missing costs its own pictures, but not the atlas.
    EXPECT_FALSE(sheet.Find("Lost"));
    EXPECT_THAT(log, ElementsAre(HasSubstr("None.png")));
}

TEST_F(Shipped, TemplatesFollowTheirAtlases) {
    folder.Write("Prefabs/Role.xml", R"(<sprite atlas="Atlas_Common" picture="Box"/>)");
    Resources::SetFolders({folder.Path()});
    // The atlas doesn't exist yet, and the object is made without it. It takes its name from the
    // file, not from the spelling of the request.
    const auto early = Resources::Make("prefabs/role", nullptr);
    EXPECT_EQ(early->Name(), "Role");
    EXPECT_FALSE(early->Get<Sprite>()->GetAtlas());

    auto bundle = Bundle::Open({}, "none");
    EXPECT_FALSE(bundle);
    const std::string zip =
        MakeZip({{"2000/Atlas_Common.xml", kAtlas}, {"2000/Atlas_Common.png", MakePng(20, 20)}});
    bundle = Bundle::Open(Bytes(zip.begin(), zip.end()), "common.bundle");
    // The same template finds the atlas now, so the earlier failure wasn't kept.
    const auto late = Resources::Make("Prefabs/Role", nullptr);
    EXPECT_EQ(late->Get<Sprite>()->GetAtlas(), bundle->GetAtlas("Atlas_Common"));
    EXPECT_EQ(late->Get<Sprite>()->Width(), 10);
    bundle = nullptr;
    // Letting go of the bundle ends its atlas: the sprite refers to it without keeping it.
    EXPECT_FALSE(late->Get<Sprite>()->GetAtlas());
    EXPECT_FALSE(Resources::Make("Prefabs/Role", nullptr)->Get<Sprite>()->GetAtlas());
}

TEST_F(Shipped, StylesOfABundleHoldForNoOtherTemplates) {
    folder.Write("Styles.xml", "<styles><style name='Box' size='5,5'/></styles>");
    folder.Write("A.xml", "<sprite/>");
    Resources::SetFolders({folder.Path()});
    const auto open = [](std::vector<std::pair<std::string, std::string>> files) {
        const std::string zip = MakeZip(files);
        return Bundle::Open(Bytes(zip.begin(), zip.end()), "x.bundle");
    };
    // A style with the name of an element applies to it unasked, so the plain sprite in B gets the
    // width 7, but only in this bundle.
    const auto styled = open({{"Styles.xml", "<styles><style name='sprite' size='7,7'/></styles>"},
                              {"B.xml", "<sprite/>"}}),
               other = open({{"C.xml", "<sprite/>"}, {"D.xml", "<sprite style='Box'/>"}});
    const auto width = [](const Ref<SceneObject>& made) { return made->Get<Sprite>()->Width(); };
    EXPECT_EQ(width(styled->Template("B")), 7);
    EXPECT_NE(width(other->Template("C")), 7);
    EXPECT_NE(width(Resources::Template("A")), 7);
    // The styles of the folders, however, can be asked for from a bundle.
    EXPECT_EQ(width(other->Template("D")), 5);
}

TEST_F(Shipped, BundlesAreSearchedByFullNameFirst) {
    const std::string zip = MakeZip(
        {{"a/Name.txt", "a"}, {"b/Name.txt", "b"}, {"Form_Bag.xml", "<panel/>"}, {"bad.wav", "RIFF"}});
    const auto bundle = Bundle::Open(Bytes(zip.begin(), zip.end()), "x.bundle");
    ASSERT_TRUE(bundle);
    EXPECT_EQ(bundle->Text("b/name"), "b");
    // Without a folder, the first file with this last name is taken. The same happens below for a
    // folder that isn't in the bundle.
    EXPECT_EQ(bundle->Text("Name"), "a");
    EXPECT_EQ(bundle->Text("c/Name.txt"), "a");
    const auto form = bundle->Template("Form_Bag");
    EXPECT_TRUE(form);
    // Both names lead to the very same template, not to two that are alike.
    EXPECT_EQ(form, bundle->Template("Form/Form_Bag"));
    EXPECT_FALSE(bundle->Template("Name"));
    EXPECT_FALSE(bundle->Sound("bad"));
    EXPECT_FALSE(bundle->Text("Other"));
    // 30 bytes less cut off the whole end record, which has 22, and part of the directory.
    EXPECT_FALSE(Bundle::Open(Bytes(zip.begin(), zip.end() - 30), "cut.bundle"));
    EXPECT_FALSE(Bundle::OpenFile(folder.Path("missing")));
}

TEST_F(Shipped, BundlesMayComeFromAnyProgram) {
    // One last stored block: length 4, its complement 0xFFFB and the 4 letters, 9 bytes together.
    const std::string streamed = MakeStreamedZip("Data/確定.txt", "text", {"\1\4\0\xFB\xFFtext", 9});
    // The two names differ only in case; the first entry must win.
    std::string commented = MakeZip({{"Data/確定.txt", "text"}, {"data/確定.txt", "later"}});
    // Contains the signature of an end record, which a search from the back meets before the real
    // one.
    const std::string comment("PK\5\6 begins the end of an archive");
    // The end record closes with the comment's length in two bytes, low byte first. The comment is
    // short enough for the first of them.
    commented[commented.size() - 2] = static_cast<char>(comment.size());
    commented += comment;
    for (const std::string& zip : {streamed, commented, streamed + std::string(1000, '\0')}) {
        const auto bundle = Bundle::Open(Bytes(zip.begin(), zip.end()), "x.bundle");
        ASSERT_TRUE(bundle);
        EXPECT_TRUE(bundle->IsWhole());
        EXPECT_EQ(bundle->Text("Data/確定"), "text");
    }
}

TEST_F(Shipped, AnOpenBundleNeedsItsFileNoMore) {
    const auto openFiles = [] {
        return std::ranges::distance(std::filesystem::directory_iterator("/proc/self/fd"));
    };
    // The listing holds a descriptor itself, but does so both times, so the counts can be
    // compared.
    const auto before = openFiles();
    const auto bundle = Bundle::OpenFile(folder.Write("x.bundle", MakeZip({{"Text.txt", "text"}})));
    ASSERT_TRUE(bundle);
    EXPECT_EQ(openFiles(), before);
    std::filesystem::remove(folder.Path("x.bundle"));
    EXPECT_TRUE(bundle->IsWhole());
    EXPECT_EQ(bundle->Text("Text"), "text");
}

// Global, because the witnesses are made by a template and can't be handed a place to write to.
std::vector<std::string> g_story;

struct Witness : Component {
    void OnCreate() override { g_story.push_back(Object().Name() + " created"); }
    void OnStart() override { g_story.push_back(Object().Name() + " started"); }
    void OnDestroy() override { g_story.push_back(Object().Name() + " destroyed"); }
};
// Makes the type known by its name, so that the scenes can contain it as an element. Game needs
// none, as it is added from code.
const TypeName<Witness> kWitness;

struct Game : Component {
    void Tell(const std::string& scene) { g_story.push_back(scene + " loaded"); }
};

TEST_F(Shipped, ScenesAreLoadedBetweenFrames) {
    folder.Write(
        "Scenes/Login.xml",
        R"(<scene><object name="UI"><Witness/><object name="Camera"/></object><object name="Map"/></scene>)");
    folder.Write("Scenes/Map.xml", R"(<scene><object name="Map"><Witness/></object></scene>)");
    Resources::SetFolders({folder.Path()});
    const auto game = SceneObject::Create("Game")->Add<Game>();
    // Without this the game would go with the first change of scene, and with it the listener
    // added below.
    game->Object().KeepOnLoad();
    SceneLoader::Loaded().Add(Action<const std::string&>::To(game, &Game::Tell));
    // The order matters: a scene asked for before is made in BeginFrame, and its components start
    // in the step that follows.
    const auto frame = [&] {
        SceneLoader::BeginFrame();
        world.Step();
    };
    const auto first = SceneLoader::Load("Login");
    EXPECT_FALSE(first->done);
    frame();
    EXPECT_TRUE(first->done);
    EXPECT_EQ(SceneLoader::Current(), "Login");
    // Game, UI and Map; the scene element itself makes no object.
    EXPECT_EQ(World::Roots().size(), 3u);
    EXPECT_TRUE(World::Find("UI/Camera"));
    SceneLoader::Load("Map");
    // A new request ends the handle of the former one, while the old scene stays until the next
    // frame.
    EXPECT_FALSE(first);
    frame();
    EXPECT_TRUE(game);
    // The old scene is destroyed before the new one is created, and listeners are told before its
    // components start.
    EXPECT_THAT(g_story, ElementsAre("UI created", "Login loaded", "UI started", "UI destroyed",
                                     "Map created", "Map loaded", "Map started"));
    SceneLoader::Load("Nowhere");
    frame();
    // A scene that can't be found still ends the current one, so only the kept game remains.
    EXPECT_EQ(World::Roots().size(), 1u);
    EXPECT_THAT(log.back(), HasSubstr("Nowhere"));
}

}  // namespace
