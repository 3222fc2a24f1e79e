#pragma once
// Reads the fields of a message in order. What a short message lacks reads as zero or as no text, and the
// position then stands at its end: a loop `while (!in.AtEnd())` always ends.
#include <algorithm>
#include <bit>
#include <concepts>
#include <cstdint>

#include "client/base/types/PacketText.h"

// What a field may be. Numbers are little-endian; a float travels as a double.
template <class T>
concept PacketField =
    std::same_as<T, uint8_t> || std::same_as<T, uint16_t> || std::same_as<T, int32_t> ||
    std::same_as<T, uint32_t> || std::same_as<T, bool> || std::same_as<T, float> || std::same_as<T, double>;

class PacketReader {
public:
    explicit PacketReader(PacketText text) : m_text(std::move(text)) {}

    // Of a whole message: its first two bytes, wherever the reading stands.
    uint8_t Type() const { return ByteAt(0); }
    uint8_t Kind() const { return ByteAt(1); }
    const PacketText& Whole() const { return m_text; }

    template <PacketField T>
    T Read() {
        if constexpr (std::same_as<T, bool>)
            return Number<1>() == 1;
        else if constexpr (std::same_as<T, float>)
            return static_cast<float>(Read<double>());
        else if constexpr (std::same_as<T, double>)
            return std::bit_cast<double>(Number<8>());
        else
            return static_cast<T>(Number<sizeof(T)>());
    }
    PacketText ReadBytes(size_t count) {
        PacketText read{m_text.bytes.substr(m_at, count)};
        Skip(count);
        return read;
    }
    PacketText ReadText() { return ReadBytes(Read<uint8_t>()); }  // a length byte, then as many bytes
    PacketText ReadRest() { return ReadBytes(Left()); }

    void Seek(size_t position) { m_at = std::min(position, m_text.bytes.size()); }
    void Skip(size_t count) { m_at += std::min(count, Left()); }
    size_t Left() const { return m_text.bytes.size() - m_at; }
    bool AtEnd() const { return Left() == 0; }

private:
    uint8_t ByteAt(size_t at) const {
        return at < m_text.bytes.size() ? static_cast<uint8_t>(m_text.bytes[at]) : 0;
    }
    template <size_t Width>
    uint64_t Number() {
        uint64_t value = 0;
        if (Left() >= Width)
            for (size_t i = 0; i < Width; ++i) value |= uint64_t{ByteAt(m_at + i)} << (8 * i);
        Skip(Width);
        return value;
    }

    PacketText m_text;
    size_t m_at = 0;
};
