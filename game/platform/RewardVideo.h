#pragma once

#include "engine/scene/Answer.h"
#include "game/core/Hook.h"

// A short film that the player watches for something. Without a service that has films he has watched it at once.
struct RewardVideo {
    inline static Hook<bool()> isReady = [] { return true; };
    // Whether he has seen it to its end. The placement says in the statistics what for.
    inline static Hook<Answer<bool>(const std::string& placement)> show = [](auto&) {
        Answer<bool> watched;
        watched.Give(true);
        return watched;
    };

    // Only so many films a day shorten what workshops take, and one for each of them.
    inline static Hook<bool(const std::string& workshopID)> canHurry = [](auto&) { return true; };
    inline static Hook<void(const std::string& workshopID)> hasHurried;
};
