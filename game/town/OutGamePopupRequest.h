#pragma once

#include "game/core/Run.h"

#include "engine/scene/Routine.h"

// Something that the player asked to see in the town: at once if he is there, or else as soon as he comes.
class OutGamePopupRequest {
public:
    static void Request(std::function<Routine()> show);
    // The last one, if he still waits for it.
    static Routine Show();

private:
    inline static PerRun<std::function<Routine()>> pending;
};
