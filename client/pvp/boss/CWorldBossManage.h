#pragma once
// The boss that all players of a server fight together: its life, the ranking by damage, the rewards, and the
// player's fights. BossTeams has those who want to fight it as a team.
#include <cstdint>
#include <vector>

#include "client/base/app/CBaseManage.h"
#include "client/base/net/PendingRequest.h"
#include "client/pvp/boss/BossTeams.h"
#include "client/social/PlayerRow.h"

class CWorldBossManage final : public CBaseManage {
public:
    enum Status : uint8_t { CanBeFought = 1, CanClaimRewards = 2 };
    struct rOneRankInfo {
        uint16_t m_wRankIdx = 0;
        int32_t m_iPID = 0;
        PlayerLook look;
        uint32_t m_dwDamage = 0;
        const PlayerLook& Look() const { return look; }
    };
    struct rSettingInfo {
        uint8_t m_byAtkUpKind = 0;  // 1 and 2 raise the attack by half and by all of it
        bool m_bUseContinueFight = false;
        uint8_t m_byContinueFightNum = 0;
        bool operator==(const rSettingInfo&) const = default;
    };
    struct rBossInfo {
        uint8_t byNpcIdx = 0;  // among the scene's people
        uint16_t wNpcID = 0, wSceneNum = 0;
    };
    struct rPlayInfo {
        uint8_t byFreeCount = 0, byPayCount = 0;                     // fights
        uint16_t wAtkUp50Cost = 0, wAtkUp100Cost = 0, wPayCost = 0;  // shop points
    };
    struct rRewardInfo {
        uint16_t wID = 0;
        uint8_t byQuant = 0;
        uint32_t dwNeedDmg = 0;
    };
    struct rSaveInfo {
        uint8_t m_byGetRewardStep = 0;  // so many rewards are taken
        bool m_bGetRankReward = false;
        uint8_t m_byCurFights = 0, m_byCostAddCount = 0;  // done, and bought
        uint32_t m_monthDwCurDmg = 0;
    };

    int Changes() const { return m_changes; }  // for Watch
    uint8_t mbyBossActiveStart() const { return m_byBossActiveStart; }
    uint8_t BossHpPercentage() const { return m_byBossHpPercentage; }
    const rBossInfo& GetBossInfo() const { return m_BossInfo; }
    const rPlayInfo& GetPlayInfo() const { return m_PlayInfo; }
    const rSaveInfo& GetSaveInfo() const { return m_SaveInfo; }
    BossTeams teams;
    PendingRequest joining{{189, 9}, kRefusalText};  // a team, also a new one

    // --- Ranking and rewards
    static void AskRankInfo();
    int RankAnswers() const { return m_rankAnswers; }  // for Watch
    const std::vector<rOneRankInfo>& RankInfos() const { return m_RankInfos; }
    int GetRankInfoByID(int iPID) const;  // from 0; -1 for one who isn't ranked
    const std::vector<rRewardInfo>& Rewards() const { return m_Rewards; }
    int DmgRewardsDue() const;  // each is claimed by itself
    bool CheckCanGetDmgReward() const { return DmgRewardsDue() > 0; }
    bool IsRankRewardDue() const;
    void AskDmgReward();  // these tell the player why not
    void AskRankReward();

    // --- Fights
    int FreeFightsLeft() const { return m_PlayInfo.byFreeCount - m_SaveInfo.m_byCurFights; }
    int FightsLeft() const { return FreeFightsLeft() + m_SaveInfo.m_byCostAddCount; }
    bool CheckIsOpen() const;    // these two tell the player why not
    bool CheckCanFight() const;  // also where he stands, and what he is busy with
    bool CheckHasFight();        // false offers him to buy one, if there are any for sale
    void IntoBossFight();
    void AskQuickFight();
    bool OneClickSingleChallenge = false;  // quick fights are wanted

    // --- One fight after the other. The setting is kept for each character.
    const rSettingInfo& GetSettingInfo() const { return m_SettingInfo; }
    void SetSettingInfo(const rSettingInfo& setting);
    void GetSettingIfoSave();
    bool CheckContinueFight() const;
    void OnFightBegins(bool asTeam);  // any fight of the player
    void AfterBossFight();            // asks for the next one in a moment, if that is wanted
    void StopContinuing();            // the player has taken over

    // --- Messages
    static void C_SSendGetWorldBossHp();
    void RevBossHpPercentage(PacketReader& in);
    void RevGetRankInfo(PacketReader& in);
    void RevOpenForm(PacketReader& in);
    void RevSaveInfo(PacketReader& in);
    void RevBossSetting(PacketReader& in);
    void RevActiveStatus(PacketReader& in);
    void RevMsg(PacketReader& in);
    void RevAddCount(PacketReader& in);
    void RevQuickFight(PacketReader& in);

private:
    void ResetOnLogout() override;
    bool IsRanked() const;
    void GoOn();
    void ConfirmDoCostAddCount();

    std::vector<rOneRankInfo> m_RankInfos;
    std::vector<rRewardInfo> m_Rewards;
    rSettingInfo m_SettingInfo;
    int m_iCheckFightNum = 0;  // fights go on until so many are done
    bool m_isTeamFight = false;
    rBossInfo m_BossInfo;
    rPlayInfo m_PlayInfo;
    rSaveInfo m_SaveInfo;
    int m_changes = 0, m_rankAnswers = 0;
    PendingRequest m_quickFight{{189, 22}, {189, 9}}, m_purchase{{189, 15}, {189, 9}};  // the latter refuses
    uint8_t m_byBossActiveStart = 0, m_byBossHpPercentage = 0;
};
