#include "engine/core/Record.h"

#include <algorithm>

#include "engine/core/WorldState.h"

void Record::Enter(std::unique_ptr<Record> record) {
    Record* made = record.release();
    World::S().records.push_back(made);
    made->OnCreate();
}

std::vector<Ref<Record>> Record::All() {
    const auto& records = World::S().records;
    return {records.begin(), records.end()};
}

size_t Record::Count() { return World::S().records.size(); }

void Record::End() {
    auto& s = World::S();
    std::erase(s.records, this);
    Log::Guard("record", [&] { OnDestroy(); });
    EndRefs();
    s.graveyard.push_back(this);
}
