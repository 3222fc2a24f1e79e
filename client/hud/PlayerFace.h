#pragma once
// Shows a player's face in its own colours. A component of the sprite that is the face; a child "Blink", if
// it has one, closes the eyes now and then.
#include "client/base/types/rPallet.h"
#include "client/base/ui/Watch.h"
#include "engine/core/Component.h"

class Atlas;
class CBasePlayer;

class PlayerFace final : public Component {
public:
    // The pictures may have to be fetched first.
    void Show(uint8_t sex, uint8_t head, const rPallet& colors);
    void Show(const CBasePlayer& player);  // with the own face, whatever body he has
    void Recolor(const rPallet& colors);

private:
    void OnFrame() override;
    void OnDestroy() override;

    Ref<Atlas> m_own;  // in those colours
    rPallet m_colors;
    Watch<uint8_t, uint8_t, rPallet> m_shown;
};
