// The fight screen's round of choosing: whose turn it is, and what the command buttons do.
#include <algorithm>

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gSkillConst.h"
#include "client/base/types/gString.h"
#include "client/base/ui/CUI_WarningMsgForm.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/fight/CFightManager.h"
#include "client/fight/CFightUnit.h"
#include "client/fight/COneFighterInfo.h"
#include "client/fight/replay/CFightReviewManage.h"
#include "client/fight/show/CFightRoleAction.h"
#include "client/fightui/CFightStatusUI.h"
#include "client/fightui/CFightUI.h"
#include "client/fightui/CUI_BattleSkill.h"
#include "client/fightui/CommandRules.h"
#include "client/fightui/SkillUser.h"
#include "client/fightui/autoplay/AutoFight.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/hud/CUI_HotKeyForm.h"
#include "client/items/forms/CUI_ItemForm.h"
#include "client/pvp/boss/CWorldBossManage.h"
#include "engine/input/WidgetEvents.h"

using enum E_FightChoose;

namespace {

constexpr float C_FightChooseUpShift = 25;
constexpr int kAskEscape = 1200256, kCannotLeave = 40328, kOnlyThisRound = 2470009;
constexpr int kOnlyWatches = 1709360, kLooksAgain = 1709361, kFightsByItself = 1709362, kTrains = 1709370;

// Ties the buttons' names to their commands. LinkCommands sets the taps from it and ButtonOf
// searches it, so a new command button needs its entry here.
constexpr struct {
    const char* name;
    E_FightChoose command;
} kButtons[] = {
    {"Btn_Attack", NormalAttack}, {"Btn_Skill", SkillAttack}, {"Btn_Gurd", Guard}, {"Btn_Grab", Grab},
    {"Btn_Escape", Esacape},      {"Btn_Auto", Auto},         {"Btn_Item", Item},  {"Btn_Choose", LastChoose},
};

Ref<Button> ButtonOf(Ref<SceneObject> panel, E_FightChoose command) {
    for (const auto& button : kButtons)
        if (button.command == command) return g_Func::GetChildComponent<Button>(panel, button.name);
    // Some commands, such as ChangeMemeber, have no button, so callers must expect null.
    return nullptr;
}

// Tells whether a unit still has to be given a command. IsChoosed is what moves the round on: once
// it is set, GetNextChooseFighter passes the unit over. Both ends of the range of seals count as
// sealed.
bool CanChoose(const CFightUnit& unit) {
    const bool sealed =
        unit.SealStatus() >= gSkillConst::SealStart && unit.SealStatus() <= gSkillConst::SealEnd;
    return !unit.IsChoosed && !unit.IsDead() && !unit.IsFlee() && !sealed &&
           unit.FaintStatus() != gSkillConst::Faint_Chaos && !unit.justReliveCantMove &&
           !unit.useIzanamiCantMove;
}

bool IsWatching() { return Manager<CFightManager>()->PlayerWarType() == E_WarType::War_Guest; }

}  // namespace

// The commands lie on the overlay, which doesn't shake with the field.
void CFightUI::LinkCommands() {
    const auto forms = QZ::FormRoot();
    const auto overlay = forms ? forms->Child("FightStatusUI") : nullptr;
    if (!overlay) return;
    // Gives back the object even if it has no Button, for the members that are only shown and
    // hidden. Setting the tap replaces an earlier one, so linking twice doesn't double a command.
    const auto bind = [&](const char* name, Callback tap) {
        if (const auto button = g_Func::GetChildComponent<Button>(overlay, name)) button->onClick.Set(tap);
        return overlay->Find(name);
    };
    m_Btn_CancelAutoFight = bind("Btn_CancelAuto", Callback::To(this, &CFightUI::CancelAutoFight));
    m_Btn_ExitGuest = bind("Btn_ExitGuest", Callback::Do(this, CFightManager::SendFightFlee));
    for (const auto& [name, command] : kButtons)
        bind(name, Callback::To(this, &CFightUI::OnCommand, command));
    m_ChoosePanel = overlay->Find("Panel_FightChoose");
    m_Forbid_Item = overlay->Find("Forbid_Item");
    g_Func::SetGOActive(m_Btn_CancelAutoFight, false);
    HideChoosePanel();
    g_Func::SetGOActive(m_Btn_ExitGuest, false);
    RefreshForbit();
}

void CFightUI::RefreshForbit() { g_Func::SetGOActive(m_Forbid_Item, CommandRules::FieldForbidsItems()); }

// --- Whose turn it is

void CFightUI::ResetChoose() {
    if (!m_PlayerFighter) return;
    // The units are renewed before ShowChoosePanel below, which asks CanChoose about their choice
    // and their death.
    for (const auto unit : m_FightPool) {
        if (!unit) continue;
        unit->ResetChoose();
        unit->CheckDead();
    }
    // Who has chosen before, and is in a hurry, taps where the commands will be: on nothing yet, or a figure.
    const auto tapped = WidgetEvents::LastTapped();
    if (!m_PlayerFighter->IsFirstFight && (!tapped || tapped->Get<CFightRoleAction>()))
        WidgetEvents::LetTapAgain();
    HideAllArrow();
    m_CurrentChooseFighter = nullptr;  // on a line that had stalled, the last round may end in the same frame
    ShowChoosePanel();
}

void CFightUI::GetNextChooseFighter() {
    // The player's own unit comes first, then the first pet in the pool that can still choose. If
    // neither is left this stays null, which ShowChoosePanel takes as the end of choosing.
    m_CurrentChooseFighter = nullptr;
    const auto me = QZ::InGamePlayer();
    if (!m_PlayerFighter || !me) return;
    const auto isOwnPet = [&](Ref<CFightUnit> unit) {
        const auto fighter = unit ? unit->Info() : nullptr;
        // A pet must have the player as its master and stand on his side. A fighter of the kind
        // Players must also bear the player's own id, so another player's unit isn't taken for a
        // pet.
        return fighter && me->IsMe(fighter->MasterID) && unit->FightPartyKind() == PlayerPartyKind() &&
               (fighter->HumanKind != E_HumKind::Players || me->IsMe(fighter->PID)) && CanChoose(*unit);
    };
    if (CanChoose(*m_PlayerFighter))
        m_CurrentChooseFighter = m_PlayerFighter;
    else if (const auto pet = std::ranges::find_if(m_FightPool, isOwnPet); pet != m_FightPool.end())
        m_CurrentChooseFighter = *pet;
    else
        return;
    // The bag and the hot keys follow the chooser: 0 stands for the player, and a pet goes by its
    // NPCIdx. An index outside aryFollowNpc falls back to 0 for the hot keys, and the bag gets 0
    // when there is no such follower.
    const int who = IsSettingPlayerAtk() ? 0 : m_CurrentChooseFighter->Info()->NPCIdx;
    const auto chooser = me->GetFollowNpc(who);
    Form<CUI_ItemForm>()->FightInfoPlayer = chooser ? chooser->PosOrder : 0;
    Form<CUI_HotKeyForm>()->ShowHotImg(who < std::ssize(me->aryFollowNpc) ? who : 0);
}

void CFightUI::ShowChoosePanel() {
    // This is the step from one unit to the next, called when a command is complete. Those who
    // watch and replays have nothing to choose, so neither the chooser nor the panel is touched
    // for them.
    if (IsWatching() || Manager<CFightReviewManage>()->IsPlayReview()) return;
    const auto before = m_CurrentChooseFighter;
    GetNextChooseFighter();
    const auto unit = m_CurrentChooseFighter;
    // If the same unit is still to choose, its open list of skills stays.
    if (unit != before) {
        // An open list of skills belongs to the unit before, and so does the second tap on its target.
        if (const auto skills = Form<CUI_BattleSkill>(); skills->Visible()) skills->Disappear();
        for (const auto target : m_FightPool)
            if (const auto figure = target ? target->FightRoleAct() : nullptr)
                WidgetEvents::LetRead(&figure->Object());
    }
    if (!unit) {
        // Nobody is left to choose, so the manager is told that this side is done.
        Manager<CFightManager>()->ChooseOver();
        return HideChoosePanel();
    }
    OnlyShowChoosePanel();
    PlaceChoosePanel();
    // In its first round a unit has no command that could be repeated.
    g_Func::SetGOActive(ButtonOf(m_ChoosePanel, LastChoose), !unit->IsFirstFight);
    // A unit whose turn comes while fighting by itself gets its command here at once; the one that
    // was choosing when this was switched on gets it from SetIsAutoFight.
    if (m_bIsAutoFight) AutoSetSkill();
}

void CFightUI::PlaceChoosePanel() {
    const auto unit = m_CurrentChooseFighter;
    // Goes by the unit's place in the line-up and not by where its figure is at the moment.
    if (unit && m_ChoosePanel)
        m_ChoosePanel->SetPosition(unit->StartPos() + Vec3{0, C_FightChooseUpShift, -1});
}

void CFightUI::OnlyShowChoosePanel() {
    // Shows the commands for the present chooser without looking for the next one. The skill form
    // and CancelCurrentChoose come back through here, so the unit keeps its turn.
    g_Func::SetGOActive(m_ChoosePanel, static_cast<bool>(m_CurrentChooseFighter));
    RefreshCommands();
}

void CFightUI::RefreshCommands() {
    const auto unit = m_CurrentChooseFighter;
    if (!unit) return;
    // One question serves both buttons: C_Skill_Def isn't among the exceptions of IsBeyondBody, so
    // in another body both are off, while striking, grabbing and fleeing stay.
    for (const E_FightChoose command : {SkillAttack, Guard})
        if (const auto button = ButtonOf(m_ChoosePanel, command))
            button->SetUsable(!CommandRules::IsBeyondBody(*unit, gSkillConst::C_Skill_Def));
    // It looks like the command that it gives, also after another one was called off.
    const auto again = ButtonOf(m_ChoosePanel, LastChoose), last = ButtonOf(m_ChoosePanel, unit->LastChoose);
    // A last command without a button leaves the picture as it was.
    if (!again || !last) return;
    again->SetNormalPicture(last->NormalPicture());
    // Comes after the loop above, because a repeated skill or guard takes over the state that was
    // just set there.
    again->SetUsable(last->IsEnabled());
}

// The chooser isn't forgotten, so OnlyShowChoosePanel can bring the same unit's commands back.
void CFightUI::HideChoosePanel() { g_Func::SetGOActive(m_ChoosePanel, false); }

bool CFightUI::IsSettingPlayerAtk() const {
    // The first test is needed: with both of them null the comparison alone would be true.
    return m_CurrentChooseFighter && m_CurrentChooseFighter == m_PlayerFighter;
}

uint16_t CFightUI::GetFighterID() const {
    // 0 means the player, but also that nobody is choosing. Callers that must tell these apart
    // have to look at m_CurrentChooseFighter.
    return m_CurrentChooseFighter ? m_CurrentChooseFighter->NPCID() : 0;
}

bool CFightUI::CheckMadState() const {
    const auto fighter = m_CurrentChooseFighter ? m_CurrentChooseFighter->Info() : nullptr;
    const bool isPet = GetFighterID() != 0;
    // A pet's madness is looked up under its master's id together with the flag for pets, a
    // player's under his own id.
    return fighter && FightStausUI &&
           FightStausUI->IsMadState(isPet ? fighter->MasterID : fighter->PID, isPet);
}

// --- The commands

void CFightUI::OnCommand(E_FightChoose command) {
    const auto unit = m_CurrentChooseFighter;
    if (!unit) return;
    switch (command) {
        case SkillAttack:
            // Opens the list and chooses nothing yet; the command is given when a skill is tapped
            // there.
            return Form<CUI_BattleSkill>()->ShowFor(unit->NPCID());
        case Item:
            if (CommandRules::ForbidsItems()) return Tell(CommandRules::kNoItems);
            return Form<CUI_ItemForm>()->Open();
        case Esacape:
            // The question holds for this unit alone: once another one is choosing, or the screen
            // is gone, its condition is false.
            Ask(
                gString::STR(kAskEscape),
                [screen = Ref(this), unit] {
                    return screen && unit && screen->m_CurrentChooseFighter == unit;
                },
                Callback::To(this, &CFightUI::DoEscape));
            return;
        case LastChoose:
            return RepeatLastCommand();
        case Auto:
            // Comes before the switch, as SetIsAutoFight goes straight on to AutoSetSkill, which
            // gives the unit its actual command.
            unit->DoChoose(Auto);
            return SetIsAutoFight(true);
        default:
            unit->DoChoose(command);
            // Guarding needs no target, so the turn passes on. The other commands that come here
            // wait for a target.
            return command == Guard ? ShowChoosePanel() : ShowTargetArrow();
    }
}

void CFightUI::DoEscape() {
    // Needs a chooser, as it is used without a test. The question in OnCommand has a condition
    // that names the unit.
    m_CurrentChooseFighter->DoChoose(Esacape);
    HideAllArrow();
    ShowChoosePanel();
}

void CFightUI::RepeatLastCommand() {
    const auto unit = m_CurrentChooseFighter;
    // Read before DoChoose is called, since the choice made below may change what the unit
    // remembers, and the rest of the method goes by the old command.
    const E_FightChoose last = unit->LastChoose;
    const COneSkillData& skill = DataMgrs::SkillData->FindOne(unit->ChooseSkillID);
    // A skill goes through SetCurrentFightChoose, which can refuse it. The turn then stays with
    // the unit, and its panel remains for another command.
    if (last != SkillAttack)
        unit->DoChoose(LastChoose);
    else if (!SetCurrentFightChoose(skill.ID))  // the weapon may have broken since
        return;
    if (last == Guard || last == Esacape) return ShowChoosePanel();
    const bool attacks = last == NormalAttack || (last == SkillAttack && CommandRules::IsAttack(skill));
    // Attacks go to the place of the last target, or to another enemy if nobody stands there.
    // Column 0 means that no target is remembered, as columns count from 1. Helping skills,
    // grabbing and items ask for a target again.
    if (attacks && unit->LastChooseCol) return AutoSetTarget(unit->LastChooseCol, unit->LastChooseRow);
    ShowTargetArrow();
}

void CFightUI::CancelCurrentChoose() {
    if (const auto unit = m_CurrentChooseFighter) {
        // Makes the unit eligible for CanChoose again. Its commands then return without a search
        // for the next one, so the turn stays here.
        unit->IsChoosed = false;
        ForgetItem(*unit);
    }
    OnlyShowChoosePanel();
    HideAllArrow();
}

// Each request takes back one step, the uppermost first: the open question, then a form, then the
// choice of a target. With the commands showing it asks whether to flee, and otherwise it tells
// why leaving isn't possible.
void CFightUI::RequestQuit() {
    if (Form<CUI_WarningMsgForm>()->Withdraw(this)) return;  // the question whether to flee
    const auto type = Manager<CFightManager>()->PlayerWarType();
    // This closes the skills or the bag. In a replay it would close that as a whole.
    if (type != E_WarType::War_FightReview && UIHandle::HasCloseOneAppearForm()) return;
    if (ChoosesTarget()) return CancelCurrentChoose();
    if (m_ChoosePanel && m_ChoosePanel->IsSelfActive()) return OnCommand(Esacape);
    // The first reason that holds is told, so the order counts: while training, kTrains comes
    // before kFightsByItself even if both are true. The last one holds in any case, so there is a
    // text for every state.
    Tell(FirstReason(
        {{type == E_WarType::War_Guest, kOnlyWatches},
         {type == E_WarType::War_FightReview, kLooksAgain},
         {CAutoPlayManager::Works(E_AutoFlags::Fight), kTrains},  // the next round would go on by itself
         {m_bIsAutoFight, kFightsByItself},
         {true, kCannotLeave}}));
}

void CFightUI::CurrentFightFlee() {
    HideAllArrow();
    ShowChoosePanel();
}

void CFightUI::SendEquip() {
    if (!m_CurrentChooseFighter) return;
    // The change of equipment uses up the unit's turn. It doesn't pass through DoChoose, so the
    // flag is set here; without it ShowChoosePanel would offer the same unit again.
    m_CurrentChooseFighter->IsChoosed = true;
    Form<CUI_ItemForm>()->Disappear();  // it lies over the next one's commands
    HideAllArrow();
    ShowChoosePanel();
}

void CFightUI::ChangeMember() {
    // Only the player's own unit can do this; on a pet's turn the call does nothing.
    if (!IsSettingPlayerAtk()) return;
    m_PlayerFighter->DoChoose(ChangeMemeber);
    HideAllArrow();
    ShowChoosePanel();
}

// --- Fighting by itself

void CFightUI::SetIsAutoFight(bool automatic) {
    // Setting the same state again mustn't reach AutoSetSkill, which would give the chooser a
    // second command.
    if (automatic == m_bIsAutoFight) return;
    m_bIsAutoFight = automatic;
    g_Func::SetGOActive(m_Btn_CancelAutoFight, automatic);
    // Against a world boss, calling off also ends the going on from one fight to the next.
    if (!automatic && Manager<CFightManager>()->FFWarType() == E_FWSType::FWS_WorldBossFight)
        Manager<CWorldBossManage>()->StopContinuing();
    // The unit that is choosing now gets its command without waiting for the next turn.
    if (automatic) AutoSetSkill();
}

void CFightUI::CancelAutoFight() {
    SetIsAutoFight(false);
    if (CAutoPlayManager::Works(E_AutoFlags::Fight)) Tell(kOnlyThisRound);  // it goes on with the next
}

// Without a rule it repeats what the unit has done to enemies lately and can still do, or else strikes.
void CFightUI::AutoSetSkill() {
    const auto unit = m_CurrentChooseFighter;
    if (!unit) return;
    // The player's own rules come first. If they have dealt with the unit, nothing below may
    // choose for it again.
    if (CAutoPlayManager::Works() && AutoSetToFight(*this)) return;
    const COneSkillData& skill =
        DataMgrs::SkillData->FindOne(Manager<CFightManager>()->GetAutoSkill(unit->Col(), unit->Row()));
    // SetCurrentFightChoose stands last because it makes the choice, while the tests before it
    // only look. It is reached when the unit has the skill, the skill is for enemies, the body
    // allows it and the SP suffice. If anything fails, the unit strikes instead.
    if (!SkillUser::Fighter(unit->NPCID()).Has(skill.ID) || !CommandRules::IsForEnemies(skill) ||
        CommandRules::IsBeyondBody(*unit, skill.ID) || !CommandRules::CanPay(*unit, skill) ||
        !SetCurrentFightChoose(skill.ID)) {
        ForgetItem(*unit);
        unit->DoChoose(NormalAttack);
    }
    // Aims at the other side: a unit on the left starts with column 3, one on the right with
    // column 1, both in row 1.
    AutoSetTarget(unit->FightPartyKind() == E_FightPartyKind::Left ? 3 : 1, 1);
}

// When nobody stands there, the first one in the further
// column of that side takes the place, or in the other.
void CFightUI::AutoSetTarget(int col, int row) {
    HideChoosePanel();
    const auto stands = [&](int c, int r) { return CommandRules::Stands(GetFighter(c, r)); };
    if (stands(col, row)) return SetTarget(col, row);
    // Columns 1 and 2 are one side, 3 and 4 the other. For column 3 the search goes through column
    // 4 from row 1 on and then column 3; for column 2 it goes through 2 and then 1.
    const int first = col < 3 ? 1 : 3;
    for (const int c : {first + 1, first})
        for (int r = 1; r <= C_MaxRow; ++r)
            if (stands(c, r)) return SetTarget(c, r);
    // Nobody stands on that side, so the place that was asked for is passed on unchanged.
    SetTarget(col, row);
}
