/*
 * Sets the app's frame rate from the settings, unless isInit is on.
 */
#include "game/core/ApplicationSettings.h"

#include "engine/app/App.h"

MEMBERS(ApplicationSettings, buildEnvironment, targetFrameRate, showDebugPanel, isInit)

void ApplicationSettings::Apply() const {
    if (isInit) return;
    App::frameRate = targetFrameRate;
}
