#pragma once
// Dresses a figure in the clothes of a career.
#include "client/base/rules/RoleRules.h"
#include "engine/core/Component.h"

class CRoleAction;

namespace gGameRuleFunc {

void SetCareerEquip(uint8_t sex, Ref<CRoleAction> figure, E_CareerType career);

}  // namespace gGameRuleFunc
