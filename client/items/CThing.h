#pragma once
// An item in the bag, or in any other place of a player but the bank.
#include "client/base/types/E_TrafficKind.h"
#include "client/items/CBaseThing.h"

// What an item is busy with. Lists of the bag don't tell it, so it outlasts them.
struct ThingUse {
    E_TrafficUse isUsed = E_TrafficUse::None;  // the vehicle that stands on the map
    bool isVender = false;                     // for sale in the player's own stall
    int32_t Price = 0;
    bool isStallUtensil = false;
    bool isStallInHome = false;  // for sale on a shelf of the house
    bool isUseBone = false;
};

class CThing : public CBaseThing, public ThingUse {
public:
    bool IsOnSale() const { return isVender || isStallUtensil || isStallInHome; }

    void SetVender(int price) {
        isVender = true;
        Price = price;
    }
    void UnSetVender() {
        isVender = false;
        Price = 0;
    }
    void CopyFrom(Ref<CThing> source);

protected:
    void Empty() override;
};
