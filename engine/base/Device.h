#pragma once

#include "engine/base/DateTime.h"

#include <filesystem>
#include <string>

// What the game may know of the machine that it runs on.
struct Device {
    static std::string Model();
    static std::string System();   // "Debian GNU/Linux 12 (bookworm)"
    static std::string Version();  // of the game
    static std::string Language(); // "English", "Korean", "ChineseSimplified" ...
    static std::string Country();  // "US", "KR" ... or empty
    static TimeSpan UtcOffset();
    static std::string Id(); // random, made at the first start in a data folder

    // True with nothing but the loopback interface, where a local server may listen.
    static bool IsNetworkReachable();
    static void SetOffline(bool offline); // for tests

    // Where the game may keep files. Set before anything asks for it, or it is the player's own data folder.
    static const std::filesystem::path& DataFolder();
    static void SetDataFolder(const std::filesystem::path& folder);
    // For this user and process alone, until it ends. False if another one has it: two games would undo each other's
    // saves.
    static bool ClaimDataFolder();

    // Hands a web address to the browser; others are refused.
    static bool OpenAddress(const std::string& address);

    // A message beside the game, by the desktop's own means if it has any.
    static void Notify(const std::string& title, const std::string& text);

    static std::string Clipboard();
    static void SetClipboard(const std::string& text);
};
