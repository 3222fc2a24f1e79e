#pragma once
// An entry of the friend list.
#include <cstdint>

#include "client/base/types/E_CareerType.h"
#include "client/base/types/GivenName.h"
#include "client/base/types/rPallet.h"

struct TOneFriend {
    static constexpr uint8_t kOnline = 0, kOffline = 3;

    int32_t ID = 0;
    uint8_t Face = 0;
    GivenName Name;
    uint8_t LV = 0;
    E_CareerType Job{};
    uint8_t Degree = 0, Element = 0, Sex = 0, HeadStyle = 0;
    int32_t Palette1 = 0, Palette5 = 0;  // the colours as the server knows them
    GivenName Nickname, OrgName;
    int32_t PKWinNum = 0;
    uint8_t VIPLevel = 0;
    uint8_t ConnectStatus = kOnline;
    rPallet PlayerPallet{4};
};
