#pragma once
// Depths of panels that keep their place whatever opens. Windows have none: they lie between the panel of a
// fight and the hot keys, the newest in front.
#include "client/base/types/gGameSysConst.h"

namespace Layer {

enum Depth : int {
    Map = -110,        // the small one, below the main screen, whose lists open over it
    Chat = -95,        // while it is small; large, it is a window
    FightPanel = -90,  // above what shows in the field, and below the commands
    Music = -85,       // the sign that it is on its way
    Balloons = 9000,
    HotKeys = 11000,
    ItemBox = 12000,
    Waiting = 12900,
    Talk = 13000,
    Marquee = 20001,
    Quantity = 20004,  // asks how many, over the bag
    Loading = 20995,
    Mask = gGameSysConst::C_BlackMaskDepth,
    ShortQuestion = gGameSysConst::C_ShortMsgFormDepth,
    Warning = gGameSysConst::C_WarningMsgFormDepth,
    PlayerMenu = 30001,
    Notices = 31000,
    Dragged = 40010
};

}  // namespace Layer
