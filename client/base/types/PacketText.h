#pragma once
// Bytes from or for the server. They are a type of their own because text inside them is Big5 or UTF-16,
// while ours is UTF-8: only the text codecs turn one into the other.
#include <compare>
#include <cstdint>
#include <span>
#include <string>

struct PacketText {
    std::string bytes;

    PacketText& operator+=(const PacketText& more) {
        bytes += more.bytes;
        return *this;
    }
    friend PacketText operator+(PacketText first, const PacketText& second) { return first += second; }
    auto operator<=>(const PacketText&) const = default;
    operator std::span<const uint8_t>() const {
        return {reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()};
    }
};
