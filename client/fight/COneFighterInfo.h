#pragma once
// What the server says of one fighter.
#include <array>

#include "client/base/types/CBaseClientObj.h"
#include "client/base/types/E_CareerType.h"
#include "client/base/types/E_HumKind.h"
#include "client/base/types/GivenName.h"
#include "client/base/types/rPallet.h"
#include "client/fight/FightTypes.h"

class PacketReader;

class COneFighterInfo final : public CBaseClientObj {
public:
    uint8_t WarStyle = 0;  // E_WarType
    E_HumKind HumanKind{};
    int32_t PID = 0;  // of a player, or the number of an NPC
    uint16_t m_wPetModelingID = 0;
    uint16_t NPCIdx = 0;   // a pet's place with its master
    int32_t MasterID = 0;  // 0 for all but pets
    uint8_t Col = 0, Row = 0;
    int32_t MaxHP = 0, HP = 0;
    uint16_t MaxSP = 0, SP = 0;
    uint8_t LV = 0, Element = 0, Degree = 0;
    E_CareerType Job{};
    uint16_t m_wChangeBodyID = 0;  // the NPC whose look it has
    uint8_t m_bySex = 0, m_byHeadStyle = 0;
    rPallet m_Pallet;
    GivenName Name;
    std::array<uint16_t, 7> Equip{};  // by gRoleConst::EquipSlot

    FightCell Cell() const { return {Col, Row}; }
    bool IsCharacter() const { return HumanKind == E_HumKind::Player || HumanKind == E_HumKind::Players; }
    uint16_t PetModelingID() const {
        return m_wPetModelingID ? m_wPetModelingID : static_cast<uint16_t>(PID);
    }

    // These keep life and spirit between 0 and their most.
    void SetHP(int value);
    void SetSP(int value);
    void SetMaxHP(int value);
    void SetMaxSP(int value);

    bool Read(PacketReader& in);  // false when the message ends within the record
};
