#pragma once
// The player's town on the screen, for as long as its scene lasts. It follows CTownManager, and changes
// nothing there before the server has answered: a building that is being moved is only shown elsewhere.
//
// Its code stands in CTownMapManager.cpp (drawing), TownPlacing.cpp and TownActions.cpp.
#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Watch.h"
#include "client/town/CTownManager.h"

class ActionRing;
class Sprite;
class TownBuilding;

class CTownMapManager final : public CSingleView<CTownMapManager> {
public:
    static void PlayWorkSound();
    void AfterRemoval();
    void AfterRefusal();  // of a new building

    // --- Selecting, placing and moving. One building at a time is lifted, with the ring around it.
    bool IsSelecting() const { return m_lifted && !m_lifted->sent; }
    TPoint LiftedCell() const { return m_lifted ? m_lifted->place.Cell() : TPoint{}; }
    void WithSelected(void (CTownMapManager::*action)(int slot));
    void SetNewBuild(int type, int level);
    void OnClickBuildingPic(int slot);
    void OnPress() { m_pressedAt = Finger(); }
    void OnDragStart(int slot);
    void OnDragEnd();
    void BuildingRotate();
    void BuildingConfirm();
    void BuildingCancle();

    // --- What the ring and the list of buildings do
    void DoBuildingUpgrate(int slot);
    void DoBuildingSearch(int slot);
    void DoBuildingFix(int slot);
    void BuildingRefarm(int slot);
    void BuildingDestroy(int slot);

    void OnStart() override;
    void OnFrame() override;
    void OnLateFrame() override;  // takes the zoom of the map

private:
    struct Lifted {
        int slot;
        TownPlace place;
        Subject isStillThere;
        bool sent = false;          // the server is asked to move it there
        std::vector<TPoint> row{};  // what lastBuild was before each piece since the last drag
    };

    void CountMinute();
    void ShowBuildings();
    void ShowLifted();
    void Crackle();
    void Lift(int slot, TownPlace place);
    void FollowDrag();
    void GoOnPlacing(int type);
    void KeepRingFree();
    static void SetAtTheCenterOfScreen(TPoint cell);
    Vec2 Finger() const;

    Ref<CTownManager> m_town;
    Ref<SceneObject> Copy_Buildings, m_floorModel;
    std::array<Ref<TownBuilding>, CTownManager::kSlots> m_shown;
    std::vector<Ref<Sprite>> m_floor;  // the green or red cells below what is lifted
    Ref<ActionRing> m_ring;
    Watch<int, int> m_drawn;
    TownGrid m_grid;  // without what is lifted

    std::optional<Lifted> m_lifted;
    Vec2 m_pressedAt;
    std::optional<Vec2> m_grip;  // from the finger to the building that it drags
    TPoint lastBuild;            // of pieces that are laid one after the other
};
