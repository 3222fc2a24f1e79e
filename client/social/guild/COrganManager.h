#pragma once
// The player's guild: its roster, bulletin, applicants and chest, and the lists of other guilds. Forms follow
// Changes(). Which guild any player belongs to stands in his own record: OrgSerial, ArmyGroupName.
#include <string>
#include <vector>

#include "client/base/app/CBaseManage.h"
#include "client/social/guild/GuildRecords.h"
#include "client/social/guild/OrganBox.h"

class PacketReader;

class COrganManager final : public CBaseManage {
public:
    GivenName Name;                        // empty without a guild
    std::string Declaration;               // the bulletin
    double DismissDate = 0, BirthDay = 0;  // day counts; 0 while it isn't to be dissolved
    bool NOAllyFuncFlag = false;
    OrganBox Box;

    int Changes() const { return m_changes; }  // for Watch
    void Changed();                            // also for the arena, when it has heard of somebody's wins

    // --- The roster: the chief, his deputies, then the others, each once
    const std::vector<TSe_ArmyMember>& Se_ArmyMemberList() const { return m_members; }
    const TSe_ArmyMember* FindMember(int iPID) const;  // null for a stranger; until the next message
    int FindMemberIdx(int iPID) const;                 // from 1; 0 for a stranger
    int GetMemberCount() const { return static_cast<int>(m_members.size()); }
    GivenName GetMemberName(int idx) const;
    int ChiefID() const;
    TTH_authority GetMemberAuthority(int iPID) const;
    bool IsGeneral(int iPID) const;  // the chief or a deputy
    bool IsOnline(int iPID) const;
    bool IsMemberLeaderID(int iPID) const;  // leads a team in which a member walks
    static int TotalWinsOf(int iPID);       // in the arena
    int64_t OrgTotalWin() const;
    std::string DissmissWarning() const;

    void ReNameCheckMember(int iPID, const GivenName& strName);
    void UpdateOneMemberVIP(int iPID, uint8_t byVIPLevel);

    void Receive(PacketReader& in);
    void RevDelMember(PacketReader& in);
    void RevAddMember(PacketReader& in);
    void RevSceneAllTitle(PacketReader& in);
    void RevNewMemo(PacketReader& in);
    void RevUseDefineText();
    void RevSetDeputy(PacketReader& in);
    void RevSetNonDeputy(PacketReader& in);
    void RevSetChief(PacketReader& in);
    void RevAbdicate(PacketReader& in);
    void RevDismissData(PacketReader& in);
    void RevSetDuty(PacketReader& in);
    void RevUpdateMemberInfo(PacketReader& in);
    void RevUpdateMemberConnectStatus(PacketReader& in);

    // --- Requests, questions and results (GuildRequests.cpp)
    void LeaveBand();  // these three ask first
    void DoDismissArmy();
    void SendAskDoChief(int iPID);
    static void ExpelMember(int iPID);
    static bool SendDeclaration(const std::string& text);  // false when it is refused
    static void SetSubChief(int iPID);
    static void UnSetSubChief(int iPID);
    void SendAuthority(int iPID, gTeamConst::GuildRight right, bool value);
    static void SendApplyJoinOrg(uint32_t serial);
    static void SendAgreeApplyJoinOrg(int iApplyID, bool bAgree);
    static void SendAgreeAllApplyJoinOrg(bool bAgree);
    static void SedSearchOrgName(const std::string& strOrgName, E_HaveOrg e_HaveOrg);
    static void AskForSuggestions();
    void SendGetOrganChest();

    void RevInviteOrgan(PacketReader& in);
    void RevAskSetSubChief(PacketReader& in);
    void RevAskSetChief(PacketReader& in);
    void RevCreateMsg();
    void RevDelMemberMsg(PacketReader& in);
    void RevDisMissArmy();

    // --- Applicants and other guilds (GuildLists.cpp)
    std::vector<TNJ_ApplyJoinOrgInfo> Applicants;  // the first one first
    std::vector<TNJ_SuggestOrg> NJ_SuggestOrgList;
    std::vector<T_OrganWin> Top100List;
    int ApplyJoinOrgNum() const { return m_byApplyJoinOrgNum; }  // that the player hasn't seen
    void SetApplyJoinOrgNum(int count);                          // and shows it on the main screen

    void RevPlayerApplyAddOrg(PacketReader& in);
    void RevClearApplyInfo(PacketReader& in);
    void RevClearAllApplyInfo();
    void RevRandomOrgList(PacketReader& in);
    void RevApplyAddOrgAns(PacketReader& in);
    void RevSearchOrgAns(PacketReader& in);
    void RevTop100OrganList(PacketReader& in);

private:
    void ResetOnLogout() override;
    void Reset();  // and closes the guild's forms
    TSe_ArmyMember* Member(int iPID);
    bool Add(TSe_ArmyMember member);
    void Remove(int iPID);
    bool SetRank(int iPID,
                 gTeamConst::GuildRank rank);  // as the last of that rank; false when there is no place
    bool SetAsChief(int iPID, gTeamConst::GuildRank formerChiefs);

    std::vector<TSe_ArmyMember> m_members;
    uint8_t m_byApplyJoinOrgNum = 0;
    int m_changes = 0;
};
