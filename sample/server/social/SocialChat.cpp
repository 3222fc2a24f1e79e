/*
 * Takes what a player says on a channel and passes it to those who may hear it: the world, those
 * near, one player, his team or his guild. A line starts with the speaker's id, followed by the
 * text as the client sent it. The handlers are found through the table at the end. Whoever has no
 * team or guild is told so by a system line instead, and the guild's members come from a hook.
 */
#include "sample/server/social/SocialChat.h"

#include "client/base/data/CItemDataManager.h"
#include "client/base/types/GTransWordsFunc.h"
#include "sample/server/GameServer.h"
#include "sample/server/growth/Growth.h"
#include "sample/server/house/House.h"
#include "sample/server/items/Things.h"
#include "sample/server/social/SocialTeams.h"

namespace {

constexpr uint8_t kChat = 2;
enum : uint8_t { kSystem, kWorld, kNear, kWhisper, kTeam = 5, kGuild };
constexpr size_t kLongestLine = 400;  // bytes of UTF-16
constexpr int kSpForShout = 15;
constexpr uint16_t kTransceiver = 34076;

PacketText Line(const Visitor& speaker, PacketReader& in) {
    return PacketWriter().Write<int32_t>(speaker.Id()).WriteBytes(in.ReadBytes(kLongestLine));
}

void Shout(Visitor& one, PacketReader& in) {
    Character& is = *one.character;
    constexpr uint16_t kHouseTransceiver = 39070;
    // A house around him that holds the item 39070 lets him shout for nothing. Elsewhere he needs
    // a transceiver in the last equipment slot and 15 sp: with 40 he keeps 25, with 14 nobody
    // hears him.
    if (const House* home = OwnHouseAround(one); !home || !home->Find(kHouseTransceiver)) {
        if (!CItemDataManager::istransceiver(is.equipment.back()) || is.sp < kSpForShout) return;
        SetLife(one, is.hp, is.sp - kSpForShout);
    }
    const PacketText line = Line(one, in);
    for (Visitor* other : one.server.Players())
        if (other != &one) other->Send(kChat, kWorld, line);
}

void Whisper(Visitor& one, PacketReader& in) {
    Visitor* other = one.server.Find(in.Read<int32_t>());
    if (!other || other == &one) return;
    const PacketText text = in.ReadBytes(kLongestLine);
    // The speaker gets a copy too, with the listener's id after his own; the listener's copy names
    // the speaker alone.
    one.Send(kChat, kWhisper, PacketWriter().Write<int32_t>(one.Id(), other->Id()).WriteBytes(text));
    other->Send(kChat, kWhisper, PacketWriter().Write<int32_t>(one.Id()).WriteBytes(text));
}

void TellTeam(Visitor& one, PacketReader& in) {
    if (!IsInTeam(one)) return SayInChat(one, "你還沒有隊伍。");
    const PacketText line = Line(one, in);
    for (Visitor* mate : TeamOf(one)) mate->Send(kChat, kTeam, line);
}

void TellGuild(Visitor& one, PacketReader& in) {
    std::vector<int32_t> members;
    Hooks::GatherGuild(one, members);
    if (members.empty()) return SayInChat(one, "你還沒有加入公會。");
    const PacketText line = Line(one, in);
    for (const int32_t id : members)
        if (Visitor* member = one.server.Find(id)) member->Send(kChat, kGuild, line);
}

const Answers kAnswers{
    {2, 1, Shout},
    {2, 2, [](Visitor& one, PacketReader& in) { one.SendToOthers(kChat, kNear, Line(one, in)); }},
    {2, 3, Whisper},
    {2, 5, TellTeam},
    {2, 6, TellGuild},
};
const Commands kCommands{{"say", [](Visitor& one, CommandWords& words) {
                              one.Ask(kChat, kNear, GTransWordsFunc::Unicode_StrToChar(words.Word()));
                          }}};
const On kRich{Hooks::PrepareRich, [](Visitor& one) { Give(one, kTransceiver, 1); }};

}  // namespace

void SayInChat(Visitor& to, std::string_view text) {
    // Id 0 stands where a speaker's id would be, since no player said it.
    to.Send(kChat, kSystem, PacketWriter().Write<int32_t>(0).WriteBytes(GTransWordsFunc::ToLocalStr(text)));
}

void ShowText(Visitor& to, int number) {
    constexpr uint8_t kText = 14;
    to.Send(33, 1, PacketWriter().Write<uint8_t>(kText).Write<int32_t>(number));
}
