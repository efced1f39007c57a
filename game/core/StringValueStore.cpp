/*
 * Holds a map of texts in memory and mirrors it as one entry of the local preferences. Init reads
 * that entry, and SetString and Clear write it back whole.
 */
#include "game/core/StringValueStore.h"

#include "game/core/LocalPreferences.h"

SINGLETON(StringValueStore)

static const char* const storeKey = "StringValueDictionary";

void StringValueStore::Init() {
    values = LocalPreferences::Instance().Read<std::map<std::string, std::string>>(storeKey);
}

std::optional<std::string> StringValueStore::GetString(const std::string& key) {
    auto& preferences = LocalPreferences::Instance();
    // A text under its own key wins over the one in the map. SetString deletes that entry, so the
    // next call finds only the map's.
    if (preferences.Has(key)) SetString(key, preferences.GetString(key));
    auto value = values.find(key);
    return value == values.end() ? std::nullopt : std::optional(value->second);
}

void StringValueStore::SetString(const std::string& key, const std::string& value) {
    LocalPreferences::Instance().Delete(key);
    values[key] = value;
    Write();
}

void StringValueStore::Clear() {
    values.clear();
    Write();
}

void StringValueStore::Write() { LocalPreferences::Instance().SetString(storeKey, ToText(values)); }
