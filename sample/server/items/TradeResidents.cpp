// The market: a pedlar who trades with anybody and buys what is cheap at stalls, a woman who keeps one,
// others who join her on market days, and the warden's licence.
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/gRoleConst.h"
#include "sample/server/activities/Activities.h"
#include "sample/server/events/Events.h"
#include "sample/server/growth/Growth.h"
#include "sample/server/items/Things.h"
#include "sample/server/items/Trade.h"

namespace {

using enum gRoleConst::RoleSex;

constexpr int kLicensedLevel = 150;  // for a stall; a trade takes 100
constexpr int kFairPrice = 100;
constexpr uint16_t kRepairKit = 35960, kCard = 35961, kBerries = 33232, kMelon = 33211, kWood = 30001;

struct Pedlar {
    bool is = false;
};

struct Good {
    uint16_t item;
    uint8_t quantity;
    int32_t price;
};
struct Keeper {
    const char* name;
    uint16_t x, y;
    uint8_t figure, hair;
    const char* sign;
    std::vector<Good> goods;
    bool onlyOnMarketDays = true;
};
// clang-format off
const Keeper kKeepers[] = {
    {"杏兒",     1260, 1560, Role_Girl,  0, "杏儿的杂货",   {{kRiceBall, 10, 6}, {kRepairKit, 3, 40}, {kCard, 5, 30}, {10001, 1, 45}}, false},
    {"糕點小蘿", 1500, 1660, Role_Woman, 5, "刚出炉的点心", {{kHoneyCake, 5, 26}, {kSweetPotato, 10, 13}, {kHerbTea, 10, 7}}},
    {"山貨老貝", 1610, 1580, Role_Man,   3, "山里来的好货", {{kBerries, 10, 7}, {kMelon, 1, 150}, {kWood, 20, 9}}},
};
// clang-format on

Visitor& MoveIn(GameServer& server, const std::string& name, uint16_t x, uint16_t y, uint8_t figure,
                uint8_t hair = 0) {
    Character character = Character::Named(name, 101, x, y, figure, hair);
    character.level = 110;
    character.gold = 50'000;
    return server.AddResident(std::move(character));
}

void OpenStall(Visitor& one, const Keeper& keeper) {
    one.character->bag.clear();
    PacketWriter out =
        PacketWriter().WriteText(GTransWordsFunc::Unicode_StrToChar(keeper.sign)).Write<uint8_t>(1);
    for (const auto [item, quantity, price] : keeper.goods) {
        out.Write<uint8_t>(FindRoom(one, item)).Write<int32_t>(price);
        Give(one, item, quantity, Giving::Silent);
    }
    one.Ask(23, 30, out);
}

// Who is sold out has something new a minute later.
void HoldMarket(GameServer& server) {
    const bool isMarketDay = IsMarketOpen(server.clock);
    for (const Keeper& keeper : kKeepers) {
        Visitor* one = server.Find(GTransWordsFunc::ToLocalStr(keeper.name));
        if (keeper.onlyOnMarketDays && !isMarketDay) {
            if (one) one->LogOut();
            continue;
        }
        if (!one) one = &MoveIn(server, keeper.name, keeper.x, keeper.y, keeper.figure, keeper.hair);
        if (!KeepsStall(*one)) OpenStall(*one, keeper);
    }
}

void Start(GameServer& server) {
    MoveIn(server, "貨郎阿通", 1150, 1400, Role_Man).State<Pedlar>().is = true;
    HoldMarket(server);
    server.clock.Every(60, [&server] { HoldMarket(server); });
}

// The pedlar offers two cards and some gold, and takes whatever is offered in turn.
void MakeOffer(Visitor& one, PacketReader&) {
    if (!one.State<Pedlar>().is) return one.Ask(25, 3, PacketWriter().Write<uint8_t>(2));
    one.character->bag = {{1, {kCard, 2}}};
    one.After(1, [](Visitor& pedlar) {
        pedlar.Ask(25, 2,
                   PacketWriter().Write<int32_t>(std::min(pedlar.character->gold, 120)).Write<uint8_t>(1, 1));
    });
}

void Agree(Visitor& one, PacketReader&) {
    one.After(1.5, [](Visitor& pedlar) { pedlar.Ask(25, 3, PacketWriter().Write<uint8_t>(1)); });
}

void ComeAndLook(Visitor& one, PacketReader& in) {
    const Visitor* owner = one.server.Find(in.Read<int32_t>());
    if (!one.State<Pedlar>().is || !owner || owner->IsResident()) return;
    constexpr double kLeavesToFriends = 25;  // seconds
    one.After(kLeavesToFriends, [id = owner->Id()](Visitor& pedlar) {
        if (FindNear(pedlar, id)) pedlar.Ask(23, 32, PacketWriter().Write<int32_t>(id));
    });
}

void BuyFirstIfCheap(Visitor& one, PacketReader& in) {
    const auto owner = in.Read<int32_t>();
    in.Skip(13);
    in.ReadText();
    const auto place = in.Read<uint8_t>();
    const auto item = in.Read<uint16_t>();
    const auto quantity = in.Read<uint8_t>();
    in.Skip(1);
    if (!place || in.Read<int32_t>() > kFairPrice) return;  // the stall may be gone by now
    in.Skip(16);
    PacketWriter out = PacketWriter().Write<int32_t>(owner).Write<uint8_t>(place, quantity);
    one.Ask(23, 33, out.Write<uint16_t>(item).Write<uint32_t>(in.Read<uint32_t>()));
}

// Trades and stalls ask for a level that nobody reaches in this small world.
Then GrantLicence(Visitor& one, CommandWords&) {
    if (one.character->level < kLicensedLevel) SetLevel(one, kLicensedLevel);
    return Then::GoOn;
}

const On kStart{Hooks::Start, Start, 50};
const Reactions kReactions{
    {25, 1, MakeOffer}, {25, 3, Agree}, {23, 31, ComeAndLook}, {23, 33, BuyFirstIfCheap}};
const EventActions kActions{{"grant-licence", GrantLicence}};

}  // namespace
