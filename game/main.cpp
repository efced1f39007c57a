#include "engine/app/App.h"
#include "engine/base/Device.h"
#include "game/core/Game.h"
#include "game/server/NetworkManager.h"
#include "server/LocalServer.h"

#include <SDL2/SDL.h>

int main(int count, char** arguments) {
    if (!Device::ClaimDataFolder()) {
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, "Brasvelt", "The game is open already.", nullptr);
        return 1;
    }
    const auto server = LocalServer::BringAlong();
    if (count > 1) NetworkManager::deepLink = arguments[1];
    return RunInWindow("Brasvelt", StartGame);
}
