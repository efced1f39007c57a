#pragma once

#include "engine/scene/Answer.h"
#include "game/core/Hook.h"

// A short film that the player watches for something.
struct RewardVideo {
    inline static Hook<bool()> isReady;
    // Whether he has earned it. The placement says in the statistics what for.
    inline static Hook<Answer<bool>(const std::string& placement)> show;
};
