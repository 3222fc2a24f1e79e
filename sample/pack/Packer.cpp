#include "sample/pack/Packer.h"

#include <fmt/format.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <mutex>
#include <nlohmann/json.hpp>
#include <set>
#include <thread>

#include "engine/resource/Files.h"
#include "sample/pack/PackCache.h"

namespace fs = std::filesystem;

namespace {

// What was made from what, kept in the output folder.
struct Entry {
    uint64_t sources = 0;
    std::vector<std::string> files;
};
using Record = std::map<std::string, Entry>;
constexpr std::string_view kRecordName = ".packed.json";
constexpr uint64_t kEdition = 1;  // counted up when the same sources must give other files than before

uint64_t Mix(uint64_t hash, std::string_view bytes) {
    for (const unsigned char byte : bytes) hash = (hash ^ byte) * 0x100000001b3u;
    return hash;
}

uint64_t HashSource(uint64_t hash, const fs::path& source) {
    if (!fs::is_directory(source))
        return Mix(Mix(hash, source.filename().string()), Files::ReadText(source.string()).value_or(""));
    std::set<fs::path> entries;  // in a fixed order
    for (const auto& entry : fs::directory_iterator(source)) entries.insert(entry.path());
    for (const auto& entry : entries) hash = HashSource(hash, entry);
    return hash;
}

Record ReadRecord(const fs::path& out) {
    Record record;
    const auto text = Files::ReadText((out / kRecordName).string());
    const auto json = nlohmann::json::parse(text.value_or("{}"), nullptr, false);
    if (!json.is_object()) return record;  // damaged: everything is made anew
    for (const auto& [name, made] : json.items()) {
        record[name] = {made.value("sources", uint64_t{0}), made.value("files", std::vector<std::string>{})};
    }
    return record;
}

void WriteRecord(const fs::path& out, const Record& record) {
    nlohmann::json json = nlohmann::json::object();
    for (const auto& [name, made] : record) json[name] = {{"sources", made.sources}, {"files", made.files}};
    Files::Write((out / kRecordName).string(), json.dump(1));
}

bool AllExist(const fs::path& out, const std::vector<std::string>& files) {
    return std::ranges::all_of(files, [&](const std::string& file) { return fs::exists(out / file); });
}

}  // namespace

void Packer::Add(std::string name, std::vector<fs::path> sources, std::function<Output()> make,
                 std::string recipe) {
    if (std::ranges::find(m_jobs, name, &Job::name) != m_jobs.end()) throw Mistake(name, "is given twice");
    m_jobs.push_back({std::move(name), std::move(sources), std::move(make), std::move(recipe)});
}

int Packer::Run() {
    const Record before = ReadRecord(m_out);
    Record after;
    std::mutex mutex;  // guards `after` and the console
    std::atomic<size_t> next = 0;
    std::atomic<int> made = 0, failed = 0;

    const auto work = [&] {
        for (size_t i = next++; i < m_jobs.size(); i = next++) {
            const Job& job = m_jobs[i];
            const auto former = before.find(job.name);
            Entry result;
            try {
                result.sources = Mix(kEdition, job.recipe);
                for (const auto& source : job.sources) {
                    if (!fs::exists(source)) throw Mistake(source.string(), "is missing");
                    result.sources = HashSource(result.sources, source);
                }
                if (former != before.end() && former->second.sources == result.sources &&
                    AllExist(m_out, former->second.files)) {
                    result = former->second;
                } else {
                    const auto output =
                        m_cache.empty() ? job.make()
                                        : PackCache::Get(m_cache, Mix(result.sources, job.name), job.make);
                    for (const auto& [file, bytes] : output) {
                        if (!Files::Write((m_out / file).string(), bytes, Files::Readers::Everybody))
                            throw Mistake((m_out / file).string(), "can't be written");
                        result.files.push_back(file);
                    }
                    ++made;
                }
            } catch (const std::exception& error) {
                ++failed;
                const std::lock_guard lock(mutex);
                fmt::print(stderr, "{}\n", error.what());
                result = {0, former == before.end() ? std::vector<std::string>{} : former->second.files};
            }
            const std::lock_guard lock(mutex);
            after[job.name] = std::move(result);
        }
    };
    {
        std::vector<std::jthread> workers;
        for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
            workers.emplace_back(work);
    }

    std::map<std::string, std::string> wanted;  // and by which job
    for (auto& [name, job] : after) {
        if (job.sources == 0) continue;  // it failed, and its former files may have a new maker
        for (const auto& file : job.files) {
            const auto [other, isNew] = wanted.emplace(file, name);
            if (isNew) continue;
            ++failed;
            fmt::print(stderr, "{}: is made by \"{}\" and by \"{}\"\n", file, other->second, name);
            job.sources = after[other->second].sources = 0;  // whichever stays has to make it again
        }
    }
    for (const auto& [name, job] : after)
        for (const auto& file : job.files) wanted.emplace(file, name);
    for (const auto& [name, job] : before) {
        for (const auto& file : job.files) {
            if (!wanted.contains(file) && Files::IsSafeName(file)) fs::remove(m_out / file);
        }
    }
    WriteRecord(m_out, after);
    if (made > 0 && !m_cache.empty()) PackCache::DropOld(m_cache);
    m_made = made;
    return failed;
}
