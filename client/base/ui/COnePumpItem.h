#pragma once
// Lets the icon of a reward jump up, fade and end. Who hands rewards out makes a copy of an icon for each.
#include "engine/core/SceneObject.h"

class Sprite;

class COnePumpItem final : public Component {
public:
    void dopump() { Pump(-30); }  // falls down again
    void dopump2() { Pump(10); }  // stays up

    uint8_t m_byindex = 0;     // whatever the caller tells it by
    Action<uint8_t> OnStopDo;  // as soon as it begins to fade

    void OnFrame() override;

private:
    void Pump(float end);

    Ref<Sprite> Thesprite;
    bool began = false;
    float time1 = 0;  // seconds since
};
