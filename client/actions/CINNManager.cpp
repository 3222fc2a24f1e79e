/*
 * Keeps the client's copy of the places at the inn and sends the player's wishes to move pets.
 * GetPet, SavePet and SwapPet first pass through MayMove and then Exchange; none of them alters
 * the lists. The lists change when messages arrive: one fills the places, one puts a pet into a
 * place, and one empties a place but keeps its values in the backup list. Two further messages
 * copy values from either list onto a pet that stands beside the player.
 */
#include "client/actions/CINNManager.h"

#include <algorithm>

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/net/ReadName.h"
#include "client/base/rules/LevelRules.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/items/TEquip.h"

using namespace gGameRuleFunc;

namespace {

constexpr int kNoRoomBeside = 80141, kNoRoomInInn = 80142, kIsRidden = 80143, kMayNotStay = 80144,
              kIsForSale = 73040, kIsMercenary = 72188;

PacketText AsText(const CINNManager::Places& places) { return {std::string(places.begin(), places.end())}; }

// What goes with a pet into the inn, and comes out again.
auto Values(CINNFNpc& pet) {
    // std::tie gives references, so assigning one result to the other copies field by field. Both
    // lists must therefore keep the same order; two numbers exchanged by mistake would still
    // compile.
    return std::tie(pet.HP, pet.SP, pet.Int, pet.Stg, pet.Con, pet.Agi, pet.Wis, pet.Lv, pet.TExp, pet.Died,
                    pet.Faith, pet.CanGrow, pet.SkillPot, pet.SportExp, pet.Degree, pet.PotentialEnergy,
                    pet.ModelingID);
}
auto Values(CFollowNpc& pet) {
    return std::tie(pet.HP, pet.SP, pet.Int, pet.Stg, pet.Con, pet.Agi, pet.Wis, pet.Lv, pet.Exp, pet.Die,
                    pet.Faith, pet.CanGrow, pet.SkillPot, pet.SportExp, pet.Degree, pet.PotentialEnergy,
                    pet.m_wModelingID);
}

CINNFNpc* ReadPlace(PacketReader& in, CINNManager::Inn& inn) {
    // The byte is consumed even when the place is refused, so the caller can go on reading. Index
    // 0 is unused, which leaves 1 to 10.
    const size_t place = in.Read<uint8_t>();
    if (place >= 1 && place < inn.size()) return &inn[place];
    Log::Warning("CINNManager", "the inn has no place {}", place);
    return nullptr;
}

// Its skills have come with the message by which it joined.
void HandOut(PacketReader& in, CINNManager::Inn& inn) {
    CINNFNpc* kept = ReadPlace(in, inn);
    const auto pet = MyPetAt(in.Read<uint8_t>());
    if (!kept || !pet || DataMgrs::NpcData->FindOne(kept->ID).ID == 0) return;
    Values(*pet) = Values(*kept);
    pet->SetName(kept->Name);
    for (int slot = 1; slot < std::ssize(kept->Equips); ++slot) {
        // UnFitEquip_FNpc runs while the old ID is still in the slot, AddEquipSkill once the new
        // one is.
        pet->UnFitEquip_FNpc(slot);
        pet->Equips[slot]->SetID(kept->Equips[slot].ID);
        // The cast assigns the ThingState part alone and leaves the rest of the item as it is.
        static_cast<ThingState&>(*pet->Equips[slot]) = kept->Equips[slot].State;
        pet->AddEquipSkill(slot);
    }
    // Comes last, when values and equipment are both in place.
    pet->SetFNpcCalParam();
}

}  // namespace

// What it wears may add to both.
int CINNFNpc::MaxHp() const { return std::max(HP, CalcMaxHp(CalcTrueLv(Lv, Degree), Con, 0, 0, 0)); }
// With a kept SP of 520 and a calculated 500 the result is 520, so the present value can't exceed
// its maximum.
int CINNFNpc::MaxSp() const { return std::max(SP, CalcMaxSp(CalcTrueLv(Lv, Degree), Wis, 0, 0, 0)); }

// Empty places have ID 0, so without the first test a question for 0 would be answered with yes.
bool CINNManager::CheckPetExist(int iNpcID) const {
    return iNpcID > 0 && std::ranges::count(m_InnFNpcList, iNpcID, &CINNFNpc::ID);
}

// --- Requests

// `toInn` is how many more the inn will have; below 0 the player will.
bool CINNManager::MayMove(int toInn, const Places& playerIdx) const {
    const auto player = QZ::InGamePlayer();
    if (!player) return false;
    // Less one for the unused index 0, whose ID is 0 too: with three pets in the inn, 8 of the 11
    // entries are 0 and 7 places are free.
    const auto freeInInn = std::ranges::count(m_InnFNpcList, 0, &CINNFNpc::ID) - 1;
    if (toInn > freeInInn) return Tell(kNoRoomInInn), false;
    // Giving one pet and taking three makes `toInn` -2, so two must be free beside the player.
    // With `toInn` at 0 or above the left side is at most 0.
    if (-toInn > gGameSysConst::C_MaxFollowNpc - player->FollowNpcNum) return Tell(kNoRoomBeside), false;
    for (const uint8_t place : playerIdx) {
        const auto pet = MyPetAt(place);
        if (!pet) return false;
        if (const int refusal = FirstReason({{player->FHorse && player->FHorse->ID == pet->ID, kIsRidden},
                                             {pet->isStall, kIsForSale},
                                             {pet->CanGrow != E_FollowNpcType::None, kMayNotStay},
                                             {DataMgrs::NpcData->IsMercenary(pet->ID) != 0, kIsMercenary}}))
            return Tell(refusal), false;
    }
    return true;
}

// The three requests share m_exchange and message 31; the second number tells them apart: 2
// fetches, 3 leaves, 4 swaps.
void CINNManager::Exchange(uint8_t request, const PacketText& places) {
    m_exchange.Send(31, request, places);
}

void CINNManager::GetPet(const Places& innIdx) {
    // The size is cast before the minus, since an unsigned one would wrap round. No pet beside the
    // player is involved, hence the empty list.
    if (!innIdx.empty() && MayMove(-static_cast<int>(innIdx.size()), {})) Exchange(2, AsText(innIdx));
}

void CINNManager::SavePet(const Places& playerIdx) {
    if (!playerIdx.empty() && MayMove(static_cast<int>(playerIdx.size()), playerIdx))
        Exchange(3, AsText(playerIdx));
}

void CINNManager::SwapPet(const Places& innIdx, const Places& playerIdx) {
    // Only the difference needs room: three given for one taken asks for two places. The player's
    // places are written first, the reverse of the parameters.
    if (MayMove(static_cast<int>(std::ssize(playerIdx) - std::ssize(innIdx)), playerIdx))
        Exchange(4, PacketWriter().WriteText(AsText(playerIdx)).WriteText(AsText(innIdx)));
}

// --- Messages

void CINNManager::RevInitINNFNpc(PacketReader& in) {
    // The bytes that follow the name: three skills of 5, six items of 2, then 1 + 1 + 2, which
    // makes 31.
    constexpr size_t kAfterName = 31;
    while (!in.AtEnd()) {
        CINNFNpc* place = ReadPlace(in, m_InnFNpcList);
        // Starts from defaults, so what the message doesn't carry, such as SportExp and the state
        // of the equipment, is reset.
        CINNFNpc pet;
        pet.ID = in.Read<uint16_t>();
        pet.TExp = in.Read<int32_t>();
        pet.Lv = in.Read<uint8_t>();
        pet.HP = in.Read<int32_t>();
        pet.SP = in.Read<uint16_t>();
        for (uint16_t* value : {&pet.Int, &pet.Stg, &pet.Con, &pet.Agi, &pet.Wis})
            *value = in.Read<uint16_t>();
        pet.Died = in.Read<uint8_t>();
        pet.Faith = in.Read<uint8_t>();
        pet.CanGrow = static_cast<E_FollowNpcType>(in.Read<uint8_t>());
        pet.SkillPot = in.Read<uint16_t>();
        pet.Name = ReadName(in);
        if (in.Left() < kAfterName) return Log::Error("CINNManager", "the list of the inn ends within a pet");
        for (size_t i = 1; i < pet.Skills.size(); ++i)
            pet.Skills[i] = {in.Read<uint8_t>(), in.Read<int32_t>()};
        for (size_t i = 1; i < pet.Equips.size(); ++i) pet.Equips[i].ID = in.Read<uint16_t>();
        pet.Degree = in.Read<uint8_t>();
        pet.PotentialEnergy = in.Read<uint8_t>();
        pet.ModelingID = in.Read<uint16_t>();
        // A pet for a refused place is still read to its end, or the next one would begin at the
        // wrong byte.
        if (place) *place = std::move(pet);
    }
}

void CINNManager::SaveINNFNpc(PacketReader& in) {
    CINNFNpc* kept = ReadPlace(in, m_InnFNpcList);
    const auto pet = MyPetAt(in.Read<uint8_t>());
    if (!kept || !pet) return;
    // ID, name, skills and equipment aren't among the Values and follow one by one.
    Values(*kept) = Values(*pet);
    kept->ID = static_cast<uint16_t>(pet->ID);
    kept->Name = pet->Name;
    kept->Skills = pet->Skills;
    for (size_t i = 1; i < kept->Equips.size(); ++i)
        kept->Equips[i] = {pet->Equips[i]->ID(), *pet->Equips[i]};
}

void CINNManager::DelINNFNpc(PacketReader& in) {
    CINNFNpc* kept = ReadPlace(in, m_InnFNpcList);
    // The backup uses the same place number. The test of the ID keeps a second message for an
    // emptied place from overwriting the backup with nothing.
    if (kept && kept->ID != 0) m_BackUPInnFNpcList[kept - m_InnFNpcList.data()] = std::exchange(*kept, {});
}

void CINNManager::SavePlayerFNpc(PacketReader& in) { HandOut(in, m_InnFNpcList); }
void CINNManager::SavePlayerNpcWithBackUPInnFNpc(PacketReader& in) { HandOut(in, m_BackUPInnFNpcList); }
