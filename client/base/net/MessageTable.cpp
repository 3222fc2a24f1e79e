#include "client/base/net/MessageTable.h"

#include <algorithm>
#include <utility>

#include "engine/core/Log.h"

MessageTable::MessageTable(std::vector<Row> rows) : m_rows(std::move(rows)) {
    m_rows.insert(m_rows.begin(), Row());
    // Backwards, so that each row comes before the later ones.
    for (size_t i = m_rows.size() - 1; i > 0; --i) {
        const int kind = std::min(m_rows[i].kind.kind, kAnyKind);
        m_rows[i].next = std::exchange(m_first[m_rows[i].type].at(kind), i);
    }
}

void MessageTable::Deliver(PacketReader& in) const {
    const auto& kinds = m_first[in.Type()];
    for (size_t i = kinds[in.Kind()] ? kinds[in.Kind()] : kinds[kAnyKind]; i; i = m_rows[i].next) {
        const Row& row = m_rows[i];
        in.Seek(row.kind.kind == kNoKind ? 1 : 2);
        if (row.kind.firstField >= 0 && in.Read<uint8_t>() != row.kind.firstField) continue;
        try {
            row.handler(in);
        } catch (const std::exception& error) {
            Log::Error(fmt::format("message ({}, {})", in.Type(), in.Kind()), "{}", error.what());
        }
    }
}
