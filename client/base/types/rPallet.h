#pragma once
// The colours of a figure: three digits for each of its parts. 4 leaves the picture as it is drawn.
#include <array>
#include <cstdint>
#include <string>

struct rPallet {
    enum Part : uint8_t {
        Hat,
        Hair,
        Skin,
        Clothes,
        Orna1,
        Orna2,
        Orna3,
        Orna4,
        Shoe,
        WeaponBase,
        WeaponOrna1,
        HandRing,
        Clothes2,
        Eye,
        Shoe2,
        kParts
    };
    static constexpr int kAllParts = 255;

    explicit rPallet(uint8_t digit = 4) {
        for (auto& part : Colors) part.fill(digit);
    }
    std::string Text(Part part) const;  // "444"

    // A code of nine digits holds the colours of one of five groups of parts. An item changes only what
    // belongs to its slot (gRoleConst::EquipSlot).
    void SeparatePatt(int code, int group, int slot = kAllParts);
    int CombinePattToInt(int group) const;  // 0 when there is no such group

    std::array<std::array<uint8_t, 3>, kParts> Colors;
    bool operator==(const rPallet&) const = default;
};
