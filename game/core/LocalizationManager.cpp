#include "game/core/LocalizationManager.h"

#include "game/core/JsonTableAsset.h"

SINGLETON(LocalizationManager)

void LocalizationManager::LoadTextTables(const std::vector<std::string>& names) {
    // After a change of language the old texts serve until the next scene begins.
    auto current = LanguageManager::Instance().GetLanguage();
    if (std::exchange(language, current) != current) Clear();
    for (auto& name : names)
        if (tables.insert(name).second) LoadTable(name);
}

void LocalizationManager::LoadTable(const std::string& name) {
    JsonTableAsset table(name, "texts");
    using Texts = std::map<std::string, std::string>;
    Texts added = table.HasSheet(NameOf(language)) ? table.Read<Texts>(NameOf(language)) : Texts();
    added.merge(table.Read<Texts>(NameOf(LanguageType::English))); // for what nobody has translated yet
    added.merge(texts);                                            // which leaves what the newer table says
    texts = std::move(added);
    languageChanged();
}

std::string LocalizationManager::GetText(const std::string& key) const {
    return key.empty() ? "key is null" : TryGetText(key).second;
}

std::pair<bool, std::string> LocalizationManager::TryGetText(const std::string& key) const {
    if (auto text = texts.find(key); text != texts.end()) return {true, text->second};
    // "house_name_CAT_HAT@SCARF" says what "@SCARF" makes of the hat's name. All else about it is the hat's.
    if (const size_t at = key.find('@'); at > 0 && at != key.npos) {
        const auto [found, text] = TryGetText(key.substr(0, at));
        const auto around = texts.find(key.substr(at));
        const bool isName = key.find("_name_") != key.npos && around != texts.end();
        return {found, found && isName ? Format(around->second, text) : text};
    }
    return {false, "[" + key + "] key does not exist."};
}

void LocalizationManager::Clear() {
    texts.clear();
    tables.clear();
}
