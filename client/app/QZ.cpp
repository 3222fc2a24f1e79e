/*
 * Answers the client's common questions: whether the game has ended, where the roots and the
 * camera are, what the camera sees and which develop settings are on. The closed flag and the view
 * are values that others set here, CGame the one and CCameraManager the other. Objects are looked
 * up by name on each call, so no reference to one is kept over a scene change.
 */
#include "client/app/QZ.h"

#include "client/app/CGame.h"
#include "client/app/Managers.h"
#include "engine/core/World.h"
#include "engine/draw/Camera.h"
#include "engine/resource/Config.h"
#include "engine/resource/Resources.h"

namespace {
bool g_gameClosed = false;
// In points of the map, and 10 wider on each side than the screen shows, as
// CCameraManager::AdjCamera sets it. Rectangles given to isInScreen must be in the same points.
Rect g_mainCamRC;
}  // namespace

bool QZ::GameClosed() { return g_gameClosed; }
void QZ::SetGameClosed(bool closed) { g_gameClosed = closed; }

Ref<SceneObject> QZ::GameRootObj() { return World::Find("UI Root"); }
Ref<SceneObject> QZ::FormRoot() { return World::Find("UI Root_Form"); }

// The world's camera comes first; only without it is the one of the forms taken. Empty when
// neither exists.
Ref<SceneObject> QZ::CameraObj() {
    if (const auto camera = World::Find("UI Root/Camera")) return camera;
    return World::Find("UI Root_Form/Camera");
}

Ref<Camera> QZ::MainCamera() {
    const auto object = CameraObj();
    return object ? object->Get<Camera>() : nullptr;
}

Ref<SceneObject> QZ::InstanceGameObject(std::string_view name, Ref<SceneObject> parent) {
    return Resources::Make("Prefabs/" + std::string(name), parent ? parent : CameraObj());
}

bool QZ::IsInGame() {
    // CGame goes when DisconnectTo0_Game destroys its object; having none counts as not in game.
    const auto game = Manager<CGame>();
    return game && game->InGame();
}

const Rect& QZ::MainCamRC() { return g_mainCamRC; }
void QZ::SetMainCamRC(const Rect& view) { g_mainCamRC = view; }
bool QZ::isInScreen(const Rect& rect) { return g_mainCamRC.Overlaps(rect); }

// The keys don't always follow the method names: IsDeveLogDownDetail, for one, reads
// develop.logDeepDownload.
bool QZ::LogDataLoad() { return Config::Flag("develop.logDataLoad"); }
bool QZ::IsDeveLogConnect() { return Config::Flag("develop.logConnect"); }
bool QZ::IsDeveLogDownload() { return Config::Flag("develop.logDownload"); }
bool QZ::IsDeveLogDownDetail() { return Config::Flag("develop.logDeepDownload"); }
bool QZ::IsDeveLogFight() { return Config::Flag("develop.logFight"); }
bool QZ::LogMemoryMsg() { return Config::Flag("develop.logMemory"); }
bool QZ::IsDeveLogGuidePath() { return Config::Flag("develop.logGuidePath"); }
bool QZ::IsDeveLocalGSIp() { return Config::Flag("develop.localServers"); }
bool QZ::IsDeveDownloadUrl() { return Config::Flag("develop.downloadUrl"); }
bool QZ::IsDeveUseEditorData() { return Config::Flag("develop.localData"); }
bool QZ::IsDeveUseEditorPrefabs() { return Config::Flag("develop.localTemplates"); }
bool QZ::IsDeveUseResourceFightLightData() { return Config::Flag("develop.localFightLights"); }
bool QZ::IsDeveUse3DFightLight() { return Config::Flag("develop.fightLights3D"); }
bool QZ::IsDeveAutoLoginLastIP() { return Config::Flag("develop.autoLoginSameAddress", true); }
bool QZ::IsDeveShowMapNpcMoveInfo() { return Config::Flag("develop.showMapNpcs"); }
bool QZ::IsDeveShowFollowNpcInfo() { return Config::Flag("develop.showFollowers"); }
bool QZ::IsDeveShowLoginState() { return Config::Flag("develop.logLogin"); }
bool QZ::IsNoShrinkPath() { return Config::Flag("develop.keepPathPoints"); }
