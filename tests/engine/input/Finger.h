/*
 * Sets up a small scene for input tests and plays pointer events into it. Feed hands an event to
 * Input, and Frames lets Input take it up and then steps the world; Press, MoveTo and Release do
 * both, so a Tap takes two frames. Tests that count frames between taps rely on that.
 */
#pragma once
// A screen of 800 × 450 pixels, each a design unit, with 0,0 in its middle, and a finger to tap it with.
#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Stage.h"
#include "engine/draw/TextureWidget.h"
#include "engine/input/Collider.h"
#include "engine/input/Input.h"

class FingerTest : public testing::Test {
protected:
    FingerTest() {
        Screen::SetPixelSize(800, 450);
        Input::Reset();
        SceneObject::Create("Camera")->Add<Camera>();
        m_stage->Add<Stage>();
        m_panel->Add<Panel>();
    }

    // A box that takes taps.
    static Ref<SceneObject> Box(std::string name, Vec2 at, Vec2 size, Ref<SceneObject> parent,
                                int depth = 0) {
        const auto box = SceneObject::Create(std::move(name), parent);
        box->SetPosition(at);
        const auto widget = box->Add<TextureWidget>();
        widget->SetSize(RoundEven(size.x), RoundEven(size.y));
        widget->SetDepth(depth);
        box->Add<Collider>();
        return box;
    }
    Ref<SceneObject> Box(std::string name, Vec2 at = {}, Vec2 size = {100, 100}, int depth = 0) {
        return Box(std::move(name), at, size, m_panel, depth);
    }

    void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            // Input comes first, so that the step already sees what the event has changed.
            Input::BeginFrame();
            m_world.Step();
        }
    }
    static void Feed(Input::Phase phase, Vec2 at, int finger = 0) {
        // Pixels count from the top left and downwards: 0,50 becomes 400,175.
        Input::FeedPointer(finger, phase, {400 + at.x, 225 - at.y});
    }
    void Press(Vec2 at, int finger = 0) {
        Feed(Input::Phase::Began, at, finger);
        Frames(1);
    }
    void MoveTo(Vec2 at, int finger = 0) {
        Feed(Input::Phase::Moved, at, finger);
        Frames(1);
    }
    void Release(Vec2 at, int finger = 0) {
        Feed(Input::Phase::Ended, at, finger);
        Frames(1);
    }
    void Tap(Vec2 at, int finger = 0) {
        Press(at, finger);
        Release(at, finger);
    }

    // Members are made in this order: the world before any object, and the stage before the panel
    // that hangs on it.
    World m_world;
    Ref<SceneObject> m_stage = SceneObject::Create("Stage"), m_panel = SceneObject::Create("Panel", m_stage);
};
