/*
 * Draws small scenes into a window of 64 by 64 pixels and reads single pixels back to see what the
 * renderer made of them. The fixture sets up a camera with a dark blue background, a stage and one
 * panel; tests add boxes, call Draw() and compare what At() gives. Draw() also tells whether it
 * painted anew, and Megabytes() how much texture memory is held. Some tests use a second Renderer
 * made with true, which spreads new textures over several frames.
 */
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <cstdlib>
#include <fstream>
#include <ostream>

#include "engine/app/App.h"
#include "engine/app/Window.h"
#include "engine/core/World.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Stage.h"
#include "engine/draw/TextureWidget.h"
#include "engine/resource/Files.h"
#include "tests/engine/PngFile.h"
#include "tests/engine/TestFolder.h"

using Pixel = Texture::Pixel;

// The channels are bytes and would print as characters without the casts; alpha is left out, as
// ExpectNear doesn't compare it.
static std::ostream& operator<<(std::ostream& out, const Pixel& pixel) {
    return out << int(pixel.r) << ',' << int(pixel.g) << ',' << int(pixel.b);
}

namespace {

constexpr int kSide = 64;  // of the picture; a unit is a pixel, and the middle is 0,0

class Drawing : public testing::Test {
protected:
    Drawing() {
        Screen::PinWidth(kSide);
        m_root->Add<Stage>();
        m_camera->SetBackground(Color::Bytes(0, 0, 100));
        m_panel = SceneObject::Create("Panel", m_root)->Add<Panel>();
    }
    // The pinned width outlives the fixture unless it is taken back, and would reach the tests
    // that follow.
    ~Drawing() override { Screen::PinWidth(0); }

    Ref<TextureWidget> MakeBox(int width, int height, TexturePtr texture = nullptr,
                               Ref<Panel> panel = nullptr) {
        const auto box =
            SceneObject::Create("Box", &(panel ? panel : m_panel)->Object())->Add<TextureWidget>();
        box->SetSize(width, height);
        box->SetTexture(std::move(texture));
        return box;
    }
    bool Draw() { return m_renderer.Draw(); }
    // Sixty steps make a second. Drawing once a second is enough for the renderer to notice what
    // is no longer shown, and keeps long waits quick.
    void Wait(int seconds) {
        for (int i = 1; i <= seconds * 60; ++i) {
            m_world.Step();
            if (i % 60 == 0) Draw();
        }
    }
    Pixel At(int x, int y) const {  // of the pixel that lies to the right of x and above y
        // Rows run from the top: (0, 0) is row 31, column 32, and (-20, -20) is row 51, column 12.
        return m_renderer.ReadPicture().pixels[size_t(kSide / 2 - 1 - y) * kSide + size_t(kSide / 2 + x)];
    }
    static void ExpectNear(Pixel seen, Pixel wanted) {
        const auto near = [](int a, int b) { return std::abs(a - b) <= 2; };
        EXPECT_TRUE(near(seen.r, wanted.r) && near(seen.g, wanted.g) && near(seen.b, wanted.b))
            << "seen " << seen << ", wanted " << wanted;
    }

    // Members are made in this order and go in reverse: the window is there before the renderer,
    // and the world before its objects.
    Window m_window{"Test", kSide, kSide, false};
    Renderer m_renderer;
    World m_world;
    Ref<SceneObject> m_root = SceneObject::Create("Root");
    Ref<Camera> m_camera = SceneObject::Create("Camera", m_root)->Add<Camera>();
    Ref<Panel> m_panel;
};

// A texture of two colours, one over the other.
TexturePtr TwoColours(Pixel above, Pixel below) {
    // Rows of a texture count from the top, so writing from row 8 fills the lower half.
    const auto texture = Texture::Create(8, 16, above);
    texture->Write(0, 8, 8, 8, std::vector<Pixel>(64, below));
    return texture;
}

struct Painted {
    const char* shader;
    std::vector<std::pair<const char*, float>> values;
    Pixel texture, wanted;
    Color tint{};
};

TEST_F(Drawing, ShadersPaintAsTheirValuesSay) {
    constexpr const char *kPlain = "Unlit/Transparent Colored",
                         *kHue = "Unlit/Transparent Colored ChangeHSV2";
    // The background is (0, 0, 100). Alpha 51 is a fifth, so 200 / 5 = 40, 100 / 5 = 20 and 50 / 5
    // + 100 × 4 / 5 = 90. The tinted row becomes (100, 0, 50) at half alpha, hence (50, 0, 75).
    // Additive shaders add to the background, so black leaves it as it was, and an unknown shader
    // paints like the plain one.
    const Painted rows[] = {
        {kPlain, {}, {200, 100, 50, 255}, {200, 100, 50}},
        {kPlain, {}, {200, 100, 50, 51}, {40, 20, 90}},
        {kPlain, {}, {200, 100, 50, 255}, {50, 0, 75}, {0.5f, 0, 1, 0.5f}},
        {"No such shader", {}, {200, 100, 50, 255}, {200, 100, 50}},
        {"Unlit/Additive Colored", {}, {200, 100, 50, 255}, {200, 100, 150}},
        {"Mobile/Particles/Additive_Black", {}, {0, 0, 0, 255}, {0, 0, 100}},
        {"Unlit/Transparent Colored Bright", {}, {200, 100, 50, 255}, {200, 100, 50}},
        {"Unlit/Transparent Colored Bright", {{"_Bright", 1.5f}}, {200, 100, 50, 255}, {255, 150, 75}},
        {kHue, {{"_HueFrom", 0}, {"_HueTo", 8}}, {200, 0, 0, 255}, {0, 200, 200}},
        {kHue, {{"_HueFrom", 8}, {"_HueTo", 0}}, {200, 0, 0, 255}, {200, 0, 0}},
        {kHue, {{"_HueFrom2", 0}, {"_HueTo2", 8}}, {200, 100, 100, 255}, {100, 200, 200}},
        {kHue, {{"_SatTo", 0}}, {200, 0, 0, 255}, {200, 200, 200}},
        {kHue, {{"_ValTo", 0.5f}}, {200, 100, 0, 255}, {100, 50, 0}},
    };
    for (const Painted& row : rows) {
        SCOPED_TRACE(row.shader);
        const auto box = MakeBox(8, 8, Texture::Create(8, 8, row.texture));
        box->SetColor(row.tint);
        const auto material = std::make_shared<Material>(row.shader);
        for (const auto& [name, value] : row.values) material->SetFloat(name, value);
        box->SetMaterial(material);
        Draw();
        ExpectNear(At(0, 0), row.wanted);
        Destroy(&box->Object());
    }
}

TEST_F(Drawing, FiguresAreDyedByRegion) {
    const std::pair<const char*, Pixel> regions[] = {{"_SkinColor", {255, 0, 0, 255}},
                                                     {"_HairColor", {0, 255, 0, 255}},
                                                     {"_ClothesColor", {0, 0, 255, 255}},
                                                     {"_EyeColor", {255, 255, 255, 255}}};
    for (const auto& [name, mark] : regions) {
        SCOPED_TRACE(name);
        const auto material = std::make_shared<Material>("Custom/Figure");
        // A blue of -1 for the other regions would turn the pixel's blue to 0, so a wrong region
        // shows. The expected colour is 100 + 75, 100 - 50 and 100 + 0.
        for (const auto& [other, unused] : regions) material->SetFloat(std::string(other) + "B", -1);
        material->SetFloat(std::string(name) + "R", 75.0f / 255);
        material->SetFloat(std::string(name) + "G", -50.0f / 255);
        material->SetFloat(std::string(name) + "B", 0);
        const auto sheet = Texture::Create(16, 20, {100, 100, 100, 255});
        // The last four rows hold the marks for the 16 rows above: four blocks of 4 by 4, of which
        // the last stands for the lower right quarter.
        sheet->Write(0, 16, 16, 4, std::vector(64, Pixel{0, 0, 0, 255}));
        sheet->Write(12, 16, 4, 4, std::vector(16, mark));  // the lower right quarter
        const auto box = MakeBox(16, 20, sheet);
        box->SetMaterial(material);
        Draw();
        // The box reaches from y = 10 to -10, and the figure's 16 rows end at -6; its middle is y
        // = 2, below which the dye begins.
        ExpectNear(At(4, -3), {175, 50, 100});
        ExpectNear(At(4, 2), {100, 100, 100});
        ExpectNear(At(-4, -3), {100, 100, 100});
        Destroy(&box->Object());
    }
}

TEST_F(Drawing, GivesBackTheMemoryOfWhatIsGoneOrNotShownAnyMore) {
    const std::string file = MakePng(2000, 2000);
    const auto hidden = MakeBox(8, 8, Texture::Decode(Bytes(file.begin(), file.end()), "hidden"));
    std::vector<Ref<TextureWidget>> passing;
    for (int i = 0; i < 5; ++i) passing.push_back(MakeBox(8, 8, Texture::Create(2048, 2048)));
    passing.push_back(MakeBox(8, 8, Texture::Create(3000, 1000)));
    const auto staying = MakeBox(8, 16, Texture::Create(1500, 1500, {250, 0, 0, 255}));
    Draw();
    // Five passing textures, the hidden and the staying one take a page of 16 MB each; 3000 by
    // 1000 is too wide for a page and takes 11 MB by itself.
    EXPECT_GE(m_renderer.Megabytes(), 7 * 16 + 11);

    for (const auto& box : passing) Destroy(&box->Object());
    hidden->Object().SetActive(false);
    // Five seconds suffice to give back the pages of what was destroyed; the hidden picture, which
    // is still referenced, has lost its spot after forty.
    Wait(5);
    EXPECT_LE(m_renderer.Megabytes(), 4 * 16);
    ExpectNear(At(0, 0), {250, 0, 0});  // from another page
    Wait(35);
    EXPECT_FALSE(hidden->GetTexture()->HasSpot());
    EXPECT_FALSE(hidden->GetTexture()->IsUploaded());

    Destroy(&staying->Object());
    hidden->Object().SetActive(true);
    Draw();
    EXPECT_TRUE(hidden->GetTexture()->IsUploaded());
}

TEST_F(Drawing, WhatIsNewTakesThePlaceOfWhatIsNotShownAnyMore) {
    const TestFolder folder;
    constexpr int kPicture = 1500;
    std::vector<Ref<TextureWidget>> boxes;
    for (uint8_t i = 0; i < 6; ++i) {
        const Renderer::Shot shot{kPicture, kPicture,
                                  std::vector<Pixel>(kPicture * kPicture, {200, i, 0, 255})};
        ASSERT_TRUE(Renderer::WritePng(shot, folder.Path("p.png")));
        boxes.push_back(MakeBox(10, 10, Texture::Decode(*Files::Read(folder.Path("p.png")), "p.png")));
        boxes.back()->Object().SetPosition({float(i % 3) * 10, 0});
    }
    int megabytes = 0;
    for (const size_t first : {0, 3, 0}) {  // from one scene to another and back
        // i / 3 splits the boxes into two scenes, 0 to 2 and 3 to 5, of which one is shown at a
        // time.
        for (size_t i = 0; i < boxes.size(); ++i) boxes[i]->Object().SetActive(i / 3 == first / 3);
        Draw();
        for (size_t i = 0; i < 3; ++i) EXPECT_EQ(At(int(i) * 10, 0).g, first + i);
        if (!megabytes) megabytes = m_renderer.Megabytes();
        EXPECT_EQ(m_renderer.Megabytes(), megabytes);
    }
}

TEST_F(Drawing, WhatComesWholeLooksAsBeforeWhileItAwaitsMore) {
    m_panel->SetComesWhole(true);
    const auto box = MakeBox(10, 10, Texture::Create(8, 8, {200, 0, 0, 255}));
    Draw();
    m_panel->SetAwaitsMore(true);
    Draw();
    ExpectNear(At(0, 0), {200, 0, 0});
    // The new texture could be drawn next, but the panel still awaits more and so keeps its former
    // look.
    box->SetTexture(Texture::Create(8, 8, {0, 200, 0, 255}));
    Draw();
    ExpectNear(At(0, 0), {200, 0, 0});
    m_panel->SetAwaitsMore(false);
    EXPECT_TRUE(Draw());
    ExpectNear(At(0, 0), {0, 200, 0});
}

TEST_F(Drawing, WhatComesWholeNeverLosesItsLastLook) {
    const TestFolder folder;
    const Renderer::Shot red{8, 8, std::vector<Pixel>(64, {200, 0, 0, 255})};
    ASSERT_TRUE(Renderer::WritePng(red, folder.Path("p.png")));
    m_panel->SetComesWhole(true);
    const auto box = MakeBox(10, 10, Texture::Decode(*Files::Read(folder.Path("p.png")), "p.png"));
    Draw();
    m_panel->SetAwaitsMore(true);
    // The box lets go of the red texture here, and the wait is as long as the one after which an
    // unshown picture has lost its spot. The panel still shows red, so it has to stay.
    box->SetTexture(Texture::Create(8, 8, {0, 200, 0, 255}));
    Wait(40);
    ExpectNear(At(0, 0), {200, 0, 0});
}

// Takes an eighth of the memory for all, and is never unpacked.
Bytes MakeLarge() { return MakeHeadOfPng(8192, 4096); }

TEST_F(Drawing, WhatNobodySeesGivesWayToWhatFindsNoRoom) {
    testing::internal::CaptureStderr();
    std::vector<TexturePtr> unseen;
    // Eight of an eighth each leave no room at all, though nothing shows them.
    for (int i = 0; i < 8; ++i) unseen.push_back(Texture::Decode(MakeLarge(), "unseen"));
    const std::string file = MakePng(8, 8);
    const auto box = MakeBox(8, 8, Texture::Decode(Bytes(file.begin(), file.end()), "new"));
    Draw();
    EXPECT_FALSE(box->GetTexture()->IsUploaded());
    // Within ten seconds an unseen one makes way. The error is logged once, not again with the
    // draws in between.
    Wait(10);
    EXPECT_TRUE(box->GetTexture()->IsUploaded());
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              "error: new: there is no room for a picture of 8 × 8\n");
}

TEST_F(Drawing, FiguresThatStandOutTakeTheRoomThatACrowdLeaves) {
    testing::internal::CaptureStderr();
    std::vector<TexturePtr> crowd;
    // Seven eighths are taken; the last eighth is withheld from ordinary figures and left to those
    // that stand out.
    for (int i = 0; i < 7; ++i)
        crowd.push_back(Texture::Decode(MakeLarge(), "crowd", Texture::Shows::Figure));
    const std::string file = MakePng(8, 8);
    const auto show = [&](Ref<SceneObject> parent) {
        const auto panel = SceneObject::Create("Figure", parent)->Add<Panel>();
        panel->SetComesWhole(true);
        const Bytes bytes(file.begin(), file.end());
        return MakeBox(8, 8, Texture::Decode(bytes, "figure", Texture::Shows::Figure), panel);
    };
    const auto other = show(m_root), player = show(m_root);
    // The mounts' panels lie within those of the figures, so SetStandsOut on the player's panel
    // covers its mount too.
    const auto othersMount = show(other->Object().Parent()), playersMount = show(player->Object().Parent());
    player->Object().GetAbove<Panel>()->SetStandsOut(true);
    Draw();
    for (const auto& box : {other, othersMount}) EXPECT_FALSE(box->GetTexture()->IsUploaded());
    for (const auto& box : {player, playersMount}) EXPECT_TRUE(box->GetTexture()->IsUploaded());
    testing::internal::GetCapturedStderr();
}

TEST_F(Drawing, WhatComesWholeTakesThePlaceOfWhatIsNotShownAnyMore) {
    const std::string file = MakePng(2000, 2000);  // two fill the first pages
    const auto show = [&] {
        const auto panel = SceneObject::Create("Figure", m_root)->Add<Panel>();
        panel->SetComesWhole(true);
        std::vector<Ref<TextureWidget>> parts;
        for (int i = 0; i < 2; ++i)
            parts.push_back(MakeBox(8, 8, Texture::Decode(Bytes(file.begin(), file.end()), "figure"), panel));
        return parts;
    };
    Renderer hurried(true);
    for (int i = 0; i < 3; ++i) {
        const auto parts = show();
        for (int frame = 0; frame < 500 && !parts[1]->GetTexture()->IsUploaded(); ++frame) hurried.Draw();
        EXPECT_TRUE(parts[1]->GetTexture()->IsUploaded());
        // The hidden figure has to give up its two pages, or the next would need a third and a
        // fourth.
        EXPECT_LE(hurried.Megabytes(), 2 * 16);
        parts[0]->Object().Parent()->SetActive(false);
    }
}

TEST_F(Drawing, MorePagesTakeNoCopyOfThoseThatAreThere) {
    const auto makeBoxes = [&](int count) {
        for (int i = 0; i < count; ++i)
            MakeBox(8, 8, Texture::Create(2048, 2048));  // each fills a page of 16 MB
    };
    makeBoxes(7);
    Draw();
    makeBoxes(2);
    // Taken after the new textures' own pixels are in memory, so that just the work of drawing
    // counts.
    const int before = App::UsedMemoryMB();
    std::ofstream("/proc/self/clear_refs") << 5 << std::flush;  // the peak begins anew
    Draw();
    // Reading back makes sure the drawing is done before the peak is taken. A copy of the seven
    // old pages would be 112 MB, above the limit of 96; the two new ones are 32.
    At(0, 0);
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    EXPECT_LT((usage.ru_maxrss >> 10) - before, 6 * 16);
}

TEST_F(Drawing, AMaskShowsABeamThatTurns) {
    const auto box = MakeBox(40, 40, Texture::Create(8, 8, {250, 0, 0, 255}));
    const auto material = std::make_shared<Material>("Custom/Mask_Transparent");
    box->SetMaterial(material);
    Draw();
    ExpectNear(At(15, 0), {250, 0, 0});
    ExpectNear(At(0, 15), {0, 0, 100});
    // At 0 the beam covers the point at the right, at 90 the one above; setting the value must
    // count as a change.
    material->SetFloat("_Angle", 90);
    EXPECT_TRUE(Draw()) << "a material was changed";
    ExpectNear(At(15, 0), {0, 0, 100});
    ExpectNear(At(0, 15), {250, 0, 0});
}

TEST_F(Drawing, PanelsCutOffSoftlyAndWithinEachOther) {
    m_panel->SetClips(true);
    m_panel->SetClipSize({40, 20});
    m_panel->SetClipSoftness({10, 0});
    const auto inner = SceneObject::Create("Inner", &m_panel->Object())->Add<Panel>();
    inner->SetClips(true);
    inner->SetClipSize({10, 100});
    inner->SetClipSoftness({0, 0});
    MakeBox(60, 60)->SetColor(Color::Bytes(200, 0, 100));
    MakeBox(60, 60, nullptr, inner)->SetColor(Color::Bytes(0, 200, 100));
    Draw();
    const auto red = [&](int x, int y) { return int(At(x, y).r); };
    EXPECT_EQ(red(-21, 0), 0);
    // The clip ends at x = -20 and fades over 10. The pixel's middle, -15.5, is 4.5 inside, so
    // 0.45 × 200 = 90; at 12.5 it is 7.5 inside, giving 150.
    EXPECT_NEAR(red(-16, 0), 90, 2);
    EXPECT_EQ(red(-10, 0), 200);
    EXPECT_EQ(red(12, 9), 150);
    EXPECT_EQ(red(10, 10), 0);
    ExpectNear(At(4, 9), {0, 200, 100});
    ExpectNear(At(5, 9), {200, 0, 100});
    ExpectNear(At(0, 10), {0, 0, 100});
}

TEST_F(Drawing, MirroredAndFlattenedObjectsAreDrawn) {
    const auto texture = TwoColours({200, 0, 0, 255}, {0, 200, 0, 255});
    const auto box = MakeBox(16, 16, texture);
    SceneObject& object = box->Object();
    object.SetPosition({10, 0});
    object.SetScale({1, 1, 0});
    // The half turn takes the box from x = 10 to -10 and shows its back, which must still be
    // drawn; the z scale of 0 must not matter either.
    m_panel->Object().SetRotation({0, 180, 0});
    Draw();
    ExpectNear(At(-10, 4), {200, 0, 0});
    ExpectNear(At(-10, -4), {0, 200, 0});
    ExpectNear(At(10, 4), {0, 0, 100});
    m_panel->Object().SetScale({-1, -1, 1});
    Draw();
    ExpectNear(At(10, 4), {0, 200, 0});
}

TEST_F(Drawing, CamerasDrawOneAfterTheOther) {
    MakeBox(10, 10)->SetColor(Color::Bytes(200, 0, 0));
    const auto second = SceneObject::Create("Second", m_root)->Add<Camera>();
    second->SetOrder(1);
    second->SetClears(false);
    // Seen from x = 20, the box at 0 appears at -20. Without clearing, the first camera's picture
    // stays below it.
    second->Object().SetPosition({20, 0});
    Draw();
    ExpectNear(At(0, 0), {200, 0, 0});
    ExpectNear(At(-20, 0), {200, 0, 0});
    second->SetClears(true);
    second->SetBackground(Color::Bytes(0, 50, 0));
    Draw();
    ExpectNear(At(0, 0), {0, 50, 0});
}

TEST_F(Drawing, DrawsAgainOnlyWhatHasChanged) {
    const auto texture = Texture::Create(8, 8, {200, 0, 0, 255});
    const auto box = MakeBox(8, 8, texture);
    EXPECT_TRUE(Draw());
    EXPECT_FALSE(Draw());
    box->Object().SetPosition({1, 0});
    box->Object().SetPosition({0, 0});
    EXPECT_FALSE(Draw()) << "it is where it was";
    texture->Write(0, 0, 8, 8, std::vector<Pixel>(64, {0, 200, 0, 255}));
    EXPECT_TRUE(Draw());
    ExpectNear(At(0, 0), {0, 200, 0});
    m_camera->SetBackground({});
    EXPECT_TRUE(Draw());
    EXPECT_FALSE(Draw());
}

TEST_F(Drawing, WhatMovesSlowlyWaitsUntilItHasMovedByAPixel) {
    const auto box = MakeBox(10, 10);
    Draw();
    // Distance counts from what was last drawn: 0.6 from 0 is too little, 1.2 is enough, and 1.8
    // is again 0.6 away. A draw without a further move then paints the final place.
    const auto move = [&](float x) {
        box->Object().SetPosition({x, 0});
        return Draw();
    };
    EXPECT_FALSE(move(0.6f));
    EXPECT_TRUE(move(1.2f));
    EXPECT_FALSE(move(1.8f));
    EXPECT_TRUE(Draw()) << "it has come to rest";
    EXPECT_FALSE(Draw());
}

TEST_F(Drawing, TexturesOfAnySizeAndNumberKeepTheirPictures) {
    std::vector<TexturePtr> textures;
    // Two of 1500 don't fit side by side in a page of 2048. Red holds the index, so a mix-up
    // shows.
    for (uint8_t i = 0; i < 6; ++i) textures.push_back(Texture::Create(1500, 1500, {i, 200, 0, 255}));
    textures.push_back(Texture::Create(2048, 10, {6, 200, 0, 255}));
    textures.push_back(Texture::Create(3000, 10, {7, 200, 0, 255}));
    for (int pass = 0; pass < 2; ++pass) {
        for (size_t i = 0; i < textures.size(); ++i) {
            const auto box = MakeBox(40, 40, textures[i]);
            Draw();
            // The outermost pixels would show a neighbour's colour if it bled in from the same
            // page.
            for (const auto& [x, y] : {std::pair{-20, -20}, {19, 19}, {0, 0}}) {
                EXPECT_EQ(At(x, y).g, 200);
                EXPECT_EQ(At(x, y).r, i);
            }
            Destroy(&box->Object());
        }
    }
}

TEST_F(Drawing, PicturesFromFilesAreThereInTheFirstFrame) {
    const TestFolder folder;
    const int side = 1500;
    const Renderer::Shot shot{side, side, std::vector<Pixel>(size_t(side) * side, {20, 200, 0, 255})};
    ASSERT_TRUE(Renderer::WritePng(shot, folder.Path("p.png")));
    MakeBox(40, 40, Texture::Decode(*Files::Read(folder.Path("p.png")), "p.png"));
    EXPECT_TRUE(Draw());
    ExpectNear(At(0, 0), {20, 200, 0});
    EXPECT_FALSE(Draw());
}

TEST_F(Drawing, APlayerSeesMuchThatIsNewInSeveralFrames) {
    Renderer hurried(true);
    MakeBox(10, 10, Texture::Create(2000, 2000, {200, 0, 0, 255}));
    MakeBox(10, 10, Texture::Create(2000, 2000, {0, 200, 0, 255}))->Object().SetPosition({20, 0});
    EXPECT_TRUE(hurried.Draw());
    // At reads through m_renderer but sees what hurried drew into the same window.
    ExpectNear(At(0, 0), {200, 0, 0});
    // One texture of this size is as much as a frame takes here; the second box is left out until
    // the next.
    ExpectNear(At(20, 0), {0, 0, 100});
    EXPECT_TRUE(hurried.Draw());
    ExpectNear(At(20, 0), {0, 200, 0});
    EXPECT_FALSE(hurried.Draw());

    Screen::ShowOnlyWhole(60);
    MakeBox(10, 10, Texture::Create(2000, 2000, {0, 0, 200, 255}));
    MakeBox(10, 10, Texture::Create(2000, 2000, {200, 200, 0, 255}))->Object().SetPosition({20, 0});
    // With ShowOnlyWhole, a frame that lacks something isn't painted, so the old picture stays
    // until both are ready.
    EXPECT_FALSE(hurried.Draw());
    ExpectNear(At(0, 0), {200, 0, 0});
    EXPECT_TRUE(hurried.Draw());
    ExpectNear(At(0, 0), {0, 0, 200});
    ExpectNear(At(20, 0), {200, 200, 0});
    Screen::ShowOnlyWhole(0);
}

TEST_F(Drawing, WhatIsWrittenToStaysWhileItWaitsForItsChange) {
    Renderer hurried(true);
    const auto letters = Texture::Create(2000, 2000, {200, 0, 0, 255});
    MakeBox(10, 10, letters);
    EXPECT_TRUE(hurried.Draw());
    const auto behind = MakeBox(10, 10, Texture::Create(2000, 2000, {0, 200, 0, 255}));
    behind->SetDepth(-1);
    // The change touches a corner pixel, not the middle that is looked at. The new texture behind
    // uses up this frame, and the letters must show their old state instead of dropping out.
    letters->Write(0, 0, 1, 1, std::vector<Pixel>(1));
    EXPECT_TRUE(hurried.Draw());
    ExpectNear(At(0, 0), {200, 0, 0});
}

TEST_F(Drawing, TheLastPictureStaysWhileAPartOfTheNextIsFetched) {
    const auto box = MakeBox(10, 10, Texture::Create(8, 8, {200, 0, 0, 255}));
    EXPECT_TRUE(Draw());
    Screen::ShowOnlyWhole(60);
    box->SetTexture(Texture::Create(8, 8, {0, 200, 0, 255}));
    Screen::AwaitMore();
    EXPECT_FALSE(Draw());
    ExpectNear(At(0, 0), {200, 0, 0});
    // AwaitMore holds until the next step, so without another call the change is shown now.
    m_world.Step();
    EXPECT_TRUE(Draw());
    ExpectNear(At(0, 0), {0, 200, 0});
    Screen::ShowOnlyWhole(0);
}

}  // namespace
