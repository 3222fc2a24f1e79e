#pragma once
// A wish balloon: rises to the upper edge of the map, and ends there.
#include "engine/core/Component.h"

class COneBlessBallon final : public Component {
    void OnFrame() override;
};
