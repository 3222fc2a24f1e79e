/*
 * Asks the server for the rankings and keeps the lines by place, so pages that have come stay
 * while others are fetched. InGameDo asks for the lengths first, because ReadPage reads nothing
 * into a list whose count is still 0. RevData sorts the answers by kind and then tells the form
 * which page has come; RevDmgData sets only the player's own damage and place.
 */
#include "client/pvp/rankings/CTop100Manager.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/net/ReadName.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/pvp/rankings/CUI_Top100Rank.h"

using enum RankKind;

namespace {

// Not a list: as the kind of a request or an answer it means the lengths of the lists.
constexpr RankKind kCounts{0};
constexpr int kMostPlaces = 300, C_Placings_QA = 20;

int CountWithin(int64_t count, int most) { return static_cast<int>(std::clamp<int64_t>(count, 0, most)); }
// Places count from 1: page 3 begins at (3 - 1) * 10 + 1 = 21.
int FirstPlaceOf(int page) { return (page - 1) * CTop100Manager::C_Line + 1; }

}  // namespace

void CTop100Manager::ResetOnLogout() {
    m_lists.clear();
    m_updateDate.clear();
}

void CTop100Manager::InGameDo() {
    Form<CUI_Top100Rank>()->Reset();
    AskForPage(kCounts, 0);
}

void CTop100Manager::AskForPage(RankKind kind, int page) {
    Manager<CConnect>()->SedMessage(84, 1, PacketWriter().Write<uint8_t>(kind, page));
}

void CTop100Manager::RevData(PacketReader& in) {
    const auto kind = static_cast<RankKind>(in.Read<uint8_t>());
    int page = in.Read<uint8_t>();
    // The lengths belong to no page, so the form isn't told of them.
    if (kind == kCounts) return ReadCounts(in);
    if (kind == PK) page = 1;  // it comes whole
    // FirstPlaceOf(0) would give -9, and lines would land on places that don't exist.
    if (page == 0) return Log::Warning("CTop100Manager", "a ranking has no page 0");

    if (kind == Lv || kind == Gold || kind == QA)
        ReadPage(in, kind, page);
    else if (kind == PK)
        ReadWins(in);
    else if (kind == Damage)
        ReadDamage(in, page);
    else
        return;
    Form<CUI_Top100Rank>()->PageHasCome(kind, page);
}

void CTop100Manager::ReadCounts(PacketReader& in) {
    for (const RankKind kind : {Lv, Gold}) m_lists[kind].count = CountWithin(in.Read<int32_t>(), kMostPlaces);
    m_lists[QA].count = CountWithin(in.Read<uint8_t>(), C_Placings_QA);
    m_lists[PK].count = in.Read<uint8_t>();
    in.Skip(2);  // of two lists that aren't shown
    m_lists[Damage].count = CountWithin(in.Read<int32_t>(), kMostPlaces);
}

void CTop100Manager::ReadPage(PacketReader& in, RankKind kind, int page) {
    RankList& list = m_lists[kind];
    if (list.count == 0) return;
    // The lines carry no place, so it follows from the page and the count: of 23 places, page 3
    // reads 21 to 23.
    for (int place = FirstPlaceOf(page); place < FirstPlaceOf(page + 1) && place <= list.count; ++place) {
        RankLine& line = list.lines[place];
        if (kind == Lv) {
            line.Job = in.Read<uint8_t>();
            line.value = in.Read<uint8_t>();
        }
        line.Name = ReadName(in);
    }
    // Only the first page of levels or gold goes on with the player's own place.
    if (page != 1 || kind == QA) return;
    list.ownPlace = in.Read<int32_t>();
    if (kind == Lv) m_updateDate = GTransWordsFunc::GetString(in.ReadRest(), true);
}

void CTop100Manager::ReadWins(PacketReader& in) {
    RankList& list = m_lists[PK] = {.count = in.Read<uint8_t>()};
    for (int place = 1; place <= list.count; ++place) {
        in.Skip(1);  // the place once more
        // Braces evaluate from left to right, so the name is read before the wins, as the packet
        // has them.
        list.lines[place] = {ReadName(in), in.Read<uint16_t>()};
    }
}

void CTop100Manager::ReadDamage(PacketReader& in, int page) {
    RankList& list = m_lists[Damage];
    list.count = CountWithin(in.Read<uint32_t>(), kMostPlaces);
    // The page may come back with fewer lines, so its old ones go first: page 2 clears places 11
    // to 20.
    list.lines.erase(list.lines.lower_bound(FirstPlaceOf(page)),
                     list.lines.lower_bound(FirstPlaceOf(page + 1)));
    if (list.count == 0) return;
    for (int left = in.Read<uint8_t>(); left > 0; --left) {
        const int place = in.Read<uint16_t>();
        RankLine line{ReadName(in), in.Read<uint32_t>()};
        in.Skip(sizeof(uint32_t));  // the guild and the title aren't shown
        in.ReadText();
        line.Job = in.Read<uint8_t>();
        if (const auto me = QZ::InGamePlayer(); me->Name == line.Name) {
            list.ownPlace = place;
            list.ownValue = line.value;
        }
        // A place beyond 300 gets no line.
        if (place <= kMostPlaces) list.lines[place] = std::move(line);
    }
}

void CTop100Manager::RevDmgData(PacketReader& in) {
    m_lists[Damage].ownValue = in.Read<uint32_t>();
    m_lists[Damage].ownPlace = in.Read<int32_t>();
}
