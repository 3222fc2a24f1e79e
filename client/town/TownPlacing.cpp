// Selecting a building of the town, dragging it from cell to cell, and putting it down.
#include "client/actions/CRoleAction.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CBuildingDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/map/CMap.h"
#include "client/town/ActionRing.h"
#include "client/town/CTownMapManager.h"
#include "client/town/CUI_BuildInfoForm.h"
#include "client/town/TownBuilding.h"
#include "client/town/TownNotices.h"
#include "client/town/TownPanel.h"
#include "engine/input/Input.h"

using namespace gTownConst;

namespace {

constexpr int kNewSlot = CTownManager::kNewSlot;
constexpr int kLaidInRows[] = {kWall, kRoad, kFlowerBed, kTree};

// Cells are diamonds 100 wide and 50 high, hence the doubled height. At (549, -750) across is 50
// and up is 0, both quotients round up to 1, and the cell is (2, 2).
TPoint Calc_LocalPosToFloorXY(Vec2 position) {
    const float across = position.x - 499, up = 2 * (position.y + 750);
    return {static_cast<int>(std::ceil((across - up) / 100)) + 1,
            static_cast<int>(std::ceil((across + up) / 100)) + 1};
}

// At that cell if it fits into the town there, else at the edge nearby.
TownPlace StartPlace(int type, TPoint cell) {
    TownPlace place{cell.x, cell.y};
    if (TownRules::CheckBuildingInMapRange(type, place)) return place;
    const int size = TownRules::GetBuildingMaxRange(type);
    // x is moved to the last column or to the building's own size, y into 1 to C_MaxGrid_Y - size
    // + 1. A size of 3 thus turns x = 2 into 3. The result may still not fit, so the caller has to
    // check it again.
    if (place.x > C_MaxGrid_X - size) place.x = C_MaxGrid_X;
    if (place.x <= 3) place.x = size;
    place.y = std::clamp(place.y, 1, C_MaxGrid_Y - size + 1);
    return place;
}

bool IsAtLimit(const CTownManager& town, int type) {
    // An unknown type has a MaxNum of 0 and therefore counts as at its limit, so SetNewBuild does
    // not start on it.
    return town.BuildingLimit_GetNow(type) >= DataMgrs::BuildingData->GetOneBuildingData(type).MaxNum;
}

}  // namespace

void CTownMapManager::WithSelected(void (CTownMapManager::*action)(int)) {
    if (IsSelecting()) (this->*action)(m_lifted->slot);
}

void CTownMapManager::Lift(int slot, TownPlace place) {
    if (const auto panel = TownPanel::Instance()) panel->ShowMenu(false);  // it would cover half of the ring
    // Set before the ring opens and the buildings are drawn. KeepRingFree comes last, as it asks
    // whether the opened ring is covered.
    m_lifted = {slot, place, m_town->SameWork(slot)};
    if (m_ring) m_ring->Open(slot);
    ShowBuildings();
    KeepRingFree();
}

void CTownMapManager::SetNewBuild(int type, int level) {
    if (IsAtLimit(*m_town, type)) return;
    // Must come before SetNewBuilding, because cancelling a new building empties the same slot and
    // would wipe out the one just chosen.
    BuildingCancle();
    const TownPlace place =
        StartPlace(type, Calc_LocalPosToFloorXY(Object().FromWorld(QZ::CameraObj()->WorldPosition().XY())));
    if (!TownRules::CheckBuildingInMapRange(type, place)) return Tell(TownNotices::kCannotStandHere);
    // The slot is filled before Lift, which asks the town about the work in it; dragging and
    // confirming later read its BuildID.
    m_town->SetNewBuilding(type, level);
    Lift(kNewSlot, place);
}

void CTownMapManager::OnClickBuildingPic(int slot) {
    const rOneBuilding& building = m_town->Building(slot);
    if (IsSelecting() || !building.Stands()) return;
    SetAtTheCenterOfScreen(building.Place.Cell());
    // Only a building at rest can be lifted; one with work going on or in another state opens its
    // form instead.
    if (building.BuildStatus == Struct_Normal)
        Lift(slot, building.Place);
    else
        Form<CUI_BuildInfoForm>()->SetBuldingBuildInfo(slot);
}

// The camera follows the player's figure, which is hidden here.
void CTownMapManager::SetAtTheCenterOfScreen(TPoint cell) {
    const auto map = CMap::Current();
    if (map && map->RoleAction()) map->RoleAction()->Object().SetPosition(TownBuilding::PositionOf(cell));
}

// Brings a covered ring into sight: its tick could lie below the chat.
void CTownMapManager::KeepRingFree() {
    if (m_lifted && m_ring && m_ring->IsCovered()) SetAtTheCenterOfScreen(m_lifted->place.Cell());
}

// --- Dragging what is lifted; on any other building a finger drags the town

Vec2 CTownMapManager::Finger() const { return Object().FromWorld(Input::PointerWorld()); }

void CTownMapManager::OnDragStart(int slot) {
    if (!IsSelecting() || slot != m_lifted->slot) {
        if (const auto map = CMap::Current()) map->DragStartDo();
    } else if (slot < CTownManager::kFirstRoad) {
        // Keeps the distance between the building and the point that was pressed, so that it does
        // not jump to the finger. Pieces from kFirstRoad on get no grip and stay where they are.
        m_grip = TownBuilding::PositionOf(m_lifted->place.Cell()) - m_pressedAt;
        // Dragging breaks off the row of pieces, and with an empty row AfterRefusal has nothing to
        // go back to.
        m_lifted->row.clear();
    }
}

void CTownMapManager::OnDragEnd() {
    // Takes in the last position of the finger, which needs the grip that the next line clears.
    // That line frees the ring only if a building was being dragged.
    FollowDrag();
    if (std::exchange(m_grip, {})) KeepRingFree();
    if (const auto map = CMap::Current()) map->DragEndDo();
}

void CTownMapManager::FollowDrag() {
    if (!m_grip || !IsSelecting()) return;
    const TPoint cell = Calc_LocalPosToFloorXY(Finger() + *m_grip);
    const TownPlace place{cell.x, cell.y, m_lifted->place.turned};
    // Only the borders of the town hold the building back; it may pass over occupied cells, since
    // BuildingConfirm checks those. Outside the borders it stays at its last valid place.
    if (place == m_lifted->place ||
        !TownRules::CheckBuildingInMapRange(m_town->Building(m_lifted->slot).BuildID, place))
        return;
    m_lifted->place = place;
    ShowLifted();
}

// --- The buttons of the ring

void CTownMapManager::BuildingRotate() {
    if (!IsSelecting() || m_town->Building(m_lifted->slot).BuildID == kWall) return;
    // Whether the turned building fits is not asked here but in BuildingConfirm.
    m_lifted->place.turned = !m_lifted->place.turned;
    ShowLifted();
}

void CTownMapManager::BuildingConfirm() {
    if (!IsSelecting()) return;
    const int type = m_town->Building(m_lifted->slot).BuildID;
    if (!m_grid.CheckBuildingCanBuild(type, m_lifted->place)) return Tell(TownNotices::kCannotStandHere);
    if (m_lifted->slot == kNewSlot) {
        CTownManager::Send_MakeBuild(type, m_lifted->place);
        // Walls, roads, flower beds and trees go on with the next piece until the limit is
        // reached; other types end the selection once they are sent.
        return std::ranges::count(kLaidInRows, type) && !IsAtLimit(*m_town, type) ? GoOnPlacing(type)
                                                                                  : BuildingCancle();
    }
    m_town->Send_MoveBuild(m_lifted->slot, m_lifted->place);
    // Tells BuildingCancle that the ring is closed already. The building stays lifted at its new
    // place.
    m_lifted->sent = true;
    if (m_ring) m_ring->Close();
    ShowLifted();
}

// The next piece waits on a free neighbour, straight on if it can.
void CTownMapManager::GoOnPlacing(int type) {
    TownPlace& place = m_lifted->place;
    // lastBuild moves on to the piece just sent, and the row keeps the cell before it so that
    // AfterRefusal can step back.
    const TPoint laid = place.Cell(), before = std::exchange(lastBuild, laid);
    m_lifted->row.push_back(before);
    std::vector<TPoint> sides(std::begin(TownGrid::kSides), std::end(TownGrid::kSides));
    // Puts the side that leads from the former piece to this one first: after (5, 5) and (6, 5)
    // the first try is (7, 5). The other sides keep their order.
    std::ranges::stable_partition(sides, [&](TPoint side) { return TownGrid::Beside(before, side) == laid; });
    for (const TPoint side : sides)
        if (const TownPlace next{laid.x + side.x, laid.y + side.y, place.turned};
            next.Cell() != before && m_grid.CheckBuildingCanBuild(type, next)) {
            place = next;
            break;
        }
    ShowLifted();
    KeepRingFree();
}

// What the server refuses waits where it was to come, or the row would have a gap. Quick fingers have asked
// for more pieces meanwhile.
void CTownMapManager::AfterRefusal() {
    if (!m_lifted || m_lifted->row.empty()) return;
    std::vector<TPoint>& row = m_lifted->row;
    const int type = m_town->Building(m_lifted->slot).BuildID;
    const TownGrid grid = m_town->Grid();
    // A last cell that is still free was not built on, so the row steps back over it. If (5, 5)
    // stands but (6, 5) and (7, 5) were refused, the piece goes to (7, 5), then to (6, 5), and
    // stops there with lastBuild at (5, 5).
    while (!row.empty() && grid.CheckBuildingCanBuild(type, {lastBuild.x, lastBuild.y})) {
        m_lifted->place = {lastBuild.x, lastBuild.y, m_lifted->place.turned};
        lastBuild = row.back();
        row.pop_back();
    }
    ShowLifted();
    KeepRingFree();
}

void CTownMapManager::BuildingCancle() {
    if (!m_lifted) return;
    // Type 0 marks the slot as empty; this has to happen while m_lifted still tells which slot it
    // was.
    if (m_lifted->slot == kNewSlot) m_town->SetNewBuilding(0, 0);
    if (m_ring && !m_lifted->sent) m_ring->Close();
    m_lifted.reset();
    m_grip.reset();
    ShowBuildings();
}
