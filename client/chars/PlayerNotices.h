#pragma once
// Small things that the server tells the own player.
class PacketReader;

namespace PlayerNotices {

void RevMsg(PacketReader& in);              // of items, of the training, and that the server goes down
void RevCashGiftMsg(PacketReader& in);      // events that begin and end, as lines of the chat
void RevExpItemMsg(PacketReader& in);       // an item has given the player or a pet experience
void RevMusicCenterInfo(PacketReader& in);  // what a house plays, or the question what it should

}  // namespace PlayerNotices
