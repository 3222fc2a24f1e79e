#include "engine/core/SceneObject.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

#include "engine/core/WorldState.h"

namespace {

// Cosine and sine in degrees, exact at the quarter turns that mirror and flip things.
std::pair<float, float> Turn(float degrees) {
    const float turn = std::fmod(degrees, 360.0f);
    if (turn == 0) return {1, 0};
    if (turn == 90 || turn == -270) return {0, 1};
    if (turn == 180 || turn == -180) return {-1, 0};
    if (turn == 270 || turn == -90) return {0, -1};
    const double radians = turn * (3.14159265358979323846 / 180);
    return {static_cast<float>(std::cos(radians)), static_cast<float>(std::sin(radians))};
}

}  // namespace

// --- Making

Ref<SceneObject> SceneObject::Create(std::string name, Ref<SceneObject> parent) {
    auto* object = new SceneObject(std::move(name));
    object->Attach(parent.Get());
    if (!object->m_isTemplate) World::S().Index(*object);
    object->UpdateActive();
    return object;
}

Ref<SceneObject> SceneObject::CreateTemplate(std::string name) {
    auto* object = new SceneObject(std::move(name));
    object->m_isTemplate = true;
    return object;
}

void SceneObject::Attach(SceneObject* parent) {
    m_parent = parent;
    if (parent) {
        m_isTemplate = parent->m_isTemplate;
        parent->m_children.push_back(this);
        CountChange();
    } else if (!m_isTemplate) {
        World::S().roots.push_back(this);
    }
}

void SceneObject::Detach() {
    CountChange();
    if (m_parent)
        std::erase(m_parent->m_children, this);
    else if (!m_isTemplate)
        std::erase(World::S().roots, this);
    m_parent = nullptr;
}

void SceneObject::SetName(std::string name) {
    if (name == m_name) return;
    if (!m_isTemplate && Alive()) World::S().Unindex(*this);
    m_name = std::move(name);
    CountChange();
    if (!m_isTemplate && Alive()) World::S().Index(*this);
}

std::string SceneObject::Path() const { return m_parent ? m_parent->Path() + "/" + m_name : m_name; }

// --- The tree

void SceneObject::SetParent(Ref<SceneObject> parent, Keep keep) {
    SceneObject* to = parent.Get();
    if (to == m_parent || !Alive()) return;
    if (to && to->IsBelow(*this)) {
        Log::Error(Path(), "can't hang below itself");
        return;
    }
    const Transform world = ToWorld();
    const Vec3 position = WorldPosition();
    Detach();
    Attach(to);
    if (keep == Keep::World) {
        SetWorldPosition(position);
        const Transform local = to ? world.Then(to->ToWorld().Inverse()) : world;
        const float x = Turn(m_rotation.y).first, y = Turn(m_rotation.x).first;
        if (m_rotation.z == 0 && x != 0 && y != 0) SetScale({local.a / x, local.d / y, m_scale.z});
    }
    Moved();
    UpdateActive();
    TellParentChange();
}

void SceneObject::TellParentChange() {
    for (size_t i = 0; i < m_components.size(); ++i) m_components[i]->OnParentChange();
    for (size_t i = 0; i < m_children.size(); ++i) m_children[i]->TellParentChange();
}

Ref<SceneObject> SceneObject::ChildAt(int index) const {
    return index >= 0 && index < ChildCount() ? m_children[index] : nullptr;
}

int SceneObject::Index() const {
    const auto& siblings = m_parent ? m_parent->m_children : World::Roots();
    return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void SceneObject::SetIndex(int index) {
    if (!m_parent) return;
    auto& siblings = m_parent->m_children;
    std::erase(siblings, this);
    siblings.insert(siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size())), this);
    CountChange();
}

bool SceneObject::IsBelow(const SceneObject& ancestor) const {
    for (const SceneObject* object = this; object; object = object->m_parent)
        if (object == &ancestor) return true;
    return false;
}

Ref<SceneObject> SceneObject::Child(std::string_view path) const {
    const auto slash = path.find('/');
    const auto name = path.substr(0, slash);
    for (SceneObject* child : m_children) {
        if (child->m_name != name) continue;
        if (slash == path.npos) return child;
        if (const auto found = child->Child(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

Ref<SceneObject> SceneObject::Find(std::string_view pathOrName) const {
    if (const auto found = Child(pathOrName)) return found;
    for (const SceneObject* child : m_children)
        if (const auto found = child->Find(pathOrName)) return found;
    return nullptr;
}

// --- Shown or hidden

void SceneObject::SetActive(bool active) {
    if (m_selfActive == active) return;
    m_selfActive = active;
    CountChange();
    UpdateActive();
}

void SceneObject::UpdateActive() {
    const bool active = Alive() && !m_isTemplate && m_selfActive && (!m_parent || m_parent->m_active);
    if (active == m_active) return;
    m_active = active;
    for (size_t i = 0; i < m_components.size(); ++i) m_components[i]->UpdateActive();
    for (size_t i = 0; i < m_children.size(); ++i) m_children[i]->UpdateActive();
}

// --- Components

Ref<Component> SceneObject::Add(const TypeInfo& type) {
    Component* component = type.Make();
    component->m_object = this;
    component->m_type = &type;
    m_components.push_back(component);
    if (m_isTemplate) return component;
    const Ref<Component> made = component;
    try {
        component->OnCreate();
    } catch (...) {
        Destroy(made);
        throw;
    }
    if (!made) return made;
    World::S().Enter(*component);
    component->UpdateActive();
    return made;
}

// --- Copying

// Builds the whole copy before any of it is told that it lives.
class CopyJob {
public:
    explicit CopyJob(bool forTemplate) : m_forTemplate(forTemplate) {}

    // Lists copy a row hundreds of times, so a small template could ask for gigabytes. Large copies leave
    // room for the small ones of everybody else.
    static void CheckRoom(const SceneObject& source) {
        constexpr size_t kMost = 500000;  // objects, their components and the like
        const size_t more = CountOf(source);
        if (World::State::CountTracked() + 10 * more > kMost)
            throw std::length_error(fmt::format("there is no room for {} more objects", more));
    }

    SceneObject* Clone(const SceneObject& source, std::string name) {
        auto* copy = new SceneObject(std::move(name));
        copy->m_isTemplate = m_forTemplate;
        copy->m_position = source.m_position;
        copy->m_scale = source.m_scale;
        copy->m_rotation = source.m_rotation;
        copy->m_selfActive = source.m_selfActive;
        if (!m_forTemplate) World::S().Index(*copy);
        m_map.Add(&source, copy);
        copy->m_components.reserve(source.m_components.size());
        for (const Component* component : source.m_components) {
            Component* made = component->Type().Make();
            made->m_object = copy;
            made->m_type = &component->Type();
            made->m_enabled = component->m_enabled;
            copy->m_components.push_back(made);
            m_map.Add(component, made);
            m_pairs.emplace_back(component, made);
        }
        copy->m_children.reserve(source.m_children.size());
        for (const SceneObject* child : source.m_children) Clone(*child, child->m_name)->Attach(copy);
        return copy;
    }

    void Finish(SceneObject& root) {
        m_map.Close();
        for (const auto& [source, copy] : m_pairs)
            for (const auto& field : source->Type().Fields()) field->Copy(*source, *copy, m_map);
        if (root.m_isTemplate) return;
        std::vector<Ref<Component>> made;
        for (const auto& [source, copy] : m_pairs) made.push_back(copy);
        const Ref<SceneObject> alive = &root;
        for (const auto& component : made) {
            if (!component) continue;  // the hook of another one destroyed it
            if (!Log::Guard(component->ClassText(), [&] { component->OnCreate(); }))
                Destroy(component);
            else if (component)
                World::S().Enter(*component);
        }
        if (alive) root.UpdateActive();
    }

private:
    static size_t CountOf(const SceneObject& object) {
        size_t count = 1 + object.m_components.size();
        for (const SceneObject* child : object.m_children) count += CountOf(*child);
        return count;
    }

    const bool m_forTemplate;
    CopyMap m_map;
    std::vector<std::pair<const Component*, Component*>> m_pairs;
};

Ref<SceneObject> SceneObject::Copy(Ref<SceneObject> parent, std::string name) const {
    CopyJob::CheckRoom(*this);
    CopyJob job(parent && parent->m_isTemplate);
    // The new parent may lie within this tree, so the copy is whole before it hangs there.
    SceneObject* copy = job.Clone(*this, name.empty() ? m_name + "(Clone)" : std::move(name));
    copy->Attach(parent.Get());
    const Ref<SceneObject> made = copy;
    job.Finish(*copy);
    return made;
}

void CopyMap::Close() { std::sort(m_ids.begin(), m_ids.end()); }

uint64_t CopyMap::Find(uint64_t id) const {
    const auto found = std::lower_bound(m_ids.begin(), m_ids.end(), std::pair{id, uint64_t{0}});
    return found != m_ids.end() && found->first == id ? found->second : id;
}

// --- Place

void SceneObject::SetPosition(Vec3 position) {
    if (m_position == position) return;
    m_position = position;
    Placed();
}

void SceneObject::SetScale(Vec3 scale) {
    if (m_scale == scale) return;
    m_scale = scale;
    Placed();
}

void SceneObject::SetRotation(Vec3 degrees) {
    if (m_rotation == degrees) return;
    m_rotation = degrees;
    Placed();
}

void SceneObject::Placed() {
    Moved();
    if (m_isLayer) return;
    for (SceneObject* above = m_parent; above; above = above->m_parent) {
        if (!above->m_isLayer) continue;
        ++above->m_movesWithin;
        return;
    }
}

void SceneObject::Moved() {
    if (m_stale) return;  // so is everything below
    m_stale = true;
    ++m_moves;
    for (SceneObject* child : m_children) child->Moved();
}

Transform SceneObject::ToParent() const {
    if (m_rotation == Vec3()) return {m_scale.x, 0, 0, m_scale.y, m_position.x, m_position.y};
    const auto [cosZ, sinZ] = Turn(m_rotation.z);
    const float x = m_scale.x * Turn(m_rotation.y).first, y = m_scale.y * Turn(m_rotation.x).first;
    return {cosZ * x, sinZ * x, -sinZ * y, cosZ * y, m_position.x, m_position.y};
}

const Transform& SceneObject::ToWorld() const {
    if (m_stale) {
        m_toWorld = m_parent ? ToParent().Then(m_parent->ToWorld()) : ToParent();
        m_stale = false;
    }
    return m_toWorld;
}

Vec3 SceneObject::WorldPosition() const {
    if (!m_parent) return m_position;
    return {m_parent->ToWorld().Point(m_position.XY()), m_position.z};
}

void SceneObject::SetWorldPosition(Vec3 position) {
    SetPosition(m_parent ? Vec3(m_parent->FromWorld(position.XY()), position.z) : position);
}

Vec2 SceneObject::FromWorld(Vec2 worldPoint) const { return ToWorld().Inverse().Point(worldPoint); }

// --- The end

void SceneObject::End(Component& component) {
    if (std::exchange(component.m_ending, true)) return;
    if (!m_isTemplate) {
        if (std::exchange(component.m_active, false))
            Log::Guard(component.ClassText(), [&] { component.OnDisable(); });
        Log::Guard(component.ClassText(), [&] { component.OnDestroy(); });
    }
    component.EndRefs();
    std::erase(m_components, &component);
    World::S().graveyard.push_back(&component);
}

void SceneObject::End() {
    if (std::exchange(m_ending, true)) return;
    for (int time = 0; time < 2; ++time) {  // then for what is added meanwhile
        for (Component* component : std::vector(m_components)) End(*component);
        for (SceneObject* child : std::vector(m_children)) child->End();
    }
    for (SceneObject* child : m_children)
        child->m_parent = nullptr;  // those whose own end asked for this one
    m_children.clear();
    if (!m_isTemplate) World::S().Unindex(*this);
    Detach();
    m_active = false;
    EndRefs();
    World::S().graveyard.push_back(this);
}

void Destroy(Ref<Tracked> target) {
    if (auto* object = dynamic_cast<SceneObject*>(target.Get()))
        object->End();
    else if (auto* component = dynamic_cast<Component*>(target.Get()))
        component->Object().End(*component);
    else if (auto* record = dynamic_cast<Record*>(target.Get()))
        record->End();
}
