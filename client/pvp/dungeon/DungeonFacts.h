#pragma once
// What the tables tell of a dungeon, in the labels of the style "DungeonFacts".
#include <cstdint>
#include <optional>

#include "engine/core/SceneObject.h"

// With its members it is one that has been opened; without, a template. Scene 0 empties the labels.
void ShowDungeonFacts(Ref<SceneObject> facts, uint16_t scene, std::optional<int> members = {});
