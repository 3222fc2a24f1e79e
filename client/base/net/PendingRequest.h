#pragma once
// A request that waits for its answer, in place of a "sent" flag. It stops waiting by itself: with any of its
// answers, with the line, at logout, and when the server stays silent. Except after silence, what spends then
// takes no tap until the outcome could be read (WidgetEvents::LetNewsBeRead).
//
//   PendingRequest m_request{{23, 210}, {23, 211}};                // the messages that answer it
//   if (m_request.Send(23, 121, fields)) m_request.Keep(std::move(m_lock));
#include <initializer_list>
#include <memory>
#include <vector>

#include "client/base/types/PacketText.h"
#include "engine/core/Callback.h"

class PendingRequest {
public:
    struct Answer {
        int type;
        int kind = -1;  // any
    };
    static constexpr double kPatience = 15;  // seconds
    // Where a server may refuse without a word, and asking twice costs nothing.
    static constexpr double kShortPatience = 3;
    // Where it always answers, and would take a second request for another one that costs more.
    static constexpr double kLongPatience = 60;

    PendingRequest(std::initializer_list<Answer> answers) : m_answers(answers) {}
    ~PendingRequest();
    PendingRequest(const PendingRequest&) = delete;
    PendingRequest& operator=(const PendingRequest&) = delete;

    bool Waiting() const { return !m_sent.empty(); }  // already false in the handler of its answer
    // Sends nothing and answers false while the last one waits.
    bool Send(uint8_t type, uint8_t kind, const PacketText& fields = {}, double patience = kPatience);
    // The same for what may be meant several times, such as purchases: only the very same one isn't repeated.
    // The first answer ends the first of them.
    bool SendOnce(uint8_t type, uint8_t kind, const PacketText& fields, double patience = kPatience);
    // Holds something, such as a SlotLock, until the waiting is over.
    template <class T>
    void Keep(T thing) {
        if (Waiting()) m_kept.push_back(std::make_shared<T>(std::move(thing)));
    }
    void End();      // for an answer that its type and kind don't tell
    Callback onEnd;  // however it has ended; after the handler of the answer

    // --- For the connection
    static CallbackList TakeAnswered(int type, int kind);  // the list runs once the message is handled
    static void EndOverdue();
    static void EndAll();

private:
    template <class Test>
    static CallbackList StopAll(Test test, bool isNews = true);
    void Stop();

    std::vector<Answer> m_answers;
    std::vector<PacketText> m_sent;  // what waits
    std::vector<std::shared_ptr<void>> m_kept;
    double m_until = 0;
};

// A short text, by which a server may refuse anything.
inline constexpr PendingRequest::Answer kRefusalText{33, 1};
