#pragma once

#include "engine/base/Json.h"

#include <optional>
#include <string>

// A record of the device's own, such as the player's account, that isn't part of the progress.
class ISystemSaveData {
public:
    virtual ~ISystemSaveData() = default;
    virtual void Save() = 0;
    virtual void Load() = 0;
    virtual void Delete() = 0; // leaves a fresh record, also on the device
};

// Keeps such records in the local preferences, where neither their keys nor their content can be read at a glance.
struct SecurePreferences {
    static bool HasKey(const std::string& key);
    // Empty texts aren't stored: they would wipe what is there.
    static void SetString(const std::string& key, const std::string& text);
    static std::optional<std::string> GetString(const std::string& key);
    // For a text that turns out to be unreadable, before another takes its place.
    static void KeepAside(const std::string& key, const std::string& problem);
    static bool HasAside(const std::string& key);
    static void ForgetAside(const std::string& key);

    // Loads it, unless one of its class is registered already.
    static void Register(ISystemSaveData& data);
    static void SaveAll();
    static void DeleteAll();
};

// How it is encrypted. What one pass phrase has written another can't read.
struct SecurePreferencesSettings {
    RECORD(SecurePreferencesSettings)
    std::string passPhrase, vector; // 16 letters each
};
