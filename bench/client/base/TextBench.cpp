// What each name and each line of a chat costs.
#include <benchmark/benchmark.h>

#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/WordList.h"
#include "engine/text/Utf8.h"

namespace {

void NameFromServer(benchmark::State& state) {
    const PacketText name = GTransWordsFunc::ToLocalStr("聖騎士團長亞瑟與圓桌劍士們呀");
    for (auto _ : state) benchmark::DoNotOptimize(GTransWordsFunc::GetString(name, true));
}
BENCHMARK(NameFromServer);

// A line of 50 characters against 10,000 words, which begin with so many different ones.
void MaskChatLine(benchmark::State& state) {
    const int firsts = static_cast<int>(state.range(0));
    std::string lines, line;
    for (int word = 0; word < 10000; ++word) {
        Utf8::Append(lines, 0x4E00 + word % firsts);
        Utf8::Append(lines, 0x4E00 + word);
        lines += '\n';
    }
    for (int character = 0; character < 50; ++character) Utf8::Append(line, 0x4E00 + character * 9 % firsts);
    const WordList words(lines);
    for (auto _ : state) benchmark::DoNotOptimize(words.Mask(line));
}
BENCHMARK(MaskChatLine)->Arg(500)->Arg(1);

}  // namespace
