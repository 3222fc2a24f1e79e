#pragma once
// Follows the scroll bar of its object: stretches
// the background up to the value, and writes it as a percentage.
#include "engine/core/SceneObject.h"

class Label;
class ScrollBar;

class ScrollBarFillAdd final : public Component {
public:
    static void Describe(Description<ScrollBarFillAdd>& type);

    Ref<Label> ShowPercentLabel;  // one below with "percent" in its name, unless set

private:
    void OnStart() override;
    void OnFrame() override;

    Ref<ScrollBar> mTargetScroll;
    float m_fLastUpdateValue = -1;
    int m_iStartWidth_BG = 0;  // of the whole background
};
