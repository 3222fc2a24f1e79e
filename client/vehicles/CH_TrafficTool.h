#pragma once
// A vehicle that a player of this scene has parked or rides. The record is the model: it gets a figure
// whenever its owner has one, and takes aboard whoever is in the owner's team or crew.
#include <vector>

#include "client/base/types/CBaseClientObj.h"
#include "client/base/types/E_TrafficKind.h"
#include "client/base/types/TPoint.h"

class CBasePlayer;
class CTrafficAction;

struct VehicleSkin {
    uint8_t color = 0, pattern = 0;  // both 0 is the plain look
    bool operator==(const VehicleSkin&) const = default;
};

class CH_TrafficTool final : public CBaseClientObj {
public:
    // False for an item that is no vehicle. The y of the place counts downwards.
    bool SetTraffic(Ref<CBasePlayer> owner, uint8_t slot, uint16_t item, E_TrafficUse status, TPoint place,
                    VehicleSkin skin);
    void StartRiding();
    void DoUpdate();  // once a frame

    Ref<CBasePlayer> Owner() const { return FMainPlayer; }
    Ref<CTrafficAction> FTrafficShow() const { return m_cTrafAct; }
    const std::vector<Ref<CBasePlayer>>& Passengers() const { return m_passengers; }
    int PicID() const;   // the atlas of its body; the cover has the next one
    void KillShowObj();  // DoUpdate makes a new one

    uint16_t m_wItemID = 0;
    uint8_t m_byItemIdx = 0;   // its place in the bag
    uint8_t m_byCapacity = 0;  // seats, with the driver's
    int32_t m_iUserID = 0;     // who drives
    E_TrafficKind m_eKind = E_TrafficKind::None;
    E_TrafficUse m_eStatus = E_TrafficUse::None;
    E_TrafficWay m_eWayKind = E_TrafficWay::None;
    VehicleSkin m_skin;

private:
    void OnDestroy() override;
    void SetUseStatus(E_TrafficUse status);
    void FindInBag();
    void SeatPassengers();
    void SetBackUser(CBasePlayer& passenger);
    void OffBackUser(CBasePlayer& passenger);
    void Release(CBasePlayer& player);

    Ref<CBasePlayer> FMainPlayer;
    Ref<CTrafficAction> m_cTrafAct;
    std::vector<Ref<CBasePlayer>> m_passengers;
    TPoint m_tConstXY;  // where it was parked
};
