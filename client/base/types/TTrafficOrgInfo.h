#pragma once
#include <array>
#include <cstdint>

struct CrewInfo {
    int iCrewID = 0;  // the member's character number; 0 for an empty place
    uint8_t byIdx = 0;
};

// The crew of a vehicle.
struct TTrafficOrgInfo {
    int iOrgSerial = 0, iMasterID = 0;
    uint16_t wTrafficID = 0;
    uint8_t byCrewCount = 0;
    std::array<::CrewInfo, 21> CrewInfo{};  // places 1 to 20

    TTrafficOrgInfo() {
        for (uint8_t place = 1; place < CrewInfo.size(); ++place) CrewInfo[place].byIdx = place;
    }
};
