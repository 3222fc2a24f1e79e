#pragma once
// Groups of toggles of which one at most is on. Each form has groups of its own.

namespace gFormConst {

enum ToggleGroup {
    C_UIGrp_Equip = 101,  // the cells of the bag, and of what is worn
    C_PledgeBox_GroupNo = 160,
    C_PicnicBox_GroupNo = 190,
    C_CheckinForm_GroupNo1 = 300,
    C_CheckinForm_GroupNo2 = 310,
    C_WorldBossForm_GroupNo = 320,
    C_WorldBossForm_GroupNo2 = 330,
    C_WorldBossForm_GroupNo3 = 340,
};

}  // namespace gFormConst
