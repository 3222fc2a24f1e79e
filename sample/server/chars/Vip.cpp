// VIP levels: each takes three badges, and brings a cake.
#include "sample/server/Fields.h"
#include "sample/server/GameServer.h"
#include "sample/server/chars/Figures.h"
#include "sample/server/items/Things.h"

namespace {

constexpr uint16_t kBadge = 35144, kCake = 33003;
constexpr int kLevels = 40, kRewards = 30, kBadgesOfLevel = 3;

struct Membership {
    int badges = 0;  // towards the next level
    uint8_t rewards = 0;
    bool light = false;
};
Membership& Of(Visitor& visitor) { return visitor.character->State<Membership>(); }
// The sum since level 0: level 4 with 2 badges gives 4 * 3 + 2 = 14.
int BadgesUsed(Visitor& visitor) { return visitor.character->vip * kBadgesOfLevel + Of(visitor).badges; }

void ShowLight(Visitor& viewer, Visitor& one) {
    if (one.character->vip == 0) return;
    viewer.Send(92, 0, About(one).Write<bool>(Of(one).light));
    viewer.Send(5, 30, PacketWriter().Write<int32_t>(1, one.Id()).Write<uint8_t>(one.character->vip));
}

void SendMembership(Visitor& visitor) {
    PacketWriter levels;
    levels.Write<int32_t>(kLevels);
    // The thresholds are sums from the start, 3, 6 and so on up to 120, and so compare with
    // BadgesUsed.
    for (int level = 1; level <= kLevels; ++level) levels.Write<int32_t>(level * kBadgesOfLevel);
    visitor.Send(1, 32, levels);
    visitor.Send(35, 19, CBaseConnect::WordToChar(kBadge));
    PacketWriter out = About(visitor).Write<int32_t>(BadgesUsed(visitor), visitor.character->vip);
    visitor.Send(35, 16, out.Write<double>(visitor.server.clock.Date()).Write<uint8_t>(Of(visitor).rewards));
    ShowLight(visitor, visitor);
}

void UseBadge(Visitor& visitor, PacketReader&) {
    uint8_t& level = visitor.character->vip;
    // The level is tested first, so that no badge is taken at the highest one.
    if (level >= kLevels || !Take(visitor, kBadge)) return;
    ++Of(visitor).badges;
    visitor.Send(35, 15, About(visitor).Write<int32_t>(BadgesUsed(visitor), 1));
    if (Of(visitor).badges < kBadgesOfLevel) return;
    // BadgesUsed counts three for a level, so these must go back to 0 as it rises, or they would
    // count twice.
    Of(visitor).badges = 0;
    // The reference leads to the character's own field, so this raises the level and sends the new
    // value. It must come before the loop, where ShowLight reads that field.
    visitor.server.SendToAll(35, 12, About(visitor).Write<uint8_t>(++level));
    for (Visitor* viewer : visitor.server.InScene(visitor.character->scene, visitor.sceneCopy))
        ShowLight(*viewer, visitor);
}

void TakeReward(Visitor& visitor, PacketReader&) {
    constexpr uint8_t kTaken = 1, kRefused = 255;
    uint8_t& taken = Of(visitor).rewards;
    // One reward for a level, up to 30: at level 5 the sixth is refused, at level 35 the
    // thirty-first.
    if (taken >= std::min<int>(visitor.character->vip, kRewards))
        return visitor.Send(35, 18, CBaseConnect::ByteToChar(kRefused));
    // The count goes up only once the cake has been given, so a full bag costs no reward.
    if (!Give(visitor, kCake)) return SayNoRoom(visitor);
    visitor.Send(35, 18, PacketWriter().Write<uint8_t>(kTaken, ++taken));
}

void SwitchLight(Visitor& visitor, PacketReader& in) {
    Of(visitor).light = in.Read<bool>();
    visitor.SendToScene(92, 0, About(visitor).Write<bool>(Of(visitor).light));
}

const Answers kAnswers{{23, 183, UseBadge}, {23, 184, TakeReward}, {92, 0, SwitchLight}};
const On kEnter{Hooks::EnterGame, SendMembership};
const On kIntroduce{Hooks::Introduce, ShowLight};

}  // namespace
