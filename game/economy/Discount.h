#pragma once

#include "game/core/TimeManager.h"

// A while in which something costs less.
struct Discount {
    Discount() = default;
    Discount(int percent, DateTime from, DateTime until)
        : percent(std::clamp(percent, 0, 100)), from(from), until(until) {} // nobody is paid for buying

    int percent = 0;
    DateTime from, until; // the moment at which it is over

    bool IsValid() const {
        const DateTime now = TimeManager::Instance().GetNow();
        return percent > 0 && from <= now && now < until;
    }
};
