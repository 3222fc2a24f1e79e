#pragma once
// What the game server says of itself once somebody has logged in: its name, and what it allows.
#include <optional>
#include <string>
#include <vector>

#include "client/base/types/ItemRecords.h"
#include "engine/core/Component.h"

class PacketReader;

// What a server can switch off.
enum class E_FunctionSwitch {
    Vender = 1,     // keeping a stall
    Shelf = 2,      // selling from a shelf
    Cooperate = 6,  // the page of cooperative fights
    TradeGold = 7,  // money in a trade between players
    VIP = 8,
    Checkin = 9,
    HonouredPlayers = 12  // stand on the map as two NPCs
};

class ServerSettings final : public Component {
public:
    uint16_t ServerID() const { return m_wServerID; }
    void SetServerID(uint16_t id);
    int DatabaseID() const { return m_wServerID / 100; }  // shared by several lines
    const std::string& ServerName() const { return m_ServerName; }

    bool CheckFunctionSwitch(E_FunctionSwitch function) const;  // on unless the server says otherwise
    bool UseCooperatePage() const;                              // off until the server has said something

    bool DBShowAllOtherPlayers() const { return m_showAll; }  // the player may choose to see everybody
    bool AlwaysShowOtherPlayer() const;                       // and does

    double ServerTime() const;                    // as a day count, see OleDate.h
    bool isReview() const { return m_isReview; }  // links out of the game stay hidden
    // What NPCs exchange during activities; entry 0 is empty.
    const std::vector<rActivityExchange>& ActivityExchangeInfo() const { return m_exchanges; }

    void RevServerID(PacketReader& in);
    void RevFunctionSwitch(PacketReader& in);
    void RevActivityExchangeInfo(PacketReader& in);
    void RevMaxLvExp(PacketReader& in);
    void RevServerTime(PacketReader& in);
    void RevReview() { m_isReview = true; }

private:
    uint16_t m_wServerID = 0;
    std::string m_ServerName;
    std::optional<double> m_ahead;  // of the steady clock here, in days; until it is told, local time counts
    bool m_showAll = false, m_isReview = false;
    std::vector<uint8_t> m_functions;  // by number
    std::vector<rActivityExchange> m_exchanges{1};
};
