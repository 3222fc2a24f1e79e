#pragma once
// The pet that carries an express delivery: it runs off the screen, or comes in to the player.
#include "engine/core/Component.h"

class CNpcAction;
class PacketReader;

class Courier final : public Component {
public:
    static void ReBadoDeliver(PacketReader& in);
    void OnFrame() override;

private:
    void Leave();

    Ref<CNpcAction> m_figure;
    bool m_bLeavesAgain = false;
};
