/*
 * Decides whether a typed line may go out, on which channel and to whom, and opens the chat window
 * for other forms. Send cleans the text, lets MayShout check a shout, and leaves whispers to
 * Whisper, which gets its reader from the window. SendChannel is set by the window's tabs, and
 * byChatMode is kept here for it.
 */
#include "client/social/chat/CUI_ChatMsgForm.h"

#include <set>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/TextRules.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/hud/CMainForm.h"
#include "client/social/chat/CUI_NewChatMsgForm.h"
#include "client/social/chat/ChatBuffer.h"
#include "client/social/friends/CFriendManager.h"
#include "client/social/guild/COrganManager.h"
#include "engine/core/World.h"
#include "engine/text/Label.h"

using enum E_ChatChannel;

namespace {

constexpr uint8_t kChat = 2;
constexpr int kSpForShout = 15;
constexpr int kNoTransceiver = 90332, kTooLittleSp = 90333, kNotSoFast = 90334, kCantBeReached = 40116;

void SendLine(E_ChatChannel channel, const std::string& text, const PacketText& before = {}) {
    Manager<CConnect>()->SedMessage(kChat, static_cast<uint8_t>(channel),
                                    before + GTransWordsFunc::Unicode_StrToChar(text));
}

// For the channels on which the server sends no echo.
void ShowOwnLine(E_ChatChannel channel, const std::string& text) {
    Manager<ChatBuffer>()->Add({channel, QZ::InGamePlayer()->ID(), text});
}

}  // namespace

void CUI_ChatMsgForm::ResetOnLogout() { byChatMode = CUI_NewChatMsgForm::Small; }

// Searches the players around first, then the friends, then the guild, and takes the first match.
// Names are compared in their typed form, the one that OnAddPrivateBtn puts into the input.
int CUI_ChatMsgForm::GetPrivateChatID(const std::string& sName) {
    if (sName.empty()) return 0;  // a name that hasn't come yet is empty, too
    if (const int id = Manager<CHumManage>()->NameFindID(sName)) return id;
    for (const TOneFriend& entry : Manager<CFriendManager>()->FriendList())
        if (entry.Name.Typed() == sName) return entry.ID;
    for (const TSe_ArmyMember& member : Manager<COrganManager>()->Se_ArmyMemberList())
        if (member.look.name.Typed() == sName) return member.ID;
    return 0;
}

void CUI_ChatMsgForm::SwitchActive() {
    Form<CUI_NewChatMsgForm>()->SwitchActiveFalse();
    if (const auto screen = CMainForm::Instance()) screen->StopChatFlash();
}

void CUI_ChatMsgForm::OnAddPrivateBtn(const GivenName& name, int id) {
    OpenTab(E_ChatTab::Private);
    Form<CUI_NewChatMsgForm>()->OnAddPrivateName(name.Typed(), id);
}

void CUI_ChatMsgForm::OpenTab(E_ChatTab TabKind) {
    const auto window = Form<CUI_NewChatMsgForm>();
    // Large comes first, since ChooseTab shows an input bar only in that mode.
    window->SwitchChatMode(CUI_NewChatMsgForm::Large);
    window->ChooseTab(TabKind);
    if (const auto screen = CMainForm::Instance()) screen->StopChatFlash();
}

bool CUI_ChatMsgForm::Send(const std::string& typed) {
    const std::string text = gGameRuleFunc::SubChinaTalkStr(StripMarks(typed));
    // MayShout stands last because it notes the time of the shout; an empty line must not start
    // the wait.
    if (text.empty() || !QZ::InGamePlayer() || (SendChannel == All && !MayShout())) return false;
    if (SendChannel == All || SendChannel == Talk) ShowOwnLine(SendChannel, text);
    if (SendChannel == Private)
        Whisper(text);
    else if (SendChannel == All || SendChannel == Talk || SendChannel == Team || SendChannel == Group)
        SendLine(SendChannel, text);
    return true;
}

bool CUI_ChatMsgForm::MayShout() {
    const auto me = QZ::InGamePlayer();
    // Without the first transceiver the second one and 15 Sp are needed, but there is no wait
    // between shouts.
    if (!me->Checktransceiver1())
        return !Refuse({{!me->Checktransceiver2(), kNoTransceiver}, {me->Sp < kSpForShout, kTooLittleSp}});
    // The last time starts at -5, so a shout at time 0 passes; after one at 12 seconds the next
    // passes at 17.
    if (Refuse({{World::Time() - m_LastSendTime < C_ChkSendTime, kNotSoFast}})) return false;
    m_LastSendTime = World::Time();
    return true;
}

void CUI_ChatMsgForm::Whisper(const std::string& text) const {
    const auto to = [&](int id) { SendLine(Private, text, PacketWriter().Write<int32_t>(id)); };
    const auto friends = Manager<CFriendManager>();
    const int target = Form<CUI_NewChatMsgForm>()->ChatID();
    if (target == kAllFriends) {
        // The line is shown once for all the friends together.
        ShowOwnLine(Private, text);
        std::set<int> reached;  // the spouse may stand in the list twice
        for (const TOneFriend& entry : friends->FriendList()) {
            if (!friends->IsOnline(entry.ID) || !reached.insert(entry.ID).second) continue;
            // Noted before the line goes out, since the echo of each whisper would show the same
            // line again.
            Manager<ChatBuffer>()->PassOverEcho(entry.ID, text);
            to(entry.ID);
        }
        return;
    }
    // Somebody in sight, a friend online or a guild member online can be reached. A target of 0 is
    // a name that wasn't found.
    const bool reachable = Manager<CHumManage>()->FindOther(target) || friends->IsOnline(target) ||
                           Manager<COrganManager>()->IsOnline(target);
    if (!Refuse({{target == 0 || !reachable, kCantBeReached}})) to(target);
}
