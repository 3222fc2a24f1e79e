#pragma once
// What the features need of the root behaviour: the state of the scenes, changing them, and the ways out of
// the game. Ask for it with Manager<GameRoot>().
#include "client/base/net/ConnectHost.h"
#include "client/base/types/E_GameScene.h"

enum class E_LoadingStatus { None, LoadingLevel, LogicInitialize, Complete };
enum class E_ChangePlrSceneNeed { None, MapData };

struct RGameStatus {
    E_GameScene SceneStatus = E_GameScene::None;  // on its way, or shown
    E_LoadingStatus LoadingStatus = E_LoadingStatus::None;
};

class GameRoot : public ConnectHost {
public:
    virtual const RGameStatus& CurrGameStatus() const = 0;
    virtual bool InGame() const = 0;

    virtual void DoLoadLevel(E_GameScene eTarget) = 0;

    // --- The player goes to another map. The game scene is loaded as soon as the map's file is there and
    // nothing else is missing; who fetches such a thing adds a need, and takes it back when it is there.
    // Cancelling calls the change off, and so does a need that lasts too long.
    virtual void StartChangePlayerGameScene() = 0;
    virtual void AddChangePlayerGameSceneNeed(E_ChangePlrSceneNeed eNeed) = 0;
    virtual void DecChangePlayerGameSceneNeed(E_ChangePlrSceneNeed eNeed, bool bCancel) = 0;
    virtual bool IsChangingPlayerScene() const = 0;

    // --- Ways out
    virtual void DoAskQuit() = 0;
    virtual void DoAskLogout() = 0;
    virtual void OnConfirmLogout() = 0;
    virtual void DisconnectToLoginOther() = 0;  // to the form for another account
};
