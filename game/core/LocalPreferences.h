#pragma once

#include "engine/base/Device.h"
#include "engine/base/Preferences.h"
#include "game/core/Singleton.h"

// What the game keeps on this device, by key. Changes last from the next Commit on.
class LocalPreferences : public Singleton<LocalPreferences>, public Preferences {
public:
    LocalPreferences() : Preferences(Device::DataFolder()) {}
};
