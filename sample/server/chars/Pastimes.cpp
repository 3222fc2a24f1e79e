// Gathering with the vacuum cleaner, and the body of somebody else for a while.
#include "sample/server/Fields.h"
#include "sample/server/GameServer.h"
#include "sample/server/chars/Figures.h"
#include "sample/server/items/Things.h"

namespace {

constexpr uint16_t kFoxMask = 35145, kFox = 14301;
constexpr int kMaskMinutes = 10;

struct VacuumCleaner {
    bool runs = false;
};

void Gather(Visitor& visitor, PacketReader& in) {
    bool& runs = visitor.State<VacuumCleaner>().runs;
    runs = in.Read<int32_t>() != 0;
    visitor.SendToOthers(23, runs ? 138 : 137, About(visitor));
}

// It ends with the visit.
struct Disguise {
    enum State : uint8_t { Own, Changed, Held } state = Own;
    double until = 0;
    ServerClock::Timer end = 0;
};

void Become(Visitor& visitor, Disguise::State state) {
    visitor.State<Disguise>().state = state;
    visitor.Send(23, 207, PacketWriter().Write<uint8_t>(1, state));
    visitor.SendToScene(5, 5, About(visitor).Write<uint16_t>(state == Disguise::Changed ? kFox : 0));
}

void ChangeBody(Visitor& visitor, PacketReader& in) {
    enum { kUseTool = 1, kAskTime, kTakeChanged, kTakeOwn };
    Disguise& disguise = visitor.State<Disguise>();
    ServerClock& clock = visitor.server.clock;
    const auto what = in.Read<uint8_t>();
    if (what == kUseTool && Take(visitor, kFoxMask)) {
        clock.Cancel(disguise.end);
        disguise.until = clock.Now() + 60 * kMaskMinutes;
        disguise.end = visitor.After(60 * kMaskMinutes, [](Visitor& one) { Become(one, Disguise::Own); });
        return Become(visitor, Disguise::Changed);
    }
    if (disguise.state == Disguise::Own) return;
    if (what == kAskTime)
        visitor.Send(23, 207,
                     PacketWriter().Write<uint8_t>(2).Write<uint16_t>(
                         static_cast<int>(disguise.until - clock.Now() + 59) / 60));
    if (what == kTakeChanged || what == kTakeOwn)
        Become(visitor, what == kTakeOwn ? Disguise::Held : Disguise::Changed);
}

const Answers kAnswers{
    {23, 73, Gather},
    {23, 114, ChangeBody},
};
const On kIntroduce{Hooks::Introduce, [](Visitor& viewer, Visitor& one) {
                        if (one.State<Disguise>().state == Disguise::Changed)
                            viewer.Send(5, 5, About(one).Write<uint16_t>(kFox));
                        if (one.State<VacuumCleaner>().runs) viewer.Send(23, 138, About(one));
                    }};

}  // namespace
