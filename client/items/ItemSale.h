#pragma once
// Selling from the bag to the merchants, wherever the player is.

namespace ItemSale {

void DoSellItem(int slot);    // asks with the price, then sells the whole stack
bool CheckCanSell(int slot);  // the player is told why not

}  // namespace ItemSale
