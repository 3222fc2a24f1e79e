/*
 * Checks how panels gather the widgets below them, in which order both are drawn, and when a
 * panel's vertices are built anew. The fixture puts a Stage on a root object; tests hang panels
 * and boxes below it, change them, and look at Panel::InOrder() or at what Build() leaves in
 * Built(). Boxes are told apart by the red byte of their colour.
 */
#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Stage.h"
#include "engine/draw/TextureWidget.h"

namespace {

class Panels : public testing::Test {
protected:
    Panels() { m_root->Add<Stage>(); }

    Ref<Panel> MakePanel(const char* name, int depth, Ref<SceneObject> parent = nullptr) {
        const auto panel = SceneObject::Create(name, parent ? parent : m_root)->Add<Panel>();
        panel->SetDepth(depth);
        return panel;
    }
    static Ref<TextureWidget> MakeBox(Ref<SceneObject> parent, Color color, int depth = 0) {
        const auto box = SceneObject::Create("Box", parent)->Add<TextureWidget>();
        box->SetColor(color);
        box->SetDepth(depth);
        return box;
    }
    static std::string Order() {
        std::string names;
        for (const Panel* panel : Panel::InOrder()) names += panel->Object().Name();
        return names;
    }
    // The red bytes of what a panel draws, in order.
    static std::vector<int> Reds(Ref<Panel> panel) {
        panel->Build();
        std::vector<int> reds;
        // A quad has four corners of one colour, so every fourth vertex stands for a box; red is
        // the lowest byte.
        for (size_t i = 0; i < panel->Built().vertices.size(); i += 4)
            reds.push_back(static_cast<int>(panel->Built().vertices[i].color & 0xFF));
        return reds;
    }
    // How many of the panels had to be built again.
    static int BuildAll() { return static_cast<int>(std::ranges::count_if(Panel::InOrder(), &Panel::Build)); }
    static Color Red(int red) { return Color::Bytes(red, 0, 0); }

    // Declared before m_root, so that it exists when the root object is created and goes after it.
    World m_world;
    Ref<SceneObject> m_root = SceneObject::Create("Root");
};

using Numbers = std::vector<int>;

TEST_F(Panels, AreOrderedByStageThenDepthThenAge) {
    const auto forms = SceneObject::Create("Forms");
    forms->Add<Stage>()->SetOrder(1);
    MakePanel("F", -5, forms);
    const auto a = MakePanel("A", 7);
    MakePanel("B", -137000);
    MakePanel("C", 7, &a->Object());
    MakePanel("D", 2, &a->Object());  // sorts by its own depth, not that of the panel around it
    // F comes last despite its depth of -5, since the order of its stage counts first. A and C
    // share 7, and A is older.
    EXPECT_EQ(Order(), "BDACF");
    a->SetDepth(8);
    EXPECT_EQ(Order(), "BDCAF");
    MakePanel("E", 9);
    // The lift raises A from 8 to 13, C from 7 to 12 and D from 2 to 7, so E with 9 falls between
    // D and C.
    a->SetLift(5);
    EXPECT_EQ(Order(), "BDECAF");  // with those within it
    m_root->SetActive(false);
    EXPECT_EQ(Order(), "F");
}

TEST_F(Panels, WidgetsAreDrawnByDepthThenAge) {
    const auto panel = MakePanel("A", 0);
    MakeBox(&panel->Object(), Red(1));
    const auto second = MakeBox(&panel->Object(), Red(2));
    MakeBox(&panel->Object(), Red(3), -4);
    EXPECT_EQ(Reds(panel), (Numbers{3, 1, 2}));
    // Now 2 and 3 share the depth -4, and 2 goes first as the older.
    second->SetDepth(-4);
    EXPECT_EQ(Reds(panel), (Numbers{2, 3, 1}));
    second->SetAlpha(0);
    EXPECT_EQ(Reds(panel), (Numbers{3, 1}));
    Destroy(second);
    EXPECT_EQ(Reds(panel), (Numbers{3, 1}));
}

TEST_F(Panels, AreBuiltOnlyWhenSomethingOnThemChanged) {
    const auto map = MakePanel("Map", 0);
    MakeBox(&map->Object(), Red(1));
    const auto figure = MakePanel("Figure", 0, &map->Object());
    const auto body = SceneObject::Create("Body", &figure->Object());
    const auto box = MakeBox(body, Red(2));
    EXPECT_EQ(BuildAll(), 2);
    EXPECT_EQ(BuildAll(), 0);

    // Place, depth and alpha of the panel itself aren't part of its vertices, so changing them
    // costs no build; moving something within it does.
    figure->Object().SetPosition({10, 20});
    figure->SetDepth(-20);
    figure->SetAlpha(0.5f);
    EXPECT_EQ(BuildAll(), 0);
    body->SetPosition({3, 0});
    EXPECT_EQ(BuildAll(), 1);
    // The box is 100 wide and high by default, so its middle at 3 gives -47 to 53.
    EXPECT_EQ(figure->Bounds(), (Rect{-47, -50, 53, 50}));
    box->SetColor(Red(2));  // what it was
    EXPECT_EQ(BuildAll(), 0);
    box->SetSize(10, 10);
    EXPECT_EQ(BuildAll(), 1);
    map->Object().SetPosition({10, 20});
    EXPECT_EQ(BuildAll(), 0);
}

TEST_F(Panels, WidgetsBelongToTheNearestOneAbove) {
    const auto outer = MakePanel("Outer", 0), other = MakePanel("Other", 0);
    const auto group = SceneObject::Create("Group", &outer->Object());
    const auto box = MakeBox(group, Red(1));
    EXPECT_EQ(box->GetPanel(), outer);

    // A panel put in between takes over the widgets below it; destroying it gives them back to the
    // next one above.
    const auto inner = group->Add<Panel>();
    EXPECT_EQ(box->GetPanel(), inner);
    EXPECT_EQ(Reds(outer), Numbers{});
    EXPECT_EQ(Reds(inner), Numbers{1});
    EXPECT_EQ(inner->Outer(), outer);
    const auto innermost = MakePanel("Innermost", 0, group);
    EXPECT_EQ(innermost->Outer(), inner);

    Destroy(inner);
    EXPECT_EQ(innermost->Outer(), outer);
    Destroy(innermost);
    EXPECT_EQ(box->GetPanel(), outer);
    EXPECT_EQ(Reds(outer), Numbers{1});

    group->SetParent(&other->Object());
    EXPECT_EQ(Reds(outer), Numbers{});
    EXPECT_EQ(Reds(other), Numbers{1});
    Destroy(&other->Object());
    m_world.Step();
    EXPECT_EQ(Order(), "Outer");
}

TEST_F(Panels, AlphaAndClippingReachThePanelsWithin) {
    const auto outer = MakePanel("Outer", 0), inner = MakePanel("Inner", 0, &outer->Object());
    outer->SetAlpha(0.5f);
    inner->SetAlpha(0.5f);
    EXPECT_EQ(inner->FullAlpha(), 0.25f);

    outer->SetClips(true);
    outer->SetClipSize({100, 100});
    // The clip is 100 by 100 around (0, -50), so it reaches from -100 to 0 in y. It is measured in
    // the outer panel's space, wherever the inner one lies.
    outer->SetClipOffset({0, -50});
    inner->Object().SetPosition({500, 0});
    const Transform& toWorld = outer->Object().ToWorld();
    EXPECT_TRUE(inner->ShowsPoint(toWorld.Point({49, -99})));
    EXPECT_FALSE(inner->ShowsPoint(toWorld.Point({49, 1})));
}

TEST_F(Panels, FewWidgetsDontFillTheMemory) {
    auto sheet = std::make_shared<Atlas::Sheet>();
    sheet->texture = Texture::Create(1, 1);
    sheet->pictures.push_back({.name = "Dot", .width = 1, .height = 1});
    sheet->pictures.push_back({.name = "Thread", .width = 1, .height = 8000});
    sheet->BuildIndex();
    const auto atlas = SceneObject::Create("Atlas")->Add<Atlas>();
    atlas->SetSheet(sheet);
    const auto addTiles = [&](Ref<Panel> panel, const char* picture, int width, int height) {
        const auto sprite = SceneObject::Create("Tiles", &panel->Object())->Add<Sprite>();
        sprite->SetAtlas(atlas);
        sprite->SetPicture(picture);
        sprite->SetKind(SpriteKind::Tiled);
        sprite->SetSize(width, height);
    };
    const auto threads = MakePanel("T", 0);
    // The area is that of 125 whole tiles, but a picture 8000 high in a strip 1 high needs a
    // million cut ones. The sprite settles for one quad.
    addTiles(threads, "Thread", 1000000, 1);  // few whole tiles, and many parts
    EXPECT_EQ(Reds(threads).size(), 1u);
    for (int i = 0; i < 3; ++i) {
        const auto panel = MakePanel("P", 0);
        // Ten sprites of 10000 tiles make 100000 quads a panel and 300000 for the three; about
        // 140000 are built in all.
        for (int j = 0; j < 10; ++j) addTiles(panel, "Dot", 100, 100);
    }
    BuildAll();
    size_t corners = 0;
    for (const Panel* panel : Panel::InOrder()) corners += panel->Built().vertices.size();
    EXPECT_NEAR(double(corners) / 4, 140000, 10000);

    // Once something else has gone, there is room for what was left out.
    Panel* const last = Panel::InOrder().back();
    const size_t before = last->Built().vertices.size();
    Panel::InOrder()[1]->Object().SetActive(false);
    // The last panel hasn't changed itself, so the loop also calls RenewOne and lets time pass
    // until it is built again with more.
    for (int i = 0; i < 130; ++i) m_world.Step(), Panel::RenewOne(), BuildAll();
    EXPECT_GT(last->Built().vertices.size(), before);
}

}  // namespace
