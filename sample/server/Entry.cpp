/*
 * Sends what a player needs on entering the game, in a fixed order: the server's number and name,
 * the date, his own appearance and condition, then what the features add, a greeting, and a last
 * message without fields. The helpers pack a character's values; the order and width of each write
 * make up the message, so neither can change on one side alone.
 */
#include "sample/server/Entry.h"

#include "client/base/types/GBig5Fun.h"
#include "sample/server/GameServer.h"
#include "sample/server/chars/Figures.h"
#include "sample/server/fight/Skills.h"
#include "sample/server/pvp/Arena.h"

namespace {

// By the number of the database.
constexpr std::array<std::string_view, 3> kServerNames{"", "秋楓", "雲溪"};

PacketText Appearance(const Character& one, GameServer& server) {
    PacketWriter out;
    out.Write<int32_t>(one.id)
        .Write<uint8_t>(one.figure)
        .WriteBytes(PlaceAndLook(one, one.scene))
        .Write<uint16_t>(0);
    out.WriteText(one.name).WriteText({}).Write<int32_t>(0);
    out.Write<uint8_t>(one.vip, 0);  // and no light for it
    return out.WriteBytes(LooksOfTheBest(server));
}

// Life and its limit go out as 32 bits, spirit and its limit as 16, though the character keeps all
// four as 32.
PacketText Condition(const Character& one) {
    PacketWriter out;
    out.Write<uint8_t>(one.element).Write<int32_t>(one.hp).Write<uint16_t>(one.sp);
    for (const uint16_t attribute : one.attributes) out.Write<uint16_t>(attribute);
    out.Write<uint8_t>(one.level).Write<int32_t>(one.experience);
    out.Write<uint16_t>(0, one.attributePoints);  // free points for skills and attributes
    out.Write<int32_t>(one.maxHp).Write<uint16_t>(one.maxSp);
    out.Write<int32_t>(0, 0, 0, 0, 0, 0);    // what the equipment adds
    out.Write<int32_t>(0).Write<double>(0);  // guild, and since when
    WriteSkills(out, one);
    out.Write<uint16_t>(0, 0);  // springs
    return out.Write<uint8_t>(one.degree, one.job, one.potential);
}

}  // namespace

void SendEntry(Visitor& visitor) {
    const Character& chosen = *visitor.character;
    // The hundreds of the server's number choose the name: 101 gives entry 1, and 205 gives entry
    // 2. Below 100 the name is empty, and from 300 on at() throws.
    const std::string name(kServerNames.at(visitor.server.number / 100));
    visitor.Send(1, 9,
                 PacketWriter()
                     .Write<uint16_t>(visitor.server.number)
                     .Write<bool>(true)
                     .WriteBytes(GBig5Fun::GetBytes(name)));
    visitor.Send(1, 24, PacketWriter().Write<uint8_t>(1));  // no function is switched off
    visitor.Send(23, 140, PacketWriter().Write<uint8_t>(3).Write<double>(visitor.server.clock.Date()));
    visitor.Send(3, kNoKind, Appearance(chosen, visitor.server));
    visitor.Send(5, 3, Condition(chosen));
    // Comes after appearance and condition, so what features send here refers to a character that
    // the client has already been told about.
    Hooks::EnterGame(visitor);
    visitor.Send(2, 15, CBaseConnect::ByteToChar(0) + GBig5Fun::GetBytes("歡迎來到" + name + "！"));
    visitor.Send(1, 11);
}
