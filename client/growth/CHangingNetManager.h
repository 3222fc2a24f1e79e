#pragma once
// Idle and offline training, the "hanging net": who trains stays at a post and strikes it, and the server
// grants experience by the minute. Keeps all who train in their pose, and the summary of the own training.
#include <cstdint>
#include <map>

#include "client/base/app/CBaseManage.h"
#include "client/base/ui/Watch.h"
#include "client/events/EventTurn.h"

class CBasePlayer;
class PacketReader;

class CHangingNetManager final : public CBaseManage {
public:
    static constexpr uint16_t kDoll = 34442;  // is used up while the player is away

    struct Summary {
        bool isResult = false;  // of the time away, and not yet confirmed; else training goes on
        uint16_t minutes = 0, dollMinutesLeft = 0, extraMinutes = 0;
        int32_t dollsUsed = 0;  // below 0 when there was none
        int32_t exp = 0, petExp = 0;
        bool showsExp = false, showsPetExp = false;
    };
    const Summary& GetSummary() const { return m_summary; }
    void ConfirmResult();  // tells what was gained
    void OnLogin();        // who left the game while he trained takes challenges again

    // --- Poses
    static void CheckAndStartHangingNetPose(Ref<CBasePlayer> player);  // a figure of his has come to rest
    void ReleaseHangingNetPose(int iPID);
    void ClearUseHangingNetPIDList() { m_training.clear(); }

    // --- Requests
    static void C_GSSendUseWoodManItem(int slot);
    static void C_GSSendReleaseHangingNet();

    // --- What the server tells
    void RevGetInfo(PacketReader& in);
    void RevStartHangingNet(PacketReader& in);
    void RevReleaseHangingNet(PacketReader& in);
    void RevEventOpenFormMsg(PacketReader& in);  // offers to train
    void RevStatus(PacketReader& in);
    void RevErrorMsg(PacketReader& in);
    void RevAddExpMsg(PacketReader& in);
    void RevUseTransfer(PacketReader& in);  // offers the way to a post

    void OnFrame() override;
    void ResetOnLogout() override;

private:
    void StartHangingNetPose(int iPID, bool casts);
    void DoStartHangingNet();
    void DoTransfer();
    void OpenForm();

    std::map<int32_t, bool> m_training;  // the players of this scene, and whether they cast or strike
    Summary m_summary;
    bool m_bOpenForm = false;  // as soon as the map shows
    Watch<int64_t> m_second;
    EventTurn m_turn;  // while the event asks whether to train
};
