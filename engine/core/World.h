#pragma once
// All that lives: the scene's roots, delayed calls, routines, and the frame's hooks. The application owns the
// one World and drives it; game code needs little more than Find and the clock.
#include <functional>
#include <string_view>
#include <vector>

#include "engine/core/SceneObject.h"

class World {
public:
    static constexpr double kFrame = 1.0 / 60;  // seconds of a step of logic
    static constexpr double kFixedStep = 1.0 / 50;

    World();
    ~World();  // destroys everything, with all hooks

    // An object anywhere, by name or by a path from any object: "Map", "UI Root/Camera". Shown ones come
    // first, then hidden ones; among them the oldest. Cheap enough to ask every time.
    static Ref<SceneObject> Find(std::string_view path);
    static const std::vector<SceneObject*>& Roots();

    // The clock. Game time follows the time scale; real time does not. Both stand still within a frame.
    static double Time();
    static double RealTime();
    static float FrameTime();      // game seconds of this step
    static float RealFrameTime();  // always kFrame
    static uint64_t FrameCount();
    static void SetTimeScale(double scale);

    // One step of logic, in the order of its parts. Input and finished downloads come before.
    void Step();

    // Destroys every root that is not kept.
    static void DropScene();
    // Tells all components that the application ends.
    void Quit();

private:
    friend class Component;
    friend class SceneObject;
    friend class Record;
    friend class CopyJob;
    friend void Destroy(Ref<Tracked>);
    struct State;
    static State& S();
    static RoutineHandle RunRoutine(Component& owner, Routine routine);
};
