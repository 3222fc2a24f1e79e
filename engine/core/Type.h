#pragma once
// Component types describe themselves once: the fields that a template may set
// and a copy takes over, and the methods that may be bound by name.
// The template reader, the copier and the inspector work from that description.
//
//   void Label::Describe(Description<Label>& type) {
//       type.Base<Widget>();
//       type.Field("text", &Label::Text, &Label::SetText);
//       type.Field("size", &Label::m_fontSize);
//       type.Method("Refresh", &Label::Refresh);
//   }
//   static const TypeName<Label> kName("label");
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Value.h"

class Component;
class TypeInfo;

class FieldInfo {
public:
    explicit FieldInfo(std::string name) : m_name(std::move(name)) {}
    virtual ~FieldInfo() = default;

    const std::string& Name() const { return m_name; }
    // Takes the text of a template; throws std::invalid_argument when it makes no sense.
    virtual void Read(Component& to, std::string_view text, const ValueSource& source) const = 0;
    virtual std::string Write(const Component& from) const = 0;
    virtual void Copy(const Component& from, Component& to, const CopyMap& copies) const = 0;

private:
    std::string m_name;
};

// A method bound by name gets the object that reports, and takes it or not.
using NamedMethod = std::function<void(Component&, Ref<SceneObject>)>;

class TypeInfo {
public:
    enum Hook : unsigned { Start = 1, Frame = 2, LateFrame = 4, FixedStep = 8 };

    const std::string& Name() const { return m_name; }
    bool Has(Hook hook) const { return m_hooks & hook; }
    bool CanMake() const { return m_make != nullptr; }  // not abstract
    Component* Make() const { return m_make(); }

    const FieldInfo* Field(std::string_view name) const;
    const NamedMethod* Method(std::string_view name) const;
    std::span<const std::shared_ptr<const FieldInfo>> Fields() const {
        return m_fields;
    }  // with those of the bases

    // By the name under which it was announced to templates,
    // or that of its class. Nothing when nobody knows it.
    static const TypeInfo* Find(std::string_view name);

private:
    template <class T>
    friend class Description;
    template <class T>
    friend const TypeInfo& TypeOf();
    template <class T>
    friend class TypeName;
    static void Announce(std::string name, const TypeInfo& (*type)());

    std::string m_name;
    unsigned m_hooks = 0;
    Component* (*m_make)() = nullptr;
    std::vector<std::shared_ptr<const FieldInfo>> m_fields;
    std::unordered_map<std::string, NamedMethod> m_methods;
};

// The name of a class as the code writes it.
std::string ClassName(const std::type_info& type);

template <class T>
const TypeInfo& TypeOf();

template <class T>
class Description {
public:
    explicit Description(TypeInfo& type) : m_type(type) {}

    template <class B>
    void Base() {
        const TypeInfo& base = TypeOf<B>();
        m_type.m_fields.insert(m_type.m_fields.begin(), base.m_fields.begin(), base.m_fields.end());
        m_type.m_methods.insert(base.m_methods.begin(), base.m_methods.end());
    }

    template <class V, class C>
    void Field(std::string name, V C::* member) {
        AddField<V>(
            std::move(name), [member](const T& from) -> const V& { return from.*member; },
            [member](T& to, V value) { to.*member = std::move(value); });
    }
    // `changed` runs after each setting.
    template <class V, class C, class D>
    void Field(std::string name, V C::* member, void (D::*changed)()) {
        AddField<V>(
            std::move(name), [member](const T& from) -> const V& { return from.*member; },
            [member, changed](T& to, V value) {
                to.*member = std::move(value);
                (to.*changed)();
            });
    }
    template <class V, class C, class D, class P>
    void Field(std::string name, V (C::*get)() const, void (D::*set)(P)) {
        AddField<std::decay_t<V>>(
            std::move(name), [get](const T& from) -> V { return (from.*get)(); },
            [set](T& to, std::decay_t<V> value) { (to.*set)(std::move(value)); });
    }

    template <class C>
    void Method(std::string name, void (C::*method)()) {
        m_type.m_methods[std::move(name)] = [method](Component& on, Ref<SceneObject>) {
            (static_cast<T&>(on).*method)();
        };
    }
    template <class C>
    void Method(std::string name, void (C::*method)(Ref<SceneObject>)) {
        m_type.m_methods[std::move(name)] = [method](Component& on, Ref<SceneObject> reporter) {
            (static_cast<T&>(on).*method)(reporter);
        };
    }

private:
    template <class V, class Get, class Set>
    void AddField(std::string name, Get get, Set set) {
        struct Typed final : FieldInfo {
            Typed(std::string n, Get g, Set s) : FieldInfo(std::move(n)), get(g), set(s) {}
            void Read(Component& to, std::string_view text, const ValueSource& source) const override {
                ReadValue<V>(text, source, [this, ref = Ref<Component>(&to)](V value) {
                    if (ref) set(static_cast<T&>(*ref), std::move(value));
                });
            }
            std::string Write(const Component& from) const override {
                return WriteValue<V>(get(static_cast<const T&>(from)));
            }
            void Copy(const Component& from, Component& to, const CopyMap& copies) const override {
                set(static_cast<T&>(to), CopyValue(get(static_cast<const T&>(from)), copies));
            }
            Get get;
            Set set;
        };
        m_type.m_fields.push_back(std::make_shared<Typed>(std::move(name), get, set));
    }

    TypeInfo& m_type;
};

// Whether T puts something in the place of a hook of Component.
// A private one counts: nobody else may name it.
#define ENGINE_OVERRIDES(T, Hook) \
    (!requires { requires std::same_as<decltype(&T::Hook), void (Component::*)()>; })

template <class T>
const TypeInfo& TypeOf() {
    static const TypeInfo type = [] {
        TypeInfo info;
        info.m_name = ClassName(typeid(T));
        if constexpr (ENGINE_OVERRIDES(T, OnStart)) info.m_hooks |= TypeInfo::Start;
        if constexpr (ENGINE_OVERRIDES(T, OnFrame)) info.m_hooks |= TypeInfo::Frame;
        if constexpr (ENGINE_OVERRIDES(T, OnLateFrame)) info.m_hooks |= TypeInfo::LateFrame;
        if constexpr (ENGINE_OVERRIDES(T, OnFixedStep)) info.m_hooks |= TypeInfo::FixedStep;
        if constexpr (!std::is_abstract_v<T>) info.m_make = []() -> Component* { return new T; };
        if constexpr (requires(Description<T>& d) { T::Describe(d); }) {
            Description<T> description(info);
            T::Describe(description);
        }
        return info;
    }();
    return type;
}

// Makes a type known to templates, under a short name of its own or under that of its class.
template <class T>
class TypeName {
public:
    explicit TypeName(std::string name = ClassName(typeid(T))) {
        TypeInfo::Announce(std::move(name), &TypeOf<T>);
    }
};
