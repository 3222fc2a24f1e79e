#pragma once
// The picture of an item that lies on the map, or sways down onto it. A tap asks for it.
#include "client/base/types/TPoint.h"
#include "engine/core/Component.h"

class Sprite;

class OneGoodItem final : public Component {
public:
    // Empty for an item that the table lacks, and without a map.
    static Ref<OneGoodItem> Make(uint16_t slot, int item, TPoint at, int baseOffSetY, bool falls);

    uint16_t EveAryIdx() const { return iAryIdx; }  // its slot
    uint16_t DBID() const { return uDBID; }

    void OnFrame() override;
    void OnFixedStep() override;

private:
    void OnClickMe();
    void AdjBoxCollider();

    Ref<Sprite> uiSpriteGood;
    uint16_t iAryIdx = 0, uDBID = 0;
    float m_fDropHeight = 0, m_fShiftX = 0;
    bool m_bIsShiftRight = true;
};
