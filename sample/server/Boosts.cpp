// What helps a player for a while, and how long it still does.
#include "sample/server/GameServer.h"

namespace {

// Minutes that are left.
constexpr int kDoubleExperience = 90, kLuckyGrass = 25, kSpring = 40;

void TellDoubleExperience(Visitor& visitor, PacketReader&) {
    visitor.Send(5, 14, PacketWriter().Write<uint8_t>(1).Write<int32_t>(kDoubleExperience));
}
void TellLuckyGrass(Visitor& visitor, PacketReader&) {
    visitor.Send(5, 15, PacketWriter().Write<uint8_t>(4).Write<int32_t>(kLuckyGrass));
}
void TellSpring(Visitor& visitor, PacketReader&) {
    visitor.Send(5, 16, PacketWriter().Write<uint8_t>(1).Write<int32_t>(kSpring));
}
const Answers kBoosts{{5, 14, TellDoubleExperience}, {5, 15, TellLuckyGrass}, {5, 16, TellSpring}};

// Double experience, for a start.
const On kEnter{Hooks::EnterGame, [](Visitor& visitor) { visitor.Send(5, 14, CBaseConnect::ByteToChar(1)); }};

}  // namespace
