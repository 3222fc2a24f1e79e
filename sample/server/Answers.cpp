#include "sample/server/Answers.h"

#include <fmt/format.h>

#include <map>
#include <stdexcept>
#include <utility>

namespace {

using Rows = std::map<std::pair<uint8_t, uint8_t>, Answers::Row>;

Rows& All() {
    static Rows rows;
    return rows;
}

}  // namespace

Answers::Answers(std::initializer_list<Row> rows) {
    for (const Row& row : rows)
        if (!All().try_emplace({row.type, row.kind}, row).second)
            throw std::logic_error(fmt::format("there are two answers to ({}, {})", row.type, row.kind));
}

const Answers::Row* Answers::Find(uint8_t type, uint8_t kind) {
    const auto found = All().find({type, kind});
    return found == All().end() ? nullptr : &found->second;
}
