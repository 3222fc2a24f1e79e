/*
 * Finds the own player, his pets and other players for the rest of the client. Where the player or
 * CHumManage doesn't exist yet, the answer is 0, false, null or an empty name instead of a
 * failure.
 */
#include "client/chars/Players.h"

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/PacketReader.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"

int MyId() {
    const auto me = QZ::InGamePlayer();
    return me ? me->ID() : 0;
}

bool IsMe(int id) {
    const auto me = QZ::InGamePlayer();
    return me && me->IsMe(id);
}

// Without the first test nobody would count as the own player before the login, as both pointers
// are null then.
bool IsMe(Ref<CBasePlayer> player) { return player && player.Get() == QZ::InGamePlayer().Get(); }

Ref<CFollowNpc> MyPetAt(int place) {
    const auto me = QZ::InGamePlayer();
    const auto pet = me ? me->GetFollowNpc(place) : nullptr;
    // A place can hold a pet with the ID 0, which counts as free.
    return pet && pet->ID != 0 ? pet : nullptr;
}

Ref<CBasePlayer> FindPlayer(int id) {
    const auto people = Manager<CHumManage>();
    return people ? people->FindPlayer(id) : nullptr;
}

Ref<CBasePlayer> ReadPlayer(PacketReader& in) { return FindPlayer(in.Read<int32_t>()); }

GivenName NameOfPlayer(int id) {
    if (const auto player = FindPlayer(id)) return player->Name;
    const auto people = Manager<CHumManage>();
    if (!people) return {};
    // Players who can't be found any more may still have their name in this list.
    const auto known = people->OtherPlayersNameList.find(id);
    return known == people->OtherPlayersNameList.end() ? GivenName() : known->second;
}

std::string ShownName(Ref<CBasePlayer> player) { return player ? player->Name.Shown() : ""; }
