#include "game/core/KeyValueSaveData.h"

#include "game/core/GameManager.h"
#include "game/core/SaveDataManager.h"

MODULE(KeyValueSaveData)

static const char* const saveKey = "SeverDictionary";

std::string KeyValueSaveData::GetString(const std::string& key, const std::string& otherwise) const {
    auto value = values.find(key);
    return value == values.end() ? otherwise : value->second;
}

void KeyValueSaveData::Load() {
    SaveDataManager::Instance().ReadRecord(saveKey, values);
    isLoaded = true;
}

void KeyValueSaveData::Save() {
    if (isLoaded) SaveDataManager::Instance().WriteRecord(saveKey, values);
}
