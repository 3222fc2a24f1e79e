#pragma once
// Hands an order for shop points to the phone's wallet, one at a time. The points come from the game server.
#include "client/shop/topup/TopUp.h"
#include "engine/core/Component.h"

class CWalletPlugin final : public Component {
public:
    void BuyGold(const TopUp::Order& order);

private:
    Routine Pay(TopUp::Order order);

    RoutineHandle m_running;
};
