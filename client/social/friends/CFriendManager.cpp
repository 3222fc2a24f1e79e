/*
 * Keeps the friend list in step with the server and carries friend requests both ways. The
 * requests only send; the list itself changes when the server's messages arrive, through Put,
 * Update and DeleteFriend, or through AddMarryToTop for the spouse's card. That card, when there
 * is one, is the first element, and m_hasSpouseCard must agree with this, because searches for
 * ordinary entries start behind it. Whatever alters the list also raises m_changes, by which the
 * forms notice that they must redraw.
 */
#include "client/social/friends/CFriendManager.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/net/ReadName.h"
#include "client/base/ui/Tell.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/pvp/arena/CPkManager.h"
#include "client/social/OpenQuestion.h"
#include "client/social/PlayerNews.h"
#include "client/social/wedding/CWeddingManager.h"

namespace {

constexpr uint8_t kFriends = 14;
enum : uint8_t { kAsk = 2, kAnswer, kDelete, kForgetSpouse };

constexpr int kBeforeName = 50066, kIsFriendNow = 50067, kRefuses = 50068, kIsFriendNoMore = 50070,
              kGaveNoAnswer = 1900008, kIsBusy = 40067, kWantsToBeFriends = 72201, kListIsFull = 20504;

// The server's own senders have numbers, but are nobody's friends.
constexpr int kSystem = 100, kLastReserved = 102;
bool IsPlayer(int id) { return id > 0 && (id <= kSystem || id > kLastReserved); }

void Send(uint8_t kind, int id) {
    Manager<CConnect>()->SedMessage(kFriends, kind, PacketWriter().Write<int32_t>(id));
}

void SendAnswer(int to, OpenQuestion::Answer answer) {
    Manager<CConnect>()->SedMessage(kFriends, kAnswer,
                                    PacketWriter().Write<int32_t>(to).Write<uint8_t>(answer));
}

void SetColors(TOneFriend& entry, int first, int second) {
    entry.PlayerPallet.SeparatePatt(entry.Palette1 = first, 1);
    entry.PlayerPallet.SeparatePatt(entry.Palette5 = second, 5);
}

// From the name to the nickname, as all messages about a friend have it.
void ReadLook(PacketReader& in, TOneFriend& entry) {
    entry.Name = ReadName(in);
    entry.LV = in.Read<uint8_t>();
    entry.Job = static_cast<E_CareerType>(in.Read<uint8_t>());
    for (uint8_t* field : {&entry.Degree, &entry.Element, &entry.Sex, &entry.HeadStyle})
        *field = in.Read<uint8_t>();
    // Two declarators are read one after the other. As arguments of one call the reads could
    // happen in either order, and the colours could be swapped.
    const int first = in.Read<int32_t>(), second = in.Read<int32_t>();
    SetColors(entry, first, second);
    entry.Nickname = ReadName(in);
}

// VIPLevel, PKWinNum and ConnectStatus aren't taken from the player and keep their defaults;
// AddMarryToTop sets the last one itself.
TOneFriend EntryOf(const CBasePlayer& player) {
    TOneFriend entry{.ID = player.ID(),
                     .Face = player.Face,
                     .Name = player.Name,
                     .LV = player.Lv(),
                     .Job = player.Job,
                     .Degree = player.Degree,
                     .Element = player.Element,
                     .Sex = player.OwnSex(),
                     .HeadStyle = player.HeadStyle,
                     .Nickname = player.NickName,
                     .OrgName = player.orgName};
    SetColors(entry, player.Patt1, player.Patt2);
    return entry;
}

// Friends are drawn even while other players are hidden.
void ShowFriends() { Manager<CHumManage>()->AddOtherPlayersAllToScene(); }

}  // namespace

// --- Questions about the list

int CFriendManager::GetFriendIdx(int iPID) const {
    const auto entry = std::ranges::find(m_list, iPID, &TOneFriend::ID);
    // For a spouse who stands in the list twice this is the card, slot 1, so GetFriendName and
    // IsOnline answer from the card and not from the ordinary entry.
    return entry == m_list.end() ? -1 : static_cast<int>(entry - m_list.begin()) + 1;
}

GivenName CFriendManager::GetFriendName(int iPID) const {
    const int slot = GetFriendIdx(iPID);
    return slot > 0 ? m_list[slot - 1].Name : GivenName();
}

bool CFriendManager::IsOnline(int iPID) const {
    const int slot = GetFriendIdx(iPID);
    return slot > 0 && m_list[slot - 1].ConnectStatus == TOneFriend::kOnline;
}

bool CFriendManager::IsFriendLeader(int iPID) const {
    return std::ranges::any_of(m_list, [=](const TOneFriend& entry) {
        const auto player = FindPlayer(entry.ID);
        // Only a friend with the status Member counts, so a friend who leads a team himself
        // doesn't make himself a match. Friends whom FindPlayer doesn't find are passed over.
        return player && player->m_TeamStatus == E_TeamStatus::Member && player->Team.LeaderID == iPID;
    });
}

// --- Changes of it

template <class Change>
void CFriendManager::Update(int iPID, Change change) {
    // Goes on after the first match, so that a spouse's card and ordinary entry both get the
    // change. The callback may thus run twice, and m_changes then goes up by 2.
    for (TOneFriend& entry : m_list)
        if (entry.ID == iPID) {
            change(entry);
            ++m_changes;
        }
}

bool CFriendManager::Put(TOneFriend entry) {
    // The search starts behind the card, so an ordinary entry for the spouse is added beside it
    // and doesn't overwrite it. A known entry is replaced whole, even in a full list; only a new
    // one needs room.
    const auto known =
        std::ranges::find(m_list.begin() + m_hasSpouseCard, m_list.end(), entry.ID, &TOneFriend::ID);
    if (known != m_list.end()) {
        *known = std::move(entry);
    } else if (CurrentFriendNum() < kMostEntries) {
        m_list.push_back(std::move(entry));
    } else {
        Log::Warning("CFriendManager", "the list has no room for player {}", entry.ID);
        return false;
    }
    ++m_changes;
    return true;
}

void CFriendManager::SetFriendName(int iPID, const GivenName& strName) {
    Update(iPID, [&](TOneFriend& entry) { entry.Name = strName; });
}

void CFriendManager::RefreshGuildName(int iPID, const GivenName& strGuildName) {
    Update(iPID, [&](TOneFriend& entry) { entry.OrgName = strGuildName; });
}

void CFriendManager::UpdateFriendVIP(int iPID, uint8_t byVIPLevel) {
    Update(iPID, [&](TOneFriend& entry) { entry.VIPLevel = byVIPLevel; });
}

void CFriendManager::SetConnectStatus(int iPID, uint8_t status) {
    Update(iPID, [&](TOneFriend& entry) { entry.ConnectStatus = status; });
}

void CFriendManager::RevAllFriend(PacketReader& in) {
    Reset();
    while (!in.AtEnd()) {
        TOneFriend entry{.ID = in.Read<int32_t>(), .ConnectStatus = TOneFriend::kOffline};
        ReadLook(in, entry);
        entry.OrgName = ReadName(in);
        // Checked before the read, so an entry without its win count is dropped and reading ends;
        // the entries before it stay.
        if (in.Left() < sizeof entry.PKWinNum) {
            Log::Warning("CFriendManager", "the entry of player {} is cut short", entry.ID);
            break;
        }
        entry.PKWinNum = in.Read<int32_t>();
        entry.VIPLevel = in.Read<uint8_t>();  // the last entry may leave it out
        Manager<CPkManager>()->RefreshTotalWinNum(entry.ID, entry.PKWinNum);
        // The number is tested only after all fields are read, or the next entry would start in
        // the middle of this one. A full list ends the loop, since no further new entry would fit.
        if (IsPlayer(entry.ID) && entry.ID != kSystem && !Put(std::move(entry))) break;
    }
    ShowFriends();
    // Set before the wedding manager is called: AddMarryToTop clears the flag, and setting it
    // afterwards would make the list seem to wait for a card that it already has.
    IsRevAllFriend = true;
    Manager<CWeddingManager>()->PutSpouseOnTop();
}

void CFriendManager::AddMarryToTop(Ref<CBasePlayer> cMHum, uint8_t byLineType) {
    if (!cMHum || !IsPlayer(cMHum->ID())) return;
    IsRevAllFriend = false;
    // The old card goes before the room is checked. With a card among 51 entries, 50 are left and
    // the new one fits; only 51 ordinary entries turn it away.
    if (std::exchange(m_hasSpouseCard, false)) m_list.erase(m_list.begin());
    if (CurrentFriendNum() >= kMostEntries)
        return Log::Warning("CFriendManager", "the list has no room for the spouse");
    m_list.insert(m_list.begin(), EntryOf(*cMHum))->ConnectStatus = byLineType;
    m_hasSpouseCard = true;
    ++m_changes;
    ShowFriends();
    RefreshOneRecommandID(cMHum->ID());
}

void CFriendManager::AddFriend(int iPID) {
    if (!IsPlayer(iPID)) return;
    const auto player = FindPlayer(iPID);
    if (!player) {
        // For a player who can't be found only the number is known. Put would replace a filled
        // entry with this bare one, hence the test for a friend first.
        if (!IsFriend(iPID)) Put({.ID = iPID});  // the server tells the rest
        return;
    }
    if (!Put(EntryOf(*player))) return;
    ShowFriends();
    RefreshOneRecommandID(iPID);
}

void CFriendManager::RevOneFriendInfo(PacketReader& in) {
    const int id = in.Read<int32_t>();
    // An unknown player first gets a bare entry, because Update only touches entries that exist.
    // If the list is full, the rest of the message is left unread.
    if (id <= 0 || (!IsFriend(id) && !Put({.ID = id}))) return;
    Update(id, [&](TOneFriend& entry) {
        // Each run reads from a copy of the reader. If the spouse's two entries shared one reader,
        // the second would start where the first had stopped.
        PacketReader fields = in;
        ReadLook(fields, entry);
    });
}

void CFriendManager::RevUpdateFriend(PacketReader& in) {
    Update(in.Read<int32_t>(), [&](TOneFriend& entry) {
        PacketReader fields = in;
        ReadLook(fields, entry);
        entry.OrgName = ReadName(fields);
    });
}

void CFriendManager::RevUpdateConnectStatus(PacketReader& in) {
    // An item is four bytes of number and one of status, so more than four must be left: 10 bytes
    // give two items, and a tail of up to four bytes is ignored.
    while (in.Left() > sizeof(int32_t)) {
        const int id = in.Read<int32_t>();
        SetConnectStatus(id, in.Read<uint8_t>());
    }
}

void CFriendManager::GetFriendDeleted(PacketReader& in) { DeleteFriend(in.Read<int32_t>()); }

void CFriendManager::DeleteFriend(int iPID) {
    const auto me = QZ::InGamePlayer();
    // While the marriage lasts, the card is out of the search and only the ordinary entry can go.
    // Say player 7 has the card and slot 3: with MarryId 7, slot 3 is erased; once MarryId is 0,
    // the card is found first and goes.
    const bool keepsCard = me && !m_list.empty() && m_list.front().ID == me->MarryId;
    const auto entry = std::ranges::find(m_list.begin() + keepsCard, m_list.end(), iPID, &TOneFriend::ID);
    if (entry == m_list.end()) return;
    // The order of the two tests matters: the flag is cleared only if the entry found is the first
    // one. Must run before the erase, which invalidates the iterator.
    const bool wasCard = entry == m_list.begin() && std::exchange(m_hasSpouseCard, false);
    m_list.erase(entry);
    ++m_changes;
    if (wasCard && IsFriend(iPID)) return;  // who has parted stays a friend
    if (const auto player = FindPlayer(iPID)) TellOfPlayer(kBeforeName, player->Name, kIsFriendNoMore);
}

void CFriendManager::Reset() {
    m_list.clear();
    m_hasSpouseCard = IsRevAllFriend = false;
    // The count goes up here too and never starts again at 0, or a form could take the emptied
    // list for the one it has drawn.
    ++m_changes;
}

void CFriendManager::ResetOnLogout() {
    Reset();
    ClearRecommandID();
}

// --- Requests

void CFriendManager::AskToBeFriends(int iPID) { Send(kAsk, iPID); }
void CFriendManager::AskToDelete(int iPID) { Send(kDelete, iPID); }
void CFriendManager::CheckDeletMarryNotFriend(int iPID) { Send(kForgetSpouse, iPID); }

void CFriendManager::NewFriendRequest(PacketReader& in) {
    const int asker = in.Read<int32_t>();
    const auto question = Manager<OpenQuestion>();
    // Only one question can be open, so while it is, a further asker gets NoAnswer at once and the
    // player sees nothing of it.
    if (question->IsBusy()) return SendAnswer(asker, OpenQuestion::NoAnswer);
    if (!FindPlayer(asker)) return;
    const auto send = [this, asker](OpenQuestion::Answer answer) {
        // The room is checked when the player answers, not when he is asked, as the list may have
        // filled up in between. A Yes adds nobody here; the entry comes with the server's
        // messages.
        if (answer == OpenQuestion::Yes && CurrentFriendNum() >= kMostEntries) {
            Tell(kListIsFull);
            answer = OpenQuestion::No;
        }
        SendAnswer(asker, answer);
    };
    question->Ask({.from = asker, .text = gString::STR(kWantsToBeFriends), .portrait = true, .send = send});
}

void CFriendManager::RevAddFriendResponse(PacketReader& in) {
    const int id = in.Read<int32_t>();
    const auto result = in.Read<uint8_t>();
    if (result == OpenQuestion::Yes) AddFriend(id);
    // The result is the index: 2 gives kRefuses. Numbers from 4 up lie outside the table and read
    // like 0, as kIsBusy.
    constexpr int kResults[] = {kIsBusy, kIsFriendNow, kRefuses, kGaveNoAnswer};
    if (const auto player = FindPlayer(id))
        TellOfPlayer(kBeforeName, player->Name, result < std::size(kResults) ? kResults[result] : kIsBusy);
}
