/*
 * Creates the managers, changes scenes and updates the connection once a frame. DoLoadLevel notes
 * the target and marks it as loading before it calls SceneLoader; the Loaded event then reaches
 * UpdateCompleteLoadingLevel, which settles InGame and marks the load complete. OnCreate
 * subscribes to that event before OnStart asks for the login scene.
 */
#include "client/app/CGame.h"

#include <array>

#include "client/app/Managers.h"
#include "client/app/QZ.h"
#include "client/net/CConnect.h"
#include "client/ui/UIHandle.h"
#include "engine/app/App.h"
#include "engine/core/World.h"
#include "engine/resource/Resources.h"

static const TypeName<CGame> kName;

namespace {

const char* SceneName(E_GameScene scene) {
    constexpr std::array kNames{"0_Game", "Login", "Map", "House", "Fight"};
    // The enum's value is the index, so the names must stand in the order of E_GameScene; at()
    // throws for a value past the fifth name.
    return kNames.at(static_cast<size_t>(scene));
}

}  // namespace

void CGame::OnCreate() {
    Object().KeepOnLoad();
    QZ::SetGameClosed(false);
    SceneLoader::Loaded().Add(Action<const std::string&>::To(this, &CGame::UpdateCompleteLoadingLevel));
}

void CGame::OnStart() {
    Managers::CreateAll();
    DoLoadLevel(E_GameScene::LoginScreen);
}

void CGame::OnFrame() {
    Log::Guard("CConnect", [] { Manager<CConnect>()->DoUpdate(); });
}

void CGame::OnDestroy() {
    QZ::SetGameClosed(true);
    SceneLoader::Loaded().Remove(this, &CGame::UpdateCompleteLoadingLevel);
    UIHandle::OnGameFinalize();
}

void CGame::DoLoadLevel(E_GameScene eTarget) {
    m_bInGame = false;
    // The braces are evaluated before the assignment, so the old SceneStatus moves into
    // BeforeScene.
    m_rGameStatus = {m_rGameStatus.SceneStatus, eTarget, E_LoadingStatus::LoadingLevel};
    SceneLoader::Load(SceneName(eTarget));
}

void CGame::UpdateCompleteLoadingLevel() {
    m_rGameStatus.LoadingStatus = E_LoadingStatus::LogicInitialize;
    m_bInGame = m_rGameStatus.SceneStatus == E_GameScene::GameScene;
    m_rGameStatus.LoadingStatus = E_LoadingStatus::Complete;
}

void CGame::DisconnectToLogin() {
    Manager<CConnect>()->DoDisconnect();
    if (!InLoginScene()) DoLoadLevel(E_GameScene::LoginScreen);
}

void CGame::DisconnectTo0_Game() {
    Manager<CConnect>()->DoDisconnect();
    DoLoadLevel(E_GameScene::None);
    // KeepOnLoad spares this object from scene changes, so it has to be destroyed by hand.
    Destroy(&Object());
}

void CGame::OnQuit() { App::Quit(); }

void CGame::ShowWarning(const std::string& text, Callback, Callback) { Log::Warning("CGame", "{}", text); }
void CGame::CoverScreen() {}
void CGame::EndWaiting(std::string_view) {}
void CGame::CallUpgradeAPK() {}
void CGame::OpenMemberPage() {}
