#pragma once
// A piece of furniture as the server keeps and sends it; 57 bytes.
#include <algorithm>
#include <array>
#include <cstdint>
#include <tuple>

struct rdRE_Furniture {
    uint16_t ID = 0;         // the item; 0 for none
    int32_t X = 0, Y = 0;    // column and row of the first cell that it covers
    int32_t Z = 0;           // the level of its bottom, from 1
    uint8_t Direction = 0;   // gFurConst::FurnitureDirection
    uint16_t VenderIdx = 0;  // the furniture within which it lies
    // From 1, what it holds: furniture, pets' slots, cupboard rows or places of the car case.
    std::array<uint16_t, 11> ContentIdxAry{};
    int32_t CanUseNum = 0, UsePay = 0;
    uint8_t FloorIdx = 0;   // the storey
    uint8_t UseStatus = 0;  // gFurConst::FurnitureUse
    uint8_t Damage = 0;
    std::array<uint8_t, 7> YuBe{};

    bool IsPlaced() const { return ID != 0 && VenderIdx == 0 && UseStatus == 0; }
    bool HoldsAnything() const {
        return std::any_of(ContentIdxAry.begin() + 1, ContentIdxAry.end(),
                           [](uint16_t one) { return one != 0; });
    }
    bool operator==(const rdRE_Furniture&) const = default;
    auto Fields() {
        return std::tie(ID, X, Y, Z, Direction, VenderIdx, ContentIdxAry, CanUseNum, UsePay, FloorIdx,
                        UseStatus, Damage, YuBe);
    }
};
