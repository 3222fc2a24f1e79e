#pragma once
// Pictures of things and skills, as large as a square box allows.
#include <cstdint>
#include <string>

#include "engine/core/Ref.h"

class Sprite;

void ShowItemPicture(Ref<Sprite> sprite, int picture, int box);  // by its number
void ShowItemIcon(Ref<Sprite> sprite, uint16_t item, int box);   // comes when it has been fetched
void ShowSkillIcon(Ref<Sprite> sprite, uint16_t skill, bool bright, int box);
void ShowSkillPicture(Ref<Sprite> sprite, const std::string& picture, int box);  // by its name in the atlas
void ShowNoIcon(Ref<Sprite> sprite);
void FitInto(Ref<Sprite> sprite, int box);  // any other picture
