#pragma once

// The parts of a figure's pictures that have a colour of their own.
enum class E_ColorRegion {
    None,
    Hat,
    Hair,
    Skin,
    Clothes,
    Misc1,
    Misc2,
    Misc3,
    Misc4,
    Shoes,
    Weapon,
    WeaponMisc,
    Wrist,
    Eye,
    Max
};
