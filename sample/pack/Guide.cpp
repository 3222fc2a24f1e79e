/*
 * Turns the event lines of a folder into two text tables for the client's guide, one for entries
 * and one for tips. An entry becomes a line with its id, a line with its title and a line for each
 * line below it, where conditions come first and the result last. The keywords are taken from the
 * client's own arrays. One LineReader is handed by reference through the functions for a line and
 * used up word by word, so they must be called in the order of the source. Mistakes end in
 * LineReader::Fail, which doesn't return.
 */
#include <fmt/format.h>

#include "client/base/data/gDataFunc.h"
#include "client/base/types/gDataConst.h"
#include "sample/pack/EventSource.h"
#include "sample/pack/Story.h"

using namespace gDataConst;

namespace {

using Type = E_GuideConditionType;

// The arrays start with the keyword of value 1, so a type of 0 must not get here.
std::string_view Keyword(Type type) { return C_KeyWords_Cond_Main[static_cast<int>(type) - 1]; }
std::string_view Keyword(E_GuideResultType type) { return C_KeyWords_Resu[static_cast<int>(type) - 1]; }

// "= 2", or "from 2 to 5".
std::string Comparison(LineReader& in) {
    // OneOf counts from 1, hence the - 1. "= 2" becomes "=2", and "from 2 to 5" becomes "2~5".
    static constexpr std::string_view kSigns[] = {"=", "!=", "<", "<=", ">", ">=", "from"};
    const std::string_view sign = kSigns[in.OneOf(kSigns) - 1];
    const int number = in.Number(-1, INT32_MAX);
    if (sign != "from") return fmt::format("{}{}", sign, number);
    if (!in.Takes("to")) in.Fail("\"to\" and a number must follow");
    return fmt::format("{}~{}", number, in.Number(0, INT32_MAX));
}

// Reads one condition. A leading "not" is taken first and then either picks the negated keyword,
// turns the comparison round or leads to the failure at the end.
std::string Condition(LineReader& in) {
    static constexpr struct {
        std::string_view word;
        const char* table;  // of what follows; without one a comparison does
        // Without a negated type it stays None, and the loop below passes over it: "not level" is
        // refused.
        Type plain, negated{};
    } kKinds[] = {{"level", nullptr, Type::Lv},
                  {"gold", nullptr, Type::Gold},
                  {"points", nullptr, Type::Money},
                  {"rides", "items", Type::Traffic},
                  {"furniture", "items", Type::Fur},
                  {"been-to", "scenes", Type::BeenScene},
                  {"in", "scenes", Type::NowScene, Type::NotNowScene},
                  {"pet", "people", Type::Pet, Type::NonePet},
                  {"pet-at-inn", "people", Type::InnPet, Type::NoInnPet},
                  {"pet-at-home", "people", Type::CampPet, Type::NoCampPet}};
    const bool negated = in.Takes("not");
    if (in.Takes("done")) {
        // "done" with mark 7 ends in "7 完成=1", and "not done" in "7 完成=0".
        const uint16_t mark = in.Record("marks");
        if (mark % 2 == 0) in.Fail("the guide sees only marks with an odd number done");
        return fmt::format("{}{} 完成={:d}", Keyword(Type::Mark), mark, !negated);
    }
    if (in.Takes("has")) {
        // The number is read in a statement of its own, since the order in which arguments are
        // evaluated isn't fixed. Without one it is 1, so "not has" comes out as "<1".
        const int least = in.NumberFollows() ? in.Number(1, INT32_MAX) : 1;
        return fmt::format("{}{} 數量{}{}", Keyword(Type::Item), in.Record("items"),
                           negated ? "<" : ">=", least);
    }
    if (!negated && in.Takes("mission")) {
        const uint16_t mark = in.Record("marks");
        if (mark % 2) in.Fail("the guide finds steps only in a mark with an even number");
        return fmt::format("{}{} 步驟{}", Keyword(Type::Mark), mark, Comparison(in));
    }
    for (const auto& kind : kKinds) {
        const Type type = negated ? kind.negated : kind.plain;
        if (type == Type::None || !in.Takes(kind.word)) continue;
        return fmt::format("{}{}", Keyword(type),
                           kind.table ? std::to_string(in.Record(kind.table)) : Comparison(in));
    }
    // Also reached by "not mission", which has no opposite in the table.
    in.Fail("this is no condition of the guide; see docs/events.md");
}

// The table has no quotes, so a text mustn't look like anything else in it.
std::string Text(LineReader& in) {
    // The words are looked for anywhere in the text, even inside a longer word.
    const std::string& text = in.Next("a text").text;
    const auto refuse = [&](std::string_view word) {
        if (text.find(word) != text.npos) in.Fail(fmt::format("a text of the guide can't hold \"{}\"", word));
    };
    std::ranges::for_each(C_KeyWords_Cond_Main, refuse);
    for (const std::string_view word : {"=", ";;", "//"}) refuse(word);
    return text;
}

// A line of the table, with the conditions that are left of the source's.
std::string Line(E_GuideResultType type, const std::string& argument, LineReader& in) {
    // "if A and B" comes out as "A;;B;;" before the keyword. End then refuses whatever is left
    // over.
    std::string line;
    for (bool more = in.Takes("if"); more; more = in.Takes("and")) line += Condition(in) + ";;";
    in.End();
    return fmt::format("{}{}{}\n", line, Keyword(type), argument);
}

// Has a reader of its own. The argument is read from it before Line goes on with the conditions.
std::string Result(const EventLine& line, LineReader in) {
    using enum E_GuideResultType;
    if (line.Verb() == "says") return Line(ChangeUIDesc, Text(in), in);
    if (line.Verb() == "says-step") return Line(MarkDesc, std::to_string(in.Record("marks")), in);
    if (line.Verb() == "leads") {
        const uint16_t scene = in.Record("scenes");
        const TPoint at = in.Point();
        return Line(GuidePoint, fmt::format("{},{},{}", scene, at.x, at.y), in);
    }
    if (line.Verb() != "offers-pet")
        in.Fail("an entry has only these lines: says says-step leads offers-pet");
    const uint16_t pet = in.Record("people");
    const std::string question = Text(in);
    // A blank parts the number of the pet from the question in the table.
    if (question.find(' ') != question.npos) in.Fail("the question can't hold a blank");
    return Line(AskChangePet, fmt::format("{} {}", pet, question), in);
}

}  // namespace

// Both tables are in the output even if nothing is written to them.
Packer::Output MakeGuide(const std::filesystem::path& folder, const TablesSource& tables) {
    Packer::Output files{{"MissionList", {}}, {"MissionList_Beginner", {}}};
    int serial = 0;
    for (const EventLine& entry : ReadAllEventLines(folder)) {
        LineReader in(entry, tables);
        if (entry.Verb() != "entry" && entry.Verb() != "tip")
            in.Fail("\"entry\" or \"tip\" stands at the margin");
        // One count runs through both tables, so no id occurs twice. An entry put in between
        // shifts the ids of those after it.
        std::string text = fmt::format("{}{}\n", C_KeyWord_SetID, ++serial);
        text += Line(E_GuideResultType::ShowOnUI, Text(in), in);
        for (const EventLine& line : entry.below) text += Result(line, {line, tables});
        std::ranges::copy(
            text, std::back_inserter(files[entry.Verb() == "tip" ? "MissionList_Beginner" : "MissionList"]));
    }
    return files;
}
