#pragma once
// The page of the member service on which players verify their accounts.
class PacketReader;

namespace MemberPage {

void Remember(PacketReader& in);  // who has logged in
void OpenForPlayer();             // for them
void Open(PacketReader& in);      // for whom the server names

}  // namespace MemberPage
