/*
 * Checks that the camera follows a figure but stops at the edges of the ground, that the forms
 * move along with it, and that isInScreen judges rectangles by where the camera then stands.
 */
#include <gtest/gtest.h>

#include "client/base/app/CCameraManager.h"
#include "client/base/app/QZ.h"
#include "engine/core/World.h"
#include "engine/draw/Screen.h"

namespace {

TEST(CameraManager, FollowsAFigureAsFarAsTheMapReaches) {
    const World world;
    const auto camera = SceneObject::Create("Camera", SceneObject::Create("UI Root"));
    const auto forms = SceneObject::Create("UI Root_Form");
    const auto map = SceneObject::Create("Map");
    const auto figure = SceneObject::Create("Role", map);
    const auto manager = map->Add<CCameraManager>();
    map->SetPosition({7, 9});

    // Half a screen, the distance the camera keeps from the edges of a large ground: a figure at
    // (10, -10) leaves it at (x, -y).
    const float x = static_cast<float>(Screen::Width()) / 2, y = static_cast<float>(Screen::Height()) / 2;
    const Rect large{0, -3000, 5000, 0}, small{0, -100, 100, 0};
    const struct {
        Rect ground;
        Vec2 figure, seen;
    } kCases[] = {
        {large, {2000, -1500}, {2000, -1500}},
        {large, {10, -10}, {x, -y}},
        {large, {4990, -2990}, {5000 - x, -3000 + y}},
        {small, {50, -50}, {x, -100 + y}},  // its left and lower edges are in sight
    };
    for (const auto& [ground, at, seen] : kCases) {
        figure->SetPosition(at);
        manager->AdjCamera(*figure, ground);
        // Figure and ground are given relative to the map, the camera in world coordinates: (2000,
        // -1500) becomes (2007, -1491).
        EXPECT_EQ(camera->WorldPosition().XY(), (seen + Vec2{7, 9}));
        EXPECT_EQ(forms->WorldPosition().XY(), camera->WorldPosition().XY());
        EXPECT_TRUE(QZ::isInScreen({seen.x + x, seen.y, seen.x + x + 1, seen.y + 1}));
        EXPECT_FALSE(QZ::isInScreen({seen.x + x + 20, seen.y, seen.x + x + 30, seen.y + 1}));
    }
}

}  // namespace
