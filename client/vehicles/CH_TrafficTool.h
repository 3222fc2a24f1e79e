#pragma once
// A vehicle that stands on the map or is ridden.
#include "client/base/types/CBaseClientObj.h"
#include "client/base/types/E_TrafficKind.h"

class CH_TrafficTool final : public CBaseClientObj {
public:
    uint16_t m_wItemID = 0;
    uint8_t m_byItemIdx = 0;   // its place in the bag
    uint8_t m_byCapacity = 0;  // seats, with the driver's
    int32_t m_iUserID = 0;     // who drives
    E_TrafficUse m_eStatus = E_TrafficUse::None;
    E_TrafficWay m_eWayKind = E_TrafficWay::None;
};
