#pragma once
// Which of the pieces that a figure wears is drawn over which. It depends on the clothes, and for some of
// them on the side from which one looks.
#include "client/base/types/E_Pose.h"
#include "client/base/types/ShowOrder.h"

namespace LayerOrder {

struct Figure {
    uint8_t Sex = 0;  // gRoleConst::RoleSex
    E_Pose Pose{};
    int Direction = 0;       // E_Face
    int Step = 1;            // the frame of the pose, from 1
    int Body = 0, Spec = 0;  // the items worn there, 0 for none
};

gRoleConst::ShowOrder Of(const Figure& figure);

}  // namespace LayerOrder
