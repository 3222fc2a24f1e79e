#pragma once
// Selling from the bag to the merchants, wherever the player is.
#include <cstdint>
#include <optional>

namespace ItemSale {

void DoSellItem(int slot);    // asks with the price, then sells the whole stack
bool CheckCanSell(int slot);  // the player is told why not

// What the player may still earn from merchants; nothing where there is no limit.
std::optional<int64_t> Allowance();

}  // namespace ItemSale
