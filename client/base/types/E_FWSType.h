/*
 * Numbers the kinds of fight fields, in one byte and with 10 left out, and picks out those where
 * players fight each other.
 */
#pragma once
#include <algorithm>
#include <cstdint>

// The kinds of fight fields.
enum class E_FWSType : uint8_t {
    FWS_None = 0,
    FWS_Normal = 1,
    FWS_BEQ = 2,
    FWS_ArenaPK = 3,
    FWS_5to5 = 4,
    FWS_CityPK = 5,
    FWS_CityArenaPK = 6,
    FWS_GMBeQ = 7,
    FWS_Chaos5to5 = 8,
    FWS_Mix5to5 = 9,
    FWS_Br = 11,
    FWS_SerWorldPK = 12,
    FWS_SerPKFakePlayer = 13,
    FWS_CooperatePK = 14,
    FWS_CooperatePKNpc = 15,
    FWS_CooperateEventFight = 16,
    FWS_StateBattle = 17,
    FWS_WorldBossFight = 18,
    FWS_EndlessFight = 19,
};

// Players against players.
constexpr bool IsPkField(E_FWSType type) {
    using enum E_FWSType;
    // The list decides, not the name: FWS_SerWorldPK and FWS_CityArenaPK give false. A new kind
    // does so too until it is added here.
    constexpr E_FWSType kFields[] = {FWS_ArenaPK, FWS_5to5, FWS_Chaos5to5, FWS_Mix5to5, FWS_Br, FWS_CityPK};
    return std::find(std::begin(kFields), std::end(kFields), type) != std::end(kFields);
}
