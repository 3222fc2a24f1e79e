/*
 * Forms teams, keeps them together and tells the clients about them. A request or invitation is
 * checked by TroubleWith, waits as a question, and is checked once more when a yes comes; JoinTeam
 * and LeaveTeam then change the membership, inform the clients and run the TeamChanged hook, in
 * that order. When a leader walks, WalkAlong copies his place to the members, and after a journey
 * Regroup fetches them or drops those who went elsewhere. Twice a second ShowCondition compares a
 * player's level, life and spirit with what his mates know, and sends them if they differ.
 */
#include "sample/server/social/SocialTeams.h"

#include "client/base/rules/LevelRules.h"
#include "client/base/types/E_AttrKind.h"
#include "client/base/types/gTeamConst.h"
#include "sample/server/GameServer.h"
#include "sample/server/Switches.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/growth/Growth.h"
#include "sample/server/social/PlayerQuestions.h"
#include "sample/server/social/SocialChat.h"

namespace {

constexpr uint8_t kTeams = 13, kRequest = 1, kInvitation = 9;
enum Reply : uint8_t { kYes = 1, kNo, kNoAnswer };
enum Trouble : uint8_t { kNone, kFull, kHasTeam, kUnwilling, kIsAway, kIsBusy };

// Both sides of a team are kept and must change together. A leader has members and leader 0, a
// member has his leader's id and no members, and somebody alone has neither.
struct Membership {
    int32_t leader = 0;            // whom he follows
    std::vector<int32_t> members;  // who follow him
    int32_t offeredLeadBy = 0;
    bool isBrought = false;                   // by his leader, right now
    std::array<int32_t, 5> shownCondition{};  // as his mates know it
};

Membership& Of(Visitor& one) { return one.State<Membership>(); }
PacketWriter Ids(auto... ids) { return PacketWriter().Write<int32_t>(ids...); }

void Changed(const std::vector<Visitor*>& team) {
    for (Visitor* one : team) {
        // Forgetting what was shown makes the next ShowCondition send his values again, which a
        // newcomer among the mates hasn't seen yet.
        Of(*one).shownCondition = {};
        Hooks::TeamChanged(*one);
    }
}

Trouble TroubleWith(Visitor& leader, Visitor& member) {
    // The member must be without a team, but the leader may have one as long as he leads it.
    if (IsInTeam(member) || Of(leader).leader) return kHasTeam;
    if (Of(leader).members.size() >= gTeamConst::CY_MaxPartner) return kFull;
    if (!leader.SharesSceneWith(member)) return kIsAway;
    if (IsFighting(leader) || IsFighting(member) || Hooks::ForbidTeam(leader, member)) return kIsBusy;
    const bool willing =
        leader.character->State<Switches>().teams && member.character->State<Switches>().teams;
    return willing && &leader != &member ? kNone : kUnwilling;
}

bool Refused(Visitor& asker, Trouble trouble) {
    constexpr int kNotNear = 40010, kTryLater = 60026;
    if (trouble == kIsAway || trouble == kIsBusy)
        ShowText(asker, trouble == kIsAway ? kNotNear : kTryLater);
    else if (trouble)
        asker.Send(kTeams, 13, PacketWriter().Write<uint8_t>(trouble));
    return trouble;
}

// --- Asking and answering

void AskToJoin(Visitor& one, PacketReader& in) {
    Visitor* leader = one.server.Find(in.Read<int32_t>());
    if (Refused(one, leader ? TroubleWith(*leader, one) : kIsAway)) return;
    AskPlayer(one, *leader, kTeams, kRequest);
}

void Invite(Visitor& one, PacketReader& in) {
    Visitor* guest = one.server.Find(in.Read<int32_t>());
    if (Refused(one, guest ? TroubleWith(one, *guest) : kIsAway)) return;
    AskPlayer(one, *guest, kTeams, kInvitation);
}

// A yes needs no word of its own: both are told who has joined.
template <bool wasInvited>
void Answer(Visitor& one, PacketReader& in) {
    const auto reply = in.Read<uint8_t>();
    Visitor* asker = one.server.Find(in.Read<int32_t>());
    if (!asker || !WasAsked(one, kTeams, wasInvited ? kInvitation : kRequest, asker->Id())) return;
    if (reply != kYes)
        return asker->Send(kTeams, wasInvited ? 10 : 3,
                           PacketWriter().Write<uint8_t>(reply).Write<int32_t>(one.Id()));
    Visitor &leader = wasInvited ? *asker : one, &member = wasInvited ? one : *asker;
    // Checked anew, because either may have joined a team, begun a fight or left the scene since
    // the question. Here both hear of the trouble, not the asker alone.
    const Trouble trouble = TroubleWith(leader, member);
    if (Refused(one, trouble))
        Refused(*asker, trouble);
    else
        JoinTeam(leader, member);
}

void Leave(Visitor& one, PacketReader&) {
    constexpr int kNotNow = 60025;
    IsInTeam(one) ? LeaveTeam(one) : ShowText(one, kNotNow);
}

void Expel(Visitor& one, PacketReader& in) {
    Visitor* member = one.server.Find(in.Read<int32_t>());
    if (member && Of(*member).leader == one.Id()) LeaveTeam(*member);
}

void HandOver(Visitor& from, Visitor& to) {
    Of(to).leader = 0;
    Of(to).members = std::exchange(Of(from).members, {});
    // The new leader's own id in the list gives way to the old leader's. When 1 leads 2, 3 and 4
    // and hands over to 3, the list becomes 2, 1, 4, and the loop below makes each of them follow
    // 3.
    std::ranges::replace(Of(to).members, to.Id(), from.Id());
    for (const int32_t id : Of(to).members) Of(*to.server.Find(id)).leader = to.Id();
    to.server.SendToAll(kTeams, 15, PacketWriter().Write<uint8_t>(3).Write<int32_t>(to.Id(), from.Id()));
    Changed(TeamOf(to));
}

void Leadership(Visitor& one, PacketReader& in) {
    enum { kOffer = 1, kDecline, kAccept };
    enum : uint8_t { kDeclines = 2, kIsBusy = 5 };  // what the leader hears
    const auto step = in.Read<uint8_t>();
    if (step == kOffer) {
        Visitor* member = one.server.Find(in.Read<int32_t>());
        if (!member || Of(*member).leader != one.Id()) return;
        Of(*member).offeredLeadBy = one.Id();
        return member->Send(kTeams, 15, PacketWriter().Write<uint8_t>(1).Write<int32_t>(one.Id()));
    }
    // The offer is taken out before it is looked at, so one offer allows one answer. It also
    // lapses when the one who made it no longer leads this player.
    Visitor* leader = one.server.Find(std::exchange(Of(one).offeredLeadBy, 0));
    if (!leader || Of(one).leader != leader->Id()) return;
    if (step == kAccept) return HandOver(*leader, one);
    const auto answer = in.Read<uint8_t>() == kNo ? kDeclines : kIsBusy;
    leader->Send(kTeams, 15, PacketWriter().Write<uint8_t>(2, answer).Write<int32_t>(one.Id()));
}

// --- Going together

// The members' clients follow by themselves, and don't say so.
void WalkAlong(Visitor& one) {
    for (const int32_t id : Of(one).members) {
        Character& member = *one.server.Find(id)->character;
        member.x = one.character->x;
        member.y = one.character->y;
    }
}

// A leader brings his members along; a member who is taken elsewhere alone is one no more.
void Regroup(Visitor& one) {
    if (!one.SharesSceneWith(LeaderOf(one))) return LeaveTeam(one);
    const Character& at = *one.character;
    // A copy, since LeaveTeam takes the member out of the list that is being walked.
    for (const int32_t id : std::vector(Of(one).members)) {
        Visitor& member = *one.server.Find(id);
        if (member.SharesSceneWith(one) && member.character->x == at.x && member.character->y == at.y)
            continue;
        // While this is set, Travel ignores the move; otherwise fetching a member would set off a
        // regrouping of his own.
        Of(member).isBrought = true;
        member.MoveTo(at.scene, at.x, at.y, one.sceneCopy);
        Of(member).isBrought = false;
        if (!member.SharesSceneWith(one)) LeaveTeam(member);  // a dungeon of others doesn't let him in
    }
}

void Travel(Visitor& one) {
    // A step later, so that whoever moves a whole team may do it one by one.
    if (IsInTeam(one) && !Of(one).isBrought) one.After(0, Regroup);
}

void TellTeams(Visitor& one) {
    PacketWriter out;
    for (Visitor* leader : one.server.Players()) {
        const auto& members = Of(*leader).members;
        if (members.empty()) continue;
        // A leader 7 with members 8 and 9 is written as 7, 2, 8, 9, the count in one byte and the
        // ids in four each.
        out.Write<int32_t>(leader->Id()).Write<uint8_t>(members.size());
        for (const int32_t id : members) out.Write<int32_t>(id);
    }
    one.Send(kTeams, 6, out);
}

// The bars in the mates' team form. A client works out the most life and spirit from the other values.
void ShowCondition(Visitor& one) {
    const Character& is = *one.character;
    const std::array<int32_t, 5> now{is.level, is.hp, is.maxHp, is.sp, is.maxSp};
    // The new values are stored and the old ones compared in one go. The team is checked first, so
    // nothing is noted for somebody alone.
    if (!IsInTeam(one) || std::exchange(Of(one).shownCondition, now) == now) return;
    const int con = is.attributes[Character::kConstitution], wis = is.attributes[Character::kWisdom];
    using enum E_AttrKind;
    // The client gets the part of the maximum that level and attributes don't explain: if the rule
    // yields 420 and he has 500, EMHp is 80.
    const std::pair<E_AttrKind, int> values[] = {
        {Lv, is.level},
        {Con, con},
        {Wis, wis},
        {EMHp, is.maxHp - gGameRuleFunc::CalcMaxHp(is.level, con, 0, 0, 0)},
        {EMSp, is.maxSp - gGameRuleFunc::CalcMaxSp(is.level, wis, 0, 0, 0)},
        {SpringSp, 0},
        {Hp, is.hp},
        {Sp, is.sp}};
    for (Visitor* mate : TeamOf(one))
        for (const auto& [kind, value] : values)
            if (mate != &one) mate->Send(8, 3, Ids(one.Id()).WriteBytes(AttrFields(kind, value, 0)));
}

// Nobody is called away from a talk or a trade.
void Gather(Visitor& one, std::vector<int32_t>& mates) {
    for (Visitor* mate : TeamOf(one))
        if (mate != &one && !Hooks::IsLeftInPeace(*mate)) mates.push_back(mate->Id());
}

void TeamUp(Visitor& one, CommandWords& words) {
    // Stops at the first name that can't join; those before it stay in the team.
    while (!words.AtEnd())
        if (Visitor* member = one.server.Find(words.Text()); !member || !JoinTeam(one, *member))
            throw std::runtime_error("that player can't join");
}

const Answers kAnswers{
    {13, 1, AskToJoin},    {13, 3, Answer<false>}, {13, 4, Leave},       {13, 7, Invite},
    {13, 8, Answer<true>}, {13, 9, Expel},         {13, 10, Leadership},
};
const On kEnterGame{Hooks::EnterGame, [](Visitor& one) { one.Every(0.5, ShowCondition); }};
const On kEnterScene{Hooks::EnterScene, TellTeams};
const On kWalk{Hooks::Walk, WalkAlong};
const On kTravel{Hooks::Travel, Travel};
// Because whoever leaves the game leaves his team too, the ids in a team belong to players who are
// present, and the loops above look them up without a check.
const On kLeaveGame{Hooks::LeaveGame, LeaveTeam};
const On kGather{Hooks::GatherParty, Gather};
const Commands kCommands{{"team", TeamUp}};

}  // namespace

Visitor& LeaderOf(Visitor& one) {
    Visitor* leader = Of(one).leader ? one.server.Find(Of(one).leader) : nullptr;
    return leader ? *leader : one;
}

std::vector<Visitor*> TeamOf(Visitor& one) {
    std::vector<Visitor*> team{&LeaderOf(one)};
    for (const int32_t id : Of(*team.front()).members) team.push_back(one.server.Find(id));
    return team;
}

bool IsInTeam(Visitor& one) { return Of(one).leader != 0 || !Of(one).members.empty(); }

bool MayTeamUp(Visitor& leader, Visitor& member) { return !TroubleWith(leader, member); }

bool JoinTeam(Visitor& leader, Visitor& member) {
    if (!MayTeamUp(leader, member)) return false;
    Of(leader).members.push_back(member.Id());
    Of(member).leader = leader.Id();
    leader.server.SendToAll(kTeams, 5, Ids(leader.Id(), member.Id()));
    Changed(TeamOf(leader));
    WalkAlong(leader);
    return true;
}

void LeaveTeam(Visitor& one) {
    if (!IsInTeam(one)) return;
    // Taken before the change, since afterwards the links that TeamOf follows are gone and the one
    // who left would miss the hook.
    const auto team = TeamOf(one);
    for (Visitor* mate : team)
        if (mate == &one || &one == team.front()) {
            // When a member leaves, this runs for him alone. When the leader leaves, it runs for
            // the whole team: his own id isn't in the list, and each member is struck off and set
            // free.
            std::erase(Of(*team.front()).members, mate->Id());
            Of(*mate).leader = 0;
        }
    one.server.SendToAll(kTeams, 4, Ids(one.Id()));
    Changed(team);
}
