/*
 * Puts each item that GetCareerEquip lists for the career onto the figure.
 */
#include "client/actions/CareerClothes.h"

#include "client/actions/CRoleAction.h"

void gGameRuleFunc::SetCareerEquip(uint8_t sex, Ref<CRoleAction> figure, E_CareerType career) {
    for (const uint16_t item : GetCareerEquip(career)) figure->SetEquip(sex, item);
}
