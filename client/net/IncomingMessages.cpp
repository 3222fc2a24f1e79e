/*
 * Hands each message from the server to its handler through one table, which is built on the first
 * call and kept for the later ones. Two kinds are answered at once with a message back.
 */
#include "client/net/IncomingMessages.h"

#include "client/net/CConnect.h"
#include "client/net/MessageTable.h"

void RevMessage(PacketText message) {
    static const MessageTable table{
        {0, kAnyKind, To(&CConnect::RevNotice)},

        {1, 4, [](PacketReader&) { Manager<CConnect>()->SedMessage(0); }},
        {1, 5, To(&CConnect::RevLoginRefused)},
        {1, 6, To(&CConnect::RevLoginRefused)},
        {1, 7, To(&CConnect::RevLoginRefused)},
        {1, 8, To(&CConnect::RevLoginRefused)},
        {1, 10, To(&CConnect::RevLoginRefused)},
        {1, 23, [](PacketReader&) { Manager<CConnect>()->SedMessage(63, 5); }},
        {1, 33, To(&CConnect::RevLoginRefused)},
    };
    table.Deliver(std::move(message));
}
