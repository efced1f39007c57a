/*
 * Enrols each document with its module, whose Load and Save then carry it from and to
 * SaveDataManager under its key.
 */
#include "game/core/Saved.h"

#include "game/core/SaveDataManager.h"

#include <typeindex>

SavedDocument::SavedDocument(ISaveLoad& module, std::string key) : key(std::move(key)) { module.saved.push_back(this); }

void SavedDocument::Load(const ISaveLoad& module) {
    static PerRun<std::map<std::string, std::type_index>> owners;
    // The first module type to load a key owns it for the run; another type throws.
    auto owner = owners->try_emplace(key, typeid(module)).first->second;
    if (owner != typeid(module))
        throw std::logic_error(
            fmt::format("{} would save \"{}\", which belongs to another module", ClassName(typeid(module)), key));
    // Read does nothing without a document, so old values would otherwise survive.
    Reset();
    SaveDataManager::Instance().Read(key, [this](const Json& json) { Read(json); });
    isLoaded = true;
}

void SavedDocument::Save() const {
    if (isLoaded) SaveDataManager::Instance().SetString(key, DumpJson(Write()));
}

void ISaveLoad::Load() {
    for (auto document : saved) document->Load(*this);
    Loaded();
}

void ISaveLoad::Save() {
    for (auto document : saved) document->Save();
}
