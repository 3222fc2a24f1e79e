#pragma once
// The root of the client, a component of the object "Game": starts it, changes its scenes, and leads out of
// it again. What the other parts do at each turn stands in GameSteps.cpp.
#include <string>

#include "client/base/net/ConnectHost.h"
#include "client/base/types/E_GameScene.h"
#include "engine/core/Component.h"

enum class E_LoadingStatus { None, LoadingLevel, LogicInitialize, Complete };
enum class E_ChangePlrSceneNeed { None, MapData };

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

    // --- The player goes to another map. The game scene is loaded as soon as nothing is missing that the map
    // needs; who fetches such a thing adds a need, and takes it back when it is there. Cancelling calls the
    // change off, and so does a need that lasts too long.
    void StartChangePlayerGameScene();
    void AddChangePlayerGameSceneNeed(E_ChangePlrSceneNeed eNeed);
    void DecChangePlayerGameSceneNeed(E_ChangePlrSceneNeed eNeed, bool bCancel);
    bool IsChangingPlayerScene() const { return m_bReadyChangePlayerScene; }

    // --- Ways out
    void DoAskQuit();
    void DoAskLogout();
    void OnConfirmLogout();
    void DisconnectToLogin() override;
    void DisconnectToLoginOther();       // to the form for another account
    void DisconnectTo0_Game() override;  // the client starts anew
    void OnQuit() override;

    // --- For the connection
    bool IsLoading() const override { return m_rGameStatus.LoadingStatus != E_LoadingStatus::Complete; }
    bool InLoginScene() const override { return m_rGameStatus.SceneStatus == E_GameScene::LoginScreen; }
    void ShowWarning(const std::string& text, Callback confirm, Callback cancel) override;
    void CoverScreen() override;
    void EndWaiting() override;
    void CallUpgradeAPK() override;
    void OpenMemberPage() override;
    bool HasShownMaintenance() override;
    bool IsRelogin() const override;
    void ClearReloginSetting() override;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;
    void UpdateCompleteLoadingLevel();
    void SaveSettings();
    void DelayProcessInGame();
    void CheckAndSetFormOnTop();
    void GiveUpSceneChange();
    void Ask(int text, void (CGame::*confirmed)());
    void Disconnect();

    RGameStatus m_rGameStatus;
    bool m_bInGame = false;
    bool m_bReadyChangePlayerScene = false;  // waits for the needs
    unsigned m_iChangePlayerSceneVal = 0;    // the needs, a bit for each
};
