// Joins the rows of all features into the one table of incoming messages.
#include "client/base/net/IncomingMessages.h"

#include "client/base/net/MessageTable.h"
#include "client/chars/CHumManage.h"

// Each stands in the Messages.cpp of its feature.
MessageRows LoginMessages();
MessageRows HudMessages();
MessageRows CharsMessages();
MessageRows ActionsMessages();
MessageRows MapMessages();
MessageRows EventsMessages();
MessageRows FightMessages();
MessageRows AutoPlayMessages();
MessageRows ItemsMessages();
MessageRows TradeMessages();
MessageRows ServiceMessages();
MessageRows CraftMessages();
MessageRows ItemFormsMessages();
MessageRows ShopMessages();
MessageRows SocialMessages();
MessageRows GuildMessages();
MessageRows WeddingMessages();
MessageRows HouseMessages();
MessageRows HouseholdMessages();
MessageRows VehiclesMessages();
MessageRows TownMessages();
MessageRows PvpMessages();
MessageRows GrowthMessages();
MessageRows GamesMessages();
MessageRows ActivitiesMessages();

void RevMessage(PacketText message) {
    // One to a line, or merges double the list.
    // clang-format off
    static const MessageTable table({
        LoginMessages(),
        HudMessages(),
        CharsMessages(),
        ActionsMessages(),
        MapMessages(),
        EventsMessages(),
        FightMessages(),
        AutoPlayMessages(),
        ItemsMessages(),
        ItemFormsMessages(),
        TradeMessages(),
        ServiceMessages(),
        CraftMessages(),
        ShopMessages(),
        SocialMessages(),
        GuildMessages(),
        WeddingMessages(),
        HouseMessages(),
        HouseholdMessages(),
        VehiclesMessages(),
        TownMessages(),
        PvpMessages(),
        GrowthMessages(),
        GamesMessages(),
        ActivitiesMessages(),
    });
    // clang-format on
    // The own player's record is there before anything is said of it.
    if (const auto people = Manager<CHumManage>()) people->LoginCallCreatePlayer();
    PacketReader in(std::move(message));
    table.Deliver(in);
}
