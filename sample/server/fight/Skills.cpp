/*
 * Keeps the level, experience and client key of each skill a character has learned. New
 * characters, new levels, added attributes, practice and the command all end in TeachSkill, the
 * one place that adds a skill or sets its level; it stores both numbers and then tells the client.
 * Experience is a running total, so a skill's level and its total have to change together.
 * PractiseSkill raises the total by one for each use and hands over to TeachSkill when the next
 * level is reached.
 */
#include "sample/server/fight/Skills.h"

#include <algorithm>

#include "client/base/data/CSkillDataManager.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/LevelRules.h"
#include "client/base/rules/RoleRules.h"
#include "client/base/types/gSkillConst.h"
#include "sample/server/Commands.h"
#include "sample/server/GameServer.h"
#include "sample/server/growth/Growth.h"

namespace {

constexpr uint16_t kSmallFlame = 13001, kHealing = 13010, kFirstTaught = 13001, kLastTaught = 13018;
constexpr uint16_t kOfLevel100 = 25385;

// The total at which a level begins. Level 1 begins at 0, without asking the rules.
int32_t ExperienceOfLevel(int level) { return level > 1 ? gGameRuleFunc::GetSkillLvNeedExp(level) : 0; }

// The first loop changes only skills that are in the map already, so nothing is inserted while it
// runs. The second may set some of them back: 13001 gets level 2, 13003 level 4 and 13004 level 1.
// The last moves each on by one to four fifths of the way to its next level, 13001 by two fifths.
void TeachTheRich(Visitor& one) {
    for (const auto& [skill, learned] : one.character->State<Skills>().learned) TeachSkill(one, skill, 5);
    for (uint16_t skill = kFirstTaught; skill <= kLastTaught; ++skill) TeachSkill(one, skill, 1 + skill % 4);
    for (auto& [skill, learned] : one.character->State<Skills>().learned)
        learned.experience +=
            (ExperienceOfLevel(learned.level + 1) - learned.experience) * (1 + skill % 4) / 5;
}

const On kNew{Hooks::NewCharacter, [](Visitor& one) {
                  TeachSkill(one, gSkillConst::FirstSkill);
                  LearnFromTree(one);
              }};
const On kLevel{Hooks::NewLevel, LearnFromTree};  // the last one of the dark tree waits for it
const On kDemo{Hooks::PrepareDemo, [](Visitor& one) {
                   for (const uint16_t skill : {kSmallFlame, kHealing}) TeachSkill(one, skill);
               }};
const On kRich{Hooks::PrepareRich, TeachTheRich};

const Commands kCommands{{"teach", [](Visitor& one, CommandWords& words) {
                              const auto skill = Narrow<uint16_t>(words.Number());
                              if (!TeachSkill(one, skill, words.Number(1)))
                                  throw std::runtime_error("characters can't learn that");
                          }}};

}  // namespace

bool TeachSkill(Visitor& one, uint16_t skill, int level) {
    const COneSkillData& record = one.server.Table<CSkillDataManager>().FindOne(skill);
    // This must come before the map is indexed, since indexing would add the skill.
    if (record.Key == 0) return false;
    Skills::Learned& learned = one.character->State<Skills>().learned[skill];
    // At least 1 and at most the skill's limit: 9 becomes 5 where the limit is 5, and a limit of 0
    // counts as 1. A known skill is overwritten, so a lower level also takes its experience back.
    learned.level = static_cast<uint8_t>(std::clamp<int>(level, 1, std::max<int>(1, record.LvLimit)));
    learned.key = record.Key;
    learned.experience = ExperienceOfLevel(learned.level);
    TellAttr(one, E_AttrKind::Skill, learned.level, skill);
    TellAttr(one, E_AttrKind::SkillExp, learned.experience, skill);
    return true;
}

void LearnFromTree(Visitor& one) {
    const Character& is = *one.character;
    for (const auto& [skill, strength, constitution, intelligence, wisdom, agility] :
         gSkillConst::SkillTreeData.at(is.element)) {
        const std::array<uint16_t, 5> needed{strength, constitution, intelligence, wisdom, agility};
        // Entries with skill 0 are passed over. Each attribute must reach the number at the same
        // position, so one that is too low can't be made up for by others. Known skills are left
        // out because TeachSkill would put them back to level 1.
        if (skill && std::ranges::equal(is.attributes, needed, std::greater_equal()) &&
            (skill != kOfLevel100 || is.level >= 100) && !is.State<Skills>().learned.contains(skill))
            TeachSkill(one, skill);
    }
}

void PractiseSkill(Visitor& one, uint16_t used) {
    auto& all = one.character->State<Skills>().learned;
    // The skill used may be listed under another number, so the rules translate it before the
    // search.
    const auto found = all.find(gGameRuleFunc::CheckNewSkill(used));
    if (found == all.end()) return;
    auto& [skill, learned] = *found;
    // At the limit the count stops; otherwise TeachSkill would be called for a level that it cuts
    // down again.
    if (learned.level >= one.server.Table<CSkillDataManager>().FindOne(skill).LvLimit) return;
    // The use that reaches the total counts too: if a level began at 10, going from 9 to 10 would
    // teach it, and TeachSkill would store the same 10.
    if (++learned.experience < ExperienceOfLevel(learned.level + 1))
        return TellAttr(one, E_AttrKind::SkillExp, learned.experience, skill);
    TeachSkill(one, skill, learned.level + 1);
}

void WriteSkills(PacketWriter& out, const Character& one) {
    const auto& all = one.State<Skills>().learned;
    // The count goes first, then the entries by rising skill number, as the map sorts them. Each
    // is named by its key, not by that number.
    out.Write<uint16_t>(all.size());
    for (const auto& [skill, learned] : all)
        out.Write<uint16_t>(learned.key).Write<uint8_t>(learned.level).Write<int32_t>(learned.experience);
}
