#pragma once
// What the item mall offers, at which prices and within which limits, as the server has told it.
#include <array>
#include <cstdint>
#include <map>
#include <vector>

class PacketReader;

// What a row is paid with.
enum class ShopKind : uint8_t { Points, Bonus, Purple, Items };

// One row of a menu.
struct THL_rdImgShopItemInfo {
    enum Category : uint8_t { Weapons = 1, Clothes, Stacks, Packs, Home };

    ShopKind shop = ShopKind::Points;
    uint16_t SIdx = 0;  // by which the server knows it
    uint16_t Id = 0;
    uint8_t Item_Kind = Packs;
    uint8_t Quant = 0;  // that one purchase gives
    uint16_t Money = 0;
    uint8_t Rebate = 100;  // the percentage that is paid
    uint8_t LogKind = 0;   // its mark: new, hot and so on

    bool operator==(const THL_rdImgShopItemInfo&) const = default;
};

// What a row of the item exchange takes.
struct THL_rdExchangeInfo {
    uint16_t NeedItem1 = 0, NeedItem2 = 0;
    uint8_t NeedQuant1 = 0, NeedQuant2 = 0;
    int32_t NeedGameCoin = 0;
    uint8_t PlayerLimitNum = 0;
    uint8_t SaveID = 0;  // which of the player's counters counts it; 0 for no limit

    bool operator==(const THL_rdExchangeInfo&) const = default;
};

class ShopCatalogue {
public:
    using Row = THL_rdImgShopItemInfo;
    using Menu = std::vector<Row>;
    static constexpr int kMenuPages = 5;  // the first one has the offers
    struct Price {
        int now = 0, usual = 0;
        bool special = false;  // today's price is below the usual one
    };

    unsigned Revision() const { return m_revision; }  // changes with every message
    Menu OnSale(ShopKind shop, int page) const;       // today; exchanges have no pages
    bool IsOnSale(const Row& row) const;
    Price PriceOf(const Row& row) const;  // of one purchase

    int PurchasesLeft(uint16_t wSidx) const;  // INT_MAX without a limit
    bool CheckIsReachLimit(uint16_t wSidx) const { return PurchasesLeft(wSidx) == 0; }
    bool IsDailyLimit(uint16_t wSidx) const;
    bool IsLimitedForAll(uint16_t wSidx) const { return AllLimitItem.contains(wSidx); }
    // Whether the player has had all that he may. What the server hasn't told of counts as used up.
    bool GetPurpleBuyInfo(int iBuyIdx) const;
    bool GetExchangeLimit(int iBuyIdx) const;
    THL_rdExchangeInfo NeedsOf(int iBuyIdx) const;

    void RevPointMenus(PacketReader& in);
    void RevBonusMenus(PacketReader& in);
    void RevDayFloatShop(PacketReader& in);
    void RevAllLimitInfo(PacketReader& in);
    void RevOneLimitInfo(PacketReader& in);
    void RevDBLimitItemInfo(PacketReader& in);
    void RevPurpleShopInfo(PacketReader& in);
    void RevPurpleBuyInfo(PacketReader& in);
    void RevItemExchangeShop(PacketReader& in);
    void RevExchangeLimit(PacketReader& in);

private:
    using Pages = std::array<Menu, kMenuPages + 1>;  // from 1
    struct Floating {
        uint16_t OriMoney, Money;
    };
    struct Limit {
        uint8_t most, bought;
        bool daily;
    };

    static Pages ReadMenus(PacketReader& in, ShopKind shop);

    Pages ItemMenu, ItemMenuB;
    Menu ItemMenu7, ItemMenu9;
    std::map<uint16_t, Floating> FloatItem;
    std::map<uint16_t, Limit> LimitList;
    std::map<uint16_t, uint8_t> AllLimitItem;  // the day on which it is sold, 0 for any
    uint8_t ShowDBLimitDay = 0;
    std::map<int, THL_rdExchangeInfo> ExchangeItemInfo;
    std::vector<uint8_t> m_PurpleShopBuyInfo, m_ExchangeShopBuyLimit;
    unsigned m_revision = 0;
};
