#pragma once
// Finds out who handles a message. A table is written as rows of a type, a kind and the handler's method:
//
//   {23, 4, To(&CGroundGoodManager::RevInitSceneThing)},
//   {2, kAnyKind, To(&ChatBuffer::RevChat)},                    // kinds without a row of their own
//   {3, kNoKind, To(&CHumManage::LogInGame)},                   // the fields begin right behind the type
//   {23, {140, 3}, To(&ServerSettings::RevServerTime)},         // the first field is 3, and read already
//
// A message has one row. A further handler must say that it means it, {5, 18,
// To(&CUI_HotKeyForm::RefresHotImg), kAlso}, and runs after the first; each reads from the start. A handler
// that needs the type or the kind asks the reader for it.
#include <array>
#include <functional>
#include <initializer_list>
#include <vector>

#include "client/base/app/Owner.h"
#include "client/base/net/PacketReader.h"

inline constexpr int kAnyKind = 256;
inline constexpr int kNoKind = 257;

inline constexpr bool kAlso = true;

using MessageHandler = std::function<void(PacketReader&)>;

template <class T, class... P>
MessageHandler To(void (T::*method)(P...)) {
    return [method](PacketReader& in) {
        const Ref<T> owner = Owner<T>();
        if (!owner) return;  // it isn't there yet, or not any more
        if constexpr (sizeof...(P) == 0)
            (*owner.*method)();
        else
            (*owner.*method)(in);
    };
}

class MessageTable {
public:
    struct Kind {
        Kind(int kind = 0, int firstField = -1) : kind(kind), firstField(firstField) {}
        int kind;
        int firstField;
    };
    struct Row {
        uint8_t type;
        Kind kind;
        MessageHandler handler;
        bool also = false;
        size_t next = 0;  // the following row for the same message
    };

    // Joins lists of rows. Throws std::logic_error for two rows of one message, unless one says kAlso.
    explicit MessageTable(std::initializer_list<std::vector<Row>> lists);

    // Hands a message to its handlers. What one of them throws is logged and costs only that one; a message
    // that nobody handles is ignored.
    void Deliver(PacketReader& message) const;

private:
    std::vector<Row> m_rows;
    std::array<std::array<uint16_t, kAnyKind + 1>, 256> m_first{};  // row by type and kind; 0 is none
};

using MessageRows = std::vector<MessageTable::Row>;
