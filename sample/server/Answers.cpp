/*
 * Keeps one table for requests and one for reactions. Constructing a list enters its rows; the
 * static methods look messages up by type and kind. The rows found run in turn, except those for a
 * later stage than the visitor's.
 */
#include "sample/server/Answers.h"

#include <fmt/format.h>

#include <map>
#include <stdexcept>
#include <utility>

#include "engine/core/Log.h"
#include "sample/server/Visitor.h"

namespace {

using Rows = std::multimap<std::pair<uint8_t, int>, AnswerRow>;

// Each Owner has its own table, made at first use, so lists in different files can fill it during
// static initialization in any order.
template <class Owner>
Rows& RowsOf() {
    static Rows rows;
    return rows;
}

// Rows for the exact kind win over those with kNoKind. Given (25, 1) and (6, kNoKind), message (6,
// 3) finds the second and (25, 3) finds none.
auto Find(const Rows& rows, const PacketText& message) {
    const PacketReader in(message);
    return rows.equal_range({in.Type(), rows.contains({in.Type(), in.Kind()}) ? in.Kind() : kNoKind});
}

bool Run(const Rows& rows, Visitor& visitor, const PacketText& message) {
    const auto [first, last] = Find(rows, message);
    for (auto at = first; at != last; ++at) {
        const AnswerRow& row = at->second;
        if (visitor.stage < row.from) continue;
        PacketReader in(message);
        in.Seek(row.kind == kNoKind ? 1 : 2);
        Log::Guard(fmt::format("server ({}, {})", in.Type(), in.Kind()), [&] { row.answer(visitor, in); });
    }
    // Also true when the visitor's stage ruled out the rows found.
    return first != last;
}

}  // namespace

Answers::Answers(std::initializer_list<AnswerRow> rows) {
    for (const AnswerRow& row : rows) {
        // Ignore gives way whether it was entered before or after the other row.
        const auto other = RowsOf<Answers>().find({row.type, row.kind});
        if (other == RowsOf<Answers>().end())
            RowsOf<Answers>().insert({{row.type, row.kind}, row});
        else if (other->second.answer == Ignore)
            other->second = row;
        else if (row.answer != Ignore)
            throw std::logic_error(fmt::format("there are two answers to ({}, {})", row.type, row.kind));
    }
}

bool Answers::Give(Visitor& visitor, const PacketText& request) {
    return Run(RowsOf<Answers>(), visitor, request);
}

Reactions::Reactions(std::initializer_list<AnswerRow> rows) {
    for (const AnswerRow& row : rows) RowsOf<Reactions>().insert({{row.type, row.kind}, row});
}

bool Reactions::Exist(const PacketText& message) {
    const auto [first, last] = Find(RowsOf<Reactions>(), message);
    return first != last;
}

void Reactions::Show(Visitor& resident, const PacketText& message) {
    Run(RowsOf<Reactions>(), resident, message);
}
