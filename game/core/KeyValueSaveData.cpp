/*
 * Looks up a saved text; a missing key gives `otherwise`, a stored empty text stays empty.
 */
#include "game/core/KeyValueSaveData.h"

#include "game/core/GameManager.h"

MODULE(KeyValueSaveData)

std::string KeyValueSaveData::GetString(const std::string& key, const std::string& otherwise) const {
    auto value = values->find(key);
    return value == values->end() ? otherwise : value->second;
}
