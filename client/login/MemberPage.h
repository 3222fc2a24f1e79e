#pragma once
// The page of the member service on which players verify their accounts.
class PacketReader;

namespace MemberPage {

bool IsOffered();             // the operator has set it up
void OpenForPlayer();         // who has logged in
void Open(PacketReader& in);  // for whom the server names

}  // namespace MemberPage
