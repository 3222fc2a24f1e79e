#include "engine/resource/Files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <sys/statvfs.h>
#include <unistd.h>
#include <zip.h>

#include <array>
#include <atomic>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <future>
#include <thread>

#include "engine/core/Log.h"

namespace fs = std::filesystem;

namespace {

constexpr const char* kProgram = "world-client";
constexpr uint64_t kBlock = 4096;   // what the disk gives to the smallest file
constexpr uint64_t kShare = 16384;  // of the disk for each file that it can hold, as it is usually made
constexpr const char* kTooMuch = "exceeds the limit of what may be unpacked";
std::string g_data, g_cache;

std::string UserFolder(const char* variable, const char* belowHome) {
    const char* set = std::getenv(variable);
    if (set && *set == '/') return std::string(set) + "/" + kProgram;
    const char* home = std::getenv("HOME");
    const fs::path base = home && *home ? fs::path(home) / belowHome : fs::temp_directory_path();
    return (base / kProgram).string();
}

std::span<const uint8_t> AsBytes(std::string_view text) {
    return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

bool WriteAll(int file, std::span<const uint8_t> bytes) {
    while (!bytes.empty()) {
        const ssize_t written = write(file, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) return false;
        bytes = bytes.subspan(static_cast<size_t>(written));
    }
    return true;
}

template <class Container>
std::optional<Container> ReadWhole(const std::string& path) {
    std::error_code error;
    if (!fs::is_regular_file(path, error)) return std::nullopt;
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    if (!file) return std::nullopt;
    Container content(static_cast<size_t>(file.tellg()), {});
    file.seekg(0);
    file.read(reinterpret_cast<char*>(content.data()), static_cast<std::streamsize>(content.size()));
    if (!file) return std::nullopt;
    return content;
}

}  // namespace

std::string Files::DataFolder() {
    return g_data.empty() ? UserFolder("XDG_DATA_HOME", ".local/share") : g_data;
}
std::string Files::CacheFolder() {
    return g_cache.empty() ? UserFolder("XDG_CACHE_HOME", ".cache") : g_cache;
}

void Files::SetFolders(std::string data, std::string cache) {
    g_data = std::move(data);
    g_cache = std::move(cache);
}

std::optional<Bytes> Files::Read(const std::string& path) { return ReadWhole<Bytes>(path); }
std::optional<std::string> Files::ReadText(const std::string& path) { return ReadWhole<std::string>(path); }

bool Files::Write(const std::string& path, std::string_view text, Readers readers) {
    return Write(path, AsBytes(text), readers);
}

bool Files::Write(const std::string& path, std::span<const uint8_t> bytes, Readers readers) {
    std::error_code error;
    const fs::path folder = fs::path(path).parent_path();
    if (!folder.empty()) fs::create_directories(folder, error);
    std::string temporary = path + ".XXXXXX";
    const int file = mkstemp(temporary.data());
    if (file < 0) {
        Log::Error(path, "can't be written: {}", std::strerror(errno));
        return false;
    }
    // On disk before it takes the place of the old file, or a power cut could leave an empty one.
    bool good = WriteAll(file, bytes) && fsync(file) == 0;
    if (readers == Readers::Everybody) good = fchmod(file, 0644) == 0 && good;
    good = close(file) == 0 && good;
    good = good && std::rename(temporary.c_str(), path.c_str()) == 0;
    if (!good) {
        Log::Error(path, "can't be written: {}", std::strerror(errno));
        unlink(temporary.c_str());
    }
    return good;
}

// The folder is locked, since each write replaces the file. A drive without locks has to do without.
Files::Turn::Turn(const std::string& file) {
    const fs::path folder = fs::absolute(file).parent_path();
    std::error_code error;
    fs::create_directories(folder, error);
    m_folder = open(folder.c_str(), O_RDONLY | O_CLOEXEC);
    static std::atomic<bool> isStuck = false;  // a client that is stopped has it; one wait is enough
    const bool isFree = flock(m_folder, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
    if (isFree) isStuck = false;
    if (isFree || isStuck) return;
    // The system lets all have it in their order, but would wait for ever.
    const auto locked = std::make_shared<std::promise<void>>();
    std::thread([folder = m_folder, locked] {
        flock(folder, LOCK_EX);
        locked->set_value();
    }).detach();
    isStuck = locked->get_future().wait_for(std::chrono::seconds(2)) == std::future_status::timeout;
}
Files::Turn::~Turn() {
    if (m_folder >= 0) close(m_folder);
}

bool Files::Exists(const std::string& path) {
    std::error_code error;
    return fs::exists(path, error);
}

void Files::Remove(const std::string& path) {
    std::error_code error;
    fs::remove_all(path, error);
    if (error) Log::Warning(path, "can't be removed: {}", error.message());
}

uint64_t Files::FreeBytes(const std::string& folder) {
    struct statvfs disk;
    fs::path at = folder;
    while (statvfs(at.c_str(), &disk) != 0) {
        if (errno != ENOENT || at == ".") return UINT64_MAX;
        at = at.has_parent_path() ? at.parent_path() : ".";  // where the missing folder would lie
    }
    if (access(at.c_str(), W_OK) != 0) return 0;
    const uint64_t bytes = disk.f_blocks ? disk.f_bavail * disk.f_frsize : UINT64_MAX;
    // Small files use up their number first. A disk without such a limit tells none.
    return disk.f_files ? std::min<uint64_t>(disk.f_favail, bytes / kShare) * kShare : bytes;
}

bool Files::IsSafeName(std::string_view name) {
    if (name.empty() || name.front() == '/' || name.size() > 1024) return false;
    for (const char c : name)
        if (static_cast<unsigned char>(c) < 0x20 || c == '\\' || c == 0x7F) return false;
    for (size_t start = 0; start <= name.size();) {
        const size_t end = std::min(name.find('/', start), name.size());
        const auto part = name.substr(start, end - start);
        if (part == ".." || part.size() > 255) return false;
        start = end + 1;
    }
    return true;
}

bool Files::Unzip(const std::string& archive, const std::string& folder, std::string_view ending,
                  uint64_t& room, std::stop_token stop) {
    int code = 0;
    const std::unique_ptr<zip_t, decltype(&zip_discard)> zip(zip_open(archive.c_str(), ZIP_RDONLY, &code),
                                                             zip_discard);
    std::error_code error;
    const bool isEmpty = fs::file_size(archive, error) == 0;  // which the library takes for an empty archive
    fs::remove(archive, error);  // it stays open, and goes with the program however that ends
    if (stop.stop_requested()) return false;
    if (!zip || isEmpty) {
        Log::Error(archive, "is no readable archive");
        return false;
    }
    const auto refuse = [&](std::string_view entry, std::string_view why) {
        Log::Error(archive, "\"{}\" {}", entry, why);
        return false;
    };
    const zip_int64_t count = zip_get_num_entries(zip.get(), 0);
    for (zip_int64_t i = 0; i < count; ++i) {
        if (stop.stop_requested()) return false;
        const char* raw = zip_get_name(zip.get(), i, 0);
        std::string name = raw ? raw : "";
        std::ranges::replace(name, '\\', '/');  // some packers write folders so
        if (!IsSafeName(name)) return refuse(name, "would leave the folder");
        // Anything else could lie in the way of other files for ever, also a folder with this ending.
        if (!name.ends_with(ending) || name.find(ending) + ending.size() < name.size()) continue;
        const fs::path target = fs::path(folder) / name, parent = target.parent_path();
        // Empty files and folders take their room, too.
        uint64_t blocks = 1;
        for (fs::path at = parent; !at.empty() && !fs::exists(at, error); at = at.parent_path()) ++blocks;
        if (blocks > room / kBlock) return refuse(name, kTooMuch);
        room -= blocks * kBlock;
        fs::create_directories(parent, error);
        const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> entry(zip_fopen_index(zip.get(), i, 0),
                                                                       zip_fclose);
        if (!entry) return refuse(name, "can't be read");
        // Only a whole file bears its name. Another client may unpack the same one into the same folder.
        const fs::path part = fmt::format("{}.{}.part", target.string(), getpid());
        std::ofstream file(part, std::ios::binary | std::ios::trunc);
        // What the directory says about sizes isn't to be trusted, so the limit holds for what really comes.
        std::array<char, 65536> bytes;
        zip_int64_t got = 0;
        const char* fault = nullptr;
        do {  // also for an empty file, which takes its place on the disk, too
            got = zip_fread(entry.get(), bytes.data(), bytes.size());
            if (got < 0)
                fault = "is damaged";
            else if (static_cast<uint64_t>(got) > room)
                fault = kTooMuch;
            else if (FreeBytes(folder) < 2 * leftToOthers)
                fault = "has no room on the disk";
            else if (stop.stop_requested())
                fault = "isn't wanted any longer";
            else
                file.write(bytes.data(), got);
            if (!fault) room -= static_cast<uint64_t>(got);
        } while (file && !fault && got > 0);
        file.close();
        if (!fault && !file) fault = "can't be written";
        if (!fault) fs::rename(part, target, error);
        if (!fault && error) fault = "can't take its place";
        if (fault) {
            fs::remove(part, error);
            return !stop.stop_requested() && refuse(name, fault);
        }
    }
    return true;
}
