#include "client/base/net/IncomingMessages.h"
#include "client/pvp/rankings/CUI_Top100Rank.h"

// Kinds 4 and 5 tell of the damage of the moment, which nothing shows.
const IncomingMessages kMessages{
    {84, 1, [](PacketReader&) { Form<CUI_Top100Rank>()->Appear(); }},
    {84, 2, To(&CTop100Manager::RevData)},
    {84, 3, To(&CTop100Manager::RevDmgData)},
};
