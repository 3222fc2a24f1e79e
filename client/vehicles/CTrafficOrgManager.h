#pragma once
// Crews: members of a guild who ride in one's vehicle. The server keeps them; this is the client's copy.
#include <array>
#include <vector>

#include "client/base/app/CBaseManage.h"
#include "client/base/types/TTrafficOrgInfo.h"

class CBasePlayer;
class PacketReader;

class CTrafficOrgManager final : public CBaseManage {
public:
    const TTrafficOrgInfo& CrewOf(const CBasePlayer& player) const;  // an empty one for who has none
    std::vector<Ref<CBasePlayer>> PassengersOf(const CBasePlayer& master) const;
    bool IsCrewMate(const CBasePlayer& player) const;  // of the own player, or he himself
    void KickllAllCrew(int crew, int master);          // ends it, if that is its master

    void RevInviteBoardTraOrg(PacketReader& in) { AskPlayer(in, kAnswerInvitation); }
    void RevAskBoardTraOrg(PacketReader& in) { AskPlayer(in, kAnswerRequest); }
    void RevMessage(PacketReader& in);
    void RevCrewInfo(PacketReader& in);
    void RevTrafficOrgManageInfo(PacketReader& in);  // all of them
    void RevOneTraOrgInfo(PacketReader& in);

private:
    static constexpr uint8_t kAnswerInvitation = 21, kAnswerRequest = 22;

    void OnFrame() override;
    void ResetOnLogout() override { m_TTrafficOrgAry = {}; }
    void AskPlayer(PacketReader& in, uint8_t answerKind);
    void Answer(uint8_t kind, int asker, bool agrees);
    void ReadCrew(PacketReader& in);
    void Join(uint8_t crew, int id);
    void Leave(uint8_t crew, int id);
    void Dissolve(uint8_t crew);

    std::array<TTrafficOrgInfo, 21> m_TTrafficOrgAry{};  // from 1
};
