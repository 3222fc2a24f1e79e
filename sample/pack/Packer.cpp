/*
 * Runs jobs whose sources have changed and keeps a record of their sums and files in the output
 * folder. Run starts from the former record, lets threads make or confirm each job's entry, and
 * only when all are done looks for files with two makers, removes what nobody makes any more and
 * writes the new record. A sum of 0 stands for a failure throughout, and makes the job run again
 * next time.
 */
#include "sample/pack/Packer.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <nlohmann/json.hpp>
#include <set>
#include <thread>

#include "engine/resource/Files.h"
#include "sample/pack/PackCache.h"

namespace fs = std::filesystem;

namespace {

using Record = std::map<std::string, Packer::Result>;  // by the name of the job; kept in the output folder
constexpr std::string_view kRecordName = ".packed.json";
constexpr uint64_t kEdition = 1;  // counted up when the same sources must give other files than before

// One step of FNV-1a for each byte, so the order of what is mixed in counts.
uint64_t Mix(uint64_t hash, std::string_view bytes) {
    for (const unsigned char byte : bytes) hash = (hash ^ byte) * 0x100000001b3u;
    return hash;
}

uint64_t HashSource(uint64_t hash, const fs::path& source) {
    // Only the last part of the path goes into the sum, so the same sources in another checkout
    // give the same one, while a renamed file gives a new one.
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
        // An entry without a sum gets 0, like a failed job, and is made again.
        record[name] = {made.value("sources", uint64_t{0}), made.value("files", std::vector<std::string>{})};
    }
    return record;
}

void WriteRecord(const fs::path& out, const Record& record) {
    nlohmann::json json = nlohmann::json::object();
    for (const auto& [name, made] : record) json[name] = {{"sources", made.sources}, {"files", made.files}};
    Files::Write((out / kRecordName).string(), json.dump(1));
}

// A file that two jobs make is a failure of both.
int RefuseDoubles(Record& record) {
    int failed = 0;
    std::map<std::string, std::string> makers;
    for (auto& [name, made] : record) {
        if (made.sources == 0) continue;  // it failed, and its former files may have a new maker
        for (const auto& file : made.files) {
            const auto [other, isNew] = makers.emplace(file, name);
            if (isNew) continue;
            ++failed;
            fmt::print(stderr, "{}: is made by \"{}\" and by \"{}\"\n", file, other->second, name);
            made.sources = record[other->second].sources = 0;  // whichever stays has to make it again
        }
    }
    return failed;
}

// Failed jobs still have their former files in `after`, so these stay. Files go if their job is
// gone or no longer makes them, unless another job lists them now.
void RemoveOld(const fs::path& out, const Record& before, const Record& after) {
    std::set<std::string> wanted;
    for (const auto& [name, made] : after) wanted.insert(made.files.begin(), made.files.end());
    for (const auto& [name, made] : before)
        for (const auto& file : made.files)
            if (!wanted.contains(file) && Files::IsSafeName(file)) fs::remove(out / file);
}

}  // namespace

void Packer::Add(std::string name, std::vector<fs::path> sources, std::function<Output()> make,
                 std::string recipe) {
    // The name is the key of the record, and two jobs with one name would have their threads write
    // to the same entry.
    if (std::ranges::find(m_jobs, name, &Job::name) != m_jobs.end()) throw Mistake(name, "is given twice");
    m_jobs.push_back({std::move(name), std::move(sources), std::move(make), std::move(recipe)});
}

uint64_t Packer::Job::HashSources() const {
    uint64_t hash = Mix(kEdition, recipe);
    for (const auto& source : sources) {
        // Otherwise a missing file would count like an empty one.
        if (!fs::exists(source)) throw Mistake(source.string(), "is missing");
        hash = HashSource(hash, source);
    }
    return hash;
}

Packer::Result Packer::Make(const Job& job, const Result& former) {
    Result made{job.HashSources(), {}};
    const auto exists = [&](const std::string& file) { return fs::exists(m_out / file); };
    // The files are looked for, too, so one that was deleted by hand comes back although no source
    // has changed.
    if (former.sources == made.sources && std::ranges::all_of(former.files, exists)) return former;
    const auto output =
        m_cache.empty() ? job.make() : PackCache::Get(m_cache, Mix(made.sources, job.name), job.make);
    for (const auto& [file, bytes] : output) {
        if (!Files::Write((m_out / file).string(), bytes, Files::Readers::Everybody))
            throw Mistake((m_out / file).string(), "can't be written");
        made.files.push_back(file);
    }
    ++m_made;
    return made;
}

int Packer::Run() {
    Record before = ReadRecord(m_out), after;
    // Every entry is there before the threads start. They only look up their own and never change
    // the map itself, which is why it needs no lock.
    for (const Job& job : m_jobs) after[job.name] = before[job.name];
    m_made = 0;
    std::atomic<size_t> next = 0;
    std::atomic<int> failed = 0;
    const auto work = [&] {
        // The counter hands each index to one thread; a thread ends when it gets one past the last
        // job.
        for (size_t i = next++; i < m_jobs.size(); i = next++) {
            Result& made = after.at(m_jobs[i].name);
            try {
                made = Make(m_jobs[i], made);
            } catch (const std::exception& error) {
                ++failed;
                fmt::print(stderr, "{}\n", error.what());
                // The assignment above hasn't happened, so the list of files is still the former
                // one, and RemoveOld spares them.
                made.sources = 0;
            }
        }
    };
    {
        // The end of this block joins all threads; the steps below need every entry finished.
        std::vector<std::jthread> workers;
        // hardware_concurrency may return 0 when it doesn't know.
        for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
            workers.emplace_back(work);
    }
    failed += RefuseDoubles(after);
    RemoveOld(m_out, before, after);
    WriteRecord(m_out, after);
    if (m_made > 0 && !m_cache.empty()) PackCache::DropOld(m_cache);
    return failed;
}
