// The events of each scene, their conditions, and the actions and tests that features add.
#include "sample/server/events/EventRules.h"

#include "client/base/data/CMarkDataManager.h"
#include "client/base/data/events/CEveDataManager.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/TextParts.h"
#include "sample/EventScript.h"
#include "sample/server/GameServer.h"
#include "sample/server/events/Missions.h"
#include "sample/server/items/Things.h"

using namespace EventScript;

namespace {

// One map for each type of row. Being static inside a function, it is made at first use, so rows
// can be added by static objects of other files in whatever order those are set up.
template <class Row>
std::map<std::string, Row, std::less<>>& Named() {
    static std::map<std::string, Row, std::less<>> rows;
    return rows;
}

// A name may be used once among actions and once among tests, as these have separate maps. A
// repeated one throws while static objects are being built, which stops the program at its start.
template <class Row>
void AddRows(std::initializer_list<Row> rows) {
    for (const Row& row : rows)
        if (!Named<Row>().emplace(row.name, row).second)
            throw std::logic_error(fmt::format("two features give events a \"{}\"", row.name));
}

// The first field of a line is its place, used in messages about errors; then come the name and
// the words handed to the action or test.
struct ActionLine {
    std::string place, name;
    std::vector<std::string> words;
};

struct Loaded {
    std::map<uint16_t, SceneEvents> scenes;
    // Unset until the file has been read; an empty list means that it was read, or is missing, and
    // gave no lines.
    std::optional<std::vector<ActionLine>> lines;
};

// Events refer to a line by its position in this list, counted from 0, so a line put in between
// shifts the numbers of all that follow.
const std::vector<ActionLine>& ActionLines(GameServer& server) {
    auto& lines = server.State<Loaded>().lines;
    if (lines) return *lines;
    lines.emplace();
    const auto file = server.files.Data(kActionsFile).value_or(std::vector<uint8_t>());
    for (std::string_view text(reinterpret_cast<const char*>(file.data()), file.size()); !text.empty();) {
        std::string_view line = NextLine(text);
        const auto word = [&] { return std::string(g_Func::CutStrBeforeKey(line, "\t")); };
        // Braces evaluate from left to right, so the first call gives the place and the second the
        // name.
        lines->push_back({word(), word()});
        while (!line.empty()) lines->back().words.push_back(word());
    }
    return *lines;
}

// What goes wrong is thrown with the place of the line.
template <class Row>
auto Call(Visitor& one, uint16_t number, auto Row::* function) {
    // A number beyond the list throws here, outside the try, and so without a place in its
    // message.
    const ActionLine& line = ActionLines(one.server).at(number);
    try {
        const auto row = Named<Row>().find(line.name);
        if (row == Named<Row>().end()) throw std::runtime_error("no feature knows it");
        CommandWords words(line.words);
        return (row->second.*function)(one, words);
    } catch (const std::exception& error) {
        throw std::runtime_error(fmt::format("{}: {}: {}", line.place, line.name, error.what()));
    }
}

bool Holds(Visitor& one, const TCondition& condition) {
    enum { kAlways, kItem, kMission, kChance = 4, kGold, kFight = 8, kAnswer = 10, kLevel = 17, kNamed };
    constexpr int kMissionStep = 9, kWon = 1;
    // ConditionOps is the index into the results: for a value of 3 against 5, 1 asks 3 == 5 and
    // fails, while 3 asks 3 < 5 and holds. 0 never holds, and codes above kAtLeast are refused
    // before the array is read.
    const auto compares = [&](int value) {
        const int with = condition.ConditionValue;
        const bool results[] = {false, value == with, value != with, value<with, value <= with, value> with,
                                value >= with};
        return condition.ConditionOps <= kAtLeast && results[condition.ConditionOps];
    };
    const auto& running = one.State<RunningEvent>();
    const uint16_t what = condition.Parameter;
    switch (condition.ConditionClass) {
        case kAlways:
            return true;
        case kItem:
            return compares(CountOf(one, what));
        case kMission:
            return compares(condition.ParameterStyle == kMissionStep ? MissionStep(one, what)
                                                                     : IsMissionDone(one, what));
        // Rolls anew at each check, so the same condition may hold now and fail the next time.
        case kChance:
            return compares(one.server.Chance("events").Roll(1, 100));
        case kGold:
            return compares(one.character->gold);
        case kFight:
            // Any style but 1 asks for a fight that wasn't won. As `won` starts as false, that
            // also holds before there was a fight.
            return running.won == (condition.ParameterStyle == kWon);
        case kAnswer:
            // The menu is compared too, so that an answer given to one menu doesn't count for
            // another.
            return running.menu == what && running.answer == condition.ParameterStyle;
        case kLevel:
            return compares(one.character->level);
        case kNamed:
            return compares(Call(one, what, &EventTests::Row::holds));
        default:
            return false;
    }
}

}  // namespace

EventActions::EventActions(std::initializer_list<Row> rows) { AddRows(rows); }
EventTests::EventTests(std::initializer_list<Row> rows) { AddRows(rows); }

Then RunEventAction(Visitor& one, uint16_t line) { return Call(one, line, &EventActions::Row::run); }

// Finds names that no feature has added without running anything; otherwise such a line would only
// show when Call throws for it.
std::vector<std::string> UnknownEventActions(GameServer& server) {
    std::vector<std::string> unknown;
    for (const ActionLine& line : ActionLines(server))
        if (!Named<EventActions::Row>().contains(line.name) && !Named<EventTests::Row>().contains(line.name))
            unknown.push_back(line.place + ": " + line.name);
    return unknown;
}

// A case is a run of AndNum conditions, all of which must hold. If the one at index 4 of 6 has an
// AndNum of 3, the run is cut to the two that exist. An AndNum of 0 gives an empty run, which is
// refused here because all_of would accept it.
bool CaseHolds(Visitor& one, const TEvent& event, size_t first) {
    const auto& all = event.ConditionArray;
    if (first >= all.size()) return false;
    const auto together =
        std::span(all).subspan(first, std::min<size_t>(all[first].AndNum, all.size() - first));
    return !together.empty() &&
           std::ranges::all_of(together, [&](const TCondition& each) { return Holds(one, each); });
}

const SceneEvents& EventsAround(Visitor& one) {
    constexpr uint16_t kPlainFloor = 10000;
    uint16_t number =
        gGameRuleFunc::IsFurSysSceneNum(one.character->scene) ? kPlainFloor : one.character->scene;
    Hooks::EventsOfScene(one, number);
    // The entry is made before anything is read, so a scene without stored events stays empty and
    // isn't looked for again. Entries of a map don't move, which keeps the pointers in
    // RunningEvent valid while other scenes are loaded.
    const auto [events, isNew] = one.server.State<Loaded>().scenes.try_emplace(number);
    if (!isNew) return events->second;
    const auto& archive = one.server.Table<CEveDataManager>();
    const auto& marks = one.server.Table<CMarkDataManager>();
    const TBk_EveMrgInfo* block = archive.FindOne(number);
    if (const auto stored = block ? archive.ReadEve(*block) : std::nullopt)
        events->second = SceneEvents::From(*stored, [&](uint16_t mark) { return marks.GetBitID(mark) != 0; });
    return events->second;
}
