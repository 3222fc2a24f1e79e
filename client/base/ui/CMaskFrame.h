#pragma once
// Lets a light run round the frame of a prize:
// a mask turns over the sprite, which gets a material of its own for it.
#include "engine/core/SceneObject.h"

class Atlas;
class Sprite;

class CMaskFrame final : public Component {
public:
    void SetDefault();
    void OnFrame() override;

private:
    void OnCreate() override;
    void OnDestroy() override;
    void Turn(float angle);

    Ref<Sprite> MainSprite;
    Ref<Atlas> m_atlas;  // its own copy
    float Angle = 0;
};
