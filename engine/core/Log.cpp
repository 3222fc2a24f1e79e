#include "engine/core/Log.h"

#include <cstdio>
#include <mutex>
#include <utility>

namespace Log {
namespace {

Level g_least = Level::Info;
Listener g_listener;
std::mutex g_lock;  // worker threads log too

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
        for (char& c : line)
            if (static_cast<unsigned char>(c) < 0x20 || c == 0x7F) c = ' ';
        line += '\n';
        std::fwrite(line.data(), 1, line.size(), stderr);
        listener = g_listener;
    }
    if (listener) listener(level, where, text);
}

}  // namespace Log
