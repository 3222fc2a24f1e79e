#pragma once
// The arena: its queue, the energy for fights, three places for chests, and its rankings. The server matches
// the players and decides every value; CUI_PkForm follows what is kept here.
#include <map>

#include "client/base/app/CBaseManage.h"
#include "client/base/net/PendingRequest.h"
#include "client/pvp/arena/ArenaRecords.h"

class PacketReader;

class CPkManager final : public CBaseManage {
public:
    // --- The queue
    bool IsInPkQueue() const { return m_state.isInPkQueue; }
    bool IsJoining() const;     // the server hasn't answered yet
    void JoinPkSequence();      // asks first when there is no energy, or no place for a chest
    void SendJoinPkSequence();  // in spite of that
    void QuitPkSequence();
    void ShowMainformPKBtnMsg();  // "searching" or "invited" on the arena's button

    // --- Wins of all time, of friends and guild members; 0 for those of whom nothing was heard
    int GetTotalWinNum(int iPID) const;
    void RefreshTotalWinNum(int iPID, int iTotalWinNum);
    int WinChanges() const { return m_winChanges; }  // for Watch

    // --- The own standing. Wins and today's place stand in the player's record.
    const ArenaStanding& Standing() const { return m_state.standing; }
    int Refreshes() const { return m_refreshes; }  // goes up when the form is to start afresh
    static void RequireWinNum();
    void SendGreenDimondRegainEnergy();
    static void SendOffLineFight(OfflineFights choice);
    void RequireGetReward_Pk_10RankToday();

    // --- Chests, in slots 1 to 3
    void SendGetDailyRewardOrResetTreasure(int slot);  // opens it, or asks whether to clear an open one away
    void ClearAskedTreasure();                         // the answer is yes
    Action<int, const std::vector<ArenaReward>&> onChestOpened;

    // What the form asks or tells. It is kept here, since it may come up while the form is closed.
    ArenaDialog Dialog() const { return m_state.dialog; }
    void ShowDialog(ArenaDialog dialog) { m_state.dialog = dialog; }

    // --- Rankings (ArenaLists.cpp)
    const ArenaLists& Lists() const { return m_lists; }
    void RequireTop10RankPlayersInfos();
    void RequireNearByRankInfo();
    void RequireReviewPersonal();
    static void RequireReviewGuild();
    bool AwaitsTop() const { return m_top.Waiting(); }
    bool AwaitsNearby() const { return m_nearby.Waiting(); }
    bool AwaitsReview() const { return m_review.Waiting(); }

    // --- Messages
    void NewPlayerInQueue(PacketReader& in);
    void OldPlayerLeaveQueue(PacketReader& in);
    void LoginRevInfo(PacketReader& in);
    void RevChangePKStatus(PacketReader& in);
    void RevMyVictoryCount(PacketReader& in);
    void RevTotalWinNum(PacketReader& in);
    void RevOffLineFightFlag(PacketReader& in);
    void RevEnergy(PacketReader& in);
    void RevServerGetDaliyReward(PacketReader& in);
    void RevPK_Today_10Rank(PacketReader& in);
    void RevTop100Rank(PacketReader& in);
    void RevNearByRank(PacketReader& in);
    void RevNotInRank(PacketReader& in);
    void RevReviewPersonalInfo(PacketReader& in);
    void RevReviewTop100OrganList(PacketReader& in);

private:
    static constexpr uint8_t C_Type_PK = 183;

    void ResetOnLogout() override;
    static bool ReadsOwnId(PacketReader& in);
    static void Send(uint8_t kind, const PacketText& fields = {});

    bool AddOnePlayerInfo(int iPID);
    void SetInPkQueue(bool waits);
    void CheckIsInPkQueue();

    void SendGetRewardorResetTreasureSpace(int slot);
    void SetTreasure(int slot, ArenaTreasure treasure);
    void ReadTreasures(PacketReader& in);
    void SetPkTreasureResetTime(PacketReader& in);
    void CountTreasureResetSec();
    void Analyse10PkRankPlayersInfo(PacketReader& in);

    struct {  // of this account
        ArenaStanding standing;
        std::map<int, bool> waiting;  // players of the scene who are in the queue, and whether they fight
        std::map<int, int> totalWins;
        ArenaDialog dialog{};
        int slotToClear = 0, resetSeconds = 0;
        bool isInPkQueue = false;
    } m_state;
    ArenaLists m_lists;
    // Their handlers end them: the same messages also tell of other players and other things.
    PendingRequest m_quit{}, m_energy{}, m_rankReward{}, m_top{}, m_nearby{}, m_review{};
    PendingRequest m_chest{kRefusalText};
    int m_winChanges = 0, m_refreshes = 0;
};
