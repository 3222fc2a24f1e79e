#pragma once
// What the World keeps. Only the object core includes this.
#include <deque>
#include <unordered_map>

#include "engine/core/Record.h"
#include "engine/core/World.h"

struct World::State {
    struct Delayed {
        uint64_t order;
        Ref<Component> owner;
        Callback call;
        double due;
        double every;  // 0 for a single call
    };
    struct Running {
        Ref<Component> owner;
        Routine routine;
        std::shared_ptr<bool> going;
    };

    std::vector<SceneObject*> roots;
    // Live objects, oldest first. They mostly end in that order, which a deque does at once.
    std::unordered_map<std::string, std::deque<SceneObject*>> byName;

    std::vector<Component*> toStart, frame, late, fixed;  // the dead are sorted out at the end of the frame
    std::vector<Delayed> delayed;
    uint64_t delayedOrder = 0;
    std::deque<Running> routines;  // a deque, since a routine may start others while it runs

    std::vector<Record*> records;
    std::vector<Tracked*> graveyard;

    double time = 0, realTime = 0, timeScale = 1, fixedTime = 0;
    uint64_t frameCount = 0;

    void Index(SceneObject& object) { byName[object.Name()].push_back(&object); }
    void Unindex(SceneObject& object);
    static size_t CountTracked();      // objects, components and records, with those of templates
    void Enter(Component& component);  // takes note of the hooks that its type uses
    void RunDelayed();
    void RunRoutines();
    void RunStarts();
    void RunHooks(std::vector<Component*>& components, void (Component::*hook)());
    void EndFrame();
};
