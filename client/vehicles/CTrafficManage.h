#pragma once
// The vehicles of this scene, and the requests that take the own ones out and put them away. One is used in
// two steps: the server parks it, and then lets the player get in.
#include <vector>

#include "client/base/app/CBaseManage.h"
#include "client/vehicles/CH_TrafficTool.h"

class PacketReader;

class CTrafficManage final : public CBaseManage {
public:
    const std::vector<Ref<CH_TrafficTool>>& Traffics() const { return m_tTrafficList; }
    Ref<CH_TrafficTool> Find(int player) const;  // the one that he has parked or drives
    Ref<CH_TrafficTool> Find(int player, uint16_t item) const;
    bool CheckCurrentUsing(int player, uint16_t item, uint8_t slot) const;
    bool DelTraffic(int player);  // false when he has none
    void ClearAllTraffics();

    // --- The own player's (VehicleUse.cpp). He is told why not.
    static bool CheckPlayerCanUseTraffic(uint16_t item);  // an ordinary one, or one for a crew
    // Takes it out, or puts it away if it is out. True when the server was asked to take it out.
    bool CheckAndUseThingTraffic(uint8_t slot);
    // The y of a place counts downwards.
    void SendSerThrowAndUseTraffic(uint8_t slot, uint16_t item, TPoint place);
    void SedRecycleTraffic(TPoint place);

    // --- What the server says
    void RevUseTraffic(PacketReader& in);
    void RevUseTrafficToMe(PacketReader& in);  // of those who were here before
    void RevThrowTraffic(PacketReader& in);    // in all of its three kinds
    void RevUnuseTraffic(PacketReader& in);
    void RevRecycleTraffic();
    void RevTrafficDurable(PacketReader& in);
    void RevTrafficBroken(PacketReader& in);

    enum Kind : uint8_t { kParked = 12, kParkedToRide = 18, kCrewParkedToRide = 26 };

private:
    void OnFrame() override;
    void ResetOnLogout() override { ClearAllTraffics(); }
    void OnDestroy() override { ClearAllTraffics(); }
    Ref<CH_TrafficTool> UseOneTraffic(Ref<CBasePlayer> player, uint16_t item, uint8_t slot,
                                      E_TrafficUse status, TPoint place, VehicleSkin skin);
    void PutAway(Ref<CBasePlayer> player);
    void KeepOnFitGround(TPoint wanted);

    std::vector<Ref<CH_TrafficTool>> m_tTrafficList;
    TPoint m_v3ThrowPos;        // where the own one is to be parked
    TPoint m_stepsTo;           // where the player goes then, or on getting out, if he can't stay
    uint16_t m_ownVehicle = 0;  // in the last frame
    uint8_t m_askedFor = 1;     // the slot of the last one taken out, perhaps before the last login
};
