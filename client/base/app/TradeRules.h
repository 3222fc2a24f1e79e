#pragma once
// How much gold may change hands, and how much has already.
#include <vector>

#include "client/base/app/CBaseManage.h"

class PacketReader;

struct rTradeRules {
    uint32_t Income = 0, Expenditure = 0;  // as a limit, 0 is none
};
enum class E_TradeRuleKind { None, Interchangeable, SellToNpc };  // between players; to a store
enum class E_WhoGetRemainSellValue : uint8_t { VenderForm = 1, TradeForm = 2 };

class TradeRules final : public CBaseManage {
public:
    rTradeRules GetTradeRuleData(E_TradeRuleKind eKind) const;
    const rTradeRules& InterchangeableTradeRule() const { return m_exchanged; }  // earned and spent
    uint32_t SellToNpcTradeRule() const { return m_soldToNpc; }

    // What is left of an income when one counts off what the server keeps back.
    uint32_t GetRemainSellValue(uint32_t income) const { return income - std::min(income, m_keptBack); }
    void C_SSendGetRemainSellValue(E_WhoGetRemainSellValue who);
    void SetRemainSellValue(uint32_t value) { m_keptBack = value; }  // the answer

    CallbackList onChange;  // for the forms that show it

    void RevTradeRules(PacketReader& in);
    void RevPlayersTradeRule(PacketReader& in);  // also from shelves and stalls
    void RevSellToNpcTradeRule(PacketReader& in);

private:
    void ResetOnLogout() override;

    std::vector<rTradeRules> m_limits;  // by kind
    rTradeRules m_exchanged;
    uint32_t m_soldToNpc = 0, m_keptBack = 0;
};
