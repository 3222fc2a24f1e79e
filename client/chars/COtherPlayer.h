#pragma once
// Another player that the server has told of.
#include "client/chars/CBasePlayer.h"

class COtherPlayer final : public CBasePlayer {
public:
    bool m_bIaValid = false;  // what the server said still holds

private:
    void OnCreate() override {
        CBasePlayer::OnCreate();
        Hum_Kind = E_HumKind::Players;
    }
};
