/*
 * Gives the rest of the client short calls for scene objects, templates, downloads, sounds and
 * settings, and hands the work to the manager or engine part concerned. Where a manager isn't
 * there, the answer is empty or false, or nothing happens, so callers need not check for it first.
 * Downloads and templates meet in the stream cache: CallDownload asks for nothing that it already
 * holds, and InstanceGameObject looks there before it turns to the shipped prefabs. The only state
 * kept here is the closed flag and the view rectangle, both set from outside.
 */
#include "client/base/app/QZ.h"

#include <algorithm>

#include "client/base/app/CAudioManager.h"
#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/base/resources/CStreamManager.h"
#include "client/base/types/TextParts.h"
#include "client/base/types/gConst.h"
#include "engine/core/World.h"
#include "engine/draw/Camera.h"
#include "engine/resource/Config.h"
#include "engine/resource/Resources.h"

namespace {
bool g_gameClosed = false;
Rect g_mainCamRC;
}  // namespace

bool QZ::GameClosed() { return g_gameClosed; }
void QZ::SetGameClosed(bool closed) { g_gameClosed = closed; }

Ref<SceneObject> QZ::GameRootObj() { return World::Find("UI Root"); }
Ref<SceneObject> QZ::FormRoot() { return World::Find("UI Root_Form"); }

Ref<SceneObject> QZ::CameraObj() {
    // The camera below the world root goes first; the one of the forms serves only when that is
    // missing.
    if (const auto camera = World::Find("UI Root/Camera")) return camera;
    return World::Find("UI Root_Form/Camera");
}

Ref<Camera> QZ::MainCamera() {
    const auto object = CameraObj();
    return object ? object->Get<Camera>() : nullptr;
}

Ref<SceneObject> QZ::InstanceGameObject(std::string_view name, Ref<SceneObject> parent, bool once) {
    // Without a camera either, the parent stays empty and is passed on like that.
    if (!parent) parent = CameraObj();
    if (const auto streams = Manager<CStreamManager>())
        if (const auto found = streams->GetTemplateObj(name, once)) {
            // Declared outside the guarded call, so that it is still there, and empty, if no copy
            // comes about.
            Ref<SceneObject> made;  // none when there are too many
            Log::Guard(name, [&] { made = found->Copy(parent, std::string(name)); });
            // Returned even when empty: once a downloaded template is found, the shipped one of
            // the same name is not tried instead.
            return made;
        }
    return Resources::Make("Prefabs/" + std::string(name), parent);
}

// The kind of text travels as a plain int, whose meaning depends on the download type beside it.
// The cache is used here, as the general overload does by default.
Ref<COneDownloadRec> QZ::CallDownload(std::string_view name, std::string_view folder, E_TextKind use) {
    return CallDownload(name, folder, E_DownloadType::PureTextFile, static_cast<int>(use));
}

Ref<COneDownloadRec> QZ::CallDownload(std::string_view name, std::string_view folder, E_TemplateUseType use,
                                      bool bUseCache) {
    return CallDownload(name, folder, E_DownloadType::SingleTemplate, static_cast<int>(use), bUseCache);
}

Ref<COneDownloadRec> QZ::CallDownload(std::string_view name, std::string_view folder, E_DownloadType type,
                                      int use, bool bUseCache) {
    // Trimmed before the checks, so a name of blanks counts as empty and the cache is asked for
    // the same name that would be downloaded.
    name = Trim(name);
    const auto downloads = Manager<CDownloadManager>();
    const auto streams = Manager<CStreamManager>();
    // A "0" stands for no file, just like an empty name. An empty result therefore doesn't prove
    // that the template is in the cache; it only says that no download was started.
    if (!downloads || name.empty() || name == "0" ||
        (bUseCache && streams && streams->ContainSingleObj(name)))
        return nullptr;
    return downloads->StartNewDownload(
        {std::string(name), std::string(folder), type, use, /*bIsFullPath=*/false, bUseCache});
}

// The pause is as long as the clock has run, within one and ten minutes: at 20 seconds it is 60,
// at 300 it is 300, at 3600 it is 600. A try at 300 is thus followed by one at about 600.
double QZ::PauseBeforeNextTry() { return std::clamp(World::RealTime(), 60.0, 600.0); }

Ref<COneDownloadRec> QZ::CallDirectWWW(std::string_view address, E_TextKind use) {
    const auto downloads = Manager<CDownloadManager>();
    if (!downloads) return nullptr;
    // The address goes out as it is, with no folder and without the checks that CallDownload makes
    // on a name.
    return downloads->StartNewDownload({std::string(address), "", E_DownloadType::PureTextFile,
                                        static_cast<int>(use), /*bIsFullPath=*/true});
}

bool QZ::CancelDownload(std::string_view name) {
    const auto downloads = Manager<CDownloadManager>();
    return downloads && downloads->CancelOneDownload(name);
}

void QZ::PlaySEB(std::string_view name) {
    if (const auto audio = Manager<CAudioManager>()) audio->PlaySEB(std::string(name));
}
void QZ::PlayBGM(std::string_view name) {
    if (const auto audio = Manager<CAudioManager>()) audio->PlayBGM(std::string(name));
}
void QZ::StopBGM() {
    if (const auto audio = Manager<CAudioManager>()) audio->StopBGM();
}

bool QZ::IsInGame() {
    const auto game = Manager<GameRoot>();
    return game && game->InGame();
}

const Rect& QZ::MainCamRC() { return g_mainCamRC; }
void QZ::SetMainCamRC(const Rect& view) { g_mainCamRC = view; }
// Judged by the rectangle last given to SetMainCamRC, so the answer is only as fresh as that call.
bool QZ::isInScreen(const Rect& rect) { return g_mainCamRC.Overlaps(rect); }

int QZ::ConnectPort() { return Config::Number("wire.port", gConst::C_ConnectPort, 1, 65535); }

bool QZ::IsDeveLogDownload() { return Config::Flag("develop.logDownload"); }
bool QZ::LogMemoryMsg() { return Config::Flag("develop.logMemory"); }
bool QZ::IsDeveLocalGSIp() { return Config::Flag("develop.localServers"); }
bool QZ::IsDeveDownloadUrl() { return Config::Flag("develop.downloadUrl"); }
bool QZ::IsDeveUseEditorData() { return Config::Flag("develop.localData"); }
bool QZ::IsDeveLogFight() { return Config::Flag("develop.logFight"); }
bool QZ::IsDeveUseResourceFightLightData() { return Config::Flag("develop.localFightLights"); }
bool QZ::IsDeveAutoLoginLastIP() { return Config::Flag("develop.autoLoginSameAddress", true); }
bool QZ::IsDeveShowLoginState() { return Config::Flag("develop.logLogin"); }
