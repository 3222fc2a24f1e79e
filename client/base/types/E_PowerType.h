#pragma once

// What helps the player for a while.
enum class E_PowerType {
    None,
    AtkUp,
    DefUp,
    MAtkUp,
    MDefUp,
    SpdUp,
    ExpUp,
    LuckyGrass,
    Spring,
    ReserveExp,
    Mercenary,
    BodyOff,
    PuSa,
    Train,
    WoodManExp,
    Max
};
