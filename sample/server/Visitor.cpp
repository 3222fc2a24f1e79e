#include "sample/server/Visitor.h"

#include "sample/server/GameServer.h"

void Visitor::Send(uint8_t type, uint8_t kind, const PacketText& fields) {
    SendWithoutKind(type, CBaseConnect::ByteToChar(kind) + fields);
}

void Visitor::SendWithoutKind(uint8_t type, const PacketText& fields) {
    line.SendPacket(CBaseConnect::ByteToChar(type) + fields);
}

void Visitor::SendAway(Notice notice) {
    Send(0, static_cast<uint8_t>(notice));
    line.Disconnect();
}

void Visitor::LogOut() {
    if (account && !account->HasPassword()) server.accounts.Remove(*account);  // nobody could come back to it
    account = nullptr;
    character = nullptr;
    newPlace = 0;
    stage = Stage::Connected;
}
