#pragma once
// Functions that wait and go on in later frames:
//
//   Routine CMovieForm::Play() {
//       co_await Seconds(0.5);
//       co_await Until([&] { return request->Done(); });
//       co_await FadeOut();     // another routine
//   }
//   Run(Play());
//
// Lambdas inside a co_await capture by reference, which is safe, since the routine keeps its variables while
// it waits. What they capture by value, GCC 12 would destroy twice.
#include <coroutine>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

class Routine {
public:
    struct promise_type {
        std::function<bool()> ready;  // asked once a frame while the routine waits
        std::exception_ptr error;

        Routine get_return_object() {
            return Routine(std::coroutine_handle<promise_type>::from_promise(*this));
        }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { error = std::current_exception(); }
    };
    using Handle = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : m_handle(std::exchange(other.m_handle, {})) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(m_handle, other.m_handle);
        return *this;
    }
    ~Routine() {
        if (m_handle) m_handle.destroy();
    }

    // Runs until the next wait that is not over yet. False once it has ended; what it threw comes out here.
    bool Advance();

    // Waiting for a routine runs it as a part of the one that waits.
    struct Nested;
    Nested operator co_await() &&;

private:
    explicit Routine(Handle handle) : m_handle(handle) {}
    Handle m_handle;
};

// Waits until the condition holds; asked at once, then once a frame.
struct Until {
    template <class Condition>
    explicit Until(Condition condition) : ready(condition) {
        static_assert(std::is_trivially_destructible_v<Condition>,
                      "capture by reference: Until([&] { ... })");
    }
    std::function<bool()> ready;
    bool await_ready() const { return ready(); }
    void await_suspend(Routine::Handle handle) { handle.promise().ready = std::move(ready); }
    void await_resume() const {}
};

struct NextFrame {
    bool await_ready() const { return false; }
    void await_suspend(Routine::Handle handle) {
        handle.promise().ready = [] { return true; };
    }
    void await_resume() const {}
};

// Game time; always at least until the next frame.
struct Seconds {
    explicit Seconds(double seconds) : seconds(seconds) {}
    double seconds;
    bool await_ready() const { return false; }
    void await_suspend(Routine::Handle handle);
    void await_resume() const {}
};

struct Routine::Nested {
    std::shared_ptr<Routine> routine;
    bool await_ready() { return !routine->Advance(); }
    void await_suspend(Handle handle) {
        handle.promise().ready = [r = routine] { return !r->Advance(); };
    }
    void await_resume() const {}
};
inline Routine::Nested Routine::operator co_await() && {
    return {std::make_shared<Routine>(std::move(*this))};
}

// A routine that a component runs. Copies speak of the same one.
class RoutineHandle {
public:
    RoutineHandle() = default;
    bool Done() const { return !m_state || !*m_state; }
    void Stop() {
        if (m_state) *m_state = false;
    }  // it never goes on

private:
    friend class World;
    explicit RoutineHandle(std::shared_ptr<bool> running) : m_state(std::move(running)) {}
    std::shared_ptr<bool> m_state;
};
