#include "engine/resource/LastRead.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <exception>
#include <filesystem>
#include <fstream>

#include "engine/core/Log.h"
#include "engine/resource/Files.h"

namespace fs = std::filesystem;

namespace {

constexpr const char* kName = "read-last.";  // each running program has a file of its own, and holds its lock
constexpr int kFrames = 300;  // five seconds, so that it also counts what comes of a file later
LastRead* g_current = nullptr;

// The name may go on with that of something within the file, which somebody else has chosen.
void Drop(const fs::path& folder, fs::path name) {
    std::error_code error;
    while (!name.empty() && !(Files::IsSafeName(name.string()) && fs::is_regular_file(folder / name, error)))
        name = name.parent_path();
    if (name.empty() || !fs::remove(folder / name, error)) return;
    Log::Warning(name.string(), "had just been read when the program died; it is fetched anew");
}

}  // namespace

LastRead::LastRead() : m_folder(Files::CacheFolder() + "/"), m_path(m_folder + "new.XXXXXX") {
    std::error_code error;
    fs::create_directories(m_folder, error);
    for (const auto& entry : fs::directory_iterator(m_folder, error)) {
        if (!entry.path().filename().string().starts_with(kName)) continue;
        const int file = open(entry.path().c_str(), O_RDONLY | O_CLOEXEC);
        if (file >= 0 && flock(file, LOCK_EX | LOCK_NB) == 0) {
            std::ifstream names(entry.path());
            for (std::string name; std::getline(names, name);) Drop(m_folder, name);
            Files::Remove(entry.path());
        }
        if (file >= 0) close(file);
    }
    m_file = mkostemp(m_path.data(), O_CLOEXEC | O_APPEND);
    if (m_file >= 0 && flock(m_file, LOCK_EX) == 0) {  // now others may see it
        const std::string path = m_folder + kName + m_path.substr(m_path.size() - 6);
        if (std::rename(m_path.c_str(), path.c_str()) == 0) m_path = path;
    }
    g_current = this;
    // When the player logs out of his desktop, its library calls exit, which is no crash.
    [[maybe_unused]] static const int atExit = std::atexit([] {
        if (g_current) unlink(g_current->m_path.c_str());
    });
}

LastRead::~LastRead() {
    g_current = nullptr;
    if (m_file < 0) return;
    if (std::uncaught_exceptions() == 0) unlink(m_path.c_str());
    close(m_file);
}

void LastRead::Note(const std::string& place) {
    if (!g_current || !place.starts_with(g_current->m_folder)) return;
    // A line holds one name, also where somebody has put a second one behind it.
    const size_t from = g_current->m_folder.size();
    const auto [name, isNew] = g_current->m_now.insert(place.substr(from, place.find('\n') - from));
    if (isNew) g_current->Write(*name + "\n");
}

// What lies two rounds back is forgotten.
void LastRead::BeginFrame() {
    if (++m_frames % kFrames != 0 || (m_now.empty() && m_before.empty())) return;
    m_before = std::exchange(m_now, {});
    if (m_file >= 0 && ftruncate(m_file, 0) != 0) return;
    std::string names;
    for (const std::string& name : m_before) names += name + "\n";
    Write(names);
}

void LastRead::Write(const std::string& names) {
    if (m_file >= 0 && write(m_file, names.data(), names.size()) < 0)
        Log::Warning(m_path, "can't be written: {}", std::strerror(errno));
}
