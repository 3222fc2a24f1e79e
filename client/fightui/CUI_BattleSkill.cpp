/*
 * Lists the skills of the unit whose turn it is and hands the tapped one to the fight screen.
 * ShowFor notes whether a pet or the player chooses, and OnAppearDo then fills the rows from
 * Listed and the fixed places from Remembered. Both give entries with two flags, for weapon and
 * clothes, which SetSkillSlot turns into a bright slot that chooses the skill or a grey one that
 * tells the reason. While the form is open the panel of commands is hidden; CloseUI brings it
 * back.
 */
#include "client/fightui/CUI_BattleSkill.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/rules/RoleRules.h"
#include "client/base/types/E_WeaponKind.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gSkillConst.h"
#include "client/base/types/gString.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/chars/PlayerRules.h"
#include "client/fight/CFightManager.h"
#include "client/fightui/CFightUI.h"
#include "client/fightui/CommandRules.h"
#include "client/fightui/SkillUser.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widgets/Grid.h"
#include "engine/widgets/ScrollView.h"

using g_Func::GetChildComponent;

namespace {

constexpr float C_OneMoveRange = 20;
constexpr int kIcon = 38;
constexpr int kStrike = 1709336, kMagic = 1709337, kHelp = 1709338;
constexpr int kCost = 1700015, kWrongClothes = 80122, kMad = 80145;
constexpr uint16_t kSkillsOfTheMad[] = {25391, 25394, 25395};

bool IsFirstSkill(uint16_t skill) { return gGameRuleFunc::CheckNewSkill(skill) == gSkillConst::FirstSkill; }
// Clothes matter for first skills alone; other skills pass whatever is worn.
bool WearsClothesFor(uint16_t skill) { return !IsFirstSkill(skill) || gGameRuleFunc::CheckInitialEquip(); }

// Whether it is magic is asked of attacks alone, so a skill that is no attack counts as help
// whatever its AtkKind.
int KindText(const COneSkillData& skill) {
    if (!CommandRules::IsAttack(skill)) return kHelp;
    return CommandRules::IsMagic(skill) ? kMagic : kStrike;
}

bool HasLearned(const Cplayer& player, uint16_t skill) {
    return player.GetSkillLv(skill) > 0 || player.HaveExtraSkill(skill);
}

}  // namespace

void CUI_BattleSkill::ShowFor(uint16_t npc) {
    // Set before anything is drawn, because Listed, Remembered and the names in SetSkillSlot read
    // it. A form that is already open is filled again in place.
    m_npc = npc;
    Visible() && FShowObj() ? OnAppearDo() : Appear();
}

void CUI_BattleSkill::OnCreateDo() {
    for (const char* button : {"Btn_Close", "Btn_X"}) OnClick(button, &CUI_BattleSkill::CloseUI);
    OnClick("Btn_UP", &CUI_BattleSkill::Scroll, -C_OneMoveRange);
    OnClick("Btn_Down", &CUI_BattleSkill::Scroll, C_OneMoveRange);
    m_Scroll_Skills = Child<ScrollView>("Panel_Skills");
    m_Slots = Rows(Child("Panel_Skills/Grid_Skill/Panel_SkillSlot"));
}

void CUI_BattleSkill::OnAppearDo() {
    if (!QZ::InGamePlayer()) return;
    if (const auto screen = CFightUI::Instance()) screen->HideChoosePanel();
    const std::vector<Entry> entries = Listed();
    m_Slots.Fill(static_cast<int>(entries.size()), [&](Ref<SceneObject> slot, int index) {
        slot->SetName("Skill" + std::to_string(entries[index].skill));
        SetSkillSlot(slot, entries[index]);
    });
    // These places are fixed objects numbered from 1, not rows. A place with no remembered skill
    // is hidden and keeps its old content.
    for (int place = 1; place <= gSkillConst::C_MaxCommonSkill; ++place) {
        const auto slot = Child("Panel_MemSkills/Panel_SkillSlot" + std::to_string(place));
        const Entry entry = Remembered(place);
        g_Func::SetGOActive(slot, entry.skill != 0);
        if (slot && entry.skill) SetSkillSlot(slot, entry);
    }
    // The layout follows the filling, when it is settled which rows are in use, and the list goes
    // back to its start last.
    if (const auto grid = Child<Grid>("Grid_Skill")) grid->Layout();
    if (m_Scroll_Skills) m_Scroll_Skills->ToStart();
}

// The unit's own skills come first and those of its equipment after them. Without a weapon that
// counts as one the list is empty. Needs the player in the game, which OnAppearDo has checked.
std::vector<CUI_BattleSkill::Entry> CUI_BattleSkill::Listed() const {
    const Cplayer& player = *QZ::InGamePlayer();
    const SkillUser user = SkillUser::Fighter(m_npc);
    std::vector<Entry> entries;
    if (!SkillUser::IsWeapon(user.Weapon())) return entries;
    const auto add = [&](uint16_t id) {
        const COneSkillData& skill = DataMgrs::SkillData->FindOne(id);
        if (skill.ID == 0 || skill.FightWay == gSkillConst::AtkM_Item) return;
        // A skill that is both the unit's own and given by equipment appears once, at its first
        // place.
        if (std::ranges::count(entries, id, &Entry::skill)) return;
        // A pet's skills are taken as they are. The player must have learned a skill, or it must
        // be a first skill.
        if (m_npc || HasLearned(player, id) || IsFirstSkill(id))
            entries.push_back({id, SkillUser::Suits(user.Weapon(), id), WearsClothesFor(id)});
    };
    if (m_npc)
        std::ranges::for_each(DataMgrs::NpcData->FindOne(m_npc).Skill, add);
    else
        std::ranges::for_each(player.SkillIDList, add, SkillUser::AsShown);
    // The player's ids pass through AsShown before add sees them, so two ids that are shown as the
    // same skill make one row. The equipment's skills are added without that step.
    std::ranges::for_each(user.EquipmentSkills(), add);
    return entries;
}

CUI_BattleSkill::Entry CUI_BattleSkill::Remembered(int place) const {
    const auto fight = Manager<CFightManager>();
    // Both flags keep their default here, so a pet's remembered skill can be grey only through
    // madness.
    if (m_npc) return {fight->GetFNPCMemSkill(m_npc, place)};
    const uint16_t skill = SkillUser::AsShown(fight->GetMemSkill(place));
    const bool suits = SkillUser::Suits(SkillUser::Player().Weapon(), skill);
    // For a learned skill the weapon alone decides, and the flag for clothes stays true. What
    // follows is for skills that aren't learned: with a suitable weapon a first skill stays
    // usable, and another turns grey with the clothes as the reason.
    if (HasLearned(*QZ::InGamePlayer(), skill)) return {skill, suits};
    // It may have come with equipment that has been taken off since.
    return suits ? Entry{skill, IsFirstSkill(skill), IsFirstSkill(skill)}
                 : Entry{skill, false, WearsClothesFor(skill)};
}

void CUI_BattleSkill::SetSkillSlot(Ref<SceneObject> slot, const Entry& entry) {
    const auto screen = CFightUI::Instance();
    // Madness greys even suitable skills, except the three in kSkillsOfTheMad. It is asked of the
    // unit that is choosing now.
    const bool tooMad =
        screen && screen->CheckMadState() && !std::ranges::count(kSkillsOfTheMad, entry.skill);
    const bool usable = entry.bIsColor && !tooMad;
    ShowSkillIcon(GetChildComponent<Sprite>(slot, "Icon_Skill"), entry.skill, usable, kIcon);
    g_Func::SetLabelShow(GetChildComponent<Label>(slot, "Label_SkillName"),
                         SkillUser::Fighter(m_npc).NameOf(entry.skill));
    const COneSkillData& skill = DataMgrs::SkillData->FindOne(entry.skill);
    g_Func::SetLabelShow(GetChildComponent<Label>(slot, "Label_SP"), gString::STR(kCost, skill.ReduceSP));
    g_Func::SetLabelShow(GetChildComponent<Label>(slot, "Label_Kind"), gString::STR(KindText(skill)));
    // Counts for grey slots only. Clothes are named before madness and madness before the weapon,
    // so a skill with several obstacles tells the first of them.
    const int why = !entry.bEquipTorF ? kWrongClothes : tooMad ? kMad : CommandRules::kUnsuitable;
    // Slots are used again for other skills, so each filling replaces the handler. The reason is
    // captured by value, since the tap comes long after this call has ended.
    slot->GetOrAdd<Button>()->onClick.Set(
        usable ? Callback::To(this, &CUI_BattleSkill::OnClickSkill, entry.skill)
               : Callback::Do(this, [why] { Tell(why); }));
}

void CUI_BattleSkill::OnClickSkill(uint16_t skill) {
    if (const auto screen = CFightUI::Instance()) screen->SetCurrentFightChoose(skill);
}

void CUI_BattleSkill::Scroll(float units) {
    if (m_Scroll_Skills) m_Scroll_Skills->Scroll({0, units});
}

void CUI_BattleSkill::CloseUI() {
    // Shows the commands of the same unit again; no turn is passed on.
    if (const auto screen = CFightUI::Instance()) screen->OnlyShowChoosePanel();
    Disappear();
}
