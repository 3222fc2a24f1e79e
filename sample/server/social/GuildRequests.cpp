// Founding a guild at the clerk's, and what its members ask of it.
#include <algorithm>

#include "client/base/types/GTransWordsFunc.h"
#include "sample/server/GameServer.h"
#include "sample/server/events/Events.h"
#include "sample/server/items/Things.h"
#include "sample/server/social/Guilds.h"
#include "sample/server/social/PlayerQuestions.h"

using namespace gTeamConst;

namespace {

constexpr uint8_t kGuilds = 39, kYes = 1, kNo = 2;
constexpr int kFee = 2000;
// clang-format off
enum Error : uint8_t {
    // The client gets these numbers in message 15, so their order matters: kHasNoGuild is 1,
    // kIsDeputy is 9, and the last two are set by hand. A new error must not shift the others.
    kNone, kHasNoGuild, kHasGuild, kIsFull, kIsNoMember, kDeputiesAreFull, kOnlyTheChief, kMayNotInvite, kIsAway,
    kIsDeputy, kNoAnswer = 13, kBadBulletin = 19
};
// clang-format on

struct Founder {
    bool isAtClerk = false;
};
enum : uint8_t { kInvitation = 3, kDeputyOffer = 18, kChiefOffer = 19 };

void SendByte(Visitor& to, uint8_t kind, int value) {
    to.Send(kGuilds, kind, PacketWriter().Write<uint8_t>(value));
}

// Sends the first reason that holds.
bool Refuse(Visitor& one, uint8_t kind, std::initializer_list<std::pair<bool, int>> reasons) {
    // The whole list is evaluated before the call, so a later reason isn't shielded by an earlier
    // one and must test its own pointers. The order decides which number is sent when several
    // hold.
    const auto reason = std::ranges::find(reasons, true, &std::pair<bool, int>::first);
    if (reason != reasons.end()) SendByte(one, kind, reason->second);
    return reason != reasons.end();
}
bool Refuse(Visitor& one, std::initializer_list<std::pair<bool, int>> errors) {
    return Refuse(one, 15, errors);
}

// The guild that he leads; otherwise he is told.
Guild* LedBy(Visitor& one) {
    Guild* guild = GuildOf(one);
    return Refuse(one, {{!guild, kHasNoGuild}, {guild && guild->Chief().id != one.Id(), kOnlyTheChief}})
               ? nullptr
               : guild;
}

void Found(Visitor& one, PacketReader& in) {
    const PacketText name = in.ReadRest();
    // The exchange stands first so that the flag is used up even when the event is over; another
    // try has to go through the clerk again.
    const bool atClerk = std::exchange(one.State<Founder>().isAtClerk, false) && IsInEvent(one);
    if (Refuse(one, 1,
               {{!atClerk, 255},
                {GuildOf(one) != nullptr, 4},
                {name.bytes.empty() || std::ssize(name.bytes) > OrgTitle ||
                     IsReserved(GTransWordsFunc::GetString(name, false)),
                 5},
                {std::ranges::count(AllGuilds(one.server), name, &Guild::name) > 0, 1},
                {one.character->gold < kFee, 2}}))
        return;
    TakeGold(one, kFee);
    SendByte(one, 1, 0);
    FoundGuild(one.server, GuildCard::Of(*one.character), name);
}

void Invite(Visitor& one, PacketReader& in) {
    Guild* guild = GuildOf(one);
    Visitor* other = one.server.Find(in.Read<int32_t>());
    // Two calls, because the second list dereferences guild and other; the || builds it only when
    // the first has found both present.
    if (Refuse(one, {{!guild, kHasNoGuild}, {!other, kIsAway}}) ||
        Refuse(one, {{!guild->Find(one.Id())->rights[Org_InviteJoin], kMayNotInvite},
                     {GuildOf(*other) != nullptr, kHasGuild},
                     {guild->IsFull(), kIsFull}}))
        return;
    AskPlayer(one, *other, kGuilds, kInvitation);
}

void AnswerInvitation(Visitor& one, PacketReader& in) {
    constexpr uint8_t kHasOne = 3, kSaysNothing = 4;
    Visitor* inviter = one.server.Find(in.Read<int32_t>());
    uint8_t result = in.Read<uint8_t>();
    Guild* guild = inviter ? GuildOf(*inviter) : nullptr;
    // The inviter's present guild is the one joined. Without a matching question the answer is
    // dropped, so a yes that nobody asked for joins nothing.
    if (!guild || !WasAsked(one, kGuilds, kInvitation, inviter->Id())) return;
    if (result != kYes && result != kNo) result = kSaysNothing;
    if (result == kYes && Refuse(*inviter, {{guild->IsFull(), kIsFull}})) return;
    // Fullness was checked just above, so a false from JoinGuild here means that he has a guild by
    // now.
    if (result == kYes && !JoinGuild(one.server, *guild, GuildCard::Of(*one.character))) result = kHasOne;
    inviter->Send(kGuilds, 4, PacketWriter().Write<int32_t>(one.Id()).Write<uint8_t>(result));
}

void Leave(Visitor& one, PacketReader&) {
    Guild* guild = GuildOf(one);
    // The chief is refused, as LeaveGuild would dissolve the guild for his id; that is left to
    // message 8.
    if (!Refuse(one, 7, {{!guild, 1}, {guild && guild->Chief().id == one.Id(), 255}}))
        LeaveGuild(one.server, *guild, one.Id());
}

void Expel(Visitor& one, PacketReader& in) {
    const auto id = in.Read<int32_t>();
    Guild* guild = GuildOf(one);
    const GuildMember* member = guild ? guild->Find(id) : nullptr;
    // A smaller rank number is higher, so equals, oneself and anybody above can't be expelled.
    // This also keeps the chief's id away from LeaveGuild, which would dissolve the guild.
    if (!Refuse(one, 7, {{!member, 1}, {member && member->rank <= guild->Find(one.Id())->rank, 2}}))
        LeaveGuild(one.server, *guild, id);
}

void Dissolve(Visitor& one, PacketReader&) {
    Guild* guild = GuildOf(one);
    if (!Refuse(one, 10, {{!guild || guild->Chief().id != one.Id(), 1}}))
        LeaveGuild(one.server, *guild, one.Id());
}

void SetBulletin(Visitor& one, PacketReader& in) {
    Guild* guild = LedBy(one);
    // The size is checked before the text is read, so the limit is in bytes, and a text of exactly
    // OrgRule bytes passes.
    if (!guild || Refuse(one, {{in.Left() > size_t{OrgRule}, kBadBulletin}})) return;
    guild->bulletin = in.ReadRest();
    SendToGuild(one.server, *guild, guild->bulletin.bytes.empty() ? 17 : 11, guild->bulletin);
}

void Demote(Visitor& one, PacketReader& in) {
    const auto id = in.Read<int32_t>();
    Guild* guild = LedBy(one);
    // IsFull counts staff alone, so a deputy needs a free staff place to step down into. If the
    // chief names himself, SetGuildRank does nothing.
    if (guild && !Refuse(one, {{!guild->Find(id), kIsNoMember}, {guild->IsFull(), kIsFull}}))
        SetGuildRank(one.server, *guild, id, Org_Staff);
}

// Asked once for the offer and again for the yes, since the guild may have changed in between. A
// deputy may be offered the chief's place, but an offer to become deputy needs a staff member.
bool MayRaise(Visitor& chief, int32_t id, uint8_t offer) {
    Guild* guild = LedBy(chief);
    const GuildMember* member = guild ? guild->Find(id) : nullptr;
    const bool toDeputy = offer == kDeputyOffer;
    return guild &&
           !Refuse(chief, {{!member || id == chief.Id(), kIsNoMember},
                           {toDeputy && member && member->rank != Org_Staff, kIsDeputy},
                           {toDeputy && guild->Count(Org_SubChief) >= OrgSubChief_Max, kDeputiesAreFull},
                           {!chief.server.Find(id), kIsAway}});
}

void Offer(Visitor& chief, int32_t id, uint8_t offer) {
    if (MayRaise(chief, id, offer)) AskPlayer(chief, *chief.server.Find(id), kGuilds, offer);
}

// False when nobody has made him that offer.
bool TakeAnswer(Visitor& one, int32_t askerId, uint8_t answer, uint8_t offer) {
    if (!WasAsked(one, kGuilds, offer, askerId)) return false;
    Visitor* chief = one.server.Find(askerId);
    // True tells the caller that the message was an answer, even if the chief is away or the byte
    // is neither yes nor no; otherwise OfferOrAnswerDeputy would take it for a new offer.
    if (!chief || Refuse(*chief, {{answer != kYes && answer != kNo, kNoAnswer}})) return true;
    chief->Send(kGuilds, 25, PacketWriter().Write<uint8_t>(answer).Write<int32_t>(one.Id()));
    // MayRaise has found the member in the chief's guild, so GuildOf(one) is that same guild.
    if (answer == kYes && MayRaise(*chief, one.Id(), offer))
        SetGuildRank(one.server, *GuildOf(one), one.Id(), offer == kChiefOffer ? Org_Chief : Org_SubChief);
    return true;
}

// The chief's offer and the member's answer are the same message.
void OfferOrAnswerDeputy(Visitor& one, PacketReader& in) {
    const auto id = in.Read<int32_t>();
    if (!TakeAnswer(one, id, in.Read<uint8_t>(), kDeputyOffer)) Offer(one, id, kDeputyOffer);
}

void AnswerChief(Visitor& one, PacketReader& in) {
    const auto id = in.Read<int32_t>();
    TakeAnswer(one, id, in.Read<uint8_t>(), kChiefOffer);
}

// The client has ticked the box already, so a refusal tells what still holds.
void SetRights(Visitor& one, PacketReader& in) {
    Guild* guild = GuildOf(one);
    const GuildMember* member = guild ? guild->Find(in.Read<int32_t>()) : nullptr;
    if (Refuse(one, {{!member, kIsNoMember}})) return;
    const GuildMember& asker = *guild->Find(one.Id());
    // Having the right isn't enough: a deputy with Org_Organize can change staff, but not another
    // deputy, himself or the chief.
    const bool may =
        !Refuse(one, {{!asker.rights[Org_Organize] || asker.rank >= member->rank, kOnlyTheChief}});
    // The count comes from the client, so the end of the packet stops the loop too. Both fields of
    // a pair are read before the range test, which keeps the next pair aligned after an unknown
    // right.
    for (int left = in.Read<uint8_t>(); left > 0 && !in.AtEnd(); --left) {
        const int right = in.Read<uint8_t>();
        const bool value = in.Read<bool>();
        if (right <= Org_EditEmblem)
            SetGuildRight(one.server, *guild, member->id, right, may ? value : member->rights[right]);
    }
}

const Answers kAnswers{
    {39, 1, Found},
    {39, 2, Invite},
    {39, 3, AnswerInvitation},
    {39, 6, Leave},
    {39, 7, Expel},
    {39, 8, Dissolve},
    {39, 9, SetBulletin},
    {39, 11, Demote},
    {39, 12, [](Visitor& one, PacketReader& in) { Offer(one, in.Read<int32_t>(), kChiefOffer); }},
    {39, 13, AnswerChief},
    {39, 14, OfferOrAnswerDeputy},
    {39, 16, SetRights},
};
// Found accepts a name only with both this flag and a running event, so the flag is set here and
// the event then waits for the client.
const EventActions kActions{{"found-guild", [](Visitor& one, CommandWords&) {
                                 one.State<Founder>().isAtClerk = true;
                                 one.Send(kGuilds, 40);
                                 return Then::WaitForClient;
                             }}};
const EventTests kTests{{"in-guild", [](Visitor& one, CommandWords&) { return GuildOf(one) != nullptr; }}};

}  // namespace
