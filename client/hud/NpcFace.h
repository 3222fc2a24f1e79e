#pragma once
// Shows the small head of a pet or another NPC in its own colours.
// A component of the sprite that is the head.
#include "engine/core/Component.h"

class Atlas;

class NpcFace final : public Component {
public:
    void Show(int npc);  // the pictures may have to be fetched first
    void OnFrame() override;

private:
    void OnDestroy() override;

    Ref<Atlas> m_own;
    uint32_t m_shifts = 0;
};
