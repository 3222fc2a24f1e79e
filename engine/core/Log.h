#pragma once
// The console log. Each line has a level, the place that speaks
// (a file and line of content, or a class), and a text.
#include <fmt/format.h>

#include <functional>
#include <string>
#include <string_view>

namespace Log {

enum class Level { Debug, Info, Warning, Error };

void Write(Level level, std::string_view where, std::string_view text);

// Lines below this level are dropped.
void SetLevel(Level level);

// A listener sees every line that is written; the on-screen log and tests use it. Returns the former one.
using Listener = std::function<void(Level, std::string_view where, std::string_view text)>;
Listener Listen(Listener listener);

template <class... Args>
void Debug(std::string_view where, fmt::format_string<Args...> format, Args&&... args) {
    Write(Level::Debug, where, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args>
void Info(std::string_view where, fmt::format_string<Args...> format, Args&&... args) {
    Write(Level::Info, where, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args>
void Warning(std::string_view where, fmt::format_string<Args...> format, Args&&... args) {
    Write(Level::Warning, where, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args>
void Error(std::string_view where, fmt::format_string<Args...> format, Args&&... args) {
    Write(Level::Error, where, fmt::format(format, std::forward<Args>(args)...));
}

// Runs one step of something larger. What it throws is logged under `where` and costs only that step.
template <class Step>
bool Guard(std::string_view where, Step&& step) {
    try {
        step();
        return true;
    } catch (const std::exception& error) {
        Write(Level::Error, where, error.what());
    } catch (...) {
        Write(Level::Error, where, "unknown error");
    }
    return false;
}

}  // namespace Log
