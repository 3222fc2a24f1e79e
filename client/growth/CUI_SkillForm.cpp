/*
 * Lists the skills of the player or a pet by tab, explains the one tapped, and puts skills on hot
 * keys by button or by dragging; one more tab shows the player's skill tree. The role, the tab and
 * the chosen skill are shared by all the drawing methods. Each frame OnFrame builds the entries
 * anew and redraws when they, the pet, the tab or the element differ from the last drawing, while
 * ChangeTabs forces a drawing at once. Opened through AppearToPick, the form also hands each
 * tapped skill to the given action until it is hidden.
 */
#include "client/growth/CUI_SkillForm.h"

#include <algorithm>

#include "client/actions/CFollowNpc.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/data/Lookups.h"
#include "client/base/rules/LevelRules.h"
#include "client/base/rules/RoleRules.h"
#include "client/base/types/Format.h"
#include "client/base/types/GBig5Fun.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gSkillConst.h"
#include "client/base/types/gString.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/FormHelpers.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/MainButton.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/fightui/CommandRules.h"
#include "client/fightui/SkillUser.h"
#include "client/hud/CUI_HotKeyForm.h"
#include "client/items/forms/HotKeyStrip.h"
#include "engine/draw/Sprite.h"
#include "engine/input/EventTrigger.h"
#include "engine/text/Label.h"
#include "engine/widgets/DragItem.h"
#include "engine/widgets/Grid.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Toggle.h"

using namespace gSkillConst;
using g_Func::GetChildComponent;
using g_Func::SetGOActive;
using g_Func::SetLabelShow;
using gString::STR;
using E_Tabs = CUI_SkillForm::E_Tabs;

namespace {

const MainButton<CUI_SkillForm> kButton("Btn_BackGround_2/Btn_2");

constexpr int kRoles = 5, kListIcon = 40, kNodeIcon = 32, kDarkness = 5;
constexpr int kPlainAttack = 80239, kGuarding = 20020, kMastered = 80236;
constexpr uint16_t kSkillOfLevel100 = 25385;

constexpr std::pair<const char*, E_Tabs> kTabs[] = {{"TabPhy", E_Tabs::Physic},
                                                    {"TabMag", E_Tabs::Magic},
                                                    {"TabAssis", E_Tabs::Assist},
                                                    {"TabLife", E_Tabs::Life},
                                                    {"TabExpla", E_Tabs::Expla}};
constexpr const char* kWeaponMarks[] = {"Spr_WeaponSword", "Spr_WeaponFist", "Spr_WeaponScepter",
                                        "Spr_WeaponBow", "Spr_WeaponBullet"};

bool IsCommand(uint16_t id) { return id == C_Skill_Hand || id == C_Skill_Def; }

// What the player has learned is sorted a little differently from what pets and equipment bring.
E_Tabs TabOf(const COneSkillData& skill, bool learned) {
    constexpr uint16_t kAssisting[] = {C_Skill_WordWindy, C_Skill_WordEarth, C_Skill_WordWater,
                                       C_Skill_Sawel,     C_Skill_WordFire,  C_Skill_FaceHit1};
    const int way = skill.FightWay;
    // Must come first, since it overrides the fight way: a listed skill with the way AtkM_am goes
    // under Assist when learned, but under Magic when a pet or equipment brings it.
    if (learned && (std::ranges::count(kAssisting, skill.ID) || way == AtkM_RState || way == AtkM_RState2))
        return E_Tabs::Assist;
    if (way == AtkM_ja) return E_Tabs::Physic;
    if (way == AtkM_am) return E_Tabs::Magic;
    if (way == AtkM_Item) return E_Tabs::Life;
    // The ranges rely on the numeric order of the AtkM values. A skill that fits nowhere gets
    // None, which no tab button chooses, so the lists leave it out.
    const bool assists = (way >= AtkM_sm && way <= AtkM_divide) ||
                         (way >= AtkM_AddHPSP && way <= AtkM_AttUp && way != AtkM_Spec);
    return assists ? E_Tabs::Assist : E_Tabs::None;
}

int KindText(const COneSkillData& skill) {
    constexpr int kPhysical = 80233, kMagic = 80238, kPassive = 80235, kAssisting = 80237;
    // Attacks are told apart before the fight way is looked at, so AtkM_Item means passive only
    // for a skill that is no attack.
    if (CommandRules::IsAttack(skill)) return CommandRules::IsMagic(skill) ? kMagic : kPhysical;
    return skill.FightWay == AtkM_Item ? kPassive : kAssisting;
}

// Of the way to the next level.
float Proficiency(const rdSkillInfo& learned) {
    if (learned.Lv == 0) return 0;
    // Exp counts on from level to level, so the start of the present level is taken off. If level
    // 3 needs 300 and level 4 needs 500, then 350 at level 3 gives 50 of 200, or 0.25. Level 1
    // starts from 0.
    const int from = learned.Lv > 1 ? gGameRuleFunc::GetSkillLvNeedExp(learned.Lv) : 0;
    return Clamp01(FillOf(learned.Exp - from, gGameRuleFunc::GetSkillLvNeedExp(learned.Lv + 1) - from));
}

// Never a hundred, which would look as if it were mastered.
std::string PercentText(float part) {
    if (part == 0) return "0.00%";
    const int hundredths = RoundEven(part * 10000);
    // A part of 0.1234 gives 1234 hundredths and "12.34%", while 0.25 gives "25%" because {:g}
    // drops trailing zeros. What rounds up to 10000 shows "99%".
    return fmt::format("{:g}%", hundredths >= 10000 ? 99.0 : hundredths / 100.0);
}

const SkillTree& TreeOfPlayer() {
    const size_t element = QZ::InGamePlayer()->Element;
    // An element beyond the table falls back to the first tree. There must be a player, as callers
    // get no check here.
    return SkillTreeData[element < SkillTreeData.size() ? element : 0];
}

}  // namespace

void CUI_SkillForm::OnCreateDo() {
    for (const auto& [name, tab] : kTabs)
        if (const auto button = Child(name))
            button->GetOrAdd<EventTrigger>()->onClick.Set(
                Callback::To(this, &CUI_SkillForm::ChangeTabs, tab));
    OnClick("Btn_Close1", &CUI_SkillForm::Disappear);
    // Going back is a step of 4 instead of -1, so the remainder in ChangeRole cannot become
    // negative: from role 2, (2 + 4) % 5 is 1.
    OnClick("Btn_PreRole", &CUI_SkillForm::ChangeRole, kRoles - 1);
    OnClick("Btn_NextRole", &CUI_SkillForm::ChangeRole, 1);
    for (const char* arrow : {"Btn_PreRole", "Btn_NextRole"})
        DimUnless::On(Child(arrow),
                      [] { return QZ::InGamePlayer() && QZ::InGamePlayer()->FollowNpcNum > 0; });
    OnClick("Btn_SetHotkey", &CUI_SkillForm::SetSkillHotKey);
    m_list = Rows(Child("basicSpell1"));
    m_tree = Rows(Child("TreeSprite"));
    m_strip = Child<HotKeyStrip>("HotKeyStrip");
    m_shown = {};
    // When the form was opened to pick, the role is left alone, as AppearToPick sets it itself
    // after Appear.
    if (!m_pick.Target()) m_byNowHumIdx = 0;
    ChangeTabs(E_Tabs::Physic);
}

void CUI_SkillForm::AppearToPick(int role, Action<uint16_t> pick) {
    // Set before Appear, because the drawing asks it which hint to show. The tab is likewise
    // corrected before ShowRole, which draws with it.
    m_pick = std::move(pick);
    Appear();
    if (UITabs == E_Tabs::Expla) UITabs = E_Tabs::Physic;  // the tree only explains
    ShowRole(role);
}

void CUI_SkillForm::AfterShowStateChange() {
    if (Visible()) return;
    // Otherwise a later plain opening would still hand its taps to the old action. This can run
    // while that action is being called, which is why TapSkill calls a copy.
    m_pick = {};
    m_shown = {};
}

// It follows what is learned and worn, and goes back to the player when the pet leaves.
void CUI_SkillForm::OnFrame() {
    const auto player = QZ::InGamePlayer();
    if (!Visible() || !player || !FShowObj()) return;
    const auto pet = PetAt(m_byNowHumIdx);
    // Must happen before Listed, whose User would otherwise be made from a pet that is not there.
    if (!pet) m_byNowHumIdx = 0;
    SetLabelShow(Child<Label>("Lab_RoleName"), (pet ? pet->Name : player->Name).Shown());
    const std::vector<Entry> entries = Listed();
    // The pet itself is compared too, so changing between two pets with equal skills still
    // redraws.
    if (!m_shown.Changed(pet, UITabs, player->Element, entries)) return;
    SetGOActive(Child("ListPart"), UITabs != E_Tabs::Expla);
    SetGOActive(Child("ExplanationPart"), UITabs == E_Tabs::Expla);
    // ShowList and AddSkillTree both append to the marks, so those of the last drawing have to go
    // first.
    m_marks.clear();
    UITabs == E_Tabs::Expla ? AddSkillTree() : ShowList(entries);
}

Ref<CFollowNpc> CUI_SkillForm::PetAt(int index) const {
    const auto player = QZ::InGamePlayer();
    // Index 0 is the player and gives null here, as does a pet record whose ID is 0. Callers take
    // null to mean the player.
    const auto pet = player && index >= 1 && index < kRoles ? player->aryFollowNpc[index] : nullptr;
    return pet && pet->ID ? pet : nullptr;
}

SkillUser CUI_SkillForm::User() const {
    return m_byNowHumIdx ? SkillUser::Pet(PetAt(m_byNowHumIdx)) : SkillUser::Player();
}

void CUI_SkillForm::ShowRole(int index) {
    m_byNowHumIdx = index;
    ChangeTabs(UITabs);
}

void CUI_SkillForm::ChangeRole(int step) {
    int index = m_byNowHumIdx;
    // Skips places without a pet. It ends at the player at the latest, since steps of 1 and 4 both
    // reach 0 within five rounds.
    do index = (index + step) % kRoles;
    while (index != 0 && !PetAt(index));
    ShowRole(index);
}

void CUI_SkillForm::ChangeTabs(E_Tabs chosen) {
    UITabs = chosen;
    m_HotSetId = 0;
    // Makes OnFrame draw even if nothing differs. The grid is laid out and scrolled to its start
    // only after that, when the new rows are in it.
    m_shown = {};
    for (const auto& [name, tab] : kTabs)
        if (const auto toggle = Child<Toggle>(name)) toggle->SetSilently(tab == chosen);
    OnFrame();
    if (const auto grid = Child<Grid>("Scroll View/Grid")) grid->Layout();
    if (const auto scroll = Child<ScrollView>("Scroll View")) scroll->ToStart();
}

// --- The lists

// For the tree, all that the player has learned.
std::vector<CUI_SkillForm::Entry> CUI_SkillForm::Listed() const {
    const SkillUser user = User();
    std::vector<Entry> entries;
    // The two commands need no learning, so they head this list for player and pets alike, at
    // level 1.
    if (UITabs == E_Tabs::Physic)
        entries = {{C_Skill_Hand, 1, STR(kPlainAttack)}, {C_Skill_Def, 1, user.NameOf(C_Skill_Def)}};
    const auto add = [&](uint16_t skill, int level, bool learned) {
        // The first source of a skill wins: one that is already in the list keeps its level when
        // equipment brings it again at level 1. For the tree these entries are not drawn, but they
        // make OnFrame notice when something is learned.
        if ((UITabs == E_Tabs::Expla ? learned : TabOf(SkillOf(skill), learned) == UITabs) &&
            !std::ranges::count(entries, skill, &Entry::skill))
            entries.push_back({skill, level, user.NameOf(skill)});
    };
    if (const auto pet = PetAt(m_byNowHumIdx)) {
        const auto& innate = DataMgrs::NpcData->FindOne(pet->ID).Skill;
        // Place 0 is not used. The pet's own levels lie at the same places as the skills of its
        // kind. Unlike the player's, these are listed even at level 0.
        for (size_t place = 1; place < innate.size(); ++place)
            add(innate[place], pet->Skills[place].Lv, false);
    } else {
        const auto& skills = QZ::InGamePlayer()->Skill;
        for (int key = 1; key <= MaxPlayerSkill; ++key)
            if (skills[key].Lv)
                add(SkillUser::AsShown(DataMgrs::SkillData->FindIdByKey(key)), skills[key].Lv, true);
    }
    for (const uint16_t skill : user.EquipmentSkills()) add(skill, 1, false);
    return entries;
}

void CUI_SkillForm::ShowList(const std::vector<Entry>& entries) {
    SetGOActive(Child("Lab_NoSkills"), entries.empty());
    // Rows may be filled more than once, so components are got or added, and handlers are set anew
    // for the skill that the row now stands for.
    m_list.Fill(static_cast<int>(entries.size()), [&](Ref<SceneObject> row, int index) {
        const auto& [skill, level, name] = entries[index];
        const Callback tap = Callback::To(this, &CUI_SkillForm::TapSkill, skill);
        row->SetName(std::to_string(skill));
        row->GetOrAdd<Button>()->onClick.Set(tap);
        m_marks.emplace_back(skill, row->Child("Select"));
        SetLabelShow(GetChildComponent<Label>(row, "Name"), name);
        SetLabelShow(GetChildComponent<Label>(row, "Lv"), std::to_string(level));
        SetLabelShow(GetChildComponent<Label>(row, "SpCost"),
                     IsCommand(skill) ? "" : Format("{0} sp", SkillOf(skill).ReduceSP));
        const auto icon = row->Child("Icon");
        // Leaves this row only; the others are still filled.
        if (!icon) return;
        ShowSkillIcon(icon->Get<Sprite>(), skill, /*bright=*/true, kListIcon);
        icon->GetOrAdd<EventTrigger>()->onClick.Set(tap);
        const auto drag = icon->GetOrAdd<DragItem>();
        drag->onDragStart.Set(Callback::To(this, &CUI_SkillForm::onDragStart, drag));
        drag->onDragEnd.Set(Callback::To(this, &CUI_SkillForm::onDragEnd, drag, skill));
    });
    // Keeps the chosen skill over a redraw if it is still listed, and otherwise clears the
    // details. It needs the marks that were just collected.
    ShowCmmonSkillInfo(std::ranges::count(entries, m_HotSetId, &Entry::skill) ? m_HotSetId : 0);
}

void CUI_SkillForm::TapSkill(uint16_t id) {
    ShowCmmonSkillInfo(id);
    const auto pick = m_pick;  // it may close the form
    pick(id);
}

// An ID of 0 means no choice: only a hint is shown, a different one when the form was opened to
// pick. The two commands have a name and a text but no details.
void CUI_SkillForm::ShowCmmonSkillInfo(uint16_t id) {
    m_HotSetId = id;
    for (const auto& [skill, mark] : m_marks) SetGOActive(mark, skill == id);
    const bool picks = m_pick.Target() != nullptr;
    SetGOActive(Child("Lab_Hint"), id == 0 && !picks);
    SetGOActive(Child("Lab_PickHint"), id == 0 && picks);
    SetGOActive(Child("Chosen"), id != 0);
    SetGOActive(Child("Details"), id != 0 && !IsCommand(id));
    if (id == 0) return;
    ShowSkillIcon(Child<Sprite>("Chosen/Icon"), id, /*bright=*/true, kListIcon);
    SetLabelShow(Child<Label>("Lab_SkillName"), User().NameOf(id));
    SetLabelShow(Child<Label>("Lab_SkillExpl"),
                 IsCommand(id) ? STR(id == C_Skill_Def ? kGuarding : kPlainAttack) : SkillOf(id).Desc.Str());

    const auto pet = PetAt(m_byNowHumIdx);
    // For the player, all skills that isFirstSkill accepts share the record of FirstSkill, which
    // gives the level, progress and limit. Icon, name, type and text still come from the tapped
    // one.
    const COneSkillData& skill = SkillOf(!pet && gGameRuleFunc::isFirstSkill(id) ? +FirstSkill : id);
    const auto& ofPlayer = QZ::InGamePlayer()->Skill;
    // The player's records are ordered by the skill's key, the pet's by the place that
    // FindNpcSkill gives. A key beyond the player's table reads entry 0.
    const rdSkillInfo& learned = pet ? pet->Skills.at(DataMgrs::NpcData->FindNpcSkill(pet->ID, id))
                                     : ofPlayer[skill.Key < ofPlayer.size() ? skill.Key : 0];
    // The level must not be 0, or an unlearned skill with a limit of 0 would count as mastered.
    const bool mastered = learned.Lv != 0 && learned.Lv == skill.LvLimit;
    SetLabelShow(Child<Label>("Lab_SkillLv"), std::to_string(learned.Lv));
    SetLabelShow(Child<Label>("Lab_SkillType"), STR(KindText(SkillOf(id))));
    SetLabelShow(Child<Label>("Lab_SkillProficient"),
                 mastered ? STR(kMastered) : PercentText(Proficiency(learned)));
    SetFill(Child<Sprite>("Bar_Proficient"), mastered ? 1 : Proficiency(learned));
    const auto weapons = SkillUser::WeaponsFor(id);
    // Weapon kinds count from 1 and the marks from 0, so kind 1 belongs to the first mark. A kind
    // beyond the skill's own table is shown as not fitting.
    for (size_t kind = 1; kind <= std::size(kWeaponMarks); ++kind)
        SetGOActive(Child(kWeaponMarks[kind - 1]), kind < weapons.size() && weapons[kind] == 1);
}

void CUI_SkillForm::SetSkillHotKey() {
    if (m_strip && m_HotSetId) m_strip->SetHotKey({m_HotSetId, E_HotKeyKind::HotKey_Skill});
}

// Out of the list, which would cut it off.
void CUI_SkillForm::onDragStart(Ref<DragItem> icon) {
    if (const auto above = Child("PanelForDrag"); above && icon->Dragged())
        icon->Dragged()->SetParent(above, SceneObject::Keep::World);
}

void CUI_SkillForm::onDragEnd(Ref<DragItem> icon, uint16_t skill) {
    if (!m_strip) return;
    m_strip->ResetHotGridInfo();
    // A drop for which KeyOf gives 0 sets nothing.
    if (const int key = m_strip->KeyOf(icon->Target()))
        Form<CUI_HotKeyForm>()->SetHotKey({skill, E_HotKeyKind::HotKey_Skill}, key);
}

// --- The tree

void CUI_SkillForm::AddSkillTree() {
    const Cplayer& player = *QZ::InGamePlayer();
    const SkillTree& tree = TreeOfPlayer();
    // Counts the entries with a skill and then reads that many from the start, so the tree's table
    // must have its filled entries in front. A pet has no tree and gets the label that says so.
    const int nodes =
        m_byNowHumIdx ? 0 : static_cast<int>(std::ranges::count_if(tree, [](auto& node) { return node[0]; }));
    SetGOActive(Child("SkillsTreebg"), nodes > 0);
    SetGOActive(Child("Lab_NoTree"), nodes == 0);
    g_Func::SetspriteName(Child<Sprite>("SkillsTreebg"), Format("form_skillexpress{0}", player.Element));
    if (const auto grid = Child<Grid>("SkillsTreebg")) grid->SetPerLine(player.Element == kDarkness ? 5 : 6);
    m_tree.Fill(nodes, [&](Ref<SceneObject> node, int index) {
        const COneSkillData& skill = SkillOf(tree[index][0]);
        // The icon is bright only if all three hold. A skill of another element, or one with a
        // PreSkillId, stays dark even when the player has a level in it.
        const bool learned =
            player.GetSkillLv(skill.ID) > 0 && skill.Element == player.Element && skill.PreSkillId == 0;
        node->SetName(std::to_string(index + 1));
        // Nodes are numbered from 1, because 0 means that none is chosen: node 3 is tree[2]. The
        // marks hold these numbers here, but skill IDs in the lists.
        node->GetOrAdd<Button>()->onClick.Set(Callback::To(this, &CUI_SkillForm::ShowSkillInfo, index + 1));
        m_marks.emplace_back(index + 1, node->Child("Select"));
        ShowSkillIcon(GetChildComponent<Sprite>(node, "bg"), skill.ID, learned, kNodeIcon);
        SetLabelShow(GetChildComponent<Label>(node, "Name"), skill.Name.Str());
    });
    // Unlike in the lists, the choice is not kept when the tree is drawn again.
    ShowSkillInfo(0);
}

void CUI_SkillForm::ShowSkillInfo(int chosen) {
    for (const auto& [node, mark] : m_marks) SetGOActive(mark, node == chosen);
    SetGOActive(Child("Lab_TreeHint"), chosen == 0);
    SetGOActive(Child("Point"), chosen != 0);
    if (chosen == 0) return;
    const auto& node = TreeOfPlayer().at(chosen - 1);
    constexpr const char* kAttributes[] = {"", "STR", "CON", "INT", "WIS", "AGI"};
    std::string needs;
    // Entry 0 of a node is the skill, and the entries from Att_Stg to Att_Agi are the points it
    // needs, with kAttributes indexed the same way. A need of 20 STR and 10 AGI gives "STR 20 ,
    // AGI 10 ".
    for (int place = Att_Stg; place <= Att_Agi; ++place)
        if (node[place])
            needs += Format("{0}{1} {2} ", needs.empty() ? "" : ", ", kAttributes[place], node[place]);
    // Each part ends with a space, so this can follow directly. If nothing at all is needed, the
    // label shows the word for "none".
    if (node[0] == kSkillOfLevel100) needs += "Lv 100";
    SetLabelShow(Child<Label>("Point/NeedPoint"), needs.empty() ? GBig5Fun::ToStringSimplified("無") : needs);
    SetLabelShow(Child<Label>("Point/SkillName"), SkillOf(node[0]).Name.Str());
    SetLabelShow(Child<Label>("Point/SkillExpl"), SkillOf(node[0]).Desc.Str());
    ShowSkillIcon(Child<Sprite>("Point/Icon"), node[0], /*bright=*/true, kListIcon);
}
