#pragma once

#include "game/core/Saved.h"
#include "game/core/Singleton.h"
#include "game/core/StringValueStore.h"

#include <map>
#include <string>

// Texts by key that travel with the progress: flags too small for a module of their own, as "True" and "False".
class KeyValueSaveData : public Singleton<KeyValueSaveData>, public ISaveLoad {
public:
    bool HasKey(const std::string& key) const { return values->contains(key); }
    std::string GetString(const std::string& key, const std::string& otherwise = "") const;
    void SetString(const std::string& key, const std::string& value) { (*values)[key] = value; }

    // What the player has had a look at. Earlier versions remember it on their device alone.
    bool WasSeen(const std::string& key) const { return HasKey(key) || StringValueStore::Instance().HasKey(key); }
    void SetSeen(const std::string& key) { SetString(key, "True"); }

private:
    Saved<std::map<std::string, std::string>> values{*this, "SeverDictionary"};
};
