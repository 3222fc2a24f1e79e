// The commands that the player gives, as they go to the server.
#include "client/actions/CFollowNpc.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/RoleRules.h"
#include "client/base/types/E_WeaponKind.h"
#include "client/base/types/GBig5Fun.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/types/gSkillConst.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/fight/CFightManager.h"
#include "client/fight/COneFighterInfo.h"
#include "client/fightui/CFightUI.h"
#include "client/items/CThingManage.h"
#include "client/items/TEquip.h"
#include "engine/core/Random.h"

using namespace gSkillConst;
using gGameRuleFunc::GetNormalSkill;

namespace {

enum Text { kNotHere = 60045, kNotUsable = 1500073 };
enum Figure { kOwnBody, kOtherBody };

struct SkillItems {
    uint16_t skill;
    int missing;                    // a text
    // Filled up with 0 where fewer than three will do, as for skill 25414; the search in
    // GetSkillItemIdx passes over these.
    std::array<uint16_t, 3> items;  // any of them will do
};
constexpr SkillItems kSkillItems[] = {
    {C_Skill_Weaz, 1200165, {33041, 33048, 33058}},
    {C_Skill_KiFel, 1200167, {33043, 33050, 33060}},
    {C_Skill_GarYa, 1200164, {33040, 33047, 33057}},
    {C_Skill_Sawel, 1200166, {33042, 33049, 33059}},
    {25414, 1200257, {33064}},
};

const SkillItems* ItemsOf(uint16_t skill) {
    const auto found = std::ranges::find(kSkillItems, skill, &SkillItems::skill);
    return found == std::end(kSkillItems) ? nullptr : found;
}

bool IsPlainAttack(uint16_t skill) { return skill == 0 || skill == C_Skill_Hand; }

// A broken weapon stays in the hand but counts as kind 0, so its wearer strikes with what the rule
// gives for that kind and figure.
uint16_t AttackWith(const TEquip& weapon, Figure figure) {
    const bool broken = weapon.Damage >= CBaseThing::kBroken;
    return GetNormalSkill(
        static_cast<E_WeaponKind>(broken ? 0 : DataMgrs::ItemData->GetOneItem(weapon.ID()).Kind), figure);
}

// Of a body that holds no item: people fight with what the table gives them, beasts as they walk or fly.
uint16_t AttackOf(const COneNpcData& npc, uint8_t weapon, uint16_t otherwise) {
    // Kind 0 are the people. Of kind 1, HangKind 0 gives C_Skill_Monster_4 and 1 or 2 give
    // C_Skill_Monster_1; whatever is left over gets the caller's own choice.
    if (npc.NpcKind == 0) return GetNormalSkill(static_cast<E_WeaponKind>(weapon), npc.BodyKind);
    if (npc.NpcKind != 1 || npc.HangKind > 2) return otherwise;
    return npc.HangKind == 0 ? C_Skill_Monster_4 : C_Skill_Monster_1;
}

// Nine bytes: both cells, column first, two bytes for the skill or item, two random ones and the
// slot. SendUseItem adds a tenth to them.
PacketWriter Command(FightCell actor, FightCell target, int what, int slot) {
    PacketWriter out;
    out.Write<uint8_t>(actor.Col, actor.Row, target.Col, target.Row).Write<uint16_t>(what);
    return out.Write<uint8_t>(RandomInt(0, 219), RandomInt(0, 255), slot);
}

bool IsForbiddenItem(int item, int scene, E_FWSType field) {
    constexpr int kSceneWithoutHelp = 10118, kNotInEndlessFights = 33030;
    static constexpr std::pair<int, int> kHelps[] = {{25200, 25200}, {33005, 33006}, {33010, 33016},
                                                     {33027, 33030}, {33034, 33034}, {33038, 33039},
                                                     {33044, 33045}, {33051, 33055}, {34165, 34165}};
    if (field == E_FWSType::FWS_EndlessFight && item == kNotInEndlessFights) return true;
    return scene == kSceneWithoutHelp && std::ranges::any_of(kHelps, [&](auto range) {
               return item >= range.first && item <= range.second;
           });
}

// The text that refuses the item, 0 for none.
int WhyNotInFight(const COneItemData& item, E_FWSType field) {
    constexpr int kSkillItem = 24, kFood = 8;
    if (item.SpecialAbility == 127 || item.SpecialAbility == 128) return Texts::kInFight;
    // The order decides which text is told. Against the world boss this refuses what is left,
    // skill items too, so it has to stand before the test of the skill they carry.
    if (field == E_FWSType::FWS_WorldBossFight) return kNotHere;
    if (item.Kind == kSkillItem) return DataMgrs::SkillData->Exists(item.SkillLink) ? 0 : kNotHere;
    if (item.FitType != kFood) return kNotUsable;
    if (DataMgrs::ItemData->IsReserveExpItem(item.ID) || CItemDataManager::IsTimeCloak(item.ID))
        return Texts::kInFight;
    return item.Attribute[0] ? 0 : kNotHere;
}

}  // namespace

void CFightManager::SendAttack(uint8_t col, uint8_t row, uint8_t targetCol, uint8_t targetRow,
                               uint16_t skill) {
    const auto fighter = GetFighterInfo(col, row);
    const auto player = QZ::InGamePlayer();
    if (!fighter || !player) return;
    // Looked up by the skill that was asked for, since a plain attack is exchanged below for that
    // of the weapon. It is 0 where no item is needed or none is found.
    const uint8_t slot = GetSkillItemIdx(skill);
    // Stays as given when the fighter is neither the player nor his pet. An empty result, from a
    // pet whose follower isn't found, sends nothing.
    std::optional<uint16_t> sent = skill;
    if (player->IsMe(fighter->PID))
        sent = PlayerSkill(skill);
    else if (player->IsMe(fighter->MasterID))
        sent = PetSkill(*fighter, skill);
    if (sent)
        Manager<CConnect>()->SedMessage(50, 1, Command({col, row}, {targetCol, targetRow}, *sent, slot));
}

// Turns what was chosen into what is sent: a skill goes out as it is, or as 0 from a changed body
// unless it is catching or escaping, and a plain attack becomes the one of the weapon or of the
// body he has taken.
uint16_t CFightManager::PlayerSkill(uint16_t skill) {
    const Cplayer& player = *QZ::InGamePlayer();
    if (!IsPlainAttack(skill)) {
        if (player.BodyOffId && skill != C_Skill_Catch && skill != C_Skill_Esc) return 0;  // it has no skills
        // Decides about remembering alone; the skill is sent either way. One for which he carries
        // the item stays out of the list.
        const bool known = std::ranges::count(player.SkillIDList, gGameRuleFunc::CheckNewSkill(skill)) ||
                           player.HaveExtraSkill(skill);
        if (known && GetSkillItemIdx(skill) == 0) UpdateMemSkills(skill, m_MemPlayerSkill);
        return skill;
    }
    const TEquip& weapon = *player.Equip[gRoleConst::Equip_Hand];
    if (!player.BodyOffId) return AttackWith(weapon, kOwnBody);
    const COneNpcData& body = DataMgrs::NpcData->FindOne(player.BodyOffId);
    // A human body uses the weapon that is worn, if there is one, and otherwise its own from the
    // table; other bodies disregard what is worn.
    return body.NpcKind == 0 && weapon.ID() ? AttackWith(weapon, kOtherBody) : AttackOf(body, body.Weapon, 0);
}

std::optional<uint16_t> CFightManager::PetSkill(const COneFighterInfo& pet, uint16_t skill) {
    const Cplayer& player = *QZ::InGamePlayer();
    if (!IsPlainAttack(skill)) {
        const auto fighting = player.m_cGoFightNpc;
        // 0 when the table doesn't give this pet the skill. A place alone isn't enough: the skill
        // must have a level there before it is remembered.
        const uint8_t place = DataMgrs::NpcData->FindNpcSkill(pet.PID, skill);
        if (fighting && ((place && fighting->Skills.at(place).Lv) || fighting->HaveExtraSkill(skill)))
            UpdateMemSkills(skill, m_MemFNpcSkill[static_cast<uint16_t>(pet.PID)]);
        return skill;
    }
    const size_t place = m_FollowFighter ? m_FollowFighter->NPCIdx : 0;
    const auto follower = place < player.aryFollowNpc.size() ? player.aryFollowNpc[place] : nullptr;
    if (!follower) return std::nullopt;
    const TEquip& weapon = *follower->Equips[gRoleConst::Equip_Hand];
    return weapon.ID() ? AttackWith(weapon, kOtherBody)
                       : AttackOf(DataMgrs::NpcData->FindOne(pet.PID), 0, skill);
}

// The last piece of a pile is held from here until SetCountDown empties m_lastPieces at the next
// round, as it can serve one command only.
void CFightManager::SendUseItem(uint8_t col, uint8_t row, uint8_t targetCol, uint8_t targetRow, int itemSlot,
                                int itemID, uint8_t source) {
    const auto player = QZ::InGamePlayer();
    const auto thing = (source ? player->PicnicBoxSpace : player->Thing).at(itemSlot);
    // Of what is no pile, such as a bottle, there is enough for all.
    if (thing->Quant() == 1 && DataMgrs::ItemData->GetCanOverlap(itemID))
        m_lastPieces.emplace_back(gLockConst::SelectedKind_Sent).Hold(thing, itemSlot);
    Manager<CConnect>()->SedMessage(
        50, 2, Command({col, row}, {targetCol, targetRow}, itemID, itemSlot).Write<uint8_t>(source));
}

void CFightManager::SendFightFlee() {
    Manager<CConnect>()->SedMessage(11, 1, PacketWriter().Write<uint8_t>(3));
}

// --- Items

void CFightManager::SetConItem(int itemID, int slot) {
    const auto player = QZ::InGamePlayer();
    if (!player || itemID < 1 || slot < 1 || slot >= std::ssize(player->Thing)) return;
    if (IsForbiddenItem(itemID, player->SceneNum(), m_eFieldWarType)) return Tell(kNotHere);
    if (const auto thing = player->Thing[slot]; thing->ID() == itemID && thing->Quant() == 0)
        return Tell(GBig5Fun::ToStringSimplified("道具數量不夠"));
    if (!CThingManage::CheckFree(slot)) return;
    if (const int text = WhyNotInFight(DataMgrs::ItemData->GetOneItem(itemID), m_eFieldWarType))
        return Tell(text);
    if (const auto screen = CFightUI::Instance())
        screen->SetCurrentUseItem(slot, static_cast<uint16_t>(itemID), 0);
}

// The items are tried in the order of the table, and the first one found in the bag wins. 0 may
// mean that the skill needs none or that it is lacking; MissingSkillItemText tells the two apart.
uint8_t CFightManager::GetSkillItemIdx(uint16_t skill) {
    const SkillItems* needs = ItemsOf(skill);
    if (!needs) return 0;
    for (const uint16_t item : needs->items)
        if (const uint8_t slot = item ? CThingManage::FindIDX(item) : 0) return slot;
    return 0;
}

int CFightManager::MissingSkillItemText(uint16_t skill) {
    const SkillItems* needs = ItemsOf(skill);
    return needs && GetSkillItemIdx(skill) == 0 ? needs->missing : 0;
}

// --- The skills that were used last

void CFightManager::UpdateMemSkills(uint16_t skill, Skills& list) {
    // These aren't skills to repeat, and 0 would read as an empty place in GetAutoSkill, which
    // stops there.
    static constexpr uint16_t kCommands[] = {0,           C_Skill_Catch, C_Skill_CatchFail,
                                             C_Skill_Def, C_Skill_Esc,   C_Skill_EscFail};
    if (std::ranges::count(kCommands, skill)) return;
    // The search leaves out the last place, so a skill that isn't found lands there and pushes out
    // the oldest. With A B C D, using C gives C A B D, and using E gives E A B C.
    const auto place = std::find(list.begin(), list.end() - 1, skill);
    *place = skill;
    std::rotate(list.begin(), place, place + 1);
}

uint16_t CFightManager::GetMemSkill(int place) const {
    return place >= 1 && place <= C_MaxCommonSkill ? m_MemPlayerSkill[place - 1] : 0;
}

// Places count from 1. Looking with find keeps a pet without a list from getting one; it has 0
// everywhere.
uint16_t CFightManager::GetFNPCMemSkill(uint16_t npcID, int place) const {
    const auto list = m_MemFNpcSkill.find(npcID);
    return list != m_MemFNpcSkill.end() && place >= 1 && place <= C_MaxCommonSkill ? list->second[place - 1]
                                                                                   : 0;
}

uint16_t CFightManager::GetAutoSkill(uint8_t col, uint8_t row) const {
    const auto fighter = GetFighterInfo(col, row);
    uint16_t skill = 0;
    for (int place = 1; fighter && place <= C_MaxCommonSkill; ++place) {
        skill = fighter == m_PlayerFighter ? GetMemSkill(place)
                                           : GetFNPCMemSkill(static_cast<uint16_t>(fighter->PID), place);
        const COneSkillData& known = DataMgrs::SkillData->FindOne(skill);
        const bool attacks = known.FightWay == AtkM_ja || known.FightWay == AtkM_am;
        // With 20 spirit and attacks that cost 30 and 15 the second is taken. An empty place ends
        // the search with 0, which SendAttack exchanges for a plain attack.
        if (skill == 0 || (attacks && known.ReduceSP <= fighter->SP)) break;
    }
    return skill;
}
