#pragma once
// Keeps the effects below its object just behind, level with or just in front of a widget, and hides them
// while that widget isn't drawn.
#include <vector>

#include "engine/core/SceneObject.h"

class Widget;

class RenderQueueModifier final : public Component {
public:
    enum RenderType { BACK = -1, SAME = 0, FRONT = 1, Force = 2 };

    Ref<Widget> m_target;
    RenderType m_type = FRONT;
    int ForceQueen = 3000;  // with Force: the place in the panel, counted from 3000 at depth 0

    void OnStart() override;
    void OnFixedStep() override;

private:
    std::vector<Ref<Widget>> m_widgets;
};
