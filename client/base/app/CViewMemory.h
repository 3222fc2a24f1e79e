#pragma once
// Shows over the game how much of the heap is in use.
#include "engine/core/Component.h"

class CViewMemory final : public Component {
    void OnCreate() override;
    void OnDestroy() override;
};
