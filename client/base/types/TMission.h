#pragma once
#include "client/base/types/Numbers.h"

// A mission of the player and how far it has come. Values that don't fit throw.
struct TMission {
    uint16_t ID = 0;
    uint8_t Quantity = 0;

    TMission() = default;
    TMission(int iID, int iQuant) : ID(Narrow<uint16_t>(iID)), Quantity(Narrow<uint8_t>(iQuant)) {}
    void ModifyQuantity(int iVal, bool bIsSet) {
        Quantity = Narrow<uint8_t>(bIsSet ? iVal : Quantity + iVal);
    }
};
