#pragma once
// The friend list with the spouse on top, friend requests, and four players of the map who are recommended.
#include <array>
#include <vector>

#include "client/base/app/CBaseManage.h"
#include "client/social/friends/TOneFriend.h"

class CBasePlayer;
class PacketReader;

class CFriendManager final : public CBaseManage {
public:
    static constexpr int kMostEntries = 51;  // 50 friends and the spouse's card

    // Slot 1 first. A spouse who is a friend, too, stands in it twice.
    const std::vector<TOneFriend>& FriendList() const { return m_list; }
    int CurrentFriendNum() const { return static_cast<int>(m_list.size()); }
    int Changes() const { return m_changes; }  // goes up with each, also of the recommendations; for Watch

    int GetFriendIdx(int iPID) const;  // the first slot, from 1; -1 for none
    bool IsFriend(int iPID) const { return GetFriendIdx(iPID) > 0; }
    GivenName GetFriendName(int iPID) const;
    bool IsOnline(int iPID) const;
    bool IsFriendLeader(int iPID) const;  // leads a team in which a friend walks

    // For who is no friend they do nothing.
    void SetFriendName(int iPID, const GivenName& strName);
    void RefreshGuildName(int iPID, const GivenName& strGuildName);
    void UpdateFriendVIP(int iPID, uint8_t byVIPLevel);
    void SetConnectStatus(int iPID, uint8_t status);

    // --- The spouse. `byLineType` is the card's ConnectStatus.
    bool IsRevAllFriend = false;  // the list has come, and waits for the card
    void AddMarryToTop(Ref<CBasePlayer> cMHum, uint8_t byLineType);
    static void CheckDeletMarryNotFriend(int iPID);  // after a divorce

    // --- Requests
    static void AskToBeFriends(int iPID);
    static void AskToDelete(int iPID);

    // --- Recommendations (Recommendations.cpp)
    std::array<int32_t, 5> RecommandID{};  // from 1; 0 is empty
    bool IsInRecommandID(int iPID) const;
    void RefreshRecommandID();
    void RefreshOneRecommandID(int iOldPlayerID);  // replaces that player, if he is one of them
    void ClearRecommandID();
    int GetRecommandID() const;  // a draw; 0 when nobody is there, -1 when it finds no stranger

    // --- What the server says
    void RevAllFriend(PacketReader& in);
    void RevOneFriendInfo(PacketReader& in);
    void RevUpdateFriend(PacketReader& in);
    void RevUpdateConnectStatus(PacketReader& in);
    void GetFriendDeleted(PacketReader& in);
    void NewFriendRequest(PacketReader& in);
    void RevAddFriendResponse(PacketReader& in);

private:
    void ResetOnLogout() override;
    void Reset();
    void AddFriend(int iPID);
    void DeleteFriend(int iPID);
    bool Put(TOneFriend entry);  // in place of the ordinary entry of its number, or at the end
    template <class Change>
    void Update(int iPID, Change change);

    std::vector<TOneFriend> m_list;
    bool m_hasSpouseCard = false;
    int m_changes = 0;
};
