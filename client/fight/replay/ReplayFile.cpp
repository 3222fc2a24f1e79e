/*
 * Turns a character's recorded fights into the bytes of one file and back. The file is a fixed
 * head, a CRC-32 and then the fights one after another, with no count of them: Decode reads until
 * the bytes run out. It gives back the whole list or nothing, and Load renames a file that Decode
 * refuses. Encode and ReadFight must name the same fields in the same order and widths, or what
 * was saved can't be read back.
 */
#include "client/fight/replay/ReplayFile.h"

#include <zlib.h>

#include <algorithm>
#include <cmath>
#include <filesystem>

#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "engine/core/Log.h"
#include "engine/resource/Files.h"

namespace {

constexpr std::string_view kHead{"FIGHTS\1\0", 8};  // with the version
constexpr size_t kChecksum = 4;
constexpr uintmax_t kLargestFile = 64 << 20;
constexpr double kLongestPause = 60;  // seconds; a round's choosing takes half of it

uint32_t Checksum(std::string_view bytes) {
    return static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

// Each length is checked before the reads that rely on it. The 11 bytes are the flag (1), the time
// (8) and the count (2); the 6 are the pause (4) and the length (2).
bool ReadFight(PacketReader& in, CFightReviewData& fight) {
    constexpr size_t kFightHead = 11, kMessageHead = 6;
    if (in.Left() < kFightHead) return false;
    fight.SaveStatus = in.Read<bool>();
    fight.Time = in.Read<double>();
    const size_t messages = in.Read<uint16_t>();
    if (!std::isfinite(fight.Time) || messages > ReplayFile::kMostMessages) return false;
    while (fight.strPackets.size() < messages) {
        if (in.Left() < kMessageHead) return false;
        // Pauses are stored in milliseconds: 2500 becomes 2.5 seconds. One above the limit is cut
        // to 60 and doesn't make the file unreadable.
        const double pause = std::min(in.Read<uint32_t>() / 1000.0, kLongestPause);
        const size_t length = in.Read<uint16_t>();
        if (length > in.Left()) return false;
        fight.strPackets.push_back({static_cast<float>(pause), in.ReadBytes(length)});
    }
    return true;
}

}  // namespace

std::string ReplayFile::Encode(const std::vector<CFightReviewData>& fights) {
    PacketWriter out;
    for (const CFightReviewData& fight : fights) {
        out.Write<bool>(fight.SaveStatus).Write<double>(fight.Time).Write<uint16_t>(fight.strPackets.size());
        for (const auto& [seconds, message] : fight.strPackets)
            out.Write<uint32_t>(std::lround(seconds * 1000))
                .Write<uint16_t>(message.bytes.size())
                .WriteBytes(message);
    }
    const PacketText& body = out;
    const PacketText checksum = PacketWriter().Write<uint32_t>(Checksum(body.bytes));
    return std::string(kHead) + checksum.bytes + body.bytes;
}

std::optional<std::vector<CFightReviewData>> ReplayFile::Decode(std::string_view file) {
    if (!file.starts_with(kHead) || file.size() < kHead.size() + kChecksum) return {};
    file.remove_prefix(kHead.size());
    PacketReader in(PacketText{std::string(file)});
    // The head is already cut off, so what follows the four bytes of the checksum is exactly the
    // body that Encode summed.
    if (in.Read<uint32_t>() != Checksum(file.substr(kChecksum))) return {};
    std::vector<CFightReviewData> fights;
    while (!in.AtEnd())
        if (!ReadFight(in, fights.emplace_back())) return {};
    return fights;
}

std::vector<CFightReviewData> ReplayFile::Load(const std::string& path) {
    if (!Files::Exists(path)) return {};
    std::error_code error;
    // If the size can't be told, file_size gives the largest number there is, so the file counts
    // as too large and is put aside, too.
    if (std::filesystem::file_size(path, error) <= kLargestFile)
        if (auto fights = Decode(Files::ReadText(path).value_or(""))) return std::move(*fights);
    std::string aside = path + ".unreadable";
    // Goes on to ".unreadable2", ".unreadable3" and so on, so that a file put aside earlier isn't
    // overwritten.
    for (int number = 2; Files::Exists(aside); ++number)
        aside = path + ".unreadable" + std::to_string(number);
    std::filesystem::rename(path, aside, error);
    Log::Warning("replays", "{} can't be read; {}", path, error ? error.message() : "it is kept as " + aside);
    return {};
}
