#pragma once
// How messages travel in the byte stream: marker, body length,
// body, and all of it scrambled with one key byte.
#include <cstdint>
#include <string>
#include <string_view>

#include "client/base/types/PacketText.h"

void Scramble(char* bytes, size_t count, uint8_t key);  // the same once more takes it back

// A message with its header, not yet scrambled. Throws std::length_error when it is too long for one.
std::string Frame(const PacketText& body);

// Cuts received bytes back into messages, however they were split on the way. After bytes that make no sense
// it goes on at the next marker.
class FrameReader {
public:
    void Add(const char* bytes, size_t count, uint8_t key);
    bool Ready();                 // a whole message is waiting
    bool Next(PacketText& body);  // takes the oldest one
    size_t Waiting() const { return m_bytes.size() - m_start; }

private:
    std::string_view Rest() const { return std::string_view(m_bytes).substr(m_start); }
    void FindMarker();

    std::string m_bytes;
    size_t m_start = 0;  // what is before has been handed out
    bool m_lost = false;
};
