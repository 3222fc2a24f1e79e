/*
 * Keeps track of requests to the server until an answer, a deadline or a call ends them. SendOnce
 * enters a request in the shared list g_waiting; TakeAnswered, EndOverdue and EndAll search that
 * list through StopAll, which takes requests out and returns their onEnd callbacks to be run
 * afterwards.
 */
#include "client/base/net/PendingRequest.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "engine/core/World.h"
#include "engine/input/WidgetEvents.h"

// Plain pointers that own nothing; the destructor takes its own out through Stop.
static std::vector<PendingRequest*> g_waiting;

PendingRequest::~PendingRequest() { Stop(); }

bool PendingRequest::Send(uint8_t type, uint8_t kind, const PacketText& fields, double patience) {
    return !Waiting() && SendOnce(type, kind, fields, patience);
}

bool PendingRequest::SendOnce(uint8_t type, uint8_t kind, const PacketText& fields, double patience) {
    const auto connect = Manager<CConnect>();
    const PacketText request = PacketWriter().Write<uint8_t>(type, kind).WriteBytes(fields);
    // The same bytes aren't sent twice while the first are unanswered; other fields make another
    // request.
    if (!connect || std::ranges::count(m_sent, request)) return false;
    connect->SedMessage(type, kind, fields);
    if (!Waiting()) g_waiting.push_back(this);
    m_sent.push_back(request);
    // One deadline for all that this object has sent; each further send sets it anew.
    m_until = World::Time() + patience;
    return true;
}

void PendingRequest::End() {
    if (!Waiting()) return;
    // Before onEnd, so that the callback finds the request free to send again.
    Stop();
    WidgetEvents::LetNewsBeRead();
    onEnd();
}

void PendingRequest::Stop() {
    if (Waiting()) std::erase(g_waiting, this);
    m_sent.clear();
    m_kept.clear();
}

template <class Test>
CallbackList PendingRequest::StopAll(Test test, bool isNews) {
    CallbackList ends;
    // Backwards, because Stop erases the current entry and only moves those already visited.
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
    return StopAll([&](PendingRequest& request) {
        const bool isAnswer = std::ranges::any_of(request.m_answers, [&](const Answer& answer) {
            return answer.type == type && (answer.kind < 0 || answer.kind == kind);
        });
        // With two sent, the first answer removes the oldest and the second ends the request.
        if (!isAnswer || request.m_sent.size() == 1) return isAnswer;
        request.m_sent.erase(request.m_sent.begin());  // the others wait on
        WidgetEvents::LetNewsBeRead();
        return false;
    });
}

void PendingRequest::EndOverdue() {
    const auto isOverdue = [](const PendingRequest& request) { return World::Time() >= request.m_until; };
    StopAll(isOverdue, /*isNews=*/false)();
}

void PendingRequest::EndAll() {
    StopAll([](const PendingRequest&) { return true; })();
}
