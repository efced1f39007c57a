#include "game/core/ApplicationSettings.h"

#include <SDL2/SDL.h>

void ApplicationSettings::Apply() const {
    if (!isInit) SDL_DisableScreenSaver();
}
