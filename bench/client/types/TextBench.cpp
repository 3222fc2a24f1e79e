#include <benchmark/benchmark.h>

#include "client/types/GTransWordsFunc.h"

namespace {

void NameFromServer(benchmark::State& state) {
    const PacketText name = GTransWordsFunc::ToLocalStr("聖騎士團長亞瑟與圓桌劍士們呀");
    for (auto _ : state) benchmark::DoNotOptimize(GTransWordsFunc::GetString(name, true));
}
BENCHMARK(NameFromServer);

}  // namespace
