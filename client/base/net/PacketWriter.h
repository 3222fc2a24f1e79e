#pragma once
// Builds a message field by field, as PacketReader reads it:
//
//   PacketWriter().Write<uint8_t>(slot).Write<int32_t>(price, amount).WriteText(name)
//
// A value that its field can't hold throws std::out_of_range,
// so that no message says something else than was meant.
#include <type_traits>

#include "client/base/net/PacketReader.h"
#include "client/base/types/Numbers.h"

class PacketWriter {
public:
    template <PacketField T, class... V>
    PacketWriter& Write(V... values) {
        (Put<T>(values), ...);
        return *this;
    }
    PacketWriter& WriteBytes(const PacketText& bytes) {
        m_text += bytes;
        return *this;
    }
    PacketWriter& WriteText(const PacketText& text) {  // a length byte, then the bytes
        return Write<uint8_t>(text.bytes.size()).WriteBytes(text);
    }

    operator const PacketText&() const { return m_text; }

private:
    template <PacketField T, class V>
    void Put(V value) {
        if constexpr (std::is_enum_v<V>)
            Put<T>(static_cast<std::underlying_type_t<V>>(value));
        else if constexpr (std::same_as<T, bool>)
            Number<1>(value ? 1 : 0);
        else if constexpr (std::floating_point<T>)
            Number<8>(std::bit_cast<uint64_t>(double{static_cast<T>(value)}));
        else
            Number<sizeof(T)>(static_cast<uint64_t>(Narrow<T>(value)));
    }
    template <size_t Width>
    void Number(uint64_t value) {
        for (size_t i = 0; i < Width; ++i) m_text.bytes += static_cast<char>(value >> (8 * i));
    }

    PacketText m_text;
};
