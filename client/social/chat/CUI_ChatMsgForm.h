#pragma once
// Where the player's next chat line goes, and how other forms open the chat. A manager: it shows nothing.
#include <string>

#include "client/base/app/CBaseManage.h"
#include "client/base/types/GivenName.h"
#include "client/social/chat/ChatChannels.h"

class CUI_ChatMsgForm final : public CBaseManage {
public:
    static constexpr float C_ChkSendTime = 5;  // seconds between shouts from the transceiver at home

    E_ChatChannel SendChannel = E_ChatChannel::Talk;
    int byChatMode = 1;  // of the window, which is made anew in each scene

    static int GetPrivateChatID(const std::string& sName);  // 0 for a name that nobody has

    static void SwitchActive();  // the chat button: the window's next mode, and the button stops flashing
    // Opens the chat for a whisper to that player, or to kAllFriends.
    static void OnAddPrivateBtn(const GivenName& name, int id);
    static void OpenTab(E_ChatTab TabKind);

    // Sends what the player has typed. False when it is to stay in the input.
    bool Send(const std::string& typed);

private:
    void ResetOnLogout() override;
    bool MayShout();
    void Whisper(const std::string& text) const;

    double m_LastSendTime = -C_ChkSendTime;
};
