#pragma once
// Buys shop points through the phone's messenger: places an order with its payment service, checks the answer
// and hands it to the app. One at a time; the points come from the game server.
#include "client/shop/topup/TopUp.h"
#include "engine/core/Component.h"

class CMessengerPlugin final : public Component {
public:
    void BuyGold(const TopUp::Order& order);

private:
    Routine PostUnifiedOrder(TopUp::Order order);

    RoutineHandle m_running;
};
