// The card-pair game: four pairs lie on the table, and are shuffled again only after a pair has been found.
#include "client/base/types/gGameSysConst.h"
#include "sample/server/GameServer.h"
#include "sample/server/activities/Games.h"
#include "sample/server/fight/Fights.h"

using gGameSysConst::Sport_Poke;

namespace {

enum Command : uint8_t { kLeave = 2, kTurn, kShowAll, kStart = 6 };

constexpr int kTurns = 4, kFaces = 15;
// The index is the number of pairs found, from 0 to 2, since four turns make at most two pairs.
constexpr GamePrize kByPairs[] = {{33001}, {36204}, {36206}};

struct CardPlay {
    bool isOn = false;
    int turned = 0, pairs = 0;
    uint8_t firstPlace = 0;  // of the pair that is being turned
};

void Shuffle(Visitor& one) {
    auto& cards = one.State<GameVisit>().cards;
    for (int i = std::ssize(cards) - 1; i > 0; --i)
        std::swap(cards[static_cast<size_t>(i)], cards[static_cast<size_t>(Games::Chance(one).Roll(0, i))]);
}

void Start(Visitor& one, PacketReader& in) {
    // A game still open is paid out first, because its pairs would be lost when the state is
    // overwritten below.
    Games::SettleCards(one);
    const bool paid = Games::Pay(one, Sport_Poke, in.Read<uint8_t>());
    one.Send(71, Sport_Poke, PacketWriter().Write<uint8_t>(1, paid ? 1 : 2));
    if (!paid) return;
    const int first = Games::Chance(one).Roll(0, kFaces - 1);
    // Neighbours share a face and the pairs lie 4 apart, so with 15 faces the four differ: a first
    // of 13 gives 14, 3, 7 and 11.
    for (int i = 0; uint8_t& card : one.State<GameVisit>().cards)
        card = static_cast<uint8_t>((first + i++ / 2 * 4) % kFaces + 1);
    Shuffle(one);
    one.State<CardPlay>() = {.isOn = true};
    one.Send(57, 9, PacketWriter().Write<uint8_t>(kStart));
}

void Turn(Visitor& one, uint8_t place) {
    CardPlay& play = one.State<CardPlay>();
    const auto& cards = one.State<GameVisit>().cards;
    // The last test keeps a card from being paired with itself.
    if (!play.isOn || play.turned == kTurns || place < 1 || place > cards.size() || place == play.firstPlace)
        return;
    one.Send(57, 9, PacketWriter().Write<uint8_t>(kTurn, place, cards[place - 1u], ++play.turned));
    // Odd turns store their place and get 0 back; even turns clear it and get the stored one.
    // After places 3 and 5, first is 3.
    const uint8_t first = std::exchange(play.firstPlace, play.firstPlace ? 0 : place);
    if (!first || cards[first - 1u] != cards[place - 1u]) return;
    ++play.pairs;
    if (play.turned < kTurns) Shuffle(one);
}

void Obey(Visitor& one, PacketReader& in) {
    const auto command = in.Read<uint8_t>();
    if (command == kTurn) return Turn(one, in.Read<uint8_t>());
    // This goes on to the settling below, so no turn can follow on what was shown.
    if (command == kShowAll) {
        auto fields = PacketWriter().Write<uint8_t>(kShowAll);
        for (const uint8_t card : one.State<GameVisit>().cards) fields.Write<uint8_t>(card);
        one.Send(57, 9, fields);
    }
    Games::SettleCards(one);
}

const Answers kAnswers{{71, 16, Start}, {57, 9, Obey}};
const On kLeaving{Hooks::LeaveGame, Games::SettleCards};
const On kPeace{Hooks::IsLeftInPeace, [](Visitor& one) { return one.State<CardPlay>().isOn; }};

}  // namespace

// Whoever gives up keeps what he has found.
void Games::SettleCards(Visitor& one) {
    // The state is emptied before the prize is given, so a later call, as from kLeaving, pays
    // nothing more. A game without a pair still pays the first prize.
    if (const CardPlay play = std::exchange(one.State<CardPlay>(), {}); play.isOn)
        Win(one, kByPairs[play.pairs], true);
}
