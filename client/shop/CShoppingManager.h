#pragma once
// The item mall's model: the player's three balances, the catalogue, purchases and their results.
#include <cstdint>

#include "client/base/app/CBaseManage.h"
#include "client/base/net/PendingRequest.h"
#include "client/shop/ShopCatalogue.h"

class PacketReader;

class CShoppingManager final : public CBaseManage {
public:
    uint32_t SavePoint() const { return m_uSavePoint; }
    void SpendPoints(uint32_t points) { SetSavePoint(points < m_uSavePoint ? m_uSavePoint - points : 0); }
    uint32_t PurplePoint() const { return m_uPurplePoint; }
    int32_t SaveShopBonus() const { return m_bonus; }
    ShopCatalogue Catalogue;

    // Buys or exchanges a row, in its own currency. Exchanges have no count.
    void SendBuy(const THL_rdImgShopItemInfo& row, int count);
    // Tops up with a prepaid card: for oneself, or for another player.
    static void SendCardAddMoney(uint16_t cardType, const std::string& serial, const std::string& password,
                                 int target = 0);
    // Has the equipment in a bag slot beaten, unless the last beat still waits for its result.
    void DoBeating(int slot, bool tenTimes);
    void ForgetBeat() { m_beat.End(); }

    void RevSavePoint(PacketReader& in);
    void RevPurpleDiamond(PacketReader& in);
    void GetShopBonus(PacketReader& in);
    void RevPointPurchase(PacketReader& in);
    void RevBonusPurchase(PacketReader& in);
    void RevGoods(PacketReader& in);
    void RevBeatResult(PacketReader& in);
    static void RevRowResult(PacketReader& in);

private:
    void ResetOnLogout() override;
    void SetSavePoint(uint32_t points);

    uint32_t m_uSavePoint = 0, m_uPurplePoint = 0;
    int32_t m_bonus = 0;
    PendingRequest m_purchase{{75, 3}, {75, 4}, {75, 5}, {75, 9}, {75, 18}, {75, 21}, {75, 23}, kRefusalText};
    // What it brings if only an exchange waits: one without a limit may have no other answer. Of several,
    // each may bring the same.
    uint16_t m_exchangedFor = 0;
    PendingRequest m_beat{std::initializer_list<PendingRequest::Answer>()};  // not every result ends it
    int m_beatSlot = 0;
};
