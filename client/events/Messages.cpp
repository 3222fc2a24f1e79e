#include "client/base/data/CTalkDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/MessageTable.h"
#include "client/base/net/PacketReader.h"
#include "client/base/ui/Notices.h"
#include "client/base/ui/Tell.h"

namespace {

void WhyNothingHappens(PacketReader& in) {
    switch (in.Read<uint8_t>()) {
        case 1:
            return Tell(60060);
        case 2:
            return Tell(72186);
        case 3:
            return Tell(72215);
        case 4:
            return Tell(1400164);
        default:
            return Tell(72185);
    }
}

}  // namespace

MessageRows EventsMessages() {
    return {
        {20, 21, Say(30116)},
        {20, 22, WithCoins(SayNumber(30075, 30077))},
        {20, 23, WithCoins(SayNumber(30076, 30077))},
        {20, 24, Say(30093)},
        {20, 25, Say(30094)},
        {20, 27, Say(30099)},
        {20, 30, Say(30107)},
        {20, 32, Say(30110)},
        {20, 35, Say(30117)},
        {20, 37, Say(30122)},
        {20, 39, Say(30125)},
        {20, 43, Say(30178)},
        {20, 45, Say(80651)},
        {20, 47, WhyNothingHappens},
        {20, 49, Say(80652)},
        {20, 50, Say(80653)},
        {20, 51, Say(80654, 80202, 80655)},
        {20, 52, Say(80654)},
        {20, 53, [](PacketReader&) { Tell(DataMgrs::TalkData->GetTalkMemo(31519)); }},
        {20, {56, 3}, Say(1200120)},
        {20, {56, 4}, Say(1200173)},
        {20, {58, 4}, Say(1200455)},
        {20, {63, 1}, Say(2000101)},
        {20, {63, 2}, Say(2000102)},
        {20, {64, 1}, Say(2000103)},
        {20, {64, 2}, Say(2000104)},
        {20, {66, 3}, Say(90419)},
        {20, {66, 4}, Say(90420)},

        {24, 3, Say(30032)},
    };
}
