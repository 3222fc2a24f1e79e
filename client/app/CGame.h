#pragma once
// The root of the client, a component of the object "Game": starts it, changes its scenes, and leads out of
// it again. What it asks of the other parts, and when, stands in GameSteps.cpp.
#include "client/net/ConnectHost.h"
#include "client/types/E_GameScene.h"
#include "engine/core/Component.h"

enum class E_LoadingStatus { None, LoadingLevel, LogicInitialize, Complete };

struct RGameStatus {
    E_GameScene BeforeScene = E_GameScene::None;  // left by the last change
    E_GameScene SceneStatus = E_GameScene::None;  // on its way, or shown
    E_LoadingStatus LoadingStatus = E_LoadingStatus::None;
};

class CGame final : public ConnectHost {
public:
    const RGameStatus& CurrGameStatus() const { return m_rGameStatus; }
    bool InGame() const { return m_bInGame; }

    void DoLoadLevel(E_GameScene eTarget);

    // --- Ways out
    void DisconnectToLogin() override;
    void DisconnectTo0_Game() override;
    void OnQuit() override;

    // --- For the connection
    bool IsLoading() const override { return m_rGameStatus.LoadingStatus != E_LoadingStatus::Complete; }
    bool InLoginScene() const override { return m_rGameStatus.SceneStatus == E_GameScene::LoginScreen; }
    void ShowWarning(const std::string& text, Callback confirm, Callback cancel) override;
    void CoverScreen() override;
    void EndWaiting(std::string_view reason) override;
    void CallUpgradeAPK() override;
    void OpenMemberPage() override;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;
    void UpdateCompleteLoadingLevel();

    RGameStatus m_rGameStatus;
    bool m_bInGame = false;
};
