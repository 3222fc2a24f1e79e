/*
 * Keeps a count of minutes for each kind of boost on the character, and answers other code that
 * asks what is in force. Begin adds minutes and tells the client; a timer set by Resume on
 * entering the game calls Pass, which takes a minute off and reports an end. The kind is the index
 * into both the table of messages and the counts. A count of zero means that the boost is not in
 * force.
 */
#include "sample/server/chars/Boosts.h"

#include "sample/server/Fields.h"
#include "sample/server/GameServer.h"
#include "sample/server/items/Equipment.h"
#include "sample/server/items/Things.h"

namespace {

constexpr uint8_t kPotionTenths = 15;
constexpr uint8_t kNone = 2;             // runs of more experience; the experience box waits for it
constexpr int32_t kMoreAttack = 2 << 8;  // the lesser bonus, in the digit of the attack

struct Sent {
    uint8_t type, kind;
    PacketText fields;
};

// The rows of kBoosts must stand in this order, and kKinds gives their number.
enum Kind { kDouble, kPotion, kGrass, kSpring, kReserve, kAttack, kTraining, kKinds };

// The item that begins it, how many minutes that gives, and how the client hears of its beginning, of the
// time that is left and of its end.
const struct {
    const char* name;
    uint16_t item;
    int minutes;
    // The minutes are known only when they are asked for, so that message is made by a function
    // while the other two are fixed. Grass leaves its beginning empty, since Begun builds it.
    Sent begun, (*left)(int minutes), ended;
} kBoosts[kKinds] = {
    {"double",
     35141,
     90,
     {5, 14, ByteFields(1)},
     [](int m) { return Sent{5, 14, ByteFields(1).Write<int32_t>(m)}; },
     {5, 14, ByteFields(kNone, 1)}},
    {"potion",
     34107,
     60,
     {5, 17, ByteFields(1, 1, kPotionTenths)},
     [](int m) { return Sent{5, 17, ByteFields(3, 1).Write<int32_t>(m).Write<uint8_t>(kPotionTenths)}; },
     {5, 17, ByteFields(4, kNone)}},
    {"grass",
     35142,
     25,
     {},
     [](int m) { return Sent{5, 15, ByteFields(4).Write<int32_t>(m)}; },
     {5, 15, ByteFields(2)}},
    {"spring",
     34117,
     40,
     {5, 16, ByteFields(1)},
     [](int m) { return Sent{5, 16, ByteFields(1).Write<int32_t>(m)}; },
     {5, 16, ByteFields(2, 0)}},
    {"reserve",
     34026,
     120,
     {74, 3, ByteFields(2)},
     [](int m) { return Sent{74, 3, ByteFields(1).Write<uint16_t>(m)}; },
     {74, 3, ByteFields(3)}},
    {"attack",
     35143,
     30,
     {23, 119, ByteFields(2).Write<int32_t>(kMoreAttack).Write<uint8_t>(1)},
     [](int m) { return Sent{23, 119, ByteFields(1).Write<uint16_t>(m, 0, 0, 0, 0)}; },
     {23, 119, ByteFields(2).Write<int32_t>(0).Write<uint8_t>(0)}},
    {"training",
     34181,
     240,
     {23, 106, ByteFields(1, 1).Write<uint16_t>(240).Write<uint8_t>(0)},
     [](int m) { return Sent{23, 106, ByteFields(1, 1).Write<uint16_t>(m).Write<uint8_t>(0)}; },
     {23, 106, ByteFields(2)}},
};

// A type of its own, because State finds its data by type.
struct MinutesLeft : std::array<int, kKinds> {};
MinutesLeft& Left(const Visitor& visitor) { return visitor.character->State<MinutesLeft>(); }

void Send(Visitor& visitor, const Sent& message) { visitor.Send(message.type, message.kind, message.fields); }

// Grass tells its time as it begins.
Sent Begun(const Visitor& visitor, int kind) {
    if (kind != kGrass) return kBoosts[kind].begun;
    return {5, 15, ByteFields(1).Write<int32_t>(Left(visitor)[kGrass])};
}

// The client has one mark for both kinds of more experience, so the new one takes the place of the other.
void Begin(Visitor& visitor, int kind, int minutes) {
    constexpr int kMost = 2880;
    // No message of an end goes out for the other; the one of the new beginning follows below.
    if (kind == kDouble || kind == kPotion) Left(visitor)[kind == kDouble ? kPotion : kDouble] = 0;
    // Time adds up, but to no more than 48 hours: 2850 minutes and 90 more give 2880.
    Left(visitor)[kind] = std::min(Left(visitor)[kind] + minutes, kMost);
    Send(visitor, Begun(visitor, kind));
    // This follows the change of the count, so that AttackBonus already answers for the new state.
    if (kind == kAttack) TellStrength(visitor);
}

void Pass(Visitor& visitor, int minutes) {
    for (int kind = 0; kind < kKinds; ++kind) {
        int& left = Left(visitor)[kind];
        // Kinds at zero are passed over, so an end is told once. With 1 left and 1 passed the
        // count becomes 0 and the message goes out; with 25 left it becomes 24 and the loop moves
        // on.
        if (left == 0 || (left = std::max(left - minutes, 0)) > 0) continue;
        Send(visitor, kBoosts[kind].ended);
        if (kind == kAttack) TellStrength(visitor);
    }
}

template <Kind... Kinds>
void TellLeft(Visitor& visitor, PacketReader&) {
    // A kind that is not in force gets no answer.
    for (const Kind kind : {Kinds...})
        if (const int left = Left(visitor)[kind]) Send(visitor, kBoosts[kind].left(left));
}

bool Use(Visitor& visitor, uint8_t place, uint8_t) {
    // BeginBoost comes first, so an item that gives no boost stays in the bag.
    return BeginBoost(visitor, visitor.character->bag.at(place).item) && TakeAt(visitor, place);
}

// Before a potion of another strength.
void EndMoreExperience(Visitor& visitor, PacketReader&) {
    for (const Kind kind : {kDouble, kPotion})
        if (std::exchange(Left(visitor)[kind], 0)) Send(visitor, kBoosts[kind].ended);
}

void Resume(Visitor& visitor) {
    for (int kind = 0; kind < kKinds; ++kind)
        if (Left(visitor)[kind]) Send(visitor, Begun(visitor, kind));
    // With neither count running, the loop above has told the client nothing of more experience.
    if (!Left(visitor)[kDouble] && !Left(visitor)[kPotion]) visitor.Send(5, 14, ByteFields(kNone));
    visitor.Every(60, [](Visitor& one) { Pass(one, 1); });
}

// Training is asked for with 23, 111 but answered with 23, 106.
const Answers kAnswers{{5, 14, TellLeft<kDouble, kPotion>}, {5, 15, TellLeft<kGrass>},
                       {5, 16, TellLeft<kSpring>},          {74, 3, TellLeft<kReserve>},
                       {23, 119, TellLeft<kAttack>},        {23, 111, TellLeft<kTraining>},
                       {23, 217, EndMoreExperience}};
const On kUse{Hooks::UseItem, Use};
const On kNew{Hooks::NewCharacter,
              [](Visitor& visitor) { Begin(visitor, kDouble, kBoosts[kDouble].minutes); }};
const On kEnter{Hooks::EnterGame, Resume};

const Commands kCommands{
    {"boost",
     [](Visitor& one, CommandWords& words) {
         const auto boost = std::ranges::find(kBoosts, words.Word(), [](auto& each) { return each.name; });
         if (boost == std::end(kBoosts)) throw std::runtime_error("there is no such boost");
         Begin(one, static_cast<int>(boost - kBoosts), words.Number(boost->minutes));
     }},
    {"boosts-pass", [](Visitor& one, CommandWords& words) { Pass(one, words.Number()); }},  // minutes
};

}  // namespace

int32_t Boosted(const Visitor& visitor, int32_t experience) {
    // Double goes before the potion: 100 points become 200 with double, 150 with the potion and
    // 100 with neither.
    const int tenths = Left(visitor)[kDouble] ? 20 : Left(visitor)[kPotion] ? kPotionTenths : 10;
    // The product is made in 64 bits, as 2000000000 times 20 does not fit into int32_t. The
    // division cuts off the rest: 7 points with the potion give 10.
    return Limit<int32_t>(int64_t{experience} * tenths / 10);
}

int AttackBonus(const Visitor& visitor) { return Left(visitor)[kAttack] ? 150 : 0; }

int DropChance(const Visitor& visitor, int percent) { return Left(visitor)[kGrass] ? 2 * percent : percent; }

bool BeginBoost(Visitor& visitor, uint16_t item) {
    const auto boost = std::ranges::find(kBoosts, item, [](auto& one) { return one.item; });
    if (boost == std::end(kBoosts)) return false;
    const auto kind = boost - kBoosts;
    Begin(visitor, static_cast<int>(kind), boost->minutes);
    // The message of the beginning does not tell the sum after adding, so it is sent here. For
    // grass Begun has sent it already.
    if (kind != kGrass) Send(visitor, boost->left(Left(visitor)[kind]));
    return true;
}
