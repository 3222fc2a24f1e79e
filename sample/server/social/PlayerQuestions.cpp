/*
 * Remembers with the player who was asked which questions still await his answer, so that a quick
 * repeat isn't sent and an answer counts once.
 */
#include "sample/server/social/PlayerQuestions.h"

#include "sample/server/GameServer.h"

namespace {

constexpr double kStands = 12;  // seconds: a client answers by itself after ten

struct Unanswered {
    std::map<std::tuple<uint8_t, uint8_t, int32_t>, double> since;  // by group, kind and who asks
};

}  // namespace

void AskPlayer(Visitor& asker, Visitor& other, uint8_t group, uint8_t kind) {
    const double now = asker.server.clock.Now();
    const auto [entry, isNew] = other.State<Unanswered>().since.try_emplace({group, kind, asker.Id()}, now);
    // Asked at 100 s, a repeat at 105 s is dropped; one at 112 s goes out and restarts the wait.
    if (!isNew && now - entry->second < kStands) return;
    entry->second = now;
    other.Send(group, kind, PacketWriter().Write<int32_t>(asker.Id()));
}

bool WasAsked(Visitor& one, uint8_t group, uint8_t kind, int32_t by) {
    return one.State<Unanswered>().since.erase({group, kind, by});
}
