#pragma once

#include <fmt/format.h>

#include <functional>
#include <string_view>

enum class LogLevel { Info, Warning, Error, None };

// Writes a line with the time to the error stream. May be called from any thread.
void Log(LogLevel level, std::string_view text);

// Lines below this level aren't written; the listener hears them all the same. Returns the former level.
LogLevel SetLogLevel(LogLevel lowest);

// The one listener hears every line: the game copies errors to its error file, tests expect them. Returns the former.
using LogListener = std::function<void(LogLevel, std::string_view)>;
LogListener SetLogListener(LogListener listener);

template <class... Args>
void LogInfo(fmt::format_string<Args...> format, Args&&... args) {
    Log(LogLevel::Info, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args>
void LogWarning(fmt::format_string<Args...> format, Args&&... args) {
    Log(LogLevel::Warning, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args>
void LogError(fmt::format_string<Args...> format, Args&&... args) {
    Log(LogLevel::Error, fmt::format(format, std::forward<Args>(args)...));
}
