/*
 * Builds ZIP archives in memory and returns their bytes. One function leaves the work to libzip,
 * the other writes each record by hand, to get a layout with sizes behind the data and 64-bit
 * fields.
 */
#pragma once
// Makes archives for tests.
#include <zip.h>
#include <zlib.h>

#include <string>
#include <utility>
#include <vector>

inline std::string MakeZip(const std::vector<std::pair<std::string, std::string>>& entries) {
    zip_error_t error;
    zip_source_t* archive = zip_source_buffer_create(nullptr, 0, 0, &error);
    // Closing the archive gives up one reference to the source; this second one keeps the bytes
    // readable until the zip_source_free below.
    zip_source_keep(archive);
    zip_t* zip = zip_open_from_source(archive, ZIP_TRUNCATE, &error);
    for (const auto& [name, content] : entries)
        zip_file_add(zip, name.c_str(), zip_source_buffer(zip, content.data(), content.size(), 0), 0);
    // The entries' contents were lent, not copied, and are read here.
    zip_close(zip);
    zip_source_open(archive);
    zip_source_seek(archive, 0, SEEK_END);
    std::string bytes(static_cast<size_t>(zip_source_tell(archive)), '\0');
    zip_source_seek(archive, 0, SEEK_SET);
    zip_source_read(archive, bytes.data(), bytes.size());
    zip_source_close(archive);
    zip_source_free(archive);
    return bytes;
}

// One deflated file, as programs write it that learn its size last and have room for larger ones.
inline std::string MakeStreamedZip(const std::string& name, const std::string& text,
                                   const std::string& packed) {
    constexpr uint64_t kFollows = 0xFFFFFFFF;
    const uint64_t checksum = crc32_z(0, reinterpret_cast<const Bytef*>(text.data()), text.size());
    std::string zip;
    // Writes numbers lowest byte first: {2, 45} becomes 45, 0.
    const auto add = [&](const char* kind, std::initializer_list<std::pair<int, uint64_t>> numbers) {
        zip += kind;
        for (const auto& [bytes, number] : numbers)
            for (int i = 0; i < bytes; ++i) zip += static_cast<char>(number >> 8 * i);
    };
    // Flag 8 says that checksum and sizes follow the data, so they are zero here.
    add("PK\3\4", {{2, 45}, {2, 8}, {2, 8}, {8, 0}, {8, 0}, {2, name.size()}, {2, 0}});
    zip += name + packed;
    // \10 is octal for 8.
    add("PK\7\10", {{4, checksum}, {8, packed.size()}, {8, text.size()}});
    const size_t start = zip.size();
    add("PK\1\2", {{4, 45}, {2, 8}, {2, 8}, {4, 0}, {4, checksum}, {4, kFollows}, {4, kFollows}});
    add("", {{2, name.size()}, {2, 32}, {8, 0}, {2, 0}, {4, kFollows}});
    zip += name;
    // An empty field of kind 7 comes first, so a reader has to step over it to find the 64-bit
    // sizes in kind 1: 4 + 4 + 24 = 32 bytes.
    add("", {{2, 7}, {2, 0}, {2, 1}, {2, 24}, {8, text.size()}, {8, packed.size()}, {8, 0}});
    const size_t end = zip.size();
    add("PK\6\6", {{8, 44}, {4, 45}, {8, 0}, {8, 1}, {8, 1}, {8, end - start}, {8, start}});
    add("PK\6\7", {{4, 0}, {8, end}, {4, 1}});
    add("PK\5\6", {{4, 0}, {2, 1}, {2, 1}, {4, kFollows}, {4, kFollows}, {2, 0}});
    return zip;
}
