#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zlib.h>

#include <filesystem>

#include "engine/core/Allowance.h"
#include "engine/core/Log.h"
#include "engine/resource/Content.h"
#include "engine/resource/Files.h"
#include "engine/resource/LastRead.h"

namespace fs = std::filesystem;

namespace {

constexpr uint64_t kLargestArchive = 256ull << 20;  // unpacked
constexpr size_t kMostEntries = 20000;
constexpr size_t kLongestName = 1000;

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
    std::optional<Bytes> Read(size_t index) const override {
        return Files::Read((root / names[index]).string());
    }

    fs::path root;
};

// A zip archive. One that is made to do harm keeps libzip busy for hours; here the length of the file limits
// all steps.
struct ZipStore final : FileStore {
    enum Packing { kStored = 0, kDeflated = 8 };
    struct Entry {  // in the order of the directory
        uint64_t packing, checksum, packedSize, size, start;
    };

    // Answers what is wrong.
    const char* ReadDirectory() {
        uint64_t packedLeft = archive.size(), left = kLargestArchive;
        for (auto [at, end] = FindDirectory(); at < end;) {
            if (Part(at, 4) != "PK\1\2") return "its directory is damaged";
            const size_t name = at + 46, extra = name + Number(at + 28, 2),
                         comment = extra + Number(at + 30, 2);
            Entry entry{Number(at + 10, 2), Number(at + 16, 4), Number(at + 20, 4), Number(at + 24, 4),
                        Number(at + 42, 4)};
            // Numbers that need more bytes stand in the extra field 1, in this order.
            size_t field = extra;
            while (field < comment && Number(field, 2) != 1) field += 4 + Number(field + 2, 2);
            for (uint64_t* number : {&entry.size, &entry.packedSize, &entry.start})
                if (*number == 0xFFFFFFFF) *number = Number(std::exchange(field, field + 8) + 4, 8);

            if (entries.size() == kMostEntries || extra - name > kLongestName || entry.size > left)
                return "too large";
            if (entry.packing != kStored && entry.packing != kDeflated) return "it isn't packed with deflate";
            if (entry.packedSize > packedLeft) return "its files share their bytes";
            left -= entry.size;
            packedLeft -= entry.packedSize;
            names.emplace_back(Part(name, extra - name));
            entries.push_back(entry);
            at = comment + Number(at + 32, 2);
        }
        return entries.empty() ? "it has no directory" : nullptr;
    }

    // Where it begins and ends. The last end record tells; a comment that looks like one leads nowhere.
    std::pair<size_t, size_t> FindDirectory() const {
        for (size_t end = archive.size(); (end = archive.substr(0, end).rfind("PK\5\6")) != archive.npos;) {
            const bool isLarge = Part(end - 20, 4) == "PK\6\7";
            const size_t record = isLarge ? Number(end - 12, 8) + 40 : end + 12, width = isLarge ? 8 : 4,
                         start = Number(record + width, width);
            if (Part(start, 4) == "PK\1\2") return {start, start + Number(record, width)};
        }
        return {};
    }

    std::optional<Bytes> Read(size_t index) const override {
        const Entry& entry = entries[index];
        // Its name and extra fields come first again, and these may be others than in the directory.
        const size_t head = 30 + Number(entry.start + 26, 2) + Number(entry.start + 28, 2);
        const std::string_view packed = Part(entry.start + head, entry.packedSize);
        Allowance::Spend(16 * packed.size());  // for the time, since they may stand for nothing
        Bytes content(entry.size);
        if (entry.packing == kDeflated) {
            z_stream stream{};
            stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
            stream.avail_in = static_cast<uInt>(packed.size());
            stream.next_out = content.data();
            stream.avail_out = static_cast<uInt>(content.size());
            if (inflateInit2(&stream, -MAX_WBITS) == Z_OK) inflate(&stream, Z_FINISH);
            inflateEnd(&stream);
        } else {
            std::ranges::copy(packed.substr(0, content.size()), content.begin());
        }
        if (crc32_z(0, content.data(), content.size()) != entry.checksum) return std::nullopt;
        return content;
    }

    // What the archive has there, at most so many bytes.
    std::string_view Part(size_t at, size_t length) const {
        return archive.substr(std::min(at, archive.size()), length);
    }
    uint64_t Number(size_t at, size_t length) const {
        uint64_t number = 0;
        Part(at, length).copy(reinterpret_cast<char*>(&number), length);
        return number;
    }

    std::string_view archive;
    std::shared_ptr<const void> owner;  // of its bytes
    std::vector<Entry> entries;
};

std::unique_ptr<FileStore> OpenZip(const void* bytes, size_t size, std::shared_ptr<const void> owner,
                                   const std::string& place) {
    auto store = std::make_unique<ZipStore>();
    store->archive = {static_cast<const char*>(bytes), size};
    store->owner = std::move(owner);
    const char* fault = store->ReadDirectory();
    if (fault) Log::Error(place, "is no bundle: {}", fault);
    return fault ? nullptr : std::move(store);
}

}  // namespace

std::unique_ptr<FileStore> FileStore::Folder(const std::string& path) {
    return std::make_unique<FolderStore>(path);
}

std::unique_ptr<FileStore> FileStore::Zip(Bytes archive, const std::string& place) {
    const auto bytes = std::make_shared<const Bytes>(std::move(archive));
    return OpenZip(bytes->data(), bytes->size(), bytes, place);
}

// Keeps no file open, for thousands of bundles may live at once. The memory is the system's, which takes it
// back when it needs some; reading into memory of our own takes longer when that is fresh. A file that is
// replaced or removed meanwhile stays as it was, and nobody writes into one.
std::unique_ptr<FileStore> FileStore::ZipFile(const std::string& path, uint32_t checksum) {
    LastRead::Note(path);
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    struct stat about{};
    const size_t size = fstat(file, &about) == 0 ? size_t(about.st_size) : 0;
    constexpr int kAtOnce = MAP_PRIVATE | MAP_POPULATE;  // faster than page by page
    void* const bytes = mmap(nullptr, size, PROT_READ, kAtOnce, file, 0);
    if (file >= 0) close(file);
    if (bytes == MAP_FAILED) {
        Log::Error(path, "is no bundle: it is empty, or can't be read");
        return nullptr;
    }
    const std::shared_ptr<const void> owner(bytes, [size](void* all) { munmap(all, size); });
    if (checksum && crc32_z(0, static_cast<const Bytef*>(bytes), size) != checksum) {
        Log::Info(path, "is another file than the listed one");
        return nullptr;
    }
    return OpenZip(bytes, size, owner, path);
}
