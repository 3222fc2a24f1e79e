/*
 * Runs the bars above and below the town: resources and figures at the top, the menu of buildings
 * at the bottom. OnStart wires the buttons; from then on OnFrame watches the town's revision and
 * refills the figures and the open page when it changes. ShowMenu fetches the list of types and
 * SetDownPage shows ten of them, with SelectPage as the state by which TypeAt turns an entry into
 * a type. Choosing an entry leads to the build form, and buying a resource goes through a question
 * first.
 */
#include "client/town/TownPanel.h"

#include "client/base/app/Managers.h"
#include "client/base/data/CBuildingDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/map/CMap.h"
#include "client/shop/CShoppingManager.h"
#include "client/social/chat/CUI_NewChatMsgForm.h"
#include "client/town/CTownMapManager.h"
#include "client/town/CUI_BuildInfoForm.h"
#include "client/town/CUI_BuildManageForm.h"
#include "client/town/TownNotices.h"
#include "client/town/TownPictures.h"
#include "engine/draw/Sprite.h"
#include "engine/input/EventTrigger.h"
#include "engine/text/Label.h"

static const TypeName<TownPanel> kName;

using namespace gTownConst;
using namespace TownNotices;

namespace {

constexpr int MaxTownDownSelect = 10;  // entries of a page

std::string EntryName(int entry) { return fmt::format("DownInfo/Panel_Shift/Btn_Building_{}", entry); }
int64_t Points() { return Manager<CShoppingManager>()->SavePoint(); }

}  // namespace

void TownPanel::OnStart() {
    m_btn_ListUp = Child("DownInfo/Btn_Up");
    m_menu = Child("DownInfo/Panel_Shift");
    if (const auto exit = Child<Button>("TopInfo/Btn_1"))
        exit->onClick.Set(Callback::To(Manager<CTownManager>(), &CTownManager::Send_EnterTown));
    const auto zoom = [this](const char* name, void (CMap::*press)(), void (CMap::*release)()) {
        const auto button = Child(name);
        // If there is no map at this moment, the zoom buttons are left without an action.
        if (!button || !CMap::Current()) return;
        button->GetOrAdd<EventTrigger>()->onPress.Set(Callback::To(CMap::Current(), press));
        button->Get<EventTrigger>()->onRelease.Set(Callback::To(CMap::Current(), release));
    };
    zoom("TopInfo/Btn_2", &CMap::OnPress_AddScale, &CMap::onRelease_AddScale);
    zoom("TopInfo/Btn_3", &CMap::OnPress_DecSale, &CMap::onRelease_DecScale);
    Form<CUI_BuildManageForm>()->OpenWith(Child<Button>("TopInfo/Btn_4"));
    // People are left out: their box gets no button to buy more.
    for (const int resource : {kMetal, kStone, kFood})
        OnClick(fmt::format("TopInfo/T{}/Btn_Add", resource + 1), &TownPanel::AddSource, resource);
    OnClick("DownInfo/Btn_Up", &TownPanel::ShowMenu, true);
    OnClick("DownInfo/Panel_Shift/Btn_Down", &TownPanel::ShowMenu, false);
    OnClick("DownInfo/Panel_Shift/Btn_Left", &TownPanel::TurnPage, -1);
    OnClick("DownInfo/Panel_Shift/Btn_Right", &TownPanel::TurnPage, 1);
    DimUnless::On(Child("DownInfo/Panel_Shift/Btn_Left"), [this] { return SelectPage > 1; });
    // Lit while entries remain after this page: on page 1 not with 10 types, but with 11.
    DimUnless::On(Child("DownInfo/Panel_Shift/Btn_Right"),
                  [this] { return SelectPage * MaxTownDownSelect < std::ssize(m_CanBuildingList); });
    for (int entry = 1; entry <= MaxTownDownSelect; ++entry)
        OnClick(EntryName(entry), &TownPanel::Onclick_DownSelect, entry);
    g_Func::SetGOActive(m_menu, false);
}

void TownPanel::OnFrame() {
    const auto view = CTownMapManager::Instance();
    g_Func::SetGOActive(m_btn_ListUp, m_menu && !m_menu->IsSelfActive() && view && !view->IsSelecting());
    if (!m_revision.Changed(Manager<CTownManager>()->Revision())) return;
    InitTopInfo();
    // Refreshes the counts; the list of types itself is fetched only when the menu opens.
    if (m_menu && m_menu->IsSelfActive()) SetDownPage(SelectPage);
}

// --- Resources

void TownPanel::InitTopInfo() {
    const auto town = Manager<CTownManager>();
    const auto show = [this](int box, int label, std::string text) {
        g_Func::SetLabelShow(Child<Label>(fmt::format("TopInfo/T{}/Label_{}", box, label)), std::move(text));
    };
    int box = 1;
    for (; box <= kResources; ++box) {
        const rTownTopInfo& resource = town->Resource(box - 1);
        show(box, 1, std::to_string(resource.Whole()));
        show(box, 3, std::to_string(resource.Town_Max));
        show(box, 4, fmt::format("+{}", resource.Town_GetPerHour));
    }
    // The box number goes on from the resources, so the first figure lands in box kResources + 1.
    for (const int figure : town->Figures()) show(box++, 4, std::to_string(figure));
}

// A tenth of the store, as far as room and points allow; a point buys one.
void TownPanel::AddSource(int resource) {
    const rTownTopInfo& store = Manager<CTownManager>()->Resource(resource);
    // Rounded up so that a started unit takes up room: 99.2 of 100 leaves 0.
    const int room = store.Town_Max - static_cast<int>(std::ceil(static_cast<float>(store.Town_Have)));
    if (Points() == 0) return Tell(kNoPointsToBuy);
    if (room <= 0) return Tell(kStoreIsFull);
    // With a store of 5000, room for 300 and 1000 points this is the least of 500, 300 and 1000,
    // so 300. A store below 10 gives 0, and no question is asked.
    const int amount = static_cast<int>(std::min<int64_t>({store.Town_Max / 10, room, Points()}));
    if (amount == 0) return;
    Ask(AskToBuy(resource, amount, /*isMissing=*/false), SameObject(this),
        Callback::Do(this, [resource, amount] {
            // Points may have been spent while the question was open, so they are looked up again.
            if (Points() < amount) return Tell(kNoPointsToBuy);
            Manager<CTownManager>()->Send_BuyOneSource(resource, amount);
        }));
}

// --- The menu

void TownPanel::ShowMenu(bool shown) {
    // Opening an open menu does nothing, so the page in view isn't set back to 1.
    if (!m_menu || m_menu->IsSelfActive() == shown) return;
    m_menu->SetActive(shown);
    SetSelectNone();
    const auto chat = Form<CUI_NewChatMsgForm>();  // has the same place
    if (!shown) return chat->Appear();
    chat->Disappear();
    m_CanBuildingList = Manager<CTownManager>()->CanBuildingList();
    SetDownPage(1);
}

int TownPanel::TypeAt(int entry) const {
    // Entries count from 1: page 2, entry 3 is index 12. Past the end the type is 0, which
    // SetDownPage treats as an entry to hide.
    const size_t index = (SelectPage - 1) * MaxTownDownSelect + entry - 1;
    return index < m_CanBuildingList.size() ? m_CanBuildingList[index] : 0;
}

void TownPanel::SetDownPage(int page) {
    const int pages =
        (static_cast<int>(m_CanBuildingList.size()) + MaxTownDownSelect - 1) / MaxTownDownSelect;
    // 23 types make (23 + 9) / 10 = 3 pages. The lower bound is applied last, because an empty
    // list has 0 pages and the page must still be 1. SelectPage is set before the loop since
    // TypeAt reads it.
    SelectPage = std::max(std::min(page, pages), 1);
    for (int entry = 1; entry <= MaxTownDownSelect; ++entry) {
        const auto object = Child(EntryName(entry));
        const COneBuildingData& data = DataMgrs::BuildingData->GetOneBuildingData(TypeAt(entry));
        g_Func::SetGOActive(object, data.ID != 0);
        if (!object || !data.ID) continue;
        const auto show = [&](const char* label, std::string text) {
            g_Func::SetLabelShow(g_Func::GetChildComponent<Label>(object, label), std::move(text));
        };
        g_Func::SetspriteNameAndNoSnap(g_Func::GetChildComponent<Sprite>(object, "Icon"),
                                       TownPictures::IconOf(data));
        show("Label_Name", data.Name);
        show("Label_1", std::to_string(Manager<CTownManager>()->BuildingLimit_GetNow(data.ID)));
        show("Label_3", std::to_string(data.MaxNum));
    }
}

void TownPanel::Highlight(int chosen) {
    // A number that is no entry, such as 0, takes the mark off all of them.
    for (int entry = 1; entry <= MaxTownDownSelect; ++entry)
        g_Func::SetGOActive(Child(EntryName(entry) + "/Yellow"), entry == chosen);
}

void TownPanel::Onclick_DownSelect(int entry) {
    Highlight(entry);
    const auto town = Manager<CTownManager>();
    const int type = TypeAt(entry);
    if (town->BuildingLimit_GetNow(type) >= DataMgrs::BuildingData->GetOneBuildingData(type).MaxNum)
        return Tell(kAtLimit);
    // Walls share one level, which RevWallLevel sets for all of them, so a new one is offered at
    // that level; other types start at 1.
    Form<CUI_BuildInfoForm>()->SetBuilding(type, type == kWall ? town->GetWallLv() : 1);
}
