#pragma once
// The GPS tool: an item of the bag that can carry the player to up to three places, which the server keeps.
#include <array>
#include <utility>

#include "client/base/app/CBaseManage.h"
#include "client/items/ChosenThing.h"

class PacketReader;

struct rMapPoint {
    uint16_t SceneNum = 0;  // 0 while none is set
    uint16_t MapX = 0, MapY = 0;
};

enum class E_GPSKind : uint8_t { Slot_1 = 1, Slot_2, Slot_3 };  // how many places a tool holds

class CGPSManager final : public CBaseManage {
public:
    static constexpr int C_MaxGpsPt = 3;

    const ChosenThing& Tool() const { return m_tool; }  // that is in use
    void SetToolGridIdx(uint8_t slot);
    E_GPSKind GPSKind() const;
    void Clear() { SetToolGridIdx(0); }  // the places stay

    rMapPoint GetMapPoint(int index) const;  // from 1
    void RevGPSLocateResult(PacketReader& in);

    CallbackList onToolChange;
    ActionList<int> onLocated;  // with the index

private:
    void ResetOnLogout() override { Clear(); }

    std::array<rMapPoint, C_MaxGpsPt + 1> GPSPoint;
    std::pair<int, int> m_owner;  // database and player whose places they are; they outlast a logout
    ChosenThing m_tool;
};
