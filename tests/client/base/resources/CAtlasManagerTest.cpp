/*
 * Checks where CAtlasManager finds atlases, what it fetches when one is missing, and when it gives
 * them back. Bundles come from a test server, from streams added by hand, from an unpacked cache
 * or from a shipped folder. Each test atlas has one picture whose width tells which copy was
 * loaded. Sprites under one scene object play the users, since release depends on which sprites
 * still have an atlas.
 */
#include <gmock/gmock.h>

#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/CStreamManager.h"
#include "client/base/types/SceneHelpers.h"
#include "client/game/DownloadRoutes.h"
#include "engine/draw/Sprite.h"
#include "tests/client/base/resources/Downloads.h"
#include "tests/engine/PngFile.h"

namespace {

// A colour is a string of 36 digits; the one made of fours means the plain atlas.
const std::string kPlain(36, '4'), kRed(36, '7');

class Atlases : public Downloads {
protected:
    Atlases() {
        manager->Initialize(3,
                            FuncAfterDownloadDo::Do(manager.Get(), DownloadRoutes::ProcessCompleteDownload),
                            FuncAfterDownloadDo::Do(manager.Get(), DownloadRoutes::ProcessFailDownload));
    }
    // The folders are set for the whole program, so they must not point to this test's files
    // afterwards.
    ~Atlases() override { Resources::SetFolders({}); }

    // An atlas with one picture, which is as wide as told.
    static std::vector<std::pair<std::string, std::string>> Entries(const std::string& name, int width) {
        return {{name + ".xml",
                 fmt::format(R"(<atlas picture="{}.png"><picture name="1" at="0,0" size="{},4"/></atlas>)",
                             name, width)},
                {name + ".png", MakePng(64, 4)}};
    }
    // "Atlas/Role/Atlas_Role_2101" is split after the last slash into folder and name. Without a
    // slash rfind gives npos, and adding 1 wraps to 0, so the whole place is the name.
    void Ship(const std::string& place, int width) {
        const size_t slash = place.rfind('/') + 1;
        for (const auto& [file, content] : Entries(place.substr(slash), width))
            folder.Write("shipped/" + place.substr(0, slash) + file, content);
        Resources::SetFolders({folder.Path("shipped")});
    }
    static std::string Packed(const std::string& name, int width) { return MakeZip(Entries(name, width)); }
    // 0 stands for no atlas at all, which no test uses as a width.
    static int WidthOf(const Ref<Atlas>& atlas) { return atlas ? atlas->Find("1")->width : 0; }

    Ref<Sprite> Icon() {
        const auto sprite = SceneObject::Create("Icon", world)->Add<Sprite>();
        // The picture is chosen before there is an atlas, so the sprite gets its width as soon as
        // one is set.
        sprite->SetPicture("1");
        return sprite;
    }
    ProcOfVoidWihtSprite Count() {
        return ProcOfVoidWihtSprite::Do(manager.Get(), [this](Ref<Sprite>) { ++filled; });
    }
    bool UntilQuiet() {
        return Until([&] { return manager->NowDownloadingCount() == 0; });
    }

    // The managers are members with initialisers, so they exist when the constructor's body sets
    // up the downloads.
    Ref<CDownloadManager> manager = game->Add<CDownloadManager>();
    Ref<CStreamManager> streams = game->Add<CStreamManager>();
    Ref<SceneObject> world = SceneObject::Create("UI Root");
    Ref<CAtlasManager> atlases = CAtlasManager::Current();
    int filled = 0;
};

TEST_F(Atlases, AreLookedForInAllPlaces) {
    EXPECT_FALSE(atlases->GetAtlas_Role(2001));
    streams->AddDownloadedStream(
        "Atlas_Role_2001",
        [] {
            const std::string file = Packed("Atlas_Role_2001", 1);
            return Bundle::Open({file.begin(), file.end()}, "downloaded");
        }(),
        E_DownloadType::SingleTemplate);
    EXPECT_EQ(WidthOf(atlases->GetAtlas_Role(2001)), 1);

    // What is found once is kept, whatever comes later; other kinds look anew.
    Ship("Atlas/Role/2000/Atlas_Role_2001", 2);
    EXPECT_EQ(WidthOf(atlases->GetAtlas_Role(2001)), 1);
    // The downloaded copy has width 1 and is still there, so a 2 shows that the shipped one goes
    // first for this kind.
    EXPECT_EQ(WidthOf(atlases->GetAtlas_Equip(2001, "")), 2);
    folder.Write("cache/unpacked/Role/Atlas_Role_2001.bundle", Packed("Atlas_Role_2001", 3));
    EXPECT_EQ(WidthOf(atlases->GetAtlas_MovieBath(2001)), 1);
    atlases->ReleaseEquip();
    // After the release the search starts again, and the unpacked cache now goes before the
    // shipped folder.
    EXPECT_EQ(WidthOf(atlases->GetAtlas_Equip(2001, "")), 3);
}

TEST_F(Atlases, ColorsHaveAtlasesOfTheirOwn) {
    Ship("Atlas/Role/2000/Atlas_Role_2105", 1);
    Ship("Atlas/Jma/2000_Color/Atlas_Role_2105_" + kRed, 2);
    EXPECT_EQ(WidthOf(atlases->GetAtlas_Equip(2105, kRed)), 2);
    EXPECT_EQ(WidthOf(atlases->GetAtlas_Equip(2105, kPlain)), 1);
    // With 35 digits it is no colour, and the plain atlas is taken.
    EXPECT_EQ(WidthOf(atlases->GetAtlas_Equip(2105, kRed.substr(1))), 1);
    // A colour without an atlas gives nothing for equipment, while an NPC falls back to the plain
    // one.
    EXPECT_FALSE(atlases->GetAtlas_Equip(2105, std::string(36, '5')));
    EXPECT_EQ(WidthOf(atlases->GetAtlas_Npc(2105, std::string(36, '5'))), 1);
    EXPECT_FALSE(atlases->GetAtlas_Equip(2000, ""));
    EXPECT_FALSE(atlases->GetAtlas_NpcFace(2105, ""));
}

TEST_F(Atlases, MapPiecesAreFetchedWhenTheyAreMissed) {
    server.Serve("Map/Atlas_Map10001_0102.bundle", Packed("Atlas_Map10001_0102", 1));
    // The first request comes back empty but starts the download.
    EXPECT_FALSE(atlases->GetAtlas_Map(10001, "0102"));
    EXPECT_FALSE(atlases->GetAtlas_Map(10001, "0103"));
    ASSERT_TRUE(UntilQuiet());
    EXPECT_TRUE(atlases->GetAtlas_Map(10001, "0102"));
    // What the server doesn't have isn't asked for on every frame.
    const int asked = server.Asked("Map/Atlas_Map10001_0103.bundle");
    // The failed piece is remembered: asking again starts no download and adds nothing to the
    // server's count.
    EXPECT_FALSE(atlases->GetAtlas_Map(10001, "0103"));
    EXPECT_EQ(manager->NowDownloadingCount(), 0);
    EXPECT_EQ(server.Asked("Map/Atlas_Map10001_0103.bundle"), asked);
}

TEST_F(Atlases, IconsFillInWhenTheirAtlasComes) {
    server.Serve("Item/Atlas_Item_5.bundle", Packed("Atlas_Item_5", 30));
    server.Serve("Item/Atlas_Item_6.bundle", Packed("Atlas_Item_6", 20));
    const auto first = Icon(), second = Icon(), changed = Icon(), missing = Icon();
    // The first sprite asks twice, yet its callback may run only once.
    for (const auto& sprite : {first, second, first, changed})
        EXPECT_FALSE(atlases->GetAtlas_Item(sprite, 5, Count()));
    // The later request replaces the earlier one, so atlas 5 must not land on this sprite when it
    // arrives.
    atlases->GetAtlas_Item(changed, 6, Count());
    atlases->GetAtlas_Item(missing, 7, Count());
    Destroy(&second->Object());
    ASSERT_TRUE(UntilQuiet());
    EXPECT_EQ(first->Width(), 30);
    EXPECT_EQ(changed->Width(), 20);
    EXPECT_FALSE(missing->GetAtlas());
    // One call for the first sprite and one for the changed one; the destroyed sprite and the one
    // whose atlas is missing add none.
    EXPECT_EQ(filled, 2);
    // Four requests shared one download.
    EXPECT_EQ(server.Asked("Item/Atlas_Item_5.bundle"), 1);
    EXPECT_EQ(atlases->GetAtlas_Item(Icon(), 5), first->GetAtlas());
}

TEST_F(Atlases, FiguresGiveBackWhatShipsWithTheClient) {
    Ship("Atlas/Role/2000/Atlas_Role_2100", 1);
    Ship("Atlas/Role/Atlas_Role_2101", 2);
    const auto worn = atlases->GetAtlas_Role(2100), former = atlases->GetAtlas_Role(2101);
    // Only the sprite keeps this atlas in use. A Ref doesn't hold it, which is why the other one
    // becomes empty below.
    Icon()->SetAtlas(worn);
    atlases->ReleaseFigures();
    EXPECT_EQ(WidthOf(worn), 1);
    EXPECT_FALSE(former);
    EXPECT_EQ(WidthOf(atlases->GetAtlas_Role(2101)), 2) << "it is read again";
    World::Find("UI Root/Icon")->Get<Sprite>()->SetAtlas(nullptr);
    atlases->ReleaseFigures();
    EXPECT_FALSE(worn);
}

TEST_F(Atlases, FiguresThatAreGoneGiveBackAllOfThem) {
    // The names show how the getters build them: a colour is appended after an underscore, and the
    // skin numbers 1 and 2 become _01_02.
    const std::vector<std::string> files{"Atlas_Role_2101", "Atlas_Role_10010_" + kRed, "Atlas_Role_3202",
                                         "Atlas_Role_9001_01_02"};
    for (const std::string& file : files) {
        const std::string bundle = Packed(file, 1);
        streams->AddDownloadedStream(file, Bundle::Open({bundle.begin(), bundle.end()}, file),
                                     E_DownloadType::SingleTemplate);
    }
    const Ref<Atlas> parts[] = {atlases->GetAtlas_Role(2101), atlases->GetAtlas_Npc(10010, kRed),
                                atlases->GetAtlas_Equip(3202, ""), atlases->GetAtlas_TrafficSkin(9001, 1, 2)};
    const auto areLeft = [&] {
        std::vector<std::string> left;
        // Counts a file as left only if both its atlas and its stream are still there.
        for (size_t i = 0; i < files.size(); ++i)
            if (parts[i] && streams->ContainSingleObj(files[i])) left.push_back(files[i]);
        return left;
    };
    for (const auto& part : parts) Icon()->SetAtlas(part);
    atlases->ReleaseEquip();
    EXPECT_EQ(areLeft(), files);
    // Walks over a copy of the children, as destroying them may change the list itself.
    for (SceneObject* sprite : std::vector(world->Children())) Destroy(sprite);
    atlases->ReleaseEquip();
    EXPECT_THAT(areLeft(), testing::IsEmpty());
}

TEST_F(Atlases, ACopyInOtherColoursKeepsThePicturesForOthers) {
    Ship("Atlas/Role/2000/Atlas_Role_2100", 1);
    const std::string bundle = Packed("Atlas_Role_2101", 1);
    streams->AddDownloadedStream("Atlas_Role_2101", Bundle::Open({bundle.begin(), bundle.end()}, "2101"),
                                 E_DownloadType::SingleTemplate);
    // 2100 ships with the client and 2101 was downloaded; both must behave alike.
    for (const int part : {2100, 2101}) {
        const auto dyed = Icon();
        dyed->SetAtlas(atlases->GetAtlas_Role(part));
        CDupFunc::DuplicateAtlasAndMat(dyed);
        atlases->ReleaseEquip();
        atlases->ReleaseFigures();
        // After the copy the sprite no longer uses the original atlas, which may be released.
        // Asking for it again must still give the sheet that the copy draws from, not a second
        // one.
        EXPECT_EQ(atlases->GetAtlas_Role(part)->GetSheet(), dyed->GetAtlas()->GetSheet());
    }
}

TEST_F(Atlases, ReleasingLeavesWhatSpritesHave) {
    for (const int picture : {5, 6}) {
        const std::string name = fmt::format("Atlas_Item_{}", picture);
        server.Serve("Item/" + name + ".bundle", Packed(name, picture));
    }
    const auto hidden = Icon(), gone = Icon();
    atlases->GetAtlas_Item(hidden, 5);
    atlases->GetAtlas_Item(gone, 6);
    ASSERT_TRUE(UntilQuiet());
    // A hidden sprite still counts as a user, for it may be shown again.
    hidden->Object().SetActive(false);
    Destroy(&gone->Object());
    app.Step();
    atlases->ReleaseAllItemAtlas();
    EXPECT_TRUE(hidden->GetAtlas());
    EXPECT_FALSE(streams->ContainSingleObj("Atlas_Item_6"));

    Destroy(world);  // as when another scene comes
    app.Step();
    // No release was asked for here: the end of the scene's last user is enough.
    EXPECT_FALSE(streams->ContainSingleObj("Atlas_Item_5"));
}

}  // namespace
