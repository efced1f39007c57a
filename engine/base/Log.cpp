/*
 * Writes timed lines to the error stream and passes each text on to a listener. One mutex guards
 * the level and the listener, and keeps lines from several threads apart.
 */
#include "engine/base/Log.h"

#include <fmt/chrono.h>

#include <chrono>
#include <mutex>
#include <utility>

static std::mutex mutex;
static LogLevel lowestLevel = LogLevel::Info;
static LogListener listener;

void Log(LogLevel level, std::string_view text) {
    std::unique_lock lock(mutex);
    if (level >= lowestLevel) {
        auto now = std::chrono::time_point_cast<std::chrono::milliseconds>(std::chrono::system_clock::now());
        const char* mark = level == LogLevel::Error ? " ERROR" : level == LogLevel::Warning ? " warning" : "";
        const std::string line = fmt::format("{:%H:%M:%S}{} {}\n", now, mark, text);
        std::fputs(line.c_str(), stderr); // which says nothing if the disk is full
    }
    // Outside the lock, since a listener may log too.
    auto hear = listener;
    // The copy stays callable if another thread swaps the listener now, so a former listener may
    // still hear a line after SetLogListener has returned.
    lock.unlock();
    if (hear) hear(level, text);
}

LogLevel SetLogLevel(LogLevel lowest) {
    std::lock_guard lock(mutex);
    return std::exchange(lowestLevel, lowest);
}

LogListener SetLogListener(LogListener next) {
    std::lock_guard lock(mutex);
    return std::exchange(listener, std::move(next));
}
