#include "client/base/net/PendingRequest.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/net/CConnect.h"
#include "engine/core/World.h"
#include "engine/input/WidgetEvents.h"

static std::vector<PendingRequest*> g_waiting;

PendingRequest::~PendingRequest() { Stop(); }

bool PendingRequest::Send(uint8_t type, uint8_t kind, const PacketText& fields, double patience) {
    const auto connect = Manager<CConnect>();
    if (m_waiting || !connect) return false;
    connect->SedMessage(type, kind, fields);
    m_waiting = true;
    m_until = World::Time() + patience;
    g_waiting.push_back(this);
    return true;
}

void PendingRequest::End() {
    if (!m_waiting) return;
    Stop();
    WidgetEvents::LetNewsBeRead();
    onEnd();
}

void PendingRequest::Stop() {
    if (std::exchange(m_waiting, false)) std::erase(g_waiting, this);
    m_kept.clear();
}

template <class Test>
CallbackList PendingRequest::StopAll(Test test, bool isNews) {
    CallbackList ends;
    for (size_t i = g_waiting.size(); i-- > 0;) {
        PendingRequest& request = *g_waiting[i];
        if (!test(request)) continue;
        request.Stop();
        if (isNews) WidgetEvents::LetNewsBeRead();
        ends.Add(request.onEnd);
    }
    return ends;
}

CallbackList PendingRequest::TakeAnswered(int type, int kind) {
    return StopAll([&](const PendingRequest& request) {
        return std::ranges::any_of(request.m_answers, [&](const Answer& answer) {
            return answer.type == type && (answer.kind < 0 || answer.kind == kind);
        });
    });
}

void PendingRequest::EndOverdue() {
    const auto isOverdue = [](const PendingRequest& request) { return World::Time() >= request.m_until; };
    StopAll(isOverdue, /*isNews=*/false)();
}

void PendingRequest::EndAll() {
    StopAll([](const PendingRequest&) { return true; })();
}
