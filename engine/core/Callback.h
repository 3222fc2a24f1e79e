#pragma once
// Callbacks are values: a target, a method and fixed arguments. A dead target means that nothing happens;
// what a call throws is logged and costs only that call.
#include <array>
#include <cstring>
#include <memory>
#include <tuple>
#include <type_traits>
#include <vector>

#include "engine/core/Log.h"
#include "engine/core/Ref.h"

class Component;
class SceneObject;

// From an object of a copied tree to its copy. Everything outside the tree stays what it was.
class CopyMap {
public:
    void Add(const Tracked* source, Tracked* copy) {
        m_ids.emplace_back(detail::RefId(source), detail::RefId(copy));
    }
    void Close();  // after the last Add
    uint64_t Find(uint64_t id) const;

    template <class T>
    T operator()(const T& value) const {
        return value;
    }
    template <class T>
    Ref<T> operator()(const Ref<T>& ref) const {
        return Ref<T>::FromId(Find(ref.Id()));
    }

private:
    std::vector<std::pair<uint64_t, uint64_t>> m_ids;
};

// Tells one method from another, whatever their classes.
class MethodKey {
public:
    MethodKey() = default;
    template <class C, class R, class... P>
    MethodKey(R (C::*method)(P...)) {
        std::memcpy(m_bytes.data(), &method, std::min(sizeof method, m_bytes.size()));
    }
    bool operator==(const MethodKey&) const = default;

private:
    std::array<unsigned char, 16> m_bytes{};
};

template <class... Args>
class Action {
public:
    Action() = default;

    // Calls target->method(fixed..., args...); a method with fewer parameters gets the first ones. Pointers
    // to objects among the fixed arguments are kept as Refs.
    template <class T, class C, class... P, class... Fixed>
        requires std::derived_from<T, C>
    static Action To(T* target, void (C::*method)(P...), Fixed... fixed) {
        using Call = Bound<T, void (C::*)(P...), std::index_sequence_for<P...>, Kept<Fixed>...>;
        return Action(new Call(target, method, Kept<Fixed>(fixed)...));
    }
    template <class T, class C, class... P, class... Fixed>
        requires std::derived_from<T, C>
    static Action To(Ref<T> target, void (C::*method)(P...), Fixed... fixed) {
        return To(target.Get(), method, fixed...);
    }

    // Calls any function while `owner` lives. In a copied tree the copy's function is the same one.
    template <class Function>
    static Action Do(const Tracked* owner, Function function) {
        return Action(new Free<Function>(owner, std::move(function)));
    }

    void operator()(Args... args) const {
        if (const auto call = m_call) Log::Guard("callback", [&] { call->Run(args...); });
    }
    explicit operator bool() const { return m_call != nullptr; }

    bool Calls(const Tracked* target, MethodKey method) const {
        return m_call && m_call->target == Ref<Tracked>(target) && m_call->method == method;
    }
    bool Targets(Ref<Tracked> target) const { return m_call && m_call->target == target; }
    Ref<Tracked> Target() const { return m_call ? m_call->target : nullptr; }
    bool Dead() const { return !m_call || !m_call->target; }

    // The same call, re-aimed at the copies of what it pointed to.
    Action Copied(const CopyMap& copies) const { return m_call ? Action(m_call->Copied(copies)) : Action(); }

    // What runs behind an action. Templates bind methods by name with one of their own.
    struct Call {
        virtual ~Call() = default;
        virtual void Run(Args... args) const = 0;
        virtual Call* Copied(const CopyMap& copies) const = 0;  // a new one, for an Action
        Ref<Tracked> target;
        MethodKey method;
    };
    // Takes the call; compiles faster than a make_shared for each.
    explicit Action(const Call* call) : m_call(call) {}

private:
    template <class T>
    struct KeptAs {
        using type = T;
    };
    template <class T>
        requires std::derived_from<T, Tracked>
    struct KeptAs<T*> {
        using type = Ref<T>;
    };
    template <class T>
    using Kept = typename KeptAs<std::decay_t<T>>::type;

    template <class T, class Method, class Indices, class... Fixed>
    struct Bound;
    template <class T, class Method, size_t... I, class... Fixed>
    struct Bound<T, Method, std::index_sequence<I...>, Fixed...> final : Call {
        Bound(T* object, Method aMethod, Fixed... aFixed) : code(aMethod), fixed(std::move(aFixed)...) {
            this->target = Ref<Tracked>(object);
            this->method = MethodKey(aMethod);
        }
        void Run(Args... args) const override {
            if (auto* object = static_cast<T*>(this->target.Get())) {
                [[maybe_unused]] auto all = std::tuple_cat(fixed, std::tuple<Args...>(args...));
                (object->*code)(std::get<I>(all)...);
            }
        }
        Call* Copied(const CopyMap& copies) const override {
            auto* copy = new Bound(*this);
            copy->target = copies(this->target);
            std::apply([&](auto&... kept) { ((kept = copies(kept)), ...); }, copy->fixed);
            return copy;
        }
        Method code;
        std::tuple<Fixed...> fixed;
    };

    template <class Function>
    struct Free final : Call {
        Free(const Tracked* owner, Function f) : function(std::move(f)) {
            this->target = Ref<Tracked>(owner);
        }
        void Run(Args... args) const override {
            if (!this->target) return;
            if constexpr (std::is_invocable_v<const Function&, Args...>)
                function(args...);
            else
                function();
        }
        Call* Copied(const CopyMap& copies) const override {
            auto* copy = new Free(*this);
            copy->target = copies(this->target);
            return copy;
        }
        Function function;
    };

    std::shared_ptr<const Call> m_call;
};

using Callback = Action<>;

// What runs when something happens, in order. Handlers may change the list while it runs.
template <class... Args>
class ActionList {
public:
    void Add(Action<Args...> action) {
        std::erase_if(m_actions, [](const auto& former) { return former.Dead(); });
        if (action) m_actions.push_back(std::move(action));
    }
    void Set(Action<Args...> action) {
        Clear();
        Add(std::move(action));
    }
    void Clear() { m_actions.clear(); }
    bool Empty() const { return m_actions.empty(); }
    size_t Count() const { return m_actions.size(); }

    template <class T, class C, class... P>
    void Remove(const T* target, void (C::*method)(P...)) {
        std::erase_if(m_actions, [&](const auto& action) { return action.Calls(target, MethodKey(method)); });
    }

    void operator()(Args... args) const {
        if (m_actions.empty()) return;
        const auto actions = m_actions;
        for (const auto& action : actions) action(args...);
    }

    ActionList Copied(const CopyMap& copies) const {
        ActionList list;
        for (const auto& action : m_actions) list.m_actions.push_back(action.Copied(copies));
        return list;
    }

private:
    std::vector<Action<Args...>> m_actions;
};

using CallbackList = ActionList<>;
