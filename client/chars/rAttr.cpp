#include "client/chars/rAttr.h"

#include <cstdlib>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/E_AttrKind.h"
#include "client/base/types/gString.h"
#include "client/base/ui/Tell.h"

void rAttr::SetBonus(E_AttrKind kind, int value) {
    using enum E_AttrKind;
    constexpr std::pair<E_AttrKind, int32_t rAttr::*> kFields[] = {
        {EAtk, &rAttr::EAtkEx},   {EDef, &rAttr::EDefEx}, {ESpd, &rAttr::ESpdEx}, {EMAtk, &rAttr::EMAtkEx},
        {EMDef, &rAttr::EMDefEx}, {EMHp, &rAttr::EMHpEx}, {EMSp, &rAttr::EMSpEx}};
    if (const auto field = FieldOf(kFields, kind)) this->*field = value;
}

void ShowEquipChange(int item, E_EquipState state, const rAttr& before, const rAttr& now) {
    if (state == E_EquipState::None || DataMgrs::ItemData->GetFitType(item) == 0) return;
    constexpr int kPutOn = 50023, kTakenOff = 50024, kMost = 80158, kMore = 80159, kLess = 80160;
    std::string text = "[ " + DataMgrs::ItemData->GetName(item) + " ] " +
                       gString::STR(state == E_EquipState::Equip ? kPutOn : kTakenOff);
    const auto add = [&](int name, int32_t rAttr::*value) {
        const int64_t change = int64_t{now.*value} - before.*value;
        if (change == 0) return;
        const std::string sign = gString::STR(change > 0 ? kMore : kLess);
        const bool most = value == &rAttr::EMHpEx || value == &rAttr::EMSpEx;
        text +=
            "\n" +
            (most ? gString::STR(kMost) + gString::STR(name) + " " + sign : gString::STR(name) + sign + " ") +
            std::to_string(std::abs(change));
    };
    add(80151, &rAttr::EAtkEx);
    add(80152, &rAttr::EDefEx);
    add(80155, &rAttr::ESpdEx);
    add(80153, &rAttr::EMAtkEx);
    add(80154, &rAttr::EMDefEx);
    add(80156, &rAttr::EMHpEx);
    add(80157, &rAttr::EMSpEx);
    Tell(text);
}
