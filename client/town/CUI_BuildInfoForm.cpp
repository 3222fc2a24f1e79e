/*
 * Runs one form with five pages, each about a single slot of the town. The public setters all end
 * in Open, which stores page, slot, type and level and shows the form only if HasSomethingToShow
 * agrees. OnFrame fills the page again when the town's revision changes, and closes it once there
 * is nothing left to show. Cost and Missing are worked out anew from the town at each call, so
 * labels, buy buttons and the confirm button go by the same numbers. Questions that wait for an
 * answer are tied to the current opening through SamePage.
 */
#include "client/town/CUI_BuildInfoForm.h"

#include "client/base/app/Managers.h"
#include "client/base/data/CBuildingDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/GBig5Fun.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/Tell.h"
#include "client/shop/CShoppingManager.h"
#include "client/town/CTownMapManager.h"
#include "client/town/TownNotices.h"
#include "client/town/TownPanel.h"
#include "client/town/TownPictures.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

using namespace gTownConst;
using namespace TownNotices;

namespace {

constexpr int kAskCancelWork = 45002;
// Indexed by resource, so the order must follow the resource constants: the one with index 3 is
// written to Label_6 and bought with Btn_6.
constexpr int kResourceParts[] = {2, 3, 5, 6};  // in the names of their labels and buttons
constexpr Color kEnough{1, 1, 1, 1}, kTooLittle{1, 0, 0, 1};
// Red can be read on brown only within a light rim.
constexpr Color kDarkRim{0.29f, 0.2f, 0.19f, 1}, kLightRim{1, 0.96f, 0.85f, 1};

CTownManager& Town() { return *Manager<CTownManager>(); }
const COneBuildingData& DataOf(int type) { return DataMgrs::BuildingData->GetOneBuildingData(type); }

const char* WordFor(int status) {
    switch (status) {
        case Struct_Making:
            return " 建築中";
        case Struct_Damage:
            return " 損毀";
        case Struct_Broken:
            return " 破壞";
        case Struct_Repair:
            return " 修復中";
        case Struct_Upgrade:
            return " 升級中";
        case Struct_Search:
            return " 搜尋中";
        case Struct_GenerateItem:
            return " 生產中";
        default:
            return "";
    }
}

void CloseMenu() {
    if (const auto panel = TownPanel::Instance()) panel->ShowMenu(false);
}

}  // namespace

// --- Opening

void CUI_BuildInfoForm::SetBuilding(int type, int level) {
    Open(Page::New, CTownManager::kNewSlot, type, level);
}
void CUI_BuildInfoForm::SetUpgrade(int slot) { Open(Page::Upgrade, slot); }
void CUI_BuildInfoForm::SetRepair(int slot) { Open(Page::Repair, slot); }
void CUI_BuildInfoForm::SetRefarm(int slot) { Open(Page::Refarm, slot); }
void CUI_BuildInfoForm::SetBuldingBuildInfo(int slot) { Open(Page::Work, slot); }

void CUI_BuildInfoForm::Open(Page page, int slot) {
    // Type and level are copied at this moment and not followed later. HasSomethingToShow relies
    // on that to notice a finished upgrade.
    Open(page, slot, Town().Building(slot).BuildID, Town().Building(slot).BuildLV);
}

void CUI_BuildInfoForm::Open(Page page, int slot, int type, int level) {
    m_page = page;
    SelectIdx = slot;
    SelectID = type;
    SelectLv = level;
    m_sowings = 0;
    // Raising the count makes each Subject from an earlier SamePage fail, even if the form now
    // shows the same slot again.
    ++m_openings;
    // A new building has nothing in the town to watch, so its Subject stays empty and
    // HasSomethingToShow skips it. Sowing only needs the building to remain, while the other pages
    // also depend on its work.
    m_building = page == Page::New      ? Subject()
                 : page == Page::Refarm ? Town().SameBuilding(slot)
                                        : Town().SameWork(slot);
    SetVisible(HasSomethingToShow());
}

bool CUI_BuildInfoForm::HasSomethingToShow() const {
    if (!DataOf(SelectID).ID || (m_building && !m_building())) return false;
    const rOneBuilding& building = Town().Building(SelectIdx);
    // The work page lasts until WorkDone() is exactly 1, the value that counts as finished here.
    if (m_page == Page::Work) return building.WorkDone() != 1;
    // Else the confirm button would pay for an upgrade whose price was never shown.
    if (m_page == Page::Repair) return !building.IsWhole();
    // SelectLv is the level at opening. If a building opened at level 3 reaches level 4 meanwhile,
    // the page closes instead of turning into an offer for level 5.
    return m_page != Page::Upgrade || building.BuildLV == SelectLv;
}

Subject CUI_BuildInfoForm::SamePage() {
    // The Ref is held instead of a bare this and tested first, because the answer to a question
    // may come after the form is gone.
    return [form = Ref(this), opening = m_openings] {
        return form && form->Visible() && form->m_openings == opening && form->HasSomethingToShow();
    };
}

void CUI_BuildInfoForm::OnCreateDo() {
    for (const char* button : {"Btn_Close", "Btns/Btn_Cancle", "Btns3/Btn_Cancle"})
        OnClick(button, &CUI_BuildInfoForm::Disappear);
    OnSpend("Btns/Btn_Confirm", &CUI_BuildInfoForm::BtnConfirm_OnClickDo);
    OnClick("Btns2/Btn_Cancle", &CUI_BuildInfoForm::BtnCancleBuilding_OnClickDo);
    OnClick("Btns2/Btn_Confirm", &CUI_BuildInfoForm::BtnSkipBuilding_OnClickDo);
    OnSpend("Btns3/Btn_Confirm", &CUI_BuildInfoForm::BtnComfirmRefarm_OnClickDo);
    OnClick("Container_Refarm/Btn_Add", &CUI_BuildInfoForm::AddSowings, 1);
    OnClick("Container_Refarm/Btn_Dec", &CUI_BuildInfoForm::AddSowings, -1);
    for (const char* box : {"BuildingInfos", "BuildingInfos3"})
        for (const int resource : {kMetal, kStone, kFood})  // people can't be bought
            OnClick(fmt::format("{}/Btn_{}", box, kResourceParts[resource]), &CUI_BuildInfoForm::AddSource,
                    resource);
}

void CUI_BuildInfoForm::AfterShowStateChange() {
    if (const auto panel = TownPanel::Instance(); panel && !Visible()) panel->SetSelectNone();
}

void CUI_BuildInfoForm::OnFrame() {
    // While the form is hidden the test stops before Changed, so a change is not used up unseen
    // and the page is refreshed once it is visible again.
    if (!Visible() || !m_revision.Changed(Town().Revision())) return;
    if (!HasSomethingToShow()) return Disappear();
    if (FShowObj()) OnAppearDo();
}

// --- Showing

TownCost CUI_BuildInfoForm::Cost() const {
    const rOneBuilding& building = Town().Building(SelectIdx);
    // Sowing is priced as that many new flower beds of level 1, whatever level the field has. With
    // no sowings chosen the cost is zero.
    if (m_page == Page::Refarm) return TownRules::Calc_BuildCost(DataOf(kFlowerBed), 1).Times(m_sowings);
    if (m_page == Page::Repair)
        return TownRules::RepairCost(building.Data(), SelectLv, building.BuildHp, building.BuildMaxHp);
    if (m_page == Page::New) return TownRules::Calc_BuildCost(DataOf(SelectID), SelectLv);
    // An upgrade costs what building the next level would: from level 3, the price of level 4.
    // People are set to zero, so an upgrade is never held up by them. For the wall the price is
    // multiplied by the limit the town now gives for wall pieces.
    TownCost cost = TownRules::Calc_BuildCost(building.Data(), SelectLv + 1);
    cost.of[kPeople] = 0;
    return cost.Times(SelectID == kWall ? Town().BuildingLimit_GetNow(kWall) : 1);
}

int CUI_BuildInfoForm::Missing(int resource) const {
    // Never below zero: a cost of 500 with 420 in store leaves 80 missing, with 600 in store 0.
    // Callers may therefore add up the results without a surplus of one resource hiding the lack
    // of another.
    return std::max(Cost().of[resource] - Town().Resource(resource).Whole(), 0);
}

void CUI_BuildInfoForm::ShowText(std::string_view label, std::string text) {
    g_Func::SetLabelShow(Child<Label>(label), std::move(text));
}

void CUI_BuildInfoForm::OnAppearDo() {
    // New, Upgrade and Repair share one layout with costs, while Work and Refarm have their own.
    // Each part is switched on or off every time, since the form is reused from page to page.
    const bool work = m_page == Page::Work, refarm = m_page == Page::Refarm, costs = !work && !refarm;
    for (const auto& [part, shown] : {std::pair{"Label_BuildingInfo", !refarm},
                                      {"Container_Refarm", refarm},
                                      {"Btns", costs},
                                      {"Btns2", work},
                                      {"Btns3", refarm},
                                      {"BuildingInfos", costs},
                                      {"BuildingInfos2", work},
                                      {"BuildingInfos3", refarm}})
        g_Func::SetGOActive(Child(part), shown);
    const COneBuildingData& data = DataOf(SelectID);
    const rOneBuilding& building = Town().Building(SelectIdx);
    // Indexed by the value of Page, so the order must stay that of the enum: New, Upgrade, Repair,
    // Work, Refarm.
    const char* const words[] = {"", " 升級", " 修復", WordFor(building.BuildStatus),
                                 " 連續耕作"};  // by page
    ShowText("Label_BuildingName",
             fmt::format("LV{} {}{}", SelectLv, std::string(data.Name),
                         GBig5Fun::ToStringSimplified(words[static_cast<int>(m_page)])));
    ShowText("Label_BuildingInfo", data.Desc);
    g_Func::SetspriteNameAndNoSnap(Child<Sprite>("Sprite_BuildingPic"), TownPictures::IconOf(data));
    if (work) return ShowWork();
    if (refarm) return ShowSowings();

    ShowCost("BuildingInfos");
    // The cost holds minutes: 135 is shown as 2 hours and 15 minutes.
    ShowText("BuildingInfos/Label_Hour", std::to_string(Cost().minutes / 60));
    ShowText("BuildingInfos/Label_Min", std::to_string(Cost().minutes % 60));
    // A repair shows the hit points left now, the other pages the full number at the level to be
    // reached. The comparison adds 1 for an upgrade only, so level 3 shows the value of level 4.
    ShowText("BuildingInfos/Label_4",
             std::to_string(m_page == Page::Repair
                                ? building.BuildHp
                                : TownRules::Calc_BuildMaxHp(data, SelectLv + (m_page == Page::Upgrade))));
}

void CUI_BuildInfoForm::ShowCost(const std::string& box) {
    for (int resource = 0; resource < kResources; ++resource) {
        const int cost = Cost().of[resource], part = kResourceParts[resource];
        // Sowing warns already when it takes the last there is.
        const bool scarce =
            m_page == Page::Refarm ? Town().Resource(resource).Town_Have <= cost : Missing(resource) > 0;
        if (const auto label = Child<Label>(fmt::format("{}/Label_{}", box, part))) {
            g_Func::SetLabelShow(label, std::to_string(cost));
            label->SetColor(scarce ? kTooLittle : kEnough);
            label->SetEffect(TextEffect::Outline, scarce ? kLightRim : kDarkRim);
        }
        // The buy button goes by Missing alone. A sowing that costs 100 with exactly 100 in store
        // is written in red, yet has nothing to buy.
        g_Func::SetGOActive(Child(fmt::format("{}/Btn_{}", box, part)),
                            resource != kPeople && Missing(resource) > 0);
    }
}

void CUI_BuildInfoForm::ShowWork() {
    const rOneBuilding& building = Town().Building(SelectIdx);
    if (const auto bar = Child<Sprite>("BuildingInfos2/BuildingBar")) bar->SetFill(building.WorkDone());
    // The share is clamped and then cut, not rounded: 0.999 gives 99, so 100 appears only when the
    // work is complete.
    ShowText("BuildingInfos2/Label_1", std::to_string(static_cast<int>(Clamp01(building.WorkDone()) * 100)));
    // BuildTime counts minutes, so 125 becomes 2 hours and 5 minutes.
    ShowText("BuildingInfos2/Label_2", std::to_string(building.BuildTime / 60));
    ShowText("BuildingInfos2/Label_3", std::to_string(building.BuildTime % 60));
}

void CUI_BuildInfoForm::ShowSowings() {
    // If more is booked than the limit allows, room is 0 and not negative, which keeps the bounds
    // of the clamp below in order.
    const int booked = Town().Building(SelectIdx).Extract, room = std::max(MaxReFarmTimes - booked, 0);
    // The clamp stands here and not in AddSowings, so it also works when the town changes: with 4
    // chosen and room shrunk to 3, the choice drops to 3 before anything is priced.
    m_sowings = std::clamp(m_sowings, 0, room);
    ShowText("Label_NowTimes", std::to_string(booked));
    ShowText("Label_CanAddTimes", std::to_string(room));
    ShowText("Label_AddTimes", std::to_string(m_sowings));
    ShowText("Label_TotalTimes", std::to_string(booked + m_sowings));
    for (const auto& [name, usable] : {std::pair{"Btns3/Btn_Confirm", m_sowings > 0},
                                       {"Container_Refarm/Btn_Dec", m_sowings > 0},
                                       {"Container_Refarm/Btn_Add", m_sowings < room}})
        if (const auto button = Child<Button>(name)) button->SetUsable(usable);
    ShowCost("BuildingInfos3");
}

// --- Buttons

void CUI_BuildInfoForm::BtnConfirm_OnClickDo() {
    CloseMenu();
    // People are checked before any purchase is offered, because points cannot make up for them
    // and would be spent without making the order possible.
    if (Missing(kPeople)) return Tell(kTooFewPeople);
    // One point is counted for each missing unit: 80 metal and 20 food make 100. The first operand
    // is 64 bits wide, so the whole sum is, and three large ints can't overflow. It is a lambda so
    // that the sum can be taken again when the answer comes.
    const auto points = [this] { return int64_t{Missing(kMetal)} + Missing(kStone) + Missing(kFood); };
    if (const int64_t missing = points()) {
        const int purpose = m_page == Page::New      ? Struct_Making
                            : m_page == Page::Repair ? Struct_Repair
                                                     : Struct_Upgrade;
        // The request names no price, and in a fire a repair soon costs more.
        const auto noDearer = [points, missing] { return points() > 0 && points() <= missing; };
        // After a question about 100 points, a yes still counts if 60 are missing by then, but not
        // at 120 or at 0.
        Ask(AskToBuyAllMissing(missing), Both(SamePage(), noDearer), Callback::Do(this, [this, purpose] {
                Town().Send_BuyBuildSource(SelectIdx, SelectID, purpose);
            }));
        return;
    }
    if (m_page == Page::New) {
        // Nothing is sent to the server for a new building yet: the map view takes over type and
        // level, and the player has to place it first.
        if (const auto view = CTownMapManager::Instance()) view->SetNewBuild(SelectID, SelectLv);
    } else if (Town().Building(SelectIdx).IsWhole()) {
        Town().Send_UpgrateBuild(SelectIdx);
    } else {
        Town().Send_RepairBuild(SelectIdx);
    }
    Disappear();
}

void CUI_BuildInfoForm::AddSource(int resource) {
    // A single purchase is capped at 65535. If 70000 are missing, the player is asked about 65535,
    // and the other 4465 stay missing for a further press.
    const int amount = std::min(Missing(resource), int{UINT16_MAX});
    if (amount == 0 || Town().IsBuyingAllMissing()) return;
    // The amount is at least 1 here, so the cast to unsigned keeps its value. As in the confirm
    // button, one unit costs one point.
    if (Manager<CShoppingManager>()->SavePoint() < static_cast<uint32_t>(amount)) return Tell(kNoPointsToBuy);
    // On a slow line it may just have been bought.
    const auto isMissing = [this, resource] { return Missing(resource) > 0; };
    Ask(AskToBuy(resource, amount, /*isMissing=*/true), Both(SamePage(), isMissing),
        Callback::Do(this, [resource, amount] { Town().Send_BuyOneSource(resource, amount); }));
}

void CUI_BuildInfoForm::BtnCancleBuilding_OnClickDo() {
    // The question is tied to this opening. If the work ends or another building is opened before
    // the answer, SamePage fails, so the order can't hit a slot the player was not asked about.
    Ask(gString::STR(kAskCancelWork), SamePage(), Callback::Do(this, [this] {
            Town().Send_CancleBuilding(SelectIdx);
            Disappear();
        }));
}

void CUI_BuildInfoForm::BtnSkipBuilding_OnClickDo() {
    CloseMenu();
    // Closing is passed on as a callback and not done here, so the page stays while the player is
    // still deciding.
    Town().AskToSkipBuilding(SelectIdx, Callback::To(this, &CUI_BuildInfoForm::Disappear));
}

void CUI_BuildInfoForm::AddSowings(int more) {
    // The sum may leave its range for a moment, such as -1 after a press at 0. ShowSowings brings
    // it back before it is shown or priced.
    m_sowings += more;
    ShowSowings();
}

void CUI_BuildInfoForm::BtnComfirmRefarm_OnClickDo() {
    // With no sowings chosen nothing is sent, but the form closes all the same.
    if (m_sowings > 0) CTownManager::Send_TownYubeFram(SelectIdx, m_sowings);
    Disappear();
}
