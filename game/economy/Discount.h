#pragma once

#include "engine/scene/SceneObject.h"
#include "game/core/Hook.h"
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

    // Lets a `DiscountTag` say so while it holds, and hides it at all other times.
    static Routine ShowOn(Ref<SceneObject> tag, const Hook<Discount()>& discount);
};
