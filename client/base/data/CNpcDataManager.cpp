/*
 * Answers questions about one figure's table row and links the old and new numbers of reborn pets.
 * HandleAddOne fills the two maps while rows are added, and GetGrowKeyToId and NewNpcToOldNpc read
 * them, so both give 0 before that. OldNpcToNewNpc and RevDegreeFalg search the fixed PetArray
 * instead and need no loaded rows.
 */
#include "client/base/data/CNpcDataManager.h"

#include "client/base/rules/RoleRules.h"
#include "client/base/rules/RoleTables.h"

namespace {

// The row of a pet whose number stands in one of its first
// `columns` columns: old number, new number, –, mark.
const auto* PetRow(uint16_t id, int columns) {
    const auto& pets = gRoleConst::PetArray;
    // The search starts at the second row; the first is never matched.
    const auto found = std::find_if(pets.begin() + 1, pets.end(), [&](const auto& pet) {
        return std::find(pet.begin(), pet.begin() + columns, id) != pet.begin() + columns;
    });
    return found == pets.end() ? nullptr : &*found;
}

// Uses find, not [], so that asking for an unknown key adds nothing to the map.
template <class Map>
uint16_t Listed(const Map& map, typename Map::key_type key) {
    const auto found = map.find(key);
    return found == map.end() ? 0 : found->second;
}

}  // namespace

std::string CNpcDataManager::GetName(int id) const {
    // While an activity is on, the server tells who exchanges things for it.
    const bool known = id > 0 && id <= UINT16_MAX;
    const std::string exchange = known ? gGameRuleFunc::IsActivityExchangeNpc(id) : std::string();
    return exchange.empty() ? FindOne(id).Name.Str() : exchange;
}

std::string CNpcDataManager::GetColorTable(int id) const {
    const COneNpcData& npc = FindOne(id);
    // The record of zeros has ID 0, which is how a missing row is told from one whose colours are
    // all 0.
    if (!npc.ID) return {};
    return fmt::format("{:09}{:09}{:09}{:09}", npc.TopColorNo, npc.MiddleColorNo, npc.BottomColorNo,
                       npc.WeaponColorNo);
}

// By NpcKind these are Npc_Box, Npc_Pic and Npc_Entrace; IsNoShowName adds Npc_AniPic.
bool CNpcDataManager::IsForceStep(int id) const {
    const uint8_t kind = GetKind(id);
    return kind == 6 || kind == 9 || kind == 10;
}

bool CNpcDataManager::IsNoShowName(int id) const { return IsForceStep(id) || GetKind(id) == 8; }

bool CNpcDataManager::GetIsForceStepNpc(int id) const {
    const auto& kinds = gRoleConst::Npc_ForceStepKind;
    return std::find(std::begin(kinds), std::end(kinds), GetKind(id)) != std::end(kinds);
}

uint8_t CNpcDataManager::FindNpcSkill(int id, int skill) const {
    // Also keeps a skill of 0 from matching an empty slot.
    if (skill <= 10000) return 0;
    const auto& skills = FindOne(id).Skill;
    const auto found = std::find(skills.begin(), skills.end(), static_cast<uint16_t>(skill));
    // Slot 0 holds no skill, so the index is the place itself: with {0, 10011, 10012, 0} skill
    // 10012 gives 2.
    return found == skills.end() ? 0 : found - skills.begin();
}

uint16_t CNpcDataManager::GetGrowKeyToId(uint8_t key) const { return Listed(GrowKey_To_Id, key); }

uint16_t CNpcDataManager::NewNpcToOldNpc(uint16_t id) const { return Listed(NewIdToOldId, id); }

uint16_t CNpcDataManager::OldNpcToNewNpc(uint16_t id) {
    const auto* pet = PetRow(id, 1);
    return pet ? (*pet)[1] : 0;
}

uint16_t CNpcDataManager::RevDegreeFalg(uint16_t id) {
    // Searches both number columns, so a pet is found before and after its rebirth.
    const auto* pet = PetRow(id, 2);
    return pet ? (*pet)[3] : 0;
}

void CNpcDataManager::HandleAddOne(const COneNpcData& npc) {
    // Pets that Add refuses, or that have no GrowKey, stay out of both maps.
    if (!Add(npc.ID, npc) || !npc.GrowKey) return;
    GrowKey_To_Id.emplace(npc.GrowKey, npc.ID);
    const uint16_t reborn = OldNpcToNewNpc(npc.ID);
    // emplace keeps the first owner of a new number; a later one is only logged.
    if (reborn && !NewIdToOldId.emplace(reborn, npc.ID).second)
        Log::Warning(DataFileName(), "the new pet {} belongs to {}, not to {}", reborn, NewIdToOldId[reborn],
                     npc.ID);
}
