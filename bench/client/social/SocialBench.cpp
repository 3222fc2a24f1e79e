// A flood in the chat, a full friend list and a full guild,
// in the whole client: frames up to the quads that are drawn.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "client/base/app/Managers.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/ui/UIHandle.h"
#include "client/social/chat/CUI_NewChatMsgForm.h"
#include "client/social/friends/CUI_FriendForm.h"
#include "client/social/guild/COrganManager.h"
#include "client/social/guild/CUI_GuildForm.h"
#include "engine/draw/Panel.h"
#include "sample/server/social/Guilds.h"
#include "sample/server/social/SocialFriends.h"
#include "tests/Folders.h"
#include "tour/program/Playthrough.h"

namespace {

constexpr int kFramesOfMinute = 3600;

class Town : public Playthrough {
public:
    Town() : Playthrough(BuildPath("world")) {
        Log::SetLevel(Log::Level::Error);
        if (!Play(ProjectPath("tour/ways/demo.txt"))) throw std::runtime_error("no way into the game");
        Frames(300);  // templates and pictures come
    }
    void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            Step();
            for (Panel* panel : Panel::InOrder()) panel->Build();
        }
    }
};

// Ten minutes of 100 lines a second, each of 30 characters, in the small area (1) or the large one (2). The
// server's step is part of the time.
void ChatFlood(benchmark::State& state) {
    Town game;
    Form<CUI_NewChatMsgForm>()->SwitchChatMode(static_cast<int>(state.range(0)));
    const auto speakers = game.server.Around(game.Me());
    int frame = 0, lines = 0;
    double afterOneMinute = 0;
    const auto heap = [] { return static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd); };
    for (auto _ : state) {
        if (++frame == kFramesOfMinute) afterOneMinute = heap();
        for (; lines < frame * 100 / 60; ++lines) {
            PacketWriter line = PacketWriter().Write<int32_t>(speakers[lines % speakers.size()]->Id());
            for (int i = 0; i < 30; ++i) line.Write<uint16_t>(0x4E00 + (lines * 31 + i * 97) % 3000);
            game.Me().Send(2, 2, line);
        }
        game.Frames(1);
    }
    state.counters["KB grown after the first minute"] = (heap() - afterOneMinute) / 1024;
}
BENCHMARK(ChatFlood)->Arg(1)->Arg(2)->Iterations(10 * kFramesOfMinute)->Unit(benchmark::kMicrosecond);

// Copied from its template, as the first time in each scene.
void TimeOpening(benchmark::State& state, Town& game, Ref<CBaseForm> form) {
    form->Appear();
    game.Frames(3000);  // until the notices have flown
    for (auto _ : state) {
        state.PauseTiming();
        form->Disappear();
        Destroy(form->FShowObj());
        game.Frames(1);
        state.ResumeTiming();
        form->Appear();
        game.Frames(1);
    }
}

void FriendsOpen(benchmark::State& state) {
    Town game;
    for (int i = 0; i < 50; ++i)
        MakeFriends(game.Me(),
                    game.server.AddResident(Character::Named("F" + std::to_string(i), 102, 400, 400)));
    TimeOpening(state, game, Form<CUI_FriendForm>());
}
BENCHMARK(FriendsOpen)->Iterations(100)->Unit(benchmark::kMillisecond);

// A hundred members, each with a head in colours of its own.
void GuildOpens(benchmark::State& state) {
    Town game;
    FillGuild(game.server, FoundGuild(game.server, GuildCard::Of(*game.Me().character), {"Hundred"}));
    TimeOpening(state, game, Form<CUI_GuildForm>());
    state.counters["members"] = Manager<COrganManager>()->GetMemberCount();
}
BENCHMARK(GuildOpens)->Iterations(100)->Unit(benchmark::kMillisecond);

}  // namespace
