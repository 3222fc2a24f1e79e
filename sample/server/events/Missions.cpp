/*
 * Keeps for each character the steps of the missions under way and the marks of the finished ones,
 * and tells both to its client. The whole of it goes out on entering the game, through
 * SendMissions; after that SetMissionStep and FinishMission send just what changed and run
 * Hooks::MissionChanged. Finishing a mission under way passes through SetMissionStep with step 0,
 * which takes it off the list.
 */
#include "sample/server/events/Missions.h"

#include "client/base/data/CMarkDataManager.h"
#include "sample/server/GameServer.h"

namespace {

struct Missions {
    std::map<uint16_t, uint8_t> steps;
    std::set<uint16_t> done;
};

uint16_t BitOf(Visitor& one, uint16_t mark) { return one.server.Table<CMarkDataManager>().GetBitID(mark); }

void SendBit(Visitor& one, uint16_t bit) {
    one.Send(24, 5, PacketWriter().Write<uint16_t>(bit).Write<bool>(true));
}

void SendMissions(Visitor& one) {
    const auto& missions = one.character->State<Missions>();
    PacketWriter steps, bits;
    int slot = 0;
    for (const auto& [mark, step] : missions.steps)
        steps.Write<uint8_t>(++slot).Write<uint16_t>(mark).Write<uint8_t>(step);
    std::map<int, int> bytes;
    std::vector<uint16_t> beyond;  // what the list can't name
    for (const uint16_t mark : missions.done) {
        const uint16_t bit = BitOf(one, mark);
        // Bits count from 1, eight to a byte, and 0 is a mark without one. Bit 9 gives byte 2,
        // value 1. Bit 2040 is the last whose byte number, 255, fits in a uint8_t.
        if (bit > 255 * 8)
            beyond.push_back(bit);
        else if (bit)
            bytes[(bit + 7) / 8] |= 1 << (bit - 1) % 8;
    }
    for (const auto& [place, byte] : bytes) bits.Write<uint8_t>(place, byte);
    one.Send(24, 6, steps);
    one.Send(24, 7, bits);
    for (const uint16_t bit : beyond) SendBit(one, bit);
}
const On kEnter{Hooks::EnterGame, SendMissions, -20};

const Commands kCommands{
    {"mission",
     [](Visitor& one, CommandWords& words) {
         // Read in a statement of its own: the order in which arguments are evaluated isn't fixed,
         // and the mark comes first.
         const auto mark = Narrow<uint16_t>(words.Number());
         SetMissionStep(one, mark, words.Number());
     }},
    {"finish",
     [](Visitor& one, CommandWords& words) { FinishMission(one, Narrow<uint16_t>(words.Number())); }},
    {"has-finished",
     [](Visitor& one, CommandWords& words) {
         if (!IsMissionDone(one, Narrow<uint16_t>(words.Number())))
             throw std::runtime_error("it isn't finished");
     }},
};

}  // namespace

int MissionStep(const Visitor& one, uint16_t mark) {
    const auto& steps = one.character->State<Missions>().steps;
    const auto found = steps.find(mark);
    return found == steps.end() ? 0 : found->second;
}

void SetMissionStep(Visitor& one, uint16_t mark, int step) {
    // The client gets the difference, not the step: from 3 to 1 goes out as kind 2 with the number
    // 2.
    const int change = step - MissionStep(one, mark);
    if (change == 0) return;
    auto& steps = one.character->State<Missions>().steps;
    if (step == 0) {
        steps.erase(mark);
        one.Send(24, 4, PacketWriter().Write<uint16_t>(mark));
    } else {
        steps[mark] = Narrow<uint8_t>(step);
        one.Send(24, change > 0 ? 1 : 2,
                 PacketWriter().Write<uint16_t>(mark).Write<uint8_t>(std::abs(change)));
    }
    Hooks::MissionChanged(one, mark);
}

bool IsMissionDone(const Visitor& one, uint16_t mark) {
    return one.character->State<Missions>().done.contains(mark);
}

void FinishMission(Visitor& one, uint16_t mark) {
    const bool isNew = one.character->State<Missions>().done.insert(mark).second;
    // A mission finished twice sends its bit once, but one that is under way again is still ended.
    if (const uint16_t bit = BitOf(one, mark); bit && isNew) SendBit(one, bit);
    if (MissionStep(one, mark))
        SetMissionStep(one, mark, 0);
    else if (isNew)
        Hooks::MissionChanged(one, mark);
}
