#pragma once
// Frame animations that are told how long each frame stays, instead of how many come in a second.
#include "engine/widgets/SpriteAnimation.h"

class UISpriteAnimation2 : public SpriteAnimation {
public:
    static void Describe(Description<UISpriteAnimation2>& type);
    UISpriteAnimation2() { m_natural = false; }

    void SetSecondsPerFrame(float seconds) { m_interval = seconds; }

private:
    float Interval() const override { return m_interval; }
    float m_interval = 30;
};

// For the buildings of a town, whose pictures are shown without the margins that the atlas has cut off.
class UISpriteTownAnimation final : public UISpriteAnimation2 {
public:
    float Delta() const { return m_time; }  // towards the next frame

private:
    void ShowFrame() override;
};
