#pragma once
// The equipment that the player has lost and may get back, as the server last listed it.
#include <vector>

#include "client/base/app/CBaseManage.h"
#include "client/items/CBaseThing.h"

class PacketReader;

struct rLostEquipInfo {
    int32_t iServerAryIdx = 0;  // by which it is asked for
    uint16_t wEquipID = 0;
    ThingState state;
};

class CLostPropertyManager final : public CBaseManage {
public:
    const std::vector<rLostEquipInfo>& mLostEquipInfoList() const { return m_LostEquipInfoList; }

    void UpdateInfo(PacketReader& in);
    static void ShowBuyMsg(PacketReader& in);

private:
    void ResetOnLogout() override { m_LostEquipInfoList.clear(); }

    std::vector<rLostEquipInfo> m_LostEquipInfoList;
};
