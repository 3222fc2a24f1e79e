#include "client/fightui/autoplay/CUI_AutoPlayForm.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/fightui/autoplay/CUI_AutoThrowForm.h"
#include "client/fightui/autoplay/RuleEditor.h"
#include "client/items/CThingManage.h"
#include "client/items/ItemUse.h"
#include "client/items/forms/CUI_ItemForm.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widgets/Bars.h"
#include "engine/widgets/TextInput.h"
#include "engine/widgets/Toggle.h"

using g_Func::SetGOActive;
using g_Func::SetLabelShow;

namespace {

constexpr int kOnVehicle = 90326, kNoRepairTool = 1400653, kStandsStill = 1709321, kFightsByHand = 1709323,
              kNothingTicked = 1709330, kOnlyChores = 1709331;
constexpr int kToolIcon = 44;

// In the order of E_AutoFlags and of E_StateCheckKind, which count from 1.
constexpr const char* kSwitches[] = {"CBox_AutoFight",        "CBox_AutoWalk",       "CBox_EatAfterFight",
                                     "CBox_LeaveOnPlayerDie", "CBox_LeaveOnFNpcDie", "CBox_BrokenEquip",
                                     "CBox_LeaveOnNoFood",    "CBox_Relogin",        "CBox_AutoRepair",
                                     "CBox_AutoDiscard",      "CBox_AutoDispose"};
constexpr const char* kSliders[] = {"SBar_PlayerHP", "SBar_PlayerSP", "SBar_FNpcHP", "SBar_FNpcSP"};

constexpr struct Number {
    const char* name;
    uint8_t AutoPlaySettings::* field;
    int least, most;
    int Of(const TextInput& input) const {
        return std::clamp(ParseNumber<int>(input.Value()).value_or(least), least, most);
    }
} kNumbers[] = {{"Lab_PlayerDieMax", &AutoPlaySettings::m_iPlayerDieLimit, 0, 255},
                {"Lab_FNpcDieMax", &AutoPlaySettings::m_iFNpcDieLimit, 0, 255},
                {"Lab_EatStart", &AutoPlaySettings::m_iEatGridStart, 1, AutoPlaySettings::kLastSlot},
                {"Lab_EatEnd", &AutoPlaySettings::m_iEatGridEnd, 1, AutoPlaySettings::kLastSlot}};

// Rounded down; but what was set as 29 must not come back as 28.
uint8_t PercentOf(const Slider& slider) { return static_cast<uint8_t>(slider.Value() * 100 + 0.001f); }

// He couldn't walk.
bool IsHindered(const Cplayer& player) {
    return Refuse({{player.isTrafficTool() != E_TrafficUse::None, kOnVehicle},
                   {player.m_byTraOrgIdx, Texts::kInCrew},
                   {player.KeepsStall(), Texts::kStallIsOpen}});
}

void Open(const ItemUse& use) {
    if (IsHindered(use.player)) return;
    Manager<CAutoPlayManager>()->UseTool(use.slot);
    use.CloseBag();
    Form<CUI_AutoPlayForm>()->Appear();
}

const ItemUses kUses{{UseStep::General, &CItemDataManager::IsAutoTool, Open}};

}  // namespace

// Every round and every fight closes all forms. They follow each other so fast that nobody would find the
// time to stop.
bool CUI_AutoPlayForm::CanBeAllClose() const { return !CAutoPlayManager::Works(); }

void CUI_AutoPlayForm::OnCreateDo() {
    OnClick("_BasicForm/Btn_Close_s", &CUI_AutoPlayForm::Disappear);
    OnClick("Btn_Done", &CUI_AutoPlayForm::StartOrAsk);
    OnClick("Btn_Stop", &CUI_AutoPlayForm::DoStopWork, false);
    for (const Number& number : kNumbers)
        if (const auto input = Child<TextInput>(number.name))
            input->onSubmit.Set(Action<Ref<TextInput>>::Do(this, [&number](Ref<TextInput> typed) {
                typed->SetValue(std::to_string(number.Of(*typed)));
            }));
    for (const char* name : kSliders)
        if (const auto slider = Child<Slider>(name))
            slider->onChange.Set(Action<float>::Do(this, [this] { ShowPercents(); }));

    const auto showTools =
        Action<bool>::Do(this, [this](bool shown) { SetGOActive(Child("Repair_Panel"), shown); });
    OpensWith("CBox_AutoRepair", showTools);
    for (const auto& [name, shows] : {std::pair{"Btn_RepairTools", true}, {"Repair_Panel/exit_form", false}})
        if (const auto button = Child<Button>(name))
            button->onClick.Set(Callback::Do(this, [showTools, shown = shows] { showTools(shown); }));
    for (size_t tool = 0; tool < TmpRepairTools.size(); ++tool)
        OnClick("RepairToolPic" + std::to_string(tool + 1), &CUI_AutoPlayForm::OpenChooseRepairToolsForm,
                tool);

    m_AutoThrowForm = LinkList("Discard_Panel", "CBox_AutoDiscard", "ThrowItemPic", /*sells=*/true);
    m_AutoDisposeForm = LinkList("Dispose_Panel", "CBox_AutoDispose", "DisposeItemPic", /*sells=*/false);
    if (const auto page = Child("_AdvanceForm")) m_rules = page->Add<RuleEditor>();
    if (const auto button = Child<Button>("Btn_AdvanceSetting"))
        button->onClick.Set(Callback::To(m_rules, &RuleEditor::Appear_AdvSettingForm));
}

// Ticking the box opens the panel in which the rest is chosen.
void CUI_AutoPlayForm::OpensWith(const char* box, Action<bool> open) {
    if (const auto toggle = Child<Toggle>(box))
        toggle->onChange.Set(
            Action<Ref<Toggle>>::Do(this, [open](Ref<Toggle> tapped) { open(tapped->Value()); }));
}

Ref<CUI_AutoThrowForm> CUI_AutoPlayForm::LinkList(const char* panel, const char* box, const char* pictures,
                                                  bool sells) {
    if (!Child(panel)) return nullptr;
    const auto list = Child(panel)->Add<CUI_AutoThrowForm>();
    list->Link(FShowObj(), pictures, sells);
    OpensWith(box, Action<bool>::To(list, &CUI_AutoThrowForm::SetOpen));
    return list;
}

void CUI_AutoPlayForm::OnAppearDo() {
    const auto play = Manager<CAutoPlayManager>();
    play->Load();
    const AutoPlaySettings& settings = play->settings;
    for (size_t i = 0; i < std::size(kSwitches); ++i)
        if (const auto box = Child<Toggle>(kSwitches[i])) box->SetSilently(settings.m_bBaseAutoFlag[i + 1]);
    for (const Number& number : kNumbers)
        if (const auto input = Child<TextInput>(number.name))
            input->SetValue(std::to_string(settings.*number.field));
    for (size_t i = 0; i < std::size(kSliders); ++i)
        if (const auto slider = Child<Slider>(kSliders[i]))
            slider->SetValue(settings.m_byCheckPercentAry[i + 1] / 100.0f);
    ShowPercents();
    TmpRepairTools = settings.m_RepairTools;
    ShowRepairTools();
    SetGOActive(Child("Repair_Panel"), false);
    if (m_AutoThrowForm) m_AutoThrowForm->OnOpenSetData(settings.m_ThrowIDList);
    if (m_AutoDisposeForm) m_AutoDisposeForm->OnOpenSetData(settings.m_DisposeIDList);
}

void CUI_AutoPlayForm::OnClose() {
    for (const auto& list : {m_AutoThrowForm, m_AutoDisposeForm})
        if (list) list->SetOpen(false);
    if (m_rules) m_rules->Disappear_AdvSettingForm();
}

void CUI_AutoPlayForm::ShowPercents() {
    for (const std::string name : kSliders)
        if (const auto slider = Child<Slider>(name))
            SetLabelShow(Child<Label>(name + "/Lab_Percent"), std::to_string(PercentOf(*slider)) + "%");
}

// Nothing starts that only stands there, unless the player has heard of it. Each stop unticks the walking; a
// team's member goes where its leader does.
void CUI_AutoPlayForm::StartOrAsk() {
    const auto fights = Child<Toggle>("CBox_AutoFight"), walks = Child<Toggle>("CBox_AutoWalk");
    const auto player = QZ::InGamePlayer();
    if (!player || IsHindered(*player)) return;  // a hot key opens the form anywhere
    if (!fights || !walks) return DoStartWork();
    const bool moves = walks->Value() || player->m_TeamStatus == E_TeamStatus::Member;
    const bool idles = std::ranges::none_of(kSwitches, [this](const char* name) {
        const auto box = Child<Toggle>(name);
        return box && box->Value();
    });
    if (!idles && !fights->Value()) Tell(moves ? kFightsByHand : kOnlyChores);
    if (!idles && (moves || !fights->Value())) return DoStartWork();
    // Neither the form's end nor that of a fight, or its begin, is an answer.
    const auto isOpen = [form = Ref(this), inFight = QZ::IsFighting()] {
        return form && form->Visible() && inFight == QZ::IsFighting();
    };
    const auto start = [&](bool walking) {
        return Callback::Do(this, [this, isOpen, fights, walks, walking] {
            if (!isOpen()) return;
            fights->Set(true);
            walks->Set(walking);
            DoStartWork();
        });
    };
    if (idles)
        Ask(gString::STR(kNothingTicked), isOpen, start(true));
    else
        Ask(gString::STR(kStandsStill), isOpen, start(true), start(false));
}

void CUI_AutoPlayForm::DoStartWork() {
    const auto play = Manager<CAutoPlayManager>();
    AutoPlaySettings& settings = play->settings;
    for (size_t i = 0; i < std::size(kSwitches); ++i)
        if (const auto box = Child<Toggle>(kSwitches[i])) settings.m_bBaseAutoFlag[i + 1] = box->Value();
    for (const Number& number : kNumbers)
        if (const auto input = Child<TextInput>(number.name))
            settings.*number.field = Narrow<uint8_t>(number.Of(*input));
    for (size_t i = 0; i < std::size(kSliders); ++i)
        if (const auto slider = Child<Slider>(kSliders[i]))
            settings.m_byCheckPercentAry[i + 1] = PercentOf(*slider);
    settings.m_RepairTools = TmpRepairTools;
    if (m_AutoThrowForm) settings.m_ThrowIDList = m_AutoThrowForm->Items();
    if (m_AutoDisposeForm) settings.m_DisposeIDList = m_AutoDisposeForm->Items();
    play->DoStartWork();
    Disappear();
}

void CUI_AutoPlayForm::DoStopWork(bool bSendGS) {
    Manager<CAutoPlayManager>()->DoStopWork(bSendGS);
    Disappear();
}

// --- The tools for repairs

void CUI_AutoPlayForm::ShowRepairTools() {
    for (size_t tool = 0; tool < TmpRepairTools.size(); ++tool) {
        const uint16_t item = TmpRepairTools[tool];
        const std::string number = std::to_string(tool + 1), picture = "RepairToolPic" + number;
        const auto icon = Child<Sprite>(picture + "/Icon");
        item ? ShowItemIcon(icon, item, kToolIcon) : ShowNoIcon(icon);
        SetGOActive(Child(picture + "/Empty"), !item);
        SetLabelShow(Child<Label>("LabRepairToolQuant" + number),
                     std::to_string(item ? CThingManage::GetAllQuant(item, /*onlyIdle=*/true) : 0));
    }
}

void CUI_AutoPlayForm::OpenChooseRepairToolsForm(size_t tool) {
    const auto bag = Form<CUI_ItemForm>();
    bag->Open();
    bag->pickItem = [form = Ref(this), tool](int slot) {
        if (!form || !form->Visible()) return false;
        form->SetRepairToolID(tool, slot);
        return true;
    };
}

void CUI_AutoPlayForm::SetRepairToolID(size_t tool, int bagSlot) {
    const uint16_t item = CThingManage::IdAt(bagSlot);
    if (!DataMgrs::ItemData->IsRepairTool(item)) return Tell(kNoRepairTool);
    if (!CThingManage::CheckFree(bagSlot)) return;
    TmpRepairTools.at(tool) = item;
    ShowRepairTools();
    Form<CUI_ItemForm>()->Disappear();
}
