#pragma once

#include "game/core/TimeManager.h"

// A while in which something costs less.
struct Discount {
    int percent = 0;
    DateTime from, until; // the moment at which it is over

    bool IsValid() const {
        const DateTime now = TimeManager::Instance().GetNow();
        return percent > 0 && from <= now && now < until;
    }
};
