// Words for the tours of the shops.
#include <fmt/format.h>

#include "client/base/app/Managers.h"
#include "client/shop/CShoppingManager.h"
#include "engine/app/Driver.h"
#include "sample/server/shop/ShopPoints.h"
#include "tour/program/Playthrough.h"

namespace {

// Reads three balances from the client's shopping manager and from the server's record of the same
// player, and throws if one of them differs. The message gives all six numbers in the same order,
// so the differing pair shows at once.
void SameBalances(const Driver::Words&) {
    const CShoppingManager& shown = *Manager<CShoppingManager>();
    const Balances& kept = BalancesOf(Playthrough::Current().Me());
    if (shown.SavePoint() != kept.points || shown.PurplePoint() != kept.purple ||
        shown.SaveShopBonus() != kept.bonus)
        throw std::runtime_error(fmt::format("the client has {}, {} and {}, the server {}, {} and {}",
                                             shown.SavePoint(), shown.PurplePoint(), shown.SaveShopBonus(),
                                             kept.points, kept.purple, kept.bonus));
}

// Takes no words, as both sides come from the running game.
const Driver::Conditions kConditions{{"same-balances", 0, SameBalances}};

}  // namespace
