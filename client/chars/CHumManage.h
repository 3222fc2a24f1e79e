#pragma once
// Knows all players that the server has told of, the own one first.
#include <map>
#include <string_view>
#include <vector>

#include "client/base/app/CBaseManage.h"
#include "client/base/types/GivenName.h"
#include "client/chars/rAttr.h"

class CBasePlayer;
class COtherPlayer;
class Cplayer;
class PacketReader;

class CHumManage final : public CBaseManage {
public:
    Ref<Cplayer> GetInGamePlayer() const { return m_Player; }
    void LoginCallCreatePlayer();  // makes the own one, unless it is there

    std::map<int, Ref<COtherPlayer>> OtherPlayers;  // by number
    std::map<int, GivenName> OtherPlayersNameList;  // also of those who left
    std::vector<int> OtherPlayersID;                // in the order in which they came
    Ref<CBasePlayer> FindPlayer(int iID) const;
    int NameFindID(std::string_view strName) const;  // 0 for none
    Ref<COtherPlayer> FindOther(int iID) const;
    std::vector<int> m_VIPLevelList;  // how many VIP items each level takes in all, from level 1 on
    rAttr TempAttr;                   // what equipment added before the change that is under way

    void RevPlayerIDAccount(PacketReader& in);  // somebody has logged in here
    void LogInGame(PacketReader& in);           // who is on the map; with the own player the game begins

    void DoReset();
    void DoUpdate();  // all records, once a frame

    // --- Who is where (SceneMembers.cpp)
    void ChangeMap(PacketReader& in);
    void RevOthetPlayersWalk(PacketReader& in);
    void OtherPlayerLogOut(PacketReader& in);
    void DoChangeScene(uint16_t wSceneNum, uint16_t wMapX, uint16_t wMapY);  // the local player, by an event

    std::vector<Ref<COtherPlayer>> PlayersInScene() const;  // the valid ones, in the local player's
    // Gives a figure to those of them who are to be seen. Of a crowd a few get theirs in each frame.
    void AddOtherPlayersToScene(Ref<COtherPlayer> Players);
    void AddOtherPlayersAllToScene();
    void DestroyNoNeedOtherPlayer();  // takes it from those who no longer are
    void HideAllOtherPlayer();
    void ClearAllOtherPlayersNoValidOnChangeScene();
    void RefreshAllPlayersFollowTarget();

    std::map<int, Ref<CBasePlayer>> FightNPC;  // that the fight makes, and ends
    Ref<CBasePlayer> FindFightNPC(int iID) const;

    // What the server says of the own one.
    void RevPlayerInfo(PacketReader& in);
    void RevSerRoleStateMsg(PacketReader& in);
    void RevBookCaseData(PacketReader& in);  // the blueprints on the two shelves of the house
    void RevBookDeskData(PacketReader& in);

    // And of anybody.
    void RevSetAttr(PacketReader& in);
    void RevPlayersOnState(PacketReader& in);
    void UpLvDate(PacketReader& in);
    void UpDateJob(PacketReader& in);
    void RevColors(PacketReader& in);
    void RevPose(PacketReader& in);
    void RevBodyOff(PacketReader& in);  // looks like an NPC from now on, or no longer
    void RevBodyOffMaster(PacketReader& in);
    void RevTrafficOrgUse(PacketReader& in);

    // What the others and their pets wear (OthersEquipment.cpp).
    void RevEquip_OtherPlayer(PacketReader& in);
    void RevEquipAll(PacketReader& in);
    void RevFightNpcEquip(PacketReader& in);
    void RevFightNpcUnfit(PacketReader& in);  // also the own one

    // --- Training
    static bool IsInTrainScene(int scene);
    static void C_GSSendCheckTrainTime();
    static void C_GSSendCheckWoodManExpDoubleTime();

    bool DetectBitMission(int bit) const;
    bool CheckPlayerMissionFinished(uint16_t wMarkID) const;

private:
    void ResetOnLogout() override { DoReset(); }
    void OnDestroy() override { DoReset(); }

    void OnCreate() override;
    void ReadOwnRecord(PacketReader& in);
    void ReadOtherRecord(int id, PacketReader& in);
    struct Destination;
    void ChangeOwnMap(const Destination& to);
    void ChangeOthersMap(Ref<COtherPlayer> player, const Destination& to);
    static uint16_t MapOf(uint16_t scene, uint8_t floor);

    Ref<Cplayer> m_Player;
    int m_figuresMade = 0;  // in this frame
};
