/*
 * Lists the standing buildings five to a page and offers the fitting buttons for each. Every
 * change of page goes through SelectPage, which gives each row a slot and a Subject for the
 * building in it, then has SetOneManageBuild fill the row. When the town's revision changes,
 * OnFrame only fills the rows again and leaves their slots alone, so a building that is gone
 * leaves a gap until a page is selected. The buttons act through the map view or CTownManager, and
 * the list itself changes nothing in the town.
 */
#include "client/town/CUI_BuildManageForm.h"

#include "client/base/app/Managers.h"
#include "client/base/data/COneBuildingData.h"
#include "client/base/types/GBig5Fun.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/DimUnless.h"
#include "client/town/CTownMapManager.h"
#include "client/town/TownPictures.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

using namespace gTownConst;

namespace {
// One height for each row of manageBuilds. OnCreateDo indexes both with the same counter, so a
// longer array needs more heights here.
constexpr float kRowHeights[] = {138, 68, -2, -72, -140};

std::vector<int> StandingBuildings() {
    std::vector<int> slots;
    // Slot 0 is left out, which lets SelectPage use 0 to mark a row without a building.
    for (int slot = 1; slot < CTownManager::kFirstRuin; ++slot)
        if (Manager<CTownManager>()->Building(slot).Stands()) slots.push_back(slot);
    return slots;
}

}  // namespace

void CUI_BuildManageForm::OnCreateDo() {
    const auto model = Child("Container/OneBuilding");
    // The model is only a pattern and stays hidden. SetOneManageBuild decides for each copy
    // whether it is seen.
    g_Func::SetGOActive(model, false);
    for (size_t i = 0; i < manageBuilds.size(); ++i) {
        const auto row = manageBuilds[i].OneBuilding =
            CDupFunc::CloneGameObject(model, Vec2{0, kRowHeights[i]});
        if (row) row->SetName(fmt::format("Row_{}", i + 1));
    }
    OnClick("BtnList/Btn_arrow_First", &CUI_BuildManageForm::SelectPage, 1);
    OnClick("BtnList/Btn_arrow_Left", &CUI_BuildManageForm::TurnPage, -1);
    OnClick("BtnList/Btn_arrow_Right", &CUI_BuildManageForm::TurnPage, 1);
    // INT_MAX needs no page count here: SelectPage cuts it down to the last page there is at the
    // time of the press.
    OnClick("BtnList/Btn_arrow_last", &CUI_BuildManageForm::SelectPage, INT_MAX);
    for (const char* arrow : {"BtnList/Btn_arrow_First", "BtnList/Btn_arrow_Left"})
        DimUnless::On(Child(arrow), [this] { return NowPage > 1; });
    // The buildings are counted anew at each test. On page 1, five buildings leave the arrows dim
    // (5 < 5 is false), and a sixth lights them.
    for (const char* arrow : {"BtnList/Btn_arrow_Right", "BtnList/Btn_arrow_last"})
        DimUnless::On(Child(arrow),
                      [this] { return NowPage * manageBuilds.size() < StandingBuildings().size(); });
    OnClick("BtnList/Btn_Close", &CUI_BuildManageForm::Disappear);
}

void CUI_BuildManageForm::OnAppearDo() {
    if (const auto view = CTownMapManager::Instance()) view->BuildingCancle();
    SelectPage(1);
}

void CUI_BuildManageForm::OnFrame() {
    if (!Visible() || !m_revision.Changed(Manager<CTownManager>()->Revision())) return;
    for (const auto& row : manageBuilds) SetOneManageBuild(row);
}

void CUI_BuildManageForm::SelectPage(int page) {
    const auto town = Manager<CTownManager>();
    const std::vector<int> slots = StandingBuildings();
    // Rounds up, so a last page that is not full counts too: 11 buildings give (11 + 4) / 5 = 3
    // pages, and none give 0.
    const int pages = static_cast<int>((slots.size() + manageBuilds.size() - 1) / manageBuilds.size());
    // The upper bound is applied last and wins. In an empty town pages is 0, so NowPage becomes 0
    // and the label reads 0/0. std::clamp would not do here, as its lower bound 1 would lie above
    // the upper one.
    NowPage = std::min(std::max(page, 1), pages);
    // Page 3 starts at index 10. The max keeps page 0 from giving a negative start, which would
    // turn into a huge unsigned index. Rows past the end get slot 0 and are hidden.
    for (size_t index = std::max(NowPage - 1, 0) * manageBuilds.size(); auto& row : manageBuilds) {
        row.idx = index < slots.size() ? slots[index++] : 0;
        row.isStillThere = town->SameBuilding(row.idx);
        SetOneManageBuild(row);
    }
    g_Func::SetLabelShow(Child<Label>("BtnList/Lab_Page"), fmt::format("{}/{}", NowPage, pages));
}

void CUI_BuildManageForm::SetOneManageBuild(const rOneManageBuild& row) {
    const auto town = Manager<CTownManager>();
    const auto view = CTownMapManager::Instance();
    const int slot = row.idx;
    // The view is needed because several buttons below are bound to it. The slot is tested before
    // the Subject, so an empty row is settled without asking it.
    const bool shown = view && slot && row.isStillThere();
    g_Func::SetGOActive(row.OneBuilding, shown);
    if (!shown || !row.OneBuilding) return;
    const rOneBuilding& building = town->Building(slot);
    // Exactly one of the three holds, and work comes first: a damaged building under repair counts
    // as busy, so it is offered the quickening and not a second repair.
    const bool busy = building.IsAtWork(), damaged = !busy && !building.IsWhole(), idle = !busy && !damaged;
    const int minutes = building.BuildTime;

    g_Func::SetspriteNameAndNoSnap(g_Func::GetChildComponent<Sprite>(row.OneBuilding, "Spr_BuildPic"),
                                   TownPictures::IconOf(building.Data(), building.BuildLV));
    const auto write = [&](const char* label, std::string text) {
        g_Func::SetLabelShow(g_Func::GetChildComponent<Label>(row.OneBuilding, label), std::move(text));
    };
    write("Lab_Name", building.Data().Name);
    // The hall is marked as max at every level, other buildings only at their top one.
    write("Lab_Lv", fmt::format("Lv{}{}", building.BuildLV,
                                building.BuildID == kHall || building.IsAtTopLevel() ? "max" : ""));
    // BuildTime counts minutes: 1565 becomes 1 day, 2 hours and 5 minutes.
    write("Lab_Time", GBig5Fun::ToStringSimplified(
                          fmt::format("{}天{}時{}分", minutes / 60 / 24, minutes / 60 % 24, minutes % 60)));
    for (const auto& [label, isTrue] : {std::pair{"Lab_Time", busy},
                                        {"Lab_Updating", building.BuildStatus == Struct_Upgrade},
                                        {"Lab_Exploring", building.BuildStatus == Struct_Search},
                                        {"Lab_Fixing", building.BuildStatus == Struct_Repair},
                                        {"Lab_Broken", damaged}})
        g_Func::SetGOActive(row.OneBuilding->Find(label), isTrue);

    const auto offer = [&](const char* name, bool offered, Callback action) {
        const auto button = g_Func::GetChildComponent<Button>(row.OneBuilding, name);
        g_Func::SetGOActive(button, offered);
        // The action is set anew at each filling, because the same button serves another slot
        // after the page is turned. While binds it to the building that the row was given.
        if (button) button->onClick.Set(While(row.isStillThere, std::move(action)));
    };
    offer("Spr_Position", true, Callback::To(this, &CUI_BuildManageForm::Locate, slot));
    offer("Spr_Quicken", busy, Callback::To(town, &CTownManager::AskToSkipBuilding, slot, Callback()));
    offer("Spr_Heal", damaged, Callback::To(view, &CTownMapManager::DoBuildingFix, slot));
    // Both remaining offers need an idle building, and a search also needs the top level.
    offer("Spr_Upgrate", idle && town->CanUpgrade(slot),
          Callback::To(view, &CTownMapManager::DoBuildingUpgrate, slot));
    offer("Spr_Explore", idle && building.IsAtTopLevel() && town->CanSearchBuilding(slot),
          Callback::To(view, &CTownMapManager::DoBuildingSearch, slot));
}

void CUI_BuildManageForm::Locate(int slot) {
    // The list is closed first, so that it does not cover the building that is then selected on
    // the map.
    Disappear();
    if (const auto view = CTownMapManager::Instance()) view->OnClickBuildingPic(slot);
}
