#pragma once
// A pet's change of career, by which it becomes another NPC: through an event or an item for a growth pet,
// through an item for any other. Keeps the change that is under way and applies the server's result.
#include <array>

#include "client/base/app/CBaseManage.h"
#include "client/base/net/PendingRequest.h"
#include "client/growth/ChosenPet.h"
#include "client/items/SlotLock.h"

class PacketReader;
struct ItemUse;

class CPetCareerManager final : public CBaseManage {
public:
    static constexpr int kGrowthItem = 152, kNoGrowItem = 173;  // their special abilities

    void UseTranPetItem(const ItemUse& use);
    bool CheckNoGrowNpcCondition(int slot, int place) const;  // tells why not
    void RevServerPacket(PacketReader& in);

    // --- For the form
    Ref<CFollowNpc> Pet() const { return m_pet.Pet(); }
    uint16_t NewNpcID() const { return m_newNpc; }
    const std::array<uint8_t, 5>& Bonuses() const { return m_PetUp; }  // as BaseStats::kAll
    bool IsStillPossible() const { return m_pet && (!m_isUseItem || m_item); }
    void AskForBonuses() { Request(false); }
    void AskForCareer() { Request(true); }
    void ClearUseItemData();

    void ResetOnLogout() override { ClearUseItemData(); }

private:
    void OnCreate() override;
    void RevNews(uint8_t what, PacketReader& in);  // all but bonuses
    void RevEveData(PacketReader& in);
    void RevUseItem(PacketReader& in);
    void UpdataNpc(PacketReader& in);
    void UpdataNoGrowNpc(PacketReader& in);
    bool ChangeFightingPet(PacketReader& in, int oldNpc, int newNpc, bool redrawsWeapon);
    void Preview(uint16_t newNpc);  // 0 ends the change
    uint16_t GrowthCareer() const;
    void Request(bool forGood);
    void ReleaseUnlessPreviewed();

    ChosenPet m_pet;
    uint16_t m_newNpc = 0;
    std::array<uint8_t, 5> m_PetUp{};

    bool m_isUseItem = false;
    ChosenThing m_item;
    uint8_t m_quantity = 0, m_useType = 0;
    SlotLock m_mark{gLockConst::SelectedKind_TranPetForm};
    PendingRequest m_use{};  // bonuses don't answer it
    // For bonuses or for the change: what a roll has brought is seen before it is kept or thrown away.
    PendingRequest m_request{{23, 211}, kRefusalText};
};
