/*
 * Keeps the client's copy of the crews in an array indexed by crew number, and keeps the crew
 * index and the driver flag of the players in sight in step with it. Packets that found, change or
 * list crews end in Join, Leave and Dissolve, which fill, free and wipe the seats. Old crews are
 * dissolved before new data is written over them, so that no player is left pointing at a crew he
 * has no seat in. Once a frame, crews whose master can't be found are ended. The last part turns
 * invitations and requests into a question, sends the answer back, and shows notices.
 */
#include "client/vehicles/CTrafficOrgManager.h"

#include <algorithm>
#include <ranges>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/gTrafficConst.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"

using namespace gTrafficOrgConst;

static const TypeName<CTrafficOrgManager> kName;

namespace {

constexpr int kRideTogether = 2000012, kFull = 2000013, kDeclined = 2000019, kGotOn = 2000020,
              kGotOff = 2000021, kNoMoreSeats = 2000034;

// An id of 0 marks an empty seat, so it gives null without a lookup.
Ref<CBasePlayer> Find(int id) { return id ? FindPlayer(id) : nullptr; }
// Numbers run from 1, and 0 means no crew. A number out of a packet must pass this before it may
// index the array.
bool IsCrew(int index) { return index >= 1 && index <= MaxTrafficOrgNum; }

// Null when he has none; for 0 the first free one.
CrewInfo* SeatOf(TTrafficOrgInfo& crew, int id) {
    // The search begins at entry 1, so entry 0 is never handed out. Free seats hold the id 0,
    // which is why looking for 0 finds one.
    const auto seat =
        std::ranges::find(crew.CrewInfo.begin() + 1, crew.CrewInfo.end(), id, &CrewInfo::iCrewID);
    return seat == crew.CrewInfo.end() ? nullptr : &*seat;
}

void Count(TTrafficOrgInfo& crew) {
    // Counted afresh from the ids that aren't 0, so the count can't drift when a player joins
    // twice or leaves twice.
    crew.byCrewCount = static_cast<uint8_t>(std::ranges::count_if(crew.CrewInfo, &CrewInfo::iCrewID));
}

}  // namespace

const TTrafficOrgInfo& CTrafficOrgManager::CrewOf(const CBasePlayer& player) const {
    // Entry 0 stays empty because crew numbers are checked, or loops start at 1, before anything
    // is written. It serves players without a crew and numbers out of range.
    return m_TTrafficOrgAry[IsCrew(player.m_byTraOrgIdx) ? player.m_byTraOrgIdx : 0];
}

std::vector<Ref<CBasePlayer>> CTrafficOrgManager::PassengersOf(const CBasePlayer& master) const {
    std::vector<Ref<CBasePlayer>> passengers;
    // Only the master gets a list; for a passenger it is empty. The master has a seat too and is
    // skipped, as are members out of sight: with seats 7, 9 and 12, master 7 and 12 not found,
    // only 9 is returned.
    if (const TTrafficOrgInfo& crew = CrewOf(master); crew.iMasterID == master.ID())
        for (const CrewInfo& seat : crew.CrewInfo)
            if (const auto one = Find(seat.iCrewID); one && one->ID() != master.ID())
                passengers.push_back(one);
    return passengers;
}

bool CTrafficOrgManager::IsCrewMate(const CBasePlayer& player) const {
    const auto me = QZ::InGamePlayer();
    // Equal indices don't prove a shared crew, since both are 0 for players without one. So the
    // guild must match as well, and the crew's vehicle must be one for crews.
    return me && me->OrgSerial != 0 && player.OrgSerial == me->OrgSerial &&
           player.m_byTraOrgIdx == me->m_byTraOrgIdx &&
           DataMgrs::ItemData->IsTrafficOrgTool(CrewOf(player).wTrafficID);
}

// --- Who belongs to which. The master's vehicle takes them aboard by itself.

void CTrafficOrgManager::Join(uint8_t crew, int id) {
    TTrafficOrgInfo& info = m_TTrafficOrgAry[crew];
    const auto player = Find(id);
    // His old seat must be freed first, or he would be counted in two crews. Leave also sets his
    // index to 0, and the new one is set below.
    if (player && player->m_byTraOrgIdx != crew && IsCrew(player->m_byTraOrgIdx))
        Leave(player->m_byTraOrgIdx, id);
    if (!SeatOf(info, id)) {  // or he has one since before he came into sight
        CrewInfo* seat = SeatOf(info, 0);
        if (!seat) return;
        seat->iCrewID = id;
        Count(info);
    }
    // The seat is held by id even when the player isn't in sight. His index is then set by a later
    // Join, which finds the seat already there.
    if (!player) return;
    player->m_byTraOrgIdx = crew;
    player->RefreshFollowTarget();
}

void CTrafficOrgManager::Leave(uint8_t crew, int id) {
    TTrafficOrgInfo& info = m_TTrafficOrgAry[crew];
    // An id of 0 would match a free seat, so it is ruled out before the search.
    CrewInfo* seat = id ? SeatOf(info, id) : nullptr;
    if (!seat) return;
    seat->iCrewID = 0;
    Count(info);
    const auto player = Find(id);
    // The seat is free by now. If his index names another crew, he belongs there and his state is
    // left alone.
    if (!player || player->m_byTraOrgIdx != crew) return;
    player->m_byTraOrgIdx = 0;
    player->RefreshFollowTarget();
    player->RefreshFightSmoke();  // who walks alone has his pet again
}

void CTrafficOrgManager::Dissolve(uint8_t crew) {
    for (const CrewInfo seat : m_TTrafficOrgAry[crew].CrewInfo) {
        // Leave doesn't touch the driver flag, so it is cleared here. Empty seats fall through
        // both calls without effect.
        if (const auto player = Find(seat.iCrewID)) player->m_bUseTraOrg = false;
        Leave(crew, seat.iCrewID);
    }
    // Leave only empties the seats; this also drops the master, guild and vehicle, so that OnFrame
    // passes over the entry.
    m_TTrafficOrgAry[crew] = {};
}

void CTrafficOrgManager::KickllAllCrew(int crew, int master) {
    // The number may have gone to another master since, so a crew is ended only if the given one
    // still leads it.
    if (IsCrew(crew) && m_TTrafficOrgAry[crew].iMasterID == master) Dissolve(static_cast<uint8_t>(crew));
}

// Passengers can't walk, so they mustn't outlast their master.
void CTrafficOrgManager::OnFrame() {
    for (uint8_t crew = 1; crew <= MaxTrafficOrgNum; ++crew)
        if (const int master = m_TTrafficOrgAry[crew].iMasterID; master && !Find(master)) Dissolve(crew);
}

void CTrafficOrgManager::RevCrewInfo(PacketReader& in) {
    enum { kFounded = 1, kJoined, kLeft, kDissolved };
    const int id = in.Read<int32_t>();
    const auto change = in.Read<uint8_t>(), crew = in.Read<uint8_t>();
    if (!IsCrew(crew)) return;
    // He may have left the game first.
    if (change == kLeft) return Leave(crew, id);
    // Like leaving, this needs only the id, so it comes before the lookup that would drop a player
    // out of sight.
    if (change == kDissolved) return KickllAllCrew(crew, id);
    const auto player = Find(id);
    if (!player) return;
    TTrafficOrgInfo& info = m_TTrafficOrgAry[crew];
    // A guild of 0 means the entry is free. One held by another guild isn't changed.
    if (info.iOrgSerial != 0 && info.iOrgSerial != player->OrgSerial) return;
    if (change == kFounded) {
        // Dissolve clears the flag of everyone seated under this number, perhaps this player too,
        // so his is kept and put back.
        const bool drives = player->m_bUseTraOrg;
        Dissolve(crew);
        player->m_bUseTraOrg = drives;
        info.iOrgSerial = player->OrgSerial;
        info.iMasterID = player->ID();
        info.wTrafficID = player->TrafficID();
        Join(crew, player->ID());
        Manager<CHumManage>()->AddOtherPlayersAllToScene();
    } else if (change == kJoined && Find(info.iMasterID)) {
        Join(crew, player->ID());
    }
}

void CTrafficOrgManager::ReadCrew(PacketReader& in) {
    const auto crew = in.Read<uint8_t>();
    const auto guild = in.Read<int32_t>();
    const auto master = Find(in.Read<int32_t>());
    const auto vehicle = in.Read<uint16_t>();
    std::vector<int> members(in.Read<uint8_t>());
    for (int& id : members) id = in.Read<int32_t>();
    // Checked only after the whole crew has been read, so that the reader stands at the next one
    // in the list even if this one is dropped.
    if (!IsCrew(crew) || !master || members.empty() || std::ssize(members) > MaxTrafficOrgMember) return;

    Dissolve(crew);
    TTrafficOrgInfo& info = m_TTrafficOrgAry[crew];
    info.iOrgSerial = guild;
    info.iMasterID = master->ID();
    info.wTrafficID = vehicle;
    for (const int id : members) Join(crew, id);
    // The first id listed is the driver. The flag is set after Dissolve, which would clear it
    // again.
    if (const auto driver = Find(members.front())) driver->m_bUseTraOrg = true;
}

void CTrafficOrgManager::RevOneTraOrgInfo(PacketReader& in) {
    ReadCrew(in);
    Manager<CHumManage>()->AddOtherPlayersAllToScene();
}

void CTrafficOrgManager::RevTrafficOrgManageInfo(PacketReader& in) {
    const auto count = in.Read<uint8_t>();
    // An empty list leaves the known crews as they are; any other replaces them all, including
    // those it doesn't name.
    if (count == 0) return;
    for (uint8_t crew = 1; crew <= MaxTrafficOrgNum; ++crew) Dissolve(crew);
    for (int i = 0; i < count; ++i) ReadCrew(in);
    Manager<CHumManage>()->AddOtherPlayersAllToScene();
}

// --- Questions and notices

void CTrafficOrgManager::AskPlayer(PacketReader& in, uint8_t answerKind) {
    const auto asker = Find(in.Read<int32_t>());
    if (!asker) return;
    // Once he is back from a lost line, he asks the same question again, which still stands there.
    const auto answer = [&](bool agrees) {
        return While({}, Callback::To(this, &CTrafficOrgManager::Answer, answerKind, asker->ID(), agrees));
    };
    const auto box = Form<TSe_TalkMsgFormPlus>();
    box->SetTalkingHuman(asker, true);
    box->showMsg(
        answer(true), answer(false),
        gString::STR(kRideTogether, asker->Name.Shown(), DataMgrs::ItemData->GetName(in.Read<uint16_t>())),
        true);
}

void CTrafficOrgManager::Answer(uint8_t kind, int asker, bool agrees) {
    // The kind is 21 for an invitation and 22 for a request, as passed through AskPlayer.
    Manager<CConnect>()->SedMessage(15, kind,
                                    PacketWriter().Write<int32_t>(asker).Write<uint8_t>(agrees ? 1 : 0));
}

void CTrafficOrgManager::RevMessage(PacketReader& in) {
    enum { kIsFull = 1, kHasDeclined, kHasGotOn, kHasGotOff, kSeatsAreTaken };
    const auto notice = in.Read<uint8_t>();
    // These two notices carry no player: the first has nothing more, the second an item. They must
    // be handled before an id is read for the others.
    if (notice == kIsFull) return Tell(kFull);
    if (notice == kSeatsAreTaken) return Tell(kNoMoreSeats, DataMgrs::ItemData->GetName(in.Read<uint16_t>()));
    const auto player = Find(in.Read<int32_t>());
    if (!player) return;
    if (notice == kHasDeclined) Tell(player->Name.Shown() + gString::STR(kDeclined));
    if (notice == kHasGotOn) Tell(kGotOn, player->Name.Shown());
    if (notice == kHasGotOff) Tell(kGotOff, player->Name.Shown());
}
