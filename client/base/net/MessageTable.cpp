/*
 * Chains rows by type and kind, and runs a message through its chain. The constructor links the
 * rows by index, with the heads in m_first. Deliver follows the links and sets the reader back for
 * each row, so handlers can't disturb each other's reading.
 */
#include "client/base/net/MessageTable.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "client/base/net/PendingRequest.h"
#include "engine/core/Log.h"

namespace {

bool Collide(const MessageTable::Row& a, const MessageTable::Row& b) {
    if (a.also || b.also) return false;
    return a.kind.firstField < 0 || b.kind.firstField < 0 || a.kind.firstField == b.kind.firstField;
}

}  // namespace

// Row 0 is a placeholder, so that index 0 can mean none; the partition leaves it in front.
MessageTable::MessageTable(std::initializer_list<std::vector<Row>> lists) : m_rows(1) {
    for (const auto& rows : lists) m_rows.insert(m_rows.end(), rows.begin(), rows.end());
    std::stable_partition(m_rows.begin(), m_rows.end(), [](const Row& row) { return !row.also; });
    // Backwards, so that each row comes before the later ones.
    for (size_t i = m_rows.size() - 1; i > 0; --i) {
        // kNoKind (257) shares slot 256 with kAnyKind.
        const int kind = std::min(m_rows[i].kind.kind, kAnyKind);
        m_rows[i].next = std::exchange(m_first[m_rows[i].type].at(kind), i);
        for (size_t other = m_rows[i].next; other; other = m_rows[other].next)
            if (Collide(m_rows[i], m_rows[other]))
                throw std::logic_error(fmt::format("two rows for message ({}, {})", m_rows[i].type, kind));
    }
}

void MessageTable::Deliver(PacketReader& in) const {
    // Taken before the handlers run, so that a request sent by one of them isn't ended by this
    // same message.
    const CallbackList answered = PendingRequest::TakeAnswered(in.Type(), in.Kind());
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
    answered();
}
