/*
 * Turns the exception being handled into text by throwing it again, so CaughtError and LogFault
 * must be called within a catch block.
 */
#include "engine/base/Contain.h"

#include "engine/base/Log.h"

#include <atomic>
#include <exception>

static std::atomic<int> faults;

std::string CaughtError() {
    try {
        throw;
    } catch (const std::exception& error) {
        return error.what();
    } catch (...) {
        return "of no known kind";
    }
}

void LogFault(std::string_view who) {
    ++faults;
    LogError("{} failed: {}", who, CaughtError());
}

int Faults() { return faults; }
