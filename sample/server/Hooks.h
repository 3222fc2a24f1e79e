#pragma once
// Moments at which features have something to do.
// Any file of the server joins in, and may declare hooks of its own:
//
//   const On kEnter{Hooks::EnterGame, SendFriends};
#include <algorithm>
#include <functional>
#include <type_traits>
#include <vector>

class GameServer;
class Visitor;

template <class Signature>
class Hook;

// One that returns bool asks who takes something on: the first to say yes ends the round.
template <class Result, class... Args>
class Hook<Result(Args...)> {
public:
    using Call = std::function<Result(Args...)>;

    void Add(Call call, int order) {
        m_calls.insert(std::ranges::upper_bound(m_calls, order, {}, &Entry::order), {order, std::move(call)});
    }
    Result operator()(Args... args) const {
        if constexpr (std::is_void_v<Result>)
            for (const Entry& entry : m_calls) entry.call(args...);
        else
            return std::ranges::any_of(m_calls, [&](const Entry& entry) { return entry.call(args...); });
    }

private:
    struct Entry {
        int order;
        Call call;
    };
    std::vector<Entry> m_calls;
};

struct On {
    // A lower order comes earlier.
    template <class Signature>
    On(Hook<Signature>& hook, typename Hook<Signature>::Call call, int order = 0) {
        hook.Add(std::move(call), order);
    }
};

// They are constinit so that they are there before any file adds to them.
namespace Hooks {

// The world is new: time for residents and for timers.
inline constinit Hook<void(GameServer&)> Start;

// A character gets what it begins with. Nobody sees it
// or hears what is sent to it, so Give and the like can be used.
inline constinit Hook<void(Visitor&)> NewCharacter;  // everybody's, before the next two
inline constinit Hook<void(Visitor&)> PrepareDemo;   // a beginner's
inline constinit Hook<void(Visitor&)> PrepareRich;   // that of somebody who has come far

// For players and residents alike, in this order. A change of scene is LeaveScene, Travel, EnterScene.
inline constinit Hook<void(Visitor&)> EnterGame;   // the client has the character, and waits for all the rest
inline constinit Hook<void(Visitor&)> EnterScene;  // the others there can see it from now on
inline constinit Hook<void(Visitor&)> LeaveScene;  // it is still there
inline constinit Hook<void(Visitor&)> Travel;      // it has its new place, of which its client has to be told
inline constinit Hook<void(Visitor&)> LeaveGame;

// A client shows the scene now, with its people and doors. Never for residents.
inline constinit Hook<void(Visitor&)> Arrive;
// The character has set off; it has the place at which this leg of its walk ends.
inline constinit Hook<void(Visitor&)> Walk;

}  // namespace Hooks
