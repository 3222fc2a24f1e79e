#pragma once
// What each exchange card can be traded in for. The server tells it once for each card and login.
#include <cstdint>
#include <map>
#include <vector>

#include "client/base/app/CBaseManage.h"

class PacketReader;

class CExchangeCardManager final : public CBaseManage {
public:
    struct rItemRd {
        uint16_t wItemID = 0;
        uint8_t byItemQuant = 0;  // for one card
        bool operator==(const rItemRd&) const = default;
    };
    using CExchangeCardInfo = std::vector<rItemRd>;

    const CExchangeCardInfo* GetExchangeCardInfo(uint16_t wCardID) const;  // null while it isn't known

    void RevExchangeCardInfo(PacketReader& in);
    static void RevMsg(PacketReader& in);  // what an exchange has brought

private:
    void ResetOnLogout() override { ExchangeCardInfoList.clear(); }

    std::map<uint16_t, CExchangeCardInfo> ExchangeCardInfoList;
};
