/*
 * Holds the player's switches, some set by the server and some kept in Settings. SwitchFlag turns
 * one over, sends or stores it where the tables say so, and calls onChange last, so a listener
 * such as CAudioManager reads the new value. SwitchFlag leaves a flag alone while it is 0;
 * RevServerFlag fills in the server's flags, and OnLoginLoadCampActiveStatus the one kept for each
 * player.
 */
#include "client/base/app/CSystemFlagManager.h"

#include "client/base/app/Managers.h"
#include "client/base/net/CBaseConnect.h"
#include "client/base/net/CConnect.h"
#include "engine/resource/Settings.h"

using namespace gGameSysConst;

namespace {

struct ServerFlag {
    SystemFlag flag;
    uint8_t kind;  // of the message that sets it
};
// RevServerFlag reads one byte for each entry, so moving an entry would give the bytes to the
// wrong flags.
constexpr ServerFlag kServerFlags[] = {
    // in the order in which the server sends them
    {C_SystemFlag_PK, 1},
    {C_SystemFlag_JoinFight, 2},
    {C_SystemFlag_Trade, 4},
    {C_SystemFlag_Team, 5},
};

struct LocalFlag {
    SystemFlag flag;
    const char* setting;  // none: not kept
    uint8_t start;
};
constexpr LocalFlag kLocalFlags[] = {
    {C_SystemFlag_BGM, "QZAudioBGMFlag", C_SystemFlag_On},
    {C_SystemFlag_SEB, "QZAudioSEBFlag", C_SystemFlag_On},
    {C_SystemFlag_Voice, "QZAudioVoiceFlag", C_SystemFlag_Off},
    {C_SystemFlag_ShowAskQuant, nullptr, C_SystemFlag_On},
    {C_SystemFlag_CampActiveStatus, nullptr, C_SystemFlag_On},
    {C_SystemFlag_OthersName, "QZOthersNameFlag", C_SystemFlag_Off},
    {C_SystemFlag_OthersPlayer, "QZOthersPlayerFlag", C_SystemFlag_On},
};

}  // namespace

void CSystemFlagManager::OnCreate() {
    for (const auto& [flag, setting, start] : kLocalFlags)
        SwitchFlagAry[flag] = static_cast<uint8_t>(setting ? Settings::GetInt(setting, start) : start);
}

uint8_t CSystemFlagManager::GetSwitchFlagStatus(int flag) const {
    return flag > 0 && flag <= System_SwitchBtnAry_Num ? SwitchFlagAry[flag] : 0;
}

// For player 42, C_SystemFlag_CampActiveStatus is kept as "SaveCampActiveStatus42". Before a
// player is known its name is empty, and SwitchFlag stores nothing.
std::string CSystemFlagManager::SettingOf(int flag) const {
    if (flag == C_SystemFlag_CampActiveStatus && m_player)
        return "SaveCampActiveStatus" + std::to_string(m_player);
    for (const auto& local : kLocalFlags)
        if (local.flag == flag && local.setting) return local.setting;
    return {};
}

void CSystemFlagManager::SwitchFlag(SystemFlag flag) {
    uint8_t& value = SwitchFlagAry.at(flag);
    if (value == 0) return;
    value = value == C_SystemFlag_On ? C_SystemFlag_Off : C_SystemFlag_On;
    for (const auto& server : kServerFlags)
        if (server.flag == flag)
            Manager<CConnect>()->SedMessage(33, server.kind, CBaseConnect::ByteToChar(value));
    if (const std::string setting = SettingOf(flag); !setting.empty()) Settings::Set(setting, value);
    onChange(flag);
}

void CSystemFlagManager::CloseChallenges(const std::string& mark) {
    if (!IsOn(C_SystemFlag_PK)) return;
    // The mark is set only when challenges were on, so ReopenChallenges doesn't turn on what the
    // player had switched off before.
    Settings::Set(mark, 1);
    Settings::Save();
    SwitchFlag(C_SystemFlag_PK);
}

void CSystemFlagManager::ReopenChallenges(const std::string& mark) {
    // While the flag is still 0 the mark stays: SwitchFlag would do nothing, and the mark would be
    // used up for no effect.
    if (GetSwitchFlagStatus(C_SystemFlag_PK) == 0 || Settings::GetInt(mark) != 1) return;
    Settings::Set(mark, 0);
    Settings::Save();
    if (!IsOn(C_SystemFlag_PK)) SwitchFlag(C_SystemFlag_PK);
}

void CSystemFlagManager::RevServerFlag(PacketReader& in) {
    for (const auto& server : kServerFlags) {
        SwitchFlagAry[server.flag] = in.Read<uint8_t>();
        onChange(server.flag);
    }
}

void CSystemFlagManager::OnLoginLoadCampActiveStatus(int playerId) {
    // The player comes first, as SettingOf needs the number to make the name.
    m_player = playerId;
    SwitchFlagAry[C_SystemFlag_CampActiveStatus] =
        static_cast<uint8_t>(Settings::GetInt(SettingOf(C_SystemFlag_CampActiveStatus), C_SystemFlag_On));
    onChange(C_SystemFlag_CampActiveStatus);
}
