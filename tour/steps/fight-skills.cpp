// A staged fight, in which the script says what happens:
//
//   stage 50 4,2 3,2=14156 2,2=12001     a field, the player, and NPCs; further plain cells get strangers
//   perform 13001 4,2 2,2 -80 [1]        a skill, who, on whom, the life that it gives, how it is taken
//   stage-refresh, stage-end
#include <optional>

#include "client/base/types/Numbers.h"
#include "engine/app/Driver.h"
#include "tour/program/Playthrough.h"
#include "tour/program/StagedFight.h"

namespace {

std::optional<StagedFight>& Staged() { return StagedFight::Current(Playthrough::Current().Me()); }

template <class T>
T Number(std::string_view word) {
    if (const auto number = ParseNumber<T>(word)) return *number;
    throw std::runtime_error(fmt::format("\"{}\" is no number that fits", word));
}

FightCell Cell(std::string_view word) {
    return {Number<uint8_t>(word.substr(0, 1)), Number<uint8_t>(word.substr(2, 1))};
}

void Hear(Driver& driver) {
    for (int i = 0; i < 2; ++i) driver.Frame();
}

void Begin(Driver& driver, const Driver::Words& words) {
    std::vector<StagedFight::Actor> actors;
    for (size_t i = 1; i < words.size(); ++i)
        actors.push_back({Cell(words[i]), words[i].size() > 4 ? Number<int>(words[i].substr(4)) : 0});
    Staged().emplace(Playthrough::Current().Me(), Number<uint8_t>(words[0]), actors);
    Hear(driver);
}

void Perform(Driver& driver, const Driver::Words& words) {
    Staged().value().Perform(Number<uint16_t>(words[0]), Cell(words[1]), Cell(words[2]),
                             Number<int>(words[3]), words.size() > 4 ? Number<uint8_t>(words[4]) : 0);
    Hear(driver);
}

template <void (StagedFight::*method)()>
void Do(Driver& driver, const Driver::Words&) {
    (Staged().value().*method)();
    Hear(driver);
}

void End(Driver& driver, const Driver::Words& words) {
    Do<&StagedFight::End>(driver, words);
    Staged().reset();
}

const Driver::Steps kSteps{{"stage", 2, Driver::kAllWords, Begin},
                           {"perform", 4, 5, Perform},
                           {"stage-refresh", 0, 0, Do<&StagedFight::Refresh>},
                           {"stage-end", 0, 0, End}};

}  // namespace
