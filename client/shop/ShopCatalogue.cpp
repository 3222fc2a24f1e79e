/*
 * Keeps the mall's rows, prices and limits as the server sent them, and answers what is on sale,
 * at what price and how often. The Rev methods replace or amend the stored lists and raise
 * m_revision, by which a change can be noticed. The point menus must come before the day's prices
 * and day limits, because RevPointMenus clears both and RevDayFloatShop moves rows within the
 * menus. The queries combine these lists without changing them.
 */
#include "client/shop/ShopCatalogue.h"

#include <algorithm>
#include <climits>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketReader.h"

namespace {

constexpr int kOffers = 1, kThings = 4;  // pages
constexpr uint8_t kDaily = 3;

// Categories 3 and 4 share page 4, and category 1 lies on page 3. Page 1, the offers, is no
// category's page; it is filled from the others.
int PageOf(uint8_t category) {  // 0 for none
    constexpr int kPages[] = {0, 3, 2, 4, 4, 5};
    return category < std::size(kPages) ? kPages[category] : 0;
}

// A row that is cut short would read as a price of nothing, so it ends the list.
template <class Count, class Read>
void ForEachRow(PacketReader& in, size_t rowSize, Read read) {
    // The row size must equal the bytes that the callback reads, or cut rows get through. The wide
    // signed counter takes either count type, and a negative count reads nothing.
    for (int64_t left = in.Read<Count>(); left > 0 && in.Left() >= rowSize; --left) read();
}

std::vector<uint8_t> ReadCounters(PacketReader& in) {
    const std::string bytes = in.ReadText().bytes;
    // Copied into unsigned bytes, so that counters above 127 don't turn negative.
    return {bytes.begin(), bytes.end()};
}

}  // namespace

ShopCatalogue::Menu ShopCatalogue::OnSale(ShopKind shop, int page) const {
    // The page matters for points and bonus alone, as the other two shops have a single list. The
    // result is a filtered copy.
    Menu rows = shop == ShopKind::Purple  ? ItemMenu7
                : shop == ShopKind::Items ? ItemMenu9
                                          : (shop == ShopKind::Bonus ? ItemMenuB : ItemMenu).at(page);
    std::erase_if(rows, [&](const Row& row) {
        const auto day = shop == ShopKind::Points ? AllLimitItem.find(row.SIdx) : AllLimitItem.end();
        // Day 0 means no restriction. A row for day 3 is hidden while ShowDBLimitDay is 5.
        const bool otherDay = day != AllLimitItem.end() && day->second && day->second != ShowDBLimitDay;
        return otherDay || !DataMgrs::ItemData->Exists(row.Id);
    });
    return rows;
}

// Looks on the offers page as well, because RevDayFloatShop moves rows there from the page of
// their category.
bool ShopCatalogue::IsOnSale(const Row& row) const {
    return std::ranges::count(OnSale(row.shop, PageOf(row.Item_Kind)), row) ||
           std::ranges::count(OnSale(row.shop, kOffers), row);
}

ShopCatalogue::Price ShopCatalogue::PriceOf(const Row& row) const {
    // The day's price for a points row stands as sent and takes the place of the rebate.
    if (const auto today = FloatItem.find(row.SIdx); row.shop == ShopKind::Points && today != FloatItem.end())
        return {today->second.Money, today->second.OriMoney, today->second.Money < today->second.OriMoney};
    // The rebate is the percentage to be paid: 250 at 90 costs 225. A price of 1 at 50 would round
    // down to 0, so it is kept at 1.
    return {std::max(row.Money * row.Rebate / 100, 1), row.Money};
}

int ShopCatalogue::PurchasesLeft(uint16_t wSidx) const {
    const auto limit = LimitList.find(wSidx);
    // A row without a limit has INT_MAX left. If 7 were bought of at most 5, 0 are left.
    return limit == LimitList.end() ? INT_MAX : std::max(limit->second.most - limit->second.bought, 0);
}

bool ShopCatalogue::IsDailyLimit(uint16_t wSidx) const {
    return LimitList.contains(wSidx) && LimitList.at(wSidx).daily;
}

bool ShopCatalogue::GetPurpleBuyInfo(int iBuyIdx) const {
    // Indices start at 1: index 10 is bit 9, the second bit of the second byte. An index outside
    // the field gives true, just as a set bit does.
    const int bit = iBuyIdx - 1;
    return bit < 0 || bit / 8 >= std::ssize(m_PurpleShopBuyInfo) ||
           (m_PurpleShopBuyInfo[bit / 8] >> bit % 8 & 1);
}

bool ShopCatalogue::GetExchangeLimit(int iBuyIdx) const {
    if (!ExchangeItemInfo.contains(iBuyIdx)) return true;
    const THL_rdExchangeInfo needs = NeedsOf(iBuyIdx);
    // SaveID 0 means that no limit applies to the player. Otherwise it counts from 1 into the
    // counters, and a counter that hasn't come is taken as used up. With a limit of 3, a counter
    // of 3 gives true.
    return needs.SaveID != 0 && (needs.SaveID > m_ExchangeShopBuyLimit.size() ||
                                 m_ExchangeShopBuyLimit[needs.SaveID - 1] >= needs.PlayerLimitNum);
}

THL_rdExchangeInfo ShopCatalogue::NeedsOf(int iBuyIdx) const {
    const auto found = ExchangeItemInfo.find(iBuyIdx);
    return found == ExchangeItemInfo.end() ? THL_rdExchangeInfo() : found->second;
}

// --- What the server tells

ShopCatalogue::Pages ShopCatalogue::ReadMenus(PacketReader& in, ShopKind shop) {
    Pages pages;
    ForEachRow<uint16_t>(in, 10, [&] {
        Row row{.shop = shop};
        row.Id = in.Read<uint16_t>();
        row.Quant = in.Read<uint8_t>();
        row.Money = in.Read<uint16_t>();
        row.Rebate = in.Read<uint8_t>();
        row.LogKind = in.Read<uint8_t>();
        row.Item_Kind = in.Read<uint8_t>();
        row.SIdx = in.Read<uint16_t>();
        const CItemDataManager& items = *DataMgrs::ItemData;
        // Checked after the whole row is read, so a rejected row doesn't shift the next one. Index
        // 0 is rejected because purchases and limits refer to rows by it.
        if (row.SIdx && items.Exists(row.Id) && items.IsOpenUsed(row.Id) && PageOf(row.Item_Kind))
            pages[PageOf(row.Item_Kind)].push_back(row);
    });
    return pages;
}

void ShopCatalogue::RevPointMenus(PacketReader& in) {
    ++m_revision;
    ItemMenu = ReadMenus(in, ShopKind::Points);
    // Prices and days belong to the former menus. Kept, they would apply to new rows with the same
    // index.
    FloatItem.clear();
    AllLimitItem.clear();
}

void ShopCatalogue::RevBonusMenus(PacketReader& in) {
    ++m_revision;
    ItemMenuB = ReadMenus(in, ShopKind::Bonus);
    // Offers are copies here, and their rows stay on their own pages too. Marks 1 to 3 qualify,
    // and on page 4 also mark 4. The order of the pages is the order of the offers.
    for (const int page : {kThings, 2, 3, 5})
        for (const Row& row : ItemMenuB[page])
            if (row.LogKind >= 1 && row.LogKind <= (page == kThings ? 4 : 3))
                ItemMenuB[kOffers].push_back(row);
}

void ShopCatalogue::RevDayFloatShop(PacketReader& in) {
    ++m_revision;
    ForEachRow<int32_t>(in, 10, [&] {
        in.Skip(2);  // the item
        const Floating price{in.Read<uint16_t>(), in.Read<uint16_t>()};
        Menu& page = ItemMenu[PageOf(in.Read<uint8_t>())];
        in.Skip(1);  // the mark
        const auto index = in.Read<uint16_t>();
        // The price is kept even if no row with this index is found.
        FloatItem[index] = price;
        if (const auto row = std::ranges::find(page, index, &Row::SIdx); row != page.end()) {
            // Copied before it is erased. The page can't be the offers page itself, since PageOf
            // doesn't return 1, so the push leaves the iterator valid.
            ItemMenu[kOffers].push_back(*row);
            page.erase(row);
        }
    });
}

void ShopCatalogue::RevAllLimitInfo(PacketReader& in) {
    ++m_revision;
    LimitList.clear();
    ForEachRow<int32_t>(in, 5, [&] { RevOneLimitInfo(in); });
}

void ShopCatalogue::RevOneLimitInfo(PacketReader& in) {
    ++m_revision;
    Limit& limit = LimitList[in.Read<uint16_t>()];
    // Once daily, a limit stays so through later single updates, until RevAllLimitInfo clears the
    // list.
    limit.daily |= in.Read<uint8_t>() == kDaily;
    limit.most = in.Read<uint8_t>();
    limit.bought = in.Read<uint8_t>();
}

void ShopCatalogue::RevDBLimitItemInfo(PacketReader& in) {
    ++m_revision;
    AllLimitItem.clear();
    ForEachRow<int32_t>(in, 7, [&] {
        const auto index = in.Read<uint16_t>();
        in.Skip(4);  // the mark, and limits that only the server counts
        AllLimitItem[index] = in.Read<uint8_t>();
    });
    // Today's number follows the rows, so it can be read only after them.
    ShowDBLimitDay = in.Read<uint8_t>();
}

void ShopCatalogue::RevPurpleShopInfo(PacketReader& in) {
    ++m_revision;
    ItemMenu7.clear();
    ForEachRow<int32_t>(in, 9, [&] {
        Row& row = ItemMenu7.emplace_back(Row{.shop = ShopKind::Purple});
        row.Id = in.Read<uint16_t>();
        row.Money = in.Read<uint16_t>();
        row.Quant = in.Read<uint8_t>();
        // The index comes with 32 bits, but rows keep 16.
        row.SIdx = static_cast<uint16_t>(in.Read<int32_t>());
    });
}

void ShopCatalogue::RevPurpleBuyInfo(PacketReader& in) {
    ++m_revision;
    m_PurpleShopBuyInfo = ReadCounters(in);
}

void ShopCatalogue::RevItemExchangeShop(PacketReader& in) {
    ++m_revision;
    ItemMenu9.clear();
    ExchangeItemInfo.clear();
    ForEachRow<int32_t>(in, 21, [&] {
        const auto index = in.Read<int32_t>();
        Row& row = ItemMenu9.emplace_back(Row{.shop = ShopKind::Items, .SIdx = static_cast<uint16_t>(index)});
        // The goods go into the row and their cost into the needs, filled together in the order of
        // the bytes. The needs are found by the full index, the row carries its low 16 bits.
        THL_rdExchangeInfo& needs = ExchangeItemInfo[index];
        row.Id = in.Read<uint16_t>();
        row.Quant = in.Read<uint8_t>();
        needs.NeedItem1 = in.Read<uint16_t>();
        needs.NeedQuant1 = in.Read<uint8_t>();
        needs.NeedItem2 = in.Read<uint16_t>();
        needs.NeedQuant2 = in.Read<uint8_t>();
        needs.NeedGameCoin = in.Read<int32_t>();
        row.LogKind = in.Read<uint8_t>();
        in.Skip(1);  // the limit for all players together
        needs.PlayerLimitNum = in.Read<uint8_t>();
        needs.SaveID = in.Read<uint8_t>();
    });
}

void ShopCatalogue::RevExchangeLimit(PacketReader& in) {
    ++m_revision;
    // GetExchangeLimit looks these up by SaveID, not by the row's index, so rows with the same
    // SaveID share a counter.
    m_ExchangeShopBuyLimit = ReadCounters(in);
}
