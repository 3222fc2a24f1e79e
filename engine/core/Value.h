#pragma once
// Values as templates write them: numbers, texts, points "10,20", colours "FF8000" or "FF8000C0", names of
// choices, paths to other objects, and "Class.Method" for what a button does.
#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/core/Callback.h"
#include "engine/core/Math.h"

class ResourceSource;

// Where a value stands, and what it may refer to. Objects that a text names may not exist yet, so whoever
// reads a tree collects what is to be done when it is whole.
class ValueSource {
public:
    virtual ~ValueSource() = default;
    virtual const ResourceSource& Resources() const = 0;  // for atlases, pictures and sounds by name
    virtual Ref<SceneObject> Owner() const = 0;           // the object that carries the component
    virtual void WhenWhole(std::function<void()> step) const = 0;
    virtual std::string Place() const = 0;  // file and line, for messages
};

// The names of a choice in templates, in the order of its values:
//   ENGINE_ENUM(Overflow, "shrink", "clamp");
template <class E>
struct EnumNames;
#define ENGINE_ENUM(E, ...)                                         \
    template <>                                                     \
    struct EnumNames<E> {                                           \
        static constexpr std::string_view values[] = {__VA_ARGS__}; \
    }

namespace detail {
[[noreturn]] void BadValue(std::string_view text, std::string_view wanted);
bool ReadBool(std::string_view text);
double ReadNumber(std::string_view text);
long long ReadInteger(std::string_view text, long long least, long long most);
Vec3 ReadPoint(std::string_view text);
Color ReadColor(std::string_view text);
std::string WriteNumber(double value);
std::string WriteColor(Color color);
Ref<SceneObject> ReadObject(std::string_view path, const ValueSource& source);
std::string WritePath(Ref<SceneObject> object);
template <class T>
Ref<T> PartOf(Ref<SceneObject> object);  // with SceneObject.h
Callback ReadCallback(std::string_view text, const ValueSource& source);

// A method bound by name takes no more than the object that reports, whatever else an action carries.
template <class... Args>
struct NamedAction final : Action<Args...>::Call {
    explicit NamedAction(Callback aCall) : call(std::move(aCall)) { this->target = call.Target(); }
    void Run(Args...) const override { call(); }
    NamedAction* Copied(const CopyMap& copies) const override { return new NamedAction(call.Copied(copies)); }
    Callback call;
};
template <class... Args>
void AddCallback(ActionList<Args...>& list, Callback call) {
    if constexpr (sizeof...(Args) == 0)
        list.Add(std::move(call));
    else
        list.Add(Action<Args...>(new NamedAction<Args...>(std::move(call))));
}
}  // namespace detail

// References to things that a text names otherwise than by a path, such as atlases.
template <class V>
inline constexpr bool kReadsItself = false;

// Types of other folders join in by an overload of these two, found by their argument:
//   void ReadValueOf(std::string_view text, const ValueSource&, const std::function<void(T)>& set);
//   std::string WriteValueOf(const T&);
template <class V, class Set>
void ReadValue(std::string_view text, const ValueSource& source, Set set) {
    if constexpr (std::is_same_v<V, bool>) {
        set(detail::ReadBool(text));
    } else if constexpr (std::is_enum_v<V>) {
        int index = 0;
        for (const auto name : EnumNames<V>::values) {
            if (name == text) return set(static_cast<V>(index));
            ++index;
        }
        detail::BadValue(text, "one of its names");
    } else if constexpr (std::is_integral_v<V>) {
        set(static_cast<V>(detail::ReadInteger(text, std::numeric_limits<V>::min(),
                                               static_cast<long long>(std::numeric_limits<V>::max()))));
    } else if constexpr (std::is_floating_point_v<V>) {
        set(static_cast<V>(detail::ReadNumber(text)));
    } else if constexpr (std::is_same_v<V, std::string>) {
        set(std::string(text));
    } else if constexpr (std::is_same_v<V, Vec2>) {
        set(detail::ReadPoint(text).XY());
    } else if constexpr (std::is_same_v<V, Vec3>) {
        set(detail::ReadPoint(text));
    } else if constexpr (std::is_same_v<V, Color>) {
        set(detail::ReadColor(text));
    } else if constexpr (requires(V list) { detail::AddCallback(list, Callback()); }) {
        V list;
        detail::AddCallback(list, detail::ReadCallback(text, source));
        set(std::move(list));
    } else if constexpr (requires { typename V::RefTarget; } && !kReadsItself<V>) {
        source.WhenWhole([&source, path = std::string(text), set] {
            using Target = typename V::RefTarget;
            const auto object = detail::ReadObject(path, source);
            if constexpr (std::is_same_v<Target, SceneObject>)
                set(object);
            else
                set(detail::PartOf<Target>(object));
        });
    } else {
        ReadValueOf(text, source, std::function<void(V)>(set));
    }
}

template <class V>
std::string WriteValue(const V& value) {
    if constexpr (std::is_same_v<V, bool>)
        return value ? "true" : "false";
    else if constexpr (std::is_enum_v<V>)
        return std::string(EnumNames<V>::values[static_cast<int>(value)]);
    else if constexpr (std::is_arithmetic_v<V>)
        return detail::WriteNumber(static_cast<double>(value));
    else if constexpr (std::is_same_v<V, std::string>)
        return value;
    else if constexpr (std::is_same_v<V, Vec2>)
        return detail::WriteNumber(value.x) + "," + detail::WriteNumber(value.y);
    else if constexpr (std::is_same_v<V, Vec3>)
        return detail::WriteNumber(value.x) + "," + detail::WriteNumber(value.y) + "," +
               detail::WriteNumber(value.z);
    else if constexpr (std::is_same_v<V, Color>)
        return detail::WriteColor(value);
    else if constexpr (requires(V list) { detail::AddCallback(list, Callback()); })
        return std::to_string(value.Count()) + " handlers";
    else if constexpr (std::is_same_v<V, Ref<SceneObject>>)
        return detail::WritePath(value);
    else if constexpr (requires { typename V::RefTarget; })
        return value ? detail::WritePath(&value->Object()) : "";
    else
        return WriteValueOf(value);
}

// References into a copied tree point into the copy, also those within callbacks.
template <class V>
V CopyValue(const V& value, const CopyMap& copies) {
    if constexpr (requires { value.Copied(copies); })
        return value.Copied(copies);
    else
        return copies(value);
}
