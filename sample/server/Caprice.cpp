#include "sample/server/Caprice.h"

#include "sample/server/Visitor.h"

namespace {

// Nothing overtakes the notices, the login, the records of characters, their arrival in a scene, and the
// beginning and end of a fight.
constexpr uint8_t kBarriers[] = {0, 1, 3, 4, 7, 11, 12, 63};
// Nor the end of an event: forms that it opens show only while it runs.
constexpr std::string_view kEventEnds = "\x14\x08";

// Types that keep their order among each other.
constexpr std::pair<int, int> kTogether[] = {
    {75, 23},  // what the mall has improved is looked up in the bag
    {31, 15},  // the inn takes over what is known of a pet that leaves the line
    {65, 62},  // the pets of a house lie in its beds
};

bool IsBarrier(const PacketText& message) {
    return std::ranges::count(kBarriers, static_cast<uint8_t>(message.bytes[0])) ||
           message.bytes.starts_with(kEventEnds);
}

int QueueOf(const PacketText& message) {
    const int type = static_cast<uint8_t>(message.bytes[0]);
    for (const auto& [one, other] : kTogether)
        if (type == one) return other;
    return type;
}

}  // namespace

void Caprice::Send(Visitor& to, const PacketText& message) {
    Queues& queues = m_kept[&to];
    if (!IsBarrier(message)) return queues[QueueOf(message)].push_back(message);
    Release(to, queues);
    to.line.SendPacket(message);
}

void Caprice::EndStep() {
    for (auto& [visitor, queues] : m_kept) Release(*visitor, queues);
    m_kept.clear();
}

void Caprice::Release(Visitor& to, Queues& queues) {
    while (!queues.empty()) {
        const auto next = std::next(queues.begin(), m_dice.Roll(0, static_cast<int>(queues.size()) - 1));
        to.line.SendPacket(next->second.front());
        next->second.pop_front();
        if (next->second.empty()) queues.erase(next);
    }
}
