// The fight screen once a command is chosen: with which skill or item, whom it may aim at, and sending it.
#include "client/base/app/Managers.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CMotionDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/data/Lookups.h"
#include "client/base/rules/FightRules.h"
#include "client/base/rules/RoleRules.h"
#include "client/base/types/E_HumKind.h"
#include "client/base/types/E_WeaponKind.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gSkillConst.h"
#include "client/base/types/gString.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/fight/CFightManager.h"
#include "client/fight/CFightUnit.h"
#include "client/fightui/CFightUI.h"
#include "client/fightui/CUI_BattleSkill.h"
#include "client/fightui/CommandRules.h"
#include "client/fightui/SkillUser.h"
#include "client/items/CThingManage.h"
#include "engine/input/WidgetEvents.h"

using namespace gSkillConst;

namespace {

// Takes a fighter's command from the choice to the sending. SetCurrentFightChoose and
// SetCurrentUseItem check a skill or an item and write it into the fighter who chooses;
// GetCurrentChooseID reduces that record to one skill id. ShowTargetArrow, HoverFightUnit and
// SetTarget all read this id, so the arrows, the marked area and the sent command agree. The
// choice must be written before SetTarget runs, which checks the target, sends, and brings the
// commands back.
constexpr int kSkillName = 1700001, kWrongWeapon = 1400335, kNotInFights = 60046, kNoSuchSkill = 60047;
constexpr int kForgotten = 72121;

// Slots and ids count from 1, so the zeros that ForgetItem writes mean no item.
bool HasItem(const CFightUnit& unit) { return unit.ChooseItemIdx >= 1 && unit.ChooseItemId >= 1; }

bool IsOfKind(const CFightUnit& unit, E_HumKind kind) {
    return Manager<CFightManager>()->GetFighterHumKind(unit.Col(), unit.Row()) == kind;
}

// Nobody chooses now. Who only watches is told so. A fighter sees it, and his turn may come any moment.
void RefuseChoice() {
    constexpr int kOnlyWatches = 1709360;
    if (Manager<CFightManager>()->PlayerWarType() == E_WarType::War_Guest) return Tell(kOnlyWatches);
    WidgetEvents::LetTapAgain();
}

}  // namespace

// --- With what

uint16_t CFightUI::GetCurrentChooseID() const {
    // An item comes before LastChoose because SetCurrentUseItem leaves LastChoose as it was. The
    // result 0 stands both for a plain attack and for nothing chosen yet.
    const auto unit = m_CurrentChooseFighter;
    if (!unit || !unit->IsChoosed) return 0;
    if (HasItem(*unit)) return unit->ItemSkillID;
    if (unit->LastChoose == E_FightChoose::Grab) return C_Skill_Catch;
    return unit->LastChoose == E_FightChoose::SkillAttack ? unit->ChooseSkillID : 0;
}

// Every refusal comes before the first write, so on false the earlier choice still holds, even a
// chosen item.
bool CFightUI::SetCurrentFightChoose(uint16_t id) {
    const auto unit = m_CurrentChooseFighter;
    if (!unit) return false;
    const auto refuse = [](const std::string& why) {
        Tell(why);
        return false;
    };
    const COneSkillData& skill = SkillOf(id);
    // A plain attack skips the checks of body, weapon and needed items, but not the one of its
    // cost.
    const bool isPlain = id == 0 || id == C_Skill_Hand;
    if (!isPlain) {
        if (skill.ID == 0) return false;
        if (CommandRules::IsBeyondBody(*unit, id)) return refuse(gString::STR(CommandRules::kNotInThisBody));
        const SkillUser user = SkillUser::Fighter(unit->NPCID());
        // A broken weapon counts as an empty hand, so only skills that suit the bare hand pass.
        if (!SkillUser::Suits(user.IsWeaponBroken() ? E_WeaponKind::Empty : user.Weapon(), id))
            return refuse(gString::STR(kWrongWeapon, skill.Name.Str()));
        if (const int missing = CFightManager::MissingSkillItemText(id)) return refuse(gString::STR(missing));
    }
    if (!IsOfKind(*unit, E_HumKind::Divide) && !CommandRules::CanPay(*unit, skill))
        return refuse(gString::STR(CommandRules::kTooTired));
    ForgetItem(*unit);                       // a hot key may come after an item was chosen
    if (!isPlain) unit->ChooseSkillID = id;  // else the one before may still be given again
    // A plain attack with nothing chosen yet is not recorded here: GetCurrentChooseID gives 0
    // anyway, and SetTarget calls DoChoose once it is sent.
    if (!isPlain || unit->IsChoosed)
        unit->DoChoose(isPlain ? E_FightChoose::NormalAttack : E_FightChoose::SkillAttack);
    ShowTargetArrow();
    return true;
}

void CFightUI::UseSkillKey(uint16_t id) {
    constexpr uint16_t kForgottenToo[] = {C_Skill_WordWindy, C_Skill_WordEarth, C_Skill_WordWater,
                                          C_Skill_FaceHit1, C_Skill_WordFire};
    const auto unit = m_CurrentChooseFighter;
    if (!unit) return RefuseChoice();
    // A forgetful fighter keeps only the unforgettable skills, and the five listed above are
    // refused even if they count as such.
    if (CommandRules::IsForgetful(*unit) &&
        (!CommandRules::IsUnforgettable(SkillOf(id)) || std::ranges::count(kForgottenToo, id)))
        return Tell(kForgotten);
    if (gGameRuleFunc::isFirstSkill(id) && !SkillUser::Player().MayUse(id))
        return Tell(CommandRules::kUnsuitable);
    // A skill for oneself needs no tap: it is aimed at the fighter's own place at once. SetTarget
    // reads the recorded choice, so it may run only after SetCurrentFightChoose has succeeded.
    if (SetCurrentFightChoose(id == C_Skill_Hand ? 0 : SkillUser::AsShown(id)) &&
        DataMgrs::SkillData->IsOnlyUseOnMySelf(id))
        SetTarget(unit->Col(), unit->Row());
}

void CFightUI::SetCurrentUseItem(int itemIdx, uint16_t itemID, uint8_t source) {
    const auto unit = m_CurrentChooseFighter;
    const COneItemData& item = Items().GetOneItem(itemID);
    if (!unit) return RefuseChoice();
    if (item.ID == 0) return;
    // This skill stands for the plain use of an item; a battle item replaces it below with the
    // skill it links to.
    uint16_t skill =
        unit->NPCID() == 0 || IsOfKind(*unit, E_HumKind::Divide) ? C_Skill_UseItem : C_Skill_MoUseItem;
    if (Items().IsBattleItem(itemID)) {
        skill = item.SkillLink;
        if (SkillOf(skill).ID == 0) return Tell(kNoSuchSkill);
        // A skill without a single motion step can't be played in a fight, so its item is refused
        // before anything is written.
        if (CMotionDataManager::FindOneData(skill).StepCount() == 0) return Tell(kNotInFights);
    }
    unit->ChooseItemIdx = itemIdx;
    unit->ChooseItemId = itemID;
    // Source 0 means the bag: only then does SetTarget look the slot up again.
    unit->byUseItemSource = source;
    unit->ItemSkillID = skill;
    unit->IsChoosed = true;
    ShowTargetArrow();
}

// IsChoosed and LastChoose stay, so GetCurrentChooseID falls back to the command given before the
// item.
void CFightUI::ForgetItem(CFightUnit& unit) {
    unit.ChooseItemIdx = unit.ChooseItemId = unit.ItemSkillID = unit.byUseItemSource = 0;
}

// Only answers, without a message or a change to the choice.
bool CFightUI::SkillUseCheck(uint16_t id, int col, int row, int targetCol, int targetRow) const {
    const auto chooser = m_CurrentChooseFighter, caster = GetFighter(col, row);
    const COneSkillData& skill = SkillOf(id);
    if (!chooser || !caster || skill.ID == 0 || CommandRules::IsBeyondBody(*chooser, id) ||
        !SkillUser::Fighter(chooser->NPCID()).Has(id))
        return false;
    // These two need no target, so they pass before one is looked up.
    if (id == C_Skill_Def || id == C_Skill_Esc) return true;
    const auto target = GetFighter(targetCol, targetRow);
    // A target that already has the state of this skill is refused, so it isn't cast twice.
    if (!target || target->Statuses.HasState(id)) return false;
    if (CommandRules::IsForgetful(*caster) && !CommandRules::IsUnforgettable(skill)) return false;
    const auto whom = static_cast<E_TargetType>(skill.TargetKind);
    // On the caster himself only OnlyPartner is refused, on anybody else only Me. Other target
    // kinds pass here, whichever side the target is on.
    return whom != (target == caster ? E_TargetType::OnlyPartner : E_TargetType::Me);
}

// --- To whom

// The arrows take the place of the commands, and of the list of skills, which would bring those back.
void CFightUI::ShowTargetArrow() {
    using CommandRules::Mark;
    HideChoosePanel();
    Form<CUI_BattleSkill>()->Disappear();
    HideAllArrow();
    // Must be set by now, since it is used below without a check; both methods that record a
    // choice have made sure of it.
    const auto chooser = m_CurrentChooseFighter;
    const uint16_t id = GetCurrentChooseID();
    g_Func::SetLabelShow(
        m_Label_SkillName,
        id ? gString::STR(kSkillName, SkillUser::Fighter(chooser->NPCID()).NameOf(id)) : std::string());
    // Has to follow HideAllArrow, which switches this panel off. ChoosesTarget takes the panel as
    // the sign that a target is awaited.
    g_Func::SetGOActive(m_Panel_SkillInfo, true);
    for (const auto unit : m_FightPool) {
        if (!unit) continue;
        // Touch and arrow are set apart: Barred alone blocks the tap, while an arrow needs Enemy
        // or Friend.
        const Mark mark = CommandRules::MarkOf(*chooser, SkillOf(id), *unit);
        unit->SetTouch(mark != Mark::Barred);
        unit->ShowArrow(mark == Mark::Enemy || mark == Mark::Friend, mark == Mark::Enemy);
    }
}

void CFightUI::HideAllArrow() {
    HideAllYellowArrow();
    g_Func::SetGOActive(m_Panel_SkillInfo, false);
    for (const auto unit : m_FightPool) {
        if (!unit) continue;
        unit->ShowArrow(false, false);
        // Undoes the block that ShowTargetArrow puts on barred fighters; without it they would
        // stay deaf to taps.
        unit->SetTouch(true);
    }
}

bool CFightUI::ChoosesTarget() const { return m_Panel_SkillInfo && m_Panel_SkillInfo->IsSelfActive(); }

void CFightUI::HideAllYellowArrow() {
    m_pressed = nullptr;
    for (const auto unit : m_FightPool)
        if (unit) unit->ShowYellowArrow(false);
}

void CFightUI::HoverFightUnit(int col, int row) {
    const auto pressed = GetFighter(col, row);
    if (!m_CurrentChooseFighter || !pressed || !pressed->IsShowArrow()) return;
    // Comes before m_pressed is set, because it clears that too.
    HideAllYellowArrow();
    m_pressed = pressed;
    const int area = SkillUser::Fighter(GetFighterID()).AreaOf(GetCurrentChooseID());
    // The pressed fighter is marked in any case, the others only if they stand and lie in the area
    // around him.
    for (const auto unit : m_FightPool)
        if (unit == pressed || (CommandRules::Stands(unit) &&
                                gGameRuleFunc::IsInSkillArea(area, col, row, unit->Col(), unit->Row())))
            unit->ShowYellowArrow(true);
}

void CFightUI::SetTarget(int col, int row) {
    const auto fight = Manager<CFightManager>();
    const auto unit = m_CurrentChooseFighter, target = GetFighter(col, row);
    // Once the time to choose has run out, nothing is sent and the screen stays as it is.
    if (fight->CountDownTime() <= 0) return;
    HideAllYellowArrow();
    if (!target) return Tell(CommandRules::kWrongTarget);
    if (unit) {
        const uint16_t id = GetCurrentChooseID();
        // 0 means allowed. On a refusal the arrows stay, so another target can be tapped.
        if (const int why = CommandRules::WhyNotTarget(*unit, SkillOf(id), *target)) return Tell(why);
        if (HasItem(*unit)) {
            int slot = unit->ChooseItemIdx;
            // If the item was chosen in slot 5 and now lies in slot 9, slot 5 holds another id and
            // the search gives 9. With none left it gives 0, and the choice is cancelled.
            if (!unit->byUseItemSource && CThingManage::IdAt(slot) != unit->ChooseItemId)
                slot = CThingManage::FindFree(unit->ChooseItemId);  // it was moved in the bag since
            if (!slot) return CancelCurrentChoose();
            fight->SendUseItem(unit->Col(), unit->Row(), target->Col(), target->Row(), slot,
                               unit->ChooseItemId, unit->byUseItemSource);
            // Only after the sending, which still reads these fields.
            ForgetItem(*unit);
        } else {
            // Only attacks are remembered as the last target, so a healing or helping skill
            // doesn't overwrite it.
            if (id == 0 || CommandRules::IsAttack(SkillOf(id))) {
                unit->LastChooseCol = target->Col();
                unit->LastChooseRow = target->Row();
            }
            fight->SendAttack(unit->Col(), unit->Row(), target->Col(), target->Row(), id);
            if (!unit->IsChoosed) unit->DoChoose(E_FightChoose::NormalAttack);
        }
    }
    HideAllArrow();
    ShowChoosePanel();
}
