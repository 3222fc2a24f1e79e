/*
 * Ties a map's parts together: OnCreate attaches those that draw ground, elements, tiles, doors
 * and blocks, and the loading methods feed them. For the player's scene, MainEveScenePrepare sets
 * up the figure and its surroundings, and SetEvent adds the doors, lays the prepared ground
 * through LoadSceneGround and starts music and light. A cut-scene goes through
 * LoadUniqueMovieGround, which shows the pictures first and receives the ground later in
 * DoCompleteMapDataLoad. FCurrGround can thus be null, and size and picture set have fallbacks for
 * that. Through s_all, a finished atlas download reaches all maps.
 */
#include "client/map/CMap.h"

#include "client/actions/CFollowNpc.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/CCameraManager.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/COneDownloadRec.h"
#include "client/base/resources/CSpecPreloadMap.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/E_Face.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/events/CEventManage.h"
#include "client/events/CGroundGoodManager.h"
#include "client/events/cutscene/CMovieObjDataManager.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/house/CUtensilManage.h"
#include "client/household/CCampManager.h"
#include "client/items/TEquip.h"
#include "client/map/BlockView.h"
#include "client/map/CAStarPathSearch.h"
#include "client/map/CGroundDataManager.h"
#include "client/map/CGroundManager.h"
#include "client/map/COneGroundData.h"
#include "client/map/DoorPictures.h"
#include "client/map/GroundPieces.h"
#include "client/map/SceneElements.h"
#include "engine/draw/Panel.h"
#include "engine/resource/Config.h"
#include "engine/widgets/SpriteAnimation.h"

static const TypeName<CMap> kName;

using namespace gGameRuleFunc;

namespace {

constexpr int C_MaxGroundWH = 10240;  // is taken for the size while there is no ground
constexpr size_t kMusicNameLength = 7;
constexpr int kLightFrames = 3;  // a second

// Of the player's scene; empty when it has none.
std::string SceneLightName() {
    const auto player = QZ::InGamePlayer();
    const int light = player ? DataMgrs::SceneData->FindOne(player->SceneNum()).SceneLightId : 0;
    return light ? fmt::format("t{}", light) : std::string();
}

}  // namespace

void CMap::OnCreate() {
    s_all.push_back(this);
    m_CameraManager = Object().GetOrAdd<CCameraManager>();
    m_pieces = Object().Add<GroundPieces>();
    m_elements = Object().Add<SceneElements>();
    m_cMyGroundMgr = Object().Add<CGroundManager>();
    m_doors = Object().Add<DoorPictures>();
    m_blockView = Object().Add<BlockView>();
}

void CMap::OnDestroy() {
    std::erase_if(s_all, [this](Ref<CMap> map) { return !map || map.Get() == this; });
    // The search is shared by all maps, so the end of a cut-scene's map mustn't stop the one that
    // runs for the player's.
    if (const auto search = Manager<CAStarPathSearch>(); search && !IsUniqueMovieMap) search->StopGetPath();
}

// --- Entering

void CMap::MainEveScenePrepare() {
    s_current = this;
    PlayerSeenRect = {};
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    Manager<CSpecPreloadMap>()->OnPlayerChangeGameScene(GroundObj(), player->BeforeSceneNum,
                                                        player->SceneNum(),
                                                        TPoint{player->DestX, -player->DestY}.ToV2());
    WalkArrow = g_Func::GetChildComponent<SpriteAnimation>(&Object(), "Door/WalkArrow");
    FindStick();
    PrepareFigure();
    Manager<CConnect>()->SedMessage(12, 1);

    if (IsFurSysSceneNum(player->SceneNum())) {
        QZ::InstanceGameObject("House", QZ::GameRootObj());
    } else if (IsTownSceneNum(player->SceneNum())) {
        QZ::InstanceGameObject("Town", QZ::GameRootObj());
        g_Func::SetGOActive(m_RoleAction, false);
        if (player->m_cGoFightNpc) player->m_cGoFightNpc->SetVisible(false);
    } else {
        Manager<CCampManager>()->AddAllCamp();
    }
    // ShowModelingEquip checks player and figure again, since either may be gone by the time the
    // delayed call runs.
    Delay(1, &CMap::ShowModelingEquip);
}

void CMap::PrepareFigure() {
    auto role = Object().Child("Role");
    if (!role) role = QZ::InstanceGameObject("Role", &Object());
    m_RoleAction = role ? role->Get<CRoleAction>() : nullptr;
    if (!m_RoleAction) return;
    const auto player = QZ::InGamePlayer();
    // The player's coordinates count downwards from the top, while y in the scene grows upwards:
    // DestY 300 is y -300. RefreshPlayerDestXY turns it back.
    role->SetPosition({static_cast<float>(player->DestX), -static_cast<float>(player->DestY)});
    player->SetRole(m_RoleAction);
    player->ShowFigure();
    // A "Role" that was already there is used again, so whatever its last use left in emotion,
    // direction, pose, rod and shadow is set anew.
    m_RoleAction->SetEmotionActive(false);
    m_RoleAction->SetDirection(static_cast<int>(E_Face::Down));
    m_RoleAction->SetNowForcePose(E_Pose::None);
    m_RoleAction->SetPose(E_Pose::Stand);
    m_RoleAction->SetFishingRodActive(false);  // a server may leave it to him to put it away
    m_RoleAction->SetShadowActive(true);
    m_RoleAction->SetOnWalkFinished(Callback::To(this, &CMap::WalkFinishDo));
    Manager<CAutoPlayManager>()->EnterMap();
    if (const auto pet = player->m_cGoFightNpc; pet && pet->ID >= 1)
        if (const auto weapon = pet->Equips[3]; weapon && weapon->ID())
            pet->FitEquip_FNpc(weapon->ID(), ThingState(*weapon));
}

void CMap::SetEvent() {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    for (const auto& [index, door] : Manager<CEventManage>()->DoorArray) {
        const Vec2 corner = TPoint{door.DoorGridX, -door.DoorGridY}.ToV2();
        const Vec2 size = TPoint{door.DoorGridWidth, door.DoorGridHeight}.ToV2();
        // The door's place is its top left corner, but the rectangle wants the lower edge before
        // the upper one. A door at (100, 200) of 40 by 60 becomes {100, -260, 140, -200}.
        m_doors->Add(door.DoorImg.ImgKind, TPoint{door.DoorImg.PosX, -door.DoorImg.PosY}.ToV2(),
                     {corner.x, corner.y - size.y, corner.x + size.x, corner.y});
    }
    Manager<CGroundGoodManager>()->ClearGdThing();
    // 0 stands for the player's own scene; any other number is taken as that of a cut-scene.
    LoadSceneGround(0);
    const std::string music = DataMgrs::SceneData->FindOne(player->DataSceneNum).MusicName;
    // A name that is shorter than this, or empty, passes through unchanged.
    m_strSceneBGMName = music.substr(0, kMusicNameLength);
    if (!IsFurSysSceneNum(player->SceneNum())) PlaySceneBGM();
    SetSceneLight();
    if (Config::Flag("develop.showBlocks")) SetShowBlock(true);
    OnPlayerPlaced();
}

void CMap::PlaySceneBGM() { QZ::PlayBGM(m_strSceneBGMName); }

// Asking for its atlas fetches it; the light then comes with the download.
void CMap::SetSceneLight() {
    const std::string name = SceneLightName();
    const auto atlas =
        name.empty() || SceneLightAnim ? nullptr : CAtlasManager::Current()->GetAtlas_Light(name);
    // A light that already exists has left the atlas null above, so repeated calls never create a
    // second one.
    if (!atlas || CMovieObjDataManager::IsMoviePlaying()) return;
    const auto light = SceneObject::Create("SceneLight", QZ::FormRoot());
    light->Add<Panel>();
    const auto picture = light->Add<Sprite>();
    picture->SetAtlas(atlas);
    g_Func::SetspriteName(picture, name + "-01");
    SceneLightAnim = light->Add<SpriteAnimation>();
    SceneLightAnim->SetFramesPerSecond(kLightFrames);
    SceneLightAnim->SetLoops(false);
}

// --- The ground

int CMap::FGroundW() const { return FCurrGround ? FCurrGround->mMapWidth : C_MaxGroundWH; }
int CMap::FGroundH() const { return FCurrGround ? FCurrGround->mMapHeight : C_MaxGroundWH; }
Rect CMap::FrcGround() const {
    return {0, -static_cast<float>(FGroundH()), static_cast<float>(FGroundW()), 0};
}
bool CMap::IsMazeGround() const { return FCurrGround && FCurrGround->mMazeKind == gDataConst::Maze_Maze; }

int CMap::PictureSet() const {
    constexpr int kHome = 10000, kMediumHome = 10004, kSmallHome = 10005;
    const auto player = QZ::InGamePlayer();
    const int scene = player ? player->DataSceneNum : 0;
    // The home has the same scene number in all its sizes, so the size chooses the pictures: 1
    // gives 10005, 2 gives 10004 and anything else 10000. A cut-scene's map skips this and goes by
    // its ground.
    if (scene == kHome && !IsUniqueMovieMap) {
        const int size = Manager<CUtensilManage>()->HomeSceneSize;
        return size == 1 ? kSmallHome : size == 2 ? kMediumHome : kHome;
    }
    return FCurrGround ? FCurrGround->mNewID : scene;
}

void CMap::LoadSceneGround(int scene) {
    const bool forMovie = scene != 0;
    if (const auto player = QZ::InGamePlayer(); player && !forMovie) {
        scene = player->DataSceneNum;
        // Taking the ground empties the manager's store. Another call for the player's scene would
        // get null and drop the ground in use, unless a new one has been prepared in between.
        FCurrGround = Manager<CGroundDataManager>()->TakePreparedGround();
    }
    if (FCurrGround) m_pieces->CreateGroundPicList(PictureSet(), FGroundW(), FGroundH(), forMovie);
    // Unlike the pictures above, elements and tiles are also told of a missing ground, which
    // clears those of the scene before.
    m_elements->SetElement(FCurrGround.get());
    m_cMyGroundMgr->SetGround(FCurrGround.get());
    eLandType = DataMgrs::SceneData->GetLandType(scene);
    AdjCamera();
    RefreshMap();
    DoMapRefresh();
}

void CMap::OnCompleteDownloadAtlas(const COneDownloadRec& record) {
    // A copy is walked because OnCreate and OnDestroy change s_all, which would invalidate the
    // loop's iterators if a map came or went during these calls.
    for (const auto& map : std::vector(s_all)) {
        map->m_pieces->AfterMapAtlasDownload(record.DownloadFileName());
        map->m_elements->AfterElmAtlasDownloadDo(record.DownloadFileName());
        map->m_cMyGroundMgr->AfterAtlasDownloadDo(record.DownloadFileName());
    }
}

// --- The player's figure

void CMap::UpdateRoleFace() {
    if (const auto player = QZ::InGamePlayer(); player && m_RoleAction) player->DoRefreshBodyOff();
}

void CMap::ShowModelingEquip() {
    const auto player = QZ::InGamePlayer();
    if (!player || !m_RoleAction || player->BodyOffId) return;
    for (const auto& worn : player->Equip)
        if (worn && worn->Modeling) m_RoleAction->SetEquip(player->Sex, worn->Modeling);
}

void CMap::RefreshPlayerDestXY() {
    const auto player = QZ::InGamePlayer();
    if (!player || !m_RoleAction) return;
    const Vec3& place = m_RoleAction->Object().Position();
    // The coordinates are unsigned, so a figure beyond the left or upper edge is held at 0;
    // converting a negative float would be undefined.
    player->DestX = static_cast<uint16_t>(std::max(place.x, 0.0f));
    player->DestY = static_cast<uint16_t>(std::max(-place.y, 0.0f));
}

// --- Cut-scenes

void CMap::LoadUniqueMovieGround(int scene) {
    // Dropped first, so that nothing goes on using the old scene's ground. Until the new one
    // arrives, FGroundW and FGroundH give 10240, and the pictures below are laid out for that
    // size.
    FCurrGround = nullptr;
    m_elements->SetElement(nullptr);
    m_cMyGroundMgr->SetGround(nullptr);
    m_pieces->CreateGroundPicList(scene, FGroundW(), FGroundH(), /*forMovie=*/true);
    eLandType = DataMgrs::SceneData->GetLandType(scene);
    RefreshUniqMovieGround();
    // Naming this map as the handler brings the ground to DoCompleteMapDataLoad and leaves the one
    // prepared for the player's scene untouched.
    Manager<CGroundDataManager>()->PrepareNextGround(scene, this);
}

void CMap::DoCompleteMapDataLoad(std::shared_ptr<COneGroundData> ground) {
    FCurrGround = std::move(ground);
    // The action is taken out before it runs, so it is called for one load only and may itself
    // leave a new one for the next. The ground is merely stored here; laying it out isn't done by
    // this method.
    std::exchange(mFDoAfterLoadMapData, {})();
}

void CMap::DoSetActiveMovieElm(bool active) { m_elements->SetShown(active); }

void CMap::StartingMovieSet() { g_Func::SetGOActive(SceneLightAnim, false); }
