#include "client/items/CThing.h"

void CThing::Empty() {
    CBaseThing::Empty();
    static_cast<ThingUse&>(*this) = {};
}

void CThing::CopyFrom(Ref<CThing> source) {
    CBaseThing::CopyFrom(source);
    if (source) static_cast<ThingUse&>(*this) = *source;
}
