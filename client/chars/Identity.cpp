/*
 * Takes the server's messages about titles, names and looks, writes them into the player's data
 * and then, where there is one, onto his figure. The fields must be read in the order in which
 * they lie in the packet. A new name also goes to the name list, the guild and the friends, even
 * if the player himself isn't found.
 */
#include "client/chars/Identity.h"

#include "client/actions/CRoleAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/ReadName.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/ui/Tell.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/social/friends/CFriendManager.h"
#include "client/social/guild/COrganManager.h"

void Identity::SetTitle(PacketReader& in) {
    constexpr int kTitleChanged = 1500091;
    const auto player = ReadPlayer(in);
    if (!player) return;
    player->PlayerTitle = in.Read<uint8_t>();
    if (!player->Role()) return;
    player->Role()->SetPlayerTitle();
    // The flag is read only for this kind of player; for others it is left in the packet.
    if (player->Hum_Kind == E_HumKind::Player && in.Read<bool>()) Tell(kTitleChanged);
}

void Identity::SetTitleData(PacketReader& in) { QZ::InGamePlayer()->PlayerTitleData = in.ReadText().bytes; }

void Identity::PlayerReName(PacketReader& in) {
    const auto people = Manager<CHumManage>();
    const int id = in.Read<int32_t>();
    const GivenName name = ReadName(in);
    // An empty name would otherwise replace the known one everywhere.
    if (name.empty()) return;
    // Parcels are addressed by this list.
    if (const auto known = people->OtherPlayersNameList.find(id); known != people->OtherPlayersNameList.end())
        known->second = name;
    if (const auto player = people->FindPlayer(id)) {
        player->Name = name;
        if (player->Role()) player->Role()->SetRoleName(name, player->Hum_Kind);
    }
    Manager<COrganManager>()->ReNameCheckMember(id, name);
    Manager<CFriendManager>()->SetFriendName(id, name);
}

void Identity::RevChangeCharacter(PacketReader& in) {
    const auto player = ReadPlayer(in);
    const auto sex = in.Read<uint8_t>();
    if (!player || sex < gRoleConst::Role_Boy || sex > gRoleConst::Role_Woman) return;
    player->HeadStyle = in.Read<uint8_t>();
    // Two declarations fix the order of reading; as arguments of one call it would be open.
    const int patt1 = in.Read<int32_t>(), patt2 = in.Read<int32_t>();
    player->SetColors(patt1, patt2);
    // Whoever is in another body finds the new look on coming back.
    player->OwnSex() = sex;
    if (player->BodyOffId) player->OldPallet = player->PlayerPallet;
    player->DoRefreshBodyOff();
}
