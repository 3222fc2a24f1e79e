/*
 * Puts other players beside the player's own one and writes the packets that the social tests
 * share. Meet() enters a player into CHumManage without a packet, after which Player() finds him;
 * Entry() writes one friend, and ReceiveFriends() joins several into one list.
 */
#pragma once
// The game with other players in the scene.
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "tests/client/fixtures/GameTest.h"

class SocialTest : public GameTest {
protected:
    using Texts = std::vector<std::string>;

    // Named "P" and its number.
    static Ref<COtherPlayer> Meet(int id) {
        const auto people = Manager<CHumManage>();
        const auto player = people->OtherPlayers[id] = Record::Make<COtherPlayer>();
        player->SetID(id);
        player->SetSceneNum(Me()->SceneNum());
        player->Sex = 1;
        people->OtherPlayersNameList[id] = player->Name = GivenName("P" + std::to_string(id));
        // Added without a look at who is there, so a second Meet() with one number lists it twice;
        // Player() is for those already met.
        people->OtherPlayersID.push_back(id);
        return player;
    }
    static Ref<CBasePlayer> Player(int id) { return Manager<CHumManage>()->FindPlayer(id); }
    static PacketWriter Ints(auto... values) { return PacketWriter().Write<int32_t>(values...); }
    static PacketWriter Bytes(auto... values) { return PacketWriter().Write<uint8_t>(values...); }

    // An entry of the friend list, without its VIP byte.
    static PacketWriter Entry(int id) {
        return Ints(id)
            .WriteText({"F" + std::to_string(id)})
            .Write<uint8_t>(30, 3, 1, 2, 4, 5)
            .Write<int32_t>(444'444'444, 555'555'555)
            .WriteText({"nick"})
            .WriteText({"guild \xB7\x7C"})  // 會
            .Write<int32_t>(12);
    }
    static void ReceiveFriends(const std::vector<int>& ids) {
        PacketWriter all;
        // Adds the VIP byte that Entry() leaves out.
        for (const int id : ids) all.WriteBytes(Entry(id)).Write<uint8_t>(6);
        Receive(14, 5, all);
    }
};
