#pragma once

#include "game/core/Singleton.h"

#include <map>
#include <optional>
#include <string>

// Texts by key that stay on this device, apart from the progress. They last from the next commit of the local
// preferences on, which comes with every save.
class StringValueStore : public Singleton<StringValueStore> {
public:
    bool HasKey(const std::string& key) { return GetString(key).has_value(); }
    // A text that stands in the preferences by itself, as it once did, is taken in first.
    std::optional<std::string> GetString(const std::string& key);
    void SetString(const std::string& key, const std::string& value);
    void Clear();

private:
    void Init() override;
    void Write();

    std::map<std::string, std::string> values;
};
