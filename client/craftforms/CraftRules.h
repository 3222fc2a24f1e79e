#pragma once
// Which items may be forged, enhanced and compounded. A refusal is the number of its text, 0 for none.
#include <array>
#include <cstdint>
#include <string>

#include "client/base/types/gItemConst.h"
#include "engine/core/Ref.h"

class CBaseThing;

namespace CraftRules {

inline constexpr int kBow = 4, kGun = 11, kCape = 16, kWeaponSpar = 54;  // kinds of items
inline constexpr int kShopOnly = 0x200;                                  // a bit of Restrict

using gItemConst::IsHolySword;
bool IsCape(int item);         // of a career, or a special one: those that take spars
bool HasAttributes(int item);  // any that could be raised

int WhyNotSmith(const CBaseThing& thing, int toolKind);

int MostEnhancement(int item);        // in points
uint16_t EnhanceItemFor(int target);  // 0 for what can't be enhanced
std::string IncreaseText(int item, int level);

inline constexpr int MaxCompoundGrid = 5;
using CompoundTable = std::array<Ref<CBaseThing>, MaxCompoundGrid>;  // with gaps
struct CompoundVerdict {
    std::string refusal;  // empty when it may be sent
    bool clearsTable = false;
    bool isSpecial = false;  // has a request of its own, whatever the level
    bool losesSpar = false;
};
std::string WhyNotCompound(int item);  // empty when it may lie on the table
CompoundVerdict JudgeCompound(const CompoundTable& table);
Ref<CBaseThing> InlayTarget(const CompoundTable& table);  // the only equipment there, beside a single spar

}  // namespace CraftRules
