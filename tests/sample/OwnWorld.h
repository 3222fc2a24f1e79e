#pragma once
// Links to the files of the packed world, so that a test can take some away or replace them.
#include <filesystem>

#include "tests/Folders.h"
#include "tests/engine/TestFolder.h"

// To all files of a folder, within another one.
inline void LinkAll(const std::filesystem::path& from, const std::filesystem::path& to) {
    namespace fs = std::filesystem;
    fs::create_directories(to);
    for (const auto& entry : fs::recursive_directory_iterator(from)) {
        const fs::path link = to / entry.path().lexically_relative(from);
        entry.is_directory() ? void(fs::create_directory(link)) : fs::create_symlink(entry, link);
    }
}

struct OwnWorld {
    OwnWorld() { LinkAll(BuildPath("world"), m_links.Path()); }
    TestFolder m_links;
};
