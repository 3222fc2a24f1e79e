#pragma once
// A named place in a tree, with a position and components. Lookups answer with a Ref, which is empty when
// nothing is found.
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Math.h"
#include "engine/core/Type.h"

class SceneObject final : public Tracked {
public:
    // A new object, without a parent a root of the current scene.
    static Ref<SceneObject> Create(std::string name, Ref<SceneObject> parent = nullptr);
    // A model that is only copied from: its components are never told anything, and no search finds it.
    static Ref<SceneObject> CreateTemplate(std::string name);

    const std::string& Name() const { return m_name; }
    void SetName(std::string name);
    std::string Path() const;  // "UI Root/Camera"

    // --- The tree. New children come last.
    Ref<SceneObject> Parent() const { return m_parent; }
    enum class Keep { Local, World };  // which position survives a new parent
    void SetParent(Ref<SceneObject> parent, Keep keep = Keep::Local);
    const std::vector<SceneObject*>& Children() const { return m_children; }
    int ChildCount() const { return static_cast<int>(m_children.size()); }
    Ref<SceneObject> ChildAt(int index) const;  // empty out of range
    int Index() const;                          // among its siblings
    void SetIndex(int index);
    bool IsBelow(const SceneObject& ancestor) const;  // or the same
    // Goes up when children come, go, change their order, hide or show themselves, or get another name.
    uint32_t ChildChanges() const { return m_childChanges; }

    // A child by its path "A/B/C"; hidden ones count. The first of equal names wins.
    Ref<SceneObject> Child(std::string_view path) const;
    // The same, and failing that the nearest object of that very name at any depth.
    Ref<SceneObject> Find(std::string_view pathOrName) const;

    // --- Shown or hidden
    bool IsSelfActive() const { return m_selfActive; }
    bool IsActive() const { return m_active; }  // with all ancestors
    void SetActive(bool active);

    // Survives the loading of scenes. For roots; what hangs below survives with them.
    void KeepOnLoad() { m_keepOnLoad = true; }
    bool KeptOnLoad() const { return m_keepOnLoad; }

    // --- Components
    template <class T>
    Ref<T> Add();
    Ref<Component> Add(const TypeInfo& type);
    template <class T>
    Ref<T> Get() const;  // the first one that is a T
    template <class T>
    Ref<T> GetExact() const;  // the first one that is a T and nothing more special
    template <class T>
    Ref<T> GetOrAdd() {
        const Ref<T> found = Get<T>();
        return found ? found : Add<T>();
    }
    // On this object and below, itself first, then depth first.
    template <class T>
    Ref<T> GetBelow(bool withHidden = true) const;
    template <class T>
    std::vector<Ref<T>> GetAllBelow(bool withHidden = true) const;
    template <class T>
    Ref<T> GetAbove() const;  // on this object or the nearest ancestor that has one
    const std::vector<Component*>& Components() const { return m_components; }

    // A deep copy: fresh components with the described fields. What pointed into this tree points into the
    // copy. It becomes the last child of `parent` (or a root), keeps the local position, and is called name +
    // "(Clone)" unless a name is given.
    Ref<SceneObject> Copy(Ref<SceneObject> parent, std::string name = {}) const;

    // --- Place. Setting the present value does nothing.
    const Vec3& Position() const { return m_position; }
    void SetPosition(Vec3 position);
    const Vec3& Scale() const { return m_scale; }
    void SetScale(Vec3 scale);
    void SetScale(float scale) { SetScale({scale, scale, scale}); }
    const Vec3& Rotation() const { return m_rotation; }  // degrees; about y it mirrors, about z it turns
    void SetRotation(Vec3 degrees);

    Vec3 WorldPosition() const;
    void SetWorldPosition(Vec3 position);
    const Transform& ToWorld() const;       // from local points to world points
    Vec2 FromWorld(Vec2 worldPoint) const;  // into local points
    Transform ToParent() const;             // from local points to those of the parent
    // Goes up whenever this object may have moved in the world since ToWorld was last asked.
    uint32_t Moves() const { return m_moves; }
    // A layer counts how often something below it moves within it;
    // what lies below a further layer is that one's.
    void SetLayer(bool layer) { m_isLayer = layer; }
    uint32_t MovesWithin() const { return m_movesWithin; }

    bool Ending() const { return m_ending; }  // destroyed as a whole, or about to be

private:
    friend class Component;
    friend class World;
    friend void Destroy(Ref<Tracked>);
    friend class CopyJob;

    explicit SceneObject(std::string name) : m_name(std::move(name)) {}
    ~SceneObject() override = default;
    void Attach(SceneObject* parent);
    void Detach();
    void CountChange() {
        if (m_parent) ++m_parent->m_childChanges;
    }
    void UpdateActive();
    void TellParentChange();
    void Moved();
    void Placed();
    void End();
    void End(Component& component);

    std::string m_name;
    SceneObject* m_parent = nullptr;
    std::vector<SceneObject*> m_children;  // owned; destruction hands them to the World, which frees them
    std::vector<Component*> m_components;  // likewise
    Vec3 m_position, m_scale{1, 1, 1}, m_rotation;
    mutable Transform m_toWorld;
    mutable bool m_stale = true;  // m_toWorld is out of date; then it is for all below, too
    uint32_t m_moves = 0, m_movesWithin = 0, m_childChanges = 0;
    bool m_selfActive = true;
    bool m_active = false;
    bool m_keepOnLoad = false;
    bool m_isTemplate = false;
    bool m_isLayer = false;
    bool m_ending = false;
};

// Ends an object with all that hangs below it, one component, or a record. Its hooks run within the call, and
// every Ref to it reads as empty afterwards; the memory lives on until the frame is over, since methods may
// destroy their own object and go on. A second request, or one for nothing, is harmless.
void Destroy(Ref<Tracked> target);

template <class T>
Ref<T> SceneObject::Add() {
    return static_cast<T*>(Add(TypeOf<T>()).Get());
}

namespace detail {
template <class T>
T* As(Component* component) {
    if constexpr (std::is_final_v<T>)
        return &component->Type() == &TypeOf<T>() ? static_cast<T*>(component) : nullptr;
    else
        return dynamic_cast<T*>(component);
}
}  // namespace detail

template <class T>
Ref<T> SceneObject::Get() const {
    for (Component* component : m_components)
        if (T* found = detail::As<T>(component)) return found;
    return nullptr;
}

template <class T>
Ref<T> SceneObject::GetExact() const {
    for (Component* component : m_components)
        if (&component->Type() == &TypeOf<T>()) return static_cast<T*>(component);
    return nullptr;
}

template <class T>
Ref<T> SceneObject::GetBelow(bool withHidden) const {
    if (!withHidden && !m_active) return nullptr;
    if (const Ref<T> own = Get<T>()) return own;
    for (const SceneObject* child : m_children)
        if (const Ref<T> found = child->GetBelow<T>(withHidden)) return found;
    return nullptr;
}

template <class T>
std::vector<Ref<T>> SceneObject::GetAllBelow(bool withHidden) const {
    std::vector<Ref<T>> found;
    const auto visit = [&](const auto& self, const SceneObject& object) -> void {
        if (!withHidden && !object.m_active) return;
        for (Component* component : object.m_components)
            if (T* match = detail::As<T>(component)) found.push_back(match);
        for (const SceneObject* child : object.m_children) self(self, *child);
    };
    visit(visit, *this);
    return found;
}

template <class T>
Ref<T> SceneObject::GetAbove() const {
    for (const SceneObject* object = this; object; object = object->m_parent)
        if (const Ref<T> found = object->Get<T>()) return found;
    return nullptr;
}

template <class T>
Ref<T> detail::PartOf(Ref<SceneObject> object) {
    return object ? object->Get<T>() : nullptr;
}

template <class T>
Ref<T> Component::Get() const {
    return Object().Get<T>();
}
