#pragma once
// A pet in a form, by the children "PetFNpc" (its figure), "CareerIcon", "Label_Name" and "Label_Lv".
#include <cstdint>

#include "client/base/types/GivenName.h"
#include "engine/core/Ref.h"

class SceneObject;

struct PetCard {
    uint16_t npc = 0;   // 0 leaves the card empty
    uint16_t look = 0;  // 0 for its own
    GivenName name;
    int level = 0, element = 0, direction = 4;

    bool operator==(const PetCard&) const = default;
    void ShowOn(Ref<SceneObject> card) const;
};
