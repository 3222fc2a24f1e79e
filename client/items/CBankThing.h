#pragma once
// An item in the bank, where large ones cover several cells.
#include "client/items/CBaseThing.h"

class CBankThing final : public CBaseThing {
public:
    uint8_t HeadIdx = 0;  // the first cell of the item that covers this one

    uint8_t AddItem(int id, int quantity, const ThingState& state) override;
    void CopyFrom(Ref<CBankThing> source) {
        CBaseThing::CopyFrom(source);
        if (source) HeadIdx = source->HeadIdx;
    }

private:
    void Empty() override {
        CBaseThing::Empty();
        HeadIdx = 0;
    }
};
