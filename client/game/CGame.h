#pragma once
// The root of the client, a component of the object "Game": starts it, changes its scenes, and leads out of
// it again. What the other parts do at each turn stands in GameSteps.cpp.
#include <string>

#include "client/base/app/GameRoot.h"

class CGame : public GameRoot {
public:
    const RGameStatus& CurrGameStatus() const override { return m_rGameStatus; }
    bool InGame() const override { return m_bInGame; }

    void DoLoadLevel(E_GameScene eTarget) override;

    void StartChangePlayerGameScene() override;
    void AddChangePlayerGameSceneNeed(E_ChangePlrSceneNeed eNeed) override;
    void DecChangePlayerGameSceneNeed(E_ChangePlrSceneNeed eNeed, bool bCancel) override;
    bool IsChangingPlayerScene() const override {
        return m_bReadyChangePlayerScene || m_rGameStatus.LoadingStatus == E_LoadingStatus::LoadingLevel;
    }

    // --- Ways out
    void DoAskQuit() override;
    void DoAskLogout() override;
    void OnConfirmLogout() override;
    void DisconnectToLogin() override;
    void DisconnectToLoginOther() override;
    void DisconnectTo0_Game() override;  // the client starts anew
    void OnQuit() override;

    // --- For the connection
    bool IsLoading() const override { return m_rGameStatus.LoadingStatus != E_LoadingStatus::Complete; }
    bool AwaitsMap() const override { return m_bReadyChangePlayerScene; }
    bool MovesOn(const PacketText& message) const override;
    bool InLoginScene() const override { return m_rGameStatus.SceneStatus == E_GameScene::LoginScreen; }
    void ShowWarning(const std::string& text, Callback confirm, Callback cancel) override;
    void CoverScreen() override;
    void EndWaiting() override;
    void CallUpgradeAPK() override;
    void OpenMemberPage() override;
    bool HasShownMaintenance() override;
    void OnConnected() override;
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
    void CallOffSceneChange();
    void CallOffEntry();
    void GiveUpSceneChange();
    void Ask(int text, void (CGame::*confirmed)());
    void Disconnect();

    RGameStatus m_rGameStatus;
    bool m_bInGame = false;
    bool m_isNewcomer = false;               // hasn't stayed on a map since the login
    bool m_bReadyChangePlayerScene = false;  // waits for the needs
    unsigned m_iChangePlayerSceneVal = 0;    // the needs, a bit for each
    unsigned m_changeSession = 0;            // in which the change was asked for; 0 once a scene loads
};
