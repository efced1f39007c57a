#pragma once

#include "engine/scene/Answer.h"
#include "game/core/Hook.h"

// A short film that the player watches for something.
struct RewardVideo {
    inline static Hook<bool()> isReady;
    // Whether he has earned it, which never fails to be said. Where there is none he is told so. The placement says in
    // the statistics what for.
    inline static Hook<Answer<bool>(const std::string& placement)> show;
    // Stands before the text of a button that asks for one. Who has bought films away doesn't see it.
    inline static Hook<std::string()> sign;

    // Only so many films a day shorten what workshops take, and one for each of them.
    inline static Hook<bool(const std::string& workshopID)> canHurry = [](auto&) { return true; };
    inline static Hook<void(const std::string& workshopID)> hasHurried;
};
