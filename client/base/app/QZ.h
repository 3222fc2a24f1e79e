#pragma once
// What every part of the client reaches for: the scene's roots, templates, downloads, sounds, and what a
// developer has switched on. Managers are asked for by type (Managers.h), forms likewise
// (client/base/ui/UIHandle.h); World has the clock of the frame.
#include <optional>
#include <string_view>

#include "engine/core/SceneObject.h"

class Camera;
class COneDownloadRec;
class Cplayer;
class GivenName;
enum class E_DownloadType;
enum class E_TemplateUseType;
enum class E_TextKind;

namespace QZ {

// True once the game ends or starts anew; until the new start nothing is created on demand any more.
bool GameClosed();
void SetGameClosed(bool closed);

Ref<SceneObject> GameRootObj();  // "UI Root": the world
Ref<SceneObject> FormRoot();     // "UI Root_Form": the forms above it
Ref<SceneObject> CameraObj();
Ref<Camera> MainCamera();

// A copy of a template under a parent, or beside the camera without one. Looks among the downloaded
// templates, then among those that ship with the client; empty when neither has it. A download that is
// used `once` is dropped with the scene.
Ref<SceneObject> InstanceGameObject(std::string_view name, Ref<SceneObject> parent, bool once = true);

// Asks for a file of the download server by its name and folder ("Form/"). Empty when there is nothing to
// wait for: the stream cache has it already, or the name can't be a file. Without `bUseCache` it comes from
// the server each time.
Ref<COneDownloadRec> CallDownload(std::string_view name, std::string_view folder, E_TemplateUseType use,
                                  bool bUseCache = true);
Ref<COneDownloadRec> CallDownload(std::string_view name, std::string_view folder, E_TextKind use);
Ref<COneDownloadRec> CallDownload(std::string_view name, std::string_view folder, E_DownloadType type,
                                  int use, bool bUseCache = true);
// Seconds until what nobody waits for is asked for again: ever more rarely, up to ten minutes.
double PauseBeforeNextTry();
Ref<COneDownloadRec> CallDirectWWW(std::string_view address, E_TextKind use);  // a whole address
bool CancelDownload(std::string_view name);

void PlaySEB(std::string_view name);
void PlayBGM(std::string_view name);
void StopBGM();

int ConnectPort();  // of the game servers

// About the local player; client/chars/LocalPlayer.cpp defines the first three.
Ref<Cplayer> InGamePlayer();  // empty until the server speaks
std::optional<GivenName> PlayerName();
bool IsFighting();  // or watches a fight
bool FightShows();  // its field covers the map, also after the player's part in it
bool IsInGame();    // the game scene is there, and no other one is on its way

// The part of the map that the player sees, with a margin.
const Rect& MainCamRC();
void SetMainCamRC(const Rect& view);
bool isInScreen(const Rect& rect);

// Development switches, keys "develop.…" of client.json; docs/client.md tells what each does.
bool IsDeveLogDownload();
bool IsDeveLogFight();
bool LogMemoryMsg();
bool IsDeveLocalGSIp();
bool IsDeveDownloadUrl();
bool IsDeveUseEditorData();
bool IsDeveUseResourceFightLightData();
bool IsDeveAutoLoginLastIP();
bool IsDeveShowLoginState();

}  // namespace QZ
