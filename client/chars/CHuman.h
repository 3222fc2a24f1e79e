#pragma once
// Anybody on the map who is no player.

#include "client/base/types/CBaseClientObj.h"
#include "client/base/types/E_HumKind.h"
#include "client/base/types/GivenName.h"
#include "client/base/types/rPallet.h"

class CHuman : public CBaseClientObj {
public:
    bool Used = false;  // filled from the table
    E_HumKind Hum_Kind{};
    int32_t ID = 0;  // in the table
    uint8_t Sex = 0;
    GivenName Name;
    rPallet Pallet{0};
};
