#pragma once
// Watching, joining and challenging on the map. The player picks one of them as a mode, and the next tap on a
// player or an NPC asks the server for it; a tap on somebody who fights offers the first two.
#include <cstdint>

#include "client/base/app/CBaseManage.h"
#include "client/base/types/E_WarType.h"

class CBasePlayer;

class CJoinFightManager final : public CBaseManage {
public:
    E_WarType JoinType() const { return m_JoinType; }
    // Each sets its mode, or ends it when it is set.
    void SetGuest() { Toggle(E_WarType::War_Guest); }
    void SetJoin() { Toggle(E_WarType::War_Join); }
    void SetPK() { Toggle(E_WarType::War_PkMapNPC); }
    bool CancelSelect();  // and says so; false when there was no mode
    void ClearSelect();

    // Taps on the map. False when the tap has nothing to do with fights, and is an ordinary one.
    bool TapPlayer(Ref<CBasePlayer> tapped);
    bool TapNpc(uint16_t npc, uint16_t index);  // its number, and its place in the scene's list

private:
    void ResetOnLogout() override { ClearSelect(); }
    void Toggle(E_WarType mode);
    bool IsSecondChoice();
    void ClickPlayerDo(Ref<CBasePlayer> tapped, int choice);

    E_WarType m_JoinType = E_WarType::War_None;
    bool m_lastTapChose = false;
};
