#pragma once
// What the server offers for tokens or gold during an activity, and how often the player has taken it.
#include <array>
#include <vector>

#include "client/base/app/CBaseManage.h"
#include "client/base/net/PendingRequest.h"

class PacketReader;

struct OneActivityExchangeNeedInfo {
    struct Need {
        uint16_t item = 0;  // 0 for none
        uint8_t quantity = 0;
        bool operator==(const Need&) const = default;
    };

    uint16_t SIdx = 0;
    uint16_t Id = 0;
    uint8_t Quant = 0;
    std::array<Need, 2> NeedItems;
    int32_t NeedGameCoin = 0;  // takes the first place without an item, and so counts only with one
    uint8_t LogKind = 0;       // its badge
    uint8_t PlayerLimitNum = 0;
    uint8_t SaveID = 0;  // the counter of that limit; 0 for no limit

    bool operator==(const OneActivityExchangeNeedInfo&) const = default;
    int PlaceOfGold() const { return !NeedItems[0].item ? 0 : !NeedItems[1].item ? 1 : -1; }
};

class CActivityExchangeManage final : public CBaseManage {
public:
    using Offer = OneActivityExchangeNeedInfo;

    const std::vector<Offer>& ItemMenu() const { return m_offers; }
    bool GetExchangeLimit(const Offer& offer) const;  // it is reached
    unsigned Changes() const { return m_changes; }

    // False when the player has been told what he lacks. An offer that has changed meanwhile is over.
    bool SendExchangeItem(const Offer& offer);

    void RevItemExchangeShop(PacketReader& in);
    void RevExchangeLimit(PacketReader& in);

private:
    void ResetOnLogout() override { m_ExchangeLimit = {}; }

    std::vector<Offer> m_offers;
    std::array<uint8_t, 256> m_ExchangeLimit{};  // by counter
    unsigned m_changes = 0;
    PendingRequest m_exchange{{75, 201}, kRefusalText};
};
