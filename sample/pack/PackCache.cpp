/*
 * Keeps what slow jobs have made in a folder, one CBOR file for each key. Get takes a lock for the
 * key before it looks, so of several processes that want the same, one works and the others then
 * find its file. Whatever can't be read as such a file is made anew.
 */
#include "sample/pack/PackCache.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/file.h>
#include <unistd.h>

#include <chrono>
#include <nlohmann/json.hpp>

#include "engine/resource/Files.h"

namespace fs = std::filesystem;

namespace {

constexpr std::chrono::milliseconds kWorthKeeping{100};
constexpr std::chrono::days kKeptFor{14};

class Lock {
public:
    explicit Lock(const std::string& file) : m_file(open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600)) {
        flock(m_file, LOCK_EX);  // without it the work is only done twice
    }
    // A copy would close the same descriptor twice; closing it is also what gives the lock back.
    Lock(const Lock&) = delete;
    ~Lock() { close(m_file); }

private:
    int m_file;
};

std::optional<Packer::Output> Read(const std::string& file) {
    // Damaged or empty data gives a discarded value instead of an exception, and that is no
    // object.
    const auto kept = nlohmann::json::from_cbor(Files::Read(file).value_or(Packer::Bytes()), true, false);
    if (!kept.is_object()) return std::nullopt;
    Packer::Output output;
    for (const auto& [name, bytes] : kept.items()) output[name] = bytes.get_binary();
    return output;
}

void Write(const std::string& file, const Packer::Output& output) {
    auto kept = nlohmann::json::object();
    for (const auto& [name, bytes] : output) kept[name] = nlohmann::json::binary(bytes);
    Files::Write(file, nlohmann::json::to_cbor(kept));
}

}  // namespace

Packer::Output PackCache::Get(const fs::path& folder, uint64_t key,
                              const std::function<Packer::Output()>& make) {
    const std::string file = folder / fmt::format("{:016x}", key);
    std::error_code ignored;
    fs::create_directories(folder, ignored);
    const Lock lock(file + ".lock");
    if (auto kept = Read(file)) return std::move(*kept);
    const auto start = std::chrono::steady_clock::now();
    auto output = make();
    if (std::chrono::steady_clock::now() - start > kWorthKeeping) Write(file, output);
    fs::remove(file + ".lock", ignored);
    return output;
}

void PackCache::DropOld(const fs::path& folder) {
    std::error_code ignored;
    // Age counts from the writing; being read doesn't make a file younger.
    for (const auto& entry : fs::directory_iterator(folder, ignored))
        if (entry.last_write_time(ignored) < fs::file_time_type::clock::now() - kKeptFor)
            fs::remove(entry, ignored);
}
