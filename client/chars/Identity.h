#pragma once
// What players are known by, when it changes: the title, the name and the look.
class PacketReader;

namespace Identity {

void SetTitle(PacketReader& in);
void SetTitleData(PacketReader& in);  // all that the own player has won
void PlayerReName(PacketReader& in);
void RevChangeCharacter(PacketReader& in);

}  // namespace Identity
