/*
 * Edits the rule sets for fights, one at a time, in the copy m_AdvSettingInfo.
 * ChangeAdvSettingKind loads a set from CAutoPlayManager; switches, numbers and lists then change
 * only the copy, which goes back to the manager on confirming, or when the player agrees to save
 * before turning to another set. Choosing an action runs one level deeper: Aappear_AdvSelect takes
 * a slot's action into m_TmpSkillInfo, Choose replaces it if the slot allows, and
 * DoSelectForm_Confirm writes it into the copy. Show redraws the page from these fields.
 */
#include "client/fightui/autoplay/RuleEditor.h"

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gSkillConst.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/fightui/autoplay/RuleSlots.h"
#include "client/growth/CUI_SkillForm.h"
#include "client/items/CThingManage.h"
#include "client/items/forms/CUI_ItemForm.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widgets/TextInput.h"
#include "engine/widgets/Toggle.h"

using g_Func::GetChildComponent;
using g_Func::SetGOActive;
using g_Func::SetLabelShow;
using gString::STR;
using Kind = E_AdvSettingKind;
using Rules = rAdvSettingInfo;

namespace {

// The names after kEnemies count on from it: kPlayer is 2470002 and kNotInForce 2470008. A name
// put in between would shift the texts of those behind it.
enum Text {
    kSavePets = 1400332,
    kSavePlayers = 1400333,
    kSaveSetup = 2000165,
    kEnemies = 2470001,
    kPlayer,
    kPet,
    kOurSide,
    kBelow,
    kAbove,
    kInForce,
    kNotInForce
};
constexpr int kIcon = 34;

// The handlers made in LinkRules keep references to the rows of these tables, so the tables have
// to stay at namespace scope and outlive the page.
constexpr std::pair<const char*, bool Rules::*> kSwitches[] = {
    {"CBox_SetSkillUse", &Rules::UseAssignSkill},
    {"CBox_SetRound", &Rules::UseOnRound},
    {"CBox_SetWhenHPSP", &Rules::UseOnWhenHPSP},
    {"CBox_SetWhenHPSP_Enemy", &Rules::UseOnWhenHPSP_Enemy},
    {"CBox_SetWhenDied", &Rules::UseOnDie}};
constexpr std::pair<const char*, uint16_t Rules::*> kNumbers[] = {
    {"Lab_HPLess", &Rules::HPValue},
    {"Lab_SPLess", &Rules::SPValue},
    {"Lab_HPLess_Enemy", &Rules::HPValue_Enemy}};
constexpr std::tuple<const char*, E_SideType Rules::*, rAutoPlaySkillInfo Rules::*> kSides[] = {
    {"Btn_SideHPList", &Rules::ESideType_LessThanHP, &Rules::ID_LessThanHP},
    {"Btn_SideSPList", &Rules::ESideType_LessThanSP, &Rules::ID_LessThanSP}};
// What every fighter can do.
constexpr std::pair<const char*, uint16_t> kCommands[] = {{"Spr_NormalAttack", gSkillConst::C_Skill_Hand},
                                                          {"Spr_Defense", gSkillConst::C_Skill_Def},
                                                          {"Spr_Flee", gSkillConst::C_Skill_Esc}};
// A tab leads from each rule set to another one, or to itself, and is on then.
constexpr struct {
    const char* name;
    // Indexed by the number of the current rule set, so the columns must keep the order of
    // E_AdvSettingKind: none, Player, Pet, Player_2, Pet_2. From Pet_2, the last column,
    // Tog_Player leads to Player_2 and Tog_Setup1 to Pet.
    std::array<Kind, 5> from;
} kTabs[] = {{"Tog_Player", {Kind::None, Kind::Player, Kind::Player, Kind::Player_2, Kind::Player_2}},
             {"Tog_FNpc", {Kind::None, Kind::Pet, Kind::Pet, Kind::Pet_2, Kind::Pet_2}},
             {"Tog_Setup1", {Kind::None, Kind::Player, Kind::Pet, Kind::Player, Kind::Pet}},
             {"Tog_Setup2", {Kind::None, Kind::Player_2, Kind::Pet_2, Kind::Player_2, Kind::Pet_2}}};

bool IsPets(Kind kind) { return kind == Kind::Pet || kind == Kind::Pet_2; }

void SetSkillPic(Ref<SceneObject> slot, const rAutoPlaySkillInfo& action) {
    const auto icon = GetChildComponent<Sprite>(slot, "Icon");
    SetGOActive(GetChildComponent<Sprite>(slot, "Empty"), !action);
    if (!action) return ShowNoIcon(icon);
    action.EIDKind == E_IDKind::Item ? ShowItemIcon(icon, action.ID, kIcon)
                                     : ShowSkillIcon(icon, action.ID, /*bright=*/true, kIcon);
}

void OnTap(Ref<SceneObject> object, Callback tap) {
    if (object) object->GetOrAdd<Button>()->onClick.Set(std::move(tap));
}

}  // namespace

// --- Linking

void RuleEditor::OnCreate() {
    // The kind is never None from here on, as no tab leads there from a real set. The copy itself
    // is loaded only when the page appears.
    m_ECurAdvSettingKind = Kind::Player;
    for (const auto& tab : kTabs)
        if (const auto toggle = Child<Toggle>(tab.name))
            toggle->onChange.Set(Action<Ref<Toggle>>::Do(this, [this, &tab](Ref<Toggle> tapped) {
                // A tab that goes off is ignored; the one that goes on decides where to turn.
                if (tapped->Value()) TurnTo(tab.from.at(static_cast<size_t>(m_ECurAdvSettingKind)));
            }));
    OnClick("Btn_Confirm", &RuleEditor::DoAdvForm_Confirm);
    OnClick("Btn_Close_s", &RuleEditor::Disappear_AdvSettingForm);
    // Loads the same set again, which drops the changes but leaves the page open.
    OnTap(Child("Btn_Cancel"), Callback::Do(this, [this] { ChangeAdvSettingKind(m_ECurAdvSettingKind); }));
    LinkRules();
    Link_AdvSelectForm();
    Object().SetActive(false);
}

void RuleEditor::LinkRules() {
    for (const auto& row : kSwitches)
        if (const auto toggle = Child<Toggle>(row.first))
            toggle->onChange.Set(Action<Ref<Toggle>>::Do(
                this, [this, &row](Ref<Toggle> box) { m_AdvSettingInfo.*row.second = box->Value(); }));
    for (const auto& row : kNumbers)
        if (const auto input = Child<TextInput>(row.first))
            input->onChange.Set(Action<Ref<TextInput>>::Do(this, [this, &row](Ref<TextInput> typed) {
                // Text that doesn't parse as a uint16_t counts as 0.
                m_AdvSettingInfo.*row.second = ParseNumber<uint16_t>(typed->Value()).value_or(0);
            }));
    for (const auto& [name, sideField, actionField] : kSides) {
        // The handlers hold references into m_AdvSettingInfo. They stay good because loading
        // another set assigns to that member and never replaces the object.
        E_SideType& side = m_AdvSettingInfo.*sideField;
        const rAutoPlaySkillInfo& action = m_AdvSettingInfo.*actionField;
        AddList({Child(name),
                 {kOurSide, kPlayer, kPet},
                 [&side] { return static_cast<int>(side); },
                 [this, &side, &action](int value) {
                     const auto chosen = static_cast<E_SideType>(value);
                     if (!RuleSlot::CheckCanSetCompareKind(chosen, action, OfPet())) return false;
                     side = chosen;
                     return true;
                 }});
    }
    for (const RuleSlot& slot : RuleSlot::All()) {
        OnTap(Child(slot.picture), Callback::Do(this, [this, &slot] { Aappear_AdvSelect(&slot); }));
        rAutoPlaySkillInfo& action = slot.In(m_AdvSettingInfo);
        // The list of targets is hidden as long as the slot has no action.
        if (slot.targetList) AddTargetList(slot.targetList, action, [&action] { return action.ID != 0; });
    }
    OnTap(Child("Btn_CheckKind"), Callback::Do(this, [this] {
              using enum E_CompareKind;
              E_CompareKind& compare = m_AdvSettingInfo.ECompareKind_HP_Enemy;
              compare = compare == LessThan ? MoreThan : LessThan;
              Show();
          }));
}

void RuleEditor::Link_AdvSelectForm() {
    for (const auto& row : kCommands) {
        SetSkillPic(Child(row.first), {E_IDKind::SKill, row.second});
        OnTap(Child(row.first), Callback::Do(this, [this, &row] {
                  // A command only becomes the pending choice and is framed; it still has to be
                  // confirmed. Skills and items picked in their own forms are confirmed at once by
                  // SetSelectFormSkillPic.
                  if (Choose(E_IDKind::SKill, row.second)) MarkChoice(row.first);
              }));
    }
    OnTap(Child("Spr_UseSkill"), Callback::To(this, &RuleEditor::DoOpenSkillForm));
    OnTap(Child("Spr_UseItem"), Callback::To(this, &RuleEditor::DoOpenItemForm));
    AddTargetList("Btn_UseTargetList", m_TmpSkillInfo,
                  [this] { return m_ESetWhoSkill && m_ESetWhoSkill->targetList; });
    OnClick("_AdvDoForm/Btn_Confirm", &RuleEditor::DoSelectForm_Confirm);
    OnClick("_AdvDoForm/Btn_Close_s", &RuleEditor::Disappear_AdvSelect);
    OnTap(Child("_AdvDoForm/Btn_Cancel"), Callback::Do(this, [this] {
              // Cancelling empties the slot, since the blank action is confirmed like a chosen
              // one. Btn_Close_s is the way out that leaves the slot as it was.
              m_TmpSkillInfo = {};
              DoSelectForm_Confirm();
          }));
}

void RuleEditor::AddTargetList(const char* name, rAutoPlaySkillInfo& action, std::function<bool()> shows) {
    AddList({Child(name),
             {kEnemies, kPlayer, kPet},
             [&action, shows] { return shows() ? std::max(1, static_cast<int>(action.EToWho)) : 0; },
             [this, &action](int value) {
                 // The new target is tried on a separate value, so a refused one leaves the action
                 // untouched.
                 const rAutoPlaySkillInfo aimed{action.EIDKind, action.ID, static_cast<E_ToWho>(value)};
                 if (!RuleSlot::CheckCanSetTarget(aimed, OfPet())) return false;
                 action = aimed;
                 return true;
             }});
}

void RuleEditor::AddList(PopList list) {
    const auto choices = list.object ? list.object->Find("Btn_List") : nullptr;
    // Lists without an object or without Btn_List never get into m_lists, so OpenOnly and Show can
    // use each object there without a test.
    if (!choices) return;
    OnTap(list.object->Find("Btn_CurChoose"),
          Callback::Do(this, [this, choices] { OpenOnly(choices->IsSelfActive() ? nullptr : choices); }));
    // Buttons and values count from 1 and texts from 0: Btn_2 shows texts[1] and passes 2 to
    // choose.
    for (int value = 1; value <= std::ssize(list.texts); ++value) {
        const auto button = choices->Find("Btn_" + std::to_string(value));
        SetLabelShow(GetChildComponent<Label>(button, "Label"), STR(list.texts[value - 1]));
        // The handler gets its own copy of choose, because the list is moved away at the end. Show
        // follows a refusal too, and closes the list that was open.
        OnTap(button, Callback::Do(this, [this, choose = list.choose, value] {
                  if (!choose(value)) Tell(RuleSlot::kWrongTarget);
                  Show();
              }));
    }
    m_lists.push_back(std::move(list));
}

// --- Showing

void RuleEditor::OpenOnly(Ref<SceneObject> list) {
    for (const PopList& each : m_lists) {
        const auto choices = each.object->Find("Btn_List");
        // A null list matches none of the choices, which closes them all.
        SetGOActive(choices, choices == list);
    }
}

// All but the numbers, which stay as they were typed.
void RuleEditor::Show() {
    for (const auto& [name, from] : kTabs)
        if (const auto toggle = Child<Toggle>(name))
            toggle->SetSilently(from.at(static_cast<size_t>(m_ECurAdvSettingKind)) == m_ECurAdvSettingKind);
    for (const auto& [name, field] : kSwitches)
        if (const auto toggle = Child<Toggle>(name)) toggle->SetSilently(m_AdvSettingInfo.*field);
    for (const RuleSlot& slot : RuleSlot::All()) SetSkillPic(Child(slot.picture), slot.In(m_AdvSettingInfo));
    OpenOnly(nullptr);
    for (const PopList& list : m_lists) {
        // Values above 3 are shown with the third text, which keeps the index below within the
        // array.
        const int value = std::min<int>(list.value(), list.texts.size());
        list.object->SetActive(value > 0);
        if (value > 0)
            SetLabelShow(GetChildComponent<Label>(list.object, "Btn_CurChoose/Label"),
                         STR(list.texts[value - 1]));
    }
    SetLabelShow(Child<Label>("Btn_CheckKind/Label"),
                 STR(m_AdvSettingInfo.ECompareKind_HP_Enemy == E_CompareKind::LessThan ? kBelow : kAbove));
    const bool inForce = Manager<CAutoPlayManager>()->RulesInForce(OfPet()) == m_ECurAdvSettingKind;
    SetLabelShow(Child<Label>("Lab_InForce"), STR(inForce ? kInForce : kNotInForce));
    // The small page is visible exactly while a slot is waiting for its action.
    SetGOActive(Child("_AdvDoForm"), m_ESetWhoSkill != nullptr);
}

// --- The rule sets

bool RuleEditor::OfPet() const { return IsPets(m_ECurAdvSettingKind); }

void RuleEditor::Appear_AdvSettingForm() {
    Object().SetActive(true);
    // TurnTo does nothing for the set already shown, so Player is loaded directly. If the page was
    // closed on another set, its copy is still here, and TurnTo asks about changes left in it.
    m_ECurAdvSettingKind == Kind::Player ? ChangeAdvSettingKind(Kind::Player) : TurnTo(Kind::Player);
}

void RuleEditor::Disappear_AdvSettingForm() {
    // Done first, as this also closes the item and skill forms that were opened for choosing.
    if (m_ESetWhoSkill) Disappear_AdvSelect();
    Object().SetActive(false);
}

// The page stays that of the copy until the player has said what is to become of it.
void RuleEditor::TurnTo(Kind kind) {
    if (kind == m_ECurAdvSettingKind) return;
    // A copy equal to the stored set has nothing to lose, so the page turns without a question.
    if (m_AdvSettingInfo == Manager<CAutoPlayManager>()->GetAdvSettingInfo(m_ECurAdvSettingKind))
        return ChangeAdvSettingKind(kind);
    // Between two sets of the same owner the question is about the setup, otherwise about the
    // owner being left: Pet to Pet_2 asks kSaveSetup, Pet to Player kSavePets, Player to Pet
    // kSavePlayers.
    const int question = IsPets(kind) == OfPet() ? kSaveSetup : OfPet() ? kSavePets : kSavePlayers;
    const auto save = [this, kind] {
        // Has to come before the change of set, which overwrites both the copy and the kind it
        // belongs to.
        Manager<CAutoPlayManager>()->SetAdvSettingInfo(m_ECurAdvSettingKind, m_AdvSettingInfo);
        ChangeAdvSettingKind(kind);
    };
    AskToSave(STR(question), SameObject(this), Callback::Do(this, save),
              Callback::To(this, &RuleEditor::ChangeAdvSettingKind, kind));
}

void RuleEditor::ChangeAdvSettingKind(Kind kind) {
    // Set before anything is shown, since the tabs and OfPet depend on it.
    m_ECurAdvSettingKind = kind;
    m_AdvSettingInfo = Manager<CAutoPlayManager>()->GetAdvSettingInfo(kind);
    // Show leaves the number fields alone, so they are filled here, when a set is loaded.
    for (const auto& [name, field] : kNumbers)
        if (const auto input = Child<TextInput>(name))
            input->SetValue(std::to_string(m_AdvSettingInfo.*field));
    // Disappear_AdvSelect ends with Show itself, so the page is redrawn once either way.
    m_ESetWhoSkill ? Disappear_AdvSelect() : Show();
}

void RuleEditor::DoAdvForm_Confirm() {
    Manager<CAutoPlayManager>()->SetAdvSettingInfo(m_ECurAdvSettingKind, m_AdvSettingInfo);
    Disappear_AdvSettingForm();
}

// --- Choosing an action

void RuleEditor::Aappear_AdvSelect(const RuleSlot* slot) {
    m_ESetWhoSkill = slot;
    // Starting from the slot's present action means that confirming without a choice keeps it.
    m_TmpSkillInfo = slot->In(m_AdvSettingInfo);
    SetGOActive(Child("Spr_SelectFrame"), false);
    Show();
}

void RuleEditor::Disappear_AdvSelect() {
    // Cleared before Show, which hides the small page by it.
    m_ESetWhoSkill = nullptr;
    Form<CUI_ItemForm>()->Disappear();
    Form<CUI_SkillForm>()->Disappear();
    Show();
}

bool RuleEditor::Choose(E_IDKind kind, uint16_t id) {
    const auto player = QZ::InGamePlayer();
    // Without an open slot or a player in the game the choice fails silently, just like an unknown
    // skill or item.
    const int refusal = m_ESetWhoSkill && player ? m_ESetWhoSkill->WhyNot(kind, id) : -1;
    if (refusal < 0) return false;
    // Ownership comes before the slot's own refusal, so a skill that isn't owned is reported as
    // such even if it wouldn't fit here. The commands of kCommands are exempt, as every fighter
    // has them.
    if (kind == E_IDKind::SKill &&
        !std::ranges::count(kCommands, id, &std::pair<const char*, uint16_t>::second) &&
        !player->CheckOwnSkill(m_ECurAdvSettingKind, id, /*pet=*/0, /*bShowMsg=*/true))
        return false;
    if (refusal) return Tell(refusal), false;
    // The former target is carried over first, and PresetTarget then replaces it where it doesn't
    // suit the new action.
    m_TmpSkillInfo = {kind, id, m_TmpSkillInfo.EToWho};
    m_TmpSkillInfo.EToWho = m_ESetWhoSkill->PresetTarget(m_TmpSkillInfo, OfPet());
    Show();
    return true;
}

bool RuleEditor::SetSelectFormSkillPic(E_IDKind kind, uint16_t id) {
    // After a refusal the small page stays open for another try.
    if (!Choose(kind, id)) return false;
    DoSelectForm_Confirm();
    return true;
}

void RuleEditor::MarkChoice(const char* choice) {
    const auto frame = Child("Spr_SelectFrame"), chosen = Child(choice);
    SetGOActive(frame, true);
    if (frame && chosen) frame->SetPosition(chosen->Position());
}

void RuleEditor::DoOpenSkillForm() {
    MarkChoice("Spr_UseSkill");
    // The item and skill forms close each other, so that only one of them is open for picking.
    Form<CUI_ItemForm>()->Disappear();
    const auto pet = OfPet() ? QZ::InGamePlayer()->m_cGoFightNpc : nullptr;
    // The index of the pet is passed for a pet's rules; 0 stands for the player's rules and for no
    // pet in the fight.
    Form<CUI_SkillForm>()->AppearToPick(pet ? pet->m_byIndex : 0,
                                        Action<uint16_t>::Do(this, [this](uint16_t skill) {
                                            SetSelectFormSkillPic(E_IDKind::SKill, skill);
                                        }));
}

void RuleEditor::DoOpenItemForm() {
    MarkChoice("Spr_UseItem");
    Form<CUI_SkillForm>()->Disappear();
    const auto bag = Form<CUI_ItemForm>();
    bag->Open();
    // The handler is kept by the item form, so it holds a Ref and tests it on each pick. It
    // returns false only when the page is gone, not when the item was refused.
    bag->pickItem = [editor = Ref(this)](int slot) {
        if (editor) editor->SetSelectFormSkillPic(E_IDKind::Item, CThingManage::IdAt(slot));
        return static_cast<bool>(editor);
    };
}

void RuleEditor::DoSelectForm_Confirm() {
    // The slot must be written before Disappear_AdvSelect forgets it. Only the copy changes; the
    // manager gets it with the whole set.
    if (m_ESetWhoSkill) m_ESetWhoSkill->In(m_AdvSettingInfo) = m_TmpSkillInfo;
    Disappear_AdvSelect();
}
