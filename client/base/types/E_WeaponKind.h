#pragma once

// A weapon's kind in the item table.
enum class E_WeaponKind {
    Empty = 0,
    Knife = 1,
    Sword = 2,
    Spear = 3,
    Bow = 4,
    Cane = 5,
    Claw = 6,
    Fist = 7,
    Axe = 8,
    Stick = 9,
    Magic = 10,
    Gun = 11,
    Bazooka = 250,
};
