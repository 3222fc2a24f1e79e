/*
 * Turns the packed codes of stored events into conditions and results by looking them up in two
 * constant tables. TransNewEveToOld walks the conditions of an event and the results of each one.
 * Convert finds the row for a set of codes, and Fill works out the cells of that row one after
 * another into the fields. A cell is either a number or a small function that reads the codes. The
 * first row that fits wins, so the order of the rows is part of their meaning. A value too big for
 * its field throws inside and comes out as false.
 */
#include "client/base/data/events/EventCodes.h"

#include <algorithm>
#include <bit>

#include "client/base/data/events/SceneRecords.h"
#include "client/base/types/Numbers.h"

namespace {

// Adds to the codes the one fact that they can't tell by themselves. TransNewEveToOld fills it in,
// and it is false for codes whose ParaMain isn't 5.
struct Stored : rdCdn {
    bool isBitMark;  // if its ParaKind is a mission
};

// A cell of the tables: a number, or how to get it from the stored codes.
class Cell {
public:
    // Both constructors are implicit, so that a row can mix plain numbers with functions such as
    // Type. A cell left out at the end of a row is 0, and so writes 0 to its field.
    constexpr Cell(int number = 0) : m_number(number) {}
    constexpr Cell(int64_t (*get)(const Stored&)) : m_get(get) {}
    // The answer has 64 bits, so that what a cell adds up or negates is still whole when Fill
    // checks it against the field.
    int64_t operator()(const Stored& stored) const { return m_get ? m_get(stored) : m_number; }

private:
    int m_number = 0;
    // Null for a plain number; when set, m_number isn't looked at.
    int64_t (*m_get)(const Stored&) = nullptr;
};

// These six give a table something to hold as a cell, and serve By, UpTo and Plus as their `Code`.
int64_t Kind(const Stored& s) { return s.ParaKind; }
int64_t Style(const Stored& s) { return s.ParaStyle; }
int64_t Type(const Stored& s) { return s.ParaType; }
int64_t Opt(const Stored& s) { return s.ParaOpt; }
int64_t Val(const Stored& s) { return s.ParaVal; }
int64_t C1(const Stored& s) { return s.ParaClass1; }

// The n-th of the numbers for a code of n, from 1; 0 beyond them.
template <auto Code, int... Numbers>
int64_t By(const Stored& s) {
    // The 0 in front takes up index 0, so that code 1 finds the first number. By<C1, 11, 12> makes
    // 11 of 1 and 12 of 2, and 0 of 3.
    constexpr int kNumbers[] = {0, Numbers...};
    const int64_t code = Code(s);
    return code > 0 && code < std::ssize(kNumbers) ? kNumbers[code] : 0;
}
// The code while it lies between 1 and `Most`.
template <auto Code, int Most, int Else = 0>
int64_t UpTo(const Stored& s) {
    // With UpTo<C1, 50, 1>, 50 stays 50, while 0 and 51 both become 1.
    return Code(s) >= 1 && Code(s) <= Most ? Code(s) : Else;
}
// Shifts a run of codes onto another run. There is no limit here: the row's ranges or the check in
// Fill must provide it. `Added` may be negative, so Plus<Type, -1> makes -1 of 0.
template <auto Code, int Added>
int64_t Plus(const Stored& s) {
    return Code(s) + Added;
}

// Kinds 1 to 9 stay as they are, and then the order breaks: 10 gives 13, 12 gives 16 and 13 gives
// 15. Kinds above 16 give 0. Both tables use it, so a change here moves conditions and results
// alike.
constexpr auto Attribute = By<Kind, 1, 2, 3, 4, 5, 6, 7, 8, 9, 13, 14, 16, 15, 17, 19, 20>;
constexpr auto TypeOrOne = UpTo<Type, UINT16_MAX, 1>;
int64_t MarkTest(const Stored& s) { return s.isBitMark ? 4 : 5; }
// The sign moves into the style and Amount keeps the size. A ParaVal of -50 becomes style 2 with
// value 50, while 50 and 0 get style 1. The two belong in the same row, or the sign is lost.
int64_t GiveOrTake(const Stored& s) { return s.ParaVal < 0 ? 2 : 1; }
// Worked out on 64 bits, so even the lowest 32-bit number has a positive counterpart. That one is
// too big for ResultValue, and Fill throws.
int64_t Amount(const Stored& s) { return std::abs(Val(s)); }
int64_t NotNegative(const Stored& s) { return std::max(s.ParaVal, 0); }
// ParaClass1 carries the hundreds: 3 there and 25 in ParaVal make 325.
int64_t ValAndHundreds(const Stored& s) { return Val(s) + C1(s) * 100; }

// The stored codes for which a row holds.
struct Range {
    // Implicit, so that a row can name a single code as 3 or a run of them as {3, 6}. Both ends
    // belong to the run.
    constexpr Range(int only) : Range(only, only) {}
    constexpr Range(int first, int last) : first(first), last(last) {}
    bool Has(int code) const { return code >= first && code <= last; }
    int first, last;
};
// Stands for each code that a row leaves open. It begins at 0, so a negative code fits no row.
constexpr Range kAny{0, UINT16_MAX};
struct Match {
    int main;
    Range kind = kAny, style = kAny, type = kAny;
    // Keeps the row for missions that have a bit. Rows without it take such missions too, if no
    // row above them did.
    bool onlyBitMarks = false;
};

// Rows are written by position, so a new column anywhere but at the end shifts the cells of every
// row.
struct ConditionRow {
    Match match;
    Cell cls, parameter, style, subItem, ops, value;
};
// clang-format off
constexpr ConditionRow kConditions[] = {
    // main, kind, style      class  parameter  style                 sub-item       comparison  value
    {{1},                     0},
    {{2, 1, 1},               1,     Type,      1,                    0,             Opt,        Val},
    {{2, 1, 2},               5,     0,         1,                    0,             Opt,        Val},
    {{2, 1, 3},               7,     0,         1,                    3,             Opt,        Val},
    {{2, 1, 4},               25,    Type,      1,                    0,             Opt,        Val},
    {{2, 1, 5},               26,    0,         0,                    0,             Opt,        Val},
    {{2, 2, {1, 4}},          9,     0,         1,                    0,             Plus<Style, 4>, Type},
    {{2, 2, {8, 9}},          9,     0,         1,                    0,             Plus<Style, 1>, Type},
    {{2, 2, 5},               7,     5,         1,                    0,             Opt,        Val},
    {{2, 2, 6},               7,     5,         2,                    0,             Opt,        Val},
    {{2, 2, 7},               7,     5,         3,                    Type,          Opt,        Val},
    {{2, 2, 10},              7,     5,         4,                    Type,          Opt,        Val},
    {{2, 2, 11},              7,     5,         5,                    0,             Opt,        Val},
    {{2, 3},                  7,     7,         Style},
    {{2, 4},                  7,     9,         0,                    0,             Opt,        Style},
    {{2, 5},                  7,     10,        0,                    0,             Opt,        Style},
    {{3, kAny, 3},            3,     Kind,      4,                    0,             Opt,        Val},
    {{4, 1, {1, 2}},          8,     0,         Style},
    {{5, kAny, 1},            2,     Kind,      MarkTest,             UpTo<Type, 2>, Opt,        Val},
    {{5, kAny, 2},            2,     Kind,      6,                    UpTo<Type, 2>},
    {{5, kAny, 3},            2,     Kind,      9,                    UpTo<Type, 2>, Opt,        Val},
    {{5, kAny, 4},            2,     Kind,      10,                   UpTo<Type, 2>, Opt,        Val},
    {{5, kAny, 5},            2,     Kind,      By<C1, 11, 12>,       Type,          Opt,        Val},
    {{5, kAny, 6},            2,     Kind,      16,                   UpTo<Type, 2>, Opt,        Val},
    {{6},                     16,    Kind},
    {{7},                     10,    Kind,      Style},
    {{8},                     17,    Attribute, 0,                    0,             Opt,        Val},
    {{9},                     18,    Kind,      Style,                0,             Opt,        Val},
    {{10},                    4,     Kind,      1,                    0,             Opt,        Val},
    {{11},                    7,     0,         3,                    0,             Opt,        Val},
    {{12},                    19,    Kind,      Style,                Type,          Opt,        Val},
    {{13, 1},                 12,    0,         1,                    0,             Opt,        Val},
    {{13, 2},                 12,    5},
    {{13, 3},                 12,    6},
    {{13, 4},                 12,    7,         0,                    0,             Opt},
    {{14},                    20,    Kind,      Style,                0,             Opt,        Val},
    {{15},                    21,    Style,     Kind,                 0,             Opt,        Val},
    {{16},                    22,    Style,     Kind,                 0,             Opt},
    {{17},                    23,    Kind,      Style,                0,             Opt,        Type},
    {{18},                    24},  // with TimeInfo
    {{19},                    27,    Kind,      Style,                0,             Opt,        Val},
    {{20},                    28,    Kind,      Style,                0,             Opt},
    {{21},                    29,    Kind},
};
// Must agree with the main code of the row that gives class 24. That row leaves its other cells at
// 0, since the rest of the condition is in TimeInfo.
constexpr int kTimeCondition = 18;

struct ResultRow {
    Match match;
    Cell type, cls, parameter, style, value, meanNo;
};
// Narrow rows must stand above wide ones. The row of main 5 for bit marks accepts any style, so it
// comes before those for styles 1 to 3; main 7 with kind 13 comes before the run 8 to 27 that
// would swallow it. As an example, main 1, kind 1, style 4, type 6 and value 10 give class 7,
// parameter 1, style 6, value 10 and meaning 6.
constexpr ResultRow kResults[] = {
    // main, kind, style, type    type class         parameter style                       value        meaning
    {{1, 1, 1},                   0,   1,            Type,     1,                          Val},
    {{1, 1, 2},                   0,   5,            0,        GiveOrTake,                 Amount},
    {{1, 1, {3, 6}},              0,   7,            1,        By<Style, 0, 0, 5, 6, 8, 9>, Val,        Type},
    {{1, 1, 7},                   0,   1,            Type,     2,                          Val},
    {{1, 1, 8},                   0,   7,            Type,     10,                         Val,         C1},
    {{1, 2},                      1,   7,            C1,       Type,                       0,           Style},
    {{1, 3},                      2,   7,            Style},
    {{1, 4},                      6,   7,            0,        0,                          0,           Style},
    {{1, 5},                      0,   12,           Style},
    {{1, 6},                      14,  Style,        Type},
    {{1, 7},                      9,   1,            0,        1,                          Style,       Type},
    {{1, 8},                      18,  UpTo<C1, 50>, 0,        UpTo<Style, 2>,             Val,         Type},
    {{1, 9},                      17,  0,            Style,    0,                          Val,         Type},
    {{1, 10},                     20,  C1,           Style,    Type,                       Val},
    {{1, 11},                     23,  0,            Style,    0,                          Val},
    {{2, kAny, 1},                1,   3,            Kind,     C1,                         0,           Type},
    {{2, kAny, {2, 3}},           0,   3,            Kind,     Plus<Style, 1>,             Val,         Type},
    {{2, kAny, 4},                9,   3,            Kind,     2,                          Type,        C1},
    {{2, kAny, 5},                0,   3,            Kind,     5,                          Val,         Type},
    {{2, kAny, 6},                6,   3,            Kind,     0,                          0,           Type},
    {{2, kAny, 7},                9,   3,            Kind,     3,                          Type,        ValAndHundreds},
    {{2, kAny, 8},                9,   3,            Kind,     1,                          Type,        C1},
    {{2, kAny, 9, {1, 3}},        4,   3,            Kind,     Type,                       Val},
    {{2, kAny, 10, {1, 3}},       11,  Kind,         10,       Type,                       C1},
    {{2, kAny, 11},               13,  Type,         Kind,     C1,                         Val},
    {{3, 1},                      0,   8,            Style,    1,                          Val,         TypeOrOne},
    {{3, 2},                      0,   8,            Style,    2},
    {{3, 3},                      0,   8,            Style,    3,                          Val,         TypeOrOne},
    {{3, 4},                      0,   8,            Style,    4},
    {{3, 5},                      0,   8,            Style,    5,                          NotNegative},
    {{4, 1},                      3,   0,            0,        0,                          0,           Style},
    {{5, kAny, kAny, kAny, true}, 0,   2,            Kind,     1,                          Val,         Type},
    {{5, kAny, 1},                0,   2,            Kind,     1,                          Val,         Type},
    {{5, kAny, 2},                0,   2,            Kind,     3,                          0,           Type},
    {{5, kAny, 3},                0,   2,            Kind,     By<C1, 6, 7>,               Val,         Type},
    {{7, {1, 7}},                 7,   7,            0,        By<Kind, 18, 3, 19, 1, 4, 2, 5>},
    {{7, 13},                     19,  UpTo<C1, 50, 1>, Style, 25,                         Val,         Type},
    {{7, {8, 27}},                7,   7,            0,        Plus<Kind, 12>},
    {{8},                         5,   0,            0,        Kind,                       Val},
    {{9},                         10,  7,            2,        Attribute,                  Style,       Type},
    {{10},                        10,  1,            Kind},
    {{11, kAny, 1},               0,   4,            Kind,     1,                          Val},
    {{12, {1, 3}},                0,   7,            1,        7,                          Style,       Kind},
    {{13},                        0,   13,           Style,    Kind,                       Plus<Type, -1>},
    {{14},                        12,  Style,        Kind,     0,                          Val},
    {{15, 1},                     15,  Style,        0,        0,                          Val},
    {{16, {1, 4}},                16,  Style,        Kind,     0,                          Val,         Type},
    {{16, 5},                     16,  Type,         5,        0,                          Val,         Style},
    {{17},                        21,  0,            Kind,     Style,                      Val},
    {{18},                        22,  0,            Kind,     Style,                      Val,         Type},
};
// clang-format on

// The first row that holds; null for codes that mean nothing.
template <class Row, size_t N>
const Row* RowOf(const Row (&rows)[N], const Stored& s) {
    const Row* found = std::ranges::find_if(rows, [&](const Row& row) {
        const Match& m = row.match;
        return m.main == s.ParaMain && m.kind.Has(s.ParaKind) && m.style.Has(s.ParaStyle) &&
               m.type.Has(s.ParaType) && (s.isBitMark || !m.onlyBitMarks);
    });
    // The row lies in a constant table, so the pointer stays good for the whole run of the
    // program.
    return found == rows + N ? nullptr : found;
}

// The type of the field decides what fits, so the same number can pass in one table and throw in
// the other: 300 fits the 16 bits of a result's ParameterStyle, but not the 8 bits of a
// condition's.
template <class T>
void Fill(T& field, const Cell& cell, const Stored& stored) {
    field = Narrow<T>(cell(stored));
}

// Codes without a row leave the condition with its number and the defaults, hence with class 0.
// ToResult starts as the condition's own number; TransNewEveToOld replaces it for those that
// follow a leader.
void Convert(const Stored& stored, TCondition& condition) {
    condition.ConditionNo = stored.No;
    const ConditionRow* row = RowOf(kConditions, stored);
    if (!row) return;
    Fill(condition.ConditionClass, row->cls, stored);
    Fill(condition.Parameter, row->parameter, stored);
    Fill(condition.ParameterStyle, row->style, stored);
    Fill(condition.ConditionSubItem, row->subItem, stored);
    Fill(condition.ConditionOps, row->ops, stored);
    Fill(condition.ConditionValue, row->value, stored);
    condition.ToResult = stored.No;
    // Here the other codes aren't separate values but the packed bytes of a time span, so no cell
    // could take them over.
    if (stored.ParaMain == kTimeCondition) condition.TimeInfo = EveUtilityFuncs::CdnRdTransTimeRd(stored);
}

// Codes without a row leave group and number set and the rest at 0, which reads as ModifyValue
// with class 0.
void Convert(const Stored& stored, TResult& result) {
    result.ResultGroupNo = stored.GroupNum;
    result.ResultNo = stored.No;
    const ResultRow* row = RowOf(kResults, stored);
    if (!row) return;
    // A cast without a check will do, because the type column holds nothing but small plain
    // numbers. Some of them, such as 9 or 23, have no name in E_RunResultType.
    result.ResultType = static_cast<E_RunResultType>(row->type(stored));
    Fill(result.ResultClass, row->cls, stored);
    Fill(result.Parameter, row->parameter, stored);
    Fill(result.ParameterStyle, row->style, stored);
    Fill(result.ResultValue, row->value, stored);
    Fill(result.ResultMeanNo, row->meanNo, stored);
}

}  // namespace

// Conditions are appended, so `event` should come in without any. Each condition and result is
// added before it is converted, and after a failure the last one is there half filled. isBitMark
// is asked only about codes of main 5, but must be callable then.
bool EveUtilityFuncs::TransNewEveToOld(const TEveData& source, TEvent& event, const IsBitMark& isBitMark) {
    // OccurType is a set of bits, so several ways can hold at once. The four are listed in the
    // order of the fields of FEventHappenState.
    const auto occurs = [&](E_SEveOccur how) { return (source.OccurType & static_cast<int>(how)) != 0; };
    event.EventWhenHappen = {occurs(E_SEveOccur::MouseClick), occurs(E_SEveOccur::PlayerTouch),
                             occurs(E_SEveOccur::PlayerInRange), occurs(E_SEveOccur::SerTraceOccur)};
    constexpr int kMission = 5;
    const auto stored = [&](const rdCdn& codes) {
        return Stored{codes, codes.ParaMain == kMission && isBitMark(codes.ParaKind)};
    };
    try {
        uint8_t leader = 0;
        for (const auto& [codes, results] : source.CdnAry) {
            TCondition& condition = event.ConditionArray.emplace_back();
            Convert(stored(codes), condition);
            condition.AndNum = codes.GroupNum;
            // A group has its size on its first condition and 0 on the others. If condition 3 has
            // GroupNum 2 and condition 4 has 0, the results of both are looked for at 3. This must
            // come after Convert, which writes the condition's own number to ToResult. A 0 ahead
            // of any leader gives 0.
            if (codes.GroupNum)
                leader = codes.No;
            else
                condition.ToResult = leader;
            for (const rdResult& result : results)
                Convert(stored(result), condition.ResultArray.emplace_back());
        }
        return true;
    } catch (const std::out_of_range&) {
        return false;
    }
}

// Lays five codes end to end over the bytes of rd_TimeRd, the high byte of each first. A ParaKind
// of 276, which is 0x0114, gives Kind 1 and Year1 20; ParaStyle then fills Month1 and Day1, and so
// on up to Kind2.
rd_TimeRd EveUtilityFuncs::CdnRdTransTimeRd(const rdCdn& condition) {
    std::array<uint8_t, sizeof(rd_TimeRd)> bytes{};
    auto next = bytes.begin();
    const std::pair<int32_t, int> packed[] = {{condition.ParaKind, 2},
                                              {condition.ParaStyle, 2},
                                              {condition.ParaType, 2},
                                              {condition.ParaClass1, 4},
                                              {condition.ParaClass2, 4}};
    for (auto [value, width] : packed) {
        // A negative code ends the span: its own bytes and those of all later codes stay 0.
        if (value < 0) break;
        while (width--) *next++ = static_cast<uint8_t>(value >> 8 * width);
    }
    // This compiles only while the array is as big as rd_TimeRd. The widths above must add up to
    // that size as well, now 14, or the loop would write past the end.
    return std::bit_cast<rd_TimeRd>(bytes);
}
