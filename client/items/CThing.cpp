#include "client/items/CThing.h"

void CThing::Empty() {
    CBaseThing::Empty();
    isUsed = E_TrafficUse::None;
    isStallUtensil = isUseBone = false;
    UnSetVender();
}

void CThing::CopyFrom(Ref<CThing> source) {
    CBaseThing::CopyFrom(source);
    if (!source) return;
    isUsed = source->isUsed;
    isVender = source->isVender;
    Price = source->Price;
    isStallUtensil = source->isStallUtensil;
}
