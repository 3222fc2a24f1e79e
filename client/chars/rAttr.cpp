/*
 * Writes single bonuses into an rAttr by their kind, and puts the difference between two of them
 * into words after an item was put on or taken off.
 */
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
    // FieldOf gives null for a kind without a row, and nothing may be written through a null
    // member pointer.
    if (const auto field = FieldOf(kFields, kind)) this->*field = value;
}

void ShowEquipChange(int item, E_EquipState state, const rAttr& before, const rAttr& now) {
    if (state == E_EquipState::None || DataMgrs::ItemData->GetFitType(item) == 0) return;
    constexpr int kPutOn = 50023, kTakenOff = 50024, kMost = 80158, kMore = 80159, kLess = 80160;
    constexpr int kAttack = 80151, kDefence = 80152, kSpeed = 80155, kMagicAttack = 80153,
                  kMagicDefence = 80154, kLife = 80156, kSpirit = 80157;
    std::string text = "[ " + DataMgrs::ItemData->GetName(item) + " ] " +
                       gString::STR(state == E_EquipState::Equip ? kPutOn : kTakenOff);
    const auto add = [&](int name, int32_t rAttr::* value) {
        // Widened first, as the difference of two 32-bit values may not fit into 32 bits.
        const int64_t change = int64_t{now.*value} - before.*value;
        if (change == 0) return;
        const std::string sign = gString::STR(change > 0 ? kMore : kLess);
        const bool most = value == &rAttr::EMHpEx || value == &rAttr::EMSpEx;
        // The word for more or less carries the direction, so the number goes without its sign:
        // EAtkEx falling from 100 to 85 gives the name, the text of kLess and 15. Life and spirit
        // have the text of kMost in front.
        text +=
            "\n" +
            (most ? gString::STR(kMost) + gString::STR(name) + " " + sign : gString::STR(name) + sign + " ") +
            std::to_string(std::abs(change));
    };
    add(kAttack, &rAttr::EAtkEx);
    add(kDefence, &rAttr::EDefEx);
    add(kSpeed, &rAttr::ESpdEx);
    add(kMagicAttack, &rAttr::EMAtkEx);
    add(kMagicDefence, &rAttr::EMDefEx);
    add(kLife, &rAttr::EMHpEx);
    add(kSpirit, &rAttr::EMSpEx);
    // If no attribute has changed, the message is just the line with the item's name.
    Tell(text);
}
