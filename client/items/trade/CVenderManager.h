#pragma once
// Stalls on the map: the player's own, while it is prepared or open, and the one that he looks into.
#include <array>

#include "client/base/app/CBaseManage.h"
#include "client/base/types/GivenName.h"
#include "client/items/CBaseThing.h"
#include "client/items/SlotLock.h"

class PacketReader;

// A stack as a stall shows it.
struct StallArticle {
    uint8_t ItemIdx = 0;  // in the owner's bag
    uint16_t ID = 0;
    uint8_t Quant = 0;
    int32_t Price = 0;  // of one piece
    uint32_t SerialNo = 0;
    ThingState state;

    int64_t Total() const { return int64_t{Price} * Quant; }
    bool operator==(const StallArticle&) const = default;
};

class CVenderManager final : public CBaseManage {
public:
    static constexpr int kPlaces = 5;  // they count from 1

    // --- The own stall
    StallArticle GetShopItem(int iIdx) const;
    int PlaceOf(int bagSlot) const;  // 0 for none
    int64_t GetTotalSellPrice(int notIncluded = 0) const;
    void SetShopItem(int iIdx, int bagSlot, int iPrice);
    void ClearOne(int iIdx);
    GivenName TempStallName;

    // --- Another player's
    void LookAt(int owner);                     // asks the server; the own stall shows at once
    int miUserID() const { return m_iUserID; }  // 0 for the own one
    const GivenName& mBossName() const { return m_BossName; }
    const GivenName& mBossVenderName() const { return m_BossVenderName; }
    StallArticle GetLookItem(int iIdx) const;
    void StopLooking();

    void Clear();

    void RevSetVender(PacketReader& in);
    void RevOtherSetVender(PacketReader& in);
    void RevUnSetVender(PacketReader& in);
    void RevLookOtherVenderInfo(PacketReader& in);
    void RevMsg(PacketReader& in);  // something was sold or bought

private:
    struct COneShopItemInfo {
        SlotLock thing{gLockConst::SelectedKind_ItemStall};
        int32_t iPrice = 0;
    };
    void ResetOnLogout() override { Clear(); }
    void ClearShop();

    std::array<COneShopItemInfo, kPlaces> ShopItemList;
    std::array<StallArticle, kPlaces> LookItemList;
    int m_iUserID = 0;
    GivenName m_BossName, m_BossVenderName;
};
