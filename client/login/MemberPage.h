#pragma once
// The page of the member service on which players verify their accounts.
class PacketReader;

namespace MemberPage {

void OpenForPlayer();         // who has logged in
void Open(PacketReader& in);  // for whom the server names

}  // namespace MemberPage
