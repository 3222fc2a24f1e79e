#pragma once
// Links to the files of the packed world, so that a test can take some away or replace them.
#include <filesystem>

#include "tests/Folders.h"
#include "tests/engine/TestFolder.h"

struct OwnWorld {
    OwnWorld() {
        namespace fs = std::filesystem;
        for (const auto& entry : fs::recursive_directory_iterator(BuildPath("world"))) {
            const fs::path link = m_links.Path(entry.path().lexically_relative(BuildPath("world")).string());
            entry.is_directory() ? void(fs::create_directory(link)) : fs::create_symlink(entry, link);
        }
    }
    TestFolder m_links;
};
