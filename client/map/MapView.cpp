// The map's camera, and what is shown around it.
#include "client/actions/CFollowNpc.h"
#include "client/actions/CNpcAction.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/CCameraManager.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/chars/Cplayer.h"
#include "client/events/NowScene.h"
#include "client/map/BlockView.h"
#include "client/map/CGroundManager.h"
#include "client/map/CMap.h"
#include "client/map/COneGroundData.h"
#include "client/map/DoorPictures.h"
#include "client/map/GroundPieces.h"
#include "client/map/SceneElements.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/widgets/Joystick.h"
#include "engine/widgets/SpriteAnimation.h"

namespace {

constexpr float fSpace = 10;  // around the screen
constexpr float kZoomStep = 0.01f, kSmallest = 0.5f;
constexpr Vec2 kBackdrop{5824, 3200};  // behind floating islands

Vec2 CameraPlace() {
    const auto camera = QZ::CameraObj();
    return camera ? camera->Position().XY() : Vec2{};
}

Vec2 ScreenSize() { return {static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())}; }

bool InTown() {
    const auto player = QZ::InGamePlayer();
    return player && gGameRuleFunc::IsTownSceneNum(player->SceneNum());
}

// Along one axis: the backdrop moves at half the camera's speed, and with it near the map's ends.
float BackdropOffset(float camera, float screen, float map, float backdrop) {
    // With a screen of 1000 and a map of 4000, camera 800 gives 300, camera 2000 gives 1000 and
    // camera 3500, the far end, gives 2000. The branches meet without a jump: both give 500 at
    // camera 1000, and 1500 at 3000.
    const float half = screen / 2;
    if (camera / 2 <= half) return std::max(camera - half, 0.0f);
    if (camera + screen <= map) return camera / 2;
    return screen >= map ? 0 : camera + half - backdrop / 2 + (backdrop - map) / 2;
}

}  // namespace

void CMap::OnFrame() {
    if (InTown() && !IsUniqueMovieMap) ZoomAndDrag();
    // Light and arrow play once; hidden here, they wait for the next start.
    for (const auto& once : {SceneLightAnim, WalkArrow})
        if (once && !once->IsPlaying()) once->Object().SetActive(false);
    if (m_stick && !m_stick->IsHeld()) m_stick->Object().SetActive(false);
}

// After all that moves figures, so that the camera never lags a frame behind.
void CMap::OnLateFrame() {
    AdjCamera();
    if (m_RoleAction) {
        UpdateTransformMapPos(CameraPlace());
        // If the present view lies within PlayerSeenRect, joining the two changes nothing and no
        // refresh is needed. Otherwise the camera has come upon ground that the last refresh
        // didn't cover.
        if (!m_bFrameNeedMapRefresh && PlayerSeenRect.With(ViewAt(CameraPlace())) != PlayerSeenRect) {
            // Set by hand, since DoMapRefresh only raises the flags and reuses the last place.
            m_V3LastNeedRefresh = CameraPlace();
            DoMapRefresh();
        }
    }
    // Runs last, so that what was asked for during the frame is done in one refresh, with the
    // camera already in place.
    UpdateDoRefreshMap();
}

void CMap::AdjCamera() {
    if (FCurrGround && m_RoleAction) m_CameraManager->AdjCamera(m_RoleAction->Object(), FrcGround());
}

void CMap::UpdateTransformMapPos(Vec2 camera) {
    if (eLandType != E_LandType::Piece_SuspensionLava && eLandType != E_LandType::Piece_SuspensionWater)
        return;
    const Vec2 screen = ScreenSize();
    const Rect map = FrcGround();
    // BackdropOffset counts from the map's start with growing numbers, while y falls from 0
    // downwards, so y is turned round on the way in and again on the way out.
    if (const auto ground = GroundObj())
        ground->SetPosition({BackdropOffset(camera.x, screen.x, map.Width(), kBackdrop.x),
                             -BackdropOffset(-camera.y, screen.y, map.Height(), kBackdrop.y)});
}

// --- Refreshing

Rect CMap::ViewAt(Vec2 camera) const {
    // From scene to map units, with the margin added before the scale. With a screen of 1280 by
    // 720, the camera at 1000,-800 and scale 0.5, the view runs from 700 to 3300 across and from
    // -2340 to -860 in height.
    const Vec2 reach = ScreenSize() / 2 + Vec2{fSpace, fSpace};
    const Vec2 low = (camera - reach) / m_MapScale, high = (camera + reach) / m_MapScale;
    return {low.x, low.y, high.x, high.y};
}

void CMap::RefreshMap(bool bMovie) { RefreshMap(CameraPlace(), true, bMovie); }

void CMap::RefreshMap(Vec2 place, bool load, bool bMovie) {
    // The new place is stored even if it is too near the old one to ask for a refresh.
    const bool moved = !Near(place, std::exchange(m_V3LastNeedRefresh, place));
    if (bMovie) {
        // A movie's ground is refreshed at once and not through the flag, and nothing but the
        // ground pieces is touched.
        if (std::exchange(IsUniqMovieNeedRefresh, false) || moved) RefreshUniqMovieGround();
    } else if (std::exchange(m_bRefreshNeedLoad, load) != load || moved) {
        m_bFrameNeedMapRefresh = true;
    }
}

void CMap::DoMapRefresh() { m_bFrameNeedMapRefresh = m_bRefreshNeedLoad = true; }

void CMap::UpdateDoRefreshMap() {
    // Taking the flag down first makes several requests in one frame cost one refresh.
    if (!std::exchange(m_bFrameNeedMapRefresh, false)) return;
    const bool load = m_bRefreshNeedLoad;
    Vec2 place = m_V3LastNeedRefresh;
    // A place of 0,0 counts as not set yet, so the figure's own place stands in for it.
    if (place == Vec2{} && m_RoleAction) place = m_RoleAction->Object().Position().XY();
    // With all that lies between: what is on the screen now mustn't vanish when a walk begins.
    const Rect view = PlayerSeenRect = ViewAt(place).With(ViewAt(CameraPlace()));
    m_pieces->Refresh(view, load);
    m_blockView->SetBlock(FCurrGround.get(), view);
    NowScene::RefreshInScreenNpc(view, load);
    if (const auto player = QZ::InGamePlayer(); player && player->m_cGoFightNpc)
        if (const auto pet = player->m_cGoFightNpc->CurrentShowObj()) pet->FollowNpcCheckShow();
    m_doors->DoCheckShowDoor(view, load, isShowBlock());
    m_elements->CheckElmInScreenDownload(view);
    m_cMyGroundMgr->CheckMazeInScreenDownload(view);
}

void CMap::RefreshUniqMovieGround() { m_pieces->Refresh(ViewAt(CameraPlace()), /*load=*/false); }

bool CMap::isShowBlock() const { return m_blockView->IsOn(); }

void CMap::SetShowBlock(bool show) {
    m_blockView->SetOn(show);
    // The blocks and the door outlines follow the switch just during a refresh, so without this
    // the change would wait for the next one.
    DoMapRefresh();
}

// --- The town

void CMap::SetMapAndOthersScale(float scale) {
    // At a limit the held button lets go by itself, so that ZoomAndDrag doesn't ask for a full
    // refresh in each further frame. A scale of 1.005 ends the growing and is then cut to 1.
    if (scale >= 1) m_bOnPressingAddSacle = false;
    if (scale <= kSmallest) m_bOnPressingDecSacle = false;
    m_MapScale = std::clamp(scale, kSmallest, 1.0f);
    Object().SetScale(m_MapScale);
    // The scale changes how much of the map is in view even though the camera has not moved.
    DoMapRefresh();
}

void CMap::DragStartDo() {
    TownDragging = InTown();
    // Kept in map units, so that it names the same spot of the town while the scale changes.
    DragOri_vector3 = TappedPlace();
}

// The camera follows the hidden figure, so moving that keeps the place under the finger.
void CMap::ZoomAndDrag() {
    if (m_bOnPressingAddSacle) SetMapAndOthersScale(m_MapScale + kZoomStep);
    if (m_bOnPressingDecSacle) SetMapAndOthersScale(m_MapScale - kZoomStep);
    if (!TownDragging || !m_RoleAction) return;
    // Finger and camera are both brought into map units. If the spot grabbed at x 300 is now under
    // a finger at 340 and the camera looks at 500, the figure goes to 460, and the spot moves
    // right with the finger.
    const Vec2 finger = Object().FromWorld(Screen::PixelsToWorld(Input::Pointer()));
    const Vec2 middle = Object().FromWorld(QZ::CameraObj()->WorldPosition().XY());
    m_RoleAction->Object().SetPosition(middle - (finger - DragOri_vector3));
}
