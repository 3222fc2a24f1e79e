#pragma once
// What trades, stalls and deliveries have in common:
// who may take part, what may change hands, and how much gold.
#include <cstdint>
#include <optional>
#include <string>

class CBasePlayer;
struct ThingState;

namespace TradeTerms {

inline constexpr int kLeastLevel = 100, kLeastStallLevel = 150;  // with the rebirths
inline constexpr int kBoundText = 80378;

int TrueLv(const CBasePlayer& player);
bool IsImproved(const ThingState& state);  // forged, inlaid, restyled or enhanced: it stays with its owner
bool IsRestricted(int item);
bool IsVehicle(int item);
bool IsNoMarket(int scene);

// What is left of the gold that the server lets change hands; below 0 when it is overdrawn.
struct Allowance {
    std::optional<int64_t> left;  // nothing where there is no limit

    bool Covers(int64_t gold) const { return !left || gold <= *left; }
    std::string Text(int64_t planned = 0) const;
    bool operator==(const Allowance&) const = default;
};
Allowance MayEarn();
Allowance MaySpend();

}  // namespace TradeTerms
