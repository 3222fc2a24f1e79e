#pragma once
// Potential: a level of the player and of each pet that adds to all five attributes. Keeps on whom and with
// which material the player wants to raise it, asks the server, and hears the result.
#include "client/base/app/CBaseManage.h"
#include "client/base/net/PendingRequest.h"
#include "client/growth/ChosenPet.h"
#include "client/items/ChosenThing.h"

class PacketReader;

class CPotentialEnergyManager final : public CBaseManage {
public:
    static constexpr int C_MaxFireNum = 12;  // the highest level
    static constexpr int kNobody = -1;

    // The chosen target: 0 the player, else the place of a pet. A pet that leaves ends the choice.
    int NowNo() const { return m_isPlayer ? 0 : m_pet ? m_pet.Place() : kNobody; }
    void Choose(int target);
    Ref<CFollowNpc> Pet() const { return m_pet.Pet(); }
    int Level() const;  // of the target

    ChosenThing material;
    static bool IsMaterial(int item);
    static uint8_t FindMaterial();  // its slot in the bag, 0 for none

    void UseMaterial();  // or tells why not
    void RevPotentialEnergyResult(PacketReader& in);
    void Clear();
    void ResetOnLogout() override { Clear(); }

private:
    bool m_isPlayer = false;
    ChosenPet m_pet;
    PendingRequest m_request{{23, 213}};
};
