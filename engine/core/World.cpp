/*
 * Drives one global state a frame at a time: Step moves the clocks, then runs due calls, routines,
 * starts and hooks, and ends with EndFrame. The lists hold raw pointers, so the graveyard is
 * deleted only after EndFrame has struck the dead off them. Loops that call game code work on a
 * copy or on a count taken beforehand, because such calls may add to the lists or destroy things.
 */
#include "engine/core/World.h"

#include <algorithm>

#include "engine/core/WorldState.h"

World::State& World::S() {
    static auto* state = new State;  // outlives every static object
    return *state;
}

World::World() {
    State& s = S();
    s.time = s.realTime = s.fixedTime = 0;
    s.timeScale = 1;
    s.frameCount = 0;
}

World::~World() {
    // These loops rely on Destroy taking the object out of its list; otherwise they would not end.
    State& s = S();
    while (!s.roots.empty()) Destroy(s.roots.back());
    while (!s.records.empty()) Destroy(s.records.back());
    s.delayed.clear();
    s.routines.clear();
    s.EndFrame();
}

Ref<SceneObject> World::Find(std::string_view path) {
    // "UI Root/Camera" looks up "UI Root" in the index and asks each object of that name for the
    // child "Camera". Without a slash, substr takes the whole text as the name.
    const auto slash = path.find('/');
    const auto& byName = S().byName;
    const auto found = byName.find(std::string(path.substr(0, slash)));
    if (found == byName.end()) return nullptr;
    Ref<SceneObject> hidden;
    for (SceneObject* candidate : found->second) {
        const Ref<SceneObject> match =
            slash == path.npos ? candidate : candidate->Child(path.substr(slash + 1));
        if (!match) continue;
        // A shown match ends the search; the first hidden one is kept in case none is shown.
        if (match->IsActive()) return match;
        if (!hidden) hidden = match;
    }
    return hidden;
}

const std::vector<SceneObject*>& World::Roots() { return S().roots; }
double World::Time() { return S().time; }
double World::RealTime() { return S().realTime; }
float World::FrameTime() { return static_cast<float>(kFrame * S().timeScale); }
float World::RealFrameTime() { return static_cast<float>(kFrame); }
uint64_t World::FrameCount() { return S().frameCount; }
void World::SetTimeScale(double scale) { S().timeScale = std::max(scale, 0.0); }

void World::Step() {
    State& s = S();
    ++s.frameCount;
    s.realTime += kFrame;
    s.time += kFrame * s.timeScale;
    s.RunDelayed();
    s.RunRoutines();
    s.RunStarts();
    // Game time is saved up and spent in fixed steps. At scale 1 the first frame saves 0.0167,
    // less than 0.02, and runs nothing; the second has 0.0333, runs once and keeps 0.0133. At
    // scale 3 a frame adds 0.05 and runs twice.
    for (s.fixedTime += kFrame * s.timeScale; s.fixedTime >= kFixedStep; s.fixedTime -= kFixedStep)
        s.RunHooks(s.fixed, &Component::OnFixedStep);
    s.RunHooks(s.frame, &Component::OnFrame);
    s.RunStarts();  // what was made in this frame is arranged before it is drawn
    s.RunHooks(s.late, &Component::OnLateFrame);
    s.EndFrame();
}

void World::DropScene() {
    // A copy, since destroying a root changes the list; one that ended along with an earlier root
    // is skipped by Alive.
    const auto roots = S().roots;
    for (SceneObject* root : roots)
        if (root->Alive() && !root->KeptOnLoad()) Destroy(root);
}

void World::Quit() {
    // Collected as Refs before the first call, so that a component destroyed by another's OnQuit
    // is found null and passed over.
    std::vector<Ref<Component>> all;
    for (SceneObject* root : S().roots)
        for (const auto& component : root->GetAllBelow<Component>()) all.push_back(component);
    for (const auto& component : all)
        if (component) Log::Guard(component->ClassText(), [&] { component->OnQuit(); });
}

RoutineHandle World::RunRoutine(Component& owner, Routine routine) {
    // The handle and the kept routine share this flag: clearing it ends the routine, and it is
    // false at once if nothing is left to run.
    auto going = std::make_shared<bool>(true);
    // The first part runs at once; only what has to wait is kept.
    if (Log::Guard(owner.ClassText(), [&] { *going = routine.Advance(); }) && *going && owner.Alive())
        S().routines.push_back({&owner, std::move(routine), going});
    else
        *going = false;
    return RoutineHandle(std::move(going));
}

void World::State::Unindex(SceneObject& object) {
    const auto found = byName.find(object.Name());
    if (found == byName.end()) return;
    auto& list = found->second;
    // The newest is tried first; otherwise the search starts from the oldest, so both ends are
    // found quickly.
    const auto place =
        list.back() == &object ? std::prev(list.end()) : std::find(list.begin(), list.end(), &object);
    if (place == list.end()) return;
    list.erase(place);
    // No empty list may stay behind, since back() above needs an entry.
    if (list.empty()) byName.erase(found);
}

void World::State::Enter(Component& component) {
    const TypeInfo& type = component.Type();
    if (type.Has(TypeInfo::Frame)) frame.push_back(&component);
    if (type.Has(TypeInfo::LateFrame)) late.push_back(&component);
    if (type.Has(TypeInfo::FixedStep)) fixed.push_back(&component);
}

void World::State::RunDelayed() {
    std::vector<std::pair<double, uint64_t>> due;
    // The small allowance keeps rounding in the summed time from putting a call off by a frame.
    // Calls due at the same time run by their order number.
    for (const auto& entry : delayed)
        if (entry.due <= time + 1e-9) due.emplace_back(entry.due, entry.order);
    std::sort(due.begin(), due.end());
    for (const auto& [when, order] : due) {
        // An earlier call may have cancelled this one.
        const auto entry =
            std::find_if(delayed.begin(), delayed.end(), [&](const auto& d) { return d.order == order; });
        if (entry == delayed.end()) continue;
        // Copied, because the entry may be erased here, and the call itself may change the list.
        const Callback call = entry->call;
        const bool alive = static_cast<bool>(entry->owner);
        // Counted from when it was due, not from now, so the rhythm holds: due at 1.0 and
        // repeating after 0.5, it is next due at 1.5. However late it is, it runs once per pass.
        if (alive && entry->every > 0)
            entry->due += entry->every;
        else
            delayed.erase(entry);
        if (alive) call();
    }
}

void World::State::RunRoutines() {
    const size_t count = routines.size();  // those started meanwhile have had their turn
    for (size_t i = 0; i < count; ++i) {
        Running& running = routines[i];
        if (!*running.going) continue;
        if (!running.owner) {
            *running.going = false;
            continue;
        }
        // Stays false if Advance doesn't return, which ends the routine.
        bool more = false;
        Log::Guard(running.owner->ClassText(), [&] { more = running.routine.Advance(); });
        if (!more) *running.going = false;
    }
    std::erase_if(routines, [](const Running& running) { return !*running.going; });
}

void World::State::RunStarts() {
    // The list is emptied first, so components that ask during these starts wait for the next
    // pass.
    const auto starting = std::exchange(toStart, {});
    for (Component* component : starting) {
        component->m_waitsForStart = false;
        if (!component->Alive() || !component->m_active) continue;  // asks again when it is shown
        component->m_started = true;
        if (component->Type().Has(TypeInfo::Start))
            Log::Guard(component->ClassText(), [&] { component->OnStart(); });
    }
}

void World::State::RunHooks(std::vector<Component*>& components, void (Component::*hook)()) {
    // Hooks may add components, which can move the vector's storage: hence the index, and the
    // count that leaves newcomers to the next pass.
    const size_t count = components.size();
    for (size_t i = 0; i < count; ++i) {
        Component* component = components[i];
        if (!component->m_active || !component->m_started) continue;
        Log::Guard(component->ClassText(), [&] { (component->*hook)(); });
    }
}

void World::State::EndFrame() {
    if (graveyard.empty()) return;
    const auto dead = [](const Component* component) { return !component->Alive(); };
    // Has to come before the deletion below, since the test reads the components themselves.
    for (auto* list : {&toStart, &frame, &late, &fixed}) std::erase_if(*list, dead);
    std::erase_if(delayed, [](const Delayed& entry) { return !entry.owner; });
    std::erase_if(routines, [](const Running& running) { return !running.owner; });
    for (Tracked* target : std::exchange(graveyard, {})) delete target;
}
