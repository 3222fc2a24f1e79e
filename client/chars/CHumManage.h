#pragma once
// Knows all players that the server has told of, the own one first.
#include <map>
#include <string_view>
#include <vector>

#include "client/base/app/CBaseManage.h"
#include "client/chars/rAttr.h"

class CBasePlayer;
class COtherPlayer;
class Cplayer;
class PacketReader;

class CHumManage final : public CBaseManage {
public:
    Ref<Cplayer> GetInGamePlayer() const { return m_Player; }
    void LoginCallCreatePlayer();  // makes the own one, unless it is there

    std::map<int, Ref<COtherPlayer>> OtherPlayers;    // by number
    std::map<int, std::string> OtherPlayersNameList;  // also of those who left
    std::vector<int> OtherPlayersID;                  // in the order in which they came
    Ref<CBasePlayer> FindPlayer(int iID) const;
    int NameFindID(std::string_view strName) const;  // 0 for none
    rAttr TempAttr;  // what equipment added before the change that is under way

    void RevPlayerIDAccount(PacketReader& in);  // somebody has logged in here
    void LogInGame(PacketReader& in);           // who is on the map; with the own player the game begins

    void DoReset();

    // What the server says of the own one.
    void RevPlayerInfo(PacketReader& in);
    void RevSerRoleStateMsg(PacketReader& in);
    void RevInitBitMission(PacketReader& in);  // the marks of what was done, all
    void SetBitMission(PacketReader& in);      // and one of them

    // And of anybody.
    void RevSetAttr(PacketReader& in);
    void RevPlayersOnState(PacketReader& in);
    void UpLvDate(PacketReader& in);
    void UpDateJob(PacketReader& in);
    void RevColors(PacketReader& in);
    void RevPose(PacketReader& in);
    void RevBodyOff(PacketReader& in);  // looks like an NPC from now on, or no longer

    // --- Training
    static bool IsInTrainScene(int scene);
    static void C_GSSendCheckTrainTime();
    static void C_GSSendCheckWoodManExpDoubleTime();
    void AskGoToTrainScene();

    bool DetectBitMission(int bit) const;

private:
    void ResetOnLogout() override { DoReset(); }
    void OnDestroy() override { DoReset(); }

    Ref<Cplayer> m_Player;
};
