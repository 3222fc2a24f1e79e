/*
 * Answers questions about skills for the player or a pet through one interface. Player, Pet and
 * Fighter fix whose equipment and skills are read, and Fighter also notes that a fight is on,
 * which matters to names alone. Worn is the base of the rest: weapon, lent skills and costumes all
 * start from what lies in a slot. The player is fetched anew at each question, while a pet is held
 * by reference; where either is absent, the answers are empty, 0 or false.
 */
#include "client/fightui/SkillUser.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "client/actions/CFollowNpc.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CMotionDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/E_WeaponKind.h"
#include "client/base/types/IsOneOf.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/types/gSkillConst.h"
#include "client/base/types/gString.h"
#include "client/chars/Cplayer.h"
#include "client/chars/PlayerRules.h"
#include "client/items/TEquip.h"

namespace {

// A pet that wears one of these items in its special slot has a skill changed.
struct Costume {
    uint16_t skill;
    // Places left over are 0, so shorter lists need no count.
    std::array<int, 3> pets;
    std::array<uint16_t, 2> items;
    int name;  // a text, 0 for the skill's own
    // Empty keeps the skill's own area, whereas 0 is an area of its own that replaces it.
    std::optional<int> area;
    int onlyInFights = 0;  // one of the pets
};
// For example, pet 34069 wearing 25939 uses skill 11080 with area 3, and under the name 1950036
// only while it fights.
constexpr Costume kCostumes[] = {
    {30139, {31040}, {25933, 25968}, 1950035, {}},
    {11080, {31032, 34069}, {25939, 25969}, 1950036, 3, 34069},
    {11170, {31038, 12218, 34065}, {25940, 25970}, 1950037, 7, 34065},
    {25319, {12320}, {25927, 25966}, 0, 0},
    {25371, {34034}, {25927, 25966}, 0, 0},
};

// A result other than null proves that there is a pet, which NameOf relies on when it reads the
// pet's ID. For the player it is always null.
const Costume* CostumeOf(Ref<CFollowNpc> pet, uint16_t item, uint16_t skill) {
    if (!pet) return nullptr;
    for (const Costume& costume : kCostumes)
        if (costume.skill == skill && std::ranges::count(costume.pets, pet->ID) &&
            std::ranges::count(costume.items, item))
            return &costume;
    return nullptr;
}

}  // namespace

SkillUser SkillUser::Pet(Ref<CFollowNpc> pet) {
    SkillUser user;
    user.m_isPet = true;
    user.m_pet = pet;
    return user;
}

// The number only decides between pet and player; which pet it is comes from the player's
// m_cGoFightNpc.
SkillUser SkillUser::Fighter(uint16_t npc) {
    const auto player = QZ::InGamePlayer();
    SkillUser user = npc ? Pet(player ? player->m_cGoFightNpc : nullptr) : Player();
    user.m_fights = true;
    return user;
}

Ref<TEquip> SkillUser::Worn(int slot) const {
    if (m_isPet) return m_pet ? m_pet->Equips.at(slot) : nullptr;
    const auto player = QZ::InGamePlayer();
    return player ? player->Equip.at(slot) : nullptr;
}

uint16_t SkillUser::WornId(int slot) const {
    const auto item = Worn(slot);
    return item ? item->ID() : 0;
}

bool SkillUser::Has(uint16_t skill) const {
    const auto player = QZ::InGamePlayer();
    if (!player || (m_isPet && !m_pet)) return false;
    // Defence and escape needn't be learned, but there must still be a player, and for a pet the
    // pet itself.
    return IsOneOf(skill, {gSkillConst::C_Skill_Def, gSkillConst::C_Skill_Esc}) ||
           player->CheckOwnSkill(m_isPet ? E_AdvSettingKind::Pet : E_AdvSettingKind::Player, skill,
                                 m_isPet ? m_pet->m_byIndex : 0, /*bShowMsg=*/false);
}

int SkillUser::Level(uint16_t skill) const {
    if (m_isPet) return m_pet ? m_pet->GetSkillLv(skill) : 0;
    const auto player = QZ::InGamePlayer();
    return player ? player->GetSkillLv(skill) : 0;
}

std::vector<uint16_t> SkillUser::EquipmentSkills() const {
    std::vector<uint16_t> skills;
    const auto player = QZ::InGamePlayer();
    if (m_isPet ? !m_pet : !player) return skills;
    // The list holds slots, not skills: each leads to the item worn there and on to its linked
    // skill. Two items with the same link give one entry.
    for (const int slot : m_isPet ? m_pet->EquipSkillIDList : player->EquipSkillIDList) {
        const uint16_t skill = DataMgrs::ItemData->GetOneItem(WornId(slot)).SkillLink;
        if (skill && !std::ranges::count(skills, skill)) skills.push_back(skill);
    }
    return skills;
}

E_WeaponKind SkillUser::Weapon() const {
    return static_cast<E_WeaponKind>(DataMgrs::ItemData->GetOneItem(WornId(gRoleConst::Equip_Hand)).Kind);
}

bool SkillUser::IsWeaponBroken() const {
    const auto weapon = Worn(gRoleConst::Equip_Hand);
    // An empty hand is not broken.
    return weapon && weapon->Damage >= CBaseThing::kBroken;
}

std::string SkillUser::NameOf(uint16_t skill) const {
    const Costume* costume = CostumeOf(m_pet, WornId(gRoleConst::Equip_Spec), skill);
    // Outside fights this pet shows the skill's own name; AreaOf makes no such exception.
    if (costume && !m_fights && costume->onlyInFights == m_pet->ID) costume = nullptr;
    return costume && costume->name ? gString::STR(costume->name)
                                    : DataMgrs::SkillData->FindOne(skill).Name.Str();
}

int SkillUser::AreaOf(uint16_t skill) const {
    const Costume* costume = CostumeOf(m_pet, WornId(gRoleConst::Equip_Spec), skill);
    if (costume && costume->area) return *costume->area;
    // 0, the plain attack, has no range to look up.
    return skill ? DataMgrs::SkillData->GetRange(skill, static_cast<uint8_t>(Level(skill))) : 0;
}

uint16_t SkillUser::AsShown(uint16_t skill) {
    const auto player = QZ::InGamePlayer();
    if (skill != gSkillConst::FirstSkill || !player) return skill;
    const int own = CSkillDataManager::FindRoleFirstSkill(player->OwnSex(), player->HeadStyle);
    // A result that doesn't fit, such as a negative one, leaves the skill as given instead of
    // being cut to a wrong id.
    return std::in_range<uint16_t>(own) ? static_cast<uint16_t>(own) : skill;
}

std::span<const uint8_t> SkillUser::WeaponsFor(uint16_t skill) {
    return CMotionDataManager::FindOneData(skill).WeaponKind;
}

bool SkillUser::IsWeapon(E_WeaponKind kind) {
    // Relies on the order of E_WeaponKind: a kind inserted before Gun counts as a weapon, one
    // added after it doesn't.
    return kind <= E_WeaponKind::Gun || kind == E_WeaponKind::Bazooka;
}

bool SkillUser::Suits(E_WeaponKind weapon, uint16_t skill) {
    return gGameRuleFunc::CheckSpecSkill(weapon, skill, WeaponsFor(skill));
}

bool SkillUser::MayUse(uint16_t firstSkill) const {
    // Something in the hand that is no weapon forbids nothing. Wear is not looked at here, unlike
    // in CFightUI::SetCurrentFightChoose.
    return !IsWeapon(Weapon()) || Suits(Weapon(), firstSkill);
}
