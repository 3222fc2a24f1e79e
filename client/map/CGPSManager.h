#pragma once
// The GPS tool: an item of the bag that can carry the player to up to three places, which the server keeps.
#include <array>

#include "client/base/app/CBaseManage.h"

class PacketReader;

struct rMapPoint {
    uint16_t SceneNum = 0;  // 0 while none is set
    uint16_t MapX = 0, MapY = 0;
};

enum class E_GPSKind : uint8_t { Slot_1 = 1, Slot_2, Slot_3 };  // how many places a tool holds

class CGPSManager final : public CBaseManage {
public:
    static constexpr int C_MaxGpsPt = 3;

    // The bag slot of the tool in use, or of the item that upgrades one; 0 for none.
    uint8_t ToolGridIdx() const { return m_byToolGridIdx; }
    void SetToolGridIdx(uint8_t slot);
    uint8_t m_byUpgradeGPSItemIdx = 0;  // the slot of the tool that is to be upgraded
    E_GPSKind GPSKind() const { return m_EGPSKind; }
    uint16_t ToolID() const;  // the item that lies in the tool's slot now
    void Clear();             // the places stay

    rMapPoint GetMapPoint(int index) const;  // from 1
    void RevGPSLocateResult(PacketReader& in);

    CallbackList onToolChange;
    ActionList<int> onLocated;  // with the index

private:
    void ResetOnLogout() override;

    std::array<rMapPoint, C_MaxGpsPt + 1> GPSPoint;
    uint8_t m_byToolGridIdx = 0;
    E_GPSKind m_EGPSKind = E_GPSKind::Slot_1;
};
