#pragma once
// Afterimages: while it plays, the figure on its object leaves a fading copy of itself every 0.15 seconds.
#include <vector>

#include "engine/core/SceneObject.h"

class Panel;

class CFadeShadow final : public Component {
public:
    void SetParentTransform(Ref<SceneObject> parent) { m_ParentTransForm = parent; }  // of the copies
    void Play(bool bPlay);  // stopping ends them all
    void OnFrame() override;

private:
    static constexpr float C_IntervalCD = 0.15f;
    void OnDestroy() override { Play(false); }
    void LeaveCopy();

    Ref<SceneObject> m_ParentTransForm;
    bool m_bIsPlaying = false;
    float m_fCDTime = C_IntervalCD;
    std::vector<Ref<Panel>> m_Shadows;
};
