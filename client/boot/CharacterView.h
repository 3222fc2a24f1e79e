#pragma once
// Shows a character in a form, by the labels and signs that the form has for its values.
#include "engine/core/SceneObject.h"

class CBasePlayer;
struct rPallet;

class CharacterView final : public Component {
public:
    void Show(const CBasePlayer& player, const rPallet& colors);
    void FaceTurnRight(bool bRight);
};
