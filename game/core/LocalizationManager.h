#pragma once

#include "engine/base/Culture.h"
#include "engine/scene/Event.h"
#include "game/core/LanguageManager.h"

#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

// What the player reads, by key and in the player's language. A scene asks for the tables that it needs, content/texts
// with a file for each language; what has been read stays for the run.
class LocalizationManager : public Singleton<LocalizationManager> {
public:
    void LoadTextTables(const std::vector<std::string>& tables);
    // Another table has been read.
    Event<> languageChanged;

    // A missing text reads "[its_key] key does not exist.", so that nobody overlooks it.
    std::string GetText(const std::string& key) const;
    std::pair<bool, std::string> TryGetText(const std::string& key) const;
    // With the arguments in place of {0}, {1} ...
    template <class... Args>
    std::string GetFormatText(const std::string& key, const Args&... args) const {
        auto [found, text] = TryGetText(key);
        return found ? Format(text, args...) : text;
    }

    void Clear();

private:
    void LoadTable(const std::string& table);

    LanguageType language = LanguageType::English; // of the texts
    std::set<std::string> tables;
    std::map<std::string, std::string> texts;
};
