#include "client/base/net/IncomingMessages.h"

#include "client/base/app/Managers.h"
#include "client/chars/CHumManage.h"

void RevMessage(PacketText message) {
    static const MessageTable table{IncomingMessages::All()};
    // The own player's record is there before anything is said of it, so no handler asks whether it is.
    if (const auto people = Manager<CHumManage>()) people->LoginCallCreatePlayer();
    PacketReader in(std::move(message));
    table.Deliver(in);
}
