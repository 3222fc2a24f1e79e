#pragma once
// What features keep with a character, an account, a visit or the world, each as a struct of its own:
//
//   struct Bank { int32_t gold = 0; };
//   character.State<Bank>().gold += 5;
#include <map>
#include <memory>
#include <typeindex>

class States {
public:
    // Made when it is first asked for; it stays at its address.
    template <class T>
    T& State() const {
        auto& state = m_states[typeid(T)];
        if (!state) state = std::make_unique<Kept<T>>();
        return static_cast<Kept<T>&>(*state).value;
    }

protected:
    void ForgetStates() { m_states.clear(); }

private:
    struct Any {
        virtual ~Any() = default;
    };
    template <class T>
    struct Kept final : Any {
        T value{};
    };
    mutable std::map<std::type_index, std::unique_ptr<Any>> m_states;
};
