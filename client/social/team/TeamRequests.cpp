// What players ask of each other about teams, and what comes of it.
#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/gTeamConst.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/social/OpenQuestion.h"
#include "client/social/PlayerNews.h"
#include "client/social/team/CTeamManager.h"
#include "client/vehicles/CH_TrafficTool.h"

namespace {

constexpr uint8_t kTeams = 13;
// kAskToJoin and kInvite carry just the target's ID, the two answers carry the answer and then the
// ID of whoever asked, and kLeadership carries no ID at all.
enum : uint8_t { kAskToJoin = 1, kAnswerJoin = 3, kInvite = 7, kAnswerInvitation = 8, kLeadership = 10 };

constexpr int kMayHeJoin = 40066, kWillYouJoin = 40074, kWillYouLead = 50348, kWontLead = 50346;
constexpr int kAgrees = 40026, kRefuses = 40027, kJoins = 40068, kWontJoin = 40069, kGaveNoAnswer = 1900008;
constexpr int kVehicleIsFull = 60055, kLeaveVehicle = 60056, kHeIsInVehicle = 60061, kDismount = 72101,
              kHeRides = 72104, kNotInCrew = 2000016, kNotAtStall = 40005, kHeKeepsStall = 90078,
              kChangedBodyCantRide = 1400164, kChangedBodyCantBathe = 1400166, kTeamIsFull = 40142,
              kGetUpFirst = 1400655, kNotNearby = 90154;

bool Drives(const CBasePlayer& player) { return player.isTrafficTool() == E_TrafficUse::Use; }
bool Bathes(const CBasePlayer& player) { return player.isDoBathSpring || player.isDoBathinHome; }
bool IsInCrew(const CBasePlayer& player) { return player.m_byTraOrgIdx != 0; }
bool HasFullTeam(const CBasePlayer& player) { return player.Team.PartnerNum >= gTeamConst::CY_MaxPartner; }

// The + 1 counts the driver besides his partners. With a capacity of 3, PartnerNum 1 gives 2 >= 3,
// so there is room; PartnerNum 2 gives 3 >= 3, so it is full. Without a vehicle m_cTraffic isn't
// touched.
bool HasFullVehicle(const CBasePlayer& player) {
    return Drives(player) && player.Team.PartnerNum + 1 >= player.m_cTraffic->m_byCapacity;
}

void SendAnswer(uint8_t kind, int to, OpenQuestion::Answer answer) {
    Manager<CConnect>()->SedMessage(kTeams, kind, PacketWriter().Write<uint8_t>(answer).Write<int32_t>(to));
}

// Decides whether the local player can say yes to a join request; RevJoinRequest hands it over as
// mayAccept.
bool MayTakeIn(int askerId) {
    const auto me = QZ::InGamePlayer();
    if (!me || Refuse({{HasFullTeam(*me), kTeamIsFull}, {HasFullVehicle(*me), kVehicleIsFull}})) return false;
    // An asker who isn't found, or is the player himself, leaves this null: the checks of the pair
    // are then skipped, while those before and after still count.
    const auto asker = me->IsMe(askerId) ? nullptr : FindPlayer(askerId);
    if (asker && Refuse({
                     {IsInCrew(*me) || IsInCrew(*asker), kNotInCrew},
                     {Drives(*asker), kHeIsInVehicle},
                     {Drives(*me) && asker->isRiding(), kHeRides},
                     {asker->BodyOffId && Drives(*me), kChangedBodyCantRide},
                     {asker->BodyOffId && Bathes(*me), kChangedBodyCantBathe},
                 }))
        return false;
    return !Refuse({{me->mSitHomeIdx != 0, kGetUpFirst}});
}

// The counterpart of MayTakeIn for an invitation, but an inviter who can't be found is a refusal
// here, not a skipped check.
bool MayFollow(int inviterId) {
    const auto me = QZ::InGamePlayer();
    const auto inviter = FindPlayer(inviterId);
    if (!me ||
        Refuse({{HasFullTeam(*me), kTeamIsFull}, {Drives(*me), kLeaveVehicle}, {!inviter, kNotNearby}}))
        return false;
    // The conditions in the braces are all worked out before Refuse runs, so those that
    // dereference inviter need a call of their own, after the one that returns on a null inviter.
    if (Refuse({{HasFullVehicle(*inviter), kVehicleIsFull}, {Drives(*inviter) && me->isRiding(), kDismount}}))
        return false;
    // Only warnings: the server decides.
    if (me->BodyOffId && Drives(*inviter)) Tell(kChangedBodyCantRide);
    if (me->BodyOffId && Bathes(*inviter)) Tell(kChangedBodyCantBathe);
    return true;
}

// The answer comes from a packet as a plain number; a value that is none of the three tells the
// player nothing.
void TellAnswer(const GivenName& name, int answer, int yes, int no) {
    if (answer == OpenQuestion::Yes) TellOfPlayer(name, yes);
    if (answer == OpenQuestion::No) TellOfPlayer(name, no);
    if (answer == OpenQuestion::NoAnswer) TellOfPlayer(name, kGaveNoAnswer);
}

// A yes is the single byte 3. Anything else is 2 followed by the answer itself, so No and NoAnswer
// can still be told apart.
void AnswerOffer(OpenQuestion::Answer answer) {
    constexpr uint8_t kDecline = 2, kAccept = 3;
    Manager<CConnect>()->SedMessage(kTeams, kLeadership,
                                    answer == OpenQuestion::Yes
                                        ? PacketWriter().Write<uint8_t>(kAccept)
                                        : PacketWriter().Write<uint8_t>(kDecline, answer));
}

}  // namespace

// --- The local player asks

void CTeamManager::RequestAddTeam(Ref<CBasePlayer> wantFollowPlayer) {
    const auto me = QZ::InGamePlayer();
    if (!me || !wantFollowPlayer) return;
    const CBasePlayer& target = *wantFollowPlayer;
    // Joining tests the room in the target's vehicle, while the player has to leave his own first.
    // A full team isn't looked for here; TeamFailMsg tells of it under reason 1.
    if (!Refuse({
            {Drives(*me), kLeaveVehicle},
            {IsInCrew(*me), kNotInCrew},
            {me->KeepsStall(), kNotAtStall},
            {target.KeepsStall(), kHeKeepsStall},
            {HasFullVehicle(target), kVehicleIsFull},
            {IsInCrew(target), kNotInCrew},
        }))
        Request(kAskToJoin, target);
}

// The roles are turned round from RequestAddTeam: the player's own vehicle needs a free place, and
// the target mustn't drive. The first two refusals come before the null test on the target, so the
// player hears of them even without one.
void CTeamManager::InviteAddTeam(Ref<CBasePlayer> wantFollowPlayer) {
    const auto me = QZ::InGamePlayer();
    if (!me || Refuse({{HasFullVehicle(*me), kVehicleIsFull}, {IsInCrew(*me), kNotInCrew}}) ||
        !wantFollowPlayer)
        return;
    const CBasePlayer& target = *wantFollowPlayer;
    if (!Refuse({
            {me->KeepsStall(), kNotAtStall},
            {target.KeepsStall(), kHeKeepsStall},
            {Drives(target), kHeIsInVehicle},
            {IsInCrew(target), kNotInCrew},
        }))
        Request(kInvite, target);
}

// Notes the ID as well as sending it, since RevJoinAns drops answers from players who aren't on
// the list. Asking the same player twice notes him twice.
void CTeamManager::Request(uint8_t kind, const CBasePlayer& target) {
    Manager<CConnect>()->SedMessage(kTeams, kind, PacketWriter().Write<int32_t>(target.ID()));
    WantFollowIDList.push_back(target.ID());
}

void CTeamManager::RevJoinAns(PacketReader& in) {
    const auto answer = in.Read<uint8_t>();
    const int id = in.Read<int32_t>();
    const auto asked = std::ranges::find(WantFollowIDList, id);
    if (asked == WantFollowIDList.end()) return;
    // Takes out one entry only, so a second request to the same player can still be answered.
    WantFollowIDList.erase(asked);
    const auto player = FindPlayer(id);
    TellAnswer(player ? player->Name : GivenName(), answer, kAgrees, kRefuses);
}

void CTeamManager::RevInviteAns(PacketReader& in) {
    const auto answer = in.Read<uint8_t>();
    if (const auto player = ReadPlayer(in)) TellAnswer(player->Name, answer, kJoins, kWontJoin);
}

// Reasons 4 and 5 depend on the scene: reason 4 gives kNoJoining in scene 12930, kNoJoiningInLobby
// in 10991, and no text in 12935. Refuse is called just for its message, so its result is dropped.
void CTeamManager::TeamFailMsg(PacketReader& in) {
    constexpr int kHasTeam = 40143, kWantsNoTeam = 40322;
    constexpr int kNoJoining = 30152, kNoLeaving = 30153, kNoJoiningInLobby = 30157,
                  kNoLeavingInLobby = 30158;
    const auto reason = in.Read<uint8_t>();
    const auto me = QZ::InGamePlayer();
    const int scene = me ? me->SceneNum() : 0;
    const bool inContest = scene >= 12921 && scene <= 12934, inLobby = scene == 10991;
    Refuse({
        {reason == 1, kTeamIsFull},
        {reason == 2, kHasTeam},
        {reason == 3, kWantsNoTeam},
        {reason == 4 && inContest, kNoJoining},
        {reason == 4 && inLobby, kNoJoiningInLobby},
        {reason == 5 && inContest, kNoLeaving},
        {reason == 5 && inLobby, kNoLeavingInLobby},
    });
}

void CTeamManager::RevLeadershipDeclined(PacketReader& in) {
    if (const auto player = ReadPlayer(in)) TellOfPlayer(player->Name, kWontLead);
}

// --- The local player is asked

void CTeamManager::RevJoinRequest(PacketReader& in) {
    const int asker = in.Read<int32_t>();
    const auto question = Manager<OpenQuestion>();
    // An open question isn't replaced and the new one isn't queued: the asker gets NoAnswer at
    // once, which is why his ID is read before this test.
    if (question->IsBusy()) return SendAnswer(kAnswerJoin, asker, OpenQuestion::NoAnswer);
    if (asker == 0) return;
    // Both callbacks copy the asker's ID, as they may run after this method has returned.
    // MayTakeIn judges by the state when it is called, not when the packet came.
    question->Ask({.from = asker,
                   .text = FindPlayer(asker) ? gString::STR(kMayHeJoin) : "",
                   .portrait = true,
                   .send = [=](auto answer) { SendAnswer(kAnswerJoin, asker, answer); },
                   .mayAccept = [=] { return MayTakeIn(asker); }});
}

void CTeamManager::RevInvite(PacketReader& in) {
    const auto me = QZ::InGamePlayer();
    if (Refuse({{Drives(*me), kLeaveVehicle}})) return;
    const int inviter = in.Read<int32_t>();
    const auto question = Manager<OpenQuestion>();
    if (question->IsBusy()) return SendAnswer(kAnswerInvitation, inviter, OpenQuestion::No);
    if (inviter == 0) return;
    question->Ask({.from = inviter,
                   .text = gString::STR(kWillYouJoin),
                   .send = [=](auto answer) { SendAnswer(kAnswerInvitation, inviter, answer); },
                   .mayAccept = [=] { return MayFollow(inviter); }});
}

// It lasts as long as the team, and keeps nobody else from asking.
void CTeamManager::RevAckAssignLeader(PacketReader& in) {
    const auto me = QZ::InGamePlayer();
    const auto leader = ReadPlayer(in);
    // An offer from a leader who isn't found, or whose team doesn't include the local player, is
    // declined without asking him.
    if (!leader || !std::ranges::count(MembersOf(*leader), Ref<CBasePlayer>(me)))
        return AnswerOffer(OpenQuestion::No);
    const auto reply = [this](OpenQuestion::Answer answer) {
        return Callback::Do(this, [answer] { AnswerOffer(answer); });
    };
    // Holds the leader's ID, not the leader's object; the test turns false once the local player's
    // team has another leader.
    const Subject sameTeam = [me, id = leader->ID()] { return me && me->Team.LeaderID == id; };
    Form<TSe_TalkMsgFormPlus>()->Ask(gString::STR(kWillYouLead), sameTeam, reply(OpenQuestion::Yes),
                                     reply(OpenQuestion::NoAnswer), reply(OpenQuestion::No));
}
