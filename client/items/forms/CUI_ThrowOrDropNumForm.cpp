/*
 * Holds one question at a time: a subject that must stay valid, and an action that receives the
 * number. AskQuantity and LinkAppearBlackOne set the fields of their kind and then go through
 * Open, which stores both and shows the form. A nonzero m_article selects the purchase panel and
 * its arithmetic; otherwise the text field and m_most count. Both panels end in Answer, which
 * closes the form before it runs the action.
 */
#include "client/items/forms/CUI_ThrowOrDropNumForm.h"

#include <algorithm>

#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/Tell.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/ChosenThing.h"
#include "engine/text/Label.h"
#include "engine/widgets/TextInput.h"

using gString::STR;

namespace {

constexpr int kMost = CBaseThing::MaxThingGridQuant, kLeastPurchase = 3;
constexpr int kNoMore = 20342, kNoFewer = 20343, kVehicleInUse = 90111, kTitle = 1900003, kSum = 1900021;

}  // namespace

// An empty destination takes the whole stack, and so does one with another item. For the same item
// only the room left counts: with 30 in the source and a destination 10 short of kMost, the result
// is 10.
int CUI_ThrowOrDropNumForm::MostToMove(const CBaseThing& source, const CBaseThing& destination) {
    if (!destination.ID()) return source.Quant();
    // Equipment can't join an occupied cell. The test for an empty destination has to come first,
    // or equipment could not be moved at all.
    if (DataMgrs::ItemData->IsEquipItemId(source.ID())) return 0;
    return source.ID() == destination.ID() ? std::min<int>(source.Quant(), kMost - destination.Quant())
                                           : source.Quant();
}

void CUI_ThrowOrDropNumForm::SetMoveToWhitchGrid(int source, int destination) {
    const auto from = CThingManage::ThingAt(source), to = CThingManage::ThingAt(destination);
    if (!from || !to || !CThingManage::CheckFree(source)) return;
    if (from->isUsed != E_TrafficUse::None) return Tell(kVehicleInUse);
    AskQuantity(MostToMove(*from, *to), SameThing(from),
                Action<int>::Do(this, [source, destination](int number) {
                    CThingManage::SedMoveItem(source, number, destination, /*findNearPlace=*/true);
                }));
    // This has to follow AskQuantity, which clears the flag for the moves of other forms.
    m_isMove = true;
}

void CUI_ThrowOrDropNumForm::AskQuantity(int most, Subject about, Action<int> chosen) {
    m_most = most;
    m_article = 0;
    m_isMove = false;
    Open(std::move(about), std::move(chosen));
}

void CUI_ThrowOrDropNumForm::LinkAppearBlackOne(uint16_t item, int chosenSoFar, Action<int> more) {
    m_article = item;
    m_wanted = m_byteItemIniQuant = chosenSoFar;
    Open({}, std::move(more));
}

// The callers set m_article and the numbers beforehand, because OnAppearDo draws from them. In the
// login scene nothing opens, and the earlier subject and action stay as they were.
void CUI_ThrowOrDropNumForm::Open(Subject about, Action<int> answer) {
    if (Manager<GameRoot>()->InLoginScene()) return;
    m_about = InThisSession(std::move(about));
    m_answer = std::move(answer);
    Appear();
}

void CUI_ThrowOrDropNumForm::Disappear() {
    // Dropping both here means that no way of closing leaves an old action behind for the next
    // question.
    m_about = {};
    m_answer = {};
    CBaseForm::Disappear();
}

void CUI_ThrowOrDropNumForm::OnFrame() {
    if (m_about && !m_about()) Disappear();
}

void CUI_ThrowOrDropNumForm::OnCreateDo() {
    using Self = CUI_ThrowOrDropNumForm;
    StayAt(Layer::Quantity);
    Input_Quant = Child<TextInput>("Input_Quant");
    OnClick("Btn_Increase", &Self::Step, 1);
    OnClick("Btn_Decrease", &Self::Step, -1);
    // Stepped(0) is the typed number brought into range, so a button dims once its step would no
    // longer change that number.
    DimUnless::On(Child("Btn_Increase"), [this] { return Stepped(1) != Stepped(0); });
    DimUnless::On(Child("Btn_Decrease"), [this] { return Stepped(-1) != Stepped(0); });
    OnClick("Btn_MoveOne", &Self::Answer, 1);
    for (const auto& [button, step] : std::initializer_list<std::pair<const char*, int>>{
             {"Btn_plus", 1}, {"Btn_less", -1}, {"Btn_plus10", 10}, {"Btn_less10", -10}}) {
        OnClick(button, &Self::StepPurchase, step);
        DimUnless::On(Child(button),
                      [this, step] { return step > 0 ? m_wanted < kMost : m_wanted > kLeastPurchase; });
    }
    // Both panels have a button of this name, so the path has to say which one is meant.
    for (const char* button : {"Bg_ThrowOrDropNum/Btn_Confirm", "Bg_ThrowOrDropNum2/Btn_Confirm"})
        OnClick(button, &Self::DoConfirmSetQuant);
    for (const char* button : {"Btn_XClose", "Btn_Cancel", "Btn_Close"}) OnClick(button, &Self::Disappear);
}

void CUI_ThrowOrDropNumForm::OnAppearDo() {
    g_Func::SetGOActive(Child("Bg_ThrowOrDropNum"), !m_article);
    g_Func::SetGOActive(Child("Bg_ThrowOrDropNum2"), m_article);
    // The field starts at the most that can be moved, so confirming at once takes all of it.
    if (Input_Quant) Input_Quant->SetValue(std::to_string(m_most));
    if (!m_article) return;
    const COneItemData& item = DataMgrs::ItemData->GetOneItem(m_article);
    g_Func::SetLabelShow(Child<Label>("Label_Title"), STR(kTitle, item.Name.Str()));
    g_Func::SetLabelShow(Child<Label>("Label_Number"), std::to_string(m_wanted));
    g_Func::SetLabelShow(Child<Label>("Label_priceunit"), STR(kSum, int64_t{m_wanted} * item.Price));
}

// Text that gives no number counts as 1, and the result never falls below 1: a typed 1 with step
// -1 stays 1. The inner max keeps the upper bound from falling below the lower one, which
// std::clamp requires. In a move the bound is kMost, so the number may pass m_most here;
// DoConfirmSetQuant refuses it later.
int CUI_ThrowOrDropNumForm::Stepped(int step) const {
    const auto typed = Input_Quant ? ParseNumber<uint8_t>(Input_Quant->Value()) : std::nullopt;
    return std::clamp(typed.value_or(1) + step, 1, m_isMove ? kMost : std::max(m_most, 1));
}

void CUI_ThrowOrDropNumForm::Step(int step) {
    if (!Input_Quant) return;
    // In a move, unreadable text is left for the player to correct; elsewhere Stepped replaces it
    // with a number.
    if (m_isMove && !ParseNumber<uint8_t>(Input_Quant->Value())) return;
    const int number = Stepped(step);
    if (m_isMove && number == (step > 0 ? kMost : 1)) Tell(step > 0 ? kNoMore : kNoFewer);
    Input_Quant->SetValue(std::to_string(number));
}

void CUI_ThrowOrDropNumForm::StepPurchase(int step) {
    // m_wanted may start below kLeastPurchase, as it begins with what was chosen before. From 0, a
    // step of 1 gives 3; from 5, a step of -10 also gives 3.
    m_wanted = std::clamp(m_wanted + step, kLeastPurchase, kMost);
    if (step > 0 && m_wanted == kMost) Tell(kNoMore);
    OnAppearDo();
}

void CUI_ThrowOrDropNumForm::DoConfirmSetQuant() {
    // Only the difference is passed on: 10 chosen before and 14 wanted gives 4. If the player went
    // down to 6, the -4 closes the form without running the action.
    if (m_article) return Answer(m_wanted - m_byteItemIniQuant);
    const auto typed = Input_Quant ? ParseNumber<uint8_t>(Input_Quant->Value()) : std::nullopt;
    // A number above m_most, or no number at all, keeps the form open and puts m_most back into
    // the field.
    typed && *typed <= m_most ? Answer(*typed) : OnAppearDo();
}

void CUI_ThrowOrDropNumForm::Answer(int number) {
    // The action is copied first because Disappear empties m_answer. It runs last, so that if it
    // asks a new question, this closing can't wipe that out.
    const auto answer = number > 0 && m_about && m_about() ? m_answer : Action<int>();
    Disappear();
    answer(number);
}
