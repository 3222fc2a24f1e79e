#include <zip.h>

#include <filesystem>

#include "engine/core/Log.h"
#include "engine/resource/Content.h"
#include "engine/resource/Files.h"

namespace fs = std::filesystem;

namespace {

constexpr uint64_t kLargestArchive = 256ull << 20;  // unpacked
constexpr zip_int64_t kMostEntries = 20000;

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
    std::optional<Bytes> Read(size_t index) const override {
        return Files::Read((root / names[index]).string());
    }

    fs::path root;
    std::vector<std::string> names;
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
        const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(zip_fopen_index(archive, index, 0),
                                                                      zip_fclose);
        if (!file) return std::nullopt;
        const uint64_t most = SizeOf(index);  // which the directory may claim wrongly
        Bytes content;
        content.reserve(most);
        uint8_t part[65536];
        zip_int64_t got = 0;
        while ((got = zip_fread(file.get(), part, sizeof part)) > 0) {
            content.insert(content.end(), part, part + got);
            if (content.size() > most) return std::nullopt;
        }
        if (got < 0) return std::nullopt;
        return content;
    }

    uint64_t SizeOf(size_t index) const {
        zip_stat_t entry;
        const bool known = zip_stat_index(archive, index, 0, &entry) == 0 && (entry.valid & ZIP_STAT_SIZE);
        return known ? entry.size : 0;
    }
    // A small archive may hold terabytes, and somebody reads all of it.
    bool IsTooLarge() const {
        const zip_int64_t count = zip_get_num_entries(archive, 0);
        uint64_t left = kLargestArchive;
        for (zip_int64_t i = 0; i < count && i < kMostEntries; ++i) {
            const uint64_t size = SizeOf(static_cast<size_t>(i));
            if (size > left) return true;
            left -= size;
        }
        return count > kMostEntries;
    }

    Bytes bytes;  // that the archive reads from
    zip_t* archive = nullptr;
};

std::unique_ptr<FileStore> Checked(std::unique_ptr<ZipStore> store, zip_error_t& error,
                                   const std::string& place) {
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
    auto store = std::make_unique<ZipStore>();
    store->bytes = std::move(archive);
    zip_error_t error;
    zip_error_init(&error);
    zip_source_t* source = zip_source_buffer_create(store->bytes.data(), store->bytes.size(), 0, &error);
    if (source) store->archive = zip_open_from_source(source, ZIP_RDONLY, &error);
    if (source && !store->archive) zip_source_free(source);
    return Checked(std::move(store), error, place);
}

std::unique_ptr<FileStore> FileStore::ZipFile(const std::string& path) {
    auto store = std::make_unique<ZipStore>();
    int code = 0;
    store->archive = zip_open(path.c_str(), ZIP_RDONLY | ZIP_CHECKCONS, &code);
    zip_error_t error;
    zip_error_init_with_code(&error, code);
    return Checked(std::move(store), error, path);
}
