/*
 * Reads and writes the attributes of a player by their kind. Tables pair a kind with the member
 * that holds it, and a kind without a table is derived, or handled by a branch of its own. GetAttr
 * works out fight values anew from the basic ones. SetAttr first stores the number, then lets a
 * switch trim it, or calculate the greatest Hp or Sp from what has just been stored, so the
 * storing has to stay ahead of the switch. Levels and skills go on to methods that also tell of
 * the change.
 */
#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/rules/CombatValues.h"
#include "client/base/rules/LevelRules.h"
#include "client/chars/Cplayer.h"
#include "client/chars/PlayerRules.h"
#include "client/chars/SkillNews.h"
#include "client/fightui/CFightStatusUI.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/hud/HintMarks.h"

namespace {

using Kind = E_AttrKind;

// The tables are split by the width of the member, so that SetAttr can cast to it. A kind stands
// in one table at most; in two of them, SetAttr would write two members.
constexpr std::pair<Kind, uint8_t Cplayer::*> kBytes[] = {
    {Kind::Element, &Cplayer::Element}, {Kind::Degree, &Cplayer::Degree}, {Kind::Honor, &Cplayer::Honor}};
constexpr std::pair<Kind, uint16_t Cplayer::*> kWords[] = {
    {Kind::Int, &Cplayer::Int},        {Kind::Str, &Cplayer::Stg}, {Kind::Con, &Cplayer::Con},
    {Kind::Agi, &Cplayer::Agi},        {Kind::Wis, &Cplayer::Wis}, {Kind::SkillPot, &Cplayer::SkillPot},
    {Kind::AttrPot, &Cplayer::AttrPot}};
// Hp and Sp are here mainly for GetAttr: SetAttr stores the raw number through this table, and its
// switch at once writes the trimmed one over it.
constexpr std::pair<Kind, int32_t Cplayer::*> kInts[] = {{Kind::Hp, &Cplayer::Hp},
                                                         {Kind::Sp, &Cplayer::Sp},
                                                         {Kind::Exp, &Cplayer::Exp},
                                                         {Kind::KillNum, &Cplayer::KillNum}};

// These are only stored: GetAttr derives the five values of a fight, and keeps the bonuses to itself.
constexpr std::pair<Kind, uint16_t Cplayer::*> kStoredWords[] = {
    {Kind::Atk, &Cplayer::Atk},          {Kind::Def, &Cplayer::Def}, {Kind::MAtk, &Cplayer::MAtk},
    {Kind::MDef, &Cplayer::MDef},        {Kind::Spd, &Cplayer::Spd}, {Kind::SpringHp, &Cplayer::SpringHp},
    {Kind::SpringSp, &Cplayer::SpringSp}};
// CombatStatsOf takes the first five, and those only while he rides. The sixth goes into
// CalcMaxHp.
constexpr std::pair<Kind, int32_t Cplayer::*> kRideBonuses[] = {
    {Kind::PetAidAtk, &Cplayer::RideAtkEx},   {Kind::PetAidDef, &Cplayer::RideDefEx},
    {Kind::PetAidMAtk, &Cplayer::RideMAtkEx}, {Kind::PetAidMDef, &Cplayer::RideMDefEx},
    {Kind::PetAidSpd, &Cplayer::RideSpdEx},   {Kind::PetAidMHp, &Cplayer::RideMHpEx}};

void ShowLevelHint(bool shown) { Manager<HintMarks>()->SetRedHint(HintMarks::LevelUp, shown); }

}  // namespace

int Cplayer::TrueLv() const { return gGameRuleFunc::CalcTrueLv(Lv(), Degree); }

int Cplayer::GetAttr(E_AttrKind kind) const {
    if (const auto field = FieldOf(kBytes, kind)) return this->*field;
    if (const auto field = FieldOf(kWords, kind)) return this->*field;
    if (const auto field = FieldOf(kInts, kind)) return this->*field;
    if (kind == Kind::Job) return static_cast<int>(Job);
    if (kind == Kind::Lv) return Lv();
    if (kind == Kind::TrueLv) return TrueLv();
    if (kind == Kind::MaxHp) return MaxHp();
    if (kind == Kind::MaxSp) return MaxSp();

    // What no table or branch above has answered ends here, so a new kind that is to be read back
    // as stored needs an entry in one of the three tables GetAttr searches.
    return CombatValue(kind, gGameRuleFunc::CombatStatsOf(*this));
}

// The braces fill CombatStats by position. Five basic values and five bonuses follow each other as
// plain numbers, so two that change places would still compile.
CombatStats gGameRuleFunc::CombatStatsOf(const Cplayer& one) {
    CombatStats stats{one.TrueLv(),
                      one.Element,
                      one.Job,
                      {one.Stg, one.Con, one.Int, one.Wis, one.Agi},
                      {one.EAtkEx, one.EDefEx, one.EMAtkEx, one.EMDefEx, one.ESpdEx}};
    // On foot Ride keeps what CombatStats starts with, though the bonuses stay stored in the
    // player.
    if (one.isRiding())
        stats.Ride = {one.RideAtkEx, one.RideDefEx, one.RideMAtkEx, one.RideMDefEx, one.RideSpdEx};
    stats.IsPlayer = true;
    return stats;
}

void Cplayer::SetAttr(E_AttrKind kind, int Num, int Attr_Param) {
    // Has to run before the tables store Num, because it compares with the old AttrPot: going from
    // 5 to 4 hides the hint, going from 5 to 8 leaves it alone.
    if (kind == Kind::AttrPot && Num <= AttrPot)
        ShowLevelHint(false);  // the player has begun to give them out

    if (const auto field = FieldOf(kBytes, kind)) this->*field = static_cast<uint8_t>(Num);
    if (const auto field = FieldOf(kWords, kind)) this->*field = static_cast<uint16_t>(Num);
    if (const auto field = FieldOf(kStoredWords, kind)) this->*field = static_cast<uint16_t>(Num);
    if (const auto field = FieldOf(kInts, kind)) this->*field = Num;
    if (const auto field = FieldOf(kRideBonuses, kind)) this->*field = Num;
    // No table holds EMHp or EMSp, yet the switch calculates the maximum from EMHpEx and EMSpEx,
    // so the bonus has to be in place before it.
    SetBonus(kind, Num);

    switch (kind) {
        case Kind::Hp:
            // With a maximum of 500, 620 becomes 500 and -30 becomes 0.
            Hp = std::min(std::max(Num, 0), MaxHp());
            return CAutoPlayManager::EatAnswered();
        case Kind::Sp:
            Sp = std::min(std::max(Num, 0), MaxSp());
            return CAutoPlayManager::EatAnswered();
        case Kind::MaxHp:
            SetMaxHp(Num);
            // A lower maximum pulls Hp down with it, a higher one leaves it: with Hp at 450, a
            // maximum of 300 makes it 300 and one of 600 changes nothing.
            Hp = std::min(Hp, Num);
            return;
        case Kind::MaxSp:
            SetMaxSp(Num);
            Sp = std::min(Sp, Num);
            return;
        case Kind::Job:
            Job = static_cast<E_CareerType>(static_cast<uint8_t>(Num));
            return;
        case Kind::Lv:
            return ChangeLevel(Narrow<uint8_t>(Num));
        case Kind::SpringHp:
        case Kind::EMHp:
            return CalcMaxHp();
        case Kind::PetAidMHp:
            CalcMaxHp();
            // The overlay may not exist, and then there is nothing to redraw.
            if (const auto overlay = CFightStatusUI::Instance()) overlay->RefreshMaxHP(ID(), MaxHp());
            return;
        case Kind::Wis:
        case Kind::SpringSp:
        case Kind::EMSp:
            return CalcMaxSp();
        case Kind::Skill:
        case Kind::SkillExp:
            // For these two kinds Attr_Param is the id of the skill, and Num its level or
            // experience.
            return ChangeSkill(kind, static_cast<uint16_t>(Attr_Param), Num);
        default:
            return;
    }
}

// The ridden pet's bonus counts on foot, too.
void Cplayer::CalcMaxHp() { SetMaxHp(gGameRuleFunc::CalcMaxHp(TrueLv(), Con, EMHpEx, SpringHp, RideMHpEx)); }
void Cplayer::CalcMaxSp() { SetMaxSp(gGameRuleFunc::CalcMaxSp(TrueLv(), Wis, EMSpEx, SpringSp, 0)); }

// Both comparisons need the old level and so stand before SetLv, while the maxima need the new one
// through TrueLv and stand after it. From 10 to 11 the hint appears and SportExp is cleared; from
// 10 to 20 SportExp alone is cleared.
void Cplayer::ChangeLevel(uint8_t level) {
    if (level == Lv() + 1) ShowLevelHint(true);
    if (level > Lv()) SportExp = 0;
    SetLv(level);
    CalcMaxHp();
    CalcMaxSp();
    TellInfoChange();
}

// The id finds the row of the table, but Skill is indexed by the Key of that row. A row whose ID
// is 0 means the skill is unknown, and nothing is changed.
void Cplayer::ChangeSkill(E_AttrKind kind, uint16_t id, int value) {
    const COneSkillData& data = DataMgrs::SkillData->FindOne(id);
    if (data.ID == 0) return Log::Warning("Cplayer", "skill {} is not in the table", id);
    rdSkillInfo& skill = Skill.at(data.Key);
    if (kind == Kind::SkillExp) return skill.SetExp(value, false);

    // Taken before SetLv, since the list and the message both need to know where the skill came
    // from.
    const int before = skill.Lv;
    skill.SetLv(value);
    // SkillIDList holds the skills above level 0, each once: from 0 to 3 the id is added, from 3
    // to 4 the list stays, and back to 0 the id is taken out.
    if (value == 0)
        std::erase(SkillIDList, id);
    else if (before == 0)
        SkillIDList.push_back(id);
    TellSkillRise(id, before, value);
}
