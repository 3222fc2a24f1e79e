// The item mall: its lists, purchases, exchanges, the smithy and the sample's prepaid card.
#include <map>
#include <set>
#include <span>

#include "client/base/data/CItemDataManager.h"
#include "sample/server/GameServer.h"
#include "sample/server/house/House.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/items/Things.h"
#include "sample/server/shop/ShopGoods.h"
#include "sample/server/shop/ShopPoints.h"
#include "sample/server/social/SocialChat.h"

using namespace ShopGoods;

namespace {

constexpr uint8_t kMall = 75;
// The values go out as they stand in message 21, so a new one in the middle would change the
// meaning of those behind it; kAtLimit, for example, is 6.
enum Refusal : uint8_t {
    kDone = 1,
    kSoldOut,
    kNoPurple,
    kHadIt,
    kNoMaterial,
    kAtLimit,
    kNoGold,
    kOver,
    kNoRoom
};

// Kept with the character. The day is the date of the last limits sent, and its start at 0 makes
// the first sending count as a new day.
struct Customer {
    std::map<int, int> bought, bartered;  // by row
    std::set<int> rarities;
    int day = 0;
    bool usedCard = false, hasAdvertised = false;
};
// Kept with the server, so all players draw on the same stock. Sales are counted for each row
// sold, but only rows with a stock are held to it.
struct Stock {
    std::map<int, int> sold;
};

Customer& Of(Visitor& one) { return one.character->State<Customer>(); }
void Answer(Visitor& one, Refusal how) { one.Send(kMall, 21, PacketWriter().Write<uint8_t>(how)); }

// Numbers start at 1, so 0, negative ones and those past the end give null. The result points into
// the table itself, which must outlive it.
template <class Rows>
auto RowAt(const Rows& rows, int index) {
    return index >= 1 && index <= std::ssize(rows) ? &rows[index - 1] : nullptr;
}

// A count, and what `write` makes of each row that it wants.
template <class Count, class Rows, class Write>
PacketWriter ListOf(const Rows& rows, Write write) {
    // The rows are gathered apart because the count goes before them and is known only afterwards.
    // `write` returns whether it took the row, which adds 1 or 0 to the count; the index rises for
    // skipped rows too, so it remains the row's true number.
    PacketWriter list;
    int index = 0, count = 0;
    for (const auto& row : rows) count += write(list, row, ++index);
    return PacketWriter().Write<Count>(count).WriteBytes(list);
}

// `before` is added to the place in the list, so that the client sends back the number by which
// Buy finds the row: the third bonus row is shown as 1003.
PacketWriter MenuOf(std::span<const Article> articles, int before) {
    return ListOf<uint16_t>(articles, [&](PacketWriter& out, const Article& row, int index) {
        out.Write<uint16_t>(row.item).Write<uint8_t>(row.quantity).Write<uint16_t>(row.price);
        out.Write<uint8_t>(row.percent, row.mark, row.category).Write<uint16_t>(before + index);
        return true;
    });
}

PacketWriter LimitOf(Visitor& one, const Article& row, int index) {
    return PacketWriter().Write<uint16_t>(index).Write<uint8_t>(row.daily ? 3 : 1, row.limit,
                                                                Of(one).bought[index]);
}

void SendLimits(Visitor& one) {
    const int today = static_cast<int>(one.server.clock.Date());
    // Stores today and compares it with the day stored before, in one step. This has to happen
    // before the list is written, as each daily row asks for the result.
    const bool newDay = std::exchange(Of(one).day, today) != today;
    one.Send(kMall, 15, ListOf<int32_t>(kForPoints, [&](PacketWriter& out, const Article& row, int index) {
                 // Erased before LimitOf reads it, so the client sees 0 on a new day. Rows that
                 // are not daily keep their count for good.
                 if (row.daily && newDay) Of(one).bought.erase(index);
                 if (row.limit) out.WriteBytes(LimitOf(one, row, index));
                 return row.limit != 0;
             }));
}

void SendRarities(Visitor& one) {
    // Each rarity has one bit in a byte, and a ninth row would have none. Rows 1 and 3 give 1 + 4
    // = 5.
    static_assert(std::size(kForPurple) <= 8);
    int bits = 0;
    for (const int index : Of(one).rarities) bits |= 1 << (index - 1);
    one.Send(kMall, 18, PacketWriter().Write<uint8_t>(1, bits));
}

void SendBartered(Visitor& one) {
    one.Send(kMall, 23, ListOf<uint8_t>(kForItems, [&](PacketWriter& out, const Barter& row, int index) {
                 // No row is skipped and no number is sent, so the place in the list tells which
                 // row is meant. Rows without a limit show 0, though their exchanges are counted.
                 out.Write<uint8_t>(row.limit ? Of(one).bartered[index] : 0);
                 return true;
             }));
}

void SendTodaysPrices(Visitor& one) {
    one.Send(kMall, 12, ListOf<int32_t>(kForPoints, [](PacketWriter& out, const Article& row, int index) {
                 if (!row.offer) return false;
                 out.Write<uint16_t>(row.item, row.price, row.offer).Write<uint8_t>(row.category, row.mark);
                 out.Write<uint16_t>(index);
                 return true;
             }));
    one.Send(kMall, 20, ListOf<int32_t>(kForPoints, [](PacketWriter& out, const Article& row, int index) {
                            // Only rows with a stock are listed here, and they keep their number
                            // from the whole table: 21016 stands as row 10.
                            if (row.stock)
                                out.Write<uint16_t>(index).Write<uint8_t>(row.mark, 1, row.stock, 0, 0);
                            return row.stock != 0;
                        }).Write<uint8_t>(0));
}

void SendCatalogue(Visitor& one) {
    if (one.IsResident()) return;
    one.Send(kMall, 1, MenuOf(kForPoints, 0));
    one.Send(kMall, 10, MenuOf(kForBonus, kFirstBonusRow));
    SendTodaysPrices(one);
    one.Send(kMall, 19, ListOf<int32_t>(kForPurple, [](PacketWriter& out, const Rarity& row, int index) {
                 out.Write<uint16_t>(row.item, row.price).Write<uint8_t>(row.quantity).Write<int32_t>(index);
                 return true;
             }));
    one.Send(kMall, 22, ListOf<int32_t>(kForItems, [](PacketWriter& out, const Barter& row, int index) {
                 out.Write<int32_t>(index).Write<uint16_t>(row.item).Write<uint8_t>(row.quantity);
                 for (const auto& need : {row.first, row.second})
                     out.Write<uint16_t>(need.item).Write<uint8_t>(need.quantity);
                 // The last byte names the row only if it has a limit, otherwise it is 0.
                 out.Write<int32_t>(row.gold).Write<uint8_t>(Plain, 0, row.limit, row.limit ? index : 0);
                 return true;
             }));
    SendLimits(one);
    SendRarities(one);
    SendBartered(one);
    // For players who are still in the game when the date changes: SendLimits clears the daily
    // counts, stores the new day and tells the client, so the next round finds nothing to do.
    one.Every(60, [](Visitor& shopper) {
        if (Of(shopper).day != static_cast<int>(shopper.server.clock.Date())) SendLimits(shopper);
    });
}

// Furniture goes into the house's store, piece by piece.
bool Deliver(Visitor& one, uint16_t item, int quantity) {
    // A result of 0 is what marks furniture; everything else goes into the bag.
    if (Items(one).IsCanPutInHome(item) != 0) return Give(one, item, quantity);
    // The quantity is tested first, so that an order for several pieces adds none at all. Buy then
    // answers with kNoRoom and takes no payment.
    return quantity == 1 && AddPiece(one.server, HouseOf(one.server, one.Id()),
                                     {.ID = item, .UseStatus = gFurConst::FurUseStatus_Retain});
}

// Every ten points that are spent bring a bonus point.
void Buy(Visitor& one, PacketReader& in) {
    // Kind 1 pays with points and kind 5 with bonus points; the fields that follow are the same.
    const bool withBonus = in.Kind() == 5;
    in.Skip(1);
    const auto item = in.Read<uint16_t>();
    in.Skip(1);
    const int count = in.Read<uint8_t>(), index = in.Read<uint16_t>();
    // Bonus rows count from 1001, so 1003 becomes 3. A number from the wrong list turns negative
    // or too large, and RowAt gives null.
    const Article* row = withBonus ? RowAt(kForBonus, index - kFirstBonusRow) : RowAt(kForPoints, index);
    // The item has to agree with the row, so a client with another list cannot buy something it
    // did not show. The last test keeps one delivery within a single stack: a count of 3 for a row
    // of 10 pieces is 30.
    if (!row || row->item != item || count < 1 || count * row->quantity > kMostInStack)
        return one.Send(kMall, 5, PacketWriter().Write<uint8_t>(2));
    int64_t& balance = withBonus ? BalancesOf(one).bonus : BalancesOf(one).points;
    // Looking up a row creates its counter at 0. A map leaves its other entries where they are
    // when one is added, so both references hold to the end of the purchase.
    int &bought = Of(one).bought[index], &sold = one.server.State<Stock>().sold[index];
    // 15002 has no offer and costs 140 * 70 / 100 = 98, so two cost 196. The discount is worked
    // out for one purchase and then multiplied, which keeps the total in step with the single
    // price.
    const int total = count * (row->offer ? row->offer : std::max(row->price * row->percent / 100, 1));
    // The whole order counts: with 3 of 5 used up, an order for 3 is refused rather than cut down
    // to 2.
    if (row->limit && bought + count > row->limit) return Answer(one, kAtLimit);
    if (row->stock && sold + count > row->stock) return Answer(one, kSoldOut);
    if (balance < total) return one.Send(kMall, 5, PacketWriter().Write<uint8_t>(1));
    // The last step that can fail. Payment and both counters come after it, so a refusal leaves
    // them as they were.
    if (!Deliver(one, item, count * row->quantity)) return Answer(one, kNoRoom);
    balance -= total;
    bought += count;
    sold += count;
    one.Send(kMall, withBonus ? 9 : 3,
             PacketWriter()
                 .Write<int32_t>(balance, total)
                 .Write<uint16_t>(item)
                 .Write<uint8_t>(count * row->quantity));
    // Sent after the counter has been raised, as LimitOf reads it.
    if (row->limit) one.Send(kMall, 16, LimitOf(one, *row, index));
    // Fractions are dropped with each purchase: 199 points bring 19. Goods bought with bonus
    // points bring none.
    if (!withBonus) GiveBonus(one, total / 10);
}

void ExchangePurple(Visitor& one, PacketReader& in) {
    const int index = in.Read<uint16_t>();
    const Rarity* row = RowAt(kForPurple, index);
    if (!row) return Answer(one, kOver);
    if (Of(one).rarities.contains(index)) return Answer(one, kHadIt);
    if (BalancesOf(one).purple < row->price) return Answer(one, kNoPurple);
    // The item comes before the payment, so a full bag costs nothing. TakePurple cannot run short,
    // since the balance was compared with the price above.
    if (!Give(one, row->item, row->quantity)) return Answer(one, kNoRoom);
    TakePurple(one, row->price);
    Of(one).rarities.insert(index);
    SendRarities(one);
}

void ExchangeItems(Visitor& one, PacketReader& in) {
    const int index = in.Read<uint16_t>();
    const Barter* row = RowAt(kForItems, index);
    if (!row) return Answer(one, kOver);
    if (row->limit && Of(one).bartered[index] >= row->limit) return Answer(one, kAtLimit);
    // Materials and gold are all checked before anything moves, so a refusal never leaves half an
    // exchange behind.
    for (const auto& need : {row->first, row->second})
        if (CountOf(one, need.item) < need.quantity) return Answer(one, kNoMaterial);
    if (one.character->gold < row->gold) return Answer(one, kNoGold);
    // Given while the materials are still in the bag, so the new item must find room beside them.
    if (!Give(one, row->item, row->quantity)) return Answer(one, kNoRoom);
    for (const auto& need : {row->first, row->second})
        if (need.item) Take(one, need.item, need.quantity);
    if (row->gold) TakeGold(one, row->gold);
    ++Of(one).bartered[index];
    SendBartered(one);
}

// The first three beats always hold, later ones every other time.
void Beat(Visitor& one, PacketReader& in) {
    enum : uint8_t { kRaised = 1, kFailed, kNoPoints = 4, kRefused, kUpgraded, kHighest = 9 };
    constexpr int kCost = 3, kMostBeats = 100, kShopKnife = 11101, kBetterKnife = 11103;
    const auto answer = [&](auto... bytes) { one.Send(kMall, 6, PacketWriter().Write<uint8_t>(bytes...)); };
    // Kind 7 asks for ten beats at once, kind 3 for one.
    const int times = in.Kind() == 7 ? 10 : 1;
    const auto slot = in.Read<uint8_t>();
    const CItemDataManager& items = Items(one);
    const auto found = one.character->bag.find(slot);
    if (found == one.character->bag.end() || !items.IsEquipItemId(found->second.item))
        return answer(kRefused);
    CarriedThing& piece = found->second;
    // Shop weapons cannot be beaten and are answered like a piece at its highest level; only
    // kShopKnife gets past, to be upgraded below.
    if (piece.beatLevel >= kMostBeats || (items.IsShopWeapon(piece.item) && piece.item != kShopKnife))
        return answer(kHighest);
    if (piece.item == kShopKnife) {  // for nothing, as its question names no price
        // `piece` refers to the entry in the bag that is taken here, so it must not be read after
        // this.
        TakeAt(one, slot);
        Give(one, kBetterKnife);
        return answer(kUpgraded);
    }
    // All beats are paid for in advance, 30 points for ten, before the first is tried.
    if (!TakePoints(one, kCost * times)) return answer(kNoPoints);
    const uint8_t before = piece.beatLevel;
    // Below level 3 the roll is skipped and the beat holds. Ten beats from 0 thus end between 3
    // and 10: three certain ones and seven rolls.
    for (int i = 0; i < times && piece.beatLevel < kMostBeats; ++i)
        piece.beatLevel += piece.beatLevel < 3 || one.server.Chance("shop").Roll(0, 1);
    piece.beatLevel > before ? answer(kRaised, slot, piece.beatLevel) : answer(kFailed);
    if (times > 1)
        SayInChat(one, fmt::format("錘了{}下，成功{}下，現在是+{}。", times, piece.beatLevel - before,
                                   piece.beatLevel));
}

// The top-up page names the one card there is.
void UseCard(Visitor& one, PacketReader& in) {
    enum : uint8_t { kTaken, kWrong, kUsed };
    constexpr int kWorth = 1000;
    constexpr std::string_view kSample = "SAMPLE0001";
    in.Skip(2);
    // Both fields must hold the card's text; the second is read only if the first was right.
    const bool right = in.ReadText().bytes == kSample && in.ReadText().bytes == kSample;
    // The card is marked as used only when the text was right, so a mistyped one does not spend
    // it. A second use finds the mark and gives nothing.
    const uint8_t result = !right ? kWrong : std::exchange(Of(one).usedCard, true) ? kUsed : kTaken;
    one.Send(35, 3, PacketWriter().Write<uint8_t>(result).Write<int32_t>(kWorth));
    if (result == kTaken) GivePoints(one, kWorth);
}

void BuyAdvertised(Visitor& one, PacketReader&) {
    constexpr int kPrice = 199;
    bool& has = Of(one).hasAdvertised;
    // Whoever has it already is not charged again but still gets the message below; without enough
    // points nothing is set or sent.
    has = has || TakePoints(one, kPrice);
    if (has) one.Send(106, 1);
}

void TellOfNewGoods(Visitor& one, CommandWords&) {
    // The same rows and numbers as on entering, but as message 2 instead of 1.
    one.Send(kMall, 2, MenuOf(kForPoints, 0));
    SendTodaysPrices(one);
}

const Answers kAnswers{{75, 1, Buy},  {75, 5, Buy},  {75, 8, ExchangePurple}, {75, 9, ExchangeItems},
                       {75, 3, Beat}, {75, 7, Beat}, {1, 1, UseCard},         {106, 1, BuyAdvertised}};
const On kEnter{Hooks::EnterGame, SendCatalogue};
const Commands kCommands{{"new-goods", TellOfNewGoods}};

}  // namespace
