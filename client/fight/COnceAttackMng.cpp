/*
 * Plays one action or reaction at a time for a fighter. SetCurrentAction begins an action and puts
 * its targets into Held; steps and milliseconds then drive sounds, lights, the blow and the
 * numbers, and HitTarget turns the waiting targets to Reacting. OnFrame moves the motion until it
 * is over, and FinishMotion makes up for what hasn't happened yet, returns to Idle and reports to
 * CFightUnit::FinishSkill. The times in motion data share one rule: up to kLastStepTime they are
 * numbers of steps, above it milliseconds. Each action adds one to the fight's count of skills,
 * and its end has to take that off again.
 */
#include "client/fight/COnceAttackMng.h"

#include "client/actions/CFollowNpc.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CMotionDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/data/Lookups.h"
#include "client/base/types/E_WeaponKind.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/types/gSkillConst.h"
#include "client/chars/Cplayer.h"
#include "client/fight/CFightManager.h"
#include "client/fight/CFightUnit.h"
#include "client/fight/COneFighterInfo.h"
#include "client/fight/motion/CFightMotionManagr.h"
#include "client/fight/show/CFadeShadow.h"
#include "client/fight/show/CFightBGManager.h"
#include "client/fight/show/CFightRoleAction.h"
#include "client/fightui/CFightUI.h"
#include "client/items/TEquip.h"
#include "engine/core/World.h"
#include "engine/draw/Panel.h"

using namespace gSkillConst;

static const TypeName<COnceAttackMng> kName;

namespace {

constexpr int kLastStepTime = CH_TMotionInfo_RunTime::kLastStepTime;

const CH_TMotionInfo_RunTime& MotionOf(uint16_t id) { return CMotionDataManager::FindOneData(id); }

void Dim(bool dark) {
    if (const auto background = CFightBGManager::Instance())
        background->SetBGColor(dark ? Color{0.5f, 0.5f, 0.5f} : Color{});
}

// Plays the cues that are due and removes them, so each sounds once. The condition is asked twice
// for a cue and must answer the same both times. Sound 42 is played as SEB0042.
template <class Cues, class Due>
void PlayThose(Cues& cues, Due due) {
    std::erase_if(cues, [&](const auto& cue) {
        if (due(cue.time)) QZ::PlaySEB(Format("SEB{0:D4}", cue.sound));
        return due(cue.time);
    });
}

}  // namespace

// Needs the unit's container to exist already. Any of the three panels may be missing, and OnFrame
// allows for it.
void COnceAttackMng::SetReferences(Ref<CFightUnit> cMe) {
    Me = cMe;
    MotionManager = Me->RoleContainer()->Add<CFightMotionManagr>();
    MotionManager->Init(Me);
    m_PanelDefaultLayer = g_Func::GetChildComponent<Panel>(&Object(), "Panel_DefaultLight");
    m_PanelFrontLayer = g_Func::GetChildComponent<Panel>(&Object(), "Panel_FrontLight");
    m_PanelBackLayer = g_Func::GetChildComponent<Panel>(&Object(), "Panel_BackLight");
}

// By now all units are there, and it is known which side is the player's.
void COnceAttackMng::OnStart() {
    if (Me) Me->SetInfoVisible(m_state != State::Acting);
}

void COnceAttackMng::JumpIn() { MotionManager->JumpIn(); }
void COnceAttackMng::PutHome() { MotionManager->PutHome(); }

const CH_TMotionInfo_RunTime& COnceAttackMng::CurrentMotion() const { return MotionOf(m_skill); }

// Times in the data are stretched by the ratio that SetMovePath gave: with 1.5, a cue at 200 is
// reached after 300 milliseconds.
bool COnceAttackMng::Reached(int milliseconds) const {
    return m_fDecreaseRatio * static_cast<float>(milliseconds) <= static_cast<float>(m_lMotionTime);
}

Ref<Panel> COnceAttackMng::Layer(E_LightPicDirKind kind) const {
    using enum E_LightPicDirKind;
    return kind == Behind ? m_PanelBackLayer : kind == Front ? m_PanelFrontLayer : m_PanelDefaultLayer;
}

// The middle between the two fighters, or its own position when there is no enemy or the enemy has
// no objects any more.
Vec3 COnceAttackMng::GetFocusPos() const {
    const Vec3 own = Me->RoleContainer()->Position();
    return Enemy && Enemy->RoleContainer() ? (own + Enemy->RoleContainer()->Position()) * 0.5f : own;
}

// --- Beginning

void COnceAttackMng::SetCurrentAction(uint16_t skill, std::vector<TOneTargetInfo> targets) {
    const auto fight = Manager<CFightManager>();
    fight->AddSkillCount();  // first, so that the fight doesn't end with the action before
    // The old action is finished and not dropped, so its blow and numbers still count. Every way
    // out of here owes one RevSkillEnd for the count added above: the early return pays it
    // directly, an action that begins pays it through FinishSkill.
    if (m_state != State::Idle) {
        FinishMotion();
        // That action may have been its flight or its end: who has just been beaten stays where he falls.
        if (!Alive() || (skill == C_Skill_Esc && Me->IsDead())) return fight->RevSkillEnd();
        Me->ResetChoose();
    }
    if (skill == C_Skill_EscFail) Me->ShowFail();
    Me->SetInfoVisible(false);
    if (QZ::IsDeveLogFight())
        Log::Info("fight", "cell {}: {}", Me->Cell().Key(), std::string(SkillOf(skill).Name));

    // Set before Begin, because LightShift and SetMovePath both read Enemy. The first target gives
    // the direction, even when there are several.
    Enemy = targets.empty() ? nullptr : CFightUnit::At(targets.front());
    Begin(skill, State::Acting, LightShift(skill));
    // Only now, since Begin empties the list.
    m_TargetList = std::move(targets);
    for (const TOneTargetInfo& target : m_TargetList) {
        const auto unit = CFightUnit::At(target);
        // Targets get ready at the start so that their time runs along with this action. GetHitID
        // reads the current motion, so this can't come before Begin. A reaction of 0 leaves the
        // target alone.
        if (const uint16_t reaction = GetHitID(target); reaction && unit && unit->RoundAction())
            unit->RoundAction()->SetHitMotion(reaction);
    }
}

// Resets all that belongs to one motion. The skill must be set before the lights and sounds, which
// look up the motion by it. Steps count from 1. A stored counter or m_specAdd isn't touched:
// HitTarget and ToLastPointDo use those up.
void COnceAttackMng::Begin(uint16_t skill, State state, TPoint shift) {
    m_state = state;
    m_skill = skill;
    m_TargetList.clear();
    m_lMotionTime = 0;
    m_byMotionProgress = 1;
    m_bloodsShown = m_percentShown = 0;
    m_bIsHitOnce = false;
    m_lastTarget = {};
    m_tSelfSkLights.Clear();
    m_tSkLights.Set(*this, CurrentMotion(), shift);
    ListSounds();
    m_fDecreaseRatio = MotionManager->SetMovePath(Enemy);
}

// Lights are drawn for a target at the usual distance in the same row; this brings them to where it stands.
TPoint COnceAttackMng::LightShift(uint16_t skill) const {
    const COneSkillData& row = SkillOf(skill);
    if (!Enemy || row.ID == 0 || row.FightWay == AtkM_Esc) return {};
    const Vec3 way = Enemy->StartPos() - Me->StartPos();
    const auto aim = static_cast<E_TargetType>(row.TargetKind);
    // Aimed at its own side, only the fighting ways AtkM_ja and AtkM_am carry their lights over to
    // the target; the others stay where they are drawn.
    if (aim == E_TargetType::Partner || aim == E_TargetType::Me || aim == E_TargetType::OnlyPartner)
        return row.FightWay == AtkM_ja || row.FightWay == AtkM_am ? TPoint::Round({way.x, -way.y}) : TPoint();
    // From column 2, row 1 to column 3, row 3 the way is (360, -93), so the lights move by 360
    // less C_DefaultRange and by 93 down, as y grows downwards for them. The absolute value makes
    // the first number a distance that holds for both sides.
    const bool across = Enemy->FightPartyKind() != Me->FightPartyKind();
    return TPoint::Round({std::abs(way.x) - (across ? CFightMotionManagr::C_DefaultRange : 0), -way.y});
}

// Shows the lights of the hit motion on the fighter itself and gives the targets their statuses,
// without making anybody react.
void COnceAttackMng::AffectSelf() {
    m_tSelfSkLights.Set(*this, MotionOf(CurrentMotion().HitID));
    SetTargetSkillStatus();
}

// --- Reactions

uint16_t COnceAttackMng::GetHitID(const TOneTargetInfo& target) const {
    // A counter goes before whatever the target was told to do. Otherwise its own order decides,
    // and ByResult becomes a miss when the result is 0 and the ordinary hit motion when it isn't.
    // The result 0 means no reaction.
    if (m_counter) return m_counter->magic ? C_Skill_MagicCounterAtt : C_Skill_CounterAtt;
    switch (target.BeHitAct) {
        case TOneTargetInfo::Guards:
            return C_Skill_Def;
        case TOneTargetInfo::Dodges:
            return C_Skill_Miss;
        case TOneTargetInfo::StandsStill:
            return 0;
        case TOneTargetInfo::ByResult:
            if (target.AttackResult == 0) return C_Skill_Miss;
            [[fallthrough]];
        default:
            return CurrentMotion().HitID;
    }
}

void COnceAttackMng::SetHitMotion(uint16_t wHitID) {
    // An action goes on: were it replaced, its blow would never land and its end never be reported.
    if (m_state == State::Acting) return;
    // A reaction that is running is closed properly first, which may make the fighter fall or
    // leave, hence the test after it. One that is only held is simply replaced.
    if (m_state == State::Reacting) FinishMotion();
    if (!Alive()) return;
    // If the skill behind a Vary status has a motion of its own, that is shown in place of the
    // reaction asked for.
    const uint16_t shielded = SkillOf(Me->Statuses.Of(FighterStatuses::Vary).skill).StatusId;
    Enemy = nullptr;
    Begin(shielded ? shielded : wHitID, State::Held);
}

void COnceAttackMng::DoBeHit() {
    // A fighter in the middle of its own action isn't waiting for a blow, so nothing interrupts it
    // here.
    if (Me->IsDead() || !IsNowBeHit()) return;
    if (m_skill == C_Skill_Miss) return Me->ShowMiss();
    // From the next frame OnFrame moves the reaction and its lights, which stood still while it
    // was held. It starts from the home place, whatever a status had done to the figure.
    m_state = State::Reacting;
    MotionManager->PutHome();
    Me->SetPose(E_Pose::Hit);
}

// --- The blow

void COnceAttackMng::HitTarget() {
    // The blow lands once, though steps, milliseconds and FinishMotion can all ask for it. Without
    // targets the flag isn't even set.
    if (m_TargetList.empty() || std::exchange(m_bIsHitOnce, true)) return;
    // Statuses come before reactions, so a reaction begun below already sees a Vary status that
    // this blow brings.
    SetTargetSkillStatus();
    for (const TOneTargetInfo& target : m_TargetList) {
        const auto unit = CFightUnit::At(target);
        if (!unit || unit->IsDead() || !unit->RoundAction()) continue;
        // Noted before the reaction is looked at, so a target that stands still can be caught as
        // well. With several targets the last living one remains.
        m_lastTarget = target;
        const uint16_t reaction = GetHitID(target);
        if (reaction == 0) continue;
        const auto other = unit->RoundAction();
        // Usually the target has been held since the action began. One that was busy then and is
        // free now gets its reaction here.
        if (!other->IsNowBeHit()) other->SetHitMotion(reaction);
        other->DoBeHit();
    }
    // The counter hurts the attacker once, after all targets have been dealt with. The value is
    // widened before its sign changes, so the negation can't overflow.
    if (const auto counter = std::exchange(m_counter, std::nullopt))
        Manager<CFightManager>()->AddFighterAttr(Me->Cell(), E_AttrKind::Hp, -int64_t{counter->value});
}

void COnceAttackMng::SetTargetSkillStatus() {
    const COneSkillData& row = SkillOf(m_skill);
    for (TOneTargetInfo& target : m_TargetList) {
        const auto unit = CFightUnit::At(target);
        // A target that was missed gets no status and loses none.
        if (!unit || target.AttackResult == 0) continue;
        if (row.FightWay == AtkM_dis || row.FightWay == AtkM_EmyDis)
            return unit->Statuses.Dispel(row.HitStatus);
        for (TOneAttrInfo& entry : target.AttrInfo) unit->Statuses.Apply(m_skill, entry);
    }
}

// Both callers test that a part is left, as the index isn't tested here. A part of 0 percent shows
// nothing but is still passed over.
void COnceAttackMng::ShowNextBlood() {
    const auto& bloods = CurrentMotion().Bloods;
    const int percent = bloods[m_bloodsShown].BloodPercent;
    // The last of several parts takes what rounding has left.
    const bool last = m_bloodsShown > 0 && m_bloodsShown + 1 == bloods.size();
    if (percent) ShowBlood(last ? std::nullopt : std::optional(percent));
    // Counted after ShowBlood, which subtracts the parts before this one and must not take this
    // one for shown.
    ++m_bloodsShown;
}

// A part of every change of every target; without a `percent`, all that hasn't been shown.
void COnceAttackMng::ShowBlood(std::optional<int> percent) {
    const auto shown = std::span(CurrentMotion().Bloods).first(m_bloodsShown);
    // Showing the rest sets 100, which tells FinishMotion that there is nothing left to show.
    m_percentShown = percent ? m_percentShown + *percent : 100;
    for (const TOneTargetInfo& target : m_TargetList) {
        if (!CFightUnit::At(target)) continue;
        for (const TOneAttrInfo& entry : target.AttrInfo) {
            if (entry.FreeValue == 0) continue;
            const auto part = [&](int share) {
                return static_cast<int64_t>(static_cast<float>(share) / 100 *
                                            static_cast<float>(entry.Change()));
            };
            // With a change of -101 and parts of 33, 33 and 34 percent, the first two show -33
            // each, as fractions are cut off. The last shows -101 + 66 = -35, so the numbers add
            // up to the real change.
            int64_t rest = entry.Change();
            for (const auto& blood : shown) rest -= part(blood.BloodPercent);
            Manager<CFightManager>()->AddFighterAttr(target, entry.AttrKind, percent ? part(*percent) : rest);
        }
    }
}

// --- Steps and time

void COnceAttackMng::AddMotionProgress() {
    const auto& motion = CurrentMotion();
    // Keeps the step that has just ended, while the member already names the one that begins.
    const int ended = m_byMotionProgress++;
    // A blow lands when the wait of its step ends, but one at the last point when that step begins.
    const int points = std::max<int>(motion.MotionTotalPoint, motion.StepCount());
    const bool byStep = motion.HitID && motion.HitTime >= 1 && motion.HitTime <= kLastStepTime;
    if (byStep && motion.HitTime == (motion.HitTime == points ? m_byMotionProgress : ended)) HitTarget();
    // At most one part is shown for each step; a time of 0 means at the next change of step.
    if (m_bloodsShown < motion.Bloods.size())
        if (const int time = motion.Bloods[m_bloodsShown].BloodTime; time == 0 || time == ended)
            ShowNextBlood();
    if (m_byMotionProgress > motion.MotionTotalPoint) ToLastPointDo();
}

// Can run twice for one action, after the last point and again in FinishMotion. The exchanges
// empty what they read, so a fighter is removed and an extra change added only once.
void COnceAttackMng::ToLastPointDo() {
    const auto fight = Manager<CFightManager>();
    // For any skill but C_Skill_Catch this is an empty cell, which isn't on the field. Its own
    // cell is left out so that it can't remove itself.
    const FightCell caught = m_skill == C_Skill_Catch ? std::exchange(m_lastTarget, {}) : FightCell();
    if (caught.OnField() && caught != Me->Cell()) fight->ClearOneFighter(caught.Col, caught.Row);
    if (const auto added = std::exchange(m_specAdd, std::nullopt))
        fight->AddFighterAttr(added->first, added->second.AttrKind, added->second.Change());
}

void COnceAttackMng::OnFrame() {
    if (!Me || !MotionManager) return;
    const int depth = Me->FightRoleAct()->ShowDepth();
    // The layers lie one below the figure's depth, at it and one above. A missing panel still uses
    // up its number, so the others keep their places.
    for (int layer = depth - 1;
         const auto& panel : {m_PanelBackLayer, m_PanelDefaultLayer, m_PanelFrontLayer})
        panel ? panel->SetDepth(layer++) : void(++layer);

    // A held reaction shows no lights until the blow reaches it.
    if (m_state != State::Held) m_tSkLights.Update(m_byMotionProgress);
    m_tSelfSkLights.Update(m_byMotionProgress);
    m_tStatusLights.Update(MotionManager->StatusMotionProgress() + 1);

    // Whole milliseconds: 16.7 counts as 16, and of a frame that took 1.25 seconds only 250 are
    // left, so a long pause doesn't jump through the motion.
    const int milliseconds = static_cast<int>(World::FrameTime() * 1000) % 1000;
    if (m_state == State::Idle) {
        m_lMotionTime += milliseconds;  // for the lights of a status
        return MotionManager->UpdateStatusMove(milliseconds);
    }
    // The milliseconds of a reaction count from the beginning of the action that causes it.
    const bool moves = m_state != State::Held;
    // MoveUpdate answers false when the motion is over. Nothing may follow in this frame, because
    // FinishMotion clears the skill and may remove the fighter.
    if (moves && !MotionManager->MoveUpdate(milliseconds)) return FinishMotion();
    m_lMotionTime += milliseconds;
    UpdateTimed();
    if (moves) UpdateSurfaces();
}

// Handles only times in milliseconds; AddMotionProgress and PlaySound see to those in steps. At
// most one part of the numbers is shown in a frame.
void COnceAttackMng::UpdateTimed() {
    const auto& motion = CurrentMotion();
    const auto due = [this](int time) { return time > kLastStepTime && Reached(time); };
    if (motion.HitID && due(motion.HitTime)) HitTarget();
    if (m_bloodsShown < motion.Bloods.size() && due(motion.Bloods[m_bloodsShown].BloodTime)) ShowNextBlood();
    PlayThose(m_cues, due);
}

void COnceAttackMng::UpdateSurfaces() {
    using Surface = CH_TMotionInfo_RunTime::Surface;
    const auto& surfaces = CurrentMotion().Surfaces;
    // A motion without surfaces must leave the background alone, or a plain reaction would undo
    // the dimming of the action that caused it.
    if (surfaces.empty()) return;
    const auto active = [&](Surface::Style style) {
        return std::ranges::any_of(surfaces, [&](const Surface& surface) {
            const auto [kind, start, end] = surface;
            if (kind != style) return false;
            // The start decides the unit for both ends, and both ends are included. In
            // milliseconds, 500 to 1000 with a ratio of 1.2 means 600 to 1200.
            if (start <= kLastStepTime) return start <= m_byMotionProgress && m_byMotionProgress <= end;
            return Reached(start) &&
                   static_cast<float>(m_lMotionTime) <= m_fDecreaseRatio * static_cast<float>(end);
        });
    };
    if (const auto screen = CFightUI::Instance(); screen && active(Surface::Shake)) screen->ShakeFightScene();
    Dim(active(Surface::Dim));
    Me->FadeShadow()->Play(active(Surface::Afterimage));
}

void COnceAttackMng::FinishMotion() {
    if (m_state == State::Idle) return;
    const auto& motion = CurrentMotion();
    // Asked before the state changes, as the rest depends on whether this was a reaction.
    const bool reaction = IsNowBeHit();
    // Without a motion there is nothing to see, but what the action does happens.
    const bool unseen = motion.Steps.empty();
    // Makes up for a blow that hasn't landed, for instance when a new action cuts this one short.
    // HitTarget does nothing if it has landed, and only numbers still missing are shown.
    if (unseen || (motion.HitID && motion.HitTime > 0)) {
        HitTarget();
        if (m_percentShown < 100) ShowBlood(std::nullopt);
    }
    if (!reaction) ToLastPointDo();

    // Idle before FinishSkill is called, so that the unit can take its resting pose or begin
    // something new from there.
    m_state = State::Idle;
    m_TargetList.clear();
    m_tSkLights.Clear();
    m_tSelfSkLights.Clear();
    Me->FadeShadow()->Play(false);
    if (!reaction || !motion.Surfaces.empty()) Dim(false);  // the action may well outlast a reaction to it
    MotionManager->PutHome();
    // The skill is taken out first, so the unit counts as idle during the call. This stays last,
    // since the call may remove the fighter or end the fight.
    Me->FinishSkill(std::exchange(m_skill, 0), reaction);
}

// --- Sounds

void COnceAttackMng::ListSounds() {
    const auto& motion = CurrentMotion();
    m_cues.clear();
    const auto add = [this](uint16_t name, int time) {
        // Only the last four digits name the sound: 30045 becomes 45, and a name ending in 0000 is
        // silent. A time of 0 means the first step.
        if (const uint16_t sound = name % 10000) m_cues.push_back({sound, time == 0 ? 1 : time});
    };
    for (const auto& sound : motion.Sound) add(sound.WaveName, sound.WaveTime);
    // GetWaveKind answers 1 to 5, and at() throws if the motion has no such entry. Entry 0 of each
    // list is skipped below.
    const auto& ofWeapon = motion.SWaveName.at(GetWaveKind());
    for (size_t i = 1; i < ofWeapon.size(); ++i) {
        add(ofWeapon[i], motion.SWaveTime[i]);
        if (Me->Sex() < motion.HSoundName.size()) add(motion.HSoundName[Me->Sex()][i], motion.HSoundTime[i]);
    }
}

// Plays the cues of this one step. Those in milliseconds stay in the list for UpdateTimed.
void COnceAttackMng::PlaySound(int step) {
    PlayThose(m_cues, [step](int time) { return time == step && time <= kLastStepTime; });
}

// How its weapon sounds. Of characters, only the local player's weapon is looked at.
int COnceAttackMng::GetWaveKind() const {
    const auto player = QZ::InGamePlayer();
    const auto fighter = Me->Info();
    const COneNpcData& npc = DataMgrs::NpcData->FindOne(Me->PetModelingID());
    // Only the local player's own pet, and only of kind 0 or 2, sounds like the weapon it holds;
    // other NPCs sound like the weapon in their table.
    const bool ownPet =
        player && fighter && player->IsMe(fighter->MasterID) && (npc.Kind == 0 || npc.Kind == 2);
    int weapon = npc.Weapon;
    if (player && (!Me->NPCID() || ownPet)) {
        const auto pet = player->m_cGoFightNpc;
        const auto held = !Me->NPCID() ? player->Equip[gRoleConst::Equip_Hand]
                          : pet        ? pet->Equips[gRoleConst::Equip_Hand]
                                       : nullptr;
        // Empty hands, or a pet that isn't there, count as kind 0.
        weapon = held ? Items().GetOneItem(held->ID()).Kind : 0;
    }
    switch (static_cast<E_WeaponKind>(weapon)) {
        using enum E_WeaponKind;
        case Empty:
        case Fist:
        case Stick:
            return 2;
        case Cane:
        case Magic:
            return 3;
        case Bow:
            return 4;
        case Gun:
            return 5;
        default:
            return 1;
    }
}

// --- The motion of a status

void COnceAttackMng::SetStatusMotion(uint16_t motion) {
    // Kept so that MoveTo can start the same motion again at a new place; 0 stands for none.
    m_StatusMotionID = motion;
    m_tStatusLights.Set(*this, MotionOf(motion), {}, /*ofStatus=*/true);
    // The motion manager is told whether the fighter is idle, because OnFrame moves a status
    // motion only then. The lights go on during actions too.
    MotionManager->SetStatusMove(motion, m_state == State::Idle);
}

void COnceAttackMng::ClearStatusMotion(uint16_t skillId) {
    // Skill 0 clears the lights of all statuses. Any other removes just the lights of its own
    // status motion, and those that remain start over together.
    if (skillId == 0) m_tStatusLights.Clear();
    for (const auto& light : MotionOf(SkillOf(skillId).StatusId).Lights) m_tStatusLights.Clear(light.LightID);
    m_tStatusLights.Restart();
    MotionManager->SetStatusMove(0, m_state == State::Idle);
}
