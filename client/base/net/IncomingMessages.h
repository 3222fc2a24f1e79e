#pragma once
// The messages of the game server, and who handles them. Each feature announces its own, from any file:
//
//   const IncomingMessages kMessages{{23, 9, CThingManage::RevDelItemIdx}, {23, 25, Say(40108)}};
#include "client/base/net/MessageTable.h"

class IncomingMessages {
public:
    IncomingMessages(std::initializer_list<MessageTable::Row> rows) : IncomingMessages(MessageRows(rows)) {}
    explicit IncomingMessages(const MessageRows& rows) {
        All().insert(All().end(), rows.begin(), rows.end());
    }

    static MessageRows& All() {
        static MessageRows all;
        return all;
    }
};

// Hands a message to its handlers. Defined in client/game/, which knows what has to be there before.
void RevMessage(PacketText message);
