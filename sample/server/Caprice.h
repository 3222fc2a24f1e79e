#pragma once
// The server's whims, for wild runs: another server would tell the same, but in another order, at other
// times, twice, or more than was asked for.
#include <deque>
#include <map>

#include "client/base/types/PacketText.h"
#include "sample/server/Dice.h"

class Visitor;

class Caprice {
public:
    explicit Caprice(std::seed_seq& seed) : m_dice(seed) {}

    void Send(Visitor& to, const PacketText& message);
    void EndStep();  // what has rested long enough is on its way
    void SendAll();  // at once
    // What takes this server `seconds` takes another one no time, or twice as long.
    double Wait(double seconds) { return seconds * m_dice.Roll(0, 20) / 10; }

private:
    struct Queue {
        std::deque<PacketText> messages;
        int rests = 0;  // steps
    };
    using Queues = std::map<int, Queue>;  // what keeps its order stands in one
    int TimesOf(const PacketText& message);
    void Add(Queues& queues, const PacketText& message);
    void Release(Visitor& to, Queues queues);  // now, each in its order

    Dice m_dice;
    std::map<Visitor*, Queues> m_kept;
};
