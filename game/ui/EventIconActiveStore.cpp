#include "game/ui/EventIconActiveStore.h"

#include "game/core/GameManager.h"
#include "game/core/SaveDataManager.h"

MODULE(EventIconActiveStore)

static const char* const saveKey = "Main_InGameEventIconActive";

bool EventIconActiveStore::IsActive(const std::string& icon) const {
    auto found = switches.find(icon);
    return found == switches.end() || found->second;
}

void EventIconActiveStore::Save() { SaveDataManager::Instance().WriteRecord(saveKey, switches); }

void EventIconActiveStore::Load() { SaveDataManager::Instance().ReadRecord(saveKey, switches); }
