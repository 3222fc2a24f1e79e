#pragma once
// The siege in which guilds fight for five states: owners, scores, chests, and the wait for a fight. While it
// runs players may join; in between they take chests and make the states' items.
#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "client/base/app/CBaseManage.h"
#include "client/base/types/GivenName.h"

class PacketReader;

// A guild, a member or a player on a scoreboard.
struct SiegeScore {
    int64_t id = 0;  // the guild's serial or the player's number, if the server tells it
    int Rank = 0;    // from 1
    GivenName Name;
    int Score = 0;
};

struct COneState {
    uint32_t OwnOrgSerialNo = 0;  // 0 without an owner
    GivenName OwnOrgName, OwnOrgChiefName;

    uint16_t version = 0;  // of the next three; 0 while there are none
    std::vector<SiegeScore> OrgOccupiedScoreList;
    SiegeScore MyOneOrgOccupiedScore;        // the player's guild
    std::vector<SiegeScore> MemberID_Score;  // and its members

    uint16_t MyScore = 0, MyWinCount = 0, MyLostCount = 0;
};

class COrgOccupiedBattleMgr final : public CBaseManage {
public:
    static constexpr int kStates = 5, kChests = 3;
    static constexpr int kSoloState = 4;  // ranks players, takes no teams and allows no items
    enum FightResult : uint8_t { None, Won, Lost };
    using Side = std::array<int32_t, 4>;  // players' numbers, the leader first

    int Changes() const { return m_changes; }  // for Watch
    bool mbStartAction() const { return m_bStartAction; }
    bool mbSendJoinFight() const { return m_bSendJoinFight; }
    static bool HoldsPlayer();  // he has asked to join, or waits for his fight: other contests refuse him

    const COneState& GetStateInfo(int state) const;  // an empty one for other numbers than 1 to 5
    bool IsMine(int state) const;                    // the player's guild owns it
    int GetOwnStateCount() const;
    const std::vector<SiegeScore>& State4RankList() const { return state4RankList; }
    const Side& MySide() const { return m_MySideFace; }
    const std::string& ReadMe() const { return readMeString; }

    bool IsChestTaken(int state, int chest) const;
    bool IsChestDue(int state, int chest) const;
    bool CheckRewardNotGet() const;
    void ShowMarks();  // the button of the main screen, and its red point

    int m_iClickStateIdx = 0;  // of the last fight, until the form has opened on it
    FightResult mbyFightResul() const { return m_byFightResul; }
    int LastLoseCount() const { return m_lastLoseCount; }
    void AfterFight();  // the map is back

    // --- Requests
    void C_SSendGetStateInfo();  // the form opens on the answer
    void C_SSendGetStateAllOrgScoreInfo(int state);
    void AskToJoin(int state);  // these two check first, and tell the player why not
    void AskForChest(int state, int chest);
    static void LeaveTeam();
    void C_SSendMd5Check();  // shows the server that this is the client that it has told the results

    // --- Messages
    void RevStateInfo(PacketReader& in);
    void RevStateAllOrgScoreInfo(PacketReader& in);
    void RevMakingItemResult(PacketReader& in);
    void RevJoinFightResult(PacketReader& in);
    void RevLeaveTeamResult(PacketReader& in);
    void RevActivityStatus(PacketReader& in);
    void RevGetRewardResult(PacketReader& in);
    void RevFightResult(PacketReader& in);
    void RevInFight(PacketReader& in);
    void RevShowMsg(PacketReader& in);
    void RevActivityResult();
    void RevActivityOpenStatue(PacketReader& in);
    void RevState4RankList(PacketReader& in);
    void SuccessDownloadReadMeData(std::string_view text);

private:
    void ResetOnLogout() override;
    COneState& Change(int state);  // throws for one that isn't there
    bool CheckCanJoinFight(int state) const;
    void EndJoinRequest();
    void StopWaiting();
    void FreshFightResult();
    void DelayFreshFightResult();
    void ShowRewardHint();

    std::array<COneState, kStates> StateInfoList;
    std::vector<SiegeScore> state4RankList;
    Side m_MySideFace{};
    std::string readMeString;
    int m_changes = 0, m_lastLoseCount = 0, m_resultState = 0;
    int32_t m_scoresFor = 0;  // the guild whose members' scores are known
    FightResult m_byFightResul = None;
    bool m_bActivityNoOpen = false;  // despite its name: the main screen has the button
    bool m_bGetStateInfo = false;    // the owners are known
    bool m_bStartAction = false, m_bSendJoinFight = false;
    bool m_bIsOpenUI = false;  // a result waits for the end of the fight
};
