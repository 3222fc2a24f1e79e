/*
 * Takes a pet from its place with the player and keeps object, ID and place together. Pet()
 * compares all three on each call, so nothing has to clear the choice when the pet changes.
 */
#include "client/growth/ChosenPet.h"

#include <algorithm>

#include "client/actions/CFollowNpc.h"
#include "client/base/app/QZ.h"
#include "client/chars/Cplayer.h"
#include "client/items/TEquip.h"

ChosenPet::ChosenPet(int place) {
    const auto player = QZ::InGamePlayer();
    const auto pet = player ? player->GetFollowNpc(place) : nullptr;
    // Leaving here keeps m_place at 0, so the choice reads as empty but not as having left.
    if (!pet || pet->ID < 1) return;
    m_pet = pet;
    m_npc = pet->ID;
    m_place = static_cast<uint8_t>(place);
}

Ref<CFollowNpc> ChosenPet::Pet() const {
    const auto player = QZ::InGamePlayer();
    return player && m_pet && m_pet->ID == m_npc && player->GetFollowNpc(m_place) == m_pet ? m_pet : nullptr;
}

bool ChosenPet::WearsSomething() const {
    const auto pet = Pet();
    return pet && std::ranges::any_of(pet->Equips, [](Ref<TEquip> worn) { return worn && worn->ID(); });
}
