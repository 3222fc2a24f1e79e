#pragma once
// What the connection needs of the program around it. A component of the root
// object "Game" is it: the application itself, or a stand-in of a test.
// Without any, messages are handled at once and nothing is shown.
#include <string>

#include "client/base/types/PacketText.h"
#include "engine/core/Component.h"

class ConnectHost : public Component {
public:
    virtual bool IsLoading() const = 0;  // a scene is being loaded, and messages wait for it
    // The next map is being fetched. What comes meanwhile is meant for that one and waits for it, unless the
    // player moves on before he has arrived.
    virtual bool AwaitsMap() const { return false; }
    virtual bool MovesOn(const PacketText&) const { return false; }
    virtual bool InLoginScene() const = 0;

    virtual void ShowWarning(const std::string& text, Callback confirm, Callback cancel) = 0;
    virtual void CoverScreen() = 0;  // with the black mask, until DisconnectToLogin
    virtual void EndWaiting() = 0;   // no answer to a login will come any more
    virtual void OnConnected() {}    // a notice about the last connection may still cover the screen

    virtual void DisconnectToLogin() = 0;
    virtual void DisconnectTo0_Game() = 0;
    virtual void CallUpgradeAPK() = 0;
    virtual void OpenMemberPage() = 0;
    virtual void OnQuit() = 0;

    // Automatic play may be set to log in again after a loss, and then nobody needs to be asked.
    virtual bool IsRelogin() const { return false; }
    virtual void ClearReloginSetting() {}
    // The maintenance notice has said already why the connection ends; true once for each.
    virtual bool HasShownMaintenance() { return false; }
};
