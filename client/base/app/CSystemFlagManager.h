#pragma once
// What a player switches on and off (gGameSysConst::SystemFlag).
// The server keeps some of it, this computer the rest.
#include <array>
#include <string>

#include "client/base/types/gGameSysConst.h"
#include "engine/core/Component.h"

class PacketReader;

class CSystemFlagManager final : public Component {
public:
    // C_SystemFlag_On or _Off; 0 for what the server has yet to tell.
    uint8_t GetSwitchFlagStatus(int flag) const;
    bool IsOn(int flag) const { return GetSwitchFlagStatus(flag) == gGameSysConst::C_SystemFlag_On; }

    // The other way round, at once and for the next time.
    void SwitchFlag(gGameSysConst::SystemFlag flag);
    ActionList<int> onChange;  // with the flag, for all that it has an effect on

    // For what the player does without being challenged. The mark, a stored setting, tells that it wasn't he
    // who closed the switch, so that it is opened again even after a crash.
    void CloseChallenges(const std::string& mark);
    void ReopenChallenges(const std::string& mark);

    void RevServerFlag(PacketReader& in);
    // The camp is shown or not by character.
    void OnLoginLoadCampActiveStatus(int playerId);

private:
    void OnCreate() override;
    std::string SettingOf(int flag) const;

    std::array<uint8_t, gGameSysConst::System_SwitchBtnAry_Num + 1> SwitchFlagAry{};
    int m_player = 0;
};
