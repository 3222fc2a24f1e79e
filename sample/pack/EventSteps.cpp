// The steps and conditions of events, in the stored codes. client/base/data/events/EventCodes.cpp has the
// tables that say what each code becomes.
#include <fmt/format.h>

#include "client/base/data/events/EventCodes.h"
#include "client/base/types/TextParts.h"
#include "sample/EventScript.h"
#include "sample/pack/EventCompiler.h"
#include "sample/pack/TablesSource.h"

using namespace EventScript;
using namespace EveConst;

namespace {

constexpr size_t kMostConditions = 30, kMostResults = 30, kMostChoices = 6;
constexpr uint16_t kFirstTalk = 40000;
constexpr int kMostGold = 9'999'999;
// The place in this list, from 1, is stored as ParaOpt, so the order must stay.
constexpr std::string_view kComparisons[] = {"=", "!=", "<", "<=", ">", ">="};
rdCdn Codes(int main, int kind = 0, int style = 0, int type = 0, int value = 0, int class1 = 0) {
    return {0,
            static_cast<uint8_t>(main),
            static_cast<uint16_t>(kind),
            static_cast<uint16_t>(style),
            static_cast<uint16_t>(type),
            0,
            value,
            0,
            class1};
}
// Stands in for an empty list of conditions, so that every case has a condition that can hold its
// results.
const rdCdn kAlways = Codes(1);

rdCdn Compared(rdCdn codes, int comparison, int value) {
    codes.ParaOpt = static_cast<uint8_t>(comparison);
    codes.ParaVal = value;
    return codes;
}

// Answers where the first one stands.
uint16_t Append(TEveData& event, std::vector<rdCdn> conditions) {
    // No counts from 1, the answer from 0, and the first of the group carries its size. Two
    // conditions added to an event that has three get the numbers 4 and 5, the 4 has GroupNum 2,
    // and the answer is 3. Callers see to the limit of 30.
    const auto first = static_cast<uint16_t>(event.CdnAry.size());
    if (conditions.empty()) conditions = {kAlways};
    conditions[0].GroupNum = static_cast<uint8_t>(conditions.size());
    for (rdCdn& condition : conditions) {
        condition.No = static_cast<uint8_t>(event.CdnAry.size() + 1);
        event.CdnAry.push_back({condition});
    }
    return first;
}

// "3 雲杉木材", "失物日記" or "50 gold"; gold is item 0.
std::pair<int, uint16_t> Amount(LineReader& in) {
    // A leading number is always the count, so an item given by its number needs a count before
    // it: "1 205", not "205".
    const int count = in.NumberFollows() ? in.Number(1, kMostGold) : 1;
    return {count, in.Takes("gold") ? 0 : in.Record("items")};
}

}  // namespace

// --- Conditions

EventCompiler::Conditions EventCompiler::Test(LineReader& in) {
    // Without "if" the list stays empty, which Append turns into a condition that always holds.
    // The line must end here, so callers take their own words first. An "and" after the 30th
    // condition is still taken, and End then rejects the word behind it.
    Conditions all;
    if (in.Takes("if")) {
        do all.push_back(Condition(in));
        while (in.Takes("and") && all.size() < kMostConditions);
    }
    in.End();
    return all;
}

// "not" has no code of its own; the opposite is stored instead. "has 3 x" asks for at least 3,
// "not has 3 x" for less than 3; "chance 30" for at most 30, its opposite for more. Mission and
// level bring their own comparisons and refuse "not".
rdCdn EventCompiler::Condition(LineReader& in) {
    const bool wanted = !in.Takes("not");
    if (in.Takes("won")) return Codes(4, 1, wanted ? 1 : 2);
    if (in.Takes("done")) return Compared(Codes(5, FinishedMark(in), 1), kEqual, wanted);
    if (in.Takes("is")) return Compared(Codes(9, Action(in)), kEqual, wanted);
    if (in.Takes("chance")) return Compared(Codes(10), wanted ? kAtMost : kMore, in.Number(1, 99));
    if (in.Takes("has")) {
        const auto [count, item] = Amount(in);
        return Compared(Codes(2, 1, item ? 1 : 2, item), wanted ? kAtLeast : kLess, count);
    }
    static constexpr std::string_view kCounted[] = {"mission", "level"};
    const int counted = wanted ? in.TakesOneOf(kCounted) : 0;
    if (!counted)
        in.Fail(
            "a condition is one of: mission, level, and with or without \"not\": done, has, chance, won, is");
    const rdCdn codes = counted == 1 ? Codes(5, in.Record("marks"), 3) : Codes(8, 1);
    const int comparison = in.OneOf(kComparisons);
    return Compared(codes, comparison, in.Number(0, 255));
}

// The condition "done" and the step "finish" both come through here, so neither gets a mission
// whose record lacks a Bit line, even if it is given by number.
uint16_t EventCompiler::FinishedMark(LineReader& in) const {
    const uint16_t number = in.Record("marks");
    for (const auto& mark : m_texts.tables.Records("marks"))
        if (mark.number == number && std::ranges::count(mark.lines, "Bit", &TablesSource::Line::name))
            return number;
    in.Fail("only a mission with a Bit can be finished");
}

// --- The course of an event

uint8_t EventCompiler::Event(Slots<TEveData>& slots, E_SEveOccur how, Conditions conditions,
                             const LineReader& in) {
    // Test lets no more than 30 conditions through, so a new event has room for its own. With at
    // most 100 events the slot fits into a byte.
    TEveData event{static_cast<uint8_t>(how)};
    Append(event, std::move(conditions));
    return static_cast<uint8_t>(Add(slots, event, &slots == &m_scene.EveAry ? 100 : 50, in));
}

// Cases that are tried one after the other. They stand behind those of any event that has room.
std::vector<EventCompiler::Case> EventCompiler::Chain(std::vector<Conditions> cases, const LineReader& in) {
    // All cases must stand side by side in one event. An empty one takes up a place too, because
    // Append fills it: cases of 2 and 0 conditions need 3 places, so an event that has 28 is
    // passed over. When none has room a new event is made, which no person, door or zone lists;
    // only jumps lead there.
    size_t needed = 0;
    for (const Conditions& one : cases) needed += std::max<size_t>(one.size(), 1);
    if (needed > kMostConditions) in.Fail("there is room for 30 conditions in a row");
    const auto roomy = std::ranges::find_if(m_scene.EveAry, [&](const auto& event) {
        return event.second.CdnAry.size() + needed <= kMostConditions;
    });
    const uint16_t slot = roomy != m_scene.EveAry.end() ? roomy->first : Add(m_scene.EveAry, {}, 100, in);
    std::vector<Case> made;
    for (Conditions& one : cases) made.push_back({slot, Append(m_scene.EveAry[slot], std::move(one))});
    return made;
}

namespace {
// The stored number of a condition counts from 1, the index from 0.
rdResult JumpTo(const auto& target) { return Codes(17, target.index + 1, target.event); }
}  // namespace

// Adds a result and may move `at` on, so callers must continue with the changed case. The 30th
// place is kept for a jump: when 29 are there, it leads to a new case that always holds, and that
// one takes the result. The list is looked up anew each time, because Chain can add conditions to
// the same event and move them in memory.
void EventCompiler::Emit(Case& at, rdResult result, const LineReader& in) {
    const auto results = [&](Case of) -> auto& {
        return m_scene.EveAry[of.event].CdnAry[of.index].ResultAry;
    };
    if (results(at).size() == kMostResults - 1) {
        const Case next = Chain({{}}, in)[0];
        results(std::exchange(at, next)).push_back(JumpTo(next));
    }
    result.No = static_cast<uint8_t>(results(at).size() + 1);
    results(at).push_back(result);
}

// The steps become results from `at` on. Behind them the event goes on at `then`, or ends.
void EventCompiler::Block(Lines steps, Case at, std::optional<Case> then) {
    // An "if" or "ask" splits the way: the case at hand jumps to the first arm's case, a call of
    // Block compiles each arm, and all arms go on at one common case made for the steps behind.
    // With "say" below "if", "give" below "else" and then "walk", both arms end with a jump to the
    // case that holds "walk". When no steps are left, the arms go on at `then` directly.
    while (!steps.empty()) {
        const EventLine& line = steps[0];
        const std::string& verb = line.Verb();
        const LineReader in = Read(line);
        if (verb == "if" || verb == "ask") {
            std::vector<Arm> arms = verb == "if" ? IfArms(steps) : Ask(line, at);
            if (verb == "ask") steps = steps.subspan(1);
            // An empty last arm catches what no test matches and leads on to the steps behind.
            if (!arms.back().conditions.empty()) arms.emplace_back();
            std::vector<Conditions> tests;
            for (const Arm& arm : arms) tests.push_back(arm.conditions);
            const std::vector<Case> cases = Chain(tests, in);
            const std::optional<Case> after = steps.empty() ? then : Chain({{}}, in)[0];
            Emit(at, JumpTo(cases[0]), in);
            for (size_t i = 0; i < arms.size(); ++i) Block(arms[i].steps, cases[i], after);
            if (steps.empty()) return;
            at = *after;
            continue;
        }
        steps = steps.subspan(1);
        if (!line.below.empty()) Read(line.below[0]).Fail(fmt::format("nothing belongs below \"{}\"", verb));
        if (verb == "usual" && !m_usual) in.Fail("there is no other event on a tap without a condition");
        // "stop" leaves no result. Like "usual" and "go" it returns without the jump to `then`, so
        // the steps behind a surrounding "if" don't follow either.
        if (verb != "stop") Emit(at, verb == "usual" ? JumpTo(*m_usual) : Step(line), in);
        if (verb != "stop" && verb != "usual" && verb != "go") continue;
        if (!steps.empty()) Read(steps[0]).Fail(fmt::format("would never happen after \"{}\"", verb));
        return;
    }
    // Emit never fills the 30th place, so this jump needs no check for room.
    if (then) m_scene.EveAry[at.event].CdnAry[at.index].ResultAry.push_back(JumpTo(*then));
}

// Takes an "if" and the lines "else" behind it.
std::vector<EventCompiler::Arm> EventCompiler::IfArms(Lines& steps) {
    std::vector<Arm> arms;
    do {
        // The copy makes both kinds alike: "if won" becomes "else if won", and since the reader
        // skips the first word, Test finds "if won". A bare "else" gives an empty test, which ends
        // the loop. The steps come from the original line, since the copy is gone after this
        // round.
        EventLine line{steps[0].place, steps[0].words};
        if (arms.empty()) line.words.insert(line.words.begin(), {"else"});
        LineReader in = Read(line);
        arms.push_back({Test(in), steps[0].below});
        steps = steps.subspan(1);
    } while (!steps.empty() && steps[0].Verb() == "else" && !arms.back().conditions.empty());
    return arms;
}

// Makes one menu of the question and its answers, and from each answer an arm whose condition
// names this menu and the answer's code. Emitting the menu may move `at` on.
std::vector<EventCompiler::Arm> EventCompiler::Ask(const EventLine& line, Case& at) {
    LineReader in = Read(line);
    const uint16_t speaker = Speaker(in);
    TInteract menu;
    const auto add = [&](ItrSub kind, uint16_t talk) {
        menu.SubItemAry.push_back({static_cast<uint8_t>(menu.SubItemAry.size() + 1), talk, DB_Talk, kind});
    };
    add(ItrSub_Label, Talk(in));
    in.End();

    // The number that Add will give the menu further down. The answers need it before the menu is
    // stored, so nothing may add another one in between.
    const auto surface = static_cast<int>(m_scene.ItrAry.size()) + 1;
    std::vector<Arm> arms;
    size_t choices = 0;
    for (const EventLine& answer : line.below) {
        LineReader words = Read(answer);
        const std::string& verb = answer.Verb();
        const int code = verb == "choice" ? Answer_Item + choices++
                         : verb == "yes"  ? +Answer_OK
                                          : +Answer_Cancel;
        if (verb == "choice")
            add(ItrSub_ListItem, Talk(words));
        else if (verb != "yes" && verb != "no")
            words.Fail("below \"ask\" stand \"yes\" and \"no\", or each \"choice\"");
        words.End();
        arms.push_back({{Codes(7, surface, code)}, answer.below});
    }
    if (arms.empty() || choices > kMostChoices || (choices && choices != arms.size()))
        in.Fail("a question has \"yes\" and \"no\" below it, or up to six times \"choice\"");
    if (!choices) add(ItrSub_Button, 0), add(ItrSub_Button, 0);
    Emit(at, Menu(menu, speaker, in), in);
    return arms;
}

rdResult EventCompiler::Menu(TInteract menu, uint16_t speaker, const LineReader& in) {
    const uint16_t surface = Add(m_scene.ItrAry, std::move(menu), 50, in);
    return speaker ? Codes(2, speaker, 6, surface) : Codes(1, 4, surface);
}

// --- Single steps

rdResult EventCompiler::Step(const EventLine& line) {
    using Make = rdResult (*)(EventCompiler&, LineReader&);
    // Make is a plain function pointer, so the steps below can't capture anything; being static,
    // these helpers are usable without that. Gold is taken as a negative amount, so "take 50 gold"
    // stores -50, while items have a separate style for it.
    static constexpr auto kPay = [](LineReader& in, bool give) {
        const auto [count, item] = Amount(in);
        return item ? Codes(1, 1, give ? 1 : 7, item, count) : Codes(1, 1, 2, 0, give ? count : -count);
    };
    static constexpr auto kShow = [](EventCompiler& c, LineReader& in, int style) {
        const uint16_t person = c.Person(in);
        return Codes(2, person, style, 0, in.Left() ? in.Number(1, UINT16_MAX) : UINT16_MAX);
    };
    static const std::map<std::string_view, Make> kSteps{
        {"say", [](EventCompiler& c, LineReader& in) { return c.Say(in); }},
        {"face", [](EventCompiler& c, LineReader& in) { return c.Face(in); }},
        {"walk", [](EventCompiler& c, LineReader& in) { return c.Walk(in); }},
        {"go", [](EventCompiler& c, LineReader& in) { return c.Go(in); }},
        {"fight", [](EventCompiler& c, LineReader& in) { return c.Fight(in); }},
        {"store", [](EventCompiler& c, LineReader& in) { return c.Store(in); }},
        {"feel", [](EventCompiler& c, LineReader& in) { return c.Feel(c.Person(in), in); }},
        {"give", [](EventCompiler&, LineReader& in) { return kPay(in, true); }},
        {"take", [](EventCompiler&, LineReader& in) { return kPay(in, false); }},
        {"hide", [](EventCompiler& c, LineReader& in) { return kShow(c, in, 2); }},
        {"show", [](EventCompiler& c, LineReader& in) { return kShow(c, in, 3); }},
        {"open", [](EventCompiler& c, LineReader& in) { return Codes(2, c.Person(in), 5, 0, 2); }},
        {"do", [](EventCompiler& c, LineReader& in) { return Codes(18, c.Action(in)); }},
        {"finish", [](EventCompiler& c, LineReader& in) { return Codes(5, c.FinishedMark(in), 1, kFinish); }},
        {"mission",
         [](EventCompiler&, LineReader& in) {
             // Read in a statement of its own, because the order in which arguments are evaluated
             // isn't fixed and the mark comes first on the line.
             const uint16_t mark = in.Record("marks");
             return Codes(5, mark, 1, kSetStep, in.Number(0, 255));
         }},
        {"cutscene",
         [](EventCompiler&, LineReader& in) { return Codes(8, 1, 0, 0, in.Number(1, INT32_MAX)); }},
        {"music",
         [](EventCompiler&, LineReader& in) {
             return in.Takes("scene") ? Codes(15, 1, 2) : Codes(15, 1, 1, 0, in.Number(1, 9999));
         }},
    };
    LineReader in = Read(line);
    const auto step = kSteps.find(line.Verb());
    if (step == kSteps.end())
        in.Fail(fmt::format("there is no step \"{}\" here; see docs/events.md", line.Verb()));
    const rdResult result = step->second(*this, in);
    in.End();
    return result;
}

rdResult EventCompiler::Say(LineReader& in) {
    constexpr int kFacing = 1;  // the two look at each other
    const uint16_t speaker = Speaker(in), talk = Talk(in);
    return speaker ? Codes(2, speaker, 1, talk, 0, kFacing) : Codes(1, 2, talk, kFacing);
}

rdResult EventCompiler::Face(LineReader& in) {
    // "me" is the player. A direction wins over a person of the same name, but a name in quotes
    // gets past TakesOneOf and reaches Person.
    if (in.Takes("me")) {
        const int direction = in.TakesOneOf(kDirections);
        return direction ? Codes(1, 6, 2, direction) : Codes(1, 6, 1, Person(in));
    }
    const uint16_t person = Person(in);
    if (in.Takes("me")) return Codes(2, person, 10, 1);
    const int direction = in.TakesOneOf(kDirections);
    return Codes(2, person, 10, direction ? 3 : 2, 0, direction ? direction : Person(in));
}

rdResult EventCompiler::Walk(LineReader& in) {
    const uint16_t person = Person(in);
    auto& paths = m_scene.NpcAry[person].ParaNodeAry;
    if (paths.size() == 10) in.Fail("a person has room for ten walks");
    rd_ReParaNode path{static_cast<uint8_t>(paths.size() + 1), true};
    // Points fill the places from 1 on, so PosNum is both the count and the last place used. An
    // eleventh point is left for End to reject.
    do path.Position[++path.PosNum] = in.Point();
    while (in.PointFollows() && path.PosNum < 10);
    paths.push_back(path);
    return Codes(2, person, 9, 1, path.No);
}

rdResult EventCompiler::Go(LineReader& in) {
    const uint16_t scene = in.Record("scenes");
    const TPoint to = in.Point();
    // Set only for the events of a door, so a "go" of a person or an arrival adds no line to the
    // list.
    if (m_door)
        m_texts.doorLinks += fmt::format("原場景位置[X:{},Y:{}] 目標場景:[{}],位置[X:{},Y:{}]\n", m_door->x,
                                         m_door->y, scene, to.x, to.y);
    return Codes(1, 3, Add(m_scene.CvyAry, {{}, scene, to.x, to.y}, 300, in));
}

rdResult EventCompiler::Fight(LineReader& in) {
    TBattle battle;
    do
        battle.LeftMembers.push_back(
            {in.Record("people"), static_cast<uint8_t>(battle.LeftMembers.size() + 1)});
    while (in.Left() && battle.LeftMembers.size() < 8);
    return Codes(4, 1, Add(m_scene.BattleAry, battle, 100, in));
}

rdResult EventCompiler::Store(LineReader& in) {
    static constexpr std::string_view kKinds[] = {"equipment", "things"};
    TInteract store{.FormKind = static_cast<uint8_t>(in.OneOf(kKinds) + 1)};
    for (uint8_t line = 1; in.Left() && line <= 10; ++line)
        store.SubItemAry.push_back({line, in.Record("items"), DB_Item, ItrSub_ListItem});
    return Menu(store, m_owner, in);
}

rdResult EventCompiler::Feel(uint16_t person, LineReader& in) {
    // A feeling is stored as an action with the person's slot and the place in kFeelings:
    // "surprised" is the 7th, so person 12 gets feel, 12 and 7 with tabs between.
    return Codes(18, Action(fmt::format("\tfeel\t{}\t{}", person, in.OneOf(kFeelings)), in));
}

// --- Words

// The rest of the line, up to an "and", with numbers in the place of {table/name}.
uint16_t EventCompiler::Action(LineReader& in) {
    std::string words = "\t" + in.Next("the name of an action").text;
    // Looks ahead with a copy of the reader, so that the "and" stays for Test, which goes on with
    // the next condition.
    while (in.Left() && !LineReader(in).Takes("and")) {
        const std::string& word = in.Next("").text;
        const bool named = word.starts_with('{') && word.ends_with('}');
        std::string_view name = named ? std::string_view(word).substr(1, word.size() - 2) : "";
        const std::string table(g_Func::CutStrBeforeKey(name, "/"));
        words += "\t" + (named ? std::to_string(m_texts.tables.NumberOf(table, std::string(name), in.Place()))
                               : word);
    }
    return Action(words, in);
}

uint16_t EventCompiler::Action(const std::string& words, const LineReader& in) {
    // The answer is the number of the line in the file, from 0 and through all scenes, so each
    // call must add just one line.
    m_texts.actions += fmt::format("{}{}\n", LastPart(in.Place()), words);
    return m_texts.actionCount++;
}

uint16_t EventCompiler::Talk(LineReader& in) {
    const EventLine::Word& word = in.Next("a text");
    if (!word.quoted) return static_cast<uint16_t>(m_texts.tables.NumberOf("talks", word.text, in.Place()));
    // The size is read before the text goes in, so the first text gets 40000 and the second 40001.
    // One that was seen before, in whatever scene, keeps its number and isn't added to the table
    // again.
    const auto [talk, isNew] = m_texts.talks.emplace(word.text, kFirstTalk + m_texts.talks.size());
    if (isNew)
        m_texts.tables.Add("talks",
                           {in.Place(), "", talk->second, {}, {{in.Place(), "TalkMemo", word.text}}, true});
    return talk->second;
}

// Finds only who has been placed already, so Compile must place everyone before it turns to the
// events.
uint16_t EventCompiler::Person(LineReader& in) const {
    const std::string& name = in.Next("a person").text;
    const auto found = m_things.find(name);
    if (found == m_things.end() || found->second.head->Verb() != "person")
        in.Fail(fmt::format("nobody in this scene is called \"{}\"", name));
    return found->second.slot;
}

// Who stands before the text, or else whose event it is; 0 is the player.
uint16_t EventCompiler::Speaker(LineReader& in) const {
    return in.Left() < 2 ? m_owner : in.Takes("me") ? 0 : Person(in);
}
