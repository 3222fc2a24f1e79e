#pragma once
// A button that has nothing to do yet looks so, and lights up once there is something. It still takes taps.
//
//   DimUnless::On(Child("Btn_Confirm"), [this] { return !m_chosen.empty(); });
#include <functional>

#include "engine/core/SceneObject.h"

class DimUnless final : public Component {
public:
    static void On(Ref<SceneObject> button, std::function<bool()> hasWork);

    void OnLateFrame() override;

private:
    std::function<bool()> m_hasWork;
    bool m_isDim = false;
};
