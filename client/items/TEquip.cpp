/*
 * Finds out whether an item worn in one of the given places links to a skill.
 */
#include "client/items/TEquip.h"

#include <algorithm>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"

bool BringsSkill(const std::array<Ref<TEquip>, 7>& worn, std::span<const int> places, int skill) {
    return std::ranges::any_of(places, [&](int place) {
        // Places must lie between 0 and 6, or at() throws. An ID of 0 means nothing is worn and
        // matches no skill.
        const int item = worn.at(place)->ID();
        return item && DataMgrs::ItemData->GetOneItem(item).SkillLink == skill;
    });
}
