#pragma once
// A question in the warning box that never outlives what it asks about. It is withdrawn as soon as its
// subject has changed, when the form closes that would get the yes, when a fight begins or ends, and at
// logout; the subject is looked at once more when the player says yes.
//
//   Ask(gString::STR(kSellIt), SameThing(slot), Callback::To(this, &CShop::Sell, slot));
#include <functional>
#include <string>

#include "engine/core/Callback.h"

// Tells whether what was asked about is still as it was. An empty one always is.
using Subject = std::function<bool()>;

Subject SameObject(Ref<Tracked> object);  // as long as it lives
Subject Both(Subject first, Subject second);
Subject InThisSession(Subject subject);  // and the player hasn't logged out or lost the line

class Question {
public:
    explicit Question(int id = 0) : m_id(id) {}
    bool Open() const;
    void Withdraw() const;  // without any answer

private:
    int m_id;
};

// There are two buttons, also without a `no`. That one runs, too, when the subject has changed.
Question Ask(std::string text, Subject about, Callback yes, Callback no = {});
// Whether to keep what the player has changed. A fight leaves this one open, since he would lose that.
Question AskToSave(std::string text, Subject about, Callback yes, Callback no = {});

// For answers that come by other ways, such as the choices of the dialogue box: the action, but only in this
// session and while the subject holds.
template <class... Args>
Action<Args...> While(Subject about, Action<Args...> action) {
    return Action<Args...>::Do(action.Target().Get(),
                               [holds = InThisSession(std::move(about)), action](Args... args) {
                                   if (holds()) action(args...);
                               });
}
