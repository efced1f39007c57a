#pragma once

#include "game/core/Singleton.h"

// What the services outside the program know the game by, and the pages that it leads to.
struct OutsideSettings : AssetSingleton<OutsideSettings> {
    RECORD(OutsideSettings)
    std::string adsKey, rewardedUnit, attributionKey;
    std::string levelBoard;                          // where players compare their levels
    std::map<std::string, std::string> achievements; // by the quest that earns them
    std::map<std::string, std::string> pages;

    // Opens a page by its name: Open("help", {{"{language}", "DE"}})
    static void Open(const std::string& page, const std::map<std::string, std::string>& values = {});
    // One that it was told of by others.
    static void OpenAddress(const std::string& address);
};
