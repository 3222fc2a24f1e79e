#pragma once
// Cooperative fights: teams of two to four that form in the hub, and fight once all are ready. Keeps a page
// of the teams that wait, the player's own team, the event fights on offer and the reward chest.
#include <vector>

#include "client/base/app/CBaseManage.h"
#include "client/pvp/common/TeamSeats.h"

class PacketReader;

namespace gCooperateFight {
inline constexpr uint8_t kMessages = 186;
inline constexpr size_t C_OnePageCount = 4;
inline constexpr int C_RewardCount = 3, C_ActivityCost = 10;
inline constexpr uint16_t C_EventFightNeedItemID = 30469;
enum Status : uint8_t { C_Status_Idle, C_Status_Standby };
enum ChestState : uint8_t { C_None, C_CanGetReward, C_HasGetReward };
enum ActionKind : uint8_t { C_ActionKind_NormalPK = 1, C_ActionKind_EventFight };
}  // namespace gCooperateFight

// What a team forms for.
struct CooperateAction {
    uint8_t byActionKind = gCooperateFight::C_ActionKind_NormalPK;
    uint8_t byMapNpcIdx = 0;
    bool IsEvent() const { return byActionKind == gCooperateFight::C_ActionKind_EventFight; }
    bool operator==(const CooperateAction&) const = default;
};

struct rOneCooperateEventFightData {
    uint8_t byNpcIdx = 0;
    uint16_t wFinishMarkID = 0;  // who has its bit pays nothing
    uint16_t wStepMarkID = 0;    // its step counts the fights; it also has the title and the explanation
    uint8_t FreeCount = 0, UseItemCount = 0, UseMoneyPointCount = 0;
    int GetTotalWorkCount() const { return FreeCount + UseItemCount + UseMoneyPointCount; }
    bool operator==(const rOneCooperateEventFightData&) const = default;
};

class CCooperateFightManager final : public CBaseManage {
public:
    struct rTeamInfo {
        CooperateAction action;
        int32_t iAryIdx = 0;
        uint8_t byMaxCooperatePeopleCount = 0, byCurMemberCount = 0;
        int32_t iPID = 0;  // whom its row shows
        bool operator==(const rTeamInfo&) const = default;
    };
    struct TeamPage {
        int page = 1, pages = 1, waiting = 0;
        std::vector<rTeamInfo> teams;
        bool operator==(const TeamPage&) const = default;
    };

    const TeamPage& TeamList() const { return m_list; }
    const rTeamInfo* FindTeam(int32_t index) const;  // on that page; null when it is gone
    const std::vector<rCooperateFighterInfo>& CooperateFightersInfo() const { return m_seats; }
    const std::vector<rOneCooperateEventFightData>& EventFights() const { return m_events; }
    rOneCooperateEventFightData FindCooperateEventFightData(uint8_t byNpcIdx) const;  // all 0 for none
    int mbyWinStage() const { return m_byWinStage; }
    int mbyMaxRewardCount() const { return m_byMaxRewardCount; }
    bool ChestWaits() const { return m_chestWaits; }

    void AskForFirstPage();
    void SendGetPageInfo(int page);
    void DoSendStandBy(gCooperateFight::Status status);
    static bool CheckCanChangePet(bool bShowMsg);
    void AfterFight();  // shows the page if the server has asked for it meanwhile

    void RevMsg(PacketReader& in);
    void RevMemberInfo(PacketReader& in);
    void RevAskFreshMemberInfo(PacketReader& in);
    void RevTeamList(PacketReader& in);
    void RevRewardInfo(PacketReader& in);
    void RevRewardStatus(PacketReader& in);
    void RevAskFreshListInfo(PacketReader& in);
    void RevLeaveTeam();
    void RevCooperateEventFightData(PacketReader& in);
    void RevFightCountInfo(PacketReader& in);
    void RevCantChangePet(PacketReader& in);

private:
    void ResetOnLogout() override;

    TeamPage m_list;
    std::vector<rCooperateFighterInfo> m_seats;  // of the player's own team, the free ones too
    std::vector<rOneCooperateEventFightData> m_events;
    uint8_t m_byWinStage = 0, m_byMaxRewardCount = 0;
    bool m_chestWaits = false;
    bool m_bIsOpenCooperateUI = false;
};
