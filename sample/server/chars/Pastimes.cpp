// Gathering with the vacuum cleaner, and the body of somebody else for a while.
#include "sample/server/Fields.h"
#include "sample/server/GameServer.h"
#include "sample/server/chars/Figures.h"
#include "sample/server/items/Things.h"

namespace {

constexpr uint16_t kFoxMask = 35145, kFox = 14301;
constexpr int kMaskMinutes = 10;

// Kept with the visitor, whereas the disguise is kept with the character.
struct VacuumCleaner {
    bool runs = false;
};

void Gather(Visitor& visitor, PacketReader& in) {
    bool& runs = visitor.State<VacuumCleaner>().runs;
    runs = in.Read<int32_t>() != 0;
    visitor.SendToOthers(23, runs ? 138 : 137, About(visitor));
}

struct Disguise {
    // Changed shows the fox. Held shows the player's own body while the time goes on, so that he
    // can change again. Own means that there is no disguise to go back to.
    enum State : uint8_t { Own, Changed, Held } state = Own;
    double until = 0;
    ServerClock::Timer end = 0;
};
Disguise& Of(const Visitor& visitor) { return visitor.character->State<Disguise>(); }

void Become(Visitor& visitor, Disguise::State state) {
    Of(visitor).state = state;
    visitor.Send(23, 207, PacketWriter().Write<uint8_t>(1, state));
    visitor.SendToScene(5, 5, About(visitor).Write<uint16_t>(state == Disguise::Changed ? kFox : 0));
}

// For the time that is left, also after a lost line.
void Resume(Visitor& visitor) {
    Disguise& disguise = Of(visitor);
    ServerClock& clock = visitor.server.clock;
    // An earlier timer would end a renewed disguise too soon: masks used at 0 and at 300 seconds
    // last until 900, but the first timer is set for 600.
    clock.Cancel(disguise.end);
    if (disguise.until <= clock.Now()) disguise.state = Disguise::Own;
    if (disguise.state == Disguise::Own) return;
    disguise.end =
        visitor.After(disguise.until - clock.Now(), [](Visitor& one) { Become(one, Disguise::Own); });
    Become(visitor, disguise.state);
}

void ChangeBody(Visitor& visitor, PacketReader& in) {
    enum { kUseTool = 1, kAskTime, kTakeChanged, kTakeOwn };
    Disguise& disguise = Of(visitor);
    const double now = visitor.server.clock.Now();
    const auto what = in.Read<uint8_t>(), place = in.Read<uint8_t>();
    if (what == kUseTool && visitor.character->ItemAt(place) == kFoxMask && TakeAt(visitor, place)) {
        disguise.state = Disguise::Changed;
        // A new mask starts the ten minutes afresh and does not add to what is left.
        disguise.until = now + 60 * kMaskMinutes;
        return Resume(visitor);
    }
    if (disguise.state == Disguise::Own) return;
    // Seconds are rounded up to minutes: 61 left give 120 / 60 = 2, and 60 left give 119 / 60 = 1.
    if (what == kAskTime)
        visitor.Send(23, 207,
                     PacketWriter().Write<uint8_t>(2).Write<uint16_t>(
                         static_cast<int>(disguise.until - now + 59) / 60));
    // Going back to the own body sets Held and not Own, or the next request would be dropped
    // above.
    if (what == kTakeChanged || what == kTakeOwn)
        Become(visitor, what == kTakeOwn ? Disguise::Held : Disguise::Changed);
}

const Answers kAnswers{
    {23, 73, Gather},
    {23, 114, ChangeBody},
};
const On kEnter{Hooks::EnterGame, Resume};
// For viewers who were not there when Become and Gather told the scene. Held needs no message, as
// the record shows the own body.
const On kIntroduce{Hooks::Introduce, [](Visitor& viewer, Visitor& one) {
                        if (Of(one).state == Disguise::Changed)
                            viewer.Send(5, 5, About(one).Write<uint16_t>(kFox));
                        if (one.State<VacuumCleaner>().runs) viewer.Send(23, 138, About(one));
                    }};

}  // namespace
