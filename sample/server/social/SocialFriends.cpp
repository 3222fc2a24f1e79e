/*
 * Keeps who is friends with whom and tells players what their friends look like and whether they
 * are online. A request passes Obstacle and AskPlayer, the answer passes WasAsked and MakeFriends,
 * and Link writes the friendship into both lists. These lists and the last known looks belong to
 * the server, by player id, so they also serve while one of the two is away. Entering, leaving and
 * a new level send the fresh look to those friends who are there.
 */
#include "sample/server/social/SocialFriends.h"

#include "client/base/types/GTransWordsFunc.h"
#include "sample/server/GameServer.h"
#include "sample/server/growth/Growth.h"
#include "sample/server/social/Guilds.h"
#include "sample/server/social/PlayerQuestions.h"

namespace {

constexpr uint8_t kFriends = 14, kRequest = 2, kYes = 1, kBusy = 4, kOnline = 0, kOffline = 3;
constexpr size_t kMostFriends = 50;

// The server's: a friendship can be ended while one of the two is away.
struct Friendships {
    std::map<int32_t, std::vector<int32_t>> lists;
    struct Seen {
        PacketText look;
        uint8_t vip = 0;
        int32_t wins = 0;  // in the arena
    };
    std::map<int32_t, Seen> lastSeen;
};
struct Acquaintances {  // a prepared character's: residents who are its friends from the first day
    std::vector<const char*> names;
};

std::vector<int32_t>& ListOf(GameServer& server, int32_t id) { return server.State<Friendships>().lists[id]; }
std::vector<int32_t>& ListOf(Visitor& one) { return ListOf(one.server, one.Id()); }

// Builds the look afresh and stores it as the last seen one. The result refers to the entry in the
// map, so it stays valid while other entries are added, but a later call for the same player
// changes it.
const Friendships::Seen& Remember(Visitor& one) {
    const Character& is = *one.character;
    PacketText guild;
    Hooks::NameGuild(one, guild);
    PacketWriter out;
    out.Write<int32_t>(is.id).WriteText(is.name);
    out.Write<uint8_t>(is.level, is.job, is.degree, is.element, is.figure, is.hair);
    out.Write<int32_t>(is.colours1, is.colours2).WriteText({}).WriteText(guild);
    return one.server.State<Friendships>().lastSeen[is.id] = {out, is.vip, ArenaWinsOf(one)};
}

void SendToFriends(Visitor& one, uint8_t kind, const PacketText& fields) {
    for (const int32_t id : ListOf(one))
        if (Visitor* other = one.server.Find(id)) other->Send(kFriends, kind, fields);
}

void TellStatus(Visitor& one, uint8_t status) {
    // Comes first, also on leaving: it stores the look that SendFriends will show of him while he
    // is away.
    TellFriends(one);
    SendToFriends(one, 9, PacketWriter().Write<int32_t>(one.Id()).Write<uint8_t>(status));
}

void SendResult(Visitor& to, int32_t about, uint8_t result) {
    to.Send(kFriends, 3, PacketWriter().Write<int32_t>(about).Write<uint8_t>(result));
}

void Link(Visitor& one, Visitor& other) {
    ListOf(one).push_back(other.Id());
    ListOf(other).push_back(one.Id());
}

void EnterGame(Visitor& one) {
    // The names are taken out as they are read, so a later entry into the game links nobody twice.
    // A resident who isn't found is passed over for good.
    for (const char* name : std::exchange(one.character->State<Acquaintances>().names, {}))
        if (Visitor* other = one.server.Find(GTransWordsFunc::ToLocalStr(name))) Link(one, *other);
    SendFriends(one);
    TellStatus(one, kOnline);
}

// The kind of the message that tells the first one why not; 0 when they can be friends.
uint8_t Obstacle(Visitor& one, Visitor* other) {
    if (!other || other == &one) return 15;
    if (AreFriends(one, other->Id())) return 12;
    // A list of 49 still takes one more. With 50 the answer is 10 if the full list is the first
    // player's, 6 if it is the other's.
    if (ListOf(one).size() >= kMostFriends) return 10;
    return ListOf(*other).size() >= kMostFriends ? 6 : 0;
}

void AskToBeFriends(Visitor& one, PacketReader& in) {
    Visitor* other = one.server.Find(in.Read<int32_t>());
    if (const uint8_t why = Obstacle(one, other)) return one.Send(kFriends, why);
    AskPlayer(one, *other, kFriends, kRequest);
}

void Answer(Visitor& one, PacketReader& in) {
    Visitor* asker = one.server.Find(in.Read<int32_t>());
    const auto reply = in.Read<uint8_t>();
    // The question is used up here, so a second answer to it does nothing.
    if (!asker || !WasAsked(one, kFriends, kRequest, asker->Id())) return;
    // MakeFriends looks for obstacles again, since a list may have filled while the question was
    // open. A yes that fails reaches the asker as kBusy, another answer as it came.
    if (reply != kYes || !MakeFriends(one, *asker))
        SendResult(*asker, one.Id(), reply == kYes ? kBusy : reply);
}

void Delete(Visitor& one, PacketReader& in) {
    const auto id = in.Read<int32_t>();
    if (std::erase(ListOf(one), id) == 0) return;
    // Goes by id rather than by visitor, as the other may be offline; his list must lose the entry
    // all the same.
    std::erase(ListOf(one.server, id), one.Id());
    one.Send(kFriends, 4, PacketWriter().Write<int32_t>(id));
    if (Visitor* other = one.server.Find(id))
        other->Send(kFriends, 4, PacketWriter().Write<int32_t>(one.Id()));
}

// A former spouse's card goes; an ordinary entry below it stays.
void ForgetSpouse(Visitor& one, PacketReader& in) {
    one.Send(kFriends, 4, PacketWriter().Write<int32_t>(in.Read<int32_t>()));
}

const Answers kAnswers{{14, 2, AskToBeFriends}, {14, 3, Answer}, {14, 4, Delete}, {14, 5, ForgetSpouse}};
const On kEnter{Hooks::EnterGame, EnterGame};
const On kLeave{Hooks::LeaveGame, [](Visitor& one) { TellStatus(one, kOffline); }};
const On kLevel{Hooks::NewLevel, TellFriends};
const On kRich{Hooks::PrepareRich, [](Visitor& one) {
                   one.character->State<Acquaintances>().names = {"小桃", "林風", "晚晴", "海棠",
                                                                  "鐵山", "青竹", "墨白"};
               }};

}  // namespace

bool AreFriends(Visitor& one, int32_t other) { return std::ranges::count(ListOf(one), other) > 0; }

bool MakeFriends(Visitor& one, Visitor& other) {
    if (Obstacle(one, &other)) return false;
    Link(one, other);
    SendResult(one, other.Id(), kYes);
    SendResult(other, one.Id(), kYes);
    // Link has run by now, so each of these also reaches the new friend.
    TellFriends(one);  // of the guild
    TellFriends(other);
    return true;
}

void SendFriends(Visitor& one) {
    PacketWriter list, states;
    for (const int32_t id : ListOf(one)) {
        Visitor* other = one.server.Find(id);
        const auto& seen = other ? Remember(*other) : one.server.State<Friendships>().lastSeen[id];
        list.WriteBytes(seen.look).Write<int32_t>(seen.wins).Write<uint8_t>(seen.vip);
        states.Write<int32_t>(id).Write<uint8_t>(other ? kOnline : kOffline);
    }
    one.Send(kFriends, 5, list);
    one.Send(kFriends, 9, states);
}

void TellFriends(Visitor& one) { SendToFriends(one, 8, Remember(one).look); }
