// The frame in which each form of growth opens, in the whole client, up to the quads that are drawn.
#include <benchmark/benchmark.h>

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/growth/COutLineExerciseForm.h"
#include "client/growth/CPetCareerManager.h"
#include "client/growth/CUI_CareerForm.h"
#include "client/growth/CUI_PetCareerForm.h"
#include "client/growth/CUI_PetvaryForm.h"
#include "client/growth/CUI_PotentialEnergyForm.h"
#include "engine/draw/Panel.h"
#include "tests/Folders.h"
#include "tour/program/Playthrough.h"

namespace {

struct Game : Playthrough {
    Game() : Playthrough(BuildPath("world")) {
        Log::SetLevel(Log::Level::Error);
        if (!Play(ProjectPath("tour/ways/rich.txt"))) throw std::runtime_error("no way into the game");
    }
    // Building the panels makes the quads, without a renderer that would draw them.
    void Frame() {
        Step();
        for (Panel* panel : Panel::InOrder()) panel->Build();
    }
};

// One overload for each form, since they open in different ways; the template below picks the
// right one by the type of its form.
void Open(CUI_PotentialEnergyForm& form) { form.Open(0, 0); }
void Open(COutLineExerciseForm& form) { form.Appear(); }
void Open(CUI_CareerForm& form) { form.Open(); }
void Open(CUI_PetvaryForm& form) { form.Open(0); }
// This form isn't opened directly, so its parameter has no name. The pet is raised to level 100
// first, then the manager gets an offer of two bytes, 2 and 1, as if the server had sent it.
void Open(CUI_PetCareerForm&) {
    QZ::InGamePlayer()->m_cGoFightNpc->Lv = 100;
    PacketReader offer(PacketWriter().Write<uint8_t>(2, 1));
    Manager<CPetCareerManager>()->RevServerPacket(offer);
}

// Each time from a new copy of its template, as at the first opening.
template <class T>
void GrowthFormOpens(benchmark::State& state) {
    Game game;
    T& form = *Form<T>();
    Open(form);
    for (int i = 0; i < 300; ++i) game.Frame();  // the template comes
    for (auto _ : state) {
        state.PauseTiming();
        // Taken while the form is still open, so that the object can be destroyed after Disappear.
        const auto copy = form.FShowObj();
        // Checks the opening before this one. Otherwise a form that stays shut would give quick
        // but meaningless times.
        if (!copy || !form.Visible()) throw std::runtime_error("it hasn't opened");
        form.Disappear();
        Destroy(copy);
        // A frame outside the measured time, in which the old copy can go, so that its end isn't
        // charged to the next opening.
        game.Frame();
        state.ResumeTiming();
        // The measured part: the call that opens the form and the one frame after it, with its
        // quads.
        Open(form);
        game.Frame();
    }
}
// The number of passes is fixed, because each also has a frame that isn't measured and would
// prolong a run sized by time.
void Briefly(benchmark::internal::Benchmark* run) { run->Iterations(50)->Unit(benchmark::kMillisecond); }
BENCHMARK(GrowthFormOpens<CUI_PotentialEnergyForm>)->Apply(Briefly);
BENCHMARK(GrowthFormOpens<COutLineExerciseForm>)->Apply(Briefly);
BENCHMARK(GrowthFormOpens<CUI_CareerForm>)->Apply(Briefly);
BENCHMARK(GrowthFormOpens<CUI_PetCareerForm>)->Apply(Briefly);
BENCHMARK(GrowthFormOpens<CUI_PetvaryForm>)->Apply(Briefly);

}  // namespace
