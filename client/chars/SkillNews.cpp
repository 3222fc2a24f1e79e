/*
 * Turns a skill's level before and after into one line of text and a sound, and does neither when
 * the level hasn't risen.
 */
#include "client/chars/SkillNews.h"

#include "client/base/app/QZ.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Tell.h"

void TellSkillRise(uint16_t skill, int levelBefore, int level) {
    using gString::STR;
    constexpr int kSkill = 80128, kLearned = 80129, kRose = 80127;
    if (level <= levelBefore) return;
    const std::string name = DataMgrs::SkillData->FindOne(skill).Name;
    // Level 0 before means the skill is new. A rise from 3 to 5 gives a single line that ends in
    // 5.
    if (levelBefore == 0)
        Tell(STR(kLearned) + STR(Texts::kColon) + name);
    else
        Tell(STR(kSkill) + STR(Texts::kOpenQuote) + name + STR(Texts::kCloseQuote) + STR(kRose) +
             STR(Texts::kColon) + std::to_string(level));
    QZ::PlaySEB("wav0150");
}
