#pragma once
// The map of the game scene, on the object "Map": its ground and scenery
// around the camera, where one can go on it, and the walk of the local player.
// Figures hang below it. A cut-scene may have a second one of its own.
//
// A place is a point of this object: 0,0 is the map's top left corner, and y is negative below it. Its code
// stands in CMap.cpp (entering), MapView.cpp (camera and refresh) and MapWalk.cpp (taps and walking).
#include <deque>
#include <memory>
#include <optional>
#include <vector>

#include "client/base/types/E_Block.h"
#include "client/base/types/E_TrafficKind.h"
#include "client/base/types/TPoint.h"
#include "engine/core/SceneObject.h"

class BlockView;
class CCameraManager;
class CGroundManager;
class COneDownloadRec;
class CRoleAction;
class Cplayer;
class DoorPictures;
class GroundPieces;
class Joystick;
class SceneElements;
class SpriteAnimation;
enum class E_LandType : uint8_t;
struct COneGroundData;

class CMap final : public Component {
public:
    static Ref<CMap> Current() { return s_current; }   // that the player is on; empty in other scenes
    static Ref<CMap> Instance() { return s_current; }  // the same, for Owner<CMap>()
    // What is on the screen, or will be before the player's leg of the walk ends.
    static inline Rect PlayerSeenRect;

    // --- Entering the scene, in two steps with the loading of its events between them
    void MainEveScenePrepare();
    void SetEvent();
    void PlaySceneBGM();
    void SetSceneLight();

    // --- The ground
    const std::shared_ptr<COneGroundData>& CurrentGround() const { return FCurrGround; }  // may be null
    bool CheckGroundDataLoad() const { return FCurrGround != nullptr; }
    int FGroundW() const;
    int FGroundH() const;
    Rect FrcGround() const;  // the whole map
    bool IsMazeGround() const;
    Ref<SceneObject> GroundObj() const { return Object().Child("Ground"); }
    static void OnCompleteDownloadAtlas(const COneDownloadRec& record);  // of ground, scenery or tiles

    // --- The local player's figure
    Ref<CRoleAction> RoleAction() const { return m_RoleAction; }
    void UpdateRoleFace();       // dresses it anew
    void ShowModelingEquip();    // only in the items that have the look of another
    void RefreshPlayerDestXY();  // notes in the player's record where it stands

    // --- The camera, and what is shown around it. Requests of one frame end in one refresh, which fetches
    // and shows what comes into sight; one without `load` also hides what has left it.
    Ref<CCameraManager> CameraManager() const { return m_CameraManager; }
    void AdjCamera();
    void RefreshMap(bool bMovie = false);  // at the camera
    void RefreshMap(Vec2 place, bool load, bool bMovie = false);
    void DoMapRefresh();  // at the last place once more
    void UpdateDoRefreshMap();
    bool isShowBlock() const;  // for developers: the blocks, and the zones of the doors
    void SetShowBlock(bool show);

    // --- Zoom and drag, in the player's own town
    float MapScale() const { return m_MapScale; }
    void SetMapAndOthersScale(float scale);
    void OnPress_AddScale() { m_bOnPressingAddSacle = true; }
    void onRelease_AddScale() { m_bOnPressingAddSacle = false; }
    void OnPress_DecSale() { m_bOnPressingDecSacle = true; }
    void onRelease_DecScale() { m_bOnPressingDecSacle = false; }
    void DragStartDo();
    void DragEndDo() { TownDragging = false; }

    // --- Where one can go on the current map. Without one all is open ground, but no block can be entered.
    static E_TrafficWay PlayerWay();  // of the local player's vehicle
    static E_Block GetBlock(int iBlockX, int iBlockY);
    static E_Block GetMapBlock(int x, int y);
    static bool CheckBlocked(float fBlockX, float fBlockY, E_TrafficWay way);
    static bool CheckMapBlocked(float x, float y, E_TrafficWay way = E_TrafficWay::None);
    // `last` is how far one gets on the straight line.
    bool CheckLinePtsNoBlock(Vec2 from, Vec2 to, E_TrafficWay way = {}, Vec2* last = nullptr) const;
    // A short way between two places, as the blocks at which it turns; without those of the two.
    std::vector<TPoint> FindPath(Vec2 from, Vec2 to, E_TrafficWay way = {}) const;

    // --- The player's walk
    static bool IsLedByOthers(const Cplayer& player);  // follows a team's leader, or rides along
    void PressDo(bool bHideArrowLight);                // a finger has come down on the ground
    void InHousePressDo(bool bHideArrowLight);
    void ReleaseDo();
    // Ends the search for somebody to fight, to watch or to use something on; false when there was none.
    static bool CancelChoosing();
    // To a place nearby, or as far as one gets; without `bCheckBlock` also through what is in the way. True
    // when the player sets off.
    bool FindPathAndWalk(Vec2 newPos, bool bCheckBlock);
    void UseAStarSearchPath(Vec2 goal);  // to any place of the map that can be reached
    // Looks for the way of such a walk anew, as after a fight. False when the player is on none.
    bool DoSearchPath_AfterInterrupt();
    void RoleStopMove();
    // For what the player would leave, or lose, by going on: ends his walk, and the guide's route with it.
    static void StayHere();
    void OnPlayerPlaced();   // the server has put the player somewhere: no further leg follows
    bool IsWalking() const;  // or looks for the way
    const std::deque<TPoint>& WalkPathList() const { return FWalkPathList; }  // the blocks after this leg
    bool mbWalkFromMiniMap() const { return m_bWalkFromMiniMap; }

    // --- For cut-scenes
    bool IsUniqueMovieMap = false;
    bool IsUniqMovieNeedRefresh = false;    // also where the last refresh was
    void LoadUniqueMovieGround(int scene);  // shows its ground at once, and fetches its file
    void SetAfterMapDataDo(Callback action) { mFDoAfterLoadMapData = std::move(action); }  // called once
    void DoCompleteMapDataLoad(std::shared_ptr<COneGroundData> ground);
    void LoadSceneGround(int scene);  // builds the ground that has come; 0 for the one that the player enters
    void DoSetActiveMovieElm(bool active);
    void StartingMovieSet();  // hides the scene's light

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDestroy() override;
    void PrepareFigure();
    int PictureSet() const;

    Rect ViewAt(Vec2 camera) const;
    void UpdateTransformMapPos(Vec2 camera);
    void ZoomAndDrag();
    void RefreshUniqMovieGround();

    Vec2 TappedPlace() const;
    void InHousePressOutSideDo();
    bool WalkInHouse(Vec2 place);
    void ShowWalkArrowLight();
    void ForgetWalk();
    void WalkLeg(Vec2 place);
    void WalkFinishDo();
    void OnWalkStopDo();
    void DoWalkFromMiniMap(const std::vector<TPoint>& path);
    void FindStick();
    void doStickHolding();
    void PushStick(double patience, Ref<Joystick> stick);

    static inline Ref<CMap> s_current;
    static inline std::vector<Ref<CMap>> s_all;

    std::shared_ptr<COneGroundData> FCurrGround;
    E_LandType eLandType{};
    std::string m_strSceneBGMName;
    Ref<CRoleAction> m_RoleAction;
    Ref<CCameraManager> m_CameraManager;
    Ref<GroundPieces> m_pieces;
    Ref<SceneElements> m_elements;
    Ref<CGroundManager> m_cMyGroundMgr;
    Ref<DoorPictures> m_doors;
    Ref<BlockView> m_blockView;
    Ref<SpriteAnimation> WalkArrow, SceneLightAnim;

    Vec2 m_V3LastNeedRefresh;
    bool m_bFrameNeedMapRefresh = false, m_bRefreshNeedLoad = true;
    float m_MapScale = 1;
    bool m_bOnPressingAddSacle = false, m_bOnPressingDecSacle = false, TownDragging = false;
    Vec2 DragOri_vector3;

    std::deque<TPoint> FWalkPathList;
    bool m_bWalkFromMiniMap = false;
    // Of a walk whose way was searched, until the player is there or walks elsewhere.
    std::optional<Vec2> m_goal;
    Ref<Joystick> m_stick;
    double StickUpdateTime = 0;

    Callback mFDoAfterLoadMapData;
};
