#include "client/shop/CShoppingManager.h"

#include <cstdlib>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/ui/Tell.h"

namespace {

enum class E_MoneyPointFrom : uint8_t { Default, Item, PayReward, MoneyExtraPoint };
constexpr int kGotPoints = 1400159, kGotPurple = 1400409, kSpentPurple = 1400410;

}  // namespace

void CShoppingManager::SendCardAddMoney(uint16_t cardType, const std::string& serial,
                                        const std::string& password, int target) {
    if (serial.empty()) return;
    Manager<CConnect>()->SedMessage(1, 1,
                                    PacketWriter()
                                        .Write<uint16_t>(cardType)
                                        .WriteText({serial})
                                        .WriteText({password})
                                        .Write<int32_t>(target));
}

void CShoppingManager::RevSavePoint(PacketReader& in) {
    const uint32_t before = m_uSavePoint;
    m_uSavePoint = in.Read<uint32_t>();
    const auto from = static_cast<E_MoneyPointFrom>(in.Read<uint8_t>());
    const auto amount = in.Read<int32_t>();
    if (from == E_MoneyPointFrom::PayReward || from == E_MoneyPointFrom::MoneyExtraPoint)
        Tell(kGotPoints, amount);
    else if (from == E_MoneyPointFrom::Item && m_uSavePoint > before)
        Tell(kGotPoints, m_uSavePoint - before);
}

void CShoppingManager::RevPurpleDiamond(PacketReader& in) {
    m_uPurplePoint = in.Read<uint32_t>();
    const int64_t change = in.Read<int32_t>();
    if (!in.Read<bool>()) return;
    QZ::PlaySEB(gGameSysConst::C_GetItemSoundName);
    if (change != 0) Tell(change > 0 ? kGotPurple : kSpentPurple, std::abs(change));
}
