// The timetable of activities and the way there, their exchange, fireworks and stars.
#include "sample/server/activities/Activities.h"

#include <cmath>

#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/gStarSystemConst.h"
#include "sample/server/events/Events.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/items/Things.h"

using GTransWordsFunc::ToLocalStr;

// The call goes through the visitor's own Every, with a period of 60 seconds.
void EachMinute(Visitor& one, void (*call)(Visitor&)) {
    if (!one.IsResident()) one.Every(60, call);
}

namespace {

// --- The timetable. Only the market has days of its own.

struct Activity {
    const char* name;
    uint8_t weekday;  // 0 for every day
    // In hours of the day. StatusOf measures both against the hour of one day, so fromHour + hours
    // must not pass 24; a row can't run over midnight.
    int fromHour, hours;
    uint16_t scene, x, y;
    const char* about;
};
// The place in this table, from 1, is the number that the client gets from SendTimetable and sends
// back to Travel. Keep all of it in one order.
constexpr Activity kTimetable[] = {
    {"每日答題", 0, 0, 24, 108, 680, 1080,
     "找考官阿墨答十道題，答對幾道就有幾枚慶典印花，一天算最好的一次。"},
    {"煙花大會", 0, 0, 24, 108, 880, 1090, "向煙花阿彩買幾支煙花，大家一起放。"},
    {"放星星", 0, 0, 24, 108, 1060, 1110, "請觀星婆婆把一顆星星送回天上。"},
    {"周末市集", 6, 9, 9, 101, 1205, 1625,
     "杏兒的攤子旁邊，今天多了點心和山貨。找管事老周，自己也能擺一攤。"},
    {"周日市集", 7, 9, 6, 101, 1205, 1625,
     "昨天沒賣完的，今天再賣半天：杏兒的雜貨、點心、山貨，還有你自己的。"},
    {"客棧茶會", 0, 15, 2, 102, 520, 800, "下午到圓嬸的客棧坐坐，和大家聊聊天。"},
    {"篝火晚會", 0, 19, 3, 108, 760, 600,
     "天黑以後，大家圍著原野上的篝火坐著聊天。“社交”的表情裡，也有坐下。"},
};
enum Status : uint8_t { kWaiting = 1, kOpen, kOver };

// Gives 1 for Monday to 7 for Sunday. Day 0 of an OLE date was a Saturday: (0 + 5) % 7 + 1 = 6,
// and day 2 gives 1, a Monday.
int Weekday(const ServerClock& clock) { return (static_cast<int>(clock.Date()) + 5) % 7 + 1; }

// A wrong day counts as waiting, not as over, so on a Sunday the Saturday market is already
// waiting for the next one. The closing hour is excluded: the tea party with 15 and 2 is open from
// 15:00 until just before 17:00.
Status StatusOf(const Activity& activity, const ServerClock& clock) {
    // The fraction of the date is the time of day: .625 * 24 = 15.
    const double hour = std::fmod(clock.Date(), 1) * 24;
    if ((activity.weekday && activity.weekday != Weekday(clock)) || hour < activity.fromHour) return kWaiting;
    return hour < activity.fromHour + activity.hours ? kOpen : kOver;
}

void SendTimetable(Visitor& one, PacketReader&) {
    constexpr uint8_t kLeastLevel = 1;
    const ServerClock& clock = one.server.clock;
    PacketWriter out;
    out.Write<uint8_t>(Weekday(clock)).Write<int32_t>(1);
    int number = 0;
    for (const Activity& it : kTimetable) {
        out.Write<uint8_t>(++number, 0, it.weekday).WriteText(ToLocalStr(it.name));
        // The start is given as today's date plus a part of the day, 19 / 24 for the bonfire. That
        // holds for a market on another weekday too; the weekday written before it tells them
        // apart.
        out.Write<double>(std::floor(clock.Date()) + it.fromHour / 24.0);
        // In minutes, and up to 24 * 60 = 1440, hence the 16 bits.
        out.Write<uint16_t>(it.hours * 60, it.scene, it.x, it.y)
            .Write<uint8_t>(kLeastLevel, StatusOf(it, clock));
        out.WriteText(ToLocalStr(it.about)).Write<uint8_t>(1);
    }
    one.Send(90, 0, out);
}

struct ToldStatuses {
    PacketText last;
};

// Builds the whole packet each time and sends it only if a byte differs from the one sent last.
// The weekday is part of it, so a new day is told as well. As it runs once a minute, a client may
// learn of a change up to a minute late.
void TellChanges(Visitor& one) {
    PacketWriter out;
    out.Write<uint8_t>(0, Weekday(one.server.clock));
    int number = 0;
    for (const Activity& it : kTimetable) out.Write<uint8_t>(++number, StatusOf(it, one.server.clock));
    const PacketText now = out;
    if (std::exchange(one.State<ToldStatuses>().last, now).bytes != now.bytes) one.Send(90, 1, now);
}

void Travel(Visitor& one, PacketReader& in) {
    // A number 0 wraps around to a huge index, so the one comparison below refuses both 0 and a
    // number past the end.
    const size_t index = in.Read<uint8_t>() - 1u;
    const Activity* to = index < std::size(kTimetable) ? &kTimetable[index] : nullptr;
    // The status is worked out anew, since the list that the client shows may be older than the
    // closing hour.
    const bool goes = to && StatusOf(*to, one.server.clock) == kOpen && !IsFighting(one) && !IsInEvent(one);
    // The answer goes out in either case, and before the move.
    one.Send(90, 2, PacketWriter().Write<bool>(goes));
    if (goes) one.MoveTo(to->scene, to->x, to->y);
}

// --- The exchange. An offer's place in the list, from 1, is its number and that of its counter.

struct Offer {
    Reward gives;
    Reward takes;
    int gold;
    uint8_t badge;
    uint8_t limit;  // for each player; 0 for none
};
// An offer's index is also that of its count in Exchanged. Inserting a row in the middle would
// hand the counts to other offers.
constexpr Offer kOffers[] = {
    {{kHeartFirework, 3}, {kFestivalStamp, 2}, 0, 2, 0},
    {{kReCheckinCard, 1}, {kFestivalStamp, 3}, 200, 5, 1},
    {{kRedLuckyBag, 1}, {kFestivalStamp, 2}, 0, 1, 0},
    {{kNewYearFirework, 3}, {kFestivalStamp, 3}, 0, 1, 0},
    {{kHoneyCake, 5}, {kFestivalStamp, 1}, 0, 0, 0},
    {{34107, 1}, {kFestivalStamp, 10}, 0, 3, 2},
    {{kBigBanger, 2}, {}, 300, 0, 0},
};
// Only offers with a limit are counted; for the others the count stays 0. It can't overflow,
// because Exchange raises it only while it is below the limit.
struct Exchanged {
    std::array<uint8_t, std::size(kOffers)> times{};
};

void SendCounts(Visitor& one) {
    PacketWriter out;
    out.Write<uint8_t>(std::size(kOffers));
    for (const uint8_t times : one.character->State<Exchanged>().times) out.Write<uint8_t>(times);
    one.Send(75, 202, out);
}

void SendOffers(Visitor& one) {
    PacketWriter out;
    out.Write<int32_t>(std::size(kOffers));
    int number = 0;
    for (const Offer& it : kOffers) {
        out.Write<int32_t>(++number);
        // Each offer has three slots for things, and the third stays empty. Without it the fields
        // that follow would shift.
        for (const Reward& thing : {it.gives, it.takes, Reward{}})
            out.Write<uint16_t>(thing.item).Write<uint8_t>(thing.quantity);
        // The last byte names the counter, or 0 for an offer without a limit: the second offer
        // ends with 1, 2 and the first with 0, 0.
        out.Write<int32_t>(it.gold).Write<uint8_t>(it.badge, 0, it.limit, it.limit ? number : 0);
    }
    one.Send(75, 200, out);
    SendCounts(one);
}

enum ExchangeResult : uint8_t {
    kDone = 1,
    kLacksItems = 5,
    kLimitReached,
    kLacksGold,
    kNoSuchOffer,
    kNoRoom
};

// All refusals come before the first loss, so a failed exchange costs nothing.
ExchangeResult Exchange(Visitor& one, size_t index) {
    if (index >= std::size(kOffers)) return kNoSuchOffer;
    const Offer& offer = kOffers[index];
    uint8_t& times = one.character->State<Exchanged>().times[index];
    if (offer.limit && times >= offer.limit) return kLimitReached;
    // An offer that takes no thing has the quantity 0 here, which passes this check whatever the
    // bag holds.
    if (CountOf(one, offer.takes.item) < offer.takes.quantity) return kLacksItems;
    if (one.character->gold < offer.gold) return kLacksGold;
    // The last step that can fail. It has to come before the price is taken, or a full bag would
    // cost the player the stamps.
    if (!Give(one, offer.gives.item, offer.gives.quantity)) return kNoRoom;
    if (offer.takes.item) Take(one, offer.takes.item, offer.takes.quantity);
    if (offer.gold) TakeGold(one, offer.gold);
    if (offer.limit) ++times;
    SendCounts(one);
    return kDone;
}

void AnswerExchange(Visitor& one, PacketReader& in) {
    // Exchange runs while this packet is being built, so after a success the counts reach the
    // client before the result. A number 0 wraps around and ends as kNoSuchOffer.
    one.Send(75, 201, PacketWriter().Write<uint8_t>(Exchange(one, in.Read<uint16_t>() - 1u)));
}

// --- The sky

bool LightFirework(Visitor& one, uint8_t place, uint8_t) {
    // The order matters: the place in this list, from 1, is the kind that the client is told to
    // show.
    constexpr std::array kByKind{kBanger, kBigBanger, kHeartFirework, kNewYearFirework};
    const auto found = std::ranges::find(kByKind, one.character->ItemAt(place));
    // Anything else is left in the bag, and the use is not handled here.
    if (found == kByKind.end()) return false;
    TakeAt(one, place);
    const int colour = one.server.Chance("fireworks").Roll(1, 3);  // the same for all who see it
    one.SendToScene(
        23, 148, PacketWriter().Write<int32_t>(one.Id()).Write<uint8_t>(found - kByKind.begin() + 1, colour));
    return true;
}

Then ReleaseStar(Visitor& one, CommandWords&) {
    const int kind = one.server.Chance("stars").Roll(1, gStarSystemConst::StarnowCount);
    one.Send(15, 20, PacketWriter().Write<uint8_t>(kind, 1));
    one.Send(20, 10);  // the event goes on, which the client holds back until the show is over
    return Then::WaitForClient;
}

const Answers kAnswers{{89, 0, SendTimetable}, {89, 1, Travel}, {75, 200, AnswerExchange}};
// The offers are sent unasked on entering, while the timetable waits until the client asks for it.
const On kEnter{Hooks::EnterGame, [](Visitor& one) {
                    SendOffers(one);
                    EachMinute(one, TellChanges);
                }};
const On kUse{Hooks::UseItem, LightFirework};
const EventActions kActions{{"release-star", ReleaseStar}};

}  // namespace

bool IsMarketOpen(const ServerClock& clock) {
    // Every row with a weekday counts as the market. Another activity that gets a day of its own
    // would open the market too, unless this test changes.
    return std::ranges::any_of(
        kTimetable, [&](const Activity& it) { return it.weekday && StatusOf(it, clock) == kOpen; });
}
