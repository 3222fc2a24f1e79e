// Crews: members of a guild ride in one's vehicle, and go wherever he does.
#include <algorithm>
#include <map>
#include <set>

#include "client/base/types/TPoint.h"
#include "sample/server/GameServer.h"
#include "sample/server/Residents.h"
#include "sample/server/actions/Pets.h"
#include "sample/server/chars/Figures.h"
#include "sample/server/items/Trade.h"
#include "sample/server/social/Guilds.h"
#include "sample/server/social/SocialTeams.h"
#include "sample/server/vehicles/Vehicles.h"

namespace {

constexpr uint8_t kVehicles = 15, kMostCrews = 20;
// Sent in message 31 together with the crew's number.
enum Change : uint8_t { kFounded = 1, kJoined, kLeft, kDissolved };
enum CrewNotice : uint8_t { kFull = 1, kDeclined, kGotOn, kGotOff };

struct Crews {
    // One map for the whole server. The position in the list is the seat: 0 for the master, 1 for
    // the first passenger. The order therefore matters.
    std::map<uint8_t, std::vector<int32_t>> members;  // by its number; the master first
};
struct Aboard {
    // 0 means no crew; FoundCrew gives numbers from 1.
    uint8_t crew = 0;
    std::set<int32_t> asked;  // whom he has invited, or begged for a seat
    // Set while Regroup moves a passenger, so that kTravel doesn't take this for a journey of his
    // own.
    bool isBrought = false;
};

// Throws for somebody without a crew, so ask IsInCrew or IsMaster first.
std::vector<int32_t>& CrewOf(Visitor& one) {
    return one.server.State<Crews>().members.at(one.State<Aboard>().crew);
}
bool IsMaster(Visitor& one) { return IsInCrew(one) && CrewOf(one).front() == one.Id(); }

// Reads the crew's number from his state, so it has to be called after he has got it and before it
// is cleared.
PacketText ChangeOf(Visitor& one, Change change) {
    return PacketWriter().Write<int32_t>(one.Id()).Write<uint8_t>(change, one.State<Aboard>().crew);
}

void Notify(Visitor& to, CrewNotice notice, const Visitor& about) {
    to.Send(kVehicles, 30, PacketWriter().Write<uint8_t>(notice).Write<int32_t>(about.Id()));
}

// False when he can't come; that there is no seat he is told.
bool Join(Visitor& master, Visitor& one) {
    // Everything is tested at the moment of the answer, not of the question, since either side may
    // have moved, joined a team or changed guild in between.
    if (!IsMaster(master) || IsInCrew(one) || IsInTeam(one) || one.State<Driving>().place ||
        one.character->State<Pets>().ridden || GuildOf(one) != GuildOf(master) ||
        !one.SharesSceneWith(master) || KeepsStall(one))
        return false;
    // The seats include the master's: with 4 of them, three passengers fit. True is returned
    // although he has no seat, because he has been told the reason and Answer must not report a
    // refusal as well.
    if (std::ssize(CrewOf(master)) >= SeatsOf(master.State<Driving>().item))
        return Notify(one, kFull, one), true;
    CrewOf(master).push_back(one.Id());
    one.State<Aboard>().crew = master.State<Aboard>().crew;
    // A resident is held for as long as he rides; GetOff lets him go.
    if (one.IsResident()) HoldResident(one, true);
    one.character->x = master.character->x;
    one.character->y = master.character->y;
    master.SendToScene(kVehicles, 31, ChangeOf(one, kJoined));
    Notify(master, kGotOn, one);
    return true;
}

// Clients walk their players to a side of the vehicle, by the seat; residents have none.
void GetOff(Visitor& one, size_t seat) {
    constexpr TPoint kSides[] = {{-42, 8}, {42, 8}, {-84, 16}};
    constexpr double kAfterTheVehicle = 0.1;
    // Clears his open invitations along with the crew number.
    one.State<Aboard>() = {};
    if (!one.IsResident()) return;
    HoldResident(one, false);
    // Seats start at 1 here. Seat 4 gives (4 - 1) % 3 = 0 and shares the side of seat 1.
    const TPoint side = kSides[(seat - 1) % std::size(kSides)];
    one.After(kAfterTheVehicle, [side](Visitor& resident) {
        WalkResident(resident, resident.character->x + side.x, resident.character->y + side.y);
    });
}

template <bool invites>
void Ask(Visitor& one, PacketReader& in) {
    Visitor* other = one.server.Find(in.Read<int32_t>());
    // Whoever owns the vehicle must be a master: the asker when he invites, the other one when the
    // asker begs for a seat.
    if (!other || !IsMaster(invites ? one : *other)) return;
    one.State<Aboard>().asked.insert(other->Id());
    other->Send(kVehicles, invites ? 28 : 29,
                PacketWriter().Write<int32_t>(one.Id()).Write<uint16_t>(
                    (invites ? one : *other).State<Driving>().item));
}

template <bool wasInvited>
void Answer(Visitor& one, PacketReader& in) {
    Visitor* asker = one.server.Find(in.Read<int32_t>());
    // Erasing is also the test: an answer counts once, and only if the asker did ask this player.
    if (!asker || !asker->State<Aboard>().asked.erase(one.Id())) return;
    // Join wants the master first. After an invitation that is the asker, after a plea it is the
    // one who answers.
    if (!in.Read<bool>() || !(wasInvited ? Join(*asker, one) : Join(one, *asker)))
        Notify(*asker, kDeclined, one);
}

template <uint8_t answer>
void Agree(Visitor& resident, PacketReader& in) {
    // A resident says yes to all who ask, by sending the same packet as a client would; Answer and
    // Join still apply their checks.
    resident.Ask(kVehicles, answer, PacketWriter().Write<int32_t>(in.Read<int32_t>()).Write<uint8_t>(1));
}

void Dismiss(Visitor& master, PacketReader& in) {
    Visitor* one = master.server.Find(in.Read<int32_t>());
    // A master can't dismiss himself, nor anybody from another crew.
    if (one && one != &master && IsMaster(master) && one->State<Aboard>().crew == master.State<Aboard>().crew)
        LeaveCrew(*one);
}

void Show(Visitor& viewer, Visitor& one) {
    // The crew is sent once, when its master is introduced, with the ids in the order of their
    // seats.
    if (!IsMaster(one) || !GuildOf(one)) return;
    PacketWriter out;
    out.Write<uint8_t>(one.State<Aboard>().crew).Write<int32_t>(GuildOf(one)->serial, one.Id());
    out.Write<uint16_t>(one.State<Driving>().item).Write<uint8_t>(CrewOf(one).size());
    for (const int32_t id : CrewOf(one)) out.Write<int32_t>(id);
    viewer.Send(kVehicles, 33, out);
}

// Passengers don't walk themselves, so their positions are copied from the master at his steps.
void WalkAlong(Visitor& master) {
    if (!IsMaster(master)) return;
    for (const int32_t id : CrewOf(master)) {
        Character& one = *master.server.Find(id)->character;
        one.x = master.character->x;
        one.y = master.character->y;
    }
}

// A master brings his crew along; a passenger who is taken elsewhere alone is one no more.
void Regroup(Visitor& master) {
    if (!IsMaster(master)) return LeaveCrew(master);
    const Character& at = *master.character;
    // Goes over a copy, which stays valid even if a move makes somebody leave the crew.
    for (const int32_t id : std::vector(CrewOf(master))) {
        if (id == master.Id()) continue;
        Visitor& one = *master.server.Find(id);
        one.State<Aboard>().isBrought = true;
        one.MoveTo(at.scene, at.x, at.y, master.sceneCopy);
        one.State<Aboard>().isBrought = false;
    }
}

const Answers kAnswers{
    {15, 19, Ask<true>},
    {15, 20, Ask<false>},
    {15, 21, Answer<true>},
    {15, 22, Answer<false>},
    {15, 23, [](Visitor& one, PacketReader&) { IsMaster(one) ? PutVehicleAway(one) : LeaveCrew(one); }},
    {15, 24, Dismiss},
};
const Reactions kResidents{{15, 28, Agree<21>}, {15, 29, Agree<22>}};
const On kIntroduce{Hooks::Introduce, Show, 1};  // after the vehicle
const On kWalk{Hooks::Walk, WalkAlong};
const On kTravel{Hooks::Travel, [](Visitor& one) {
                     // Put off until this hook is done. If the vehicle has been put away by then,
                     // the crew is gone and Regroup ends in a LeaveCrew that does nothing.
                     if (IsInCrew(one) && !one.State<Aboard>().isBrought) one.After(0, Regroup);
                 }};
const On kLeaveGame{Hooks::LeaveGame, LeaveCrew};
const On kGuildChanged{Hooks::GuildChanged,
                       [](Visitor& one) { IsMaster(one) ? PutVehicleAway(one) : LeaveCrew(one); }};

}  // namespace

bool IsInCrew(Visitor& one) { return one.State<Aboard>().crew != 0; }

void FoundCrew(Visitor& master) {
    auto& crews = master.server.State<Crews>().members;
    // Takes the lowest free number: with crews 1, 2 and 4 it is 3. Numbers of dissolved crews are
    // used again.
    uint8_t number = 1;
    while (crews.contains(number)) ++number;
    if (number > kMostCrews) return;  // he drives alone
    crews[number] = {master.Id()};
    master.State<Aboard>().crew = number;
    master.SendToScene(kVehicles, 31, ChangeOf(master, kFounded));
    master.SendToScene(kVehicles, 27, PacketWriter().Write<int32_t>(master.Id()).Write<uint8_t>(1));
}

// All hear of it, since they remember the crews that they have met.
void LeaveCrew(Visitor& one) {
    if (!IsInCrew(one)) return;
    const bool ends = IsMaster(one);
    const uint8_t number = one.State<Aboard>().crew;
    // A copy, because the seats are still needed after the list has been changed or erased.
    const auto crew = CrewOf(one);
    // Must go out before the state is cleared, or the message would carry crew 0.
    one.server.SendToAll(kVehicles, 31, ChangeOf(one, ends ? kDissolved : kLeft));
    if (ends) {
        one.server.State<Crews>().members.erase(number);
        one.State<Aboard>() = {};
        for (size_t seat = 1; seat < crew.size(); ++seat) GetOff(*one.server.Find(crew[seat]), seat);
    } else {
        std::erase(CrewOf(one), one.Id());
        // The seat comes from the copy: in a crew of 7, 12 and 30, player 30 had seat 2 and steps
        // to the second side. Those behind him move up a seat.
        GetOff(one, std::ranges::find(crew, one.Id()) - crew.begin());
        Notify(*one.server.Find(crew.front()), kGotOff, one);
    }
}
