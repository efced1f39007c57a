/*
 * Starts the game in its window and returns the window's result as exit code. An argument with a
 * leading dash prints the usage; another first argument becomes the deep link.
 */
#include "engine/app/App.h"
#include "engine/base/Device.h"
#include "engine/base/Log.h"
#include "game/core/Game.h"
#include "game/server/ErrorReports.h"
#include "game/server/NetworkManager.h"
#include "server/LocalServer.h"

#include <SDL2/SDL.h>

int main(int count, char** arguments) {
    if (count > 1 && arguments[1][0] == '-') {
        fmt::print(stderr, "brasvelt [LINK]\n");
        return 2;
    }
    SetLogLevel(LogLevel::Warning);
    if (!Device::ClaimDataFolder()) {
        constexpr const char* problem = "The game is open already.";
        LogError("{}", problem); // there may be no desktop for the box
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, "Brasvelt", problem, nullptr);
        return 1;
    }
    HearErrors(); // of saves that can't be read, too
    // Held in a local of main, so it stays until RunInWindow has returned.
    const auto server = LocalServer::BringAlong();
    if (count > 1) NetworkManager::deepLink = arguments[1];
    return RunInWindow("Brasvelt", StartGame, "1f9fa");
}
