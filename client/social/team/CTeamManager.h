#pragma once
// Teams (parties): keeps the team record of every known player as the server tells, and handles invitations.
// The leader's record is the master copy.
#include <vector>

#include "client/base/app/CBaseManage.h"

class CBasePlayer;
class PacketReader;

class CTeamManager final : public CBaseManage {
public:
    static bool IsInPlayerTeam(int iPlayerID);  // in the local player's, as its leader or a member
    // Those of a record's members who are known, in the order of joining and without the leader.
    static std::vector<Ref<CBasePlayer>> MembersOf(const CBasePlayer& player);

    // --- Who belongs to whom
    void JoinTeam(PacketReader& in);
    void LoginInitTeam(PacketReader& in);  // the teams of the scene
    void ExitTeam(int iPID);               // a leader's team ends with it
    void RevAssignNewLeader(PacketReader& in);
    static void OutTeamSetup(int iPID);  // clears one record

    // --- Requests and questions (TeamRequests.cpp)
    void RequestAddTeam(Ref<CBasePlayer> wantFollowPlayer);  // asks to join
    void InviteAddTeam(Ref<CBasePlayer> wantFollowPlayer);

    void RevJoinRequest(PacketReader& in);
    void RevJoinAns(PacketReader& in);
    void RevInvite(PacketReader& in);
    void RevInviteAns(PacketReader& in);
    void TeamFailMsg(PacketReader& in);
    void RevAckAssignLeader(PacketReader& in);  // the leader offers his place
    void RevLeadershipDeclined(PacketReader& in);

private:
    void ResetOnLogout() override { WantFollowIDList.clear(); }
    void Request(uint8_t kind, const CBasePlayer& target);

    std::vector<int> WantFollowIDList;  // who was asked, and has not answered
};
