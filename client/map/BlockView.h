#pragma once
// For developers: lays a coloured square, a copy of "Block/Sprite", on each block in sight that isn't open
// ground. A part of the map's object.
#include <vector>

#include "engine/core/SceneObject.h"

struct COneGroundData;

class BlockView final : public Component {
public:
    bool IsOn() const { return m_bShowBlock; }
    void SetOn(bool on) { m_bShowBlock = on; }  // from the next SetBlock on
    void SetBlock(const COneGroundData* ground, const Rect& view);

private:
    bool m_bShowBlock = false;
    std::vector<Ref<SceneObject>> m_squares;
};
