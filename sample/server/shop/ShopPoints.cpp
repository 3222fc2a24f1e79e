/*
 * Keeps a character's points, purple and bonus and tells the client of each change. The balances
 * live in the character's state, and everything here reaches them through BalancesOf, so the
 * functions that give and take, the commands and the sending all see the same numbers. Taking
 * checks first and changes nothing when it returns false, so a caller must look at the result
 * unless it has compared the balance itself.
 */
#include "sample/server/shop/ShopPoints.h"

#include "sample/server/GameServer.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/items/Things.h"

namespace {

enum Source : uint8_t { kSilent, kFromItem };

void SendPoints(Visitor& one, Source source = kSilent) {
    one.Send(35, 4, PacketWriter().Write<uint32_t>(BalancesOf(one).points).Write<uint8_t>(source));
}

void SendPurple(Visitor& one, int64_t change = 0) {
    // The final flag is set when there is a change to show; SendAll leaves it at 0 and so sends
    // just the balance.
    one.Send(
        75, 17,
        PacketWriter().Write<uint32_t>(BalancesOf(one).purple).Write<int32_t>(change).Write<bool>(change));
}

void SendBonus(Visitor& one) { one.Send(75, 8, PacketWriter().Write<uint16_t>(BalancesOf(one).bonus)); }

void SendAll(Visitor& one) {
    SendPoints(one);
    SendPurple(one);
    SendBonus(one);
}

// One function for all three commands: the member pointer picks the balance to be set.
template <int64_t Balances::* Which>
void Set(Visitor& one, CommandWords& words) {
    BalancesOf(one).*Which = words.Number();
    SendAll(one);
}

bool Cash(Visitor& one, uint8_t place, uint8_t) {
    constexpr int kWorth = 50;
    // TakeAt runs only for an item that counts as points, and the points follow only if it was
    // really taken.
    const bool isWorth = Items(one).IsQZMoneyPointItem(one.character->ItemAt(place)) && TakeAt(one, place);
    if (isWorth) GivePoints(one, kWorth);
    return isWorth;
}

const On kUse{Hooks::UseItem, Cash};
const On kEnter{Hooks::EnterGame, SendAll, -10};
const On kRich{Hooks::PrepareRich, [](Visitor& one) { BalancesOf(one) = {5000, 300, 400}; }};
const Commands kCommands{
    {"points", Set<&Balances::points>}, {"purple", Set<&Balances::purple>}, {"bonus", Set<&Balances::bonus>}};

}  // namespace

Balances& BalancesOf(Visitor& one) { return one.character->State<Balances>(); }

void GivePoints(Visitor& to, int64_t amount) {
    BalancesOf(to).points = Limit<int32_t>(BalancesOf(to).points + amount);
    SendPoints(to, kFromItem);
}

bool TakePoints(Visitor& from, int64_t amount) {
    // A negative amount is refused, as subtracting it would raise the balance.
    if (amount < 0 || amount > BalancesOf(from).points) return false;
    BalancesOf(from).points -= amount;
    SendPoints(from);
    return true;
}

void GivePurple(Visitor& to, int64_t amount) {
    // Zero and less are dropped without a message.
    if (amount <= 0) return;
    BalancesOf(to).purple = Limit<int32_t>(BalancesOf(to).purple + amount);
    SendPurple(to, amount);
}

bool TakePurple(Visitor& from, int64_t amount) {
    if (amount < 0 || amount > BalancesOf(from).purple) return false;
    BalancesOf(from).purple -= amount;
    SendPurple(from, -amount);
    return true;
}

void GiveBonus(Visitor& to, int64_t amount) {
    // Limited to 16 bits, the width in which SendBonus writes it.
    BalancesOf(to).bonus = Limit<uint16_t>(BalancesOf(to).bonus + amount);
    SendBonus(to);
}
