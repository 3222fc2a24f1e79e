// The dragon on its cliff. A fight lasts three rounds, and what it loses stays lost; a while after its defeat
// it wakes again, and all is counted anew. Tours: `boss-life POINTS`, `boss-wake`.
#include "sample/server/pvp/Boss.h"

#include <algorithm>

#include "client/base/data/events/SceneEvents.h"
#include "sample/server/GameServer.h"
#include "sample/server/events/EventRules.h"
#include "sample/server/events/Events.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/items/Things.h"
#include "sample/server/shop/ShopPoints.h"
#include "sample/server/social/Guilds.h"
#include "sample/server/social/SocialChat.h"

using namespace Boss;

namespace {

// Keeps one dragon for the whole server: its life, and a Share for those who have hurt it or asked
// about it. Solo fights and teams go through Boss::Fight, quick ones through FightQuickly, and
// both end in Hurt, which adds to the share and lowers the life by SetLife. At 0 a timer starts
// and rank rewards can be fetched, until Wake replaces the whole Dragon, shares included. ShareOf
// is the way to one's own share, since it also brings the day's counts up to date.
constexpr uint16_t kDragon = 11241;
constexpr int kLife = 60'000, kRounds = 3, kFreeFights = 3, kFightsForSale = 2, kMostRanked = 50;
constexpr int kFightPrice = 20, kAttackPrices[] = {0, 5, 10};  // shop points
constexpr double kSleep = 600;                                 // seconds
constexpr uint16_t kRankReward = 36151;
constexpr struct {
    uint16_t item;
    uint8_t count;
    uint32_t damage;
} kRewards[] = {{33003, 2, 50},   {36150, 1, 300},  {34238, 3, 1000},
                {36150, 3, 2500}, {36010, 1, 5000}, {26004, 1, 9000}};

// The damage and both kinds of reward last until the dragon wakes; fights and bought also go back
// to 0 when the date changes.
struct Share {
    GuildCard who;
    int damage = 0, rewards = 0;
    int day = 0, fights = 0, bought = 0;  // of that day
    bool hasRankReward = false;
};
struct Dragon {
    int life = kLife;
    std::map<int32_t, Share> shares;
    ServerClock::Timer wakes = 0;
};
struct Marching {  // with a leader, while his fight begins
    std::vector<int32_t> mates;
};

Dragon& DragonOf(Visitor& one) { return one.server.State<Dragon>(); }
// Makes the share at the first call, renews the card in it, and sets fights and bought to 0 on a
// new day. The reference stays good while other shares are added to the map, but not past a Wake.
Share& ShareOf(Visitor& one) {
    Share& share = DragonOf(one).shares[one.Id()];
    share.who = GuildCard::Of(*one.character);
    const int today = static_cast<int>(one.server.clock.Date());
    if (std::exchange(share.day, today) != today) share.fights = share.bought = 0;
    return share;
}

// Only those on its cliff see its life.
uint8_t StatusFor(Visitor& one) {
    return DragonOf(one).life == 0 ? 2 : one.character->scene == kScene ? 1 : 0;
}

void SendLife(Visitor& to) {
    // Rounded up, so a living dragon doesn't show as 0: 1 point gives (100 + 59999) / 60000 = 1.
    const int percent = (DragonOf(to).life * 100 + kLife - 1) / kLife;
    to.Send(kType, 21, PacketWriter().Write<uint8_t>(percent, StatusFor(to)).Write<uint16_t>(kDragon));
}

void SendShare(Visitor& to) {
    const Share& share = ShareOf(to);
    PacketWriter out;
    out.Write<uint32_t>(share.damage).Write<uint8_t>(share.rewards).Write<bool>(share.hasRankReward);
    to.Send(kType, 4, out.Write<uint8_t>(share.fights).Write<uint32_t>(share.damage));
    to.Send(kType, 15, PacketWriter().Write<uint8_t>(share.bought));
}

// The members of the town's guilds have been there before.
void Wake(GameServer& server) {
    Dragon& dragon = server.State<Dragon>();
    // Comes before the dragon is replaced, which would lose the handle. A timer left running after
    // `boss-wake` would later wipe the new shares.
    server.clock.Cancel(dragon.wakes);
    dragon = {};
    for (const Guild& guild : AllGuilds(server))
        for (size_t n = 1; n < std::min<size_t>(guild.members.size(), 7); ++n) {
            const GuildCard& who = guild.members[n];
            if (const Visitor* one = server.Find(who.id); one && !one->IsResident()) continue;
            // A member of level 40 does 1000 plus 1 to 300. The cap at a tenth of what is left
            // keeps the life above 0, however many guilds there are.
            const int damage =
                std::min(dragon.life / 10, 25 * who.level + server.Chance("boss").Roll(1, 300));
            dragon.shares[who.id] = {who, damage};
            dragon.life -= damage;
        }
    for (Visitor* one : server.InScene(kScene)) {
        SendLife(*one);
        SendShare(*one);
        UpdatePeople(*one);
    }
}

void SetLife(GameServer& server, int life) {
    Dragon& dragon = server.State<Dragon>();
    // True just at the step from above 0 to 0, so setting 0 again while it sleeps starts no second
    // timer.
    if (std::exchange(dragon.life, life) > 0 && life == 0) {
        dragon.wakes = server.clock.After(kSleep, [&server] { Wake(server); });
        for (Visitor* one : server.InScene(kScene)) {
            SayInChat(*one, "巨龍睡著了，十分鐘以內就會醒來。");
            UpdatePeople(*one);
        }
    }
    for (Visitor* one : server.Players()) SendLife(*one);
}

void Hurt(Visitor& one, int64_t damage) {
    // The last blow counts for what was left: 5000 against 1200 adds 1200. The life is read now,
    // since others may have lowered it after this fight began.
    const int done = static_cast<int>(std::min<int64_t>(damage, DragonOf(one).life));
    ShareOf(one).damage += done;
    SendShare(one);
    SayInChat(one, fmt::format("你對巨龍造成了{}點傷害。", done));
    SetLife(one.server, DragonOf(one).life - done);
}

Then OpenForm(Visitor& one, CommandWords&) {
    constexpr float kReach = 200;  // within which a client lets him fight
    constexpr int kTooFar = 1400933;
    const auto& people = EventsAround(one).NPCArray;
    const auto dragon = std::ranges::find(people, kDragon, &TRole::NPCID);
    if (dragon == people.end()) return Then::End;
    const Vec2 place = TPoint{dragon->RoleBasisX, dragon->RoleBasisY}.ToV2();
    if ((place - TPoint{one.character->x, one.character->y}.ToV2()).Length() > kReach)
        return ShowText(one, kTooFar), Then::End;
    PacketWriter out;
    out.Write<uint8_t>(StatusFor(one), kFreeFights, kFightsForSale);
    out.Write<uint16_t>(kAttackPrices[1], kAttackPrices[2], kFightPrice).Write<uint8_t>(std::size(kRewards));
    for (const auto& [item, count, damage] : kRewards)
        out.Write<uint16_t>(item).Write<uint8_t>(count).Write<uint32_t>(damage);
    one.Send(kType, 7, out);
    SendShare(one);
    // The client gets the dragon's position among the people, so it is counted in the same list
    // that was searched above.
    one.Send(kType, 3,
             PacketWriter().Write<uint8_t>(dragon - people.begin()).Write<uint16_t>(kDragon, kScene));
    return Then::WaitForClient;
}

// --- Fights

void FightAlone(Visitor& one, PacketReader& in) {
    // Anything above 2 counts as 2, which keeps the index inside the prices. Kind 1 costs 5 points
    // and attacks with 150 percent, kind 2 costs 10 and attacks with 200.
    const int kind = std::min<int>(in.Read<uint8_t>(), std::size(kAttackPrices) - 1),
              price = kAttackPrices[kind];
    // MayFight is asked first, so no points are taken from one who can't fight.
    if (!MayFight(one) || (price && !TakePoints(one, price))) return Tell(one, kFailed);
    if (price) one.Send(kType, 9, PacketWriter().Write<uint8_t>(kPaid).Write<int32_t>(price));
    Boss::Fight(one, {}, 100 + 50 * kind);
}

void FightQuickly(Visitor& one, PacketReader&) {
    const bool may = MayFight(one);
    one.Send(kType, 22, PacketWriter().Write<bool>(may));
    if (!may) return;
    // Counted before Hurt, whose SendShare then carries the new number. An attack of 700 does 700
    // * 3 = 2100, worked out in 64 bits so that the product can't overflow.
    ++ShareOf(one).fights;
    Hurt(one, int64_t{Fighter::Of(one).attack} * kRounds);
}

void BuyFight(Visitor& one, PacketReader&) {
    Share& share = ShareOf(one);
    // The limit is tested before any points are taken. With both bought, a day holds 3 + 2 = 5
    // fights.
    if (share.bought == kFightsForSale || !TakePoints(one, kFightPrice)) return Tell(one, kFailed);
    one.Send(kType, 9, PacketWriter().Write<uint8_t>(kBought, ++share.bought).Write<int32_t>(kFightPrice));
    SendShare(one);
}

// --- Ranking and rewards

void SendRanking(Visitor& to, PacketReader&) {
    std::vector<Share> list;
    // ShareOf also makes shares for those who just look, and these have no damage to rank. Equal
    // damage stays in the order of the ids, which the map gives and the stable sort keeps.
    for (const auto& [id, share] : DragonOf(to).shares)
        if (share.damage) list.push_back(share);
    std::ranges::stable_sort(list, std::greater(), &Share::damage);
    list.resize(std::min<size_t>(list.size(), kMostRanked));
    PacketWriter out;
    out.Write<uint8_t>(list.size());
    for (int place = 0; const Share& share : list) {
        const GuildCard& who = share.who;
        out.Write<uint16_t>(++place).Write<int32_t>(who.id).WriteText(who.name);
        out.Write<uint8_t>(who.level, who.figure, who.hair).Write<int32_t>(who.colours1, who.colours2);
        out.Write<uint8_t>(who.job).Write<uint32_t>(share.damage);
    }
    to.Send(kType, 1, out.Write<uint8_t>(StatusFor(to)));
}

void GiveDamageReward(Visitor& one, PacketReader&) {
    Share& share = ShareOf(one);
    // rewards is both the number taken and the index of the next, so the end is tested before the
    // index is used. With 1000 damage, three requests bring the rewards for 50, 300 and 1000.
    if (share.rewards == std::ssize(kRewards) || std::cmp_less(share.damage, kRewards[share.rewards].damage))
        return;
    if (!Give(one, kRewards[share.rewards].item, kRewards[share.rewards].count)) return Tell(one, kBagFull);
    ++share.rewards;
    SendShare(one);
}

void GiveRankReward(Visitor& one, PacketReader&) {
    Share& share = ShareOf(one);
    // Open from the defeat until Wake clears the shares, to whoever did any damage.
    if (DragonOf(one).life > 0 || !share.damage || share.hasRankReward) return;
    if (!Give(one, kRankReward)) return Tell(one, kBagFull);
    share.hasRankReward = true;
    SendShare(one);
}

const On kStart{Hooks::Start, Wake, /*order=*/10};
// Adds the mates whom Boss::Fight has put aside; after that call the list is empty again, and
// other fights gain nobody from it.
const On kParty{Hooks::GatherParty, [](Visitor& one, std::vector<int32_t>& mates) {
                    const auto& marching = one.State<Marching>().mates;
                    mates.insert(mates.end(), marching.begin(), marching.end());
                }};
const Answers kAnswers{
    {189, 1, SendRanking},    {189, 2, FightAlone},
    {189, 5, GiveRankReward}, {189, 6, GiveDamageReward},
    {189, 14, BuyFight},      {189, 21, [](Visitor& one, PacketReader&) { SendLife(one); }},
    {189, 22, FightQuickly}};
const EventActions kActions{{"boss-form", OpenForm}};
const EventTests kTests{
    {"dragon-asleep", [](Visitor& one, CommandWords&) { return DragonOf(one).life == 0; }}};
const Commands kCommands{
    {"boss-life",
     [](Visitor& one, CommandWords& words) { SetLife(one.server, std::clamp(words.Number(), 0, kLife)); }},
    {"boss-wake", [](Visitor& one, CommandWords&) { Wake(one.server); }}};

}  // namespace

void Boss::Tell(Visitor& one, News notice) { one.Send(kType, 9, PacketWriter().Write<uint8_t>(notice)); }

// A resident passes without a look at his fights, which also spares him an empty share.
bool Boss::MayFight(Visitor& one) {
    return StatusFor(one) == 1 && CanFight(one) &&
           (one.IsResident() || ShareOf(one).fights < kFreeFights + ShareOf(one).bought);
}

// A team shares its damage evenly.
bool Boss::Fight(Visitor& leader, std::vector<int32_t> mates, int attackPercent) {
    Fighter dragon = Fighter::Beast(leader.server, kDragon);
    // The beast gets a copy of the common life; the damage reaches the real one through Hurt.
    dragon.hp = DragonOf(leader).life;
    dragon.maxHp = kLife;
    const auto size = std::ssize(mates) + 1;
    // Has to be in place before StartFight, as the GatherParty hook reads it. It is taken out
    // below whether or not the fight began, or his next one would draw in the same mates.
    leader.State<Marching>().mates = std::move(mates);
    // Books the part of one member per call. The damage is cut to the life at the start, then
    // divided and rounded up: 1000 among three gives (1000 + 2) / 3 = 334.
    const auto share = [size, life = int64_t{dragon.hp}](Visitor& one, const FightOutcome& outcome) {
        const int64_t damage = std::min<int64_t>(outcome.damage, life);
        if (size > 1) SayInChat(one, fmt::format("隊伍一共造成了{}點傷害，由大家平分。", damage));
        Hurt(one, (damage + size - 1) / size);
    };
    const bool begun = StartFight(leader, {.enemies = {dragon},
                                           .ground = FightGround::Cliff,
                                           .field = E_FWSType::FWS_WorldBossFight,
                                           .mayJoin = false,
                                           .rewards = false,
                                           .harms = false,
                                           .mostRounds = kRounds,
                                           .attackPercent = attackPercent,
                                           .done = share});
    auto party = std::exchange(leader.State<Marching>().mates, {});
    party.push_back(leader.Id());
    // A fight is charged to those who really got into it; a mate who was left out keeps his.
    for (const int32_t id : party)
        if (Visitor* one = leader.server.Find(id); begun && one && IsFighting(*one)) {
            ++ShareOf(*one).fights;
            SendShare(*one);
        }
    return begun;
}
