/*
 * Keeps the statuses of one fighter and makes its icons, motion, colour and body size follow them.
 * Each status is a value with the skill that caused it, held in a slot by family or, for boosts,
 * by place. RestoreStatus sets or clears a slot directly, Apply fills one from an entry of an
 * action, and Dispel empties those that match a value. All three end in the same few helpers,
 * which also maintain the capped skill list and the skill that gives the colour. Growing and
 * shrinking exclude each other, so each path that sets one first tries to cancel the other.
 */
#include "client/fight/FighterStatuses.h"

#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/data/Lookups.h"
#include "client/base/types/gSkillConst.h"
#include "client/fight/CFightUnit.h"
#include "client/fight/COnceAttackMng.h"
#include "client/fight/COneFighterInfo.h"
#include "client/fight/show/CFightRoleAction.h"
#include "client/fightui/CFightStatusUI.h"

using namespace gSkillConst;

namespace {

// Both statuses share this slot, so a fighter holds only one of them at a time.
constexpr int kBodyPlace = 7;  // of AttUp: hiding and growing

// The place in AttUp that an entry of an action sets, 0 for none.
int PlaceOf(E_AttrKind kind) {
    using enum E_AttrKind;
    // The order is the numbering: AgiUp is at index 4 and so gives place 5. Moving an entry
    // changes the slot it fills.
    static constexpr E_AttrKind kPlaces[] = {StgUp,  ConUp, IntUp,      WisUp, AgiUp,
                                             HealUp, AttUp, RHealState, Spec2, Spec3};
    const auto found = std::ranges::find(kPlaces, kind);
    return found == std::end(kPlaces) ? 0 : static_cast<int>(found - kPlaces) + 1;
}

// And the one that a dispel clears.
int PlaceDispelledBy(uint8_t value) {
    // These places must agree with the order in PlaceOf. Hiding and growing both lead to place 7,
    // which is emptied whichever of them it holds.
    static constexpr std::pair<FightState, int> kPlaces[] = {
        {AttUp_Atk, 1},           {AttUp_Defen, 2},         {AttUp_Speed, 5},
        {AttUp_RoundAddHP, 6},    {AttUp_Hide, kBodyPlace}, {AttUp_magnify, kBodyPlace},
        {AttUp_RoundHealState, 8}};
    for (const auto& [state, place] : kPlaces)
        if (state == value) return place;
    return 0;
}

Color ColorOf(uint8_t discolor) {
    static constexpr Color kColors[] = {{},
                                        {1, 0, 0},
                                        {0, 1, 0},
                                        {0, 0, 1},
                                        Color::Bytes(255, 235, 4),
                                        Color::Bytes(150, 0, 255),
                                        {0, 1, 1},
                                        {0.5f, 0.5f, 0.5f},
                                        {0, 0, 0}};
    // An index past the table gives the default colour, just as 0 does; 4 gives the yellow.
    return discolor < std::size(kColors) ? kColors[discolor] : Color();
}

}  // namespace

bool FighterStatuses::HasState(uint16_t skill) const {
    return std::ranges::count(m_StateSkillID, skill) != 0;
}

// --- The three ways in which they change

void FighterStatuses::RestoreStatus(uint16_t skill, uint8_t kind, uint8_t place) {
    // Kinds outside this range are ignored without a warning.
    if (kind < Seal || kind > Faint2) return;
    // Place 0 means no boost in PlaceOf, so valid places start at 1.
    if (kind == AttUp && (place < 1 || place >= m_AttUp.size()))
        return Log::Warning("FighterStatuses", "there is no boost {}", place);
    Status& status = kind == AttUp ? m_AttUp[place] : m_families[kind];
    const bool recovers = kind == RState || kind == RState2;
    // With skill 0 this also resets the colour, so that ShowColor looks for another skill.
    m_wStatusColorID = skill;

    if (skill == 0) {
        // The skill is saved first because RemoveWithLook empties the slot.
        const uint16_t removed = status.skill;
        RemoveWithLook(status);
        if (const auto playback = m_unit.RoundAction())
            playback->ClearStatusMotion(kind == Faint ? 0 : removed);
    } else if (recovers) {
        SetRecovery(status, skill);
    } else {
        const uint8_t value = SkillOf(skill).HitStatus;
        const bool grows = kind == AttUp && value == AttUp_magnify,
                   shrinks = kind == Faint && value == Faint_Reduce;
        // When the opposite was active, both end: a shrunk fighter told to grow returns to normal
        // size and the new skill is not stored.
        if ((grows && Cancels(m_families[Faint], Faint_Reduce)) ||
            (shrinks && Cancels(m_AttUp[kBodyPlace], AttUp_magnify))) {
            // The new skill did not take hold, so it must not give the colour either.
            m_wStatusColorID = 0;
        } else {
            Set(status, skill);
            // The size is set even if AddStateField returned early because the skill was already
            // listed or the list was full.
            if (grows || shrinks) m_unit.SetBodyToBig(grows ? CFightUnit::kGrown : CFightUnit::kShrunk);
        }
    }
    // Needed although the helpers recolour too, since they may return before doing so.
    ShowColor();
}

void FighterStatuses::Apply(uint16_t skill, TOneAttrInfo& entry) {
    const COneSkillData& row = SkillOf(skill);
    switch (entry.AttrKind) {
        case E_AttrKind::Seal:
            return Set(m_families[Seal], skill);
        case E_AttrKind::Vary:
            return Set(m_families[Vary], skill);
        case E_AttrKind::Spec:
            return Set(m_families[Spec], skill);
        case E_AttrKind::Faint2:
            return Set(m_families[Faint2], skill);
        case E_AttrKind::RState:
            return SetRecovery(m_families[RState], skill);
        case E_AttrKind::RState2:
            return SetRecovery(m_families[RState2], skill);
        case E_AttrKind::Faint:
            // The shrinking is used up by ending the growth, so nothing is stored.
            if (row.HitStatus == Faint_Reduce && Cancels(m_AttUp[kBodyPlace], AttUp_magnify)) return;
            return Set(m_families[Faint], skill);
        case E_AttrKind::AttUp:  // only the server's message lets the body grow
            if (row.HitStatus == AttUp_magnify && Cancels(m_families[Faint], Faint_Reduce)) return;
            // The slot itself is filled below, through the place of AttUp.
            if (row.HitStatus == AttUp_Hide) m_unit.SetHideBody(true);
            break;
        default:
            break;
    }
    const int place = PlaceOf(entry.AttrKind);
    // Entries without a place, such as plain Hp, change no status. Spec2 never removes the skill
    // that held its slot before.
    if (place) Set(m_AttUp[place], skill, entry.AttrKind != E_AttrKind::Spec2);
    // The caller's entry is changed, so whatever reads it afterwards sees a change of life.
    if (entry.AttrKind == E_AttrKind::HealUp && row.HitStatus == AttUp_RoundAddHP)
        entry.AttrKind = E_AttrKind::Hp;
}

void FighterStatuses::Dispel(uint8_t value) {
    constexpr uint8_t kLasting = 1;  // the Kind of a skill
    // Boost values are handled first and never reach the families below.
    if (const int place = PlaceDispelledBy(value)) return RemoveWithLook(m_AttUp[place]);
    const Kind family = value <= SealEnd ? Seal : value <= VaryEnd ? Vary : Faint;
    // Values between the seal and vary ranges, or above the last faint, name no status and match
    // nothing.
    const bool named = value <= SealEnd || (value >= VaryStart && value <= FaintEnd);
    for (const Kind kind : {Seal, Vary, Faint}) {
        Status& status = m_families[kind];
        if (status.value == 0) continue;
        // AttUp_AllRec clears all three families except lasting skills and leaves boosts alone.
        // Any other value must equal the one in its own family.
        if (value == AttUp_AllRec ? SkillOf(status.skill).Kind != kLasting
                                  : named && kind == family && status.value == value)
            RemoveWithLook(status);
    }
}

// --- One status

void FighterStatuses::Set(Status& status, uint16_t skill, bool mayReplace) {
    // All others leave the icon of the skill before them.
    if (mayReplace && (skill == C_Skill_KiFel || skill == C_Skill_GarYa)) Remove(status);
    // The old skill is overwritten, not removed, so it also stays in the skill list unless the
    // line above took it out.
    status = {SkillOf(skill).HitStatus, skill};
    AddStateField(skill);
}

// It has an icon, but none of the five places.
void FighterStatuses::SetRecovery(Status& status, uint16_t skill) {
    // The value stays 0, so no later test for a particular status matches this slot.
    status = {0, skill};
    ShowIcon(skill, true);
}

// The slot is emptied before its skill is cleaned up. An empty slot passes on skill 0, which does
// nothing, so removing twice is harmless.
void FighterStatuses::Remove(Status& status) { DeleteStateField(std::exchange(status, {}).skill); }

void FighterStatuses::RemoveWithLook(Status& status) {
    // The look is restored first, because Remove wipes the value tested here.
    if (status.value == Faint_Reduce || status.value == AttUp_magnify)
        m_unit.SetBodyToBig(CFightUnit::kNormal);
    if (status.value == AttUp_Hide) m_unit.SetHideBody(false);
    Remove(status);
}

// Growing and shrinking undo each other.
bool FighterStatuses::Cancels(Status& opposite, uint8_t value) {
    // True tells the caller to drop the new status as well.
    if (opposite.value != value) return false;
    RemoveWithLook(opposite);
    return true;
}

// --- What shows

void FighterStatuses::AddStateField(uint16_t skill) {
    if (skill == 0) return;
    // The icon comes before the limit, so a skill that finds the list full still shows one but
    // gets no motion here.
    ShowIcon(skill, true);
    if (HasState(skill) || m_StateSkillID.size() >= C_MaxStateField) return;
    m_StateSkillID.push_back(skill);
    const COneSkillData& row = SkillOf(skill);
    const auto playback = m_unit.RoundAction();
    if (playback && row.StatusId && row.Duration == 1) playback->SetStatusMotion(row.StatusId);
    ShowColor();
    if (row.HitStatus == Faint_Reduce) m_unit.SetBodyToBig(CFightUnit::kShrunk);
}

void FighterStatuses::DeleteStateField(uint16_t skill) {
    if (skill == 0) return;
    ShowIcon(skill, false);
    const auto playback = m_unit.RoundAction();
    // A motion that belongs to another skill keeps playing.
    if (playback && playback->StatusMotionID() == SkillOf(skill).StatusId) playback->SetStatusMotion(0);
    if (skill == m_wStatusColorID) m_wStatusColorID = 0;
    // The skill must leave the list before ShowColor searches it, or its colour could be chosen
    // again.
    std::erase(m_StateSkillID, skill);
    ShowColor();
}

void FighterStatuses::ShowIcon(uint16_t skill, bool shown) {
    const auto overlay = CFightStatusUI::Instance();
    const auto fighter = m_unit.Info();
    const bool pet = m_unit.NPCID() != 0;
    // A pet's icons are filed under its master's ID, with the flag telling them apart. The overlay
    // takes the opposite of shown.
    if (overlay && fighter)
        overlay->SetStatusIcon(pet ? fighter->MasterID : fighter->PID, skill, !shown, pet);
}

// The colour is that of the state which was told last; when one has ended, of the first that has any.
void FighterStatuses::ShowColor() {
    // A skill already chosen is kept even if it has no Discolor; only 0 starts the search, in the
    // order the skills were added.
    for (const uint16_t skill : m_StateSkillID)
        if (m_wStatusColorID == 0 && SkillOf(skill).Discolor) m_wStatusColorID = skill;
    if (const auto figure = m_unit.FightRoleAct())
        figure->ChangeSpriteColor(ColorOf(SkillOf(m_wStatusColorID).Discolor));
}
