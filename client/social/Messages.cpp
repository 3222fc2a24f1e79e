// Chat, teams and friends.
#include "client/base/app/QZ.h"
#include "client/base/net/IncomingMessages.h"
#include "client/base/ui/Notices.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/social/chat/ChatBuffer.h"
#include "client/social/friends/CFriendManager.h"
#include "client/social/team/CTeamManager.h"

namespace {

// ExitTeam takes a number instead of the packet, so this reads it first and can stand in the table
// like the other handlers.
void LeaveTeam(PacketReader& in) { Manager<CTeamManager>()->ExitTeam(in.Read<int32_t>()); }

// Message 7 of kind 13 passes a number from the packet, message 8 passes 0. While there is no
// player in the game the value is dropped, not kept for later.
void SetConsole(int id) {
    if (const auto me = QZ::InGamePlayer()) me->Team.consoleID = id;
}

// Answers to {13, {15, 2}}. The first byte decides: 2 goes on to CTeamManager, 3 and 5 each only
// show a text, and any other code passes without a word.
void Leadership(PacketReader& in) {
    // kIsBusy is the same text that the table shows for {13, {2, 1}}.
    constexpr int kIsNotOnline = 40198, kIsBusy = 40067;
    const auto code = in.Read<uint8_t>();
    // The code byte has been taken off by now, so the manager goes on reading right behind it.
    if (code == 2) Manager<CTeamManager>()->RevLeadershipDeclined(in);
    if (code == 3) Tell(kIsNotOnline);
    if (code == 5) Tell(kIsBusy);
}

}  // namespace

// clang-format off
const IncomingMessages kMessages{
    {2, kAnyKind, To(&ChatBuffer::RevChat)},

    {13, 1, To(&CTeamManager::RevJoinRequest)},
    {13, {2, 1}, Say(40067)},
    {13, 3, To(&CTeamManager::RevJoinAns)},
    {13, 4, LeaveTeam},
    {13, 5, To(&CTeamManager::JoinTeam)},
    {13, 6, To(&CTeamManager::LoginInitTeam)},
    {13, 7, [](PacketReader& in) { SetConsole(in.Read<int32_t>()); }},
    {13, 8, [](PacketReader&) { SetConsole(0); }},
    {13, 9, To(&CTeamManager::RevInvite)},
    {13, 10, To(&CTeamManager::RevInviteAns)},
    {13, 13, To(&CTeamManager::TeamFailMsg)},
    {13, {14, 1}, Say(1400164)},
    {13, {14, 2}, Say(1400166)},
    {13, {14, 3}, Say(1400166)},
    {13, {15, 1}, To(&CTeamManager::RevAckAssignLeader)},
    {13, {15, 2}, Leadership},
    {13, {15, 3}, To(&CTeamManager::RevAssignNewLeader)},

    {14, 2, To(&CFriendManager::NewFriendRequest)},
    {14, 3, To(&CFriendManager::RevAddFriendResponse)},
    {14, 4, To(&CFriendManager::GetFriendDeleted)},
    {14, 5, To(&CFriendManager::RevAllFriend)},
    {14, 6, Say(50071)},
    {14, 8, To(&CFriendManager::RevUpdateFriend)},
    {14, 9, To(&CFriendManager::RevUpdateConnectStatus)},
    {14, 10, Say(80731)},
    {14, 11, To(&CFriendManager::RevOneFriendInfo)},
    {14, 12, Say(80732)},
    {14, 15, Say(1100036)},

    {82, 5, Say(1300057)},     {82, 6, Say(1300056)},     {82, 7, Say(1300058)},
    {82, 10, Say(1300060)},    {82, 16, Say(1300094)},
};
// clang-format on
