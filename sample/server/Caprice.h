#pragma once
// The server's whims, for wild runs: another server would send the same messages, but not in this order.
#include <deque>
#include <map>

#include "client/base/types/PacketText.h"
#include "sample/server/Dice.h"

class Visitor;

class Caprice {
public:
    explicit Caprice(std::seed_seq& seed) : m_dice(seed) {}

    void Send(Visitor& to, const PacketText& message);
    void EndStep();  // all that was sent since the last one is on its way

private:
    using Queues = std::map<int, std::deque<PacketText>>;  // by type: within one the order stays
    void Release(Visitor& to, Queues& queues);

    Dice m_dice;
    std::map<Visitor*, Queues> m_kept;
};
