#pragma once
// The root of a tree of widgets. Its scale turns design units into world units,
// so that the camera sees the whole design height. Stages are drawn,
// and take taps, one above the other by order: the world, then the forms.
#include "engine/core/SceneObject.h"

class Stage final : public Component {
public:
    static void Describe(Description<Stage>& type);
    int Order() const { return m_order; }
    void SetOrder(int order) { m_order = order; }

    void OnFrame() override;  // follows the size of the screen

private:
    void OnCreate() override;
    int m_order = 0;
};
