/*
 * Shows the queue of orders with their progress and starts, pauses, aborts or completes the
 * making. OnFrame compares the player's MakingIdxList with the queue it last laid out and moves
 * the rows only when that has changed. A drag therefore changes nothing but positions on the
 * screen, until DoContinueMaking reads the order back from the heights of the rows, stores it in
 * the list and sends it.
 */
#include "client/house/CComputerForm.h"

#include <cmath>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/house/CUtensilManage.h"
#include "client/hud/CShortMsgForm.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widgets/Bars.h"
#include "engine/widgets/DragItem.h"
#include "engine/widgets/Grid.h"

static const TypeName<CComputerForm> kName;

using namespace gFurConst;

constexpr int kMinutesLeft = 1300124, kOrdersOfMost = 1500057, kReallyPause = 1100031;

void CComputerForm::OnCreate() {
    CSingleView::OnCreate();
    const auto model = Manager<CUtensilManage>();
    // Rows count from 1, so index 0 of SelectBtn stays empty. A child that is missing leaves a
    // null entry, which the later loops test for.
    for (int row = 1; row <= MaxMakingThingNum; ++row) {
        SelectBtn[row] = Child("Container/Grid/" + std::to_string(row));
        // After a drag the grid settles the rows into their places; MakingIdxList is not touched
        // by this.
        if (SelectBtn[row])
            SelectBtn[row]->GetOrAdd<DragItem>()->onDragEnd.Set(
                Callback::To(Child<Grid>("Container/Grid"), &Grid::LayoutLater));
    }
    OnClick("Btn_Close_s", &CComputerForm::FormDisAppear);
    OnClick("Btn_MakeUp", &CComputerForm::DoContinueMaking);
    OnClick("Btn_Pause", &CComputerForm::DoPauseMaking);
    // These two buttons call the manager directly and leave the form open. OnFrame disables them
    // as soon as MakingThingIdx is 0.
    for (const auto& [name, action] : {std::pair{"Btn_AbortMaking", &CUtensilManage::DoAbortMaking},
                                       {"Btn_CompleteMake", &CUtensilManage::CompleteMake}})
        if (const auto button = Child<Button>(name)) button->onClick.Set(Callback::To(model, action));
}

void CComputerForm::FormAppear() {
    Object().SetActive(true);
    // Forgetting the last queue makes the OnFrame below lay the rows out again, so an order that
    // was dragged but not started does not survive closing the form.
    m_queue = {};
    OnFrame();
}

void CComputerForm::OnFrame() {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    const std::vector<uint8_t>& queue = player->MakingIdxList;
    const bool isBusy = player->MakingThingIdx != 0;
    // Laying out in every frame would pull back a row that is being dragged.
    if (const auto grid = Child<Grid>("Container/Grid"); grid && m_queue.Changed(queue)) {
        // With a queue of 3 and 1 and cells 40 high, row 3 goes to y 0 and row 1 to y -40.
        for (size_t place = 0; place < queue.size(); ++place)
            if (const auto row = SelectBtn.at(queue[place]))
                row->SetPosition({0, -grid->CellSize().y * static_cast<float>(place)});
        grid->LayoutLater();
    }
    for (int row = 1; row <= MaxMakingThingNum; ++row) {
        if (!SelectBtn[row]) continue;
        SelectBtn[row]->SetActive(std::ranges::count(queue, row) != 0);
        // OnCreate has given each existing row its DragItem, so Get finds one here.
        SelectBtn[row]->Get<DragItem>()->SetInteractive(!isBusy);
        if (SelectBtn[row]->IsSelfActive()) ShowRow(row);
    }
    // Btn_MakeUp needs a queue and no running order, the other three need a running one. A button
    // already in the right state is left alone.
    for (const auto& [name, usable] : {std::pair{"Btn_MakeUp", !isBusy && !queue.empty()},
                                       {"Btn_Pause", isBusy},
                                       {"Btn_AbortMaking", isBusy},
                                       {"Btn_CompleteMake", isBusy}})
        if (const auto button = Child<Button>(name); button && button->IsEnabled() != usable)
            button->SetUsable(usable);
    g_Func::SetLabelShow(Child<Label>("Container/Label"),
                         gString::STR(kOrdersOfMost, queue.size(),
                                      Manager<CUtensilManage>()->isPCinHouse() ? MakeNum_PC : MakeNum_NOPC));
}

void CComputerForm::ShowRow(int row) {
    using g_Func::GetChildComponent;
    constexpr int kIconBox = 36;
    const auto model = Manager<CUtensilManage>();
    const uint16_t item = model->MakingThingAry[row].Id;
    // The icon is set only when the item of this row differs from the one shown last, as this runs
    // in every frame for each visible row.
    if (std::exchange(m_pictures[row], item) != item)
        ShowItemIcon(GetChildComponent<Sprite>(SelectBtn[row], "Sprite"), item, kIconBox);
    g_Func::SetLabelShow(GetChildComponent<Label>(SelectBtn[row], "Label"),
                         DataMgrs::ItemData->GetName(item));
    g_Func::SetLabelShow(GetChildComponent<Label>(SelectBtn[row], "Label2"),
                         std::to_string(static_cast<int>(std::ceil(model->SecondsLeft(row) / 60))) +
                             gString::STR(kMinutesLeft));
    if (const auto bar = GetChildComponent<ProgressBar>(SelectBtn[row], "Bar"))
        bar->SetValue(model->Progress(row));
}

void CComputerForm::DoContinueMaking() {
    const auto player = QZ::InGamePlayer();
    std::vector<uint8_t>& queue = player->MakingIdxList;
    // Rows hang downwards from y 0, so the greatest y comes first: rows 2, 5 and 1 at -80, 0 and
    // -40 give 5, 1, 2. The list is a reference, so this reorders the player's own queue. Equal
    // heights keep their former order.
    std::ranges::stable_sort(queue, std::greater{}, [this](uint8_t row) {
        return SelectBtn.at(row) ? SelectBtn[row]->Position().y : 0;
    });
    player->UseComputer = 2;
    PacketWriter order;
    // The message has a fixed length of MaxMakingThingNum bytes. After 5, 1 and 2 the rest is
    // filled with 0, which is no row.
    for (size_t place = 0; place < MaxMakingThingNum; ++place)
        order.Write<uint8_t>(place < queue.size() ? queue[place] : 0);
    Manager<CConnect>()->SedMessage(62, 6, order);
    Manager<CUtensilManage>()->DoContinueMaking(false);
    FormDisAppear();
}

void CComputerForm::DoPauseMaking() {
    const auto model = Manager<CUtensilManage>();
    // Nothing is paused yet at this point; the manager's method is only handed over as the
    // callback of the question.
    Form<CShortMsgForm>()->Ask(gString::STR(kReallyPause), model->SameOrder(model->FindMaker()),
                               Callback::To(model, &CUtensilManage::DoPauseMaking));
}
