/*
 * Keeps the limits and sums of gold that the server sends, until logout clears them. RevTradeRules
 * reads the limits and then lets the two smaller readers take the sums from the same packet; each
 * of these also serves a packet of its own.
 */
#include "client/base/app/TradeRules.h"

#include "client/base/app/Managers.h"
#include "client/base/net/CBaseConnect.h"
#include "client/base/net/CConnect.h"

rTradeRules TradeRules::GetTradeRuleData(E_TradeRuleKind eKind) const {
    const auto kind = static_cast<size_t>(eKind);
    // A kind that the server hasn't sent gets zeros, which means no limit.
    return kind < m_limits.size() ? m_limits[kind] : rTradeRules();
}

void TradeRules::C_SSendGetRemainSellValue(E_WhoGetRemainSellValue who) {
    Manager<CConnect>()->SedMessage(23, 216, CBaseConnect::ByteToChar(static_cast<uint8_t>(who)));
}

void TradeRules::RevTradeRules(PacketReader& in) {
    // Entry 0 is counted but not sent, so a count of 3 is followed by two pairs.
    m_limits.assign(std::max<size_t>(in.Read<uint8_t>(), 1), {});
    for (size_t i = 1; i < m_limits.size(); ++i) {
        m_limits[i].Income = in.Read<uint32_t>();
        m_limits[i].Expenditure = in.Read<uint32_t>();
    }
    RevPlayersTradeRule(in);
    RevSellToNpcTradeRule(in);
}

void TradeRules::RevPlayersTradeRule(PacketReader& in) {
    m_exchanged.Income = in.Read<uint32_t>();
    m_exchanged.Expenditure = in.Read<uint32_t>();
    onChange();
}

void TradeRules::RevSellToNpcTradeRule(PacketReader& in) { m_soldToNpc = in.Read<uint32_t>(); }

void TradeRules::ResetOnLogout() {
    m_limits.clear();
    m_exchanged = {};
    m_soldToNpc = m_keptBack = 0;
}
