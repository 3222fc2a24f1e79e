#include "sample/server/Answers.h"

#include <map>
#include <utility>

namespace {

using Rows = std::map<std::pair<uint8_t, uint8_t>, Answers::Row>;

Rows& All() {
    static Rows rows;
    return rows;
}

}  // namespace

Answers::Answers(std::initializer_list<Row> rows) {
    for (const Row& row : rows) All()[{row.type, row.kind}] = row;
}

const Answers::Row* Answers::Find(uint8_t type, uint8_t kind) {
    const auto found = All().find({type, kind});
    return found == All().end() ? nullptr : &found->second;
}
