// The condition `event-over`: the player is free to walk again.
#include "client/base/app/Managers.h"
#include "client/events/CEventManage.h"
#include "engine/app/Driver.h"

namespace {

void EventOver(const Driver::Words&) {
    if (Manager<CEventManage>()->DoingEvent()) throw std::runtime_error("an event is running");
}

const Driver::Conditions kConditions{{"event-over", 0, EventOver}};

}  // namespace
