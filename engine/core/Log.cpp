#include "engine/core/Log.h"

#include <cstdio>
#include <mutex>
#include <utility>

namespace Log {
namespace {

Level g_least = Level::Info;
Listener g_listener;
std::mutex g_lock;  // worker threads log too

// Bytes of warnings and errors. Downloads can be wrong in any number of places, and the log may go to a file.
constexpr size_t kMostWrong = 10 << 20;
size_t g_wrong = 0;

constexpr const char* kNames[] = {"debug", "info", "warning", "error"};

}  // namespace

void SetLevel(Level level) { g_least = level; }

Listener Listen(Listener listener) {
    const std::lock_guard guard(g_lock);
    return std::exchange(g_listener, std::move(listener));
}

void Write(Level level, std::string_view where, std::string_view text) {
    if (level < g_least) return;
    Listener listener;
    {
        const std::lock_guard guard(g_lock);
        // fmt::print would throw when the log's disk is full.
        std::string line = fmt::format("{}: {}: {}", kNames[static_cast<int>(level)], where, text);
        // Texts from outside stay on their line and don't steer the terminal.
        for (size_t i = 0; i < line.size(); ++i) {
            const auto c = static_cast<unsigned char>(line[i]);
            if (c < 0x20 || c == 0x7F) line[i] = ' ';
            const auto next = static_cast<unsigned char>(line[i + 1]);
            if (c == 0xC2 && next >= 0x80 && next < 0xA0) line[i] = line[i + 1] = ' ';  // U+0080 to U+009F
        }
        line += '\n';
        if (level >= Level::Warning && g_wrong >= kMostWrong)
            line.clear();
        else if (level >= Level::Warning && (g_wrong += line.size()) >= kMostWrong)
            line += "warning: log: there is more that is wrong than it tells\n";
        std::fwrite(line.data(), 1, line.size(), stderr);
        listener = g_listener;
    }
    if (listener) listener(level, where, text);
}

}  // namespace Log
