#pragma once
// A chest that wobbles until it is tapped, and pops open: it jumps and shines, and what it held flies out.
// A part of the style "RewardChest", whose button is "Btn_GetTreasure". Hiding it ends the show.
#include <cstdint>

#include "client/base/ui/CBaseView.h"

class RewardChest final : public CBaseView {
public:
    // Empty is the shadow of a chest, Ready wobbles, Opened bears a tick. The values are the arena's.
    enum class State : uint8_t { Empty, Ready, Opened, Closed };
    void Show(State state, int kind = 1);  // kinds 1 to 3 have pictures

    void PopOpen();  // the jump, the light and the sound; the lid follows Show
    enum class Flight { FallsBack, StaysUp };
    void PopItem(uint16_t item, int count, Flight flight = Flight::FallsBack);  // an icon for each piece
    void ClearItems();
    void Rest();  // the items are gone, the light is out, and it stands in its place

private:
    void OnDisable() override { Rest(); }
    void StopLightAni();

    State m_state{};
};
