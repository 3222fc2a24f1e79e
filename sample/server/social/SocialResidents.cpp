// Residents as company: they chat, answer whispers, and say yes to teams and friendships. They ask for those
// themselves only when a whisper has put the idea into their heads.
#include "client/base/types/E_Pose.h"
#include "client/base/types/GTransWordsFunc.h"
#include "sample/server/Fields.h"
#include "sample/server/GameServer.h"
#include "sample/server/Residents.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/items/Trade.h"
#include "sample/server/social/SocialFriends.h"
#include "sample/server/social/SocialTeams.h"
#include "sample/server/vehicles/Vehicles.h"

using GTransWordsFunc::Unicode_CharToStr;
using GTransWordsFunc::Unicode_StrToChar;

namespace {

constexpr uint8_t kChat = 2, kNear = 2, kWhisper = 3, kTeam = 5, kTeams = 13, kFriends = 14, kYes = 1;
constexpr double kThinks = 0.8;  // seconds before an answer

constexpr const char* kSmallTalk[] = {
    "今天天气真好！",         "有人一起去森林吗？私聊我“组队”就行。", "客栈的猫又睡着了。",
    "刚在湖边钓到一条大鱼！", "想交朋友的，私聊我“好友”吧。",         "饭团还是热的好吃。",
    "走累了，歇一会儿。",
};
constexpr const char* kReplies[] = {"你好呀！", "嗯嗯，我听着呢。", "想一起走走，就跟我说“组队”。"};
constexpr const char* kCheers[] = {"好，跟着你走！", "收到！", "出发吧！"};

// Where a resident was when he joined a team.
struct Home {
    uint16_t scene = 0, x = 0, y = 0;
};

Dice& DiceOf(GameServer& server) { return server.Chance("chat"); }

// Unless the player whom it is about has left by then.
void AskSoon(Visitor& one, int32_t player, uint8_t type, uint8_t kind, const PacketText& fields) {
    one.After(kThinks, [=](Visitor& resident) {
        if (resident.server.Find(player)) resident.Ask(type, kind, fields);
    });
}

// Residents don't answer each other, or they would never stop.
Visitor* PlayerWhoSpoke(Visitor& one, PacketReader& in) {
    Visitor* speaker = one.server.Find(in.Read<int32_t>());
    return speaker && !speaker->IsResident() ? speaker : nullptr;
}

// Line by line, so that the chat box never shows the same twice. Somebody whom a player can hear, who has no
// company yet, and who doesn't disturb a fight.
void Chatter(GameServer& server, size_t line) {
    auto residents = server.Players();
    std::erase_if(residents, [&](Visitor* one) {
        const auto near = server.Around(*one);
        return !one->IsResident() || IsInTeam(*one) || IsFighting(*one) || KeepsStall(*one) ||
               std::ranges::all_of(near, &Visitor::IsResident) ||
               std::ranges::any_of(near,
                                   [](Visitor* other) { return !other->IsResident() && IsFighting(*other); });
    });
    if (!residents.empty())
        DiceOf(server).Pick(residents)->Ask(kChat, kNear,
                                            Unicode_StrToChar(kSmallTalk[line % std::size(kSmallTalk)]));
    server.clock.After(DiceOf(server).Roll(15, 40), [&server, line] { Chatter(server, line + 1); });
}

void AnswerWhisper(Visitor& one, PacketReader& in) {
    Visitor* player = PlayerWhoSpoke(one, in);
    if (!player) return;
    const std::string said = Unicode_CharToStr(in.ReadRest());
    Visitor& leader = LeaderOf(*player);
    const bool isMate = &LeaderOf(one) == &leader;
    const bool wantsTeam = !isMate && said.find("组队") != std::string::npos;
    const bool wantsFriend = said.find("好友") != std::string::npos && !AreFriends(one, player->Id());
    const bool invites = MayTeamUp(one, *player);  // else he asks to join
    const bool comes = wantsTeam && (invites || MayTeamUp(leader, one));
    const char* reply = comes || (wantsFriend && !wantsTeam) ? "好呀！"
                        : isMate                             ? DiceOf(one.server).Pick(kCheers)
                        : !wantsTeam                         ? DiceOf(one.server).Pick(kReplies)
                        : !one.SharesSceneWith(*player)      ? "我离你太远了，见了面再组队吧。"
                        : IsFighting(one)                    ? "我正打着呢！点我一下，就能来帮忙。"
                                                             : "现在走不开，下次吧。";
    AskSoon(one, player->Id(), kChat, kWhisper, About(player->Id()).WriteBytes(Unicode_StrToChar(reply)));
    if (comes)
        AskSoon(one, player->Id(), kTeams, invites ? 7 : 1, About(leader.Id()));
    else if (wantsFriend)
        AskSoon(one, player->Id(), kFriends, 2, About(player->Id()));
}

void AnswerTeam(Visitor& one, PacketReader& in) {
    const auto team = TeamOf(one);
    const auto first = std::ranges::find_if(team, &Visitor::IsResident);
    if (PlayerWhoSpoke(one, in) && *first == &one)
        AskSoon(one, one.Id(), kChat, kTeam, Unicode_StrToChar(DiceOf(one.server).Pick(kCheers)));
}

template <uint8_t answerKind>
void AgreeToTeam(Visitor& one, PacketReader& in) {
    const auto asker = in.Read<int32_t>();
    AskSoon(one, asker, kTeams, answerKind, PacketWriter().Write<uint8_t>(kYes).Write<int32_t>(asker));
}

void AgreeToFriendship(Visitor& one, PacketReader& in) {
    const auto asker = in.Read<int32_t>();
    AskSoon(one, asker, kFriends, 3, About(asker).Write<uint8_t>(kYes));
}

void GoHome(Visitor& one) {
    if (IsInTeam(one)) return;
    const Home home = std::exchange(one.State<Home>(), {});
    if (home.scene == 0) return;
    HoldResident(one, true);  // whoever led hasn't been held so far
    double walks = 0;
    if (one.character->scene != home.scene || one.sceneCopy != 0)
        one.MoveTo(home.scene, home.x, home.y);
    else
        walks = WalkResident(one, home.x, home.y);
    one.After(walks, [](Visitor& back) {
        if (!IsInTeam(back)) HoldResident(back, false);
    });
}

void OfferLead(Visitor& leader) {
    const auto team = TeamOf(leader);
    const auto player = std::ranges::find_if_not(team, &Visitor::IsResident);
    if (player != team.end())
        leader.Ask(kTeams, 10, PacketWriter().Write<uint8_t>(1).Write<int32_t>((*player)->Id()));
}

// He takes the lead, and offers his own again to who has put it off.
void HearOfLead(Visitor& one, PacketReader& in) {
    constexpr uint8_t kOffered = 1, kAnswered = 2, kPutOff = 5;
    const auto what = in.Read<uint8_t>();
    if (what == kOffered)
        AskSoon(one, one.Id(), kTeams, 10, PacketWriter().Write<uint8_t>(3));
    else if (what == kAnswered && in.Read<uint8_t>() == kPutOff)
        one.After(20, OfferLead);
}

// A resident who leads has the player see the town for a while, and then lets him lead.
void TeamChanged(Visitor& one) {
    if (!one.IsResident()) return;
    if (!IsInTeam(one)) {
        one.After(2, GoHome);
        return;
    }
    if (Home& home = one.State<Home>(); home.scene == 0) {
        home = {one.character->scene, one.character->x, one.character->y};
        one.Ask(32, 2, PacketWriter().Write<uint8_t>(E_Pose::Stand));
    }
    const bool leads = &LeaderOf(one) == &one;
    HoldResident(one, !leads);
    if (!leads) PutVehicleAway(one);  // as a client does
    if (std::ranges::all_of(TeamOf(one), &Visitor::IsResident))
        one.After(0, LeaveTeam);
    else if (leads)
        one.After(6, OfferLead);
}

const On kStart{Hooks::Start,
                [](GameServer& server) { server.clock.After(12, [&server] { Chatter(server, 0); }); }};
const On kTeamChanged{Hooks::TeamChanged, TeamChanged};
const Reactions kReactions{
    {2, 3, AnswerWhisper},   {2, 5, AnswerTeam},   {13, 1, AgreeToTeam<3>},
    {13, 9, AgreeToTeam<8>}, {13, 15, HearOfLead}, {14, 2, AgreeToFriendship},
};

}  // namespace
