#pragma once
// Makes archives for tests.
#include <zip.h>

#include <string>
#include <utility>
#include <vector>

inline std::string MakeZip(const std::vector<std::pair<std::string, std::string>>& entries) {
    zip_error_t error;
    zip_source_t* archive = zip_source_buffer_create(nullptr, 0, 0, &error);
    zip_source_keep(archive);
    zip_t* zip = zip_open_from_source(archive, ZIP_TRUNCATE, &error);
    for (const auto& [name, content] : entries)
        zip_file_add(zip, name.c_str(), zip_source_buffer(zip, content.data(), content.size(), 0), 0);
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
