#pragma once
// The channels through which shop points are bought, and the packages that each one sells.
#include <cstdint>
#include <span>
#include <string>

namespace CExchangeData {

enum Channel { None, GameCard, PointCard, Wallet, Messenger, WorldAppStore, HomeAppStore };

struct Package {
    int cents;  // hundredths of the channel's currency
    uint32_t points;

    std::string Price() const;  // "40", "1.99"
};

std::span<const Package> PackagesOf(int channel);
std::string CurrencyOf(int channel);

}  // namespace CExchangeData
