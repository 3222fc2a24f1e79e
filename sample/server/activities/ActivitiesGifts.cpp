// The daily check-in, and the lottery for time spent in the game.
#include "client/base/types/OleDate.h"
#include "sample/server/activities/Activities.h"
#include "sample/server/events/Missions.h"
#include "sample/server/items/Things.h"
#include "sample/server/social/SocialChat.h"

namespace {

constexpr uint16_t kHasArrived = 12051;  // the mark with which both begin

// --- Checking in

constexpr Reward kWeek[] = {{kRiceBall, 3},      {kBanger, 2},    {kHerbTea, 3},      {kSweetPotato, 2},
                            {kFestivalStamp, 2}, {kHoneyCake, 2}, {kHeartFirework, 1}};
// The first number is a count of check-ins within the month, not a date.
constexpr std::pair<int, Reward> kForCounts[] = {{3, {kReCheckinCard, 1}},
                                                 {7, {kFestivalStamp, 5}},
                                                 {14, {kNewYearFirework, 5}},
                                                 {21, {34107, 1}},
                                                 {28, {kFestivalStamp, 20}}};
constexpr int kDays = 31;
// The first byte of the packets 1, 30. In a request, CheckIn takes everything but kCheckin as
// making up for a missed day.
enum CheckinKind : uint8_t { kRewards = 1, kState, kCheckin, kReCheckin, kPrices };

// Each week brings more of the same.
Reward RewardOf(int checkin) {
    // Counts from 1. The ninth check-in has the index 8: 8 % 7 = 1 picks the bangers, and 8 / 7 =
    // 1 is added to their 2, which makes 3.
    const Reward& first = kWeek[(checkin - 1) % 7];
    return {first.item, static_cast<uint8_t>(first.quantity + (checkin - 1) / 7)};
}
// Every second one costs a card more: 1, 1, 2, 2, 3 and so on.
int CardsFor(int reCheckin) { return (reCheckin + 1) / 2; }

// The count holds all check-ins of the month, those made up included; madeUp is how many of them
// were. isDone belongs to the day in today.
struct Checkins {
    std::string month;
    int today = 0, count = 0, madeUp = 0;
    bool isDone = false;
};

// Brings them up to date, and answers whether another day has begun.
bool TurnPage(Visitor& one) {
    Checkins& own = one.character->State<Checkins>();
    const double date = one.server.clock.Date();
    // A new month sets all the rest back to its defaults. With today at 0 the comparison below
    // sees a new day even when the number is the same, as from the 5th of one month to the 5th of
    // the next.
    if (const std::string month = OleDate::Text(date, "yyyy-MM"); own.month != month) own = {month};
    const int today = std::stoi(OleDate::Text(date, "d"));
    if (std::exchange(own.today, today) == today) return false;
    own.isDone = false;
    return true;
}

void SendState(Visitor& one) {
    const Checkins& own = one.character->State<Checkins>();
    one.Send(1, 30, PacketWriter().Write<uint8_t>(kReCheckin, own.madeUp));
    one.Send(1, 30,
             PacketWriter()
                 .Write<uint8_t>(kState, own.count, own.isDone ? 1 : 0, own.today)
                 .Write<int32_t>(one.Id()));
}

// Rewards and prices come from the same functions that CheckIn uses, so what the client shows is
// what it will get. All 31 rows are sent, however long the month is.
void SendTables(Visitor& one) {
    PacketWriter rewards, prices;
    const auto write = [&](int number, Reward reward) {
        rewards.Write<uint8_t>(number).Write<uint16_t>(reward.item).Write<uint8_t>(reward.quantity);
    };
    rewards.Write<uint8_t>(kRewards, kDays);
    for (int checkin = 1; checkin <= kDays; ++checkin) write(checkin, RewardOf(checkin));
    rewards.Write<uint8_t>(std::size(kForCounts));
    for (const auto& [count, reward] : kForCounts) write(count, reward);
    one.Send(1, 30, rewards);
    prices.Write<uint8_t>(kPrices);
    for (int reCheckin = 1; reCheckin <= kDays; ++reCheckin) prices.Write<int32_t>(CardsFor(reCheckin));
    one.Send(1, 30, prices);
}

// Both rewards of a check-in, or neither.
bool GiveRewards(Visitor& one, int checkin) {
    const Reward daily = RewardOf(checkin);
    // The daily reward goes first; if the extra one then finds no room, it is taken back below.
    // The third check-in, for instance, gives 3 herb teas and a card.
    if (!Give(one, daily.item, daily.quantity, Giving::Silent)) return false;
    for (const auto& [count, extra] : kForCounts)
        if (count == checkin && !Give(one, extra.item, extra.quantity)) {
            Take(one, daily.item, daily.quantity);
            return false;
        }
    return true;
}

void CheckIn(Visitor& one, PacketReader& in) {
    constexpr int kNotNow = 60025;
    // Midnight may have passed since the last CountMinute, and everything below relies on today
    // and isDone.
    TurnPage(one);
    Checkins& own = one.character->State<Checkins>();
    const bool forToday = in.Read<uint8_t>() == kCheckin;
    // Today counts as missed only once it is over. On the 10th with 6 check-ins and today's still
    // open, 10 - 6 - 1 = 3 are missed; after today's it is 10 - 7 - 0, again 3.
    const int missed = own.today - own.count - (own.isDone ? 0 : 1), cards = CardsFor(own.madeUp + 1);
    const bool may = forToday ? !own.isDone : missed > 0 && CountOf(one, kReCheckinCard) >= cards;
    if (!may) ShowText(one, kNotNow);
    // The count goes up only after both rewards are in the bag, so a check-in without room can be
    // tried again.
    if (may && IsMissionDone(one, kHasArrived) && GiveRewards(one, own.count + 1)) {
        const Reward got = RewardOf(++own.count);
        if (forToday) {
            own.isDone = true;
        } else {
            // The price was worked out before madeUp goes up, so it is the one that was checked.
            Take(one, kReCheckinCard, cards);
            ++own.madeUp;
        }
        one.Send(1, 30,
                 PacketWriter()
                     .Write<uint8_t>(kCheckin)
                     .Write<uint16_t>(got.item)
                     .Write<uint8_t>(got.quantity)
                     .Write<bool>(forToday));
    }
    // Sent after a refusal too, which puts the client's view right again.
    SendState(one);
}

// --- The lottery

constexpr int kMinutesPerDraw = 10, kMostDraws = 3;
constexpr Reward kPrizes[] = {
    {kHoneyCake, 2}, {kBanger, 3}, {kFestivalStamp, 2}, {kReCheckinCard, 1}, {kBigBanger, 1}};

// A new character starts with one draw. The minutes are those since the last one was earned, from
// 0 to 9.
struct Draws {
    int stored = 1, minutes = 0;
};

void SendDraws(Visitor& one) {
    const Draws& own = one.character->State<Draws>();
    one.Send(122, 1, PacketWriter().Write<uint8_t>(own.stored).Write<uint16_t>(kMinutesPerDraw, own.minutes));
}

void Draw(Visitor& one, PacketReader&) {
    Draws& own = one.character->State<Draws>();
    const Reward prize = one.server.Chance("lottery").Pick(kPrizes);
    // The draw is spent only if the prize found room; otherwise it stays stored.
    if (own.stored == 0 || !Give(one, prize.item, prize.quantity, Giving::Silent)) return;
    --own.stored;
    one.Send(122, 2, PacketWriter().Write<uint16_t>(prize.item).Write<uint8_t>(prize.quantity));
    SendDraws(one);
}

void CountMinute(Visitor& one) {
    // Lets a new day appear for a player who stays on past midnight.
    if (TurnPage(one)) SendState(one);
    Draws& own = one.character->State<Draws>();
    // With 3 draws stored the minutes stand still, as the second half is not evaluated. Otherwise
    // the tenth minute gets past this line and turns into a draw.
    if (own.stored == kMostDraws || ++own.minutes < kMinutesPerDraw) return;
    own = {own.stored + 1, 0};
    SendDraws(one);
}

void Enter(Visitor& one) {
    // First, so that the state sent below is that of today.
    TurnPage(one);
    SendTables(one);
    SendState(one);
    SendDraws(one);
    EachMinute(one, CountMinute);
}

void Furnish(Visitor& one) {
    FinishMission(one, kHasArrived);
    TurnPage(one);
    Checkins& own = one.character->State<Checkins>();
    // Leaves days to make up for: on the 10th the count is 7, so besides today 2 are missed.
    // TurnPage must have set today before; early in the month the count stays at 0.
    own.count = std::max(own.today - 3, 0);
}

const Answers kAnswers{{1, 30, CheckIn}, {122, 2, Draw}};
const On kEnter{Hooks::EnterGame, Enter};
const On kRich{Hooks::PrepareRich, Furnish};

}  // namespace
