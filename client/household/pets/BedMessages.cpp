// Pets go to bed and come back. The beds' records stand in CUtensilManage, and outlast the visit.
#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/FixedRecord.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/chars/Cplayer.h"
#include "client/house/CUtensilManage.h"
#include "client/household/ThisHouse.h"
#include "client/household/pets/CIdleNpcInHouseManager.h"
#include "client/items/ThingRecords.h"
#include "engine/text/Label.h"

namespace {

// Handles three server messages about pets and beds: a pet lies down, a pet comes back to the
// player, or a pet already in bed is described. ReadPet turns the tail of a message into a record,
// which is kept in SIFFNpcAry under the pet's slot. When a pet is taken out, its record leaves the
// array and GiveBack copies it into the follower, with old equipment off before the kept pieces go
// on, and HP and SP set after the recalculation so that the kept values stand.
void GiveBack(CFollowNpc& pet, const FNpcRdBuf& kept) {
    pet.SetLook(kept.ID, kept.m_wModelingID);
    pet.SetName(kept.Name);
    std::tie(pet.Int, pet.Stg, pet.Con, pet.Agi, pet.Wis) =
        std::tie(kept.Int, kept.Stg, kept.Con, kept.Agi, kept.Wis);
    std::tie(pet.Lv, pet.Exp, pet.Die, pet.Faith, pet.SkillPot, pet.Skills) =
        std::tie(kept.Lv, kept.Exp, kept.Died, kept.Faith, kept.SkillPot, kept.Skill);
    std::tie(pet.SportExp, pet.Degree, pet.PotentialEnergy) =
        std::tie(kept.SportExp, kept.Degree, kept.PotentialEnergy);
    pet.CanGrow = static_cast<E_FollowNpcType>(kept.CanGrow);
    for (int slot = 1; slot < std::ssize(kept.Equip); ++slot) pet.UnFitEquip_FNpc(slot);
    for (const rEquipBuf& worn : std::span(kept.Equip).subspan(1))
        if (worn.ID) pet.FitEquip_FNpc(worn.ID, StateOf(worn), false);
    pet.SetFNpcCalParam();
    pet.HP = kept.HP;
    pet.SP = kept.SP;
}

}  // namespace

// The record is the last field of all its messages; some of them leave out the reserve at its end.
FNpcRdBuf CIdleNpcInHouseManager::ReadPet(PacketReader& in, size_t nameLength) {
    const uint16_t id = in.Read<uint16_t>();
    PacketText name = in.ReadBytes(nameLength), rest = in.ReadRest();
    // Cuts the name at its first zero byte; where there is none, find gives npos and min keeps the
    // full length.
    name.bytes.resize(std::min(name.bytes.find('\0'), name.bytes.size()));
    // A shorter tail is padded with zero bytes to the full record size, so a reserve that was left
    // out reads as zero.
    rest.bytes.resize(g_Func::RecordSize<FNpcRdBuf>());
    auto pet = g_Func::ByteAryToStruct<FNpcRdBuf>(rest);
    // ID and name travel ahead of the record, so they go in after the conversion, which would
    // otherwise overwrite them.
    pet.ID = id;
    pet.Name = GivenName(name.bytes.empty() ? StripMarks(DataMgrs::NpcData->GetName(id))
                                            : GTransWordsFunc::GetString(name, true));
    return pet;
}

void CIdleNpcInHouseManager::RevPutOnBed(PacketReader& in) {
    const uint16_t bed = in.Read<uint16_t>();
    const uint8_t place = in.Read<uint8_t>(), slot = in.Read<uint8_t>();
    if (!place || place > ThisHouse::BedCapacity(bed) || !IsSlot(slot)) return;
    // The length byte is read as an argument, so it is consumed before ReadPet starts on the ID.
    Manager<CUtensilManage>()->SIFFNpcAry[slot] = {bed, place, ReadPet(in, in.Read<uint8_t>())};
    ThisHouse::SetContent(bed, place, slot);
}

void CIdleNpcInHouseManager::RevTakenFromBed(PacketReader& in) {
    const int bed = in.Read<uint16_t>(), place = in.Read<uint8_t>(), slot = in.Read<uint8_t>();
    if (place > ThisHouse::BedCapacity(bed) || !ThisHouse::Content(bed, place) || !IsSlot(slot)) return;
    const FNpcRdBuf kept = std::exchange(Manager<CUtensilManage>()->SIFFNpcAry[slot], {}).saveFNpcData;
    ThisHouse::SetContent(bed, place, 0);
    SetIsShowList(QZ::InGamePlayer()->ID(), slot, false);
    // A kept ID of 0 means that the slot held no pet, and the follower is then left as it is.
    if (const auto pet = QZ::InGamePlayer()->GetFollowNpc(in.Read<uint8_t>()); pet && kept.ID)
        GiveBack(*pet, kept);
}

void CIdleNpcInHouseManager::RevPetOnBed(PacketReader& in) {
    // No length byte comes with this message: the name field is 11 bytes wide, and ReadPet drops
    // what follows a zero in it.
    constexpr size_t kNameBytes = 11;
    const uint16_t bed = in.Read<uint16_t>();
    const uint8_t place = in.Read<uint8_t>(), slot = in.Read<uint8_t>();
    if (IsSlot(slot))
        m_slots[slot].record =
            Manager<CUtensilManage>()->SIFFNpcAry[slot] = {bed, place, ReadPet(in, kNameBytes)};
}
