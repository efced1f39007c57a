#pragma once

#include <concepts>
#include <string>
#include <string_view>

// What the exception says that is being handled.
std::string CaughtError();
// Logs it. For the functions named `Contain`.
void LogFault(std::string_view who);

// Where a fault ends: what `work` throws is logged under the name of who did it, and all else goes on. False if it
// threw. The name may be a function, so that it is put together only when it is needed.
//
//   Contain("Saving the shop", [&] { shop.Save(); });
template <class Who, std::invocable Work>
bool Contain(const Who& who, Work&& work) {
    try {
        work();
        return true;
    } catch (...) {
        if constexpr (std::invocable<const Who&>)
            LogFault(who());
        else
            LogFault(who);
        return false;
    }
}

// How many have been logged so far: what drives the game for a test asks.
int Faults();
