#pragma once
// Selling from the bag to the merchants, wherever the player is.
#include <cstdint>
#include <optional>

namespace ItemSale {

inline constexpr int kNoSale = 16;  // a bit of an item's Restrict

void DoSellItem(int slot);    // asks with the price, then sells the whole stack
bool CheckCanSell(int slot);  // the player is told why not
// Without a question. False, and the player is told, when it would bring more than he may still earn.
bool SellWithinAllowance(int slot);

// What the player may still earn from merchants; nothing where there is no limit.
std::optional<int64_t> Allowance();

}  // namespace ItemSale
