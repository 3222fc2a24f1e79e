/*
 * Packs bodies into frames and cuts received bytes back into bodies. FrameReader unscrambles each
 * chunk as it is added, keeps everything in one buffer and moves a start offset past what is used
 * up. Before a header is read, that offset is brought to a marker. Frame leaves scrambling to its
 * caller.
 */
#include "client/base/net/Frames.h"

#include <stdexcept>
#include <utility>

#include "client/base/net/PacketWriter.h"
#include "engine/core/Log.h"

namespace {

constexpr std::string_view kMarker = "\xBD\xC6";  // "複" in Big5
constexpr size_t kHeader = 4;
constexpr size_t kMaxBody = 0xFFFF;

// Low byte first: 2C 01 gives 0x2C + 1 * 256 = 300. The frame must hold a whole header.
size_t BodyLength(std::string_view frame) {
    return static_cast<uint8_t>(frame[2]) | static_cast<size_t>(static_cast<uint8_t>(frame[3])) << 8;
}

}  // namespace

void Scramble(char* bytes, size_t count, uint8_t key) {
    for (size_t i = 0; i < count; ++i) bytes[i] = static_cast<char>(bytes[i] ^ key);
}

std::string Frame(const PacketText& body) {
    if (body.bytes.size() > kMaxBody)
        throw std::length_error(fmt::format("a message of {} bytes is too long to send", body.bytes.size()));
    const PacketText header =
        PacketWriter().WriteBytes({std::string(kMarker)}).Write<uint16_t>(body.bytes.size());
    return header.bytes + body.bytes;
}

void FrameReader::Add(const char* bytes, size_t count, uint8_t key) {
    m_bytes.erase(0, m_start);
    m_start = 0;
    m_bytes.append(bytes, count);
    // Only the new tail, since a second XOR would scramble the older bytes again.
    Scramble(m_bytes.data() + m_bytes.size() - count, count, key);
}

bool FrameReader::Ready() {
    while (true) {
        FindMarker();
        if (Waiting() < kHeader) return false;
        if (const size_t length = BodyLength(Rest())) return Waiting() - kHeader >= length;
        m_start += kHeader;  // a frame without a body says nothing
    }
}

bool FrameReader::Next(PacketText& body) {
    if (!Ready()) return false;
    const size_t length = BodyLength(Rest());
    body.bytes.assign(m_bytes, m_start + kHeader, length);
    m_start += kHeader + length;
    m_lost = false;
    return true;
}

void FrameReader::FindMarker() {
    const std::string_view rest = Rest();
    if (rest.size() < kMarker.size() || rest.starts_with(kMarker)) return;
    if (!std::exchange(m_lost, true))
        Log::Error("FrameReader", "bytes without a marker; going on at the next one");
    // Without a marker all is dropped but a last byte that may be half of one, whose other half
    // comes with the next Add.
    const size_t next = rest.find(kMarker);
    if (next != rest.npos)
        m_start += next;
    else
        m_start += rest.size() - (rest.back() == kMarker[0] ? 1 : 0);
}
