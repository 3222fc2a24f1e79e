#include "sample/server/Caprice.h"

#include "client/base/net/PacketWriter.h"
#include "client/base/types/FixedRecord.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/ItemRecords.h"
#include "engine/core/Log.h"
#include "sample/server/Visitor.h"

using GTransWordsFunc::ToLocalStr;

namespace {

constexpr int kLongestRest = 5;  // steps; a client takes one in a frame

struct Kind {
    uint8_t type, kind;
    bool operator==(const Kind&) const = default;
};

Kind KindOf(const PacketText& message) {
    const std::string& bytes = message.bytes;
    return {static_cast<uint8_t>(bytes[0]), static_cast<uint8_t>(bytes.size() > 1 ? bytes[1] : 0)};
}

// Nothing overtakes the notices, the login, the records of characters, their arrival in a scene, and the
// beginning and end of a fight.
constexpr uint8_t kBarriers[] = {0, 1, 3, 4, 7, 11, 12, 63};
// Nor the end of an event: forms that it opens show only while it runs.
constexpr Kind kEventEnds{20, 8};

// Messages of one type keep their order. Others change places with them, but for these kinds, which never
// come before what has been sent of the type on the right.
constexpr std::pair<Kind, uint8_t> kAfter[] = {
    {{75, 6}, 23},   // what the mall has improved is looked up in the bag
    {{15, 2}, 31},   // the inn takes over what is known of a pet that leaves the line
    {{31, 11}, 15},  // and tells it of one that has joined the line again
    {{15, 18}, 23},  // a vehicle that is taken out is marked in the bag
    {{15, 26}, 23},  // so is one for a crew
    {{20, 10}, 15},  // an event goes on unless something already holds it back
    {{45, 20}, 26},  // a wedding is paid before its notice tells what is left
    {{65, 15}, 62},  // the pets of a house lie in its beds
};

// These change places even with others of their type.
constexpr Kind kApart[] = {
    {15, 15},  // a vehicle has broken; that it is put away comes before or after it
};

// They tell a whole state, so that hearing them twice changes nothing.
constexpr Kind kStates[] = {
    {5, 5},    // whom people have turned into
    {11, 4},   // who fights
    {13, 6},   // the teams that stand here
    {14, 5},   // the friends
    {15, 16},  // who rides which pet
    {22, 4},   // where people stand, and in which pose
    {22, 12},  // a sign on the mini map
    {23, 5},   // the bag
    {26, 12},  // the depot
    {30, 1},   // the bank
    {31, 6},   // the pets at the inn
    {32, 2},   // how players stand
    {62, 21},  // what lies on a shelf
    {90, 0},   // the timetable
};

// Nobody has asked for these. Each may come behind a message of the type on the left.
const std::pair<uint8_t, PacketText>& PickUnasked(Dice& dice) {
    constexpr int kStranger = 77, kBeast = 12004, kRow = 50, kShelf = 130;
    static const std::pair<uint8_t, PacketText> kUnasked[] = {
        // One beast helps another.
        {53, PacketWriter().Write<uint8_t>(53, 6, 0).Write<int32_t>(kBeast, kBeast).Write<uint8_t>(3)},
        // Strangers marry.
        {23, PacketWriter()
                 .Write<uint8_t>(45, 20, 29)
                 .WriteText(ToLocalStr("石郎"))
                 .WriteText(ToLocalStr("柳娘"))
                 .WriteBytes(ToLocalStr("青禾鎮"))},
        // One sells something at home.
        {23, PacketWriter()
                 .Write<uint8_t>(62, 21)
                 .Write<int32_t>(kStranger)
                 .Write<uint16_t>(kRow, kShelf)
                 .Write<uint8_t>(1, 1, 1)
                 .Write<int32_t>(100)
                 .WriteBytes(g_Func::StructToByteAry(rThingBuf{.ID = 33001, .Quant = 1}))},
        // Somebody has a new sign on the mini map.
        {23, PacketWriter().Write<uint8_t>(22, 12, 1).Write<uint16_t>(1).Write<uint8_t>(1)},
    };
    return dice.Pick(kUnasked);
}

void SendNow(Visitor& to, const PacketText& message) {
    Log::Debug("Caprice", "({}, {}) to {}", KindOf(message).type, KindOf(message).kind, to.Id());
    to.line.SendPacket(message);
}

bool IsBarrier(const PacketText& message) {
    return std::ranges::count(kBarriers, KindOf(message).type) || KindOf(message) == kEventEnds;
}

int QueueOf(const PacketText& message) {
    const auto [type, kind] = KindOf(message);
    return std::ranges::count(kApart, Kind{type, kind}) ? type << 8 | kind : type << 8;
}

}  // namespace

void Caprice::Send(Visitor& to, const PacketText& message) {
    Queues& queues = m_kept[&to];
    if (IsBarrier(message)) {
        Release(to, std::exchange(queues, {}));
        for (int times = TimesOf(message); times > 0; --times) SendNow(to, message);
        return;
    }
    for (const auto& [later, type] : kAfter)
        if (later == KindOf(message))
            if (const auto earlier = queues.extract(type << 8)) Release(to, {{0, earlier.mapped()}});
    Add(queues, message);
    if (const auto& [type, unasked] = PickUnasked(m_dice); type == KindOf(message).type && m_dice.Percent(3))
        Add(queues, unasked);
}

int Caprice::TimesOf(const PacketText& message) {
    return std::ranges::count(kStates, KindOf(message)) && m_dice.Percent(30) ? 2 : 1;
}

void Caprice::Add(Queues& queues, const PacketText& message) {
    Queue& queue = queues[QueueOf(message)];
    if (queue.messages.empty()) queue.rests = m_dice.Roll(0, kLongestRest);
    queue.messages.insert(queue.messages.end(), TimesOf(message), message);
}

void Caprice::EndStep() {
    for (auto& [visitor, queues] : m_kept) {
        Queues due;
        for (auto next = queues.begin(); next != queues.end();)
            if (const auto queue = next++; queue->second.rests-- == 0) due.insert(queues.extract(queue));
        Release(*visitor, std::move(due));
    }
    std::erase_if(m_kept, [](const auto& kept) { return kept.second.empty() || !kept.first->line.Enable(); });
}

void Caprice::SendAll() {
    for (auto& [visitor, queues] : std::exchange(m_kept, {})) Release(*visitor, std::move(queues));
}

void Caprice::Release(Visitor& to, Queues queues) {
    while (!queues.empty()) {
        const auto next = std::next(queues.begin(), m_dice.Roll(0, static_cast<int>(queues.size()) - 1));
        std::deque<PacketText>& messages = next->second.messages;
        SendNow(to, messages.front());
        messages.pop_front();
        if (messages.empty()) queues.erase(next);
    }
}
