// Reading a scene's events from an archive of 1,000 scenes, each of which is the sample's town.
#include <benchmark/benchmark.h>

#include "client/base/data/events/EventArchive.h"
#include "client/base/data/events/SceneEvents.h"
#include "sample/pack/Events.h"
#include "sample/pack/TablesSource.h"
#include "tests/Folders.h"

namespace {

// Packs copies of one scene into an archive and times finding a scene, reading it and turning it
// into SceneEvents. As the copies are alike, the rounds do equal work whichever number is asked
// for.
constexpr uint16_t kTown = 101, kScenes = 1000;

std::vector<uint8_t> LargeArchive() {
    TablesSource tables(ProjectPath("sample/content/tables"));
    EventArchive sample;
    sample.LoadMergeList(MakeEvents(ProjectPath("sample/content/events"), tables).at("Eve.emg"));
    const TRE_Scene town = sample.ReadEve(*sample.FindOne(kTown)).value();
    std::vector<EventArchive::Entry> entries;
    // The numbers run from 1 without a gap, which the look-up below relies on, as it uses the
    // result of FindOne unchecked.
    for (uint16_t number = 1; number <= kScenes; ++number) entries.push_back({{number, 0, "青禾鎮"}, town});
    return EventArchive::Write(std::move(entries), 1);
}

void SceneEventsLoad(benchmark::State& state) {
    EventArchive archive;
    archive.LoadMergeList(LargeArchive());
    int scene = 0;
    for (auto _ : state) {
        // Stays within 1 to 1000: the first round reads scene 2, the 999th scene 1000, and the
        // 1000th scene 1.
        const auto stored = archive.ReadEve(*archive.FindOne(++scene % kScenes + 1));
        state.counters["people"] =
            SceneEvents::From(stored.value(), [](uint16_t) { return true; }).NPCCount();
    }
}
BENCHMARK(SceneEventsLoad)->Unit(benchmark::kMillisecond);

}  // namespace
