// Servers that fail:
//
//   servers freeze                     they keep the lines, and answer nothing any more
//   servers wake                       and answer all of it
//   servers stop SECONDS [REFUSAL…]    the lines break; whoever logs in afterwards is refused so many times.
//                                      tour/program/Outage.h has the ways
#include "client/base/types/Numbers.h"
#include "engine/app/Driver.h"
#include "tour/program/Playthrough.h"

namespace {

void Servers(Driver&, const Driver::Words& words) {
    Playthrough& game = Playthrough::Current();
    if (words[0] == "stop" && words.size() > 1)
        game.outage.emplace(game, ParseNumber<double>(words[1]).value(),
                            std::deque(words.begin() + 2, words.end()));
    else if (words[0] == "freeze" || words[0] == "wake")
        game.serversRun = words[0] == "wake";
    else
        throw std::runtime_error("they freeze, wake, or stop for some seconds");
}

const Driver::Steps kSteps{{"servers", 1, Driver::kAllWords, Servers}};

}  // namespace
