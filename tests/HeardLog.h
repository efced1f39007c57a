#pragma once

#include "engine/base/Log.h"

#include <string>
#include <vector>

// Listens to the log in place of the terminal until the end of its scope, for tests that expect complaints.
struct HeardLog {
    std::vector<std::string> errors, warnings;

    HeardLog() = default;
    HeardLog(const HeardLog&) = delete;
    ~HeardLog() {
        SetLogListener(listener);
        SetLogLevel(level);
    }

private:
    LogLevel level = SetLogLevel(LogLevel::None);
    LogListener listener = SetLogListener([this](LogLevel level, std::string_view text) {
        if (level == LogLevel::Error) errors.emplace_back(text);
        if (level == LogLevel::Warning) warnings.emplace_back(text);
    });
};
