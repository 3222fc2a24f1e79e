#include "client/items/CThing.h"

// An empty place keeps what it was told: a shelf may come before the goods that it offers.
void CThing::Empty() {
    if (ID()) static_cast<ThingUse&>(*this) = {};
    CBaseThing::Empty();
}

void CThing::CopyFrom(Ref<CThing> source) {
    CBaseThing::CopyFrom(source);
    if (source) static_cast<ThingUse&>(*this) = *source;
}
