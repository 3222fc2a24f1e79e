#pragma once
// Records that travel as one block of bytes: their fields in order, without gaps, little-endian. A record
// names its fields once:
//
//   struct rThing {
//       uint16_t ID = 0;
//       std::array<uint8_t, 6> Quant{};
//       auto Fields() { return std::tie(ID, Quant); }
//   };
#include <array>
#include <bit>
#include <cstdint>
#include <cstring>
#include <span>
#include <stdexcept>
#include <tuple>
#include <utility>

#include "client/base/types/PacketText.h"

static_assert(std::endian::native == std::endian::little);

namespace g_Func {

namespace detail {

// Calls step(field) for each number in the record.
template <class T, class Step>
constexpr void ForEachNumber(T& field, Step& step) {
    if constexpr (requires { field.Fields(); })
        std::apply([&](auto&... fields) { (ForEachNumber(fields, step), ...); }, field.Fields());
    else if constexpr (requires { std::tuple_size<T>::value; })
        for (auto& element : field) ForEachNumber(element, step);
    else
        step(field);
}

}  // namespace detail

// In bytes.
template <class T>
size_t RecordSize() {
    static const size_t size = [] {
        size_t sum = 0;
        T record;
        auto add = [&sum](auto& number) { sum += sizeof number; };
        detail::ForEachNumber(record, add);
        return sum;
    }();
    return size;
}

// Throws when fewer bytes follow the start than the record takes.
template <class T>
T ByteAryToStruct(std::span<const uint8_t> bytes, size_t start = 0) {
    if (start > bytes.size() || bytes.size() - start < RecordSize<T>())
        throw std::out_of_range("too few bytes for a record");
    T record;
    const uint8_t* at = bytes.data() + start;
    auto read = [&at](auto& number) {
        std::memcpy(&number, at, sizeof number);
        at += sizeof number;
    };
    detail::ForEachNumber(record, read);
    return record;
}

// The same, and moves the start behind the record.
template <class T>
T PosByteAryToStruct(std::span<const uint8_t> bytes, size_t& start) {
    const size_t from = std::exchange(start, start + RecordSize<T>());
    return ByteAryToStruct<T>(bytes, from);
}

template <class T>
PacketText StructToByteAry(T record) {
    PacketText packet;
    auto write = [&packet](auto& number) {
        packet.bytes.append(reinterpret_cast<const char*>(&number), sizeof number);
    };
    detail::ForEachNumber(record, write);
    return packet;
}

}  // namespace g_Func
