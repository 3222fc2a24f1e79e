#pragma once
// Items as the server sends them in one block of bytes. Times are day counts (see OleDate.h), 0 for none.
#include <array>
#include <cstdint>
#include <string>
#include <tuple>

// In a storage or on a shelf; 55 bytes.
struct rThingBuf {
    uint8_t HeadIdx = 0;
    uint16_t ID = 0;
    uint8_t Quant = 0, Damage = 0, SerialVer = 0;
    uint32_t SerialNo = 0;
    uint8_t Element = 0, ElementValue = 0, UsedKind = 0;
    int32_t Durable = 0, CanUseNum = 0;
    uint16_t GetItemID = 0;
    uint8_t GetItemQuant = 0;
    uint16_t Firing = 0, MagicSparId = 0;
    double AvailTime = 0;
    uint8_t BeatLv = 0, Differ = 0;
    uint16_t Modeling = 0;
    uint8_t SaddleBeatLv = 0;
    uint16_t EnhanceLv = 0;
    std::array<uint8_t, 12> YuBe{};

    auto Fields() {
        return std::tie(HeadIdx, ID, Quant, Damage, SerialVer, SerialNo, Element, ElementValue, UsedKind,
                        Durable, CanUseNum, GetItemID, GetItemQuant, Firing, MagicSparId, AvailTime, BeatLv,
                        Differ, Modeling, SaddleBeatLv, EnhanceLv, YuBe);
    }
};

// Worn by a player or a pet; 39 bytes.
struct rEquipBuf {
    uint16_t ID = 0;
    uint8_t Damage = 0, SerialVer = 0;
    uint32_t SerialNo = 0;
    uint8_t Element = 0, ElementValue = 0;
    uint16_t MagicSparId = 0;
    double AvailTime = 0;
    uint8_t BeatLv = 0, Differ = 0;
    uint16_t Modeling = 0;
    uint8_t SaddleBeatLv = 0;
    uint16_t EnhanceLv = 0;
    std::array<uint8_t, 12> YuBe{};

    auto Fields() {
        return std::tie(ID, Damage, SerialVer, SerialNo, Element, ElementValue, MagicSparId, AvailTime,
                        BeatLv, Differ, Modeling, SaddleBeatLv, EnhanceLv, YuBe);
    }
};

// What an NPC exchanges during an activity; 65 bytes.
struct rActivityExchange {
    uint16_t NpcID = 0;
    std::array<uint8_t, 11> NpcName{};  // its length, then Big5
    double StartTime = 0, EndTime = 0;
    std::array<uint16_t, 6> ID{};  // offered; entries 1 to 5
    std::array<uint8_t, 6> Quant{};
    std::array<uint16_t, 6> NeedID{};  // asked for
    std::array<uint8_t, 6> NeedQuant{};

    std::string Name() const;  // in simplified characters
    auto Fields() { return std::tie(NpcID, NpcName, StartTime, EndTime, ID, Quant, NeedID, NeedQuant); }
};
