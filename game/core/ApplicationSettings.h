#pragma once

#include "game/core/Singleton.h"

ENUM(BuildEnvironment, Debug, Alpha, Release)

// What the build asks of the device.
struct ApplicationSettings : AssetSingleton<ApplicationSettings> {
    RECORD(ApplicationSettings)
    BuildEnvironment buildEnvironment = BuildEnvironment::Release;
    int targetFrameRate = 60;
    bool showDebugPanel = false;
    bool isInit = false; // leaves everything as the device has it

    // May come again with every scene.
    void Apply() const;
};
