#pragma once
#include <cstdint>

// Whether an NPC is there. The timed states last until a wait has run out.
enum class E_ShowState : uint8_t { None, Visible, Hide, TimeVisible, TimeHide };

constexpr bool IsHidden(E_ShowState state) {
    return state == E_ShowState::Hide || state == E_ShowState::TimeHide;
}
