/*
 * Gives each test object a new folder under the system's temporary one and removes it with all its
 * content in the destructor.
 */
#pragma once
// A folder of its own for a test, gone afterwards.
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <string>
#include <string_view>

class TestFolder {
public:
    TestFolder() {
        // The process number keeps test programs running side by side apart, the count the folders
        // within one.
        static int count = 0;
        m_path = std::filesystem::temp_directory_path() /
                 ("test-" + std::to_string(getpid()) + "-" + std::to_string(++count));
        std::filesystem::create_directories(m_path);
    }
    ~TestFolder() { std::filesystem::remove_all(m_path); }
    // A copy would remove the folder while the other still uses it.
    TestFolder(const TestFolder&) = delete;

    std::string Path(std::string_view name = "") const {
        return name.empty() ? m_path.string() : (m_path / name).string();
    }
    std::string Write(std::string_view name, std::string_view content) const {
        std::filesystem::create_directories((m_path / name).parent_path());
        // The stream is a temporary, so the file is closed before its path is returned.
        std::ofstream(m_path / name, std::ios::binary) << content;
        return Path(name);
    }

private:
    std::filesystem::path m_path;
};
