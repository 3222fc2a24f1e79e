/*
 * Checks how a figure puts its layers together: pose, side, worn items, dyes and the body of an
 * NPC. The fixture writes a small picture and atlases, loads five made-up items and starts the
 * download manager; pictures of items arrive only if a test serves them. The tests dress or turn a
 * figure, step the app or wait for a download, and then read picture names and material values
 * from its sprites. A change therefore needs a step, or a wait, before its picture is checked.
 */
#include <SDL2/SDL_image.h>

#include "client/actions/CRoleAction.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/CStreamManager.h"
#include "client/base/types/E_ColorRegion.h"
#include "client/chars/COtherPlayer.h"
#include "client/game/DownloadRoutes.h"
#include "client/hud/PlayerFace.h"
#include "client/items/TEquip.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"
#include "engine/resource/Resources.h"
#include "tests/Folders.h"
#include "tests/client/base/data/Tables.h"
#include "tests/client/base/resources/Downloads.h"

namespace {

using enum E_PlayerShowPart;

constexpr int kShirt = 1, kHelmet = 2, kWings = 3, kSword = 4, kCape = 5;
// Ends the name of every served atlas. The digit 4 leaves a colour as it is: ItsColoursAreItsOwn
// expects a tone of 0 for it.
const std::string kPlain(36, '4');

// An atlas in which every pose has two frames.
std::string AtlasXml() {
    // All pictures show the same 8 by 8 pixels. The tests tell them apart by name alone: "09-2" is
    // the second frame of picture 09.
    std::string xml = R"(<atlas picture="Figure.png">)";
    for (const char* picture :
         {"00", "01", "02", "03", "04", "08", "09", "10", "11", "12", "26", "46", "50", "70"})
        for (const int frame : {1, 2})
            xml += fmt::format(R"(<picture name="{}-{}" at="0,0" size="8,8"/>)", picture, frame);
    return xml + "</atlas>";
}

class PlayerFigure : public Downloads {
protected:
    PlayerFigure() {
        SDL_Surface* picture = SDL_CreateRGBSurfaceWithFormat(0, 8, 8, 32, SDL_PIXELFORMAT_RGBA32);
        std::filesystem::create_directories(folder.Path("shipped/Atlas/Role"));
        IMG_SavePNG(picture, folder.Path("shipped/Atlas/Role/Figure.png").c_str());
        SDL_FreeSurface(picture);
        // These lie among the shipped files and need no download, unlike the pictures of the
        // items, such as 4201, which Serve offers.
        for (const char* name : {"Atlas_Role_4000", "Atlas_Role_4100", "Atlas_Role_4600", "Atlas_Role_5000"})
            folder.Write(fmt::format("shipped/Atlas/Role/{}.xml", name), AtlasXml());

        Resources::SetFolders({folder.Path("shipped"), ProjectPath("sample/content/forms")});

        // MakeFigure looks for this object by name, so it has to exist before the first figure.
        SceneObject::Create("UI Root");
        game->Add<CStreamManager>();
        const auto downloads = game->Add<CDownloadManager>();
        // Finished downloads are passed on to ProcessCompleteDownload; the tests that wait for a
        // picture depend on it.
        downloads->Initialize(
            1, FuncAfterDownloadDo::Do(downloads.Get(), DownloadRoutes::ProcessCompleteDownload), {});

        DataMgrs::ItemData = MakeManager<CItemDataManager>();
        // BoyGID2 is the picture to be served, and FitType the slot that ClearEquip and the
        // player's Equip count by: 1 is the head, 2 the body, 3 the hand, 6 the wings or cape. The
        // cape has no picture of its own.
        std::vector<COneItemData> items{
            {.ID = kShirt, .BoyGID2 = 4201, .FitType = 2},
            {.ID = kHelmet, .BoyGID2 = 4221, .FitType = 1, .ShowOrder = 0x40},
            {.ID = kWings, .BoyGID2 = 4251, .FitType = 6, .SpareInt1 = 0x23000007},
            {.ID = kSword, .BoyGID2 = 4241, .FitType = 3},
            {.ID = kCape, .FitType = 6, .SpecialAbility = 142},
        };
        // Nine fours in each of four fields agree with the 36 fours of kPlain, so the items ask
        // for the undyed atlases that Serve offers.
        for (auto& item : items)
            for (auto* colors :
                 {&item.TopColorNo, &item.MiddleColorNo, &item.BottomColorNo, &item.WeaponColorNo})
                colors->fill(444444444);
        DataMgrs::ItemData->Load(FileOf(items));
    }
    // The atlas in the bundle names "Figure.png" as its picture, so the PNG has to be packed under
    // just that name.
    void Serve(int picture) {
        const std::string name = fmt::format("Atlas_Role_{}_{}", picture, kPlain);
        const auto png = Files::ReadText(folder.Path("shipped/Atlas/Role/Figure.png")).value();
        server.Serve("Role/" + name + ".bundle", MakeZip({{name + ".xml", AtlasXml()}, {"Figure.png", png}}));
    }
    Ref<CRoleAction> MakeFigure() {
        const auto figure = Resources::Make("Prefabs/Role", World::Find("UI Root"))->Get<CRoleAction>();
        figure->SetSex(3);
        figure->SetHair(3, 0);
        return figure;
    }
    // What a layer shows; nothing while it is hidden.
    static std::string Shown(Ref<CRoleAction> figure, E_PlayerShowPart part) {
        const auto sprite = figure->RoleSprite(part);
        // Also empty while the atlas hasn't arrived, so a test can wait for a download by waiting
        // for any text.
        return sprite->Object().IsActive() && sprite->GetAtlas() ? sprite->Picture() : "";
    }
    // The layer must have its atlas already; a test that asks for a worn item's tone waits for it
    // first.
    static float Tone(Ref<CRoleAction> figure, E_PlayerShowPart part, const char* name) {
        return figure->RoleSprite(part)->GetAtlas()->GetMaterial()->Float(name);
    }
};

// A figure reports that it awaits more until its picture has arrived, but not forever: a server
// that stays silent must not hold it back.
TEST_F(PlayerFigure, WaitsAMomentForWhatItWears) {
    const auto figure = MakeFigure();
    app.Step();
    EXPECT_FALSE(figure->MyPanel()->AwaitsMore());
    Serve(4201);
    figure->SetEquip(3, kShirt);
    app.Step();
    EXPECT_TRUE(figure->MyPanel()->AwaitsMore());
    EXPECT_TRUE(Until([&] { return Shown(figure, Equip_Body) != ""; }));
    app.Step();
    EXPECT_FALSE(figure->MyPanel()->AwaitsMore());

    // The server falls silent on this request, so the helmet never comes.
    server.Serve("Role/Atlas_Role_4221_" + kPlain + ".bundle",
                 [this](const auto&, auto&) { server.Silence(); });
    figure->SetEquip(3, kHelmet);
    app.Step();
    EXPECT_TRUE(figure->MyPanel()->AwaitsMore());
    // After 41 steps it still waits, after 101 it has given up; the limit may lie anywhere
    // between.
    app.Step(40);
    EXPECT_TRUE(figure->MyPanel()->AwaitsMore());
    app.Step(60);
    EXPECT_FALSE(figure->MyPanel()->AwaitsMore());
}

TEST_F(PlayerFigure, ShowsItsPoseOnAllLayersFromEightSides) {
    const auto figure = MakeFigure();
    // There are pictures for five sides only. Directions 5 to 7 take those of 3 to 1 and turn the
    // container round: 5 shows "11", as 3 does.
    const std::pair<int, std::string> cases[] = {{0, "08"}, {1, "09"}, {2, "10"}, {3, "11"},
                                                 {4, "12"}, {5, "11"}, {6, "10"}, {7, "09"}};
    for (const auto& [direction, picture] : cases) {
        figure->SetDirection(direction);
        app.Step();
        for (const auto part : {Body, Hair}) EXPECT_EQ(Shown(figure, part), picture + "-1") << direction;
        EXPECT_EQ(figure->FShowContainer()->Rotation().y != 0, direction > 4) << direction;
        EXPECT_EQ(Shown(figure, Equip_Body), "");
    }
    // Long enough for the second frame. The figure still looks in direction 7, the last of the
    // cases, hence picture 09.
    app.Step(14);
    EXPECT_EQ(Shown(figure, Body), "09-2");
    EXPECT_EQ(Shown(figure, Hair), "09-2");
    // Turning wraps round: right of 7 comes 0, and left of 0 comes 7 again.
    figure->FaceTurnRight(true);
    EXPECT_EQ(figure->Direction(), 0);
    figure->FaceTurnRight(false);
    EXPECT_EQ(figure->Direction(), 7);

    figure->SetForceStep(2);
    figure->SetPose(E_Pose::Lie);
    app.Step(30);
    EXPECT_EQ(Shown(figure, Hair), "26-2");
}

TEST_F(PlayerFigure, AForcedPoseGoesBeforeAllOthers) {
    const auto figure = MakeFigure();
    figure->SetNowForcePose(E_Pose::Sit);
    // Walking is hidden by the forced sitting but not lost: once the force is gone, the figure
    // walks without being told again.
    figure->SetPose(E_Pose::Walk);
    app.Step();
    EXPECT_EQ(Shown(figure, Body), "50-1");
    figure->SetNowForcePose(E_Pose::None);
    app.Step();
    EXPECT_EQ(Shown(figure, Body), "04-1");
}

TEST_F(PlayerFigure, FetchesWhatItWears) {
    for (const int picture : {4201, 4221, 4241}) Serve(picture);
    const auto figure = MakeFigure();
    for (const int item : {kShirt, kHelmet, kSword}) figure->SetEquip(3, item);
    // The downloads may finish in any order, so this waits for both; the sword gets a wait of its
    // own further down.
    ASSERT_TRUE(Until([&] { return Shown(figure, Equip_Body) != "" && Shown(figure, Equip_Head) != ""; }));
    EXPECT_EQ(Shown(figure, Hair), "");  // under the helmet
    // Clears the head's slot alone. The hair comes back in picture 12, the side a new figure looks
    // to.
    figure->ClearEquip(1);
    app.Step();
    EXPECT_EQ(Shown(figure, Equip_Head), "");
    EXPECT_EQ(Shown(figure, Hair), "12-1");

    ASSERT_TRUE(Until([&] { return Shown(figure, Equip_Hand) != ""; }));
    figure->SetNowForcePose(E_Pose::Sit);
    app.Step();
    EXPECT_EQ(Shown(figure, Equip_Hand), "");  // put away
    // This look replaces body and hair, and what is worn over them has to vanish.
    figure->ChangeToSpringPic();
    app.Step();
    EXPECT_EQ(Shown(figure, Body), "70-1");
    EXPECT_EQ(Shown(figure, Hair), "70-1");
    EXPECT_EQ(Shown(figure, Equip_Body), "");
}

// What was taken off, or changed for something else, doesn't come back with a late download.
TEST_F(PlayerFigure, WearsWhatItWasGivenLast) {
    Serve(4201);
    // The second figure is the clock: once its shirt is there, the download that the first had
    // asked for has come in too.
    const auto figure = MakeFigure(), other = MakeFigure();
    figure->SetEquip(3, kShirt);
    other->SetEquip(3, kShirt);
    figure->ClearEquip();
    ASSERT_TRUE(Until([&] { return Shown(other, Equip_Body) != ""; }));
    // Asks for the atlas itself, as Shown would be empty for a layer that is merely hidden.
    EXPECT_FALSE(figure->RoleSprite(Equip_Body)->GetAtlas());
}

TEST_F(PlayerFigure, ItsColoursAreItsOwn) {
    Serve(4251);
    const auto figure = MakeFigure(), other = MakeFigure();
    rPallet colors;
    // A step from 4 is worth 25 of 255: red 9 gives 5 × 25 = 125, and red 0 gives -4 × 25 = -100.
    colors.Colors[rPallet::Skin] = {9, 4, 0};
    colors.Colors[rPallet::Hair] = {0, 4, 4};
    figure->SetMaterialChangeColor(colors);
    EXPECT_FLOAT_EQ(Tone(figure, Body, "_SkinColorR"), 125 / 255.f);
    EXPECT_FLOAT_EQ(Tone(figure, Hair, "_HairColorR"), -100 / 255.f);
    figure->SetHair(3, 0);  // stays dyed
    EXPECT_FLOAT_EQ(Tone(figure, Hair, "_HairColorR"), -100 / 255.f);
    other->ChangeColorRegion(E_ColorRegion::Skin, "444");
    EXPECT_FLOAT_EQ(Tone(other, Body, "_SkinColorR"), 0);
    EXPECT_FLOAT_EQ(Tone(figure, Body, "_SkinColorR"), 125 / 255.f);
    // A figure made after the dyeing starts undyed, so the atlas that all figures begin with
    // wasn't touched.
    EXPECT_FLOAT_EQ(Tone(MakeFigure(), Body, "_SkinColorR"), 0);

    // An item may have another hue than its picture.
    figure->SetEquip(3, kWings);
    ASSERT_TRUE(Until([&] { return Shown(figure, Equip_Spec) != ""; }));
    // These come from the wings' SpareInt1, 0x23000007: the 7 at its end is the hue, the 3 a
    // saturation of 0.3 and the 2 in front a value of 0.2.
    EXPECT_FLOAT_EQ(Tone(figure, Equip_Spec, "_HueFrom"), 7);
    EXPECT_FLOAT_EQ(Tone(figure, Equip_Spec, "_SatTo"), 0.3f);
    EXPECT_FLOAT_EQ(Tone(figure, Equip_Spec, "_ValTo"), 0.2f);

    // Nothing is left behind.
    const size_t atlases = World::Roots().size();
    figure->SetMaterialChangeColor(colors);
    EXPECT_EQ(World::Roots().size(), atlases);
    Destroy(&figure->Object());
    // The figure hangs below "UI Root" and is no root itself. The three that go with it are its
    // own atlases for body, hair and wings.
    EXPECT_EQ(World::Roots().size(), atlases - 3);
}

TEST_F(PlayerFigure, ItsCapeHasTheColourOfTheEyesWhateverLookItWasGiven) {
    Serve(4251);
    const auto player = Record::Make<COtherPlayer>();
    player->PlayerPallet.Colors[rPallet::Eye] = {9, 4, 0};
    const auto figure = MakeFigure();
    // Both rounds give the figure the look of the wings; only the item in the player's slot 6
    // differs. The eyes' red 9 must reach the layer for the cape and not for the wings.
    for (const int worn : {kCape, kWings}) {
        player->Equip[6]->SetID(static_cast<uint16_t>(worn));
        figure->SetDataSource(player);
        figure->SetEquip(3, kWings);
        ASSERT_TRUE(Until([&] { return Shown(figure, Equip_Spec) != ""; }));
        EXPECT_FLOAT_EQ(Tone(figure, Equip_Spec, "_EyeColorR"), worn == kCape ? 125 / 255.f : 0) << worn;
        // Without this, the next round's wait would be content with the atlas of this one.
        figure->ClearEquip();
    }
}

TEST_F(PlayerFigure, ItsFaceForgetsAColourThatWasOnlyTried) {
    const auto face = SceneObject::Create("Face", World::Find("UI Root"))->Add<Sprite>();
    const auto shown = face->Object().Add<PlayerFace>();
    rPallet red;
    red.Colors[rPallet::Hair] = {9, 4, 4};
    // The second round is the real check: it shows the plain colours again after Recolor and must
    // find 0, not the red that was tried.
    for (int time = 0; time < 2; ++time) {
        shown->Show(3, 0, rPallet());
        app.Step();
        EXPECT_FLOAT_EQ(face->GetAtlas()->GetMaterial()->Float("_HairColorR"), 0) << time;
        shown->Recolor(red);
    }
}

TEST_F(PlayerFigure, CanHaveTheBodyOfAnNpc) {
    DataMgrs::NpcData = MakeManager<CNpcDataManager>();
    // Two NPCs with the same picture but different kinds, which must give the body different
    // sizes.
    std::vector<COneNpcData> npcs{{.ID = 1, .GRole = 5000, .VisibleKind = 1},
                                  {.ID = 2, .GRole = 5000, .VisibleKind = 20, .SizeKind = 1}};
    ASSERT_TRUE(DataMgrs::NpcData->Load(FileOf(npcs)));
    const auto figure = MakeFigure();
    const auto& body = figure->RoleSprite(Body)->Object();
    figure->SetBodyOff(1);
    EXPECT_EQ(body.Scale(), Vec3(2, 2, 1));
    // Twice the size also doubles the distance: the usual -32 becomes -64.
    EXPECT_EQ(body.Position().y, -64);
    figure->SetBodyOff(2);
    EXPECT_FLOAT_EQ(body.Scale().x, 1.2f);
    EXPECT_FLOAT_EQ(body.Position().y, -120);
    figure->ClearBodyOff();
    // The usual size and place are checked after the sex is set again, once the NPC's body is off.
    figure->SetSex(3);
    EXPECT_EQ(body.Scale(), Vec3(1, 1, 1));
    EXPECT_EQ(body.Position().y, -32);
}

TEST_F(PlayerFigure, AndItsPlayerLookTheSameWay) {
    const auto player = Record::Make<COtherPlayer>();
    const auto figure = MakeFigure();
    // From here on the two are tied both ways: turning the player turns the figure, and turning
    // the figure right from 2 brings the player to 3.
    player->SetRole(figure);
    player->SetDirection(2);
    EXPECT_EQ(figure->Direction(), 2);
    figure->FaceTurnRight(true);
    EXPECT_EQ(player->Direction(), 3);
}

}  // namespace
