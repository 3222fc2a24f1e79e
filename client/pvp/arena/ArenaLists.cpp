// The rankings of the arena, as they are asked for and arrive.
#include <algorithm>

#include "client/base/app/QZ.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/ReadName.h"
#include "client/base/types/Numbers.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/pvp/arena/CPkManager.h"

namespace {

// A name without a number takes the next one: kNearby is 8 and kGuilds 27.
enum : uint8_t { kTop = 7, kNearby, kReview = 26, kGuilds };
constexpr int kNotRanked = 1400327, kNobodyNearby = 1400328;
constexpr uint8_t kSecondPart = 2;
constexpr size_t kInFirstPart = 100;

using Players = ArenaList<T_OnePkRankStr>;

// Up to the name. `Wins` is the width of that field.
template <class Wins>
T_OnePkRankStr ReadPlayer(PacketReader& in) {
    // Initializers in braces are evaluated from left to right, so the fields are read in the order
    // written here. Moving one would shift the bytes for those after it.
    return {.ID = in.Read<int32_t>(),
            .WinNum = in.Read<Wins>(),
            .Sex = in.Read<uint8_t>(),
            .HeadStyle = in.Read<uint8_t>(),
            .Pall1 = in.Read<int32_t>(),
            .Pall5 = in.Read<int32_t>(),
            .Lv = in.Read<uint8_t>(),
            .Name = ReadName(in)};
}

T_OnePkRankStr ReadRow(PacketReader& in) {
    T_OnePkRankStr row = ReadPlayer<int32_t>(in);
    row.Job = in.Read<uint8_t>();
    return row;
}

// The values are matched by position, so they must keep the order of the fields in T_OnePkRankStr.
// The wins come from the caller, since the two lists that use this count them differently.
T_OnePkRankStr OwnRow(int wins) {
    const auto me = QZ::InGamePlayer();
    return {me->ID(),
            wins,
            me->OwnSex(),
            me->HeadStyle,
            me->Patt1,
            me->Patt2,
            Limit<uint8_t>(me->Lv()),
            me->Name,
            static_cast<uint8_t>(me->Job)};
}

void ReadFirstPart(PacketReader& in, Players& list) {
    // The list gets its full length at once, with empty rows for those still to come. For 250
    // players, rows 0 to 99 are filled now and 100 to 249 stay without an ID until the second
    // part.
    list.rows.assign(std::min<int>(in.Read<uint16_t>(), ArenaLists::kMostPlayers), {});
    for (size_t i = 0; i < std::min(list.rows.size(), kInFirstPart); ++i) list.rows[i] = ReadRow(in);
    list.awaitsRest = true;
    ++list.arrivals;
}

// Relies on the length that the first part has set: with 250 rows it reads 150, with 100 or fewer
// none. The request ends only here, because the first part is just half of the answer.
void ReadSecondPart(PacketReader& in, Players& list, PendingRequest& request) {
    for (size_t i = kInFirstPart; i < list.rows.size(); ++i) list.rows[i] = ReadRow(in);
    list.awaitsRest = false;
    request.End();
}

}  // namespace

void CPkManager::RequireTop10RankPlayersInfos() { m_top.Send(C_Type_PK, kTop); }
void CPkManager::RequireNearByRankInfo() { m_nearby.Send(C_Type_PK, kNearby); }
void CPkManager::RequireReviewPersonal() { m_review.Send(C_Type_PK, kReview); }
// Goes out without a PendingRequest, so RevReviewTop100OrganList has none to end.
void CPkManager::RequireReviewGuild() { Send(kGuilds); }

void CPkManager::RevTop100Rank(PacketReader& in) {
    const auto part = in.Read<uint8_t>();
    if (!ReadsOwnId(in)) return;
    if (part == kSecondPart) return ReadSecondPart(in, m_lists.top, m_top);
    // Only the first part carries the player's own rank, between the ID and the rows.
    QZ::InGamePlayer()->m_iPkRankToday = in.Read<int32_t>();
    ReadFirstPart(in, m_lists.top);
}

void CPkManager::RevReviewPersonalInfo(PacketReader& in) {
    const auto part = in.Read<uint8_t>();
    if (!ReadsOwnId(in)) return;
    if (part == kSecondPart) return ReadSecondPart(in, m_lists.review, m_review);
    ReadFirstPart(in, m_lists.review);
}

void CPkManager::RevNearByRank(PacketReader& in) {
    constexpr uint8_t kBothSides = 2, kBehindOnly = 3, kNobody = 4;  // otherwise only those ahead
    // These are indices into the rows: 0 and 1 for those ahead, 2 for the player, 3 for the one
    // behind.
    enum { kSecondAhead, kAhead, kOwn, kBehind, kRows };
    Players& list = m_lists.nearby;
    // Ended before the ID is checked, so that any answer frees the request.
    m_nearby.End();
    if (!ReadsOwnId(in)) return;
    // Turns the player's place into that of the first row: place 10 gives 8, and the rows stand
    // for 8 to 11. Place 1 gives -1, and the rows ahead stay empty. The upper limit leaves room to
    // add a row index without overflow.
    m_lists.firstNearby = std::clamp(in.Read<int32_t>(), 0, INT32_MAX - kRows) - kOwn;
    list.rows.assign(kRows, {});
    list.rows[kOwn] = OwnRow(in.Read<int32_t>());
    // Decides how many rows follow: three for kBothSides, one for kBehindOnly, none for kNobody,
    // otherwise two. Of those ahead, the nearer one comes first.
    const auto mode = in.Read<uint8_t>();
    if (mode == kNobody) Tell(kNobodyNearby);
    if (mode != kNobody && mode != kBehindOnly)
        for (const int row : {kAhead, kSecondAhead}) list.rows[row] = ReadRow(in);
    if (mode == kBothSides || mode == kBehindOnly) list.rows[kBehind] = ReadRow(in);
    ++list.arrivals;
}

void CPkManager::RevNotInRank(PacketReader& in) {
    m_nearby.End();
    if (!ReadsOwnId(in)) return;
    Tell(kNotRanked);
    QZ::InGamePlayer()->m_iPkRankToday = 0;
}

void CPkManager::RevReviewTop100OrganList(PacketReader& in) {
    in.Skip(1);
    if (!ReadsOwnId(in)) return;
    auto& rows = m_lists.guilds.rows;
    rows.clear();
    // The list has no count; a serial of 0 ends it, or the limit does.
    while (rows.size() < ArenaLists::kMostGuilds) {
        const auto serial = in.Read<uint32_t>();
        if (serial == 0) break;
        rows.push_back({serial, ReadName(in), in.Read<int32_t>()});
        in.Skip(sizeof(int32_t) + 1);  // its members and level aren't shown, nor is its chief
        in.ReadText();
    }
    ++m_lists.guilds.arrivals;
}

// The server sends the others; among equals the player stands first.
void CPkManager::Analyse10PkRankPlayersInfo(PacketReader& in) {
    // The result is kept for later because the count has to be read first: one above 0 lifts
    // m_bDontShowTodayRank10 before the ID matters.
    const bool isOwn = ReadsOwnId(in);
    int count = in.Read<uint8_t>();
    if (count != 0) m_state.standing.m_bDontShowTodayRank10 = false;
    if (!isOwn) return;
    auto& rows = m_lists.today.rows;
    rows = {OwnRow(QZ::InGamePlayer()->m_uPKVictoryCount)};
    rows.front().Job = 0;  // the others come without one, too
    // Wins take two bytes here instead of four, and no job follows the name. With the player's own
    // row in the list, at most nine others fit.
    for (; count > 0 && rows.size() < ArenaLists::kToday; --count) rows.push_back(ReadPlayer<uint16_t>(in));
    // The stable sort keeps equals in their order, and the player was put in first. Own 5 against
    // 7, 5 and 3 gives 7, own 5, 5, 3.
    std::ranges::stable_sort(rows, std::greater(), &T_OnePkRankStr::WinNum);
    ++m_lists.today.arrivals;
}
