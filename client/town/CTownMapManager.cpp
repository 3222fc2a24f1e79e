/*
 * Draws the town and keeps the picture in step with CTownManager by comparing revisions once a
 * frame. OnFrame first ends a lift that is over, then redraws through ShowBuildings if the town or
 * the lifted slot has changed, then lets the drag go on. ShowBuildings works out m_grid, and
 * ShowLifted colours the floor from it, so they run in that order. Both rest on what OnStart has
 * found: the town and the models to copy.
 */
#include "client/town/CTownMapManager.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/types/SceneHelpers.h"
#include "client/hud/CMainForm.h"
#include "client/map/CMap.h"
#include "client/town/ActionRing.h"
#include "client/town/TownBuilding.h"
#include "engine/draw/Sprite.h"

static const TypeName<CTownMapManager> kName;

namespace {

constexpr double kMinute = 60, kCrackleSeconds = 3;
constexpr float kFirstScale = 0.75f;
constexpr Vec2 kFloorOffset{0, -75};
constexpr Color kFree{0, 1, 0, 1}, kTaken{1, 0, 0, 1};

}  // namespace

void CTownMapManager::OnStart() {
    m_town = Manager<CTownManager>();
    m_floorModel = Object().Child("Floor/Floor");
    Copy_Buildings = Object().Child("Building");
    // The ring is taken out of the building model before ShowBuildings makes its first copy, else
    // each building would carry a ring of its own.
    if (const auto ring = Object().Child("Building/Container/Container")) {
        ring->SetParent(&Object());
        ring->SetName("Ring");
        m_ring = ring->Add<ActionRing>();
        m_ring->Link(this);
    }
    if (const auto screen = CMainForm::Instance()) screen->InTown();
    if (const auto map = CMap::Current()) map->SetMapAndOthersScale(kFirstScale);
    Repeat(kMinute, kMinute, &CTownMapManager::CountMinute);
    Repeat(0.5, kCrackleSeconds, &CTownMapManager::Crackle);
}

void CTownMapManager::CountMinute() { m_town->CheckBuildingTime(); }

void CTownMapManager::OnFrame() {
    // A lift is over when its building has gone, or when its move was sent and the town no longer
    // waits for it. This is settled before the drawing below uses the lifted slot.
    if (m_lifted && (!m_lifted->isStillThere() || (m_lifted->sent && !m_town->IsMoveWaiting())))
        BuildingCancle();
    // -1 stands for no lift, since 0 is a slot too. Lifting or dropping thus redraws even while
    // the town's revision stays the same.
    if (m_drawn.Changed(m_town->Revision(), m_lifted ? m_lifted->slot : -1)) ShowBuildings();
    FollowDrag();
}

void CTownMapManager::OnLateFrame() {
    if (const auto map = CMap::Current()) Object().SetScale(map->MapScale());
}

void CTownMapManager::ShowBuildings() {
    const int lifted = m_lifted ? m_lifted->slot : -1;
    const TownGrid whole = m_town->Grid();
    m_grid = m_lifted ? m_town->Grid(lifted) : whole;
    for (int slot = 0; slot < CTownManager::kSlots; ++slot) {
        const rOneBuilding& building = m_town->Building(slot);
        Ref<TownBuilding>& shown = m_shown[slot];
        // The lifted slot is drawn even if nothing stands in it, as a new building has no place in
        // the town yet.
        if (slot != lifted && !building.Stands()) {
            if (shown) Destroy(&shown->Object());
            continue;
        }
        if (!shown) {
            if (!Copy_Buildings) continue;
            const auto copy = Copy_Buildings->Copy(&Object(), fmt::format("Building_{}", slot));
            shown = copy->Add<TownBuilding>();
            shown->Link(this, slot);
        }
        // The others get their picture as if the lifted building had already left, while the
        // lifted one is judged by the grid that still holds it.
        shown->Show(building, TownPictures::GetBuildPicName(building, slot, slot == lifted ? whole : m_grid));
        if (slot != lifted) shown->SetBuildPos(building.Place, false);
        shown->Object().SetActive(true);
    }
    ShowLifted();
}

void CTownMapManager::ShowLifted() {
    for (const auto& cell : m_floor) cell->Object().SetActive(false);
    if (!m_lifted || !m_shown[m_lifted->slot]) return;
    TownBuilding& shown = *m_shown[m_lifted->slot];
    shown.SetBuildPos(m_lifted->place, true);
    if (m_ring) m_ring->Follow(shown.Object().Position().XY());
    // Once the move is sent, building and ring stay at the new place, but no cells are coloured
    // any more.
    if (m_lifted->sent || !m_floorModel || !m_floorModel->Get<Sprite>()) return;

    const int type = m_town->Building(m_lifted->slot).BuildID;
    const Color color = m_grid.CheckBuildingCanBuild(type, m_lifted->place) ? kFree : kTaken;
    // m_floor is a pool that only grows: ShowLifted has hidden all of it, and this loop takes
    // sprites from the front again. A footprint of four cells with one out of range lights three;
    // if all four are in range later, one more is cloned.
    for (size_t used = 0; const TPoint cell : TownRules::Footprint(type, m_lifted->place)) {
        if (!TownRules::IsInBuildingRange(cell)) continue;
        if (used == m_floor.size()) m_floor.push_back(CDupFunc::CloneGameObject<Sprite>(m_floorModel, {}));
        Sprite& floor = *m_floor[used++];
        floor.SetColor(color);
        floor.Object().SetPosition(TownBuilding::PositionOf(cell) + kFloorOffset);
        floor.Object().SetActive(true);
    }
}

// --- Sounds

void CTownMapManager::PlayWorkSound() { QZ::PlaySEB("TownWork"); }

void CTownMapManager::AfterRemoval() {
    BuildingCancle();
    QZ::PlaySEB("TownRemoval");
}

void CTownMapManager::Crackle() {
    // The first fire found ends the search, so several fires at once still make one sound.
    for (int slot = 1; slot < CTownManager::kFirstRuin; ++slot)
        if (m_town->Building(slot).Calamity) return QZ::PlaySEB("TownFire");
}
