// The arena's rankings and the lists of the best.
#include <span>

#include "client/base/types/GTransWordsFunc.h"
#include "sample/server/GameServer.h"
#include "sample/server/events/Events.h"
#include "sample/server/pvp/Arena.h"
#include "sample/server/social/Guilds.h"

using GTransWordsFunc::ToLocalStr;

namespace {

constexpr uint8_t kArena = 183, kLists = 84;
// Invented champions take the ids 8,000,001 to 8,000,299. PlaceIn searches by id alone, so a
// player's id must stay out of that range, or two rows would answer to it.
constexpr int32_t kFirstChampion = 8'000'001;
constexpr int kChampions = 299, kOnPage = 10, kInGroup = 10;

// A name is one of each. As many as these together are different.
constexpr const char* kFamilies[] = {"追風", "聽雨", "踏雪", "望月", "摘星", "流雲", "青鋒",
                                     "紅葉", "白浪", "飛花", "小橋", "松濤", "竹影", "荷露",
                                     "寒梅", "晚舟", "夕照", "秋水", "長亭"};
// In turn of men and women.
constexpr const char* kCallings[] = {"客",   "少俠", "居士", "娘子", "書生", "刀",   "公子", "仙子", "道人",
                                     "姑娘", "獵人", "琴師", "棋手", "茶師", "神拳", "繡娘", "鐵匠", "花匠"};

struct Champion : GuildCard {
    int winsToday = 0, gold = 0;
};

// All of it is plain arithmetic on n, without chance, so the same n gives the same champion at
// every call, and lists built anew for each request agree.
Champion Invent(int n) {
    Champion one;
    one.id = kFirstChampion + n;
    // The 19 families and 18 callings share no divisor, so a pair of them returns only after 342
    // steps, more than the 299 champions need. An even number of callings keeps their turn in step
    // with the figure, which also alternates with n.
    one.name =
        ToLocalStr(std::string(kFamilies[n % std::size(kFamilies)]) + kCallings[n % std::size(kCallings)]);
    // The first gets 20 + 74 + 0 = 94, the last 20 + 0 + 16 = 36. The sum cannot pass 116, so it
    // fits the byte.
    one.level = static_cast<uint8_t>(20 + (kChampions - n) / 4 + n * 7 % 23);
    one.job = static_cast<uint8_t>(n * 5 % 7);
    one.figure = static_cast<uint8_t>(3 + n % 2);
    // Halved first because the figure already alternates with n: 0 and 1 get hair 0, 2 and 3 get
    // hair 1, and so both figures meet all four.
    one.hair = static_cast<uint8_t>(n / 2 % 4);
    one.colours1 += (n % 5 - 2) * 100'000 + (n / 5 % 5 - 2) * 10'000 + (n % 3 - 1) * 1'000;
    // For n = 0 this is 1 + 298 + 37 = 336, for n = 298 just 1. It is at least 1, so ArenaRanking
    // drops no invented champion.
    one.wins = 1 + (kChampions - n) * (kChampions - n) / 300 + (kChampions - n) / 8;
    one.winsToday = n * 4 % 9;
    one.gold = 1000 * (n * 37 % 101);
    return one;
}

// The day's wins are copied as recorded, even when they are from an earlier day; GroupOf sets
// those to 0.
Champion ChampionOf(Visitor& one) {
    return {GuildCard::Of(*one.character), one.character->State<ArenaRecord>().winsToday,
            one.character->gold};
}

template <class Key>
std::vector<Champion> By(std::vector<Champion> list, Key key) {
    // The highest key comes first, and equal keys keep the order they had. A list from Champions,
    // sorted again by level, therefore puts more wins first among equal levels.
    std::ranges::stable_sort(list, std::greater(), key);
    return list;
}

// The most wins first.
std::vector<Champion> Champions(GameServer& server, bool withPlayers = true) {
    std::vector<Champion> list;
    // Players go in before the champions, so the stable sort places a player above a champion with
    // as many wins.
    for (Visitor* one : server.Players())
        if (withPlayers && !one->IsResident()) list.push_back(ChampionOf(*one));
    for (int n = 0; n < kChampions; ++n) list.push_back(Invent(n));
    return By(std::move(list), &Champion::wins);
}

// From 1; 0 for none.
int PlaceIn(const std::vector<Champion>& list, int32_t id) {
    const auto found = std::ranges::find(list, id, &Champion::id);
    return found != list.end() ? static_cast<int>(found - list.begin()) + 1 : 0;
}

std::vector<Champion> ArenaRanking(GameServer& server) {
    auto list = Champions(server);
    // Only players can have no wins here, and once they are dropped PlaceIn gives them 0.
    std::erase_if(list, [](const Champion& one) { return one.wins == 0; });
    return list;
}

// Those who are compared with him today, himself included: their numbers differ in the last digit.
std::vector<Visitor*> RivalsOf(Visitor& one) {
    auto rivals = one.server.Players();
    // Integer division puts the numbers 120 to 129 together. The list is a copy, so erasing leaves
    // the server's own untouched.
    std::erase_if(rivals, [&](Visitor* other) {
        return other->IsResident() || other->Id() / kInGroup != one.Id() / kInGroup;
    });
    return rivals;
}

// Champions take the free places, and win little by little until midnight.
std::vector<Champion> GroupOf(Visitor& one, double partOfDay = 1) {
    std::vector<Champion> group;
    const auto dayOf = [](Visitor& player) { return player.character->State<ArenaRecord>().day; };
    for (Visitor* rival : RivalsOf(one)) {
        group.push_back(ChampionOf(*rival));
        // Compared with the day of the one who looks, not with the clock, so a group that he left
        // unsettled is still shown as of his day.
        if (dayOf(*rival) != dayOf(one)) group.back().winsToday = 0;  // those were won on another
    }
    // Three rivals leave seven places, filled by n = 30 to 36. With ten rivals no champion is
    // added.
    for (int n = 30; group.size() < kInGroup; ++n) {
        group.push_back(Invent(n));
        // Cut to whole wins: champion 31 has 7 for the full day and 3 at noon.
        group.back().winsToday = static_cast<int>(group.back().winsToday * partOfDay);
    }
    return group;
}

void WriteLook(PacketWriter& out, const Champion& one) {
    out.Write<uint8_t>(one.figure, one.hair).Write<int32_t>(one.colours1, one.colours2);
    out.Write<uint8_t>(one.level).WriteText(one.name);
}

void WriteRow(PacketWriter& out, const Champion& one) {
    WriteLook(out.Write<int32_t>(one.id, one.wins), one);
    out.Write<uint8_t>(one.job);
}

// --- The arena

void SendInTwoParts(Visitor& one, uint8_t kind, std::vector<Champion> list, const PacketText& ownPlace = {}) {
    // This can only shorten the list. The place sent beside it comes from the whole ranking and
    // may lie beyond 300.
    list.resize(std::min<size_t>(list.size(), 300));
    PacketWriter first, second;
    // The count is that of both parts together; the second message carries none of its own.
    first.Write<uint8_t>(1).Write<int32_t>(one.Id()).WriteBytes(ownPlace).Write<uint16_t>(list.size());
    second.Write<uint8_t>(2).Write<int32_t>(one.Id());
    // Place is raised before the test, so rows 1 to 100 go into the first part and the rest into
    // the second.
    for (int place = 0; const Champion& champion : list) WriteRow(++place <= 100 ? first : second, champion);
    one.Send(kArena, kind, first);
    one.Send(kArena, kind, second);
}

void SendTop(Visitor& one, PacketReader&) {
    SendInTwoParts(one, 7, ArenaRanking(one.server), PacketWriter().Write<int32_t>(ArenaPlaceOf(one)));
}

void SendReview(Visitor& one, PacketReader&) {
    auto list = Champions(one.server, false);
    // Gold changes the order, hence the new sort: champion 0 stays at 336 without gold, while
    // champion 1 rises from 334 to 408 with 37,000.
    for (Champion& champion : list) champion.wins += champion.gold / 500;
    SendInTwoParts(one, 26, By(list, &Champion::wins));
}

void SendNearby(Visitor& one, PacketReader&) {
    const auto list = ArenaRanking(one.server);
    const int place = PlaceIn(list, one.Id());
    PacketWriter out = PacketWriter().Write<int32_t>(one.Id());
    if (place == 0) return one.Send(kArena, 10, out);
    const bool isFirst = place == 1, isLast = place == std::ssize(list);
    out.Write<int32_t>(place, list[place - 1].wins).Write<uint8_t>(isFirst ? 3 : isLast ? 1 : 2);
    // The nearest one ahead comes first: for place 5 these are places 4 and 3. For place 2 the
    // second row is a blank champion, so that two rows are written all the same.
    if (!isFirst)
        for (const int ahead : {1, 2}) WriteRow(out, place > ahead ? list[place - 1 - ahead] : Champion());
    // Places count from 1 and the list from 0, so this is the one right behind.
    if (!isLast) WriteRow(out, list[place]);
    one.Send(kArena, 8, out);
}

// The last season has ended when the world begins.
struct LastSeason {
    PacketText guilds;
};

// The guilds are kept as finished bytes, and SendGuilds puts the reader's id before them. Later
// wins or changes of members do not show.
void NoteGuilds(GameServer& server) {
    PacketWriter out;
    for (const Guild* guild : GuildsByWins(server)) {
        out.Write<uint32_t>(guild->serial)
            .WriteText(guild->name)
            .Write<int32_t>(ArenaWinsOf(server, *guild), guild->members.size());
        out.Write<uint8_t>(1).WriteText(guild->Chief().name);
    }
    server.State<LastSeason>().guilds = out;
}

void SendGuilds(Visitor& one, PacketReader&) {
    const PacketText& guilds = one.server.State<LastSeason>().guilds;
    one.Send(kArena, 27, PacketWriter().Write<uint8_t>(1).Write<int32_t>(one.Id()).WriteBytes(guilds));
}

// --- The lists of the best. Clients read pages by the counts that they got at first, so these never change.

enum List : uint8_t { kCounts, kLevel, kGold, kQuiz, kWins, kDamage = 7 };
constexpr int kListed = 60, kInQuiz = 20, kWinners = 14;

int DamageOf(const Champion& one) { return one.level * one.level + one.wins * 3; }

void SendPage(Visitor& one, PacketReader& in) {
    const auto kind = in.Read<uint8_t>(), page = in.Read<uint8_t>();
    PacketWriter out = PacketWriter().Write<uint8_t>(kind, page);
    const auto all = Champions(one.server);
    // Pages 0 and 1 both start at row 0, page 3 at row 20.
    const int first = std::max(page - 1, 0) * kOnPage;
    // Offset and length are both held within count: page 6 of 60 gives rows 50 to 59, page 7 gives
    // none. The span points into the list, which must outlive it.
    const auto pageOf = [&](const std::vector<Champion>& list, int count) {
        return std::span(list).subspan(std::min(first, count), std::clamp(count - first, 0, kOnPage));
    };
    if (kind == kCounts) {
        out.Write<int32_t>(kListed, kListed).Write<uint8_t>(kInQuiz, kWinners, 0, 0).Write<int32_t>(kListed);
    } else if (kind == kLevel || kind == kGold) {
        const auto list = kind == kLevel ? By(all, &Champion::level) : By(all, &Champion::gold);
        for (const Champion& row : pageOf(list, kListed)) {
            if (kind == kLevel) out.Write<uint8_t>(row.job, row.level);
            out.WriteText(row.name);
        }
        if (page == 1) out.Write<int32_t>(PlaceIn(list, one.Id()));
        if (page == 1 && kind == kLevel) out.WriteBytes(ToLocalStr("榜單剛剛更新"));
    } else if (kind == kQuiz) {
        const auto list = By(Champions(one.server, false), &Champion::winsToday);
        for (const Champion& row : pageOf(list, kInQuiz)) out.WriteText(row.name);
    } else if (kind == kWins) {
        out.Write<uint8_t>(kWinners);
        // The page asked for plays no part here. Indexing needs no check, as the champions alone
        // fill more than fourteen rows.
        for (int i = 0; i < kWinners; ++i)
            out.Write<uint8_t>(i + 1).WriteText(all[i].name).Write<uint16_t>(all[i].wins);
    } else if (kind == kDamage) {
        const auto list = By(all, DamageOf);
        // This list has an extra message with the reader's own damage and place, sent ahead of the
        // page.
        one.Send(kLists, 3,
                 PacketWriter().Write<int32_t>(DamageOf(ChampionOf(one)), PlaceIn(list, one.Id()), 0));
        out.Write<uint32_t>(kListed).Write<uint8_t>(pageOf(list, kListed).size());
        for (int place = first; const Champion& row : pageOf(list, kListed))
            out.Write<uint16_t>(++place)
                .WriteText(row.name)
                .Write<uint32_t>(DamageOf(row), 0)
                .WriteText({})
                .Write<uint8_t>(row.job);
    }
    one.Send(kLists, 2, out);
}

const On kStart{Hooks::Start, NoteGuilds, /*after the guilds*/ 10};
const Answers kAnswers{
    {183, 7, SendTop}, {183, 8, SendNearby}, {183, 26, SendReview}, {183, 27, SendGuilds}, {84, 1, SendPage}};
const EventActions kActions{{"show-rankings", [](Visitor& one, CommandWords&) {
                                 one.Send(kLists, 1);
                                 return Then::GoOn;
                             }}};
const EventTests kTests{{"database", [](Visitor& one, CommandWords& words) {
                             return one.server.number / 100 == words.Number();
                         }}};

}  // namespace

PacketText LooksOfTheBest(GameServer& server) {
    const auto champions = Champions(server, false);
    PacketWriter out;
    // The two best champions get the titles 2 and 3.
    for (uint8_t title = 2; const Champion& one : std::span(champions).first(2)) {
        out.Write<int32_t>(one.id)
            .Write<uint8_t>(one.figure, one.hair)
            .Write<int32_t>(one.colours1, one.colours2);
        const Character dressed = Character::Begin(one.figure, one.hair).value();
        for (const uint16_t item : dressed.equipment) out.Write<uint16_t>(item);
        out.WriteText(one.name).Write<uint8_t>(title++);
    }
    return out;
}

int ArenaPlaceOf(Visitor& one) { return PlaceIn(ArenaRanking(one.server), one.Id()); }

// Nobody is behind somebody with as many wins.
int PlaceInGroupOf(Visitor& one) {
    // Wins of 7, 7 and 5 give the places 1, 1 and 3. GroupOf runs with a full day here, so
    // champions count with all the wins that they will have by midnight.
    const int wins = ChampionOf(one).winsToday;
    return 1 + static_cast<int>(std::ranges::count_if(
                   GroupOf(one), [wins](const Champion& other) { return other.winsToday > wins; }));
}

// Who is to take a reward goes on seeing what it is for.
void SendTodaysGroup(Visitor& one) {
    for (Visitor* reader : RivalsOf(one)) {
        // The reader's own record sets the share of the day: for day 40 and a clock at 40.25,
        // champions show a quarter of their wins, and from 41 on all.
        const auto& record = reader->character->State<ArenaRecord>();
        if (reader != &one && record.rewardedPlace != 0) continue;
        // He may come back before the day that he left on is settled.
        const auto group = GroupOf(*reader, std::min(one.server.clock.Date() - record.day, 1.0));
        // The count leaves out the reader, who is in his own group and is skipped below.
        PacketWriter out =
            PacketWriter().Write<uint8_t>(1).Write<int32_t>(reader->Id()).Write<uint8_t>(group.size() - 1);
        for (const Champion& other : group)
            if (other.id != reader->Id())
                WriteLook(out.Write<int32_t>(other.id).Write<uint16_t>(other.winsToday), other);
        reader->Send(kArena, 13, out);
    }
}
