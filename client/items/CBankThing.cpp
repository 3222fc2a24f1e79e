#include "client/items/CBankThing.h"

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"

uint8_t CBankThing::AddItem(int id, int quantity, const ThingState& state) {
    const uint8_t added = CBaseThing::AddItem(id, quantity, state);
    // Of a stack, the bank keeps only how worn it is.
    if (id && DataMgrs::ItemData->GetCanOverlap(id))
        static_cast<ThingState&>(*this) = {.Durable = state.Durable, .Firing = state.Firing};
    return added;
}
