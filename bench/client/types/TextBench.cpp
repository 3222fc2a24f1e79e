/*
 * Times two pieces of text handling without a running game: turning a name from its packet form
 * into a string, and masking a chat line against 10,000 words. The inputs are made before the
 * loops, and DoNotOptimize keeps the unused results from being optimised away.
 */
#include <benchmark/benchmark.h>

#include "client/types/GTransWordsFunc.h"
#include "client/types/WordList.h"
#include "engine/text/Utf8.h"

namespace {

void NameFromServer(benchmark::State& state) {
    const PacketText name = GTransWordsFunc::ToLocalStr("聖騎士團長亞瑟與圓桌劍士們呀");
    for (auto _ : state) benchmark::DoNotOptimize(GTransWordsFunc::GetString(name, true));
}
BENCHMARK(NameFromServer);

void MaskChatLine(benchmark::State& state) {
    std::string lines;
    for (int word = 0; word < 10000; ++word) {
        // The first character repeats after 500 words, so 20 words share each: word 1234 is 0x4E00
        // + 234 followed by 0x4E00 + 1234.
        Utf8::Append(lines, 0x4E00 + word % 500);
        Utf8::Append(lines, 0x4E00 + word);
        lines += '\n';
    }
    const WordList words(lines);
    std::string line;
    // The offsets run from 0 to 441 in steps of 9, so each character begins 20 of the words, yet
    // no two neighbours in the line form one.
    for (int character = 0; character < 50; ++character) Utf8::Append(line, 0x4E00 + character * 9);
    for (auto _ : state) benchmark::DoNotOptimize(words.Mask(line));
}
BENCHMARK(MaskChatLine);

}  // namespace
