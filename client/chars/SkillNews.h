#pragma once
#include <cstdint>

// Tells that the player or a pet has learned a skill, or has got better at it.
void TellSkillRise(uint16_t skill, int levelBefore, int level);
