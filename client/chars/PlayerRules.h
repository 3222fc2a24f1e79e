#pragma once
// Rules that look at the character who is played here, or compare others with it.
#include <cstdint>
#include <span>

#include "engine/core/Ref.h"

class CBasePlayer;
class Cplayer;
struct CombatStats;
enum class E_WeaponKind;
struct rPallet;

namespace gGameRuleFunc {

// Whether another player's figure is drawn: all are when
// the player wants it so, else those who matter to the player.
bool CanShowThisPlayer(Ref<CBasePlayer> player);

// The item whose picture is shown in an equipment slot; 0 for none.
uint16_t GetEquipShowID(Ref<CBasePlayer> player, int slot);
// Puts an item's colours, for a body of that kind, into the parts of a palette that belong to a slot.
void TakeItemColors(rPallet& pallet, uint8_t sex, int item, int slot);
CombatStats CombatStatsOf(const Cplayer& player);  // what his values in fights come from
bool CheckInitialEquip();  // whether the player still wears the clothes of the beginning
// Whether the player can do a skill with a weapon of this kind. The flags come from the skill's motion.
bool CheckSpecSkill(E_WeaponKind weapon, uint16_t skill, std::span<const uint8_t> flags);

bool IsInWaterScene();
// True when the player is busy or in a place that holds him; he is told why.
bool IsForbidTrans();
// Whether the player's vehicle makes another trip to a fixed place (IsTransmiTool).
bool CanDoTransmi();

}  // namespace gGameRuleFunc
