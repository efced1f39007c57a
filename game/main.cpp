#include "engine/app/App.h"
#include "engine/base/Device.h"
#include "game/core/Game.h"

#include <SDL2/SDL.h>

int main() {
    if (!Device::ClaimDataFolder()) {
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, "Brasvelt", "The game is open already.", nullptr);
        return 1;
    }
    return RunInWindow("Brasvelt", StartGame);
}
