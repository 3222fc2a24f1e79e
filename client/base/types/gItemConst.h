#pragma once
// What items are good for, and limits of enhancing, trading and sending them.
#include <cstdint>

namespace gItemConst {

// Each level takes one point more than the one before it: the totals belong to the levels.
inline constexpr int MaxEnhanceLevel = 50, MaxEnhanceLv = 1275;
inline constexpr int MaxZeusHolySwordEnhanceLevel = 100, MaxZeusHolySwordEnhanceLv = 5050;
constexpr bool IsHolySword(int item) { return item == 11221 || item == 11222; }

inline constexpr int kNoChange = 100;  // as the Value of an attribute, which counts from there

inline constexpr int C_MaxWoodManExpTime = 918000;  // seconds of doubled experience
inline constexpr int C_MaxECPageQuant = 4;          // cards on a page of the exchange

}  // namespace gItemConst

// What is done with an item; the first ones are equipment slots (gRoleConst::EquipSlot).
namespace gItemFitType {

enum FitType : uint8_t {
    Others,
    EquipHead,
    EquipBody,
    EquipWeapon,
    EquipWrist,
    EquipShoes,
    EquipSpecial,
    CanUse,
    CanEat,
    Special,
    NoStack
};

}  // namespace gItemFitType

namespace gTradeItemConst {

inline constexpr int TradeItem_OwnSide_Num = 3, TradeItem_OtherSide_Num = 3;

}  // namespace gTradeItemConst

namespace gExpressConst {

inline constexpr int MaxExpressItem = 4;  // in a delivery
inline constexpr float DeliverBado_Speed = 0.36f;

}  // namespace gExpressConst
