#pragma once
// What the player can pay with in the shops.
#include <cstdint>

#include "client/base/app/CBaseManage.h"

class PacketReader;

class CShoppingManager final : public CBaseManage {
public:
    uint32_t SavePoint() const { return m_uSavePoint; }
    uint32_t PurplePoint() const { return m_uPurplePoint; }

    // Tops up with a prepaid card: for oneself, or for another player.
    static void SendCardAddMoney(uint16_t cardType, const std::string& serial, const std::string& password,
                                 int target = 0);

    void RevSavePoint(PacketReader& in);
    void RevPurpleDiamond(PacketReader& in);

private:
    void ResetOnLogout() override { m_uSavePoint = m_uPurplePoint = 0; }

    uint32_t m_uSavePoint = 0, m_uPurplePoint = 0;
};
