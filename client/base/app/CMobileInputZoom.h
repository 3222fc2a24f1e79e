#pragma once
// Two fingers that move apart bring the picture nearer.
#include "engine/core/Component.h"

class CMobileInputZoom final : public Component {
    void OnFrame() override;
    void OnDestroy() override;
};
