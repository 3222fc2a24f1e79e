/*
 * Shows the stored resources page by page and moves them between bag and store. Choosing a page or
 * a resource ends in OnThingsChange, which redraws the list and the details from the current data.
 * SaveResource and GetOneResourse work out the largest possible number, AskMoveQaunt opens the
 * number field with that limit, and DoConfirm sends the move. Chose, 0 for none, together with
 * actionType and maxMoveQuant carries the choice from one step to the next.
 */
#include "client/items/forms/CUI_ResourceForm.h"

#include "client/base/app/Managers.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/Tell.h"
#include "client/items/CResourceSystemManager.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/TextInput.h"

using namespace gResourseSystemConst;
using gString::STR;

namespace {

constexpr int kFromMonsters = 90421, kFromStores = 90422, kFromGathering = 90423, kAnd = 90424,
              kFromNowhere = 90425, kNoneStored = 90428, kBagFull = 90433, kChooseNumber = 90434;

Ref<CResourceSystemManager> Depot() { return Manager<CResourceSystemManager>(); }

// 0 for a number that no item can have.
uint16_t ItemOf(int resource) {
    // The setting's ID is wider than an item ID. A bare cast would turn 65537 into 1, which is a
    // different item.
    const uint32_t item = Depot()->GetOneResouseSystemSettingData(resource).ItemID;
    return std::in_range<uint16_t>(item) ? static_cast<uint16_t>(item) : 0;
}

std::string GetGropText(const OneResouseSystemSettingData& resource) {
    std::string text;
    // The joining word goes in only before a second or third source. Monsters and gathering give
    // 90421, 90424, 90423; no source at all gives 90425.
    for (const auto& [holds, source] : {std::pair{resource.GetFrom_Monster, kFromMonsters},
                                        {resource.GetFrom_Store, kFromStores},
                                        {resource.GetFrom_Collect, kFromGathering}})
        if (holds) text += (text.empty() ? "" : STR(kAnd)) + STR(source);
    return text.empty() ? STR(kFromNowhere) : text;
}

// The count is not limited to idle items.
int Carried(int resource) { return CThingManage::GetAllQuant(ItemOf(resource), /*onlyIdle=*/false); }

}  // namespace

void CUI_ResourceForm::OnCreateDo() {
    using Self = CUI_ResourceForm;
    m_cells = Rows(Child("Basic"));
    Input_Quant = Child<TextInput>("Tap_Number");
    // Tabs count from 1, because page 0 stands for no page in ShowPage.
    for (int page = 1; page <= MaxKind; ++page) OnClick("Tab" + std::to_string(page), &Self::TapPage, page);
    OnClick("Btn_Close", &Self::Disappear);
    OnClick("Btn_SaveAll", &Self::SaveResource);
    OnClick("Btn_GetOne", &Self::GetOneResourse);
    OnClick("Btn_Confirm", &Self::DoConfirm);
    OnClick("Btn_Cancel", &Self::DoCancel);
    for (const auto& [button, step] : std::initializer_list<std::pair<const char*, int>>{
             {"Btn_RArrow", 1}, {"Btn_LArrow", -1}, {"Btn_ADDTEN", 10}, {"Btn_REDTEN", -10}}) {
        OnClick(button, &Self::Step, step);
        // A button dims only at the limit in its own direction. With 25 typed and a limit of 30,
        // the step of 10 stays usable and SetMoveNum cuts the result to 30.
        DimUnless::On(Child(button),
                      [this, step] { return step > 0 ? Typed() < maxMoveQuant : Typed() > 0; });
    }
}

void CUI_ResourceForm::OnThingsChange() {
    if (!Visible()) return;
    ShowList();
    ShowChosen();
}

// --- The list

void CUI_ResourceForm::TapPage(int page) {
    // Tapping the page that already shows keeps the chosen resource and only scrolls back to the
    // start.
    if (page != newPage) ShowPage(page);
    if (const auto list = Child<ScrollView>("Scroll View")) list->ToStart();
}

void CUI_ResourceForm::ShowPage(int page) {
    newPage = page;
    for (int tab = 1; tab <= MaxKind; ++tab)
        g_Func::SetGOActive(Child("Tab" + std::to_string(tab) + "/bg_current"), tab == page);
    g_Func::SetGOActive(Child("NoPage"), page == 0);
    // The resource chosen before may not be on this page. This call also redraws the list, so
    // newPage must be set by now.
    ChooseOneResourse(0);
}

void CUI_ResourceForm::ChooseOneResourse(int resource) {
    // The choice is kept and sent as one byte, so resource numbers must not exceed 255.
    Chose = static_cast<uint8_t>(resource);
    DoCancel();  // its number was meant for another resource
    OnThingsChange();
}

void CUI_ResourceForm::ShowList() {
    const std::vector<int> NowKindList = Depot()->GetOneKindList(newPage);
    m_cells.Fill(static_cast<int>(NowKindList.size()), [&](Ref<SceneObject> cell, int position) {
        const int resource = NowKindList[position];
        g_Func::SetLabelShow(g_Func::GetChildComponent<Label>(cell, "Name"),
                             DataMgrs::ItemData->GetName(ItemOf(resource)));
        g_Func::SetLabelShow(g_Func::GetChildComponent<Label>(cell, "SaveNum"),
                             std::to_string(Depot()->GetOneResourseSave(static_cast<uint8_t>(resource))));
        ShowItemIcon(g_Func::GetChildComponent<Sprite>(cell, "ItemPic"), ItemOf(resource), 48);
        g_Func::SetGOActive(cell->Child("Mark"), resource == Chose);
        // The handler carries the resource, not the position, since a position means another
        // resource on another page.
        if (const auto button = cell->Get<Button>())
            button->onClick.Set(Callback::To(this, &CUI_ResourceForm::ChooseOneResourse, resource));
    });
}

void CUI_ResourceForm::ShowChosen() {
    const CItemDataManager& items = *DataMgrs::ItemData;
    const std::pair<const char*, std::string> texts[] = {
        {"Name", items.GetName(ItemOf(Chose))},
        {"Drop", GetGropText(Depot()->GetOneResouseSystemSettingData(Chose))},
        {"Desc", items.GetDesc(ItemOf(Chose))},
        {"Num", std::to_string(Depot()->GetOneResourseSave(Chose))},
        {"Num_d", "/"},
        {"Num_Max", std::to_string(MaxOneResourseSaveNum)}};
    // With nothing chosen every label is emptied, the slash included, whatever the lookups above
    // gave for 0.
    for (const auto& [label, text] : texts)
        g_Func::SetLabelShow(Child<Label>(std::string("RightInfo/") + label), Chose ? text : "");
    if (const auto save = Child<Button>("Btn_SaveAll")) save->SetUsable(Chose && Carried(Chose));
    // Unlike saving, this stays usable when nothing is stored; GetOneResourse then tells the
    // player why.
    if (const auto take = Child<Button>("Btn_GetOne")) take->SetUsable(Chose);
}

// --- Moving

void CUI_ResourceForm::SaveResource() {
    if (!Chose) return;
    const int room = MaxOneResourseSaveNum - Depot()->GetOneResourseSave(Chose);
    if (room <= 0) return Tell(CResourceSystemManager::kStoreIsFullText);
    // The smaller number wins: with room for 10 and 25 carried, the limit is 10. With nothing
    // carried no question opens.
    if (const int carried = Carried(Chose)) AskMoveQaunt(kStore, std::min(room, carried));
}

void CUI_ResourceForm::GetOneResourse() {
    if (!Chose) return;
    const int stored = Depot()->GetOneResourseSave(Chose);
    if (!stored) return Tell(kNoneStored);
    // What Add answers becomes the limit for taking out, and 0 is taken as a full bag.
    const int most = CThingManage::BagGrid().Add(ItemOf(Chose), stored);
    most ? AskMoveQaunt(kTakeOut, most) : Tell(kBagFull);
}

void CUI_ResourceForm::AskMoveQaunt(Move move, int most) {
    actionType = move;
    maxMoveQuant = most;
    // The field starts at 0, so confirming without a choice leads to kChooseNumber and not to a
    // move.
    SetMoveNum(0);
    // kNoMove hides the number field and both of its titles; the other two moves show the field
    // with the title that fits.
    g_Func::SetGOActive(Child("Check_Number"), move != kNoMove);
    g_Func::SetGOActive(Child("Label_Number_Save"), move == kStore);
    g_Func::SetGOActive(Child("Label_Number_Get"), move == kTakeOut);
}

void CUI_ResourceForm::SetMoveNum(int number) {
    // Callers may pass numbers out of range. With a limit of 12, a step of 10 from 5 gives 12 and
    // a step of -10 gives 0.
    if (Input_Quant) Input_Quant->SetValue(std::to_string(std::clamp(number, 0, maxMoveQuant)));
}

int CUI_ResourceForm::Typed() const {
    // Empty or unreadable text and numbers above 65535 count as 0, so a step starts from there.
    return Input_Quant ? ParseNumber<uint16_t>(Input_Quant->Value()).value_or(0) : 0;
}

void CUI_ResourceForm::Step(int step) { SetMoveNum(Typed() + step); }

void CUI_ResourceForm::DoConfirm() {
    // Parsed here and not through Typed, which can't tell unreadable text from a typed 0.
    const auto number = Input_Quant ? ParseNumber<uint16_t>(Input_Quant->Value()) : std::nullopt;
    // A number that had to be corrected is not sent; the player sees it and confirms again. With a
    // limit of 12, 40 becomes 12 and an empty field becomes 0.
    if (!number || *number > maxMoveQuant) return SetMoveNum(number.value_or(0));
    if (*number == 0) return Tell(kChooseNumber);
    // actionType picks the direction, so storing and taking out share this one message. The stored
    // amount on show is not changed here.
    Manager<CConnect>()->SedMessage(26, actionType, PacketWriter().Write<uint8_t>(Chose, *number));
    DoCancel();
}
