#pragma once
// Shows the latest lines of the log over the game.
#include <memory>

#include "engine/core/Component.h"

class CDebugLog final : public Component {
    void OnCreate() override;
    void OnDestroy() override;

    struct Lines;
    std::shared_ptr<Lines> m_lines;  // other threads may still be writing when this ends
};
