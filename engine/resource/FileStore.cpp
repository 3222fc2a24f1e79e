#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zip.h>

#include <cstring>
#include <filesystem>

#include "engine/core/Log.h"
#include "engine/resource/Content.h"
#include "engine/resource/Files.h"
#include "engine/resource/LastRead.h"

namespace fs = std::filesystem;

namespace {

constexpr uint64_t kLargestArchive = 256ull << 20;  // unpacked
constexpr zip_int64_t kMostEntries = 20000;
constexpr size_t kLongestName = 1000;
// Bytes. Small files are read faster than they are mapped; large ones take less memory when mapped.
constexpr uint64_t kLargeFile = 4 << 20;

struct FolderStore final : FileStore {
    explicit FolderStore(const std::string& path) : root(path) {
        std::error_code error;
        for (auto at = fs::recursive_directory_iterator(root, error);
             !error && at != fs::recursive_directory_iterator(); at.increment(error))
            if (std::error_code unknown; at->is_regular_file(unknown))
                names.push_back(at->path().lexically_relative(root).generic_string());
        if (error) Log::Error(path, "{}", error.message());
        std::sort(names.begin(), names.end());
    }
    std::vector<std::string> Names() const override { return names; }
    uint64_t Size(size_t index) const override {
        std::error_code unknown;
        const uint64_t size = fs::file_size(root / names[index], unknown);
        return unknown ? 0 : size;
    }
    std::optional<Bytes> Read(size_t index) const override {
        return Files::Read((root / names[index]).string());
    }

    fs::path root;
    std::vector<std::string> names;
};

// The bytes of a large file. The memory is the system's, which takes it back when it needs some. A file that
// is replaced or removed meanwhile stays as it was.
class MappedFile {
public:
    explicit MappedFile(const std::string& path) {
        const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
        struct stat about {};
        if (file >= 0 && fstat(file, &about) == 0 && about.st_size > 0) {
            constexpr int kAtOnce = MAP_PRIVATE | MAP_POPULATE;  // faster than page by page
            void* bytes = mmap(nullptr, size_t(about.st_size), PROT_READ, kAtOnce, file, 0);
            if (bytes != MAP_FAILED) m_bytes = {static_cast<const uint8_t*>(bytes), size_t(about.st_size)};
        }
        if (file >= 0) close(file);
    }
    ~MappedFile() {
        if (!m_bytes.empty()) munmap(const_cast<uint8_t*>(m_bytes.data()), m_bytes.size());
    }
    MappedFile(const MappedFile&) = delete;
    std::span<const uint8_t> Get() const { return m_bytes; }

private:
    std::span<const uint8_t> m_bytes;
};

struct ZipStore final : FileStore {
    ~ZipStore() override { zip_discard(archive); }

    std::vector<std::string> Names() const override {
        std::vector<std::string> names;
        for (zip_int64_t i = 0; i < zip_get_num_entries(archive, 0); ++i) {
            const char* name = zip_get_name(archive, i, 0);
            names.emplace_back(name ? name : "");
        }
        return names;
    }

    std::optional<Bytes> Read(size_t index) const override {
        Bytes content;
        content.reserve(Size(index));
        if (!Unpack(index, [&](auto part) { content.insert(content.end(), part.begin(), part.end()); }))
            return std::nullopt;
        return content;
    }
    bool IsWhole(size_t index) const override {
        return Unpack(index, [](auto) {});
    }

    bool Unpack(size_t index, auto take) const {
        const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(zip_fopen_index(archive, index, 0),
                                                                      zip_fclose);
        if (!file) return false;
        uint64_t left = Size(index);  // which the directory may claim wrongly
        std::array<uint8_t, 65536> part;
        zip_int64_t got = 0;
        while ((got = zip_fread(file.get(), part.data(), part.size())) > 0) {
            if (uint64_t(got) > left) return false;
            left -= uint64_t(got);
            take(std::span(part).first(size_t(got)));
        }
        return got == 0;
    }

    uint64_t Size(size_t index) const override {
        zip_stat_t entry;
        const bool known = zip_stat_index(archive, index, 0, &entry) == 0 && (entry.valid & ZIP_STAT_SIZE);
        return known ? entry.size : 0;
    }
    // A small archive may hold terabytes, and somebody reads all of it.
    bool IsTooLarge() const {
        const zip_int64_t count = zip_get_num_entries(archive, 0);
        uint64_t left = kLargestArchive;
        for (zip_int64_t i = 0; i < count && i < kMostEntries; ++i) {
            const char* name = zip_get_name(archive, i, 0);
            if (name && std::strlen(name) > kLongestName) return true;
            const uint64_t size = Size(static_cast<size_t>(i));
            if (size > left) return true;
            left -= size;
        }
        return count > kMostEntries;
    }

    zip_t* archive = nullptr;
    std::shared_ptr<const void> bytes;  // that it reads from
};

std::unique_ptr<FileStore> OpenZip(std::span<const uint8_t> bytes, std::shared_ptr<const void> owner,
                                   const std::string& place) {
    LastRead::Note(place);
    auto store = std::make_unique<ZipStore>();
    store->bytes = std::move(owner);
    zip_error_t error;
    zip_error_init(&error);
    zip_source_t* source = zip_source_buffer_create(bytes.data(), bytes.size(), 0, &error);
    if (source) store->archive = zip_open_from_source(source, ZIP_RDONLY, &error);
    if (source && !store->archive) zip_source_free(source);
    // An empty file counts as an empty archive, but somebody wanted to find something here.
    const char* fault = nullptr;
    if (!store->archive)
        fault = zip_error_strerror(&error);
    else if (zip_get_num_entries(store->archive, 0) == 0)
        fault = "empty";
    else if (store->IsTooLarge())
        fault = "too large";
    if (fault) Log::Error(place, "is no bundle: {}", fault);
    zip_error_fini(&error);
    return fault ? nullptr : std::move(store);
}

}  // namespace

std::unique_ptr<FileStore> FileStore::Folder(const std::string& path) {
    return std::make_unique<FolderStore>(path);
}

std::unique_ptr<FileStore> FileStore::Zip(Bytes archive, const std::string& place) {
    const auto bytes = std::make_shared<const Bytes>(std::move(archive));
    return OpenZip(*bytes, bytes, place);
}

// Keeps no file open, for thousands of bundles may live at once.
std::unique_ptr<FileStore> FileStore::ZipFile(const std::string& path) {
    std::error_code unknown;
    if (fs::file_size(path, unknown) < kLargeFile)
        if (auto bytes = Files::Read(path)) return Zip(std::move(*bytes), path);
    const auto file = std::make_shared<const MappedFile>(path);
    if (file->Get().empty()) {
        Log::Error(path, "is no bundle: it is empty, or can't be read");
        return nullptr;
    }
    return OpenZip(file->Get(), file, path);
}
