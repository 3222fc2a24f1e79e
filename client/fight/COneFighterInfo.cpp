/*
 * Takes one fighter's record from a message and keeps its life and spirit within bounds. Read
 * stores what the server sends as it comes, in the order of the message, so the bounds hold for
 * values that have gone through a setter.
 */
#include "client/fight/COneFighterInfo.h"

#include "client/base/net/PacketReader.h"
#include "client/base/net/ReadName.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/gRoleConst.h"

void COneFighterInfo::SetHP(int value) { HP = std::max(std::min(value, MaxHP), 0); }
void COneFighterInfo::SetSP(int value) { SP = std::min(Limit<uint16_t>(value), MaxSP); }

void COneFighterInfo::SetMaxHP(int value) {
    // The new most comes first, for life is then cut down to it: 80 of 100 becomes 50 of 50 after
    // SetMaxHP(50), and 0 is taken as 1.
    MaxHP = std::max(value, 1);
    HP = std::min(HP, MaxHP);
}

void COneFighterInfo::SetMaxSP(int value) {
    MaxSP = Limit<uint16_t>(value);
    SP = std::min(SP, MaxSP);
}

bool COneFighterInfo::Read(PacketReader& in) {
    HumanKind = static_cast<E_HumKind>(in.Read<uint8_t>());
    PID = in.Read<int32_t>();
    NPCIdx = in.Read<uint16_t>();
    MasterID = in.Read<int32_t>();
    Col = in.Read<uint8_t>();
    Row = in.Read<uint8_t>();
    MaxHP = in.Read<int32_t>();
    MaxSP = in.Read<uint16_t>();
    HP = in.Read<int32_t>();
    SP = in.Read<uint16_t>();
    LV = in.Read<uint8_t>();
    Element = in.Read<uint8_t>();
    Degree = in.Read<uint8_t>();
    Job = static_cast<E_CareerType>(in.Read<uint8_t>());
    m_wPetModelingID = in.Read<uint16_t>();
    m_wChangeBodyID = in.Read<uint16_t>();
    m_bySex = in.Read<uint8_t>();
    m_byHeadStyle = in.Read<uint8_t>();
    m_Pallet.SeparatePatt(in.Read<int32_t>(), 1);
    m_Pallet.SeparatePatt(in.Read<int32_t>(), 5);
    Name = ReadName(in);
    // Slots count from 1, so Equip[0] isn't filled.
    if (in.Left() < gRoleConst::MaxEquip * sizeof(uint16_t)) return false;
    for (int slot = 1; slot <= gRoleConst::MaxEquip; ++slot) Equip[slot] = in.Read<uint16_t>();
    return true;
}
