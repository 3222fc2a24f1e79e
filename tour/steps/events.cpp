// Talks and events in tours.
//
//   read TEXT          waits until the dialogue box says that, and taps it away
//   until event-over   the player is free to walk again
#include "client/base/app/Managers.h"
#include "client/events/CEventManage.h"
#include "engine/app/Driver.h"

namespace {

void Read(Driver& driver, const Driver::Words& words) {
    driver.Do(Driver::Join({"until", "says", "se_TalkMsgFormPlus", words[0], "20"}));
    driver.Do("tap se_TalkMsgFormPlus");
}

void EventOver(const Driver::Words&) {
    if (Manager<CEventManage>()->DoingEvent()) throw std::runtime_error("an event is running");
}

const Driver::Steps kSteps{{"read", 1, 1, Read}};
const Driver::Conditions kConditions{{"event-over", 0, EventOver}};

}  // namespace
