#pragma once
// Makes files from sources. A job runs only when its sources have changed since the last time, several run at
// once, and files that no job makes any more go away.
#include <atomic>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// What is wrong with a source; the place is a file, or "file:line".
class Mistake : public std::runtime_error {
public:
    Mistake(const std::string& place, const std::string& text) : std::runtime_error(place + ": " + text) {}
};

class Packer {
public:
    using Bytes = std::vector<uint8_t>;
    using Output = std::map<std::string, Bytes>;  // files by their place in the output folder

    // Slow jobs keep what they make in the cache folder, too, if there is one.
    explicit Packer(std::filesystem::path out, std::filesystem::path cache = {})
        : m_out(std::move(out)), m_cache(std::move(cache)) {}

    // `make` is called on a thread of its own and depends on nothing but the sources, which are files, or
    // folders with all that is in them, and the recipe. What it throws costs this job only.
    void Add(std::string name, std::vector<std::filesystem::path> sources, std::function<Output()> make,
             std::string recipe = {});

    // The number of jobs that failed; each is printed. Their former files stay, and they run again the next
    // time. A file that two jobs make counts as a failure, too.
    int Run();
    int Made() const { return m_made; }  // jobs that ran in the last Run

    struct Result {
        uint64_t sources = 0;  // their sum; 0 when the job has failed
        std::vector<std::string> files;
    };

private:
    struct Job {
        std::string name;
        std::vector<std::filesystem::path> sources;
        std::function<Output()> make;
        std::string recipe;

        uint64_t HashSources() const;
    };
    Result Make(const Job& job, const Result& former);  // the former when nothing has changed

    std::filesystem::path m_out, m_cache;
    std::vector<Job> m_jobs;
    std::atomic<int> m_made = 0;
};
