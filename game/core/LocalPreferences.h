#pragma once

#include "engine/base/Device.h"
#include "engine/base/Preferences.h"
#include "game/core/Singleton.h"

// What the game keeps on this device, by key. Changes last from the next Commit on.
class LocalPreferences : public Singleton<LocalPreferences>, public Preferences {
public:
    LocalPreferences() : Preferences(Device::DataFolder()) {}

    // For a text that can't be read, before another takes its place: somebody may still be able to save what is in it.
    void KeepAside(const std::string& key) {
        LogError("The stored \"{}\" can't be read; a copy stays in the preferences", key);
        SetString(key + ".damaged", GetString(key));
    }
};
